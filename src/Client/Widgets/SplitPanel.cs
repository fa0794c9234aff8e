using System.Numerics;

namespace Duzu;

/// <summary>
/// A panel with something to look at and something to read and press: one above the other, or side by side in a broad window, which
/// shows it as large as there is room.
/// </summary>
public sealed class SplitPanel : Component
{
    private static readonly Vector2 broadWindow_ = new(1857, 1045);

    [Bound] private Canvas Sized = null!;
    [Bound] private SceneObject Both = null!, Details = null!;
    [Bound] private Frame Window = null!;

    public float UprightWidth { get; set; } = 1136;
    public float BroadWidth { get; set; } = 1560;
    /// <summary>Of what is looked at.</summary>
    public float UprightHeight { get; set; } = 900;
    public float BroadHeight { get; set; } = 700;

    protected override void OnEnabled() => Arrange();
    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        // The view may not be whole yet.
        if (!Details.Exists()) return;
        var isBroad = Frame.Width > 1.2f * Frame.Height;
        Sized.WorldUnits = isBroad ? Math.Min(Frame.Width / broadWindow_.X, Frame.Height / broadWindow_.Y) : 1;
        var panel = Both.Parent!;
        (panel.Frame.Width, Window.Height) = isBroad ? (BroadWidth, BroadHeight) : (UprightWidth, UprightHeight);
        var place = isBroad ? Both : panel;
        if (Details.Parent != place) Details.SetParent(place, false);
    }
}
