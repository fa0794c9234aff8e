using System.Numerics;

namespace Engine;

public enum CanvasLayer { Default, Front, TopMost }

/// <summary>Draws all objects below it together, in front of others or behind them as its layer and order say.</summary>
public sealed class Canvas : Component
{
    private CanvasLayer layer_;
    private int order_;
    private bool overrides_, sortsByDepth_;
    private float units_;

    public CanvasLayer Layer { get => layer_; set { if (layer_ != value) { layer_ = value; Stage.Redraw(); } } }
    public int Order { get => order_; set { if (order_ != value) { order_ = value; Stage.Redraw(); } } }
    /// <summary>
    /// Whether the canvas is drawn by its own <see cref="Layer"/> and <see cref="Order"/>, rather than in its place inside the canvas around it.
    /// </summary>
    public bool OverridesOrder { get => overrides_; set { if (overrides_ != value) { overrides_ = value; Stage.Redraw(); } } }
    /// <summary>Whether its children are drawn from the greatest <see cref="Frame.Z"/> to the smallest: for boards.</summary>
    public bool SortsByDepth { get => sortsByDepth_; set { if (sortsByDepth_ != value) { sortsByDepth_ = value; Stage.Redraw(); } } }

    /// <summary>How many canvas units one unit of the objects below measures, for boards with units of their own; 0 leaves both the same.</summary>
    public float WorldUnits
    {
        get => units_;
        set
        {
            units_ = RestUnits = value;
            Frame.Scale = new(value > 0 ? value : 1);
        }
    }

    /// <summary>The scale that the pictures below are drawn for. While a camera comes closer they are stretched.</summary>
    internal float RestUnits { get; private set; }

    /// <summary>Brings that place of the canvas to the middle of the screen.</summary>
    internal void LookAt(Vector2 place, float rotation, float units)
    {
        if (units == units_ || units / RestUnits is not (> .5f and < 1.25f)) RestUnits = units;
        units_ = units;
        var turn = Matrix3x2.CreateRotation(-rotation * MathF.PI / 180);
        (Frame.AnchorMin, Frame.AnchorMax, Frame.Pivot) = (new(.5f), new(.5f), new(.5f));
        (Frame.SizeDelta, Frame.Scale, Frame.Rotation) = (Stage.ScreenSize / units, new(units), -rotation);
        Frame.AnchoredPosition = -Vector2.Transform(place, turn) * units;
    }
}

/// <summary>Opacity and input of everything below it.</summary>
public sealed class CanvasGroup : Component
{
    private float opacity_ = 1;

    public float Opacity { get => opacity_; set { value = Math.Clamp(value, 0, 1); if (opacity_ != value) { opacity_ = value; Stage.Redraw(); } } }
    /// <summary>Whether controls below react; otherwise they look disabled.</summary>
    public bool Interactable
    {
        get => interactable_;
        set
        {
            if (interactable_ == value) return;
            interactable_ = value;
            if (!IsRunning) return;
            foreach (var control in Object.GetComponentsInChildren<Control>()) control.Refresh();
        }
    }
    private bool interactable_ = true;
    /// <summary>Whether what lies below can be pressed, and keeps presses from what lies behind.</summary>
    public bool BlocksPointer { get; set; } = true;
    public bool IgnoresParent { get; set { field = value; Stage.Redraw(); } }
}
