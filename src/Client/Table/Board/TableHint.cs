namespace Duzu;

/// <summary>Darkens the table except for what matters, points a hand at what to press, and says why. Presses go through it.</summary>
public sealed class TableHint : Component
{
    private const float Dusk = .35f, Widest = 1180, Corner = .14f, Gap = 24;

    [Bound] private CanvasGroup Shade = null!;
    [Bound] private CutOut Dim = null!;
    [Bound] private Animator Hand = null!;
    [Bound] private Frame Bubble = null!;
    [Bound] private Label Info = null!;
    private Frame? press_;

    /// <param name="press">What the hand points at.</param>
    /// <param name="lit">What else stays lit.</param>
    public void Show(Frame press, IEnumerable<Frame> lit)
    {
        Dim.Clear();
        foreach (var frame in lit) Dim.Add(frame, HoleShape.Rounded, 2, Corner * frame.WorldBounds.Height);
        Dim.Add(press, HoleShape.Rounded, 12, 48);
        Tweens.Kill(Shade);
        if (!Object.ActiveSelf) Shade.Opacity = 0;
        Object.SetActive(true);
        Shade.Fade(1, Dusk);
        press_ = press;
        Hand.Play("Tap");
    }

    public void Say(string token, params (string Name, string Value)[] words) => Info.UpdateTokenAndRefresh(token, words);

    /// <summary>
    /// Puts the hand on what to press, and the sentence above all that is open at the player's own seat or, in an upright window, over the upper seats.
    /// </summary>
    public void Arrange(ComponentHolder table)
    {
        table.InGameHudComponent.Layout.Hint = this;
        if (press_ is { Object: { } pressed } && pressed.Exists()) Hand.Frame.Position = press_.WorldBounds.Center;
        var seats = table.PlayerController.playerComponents_;
        var (board, own, above) = (table.boardComponent.Frame.WorldBounds, seats[0].Frame.WorldBounds, seats[1].Frame.WorldBounds);
        var isUpright = above.Right > board.X;
        var top = table.InGameHudComponent.Layout.AtOwnSeat is { Object.IsActive: true } opened ? opened.WorldBounds.Top : own.Top;
        Bubble.Scale = new(above.Width / seats[1].Frame.Width);
        Bubble.Width = isUpright ? Widest : seats[1].Frame.Width;
        Bubble.Pivot = new(.5f, isUpright ? .5f : 0);
        Bubble.Position = isUpright ? new(board.Center.X, above.Center.Y) : new(own.Center.X, top + Gap * Bubble.Scale.Y);
    }

    public void Hide()
    {
        Tweens.Kill(Shade);
        Shade.Fade(0, Dusk).OnComplete(() => Object.SetActive(false)).CompleteWhenStopped();
    }
}
