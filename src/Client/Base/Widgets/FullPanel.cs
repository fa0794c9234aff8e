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
    private const float AroundWords = 150, Least = 400, Whole = 720;

    [Bound] private Frame Title = null!;
    private Vector2 arrangedFor_;
    private (string, bool) titled_;

    public bool IsBroad { get; private set; }
    public event Action? Arranged;

    protected override void OnStarted() => Arrange();

    protected override void OnFrame()
    {
        Arrange();
        if (FitTitle()) Log.Tell(Arranged);
    }

    /// <summary>What belongs to a title at the left begins there.</summary>
    public float BehindTitle => Side + Title.Width;

    /// <summary>In a broad window as wide as its words: beside it is the place for news.</summary>
    private bool FitTitle()
    {
        if (Title.Object.GetComponentInChildren<Label>(true) is not { } words || (words.Text, IsBroad) == titled_) return false;
        titled_ = (words.Text, IsBroad);
        var width = IsBroad ? Math.Clamp(MathF.Ceiling(words.PreferredSize.X) + AroundWords, Least, Whole) : Whole;
        Title.Width = width;
        if (IsBroad) Title.AnchoredPosition = new(Side + width / 2, 0);
        return true;
    }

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
        titled_ = default;
        FitTitle();
        Log.Tell(Arranged);
    }
}
