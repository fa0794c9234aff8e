using System.Numerics;

namespace Duzu;

/// <summary>
/// A panel that fills the window below the purse. In a broad one it reaches to both sides, with its title at the left; what is in it
/// follows <see cref="Arranged"/>. It stands with the purse in an object of its own in the window.
/// </summary>
public sealed class FullPanel : Component
{
    private const float UprightWidth = 1136, UprightTop = 260, UprightFoot = 48;
    private const float Side = 48, Top = 112, Foot = 32;

    [Bound] private Frame Title = null!;
    private Vector2 arrangedFor_;

    public bool IsBroad { get; private set; }
    public event Action? Arranged;

    protected override void OnStarted() => Arrange();
    protected override void OnFrame() => Arrange();

    private void Arrange()
    {
        var whole = Frame.Parent!;
        var window = whole.Parent!.Size;
        if (window == arrangedFor_) return;
        arrangedFor_ = window;
        IsBroad = PopupLayer.IsBroad(window);
        whole.Size = IsBroad ? window with { X = PopupLayer.BroadWidth } : window;
        if (IsBroad) Frame.Stretch(Side, Foot, Side, Top);
        else
        {
            (Frame.AnchorMin, Frame.AnchorMax) = (new(.5f, 0), new(.5f, 1));
            (Frame.OffsetMin, Frame.OffsetMax) = (new(-UprightWidth / 2, UprightFoot), new(UprightWidth / 2, -UprightTop));
        }
        Title.AnchorMin = Title.AnchorMax = new(IsBroad ? 0 : .5f, 1);
        Title.AnchoredPosition = new(IsBroad ? Side + Title.Width / 2 : 0, 0);
        Log.Tell(Arranged);
    }
}
