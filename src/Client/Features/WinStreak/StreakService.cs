using Vantor;

namespace Duzu;

/// <summary>What the lobby, links and the table ask of the streak.</summary>
public interface IStreakEventHandler
{
    /// <summary>Whether the event runs, and something in it is still to be had.</summary>
    bool IsStreakEventActive { get; }
    /// <summary>Whether the result of the game waits.</summary>
    bool IsGsBlocked { get; }
    /// <param name="source">Where the player comes from, for statistics.</param>
    void QueueForStreaksPopupShow(string source);
    /// <summary>Asks who wants to leave a game in which the streak is at stake.</summary>
    /// <returns>False when there is nothing to lose.</returns>
    bool OnUserGameLeave(Action onLoseStreak);
    /// <summary>How much of the way to the next milestone lies behind, and its number.</summary>
    EventMileStoneMetaForView GetCurrentMilestoneMeta();
}

/// <summary>The way to the event of wins in a row for the lobby, links and the table.</summary>
public sealed class StreakService : FeatureService<StreakService, IStreakEventHandler>
{
    private StreakService() : base(FEATURE_URI.Streak) { }

    public bool HasBlockedGameScene() => Ask(streak => streak.IsGsBlocked);
    public void ShowStreakPopupIfEligible(string source) => Tell(streak => streak.QueueForStreaksPopupShow(source));
    public bool CanShowStreakPopup() => Ask(streak => streak.IsStreakEventActive);
    public bool OnUserGameLeave(Action onLoseStreak) => Ask(streak => streak.OnUserGameLeave(onLoseStreak));
    public EventMileStoneMetaForView? GetCurrentMilestoneMeta() => Ask(streak => streak.GetCurrentMilestoneMeta());

    /// <summary>Shows the streak as soon as it can, as a link has led here.</summary>
    public void HandleDeepLink() =>
        ActionController.Instance.RunActionOnCondition(ActionShowStreakPopup.Create(""), () => SceneController.Instance.IsInLobby() && CanShowStreakPopup());
}

public sealed class ActionShowStreakPopup : LobbyAction
{
    private string source_ = "";

    public static ActionShowStreakPopup Create(string source) => new() { source_ = source };

    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud) => StreakService.Instance.ShowStreakPopupIfEligible(source_);
}
