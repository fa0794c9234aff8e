namespace Duzu;

/// <summary>The league in which the player begins.</summary>
public sealed class LeagueUnlockedPopup : PopupBase
{
    [Bound] private Picture badge_ = null!;
    [Bound] private Label leagueName_ = null!;

    public void SetLeagueInfo(LeagueDef? league)
    {
        badge_.Art = LeagueController.BadgeOf(league);
        leagueName_.UpdateTokenAndRefresh(LeagueController.TokenOf(league));
    }

    private void OnOkayPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "LeagueUnlockedPopup", "onOkPressed");
        Hide();
    }
}

public sealed class ActionShowLeagueUnlockedPopup : PopupAction
{
    private int league_;

    public static ActionShowLeagueUnlockedPopup Create(int leagueId) => new() { league_ = leagueId };

    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.LEAGUES_UNLOCKED_POPUP, popup =>
    {
        if (popup == null) return;
        popup.GetComponent<LeagueUnlockedPopup>()!.SetLeagueInfo(LeagueController.Instance.GetLeagueDef(league_));
        DuzuCache.FirstTimeLeaguesUnlocked = !PopupController.Instance.ShowPopup(popup);
    });
}

/// <summary>Tells at which level leagues open, and the most that can be won there.</summary>
public sealed class LeagueRankingLockedPopupComponent : PopupBase
{
    [Bound] private Label Title = null!, LevelUnlockText = null!, MaxReward = null!, Words = null!;
    [Bound] private Picture Badge = null!, Money = null!;
    /// <summary>The name of the board that the popup tells of; empty for the leagues.</summary>
    private string board_ = "";

    protected override void OnCreated() => PopupComponent.AddCloseListener(OnClosePressed);
    private static void OnClosePressed() => TW.StatsController.CountV2("button", 1, "LeagueLockedPopup", "onClosePressed");

    /// <param name="board">The name of a board with seasons of its own, which brings cash; empty for the leagues.</param>
    public void SetLevelLockInfo(int levelForUnlock, long maxReward, string board = "")
    {
        board_ = board;
        var isLeague = board.Length == 0;
        Title.UpdateTokenAndRefresh(isLeague ? "LEAGUES_TITLE" : "LB_LEADERBOARD_TOKEN");
        (Badge.Art, Money.Art) = isLeague ? ("Art/league-legend", "Art/coin") : ("Art/podium", "Art/cash");
        Words.UpdateTokenAndRefresh(isLeague ? "LEAGUE_HOW" : SeasonLayer.RuleOf(LeaderboardController.Instance.ConfigOf(board)?.Type ?? ""));
        LevelUnlockText.UpdateTokenAndRefresh(isLeague ? "PLAY_GAMES_TOKEN" : "UNLOCK_TEXT_TOKEN", ("NUM", $"{levelForUnlock}"));
        // Friends play for the honour alone.
        Money.Object.SetActive(maxReward > 0);
        MaxReward.Text = maxReward > 0 ? Utils.GetNewLocaleNumber(maxReward) : "";
    }

    private void OnOkayPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "LeagueLockedPopup", "onOkPressed");
        Hide();
    }

    private void OnHelpPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "LeagueLockedPopup", "onInfoPressed");
        if (board_.Length == 0) ActionShowLeagueRulesPopup.Create(true, 1).RunAction();
        else ActionShowLeaderboardRulesPopup.Create(board_).RunAction();
    }
}

public sealed class ActionShowLeagueLockedPopup : PopupAction
{
    private int level_;
    private long rewards_;
    private string board_ = "";

    /// <param name="board">The board with seasons of its own; empty for the leagues.</param>
    public static ActionShowLeagueLockedPopup Create(int level, long rewards, string board = "") =>
        new() { level_ = level, rewards_ = rewards, board_ = board };

    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.LEAGUES_RANKING_LOCKED_POPUP, popup =>
    {
        popup?.GetComponent<LeagueRankingLockedPopupComponent>()!.SetLevelLockInfo(level_, rewards_, board_);
        PopupController.Instance.ShowPopup(popup);
    });
}

/// <summary>Tells that leagues are open for the player, and count trophies.</summary>
public sealed class LeagueRankingPointsFTUEPopup : PopupBase
{
    private void OnBtnClick()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
        LeaguesFeature.OpenLeaguesPopup();
        // Only the rules of the league in which the player begins.
        ActionShowLeagueRulesPopup.Create(false, LeagueController.Instance.MyLeague).RunAction();
    }

    private void OnClosePressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "LeaguesRankigPointsFTUE", "onClosePressed");
        Hide();
    }
}

/// <summary>Tells of the leagues once, when the player has reached the level.</summary>
public sealed class LeaguesRankingPointFTUEAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.LEAGUES_RANKING_FTUE_POPUP;
    public int GetPriority() => 400;
    public bool CanShow() =>
        DuzuCache.CanShowRankingPointFTUE && LeagueController.Instance is { IsRankingPointsLeague: true, IsInCooldown: false } league
            && league.IsLeagueEnabled();

    /// <summary>Notes that the popup has had its turn: it's offered only once, whether the player has seen it or not.</summary>
    public void OnShowComplete(bool shown) => DuzuCache.CanShowRankingPointFTUE = false;
}

/// <summary>Tells that there are leagues above those that the player knows.</summary>
public sealed class LeagueNewTierPromo : PopupBase
{
    private void OnFtueButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
        if (!LeagueController.Instance.IsInCooldown) LeaguesFeature.OpenLeaguesPopup();
    }
}
