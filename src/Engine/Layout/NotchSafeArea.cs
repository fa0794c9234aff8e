using System.Numerics;

namespace Engine;

/// <summary>Keeps its object off the notch that some laptops have where a window fills the screen.</summary>
public sealed class NotchSafeArea : Component, IArranger
{
    /// <summary>What the device covers: left, top, right, bottom, in canvas units.</summary>
    public static Vector4 Insets
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            foreach (var area in Stage.Current.Scenes.FindComponents<NotchSafeArea>()) area.Refresh();
        }
    }

    /// <summary>Whether the object reaches the lower edge of the screen, even where something covers that.</summary>
    public bool FillBottom { get; set; }

    protected internal override void OnEnabled() => Refresh();

    private void Refresh() => Stage.Layout.MarkDirty(Object);

    public void ArrangeWidths() => Frame.Stretch(Insets.X, FillBottom ? 0 : Insets.W, Insets.Z, Insets.Y);
    public void ArrangeHeights() { }
}
