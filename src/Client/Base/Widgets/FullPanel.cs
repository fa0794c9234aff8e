namespace Duzu;

/// <summary>
/// A panel that fills the window below the purse. In a broad window it reaches to both sides, with its title at the left; what is in the panel follows
/// <see cref="Arranged"/>. The panel's parent also holds the purse, and must stand directly in the window.
/// </summary>
public sealed class FullPanel : Component
{
    private const float Side = 48, AroundWords = 150, Least = 400, Whole = 720;

    [Bound] private Frame Title = null!;
    private (string, bool) titled_;

    public bool IsBroad { get; private set; }
    public event Action? Arranged;

    protected override void OnStarted() => Arrange();
    protected override void OnRectChanged() => Arrange();

    protected override void OnFrame()
    {
        if (FitTitle()) Log.Tell(Arranged);
    }

    /// <summary>Where the things beside a title at the left begin.</summary>
    public float BehindTitle => Side + Title.Width;

    /// <summary>Makes the title in a broad window as wide as its words: beside it is the place for news.</summary>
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
        IsBroad = PopupLayer.IsBroad(Frame.Parent!.Parent!.Size);
        Title.AnchorMin = Title.AnchorMax = new(IsBroad ? 0 : .5f, 1);
        Title.AnchoredPosition = new(IsBroad ? Side + Title.Width / 2 : 0, 0);
        titled_ = default;
        FitTitle();
        Log.Tell(Arranged);
    }
}
