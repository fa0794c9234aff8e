namespace Duzu;

/// <summary>
/// Suggests, at the start of some games, to switch re-rolls on or off, with the box to tick. It waits for another player's turn: in the player's own one
/// nothing can be switched.
/// </summary>
public sealed class RerollToggleToolTipView : Component
{
    private const float toolTipDuration = 8, FeedbackStays = 1.6f, ReadAfter = 3;

    [Bound] private Frame Container = null!, Card = null!;
    [Bound] private Label Info = null!;
    [Bound] private RerollToggleComponent Switch = null!;

    private static ComponentHolder Table => ActionController.Instance.componentHolder_!;
    /// <summary>What the tip suggests: true to switch re-rolls on, false to switch them off, null nothing.</summary>
    private bool? suggestsOn_;
    /// <summary>Seconds for which the tip can still be seen.</summary>
    private float left_;
    private string match_ = "";

    protected override void OnCreated()
    {
        Switch.onRerollClicked += () => left_ = FeedbackStays;
        Switch.feedBackActionOnToggle += (token, args) => Info.UpdateTokenAndRefresh(token, args);
    }

    protected override void OnFrame()
    {
        // A game can begin before its table is laid.
        if (GameController.Instance.Game is not { } game || !game.IsActive()
            || ActionController.Instance.componentHolder_ is not { boardComponent.IsInitialized: true })
            return;
        if (match_ != game.InstanceId) (match_, suggestsOn_) = (game.InstanceId, RerollToggleController.Instance.OnGameSceneStart());
        var isFree = !game.IsGameOver && !GameController.Instance.IsMyTurn() && !Table.InGameHudComponent.IsMentioning
            && Table.PlayerController.GetPlayerComponent(game.MyIndex) is { IsActivated: false } && Table.InGameHudComponent.Layout is var layout
            && layout.IsOwnSeatFreeFor(Container) && layout.IsAdviceFreeFor(Container);
        if (isFree && suggestsOn_ is { } on) Show(on);
        var wasShown = Container.Object.ActiveSelf;
        // Once a game is enough, though others' turns may be short.
        if (wasShown && !isFree && left_ < toolTipDuration - ReadAfter) left_ = 0;
        Container.Object.SetActive(isFree && left_ > 0);
        if (!Container.Object.ActiveSelf) return;
        if (!wasShown)
        {
            Card.Scale = default;
            Card.Scale(1, .2f).Ease(Ease.OutBack).CompleteWhenStopped();
        }
        left_ -= Clock.Delta;
        Table.InGameHudComponent.Layout.PlaceOnAdvice(Container);
    }

    public void Show(bool forEnable)
    {
        (suggestsOn_, left_) = (null, toolTipDuration);
        Info.UpdateTokenAndRefresh(forEnable ? "REROLL_SUGGEST_ON" : "REROLL_SUGGEST_OFF");
        TW.StatsController.CountV2("popup", 1, "reroll_tooltip", "Game", forEnable ? "enable" : "disable", GameController.Instance.Game!.InstanceId);
    }
}
