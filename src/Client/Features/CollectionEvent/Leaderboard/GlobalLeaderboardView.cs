/*
 * Draws the board of one event type from the state that GlobalLeaderboardController reports.
 * ShowLeaderboardLayer is the way in: it asks for the state, hides the faces, fills the list and
 * turns on the face that fits. Nothing here listens for news, so it has to be called again when
 * the data has changed. A press on the results button goes to the controller's ClaimReward, and
 * the outcome returns through the callback given to ShowLeaderboardLayer.
 */
using Vantor;

namespace Duzu;

/// <summary>The leaderboard of an event: its players, how to get onto it and, in the end, the player's own reward.</summary>
public sealed class GlobalLeaderboardView : Component
{
    [Bound] private GlobalLeaderboardResultsView resultView = null!;
    [Bound] private GlobalLeaderboardCooldownView cooldownView = null!;
    [Bound] private GlobalLeaderboardLockedView lockedView = null!;
    [Bound] private GlobalLeaderboardRefreshView refreshView = null!;
    [Bound] private SceneObject rankLeaderboardView = null!;
    [Bound] private CellList FLayer = null!;
    [Bound] private Label rankLeaderboardViewStatusText = null!;
    private string leaderboardType_ = "", pointsIconSprite_ = "";
    /// <summary>
    /// Null before the first showing; it keeps the statistics from counting an unchanged state
    /// again.
    /// </summary>
    private LbState? shown_;
    private List<LeaguePlayerInfo> cardInfoList_ = [];

    private static GlobalLeaderboardController Leaderboard => GlobalLeaderboardController.Instance;

    protected override void OnEnabled()
    {
        // Both callbacks read cardInfoList_ when they run, so they follow each new list without
        // being set again. Rewards come from the result once there is one, and from the running
        // board until then.
        FLayer.Fill = (index, cell) => cell.GetComponent<GlobalLeaderboardCard>()!.SetInfo(cardInfoList_[index], pointsIconSprite_,
            Leaderboard.GetLeaderboardRewardsForRank(leaderboardType_, cardInfoList_[index].Rank));
        FLayer.ItemOf = index => cardInfoList_[index].Pid;
    }

    /// <param name="rewardClaimCallback">Called with whether a result was collected.</param>
    /// <returns>False when there is nothing to show.</returns>
    public bool ShowLeaderboardLayer(string leaderboardType, string pointsIconSprite, Action<bool> rewardClaimCallback)
    {
        (leaderboardType_, pointsIconSprite_) = (leaderboardType, pointsIconSprite);
        var state = Leaderboard.GetLbState(leaderboardType);
        if (state != shown_) TW.StatsController.CountV2("popup", 1, "global_lb", "update", leaderboardType, $"{state}");
        shown_ = state;
        ResetView();
        // The other states pass an empty list, which clears rows left from an earlier state.
        SetUpLeaderboardView(state is LbState.RUNNING or LbState.RESULT or LbState.COOLDOWN_ASSIGNED or LbState.RESULT_AWAITED
            ? Leaderboard.GetLeaderboardPlayerData(leaderboardType)
            : []);
        rankLeaderboardView.SetActive(cardInfoList_.Count > 0);
        switch (state)
        {
            // GetLbState gives this state only after finding a config, so there is one to read
            // here. A LeaderboardMsUnlock of 0 is shown as 1.
            case LbState.UNASSIGNED:
                lockedView.ShowView("COLLECTION_EVENT_LEADERBOARD_UNLOCK_INFO",
                    new() { ["NUM"] = $"{Math.Max(1, Leaderboard.GetLeaderboardConfig(leaderboardType)!.ClientMeta.LeaderboardMsUnlock)}" });
                return true;
            case LbState.COOLDOWN_ASSIGNED or LbState.RESULT_AWAITED:
                cooldownView.Init(Leaderboard.GetLeaderboardConfig(leaderboardType)!.Duration.CooldownDuration);
                return true;
            case LbState.RESULT:
                resultView.Init(leaderboardType, rewardClaimCallback);
                break;
            // The condition covers both states. ASSIGNED was given an empty list above, so it
            // always ends here; RUNNING does so only while it has no players, and has to be tested
            // before the plain RUNNING case.
            case LbState.ASSIGNED or LbState.RUNNING when cardInfoList_.Count == 0:
                lockedView.ShowView("CE_LEADERBOARD_PLAY_ONE_GAME", []);
                return true;
            case LbState.RUNNING:
                break;
            // LOADING, PROMOTION, COOLDOWN_UNASSIGNED and EXPIRED end here: a text is shown, but
            // the caller gets false.
            default:
                lockedView.ShowView("COLLECTION_HOW", []);
                return false;
        }
        rankLeaderboardViewStatusText.Object.SetActive(true);
        return true;
    }

    private void ResetView()
    {
        // The list isn't among them, since it follows the number of players and can stand beside
        // the results or the cooldown.
        foreach (var face in new[] { resultView.Object, cooldownView.Object, lockedView.Object, refreshView.Object, rankLeaderboardViewStatusText.Object })
            face.SetActive(false);
    }

    private void SetUpLeaderboardView(List<LeaguePlayerInfo> players)
    {
        // Set before the list is touched, as its callbacks index into cardInfoList_. Docked
        // becomes -1 when the player isn't on the board.
        cardInfoList_ = players;
        FLayer.Docked = players.FindIndex(player => player.Pid == UserController.GetCurrentUser()?.Pid);
        // The list stays where the player has scrolled it, while the players on it change places.
        if (FLayer.Count == players.Count) FLayer.Refill();
        else FLayer.Count = players.Count;
    }

    /// <summary>Says that the places are being counted, when the player has just got something that may change them.</summary>
    public void UpdateRefreshViewStatus(string loadingTextToken)
    {
        // Stays until the next ShowLeaderboardLayer, whose ResetView hides it.
        refreshView.Object.SetActive(true);
        rankLeaderboardViewStatusText.Object.SetActive(false);
        refreshView.ShowView(loadingTextToken);
    }
}

/// <summary>Explains how to get onto the board: nobody does without playing.</summary>
public sealed class GlobalLeaderboardLockedView : Component
{
    [Bound] private Label unlockTextViewLanguageSupport = null!;

    public void ShowView(string locToken, Dictionary<string, string> locDict)
    {
        Object.SetActive(true);
        unlockTextViewLanguageSupport.UpdateTokenAndRefresh(locToken, locDict);
    }
}

/// <summary>Shows, after the event, how long it takes until the places are final.</summary>
public sealed class GlobalLeaderboardCooldownView : Component
{
    [Bound] private Label TimerText = null!;
    private long _cooldownEndTime;

    /// <param name="coolDownEndTime">When the places are final, in seconds since 1970.</param>
    public void Init(long coolDownEndTime)
    {
        _cooldownEndTime = coolDownEndTime;
        Object.SetActive(true);
        ShowTime();
    }

    protected override void OnEnabled() => Schedule(ShowTime, 1, 1);
    protected override void OnDisabled() => CancelAll();

    private void ShowTime()
    {
        // With an end of 1000, at 940 the text counts 60 seconds down; from 1000 on the other text
        // appears and the time stays at 0.
        var left = _cooldownEndTime - VantorController.SecondsNow;
        TimerText.UpdateTokenAndRefresh(left > 0 ? "COLLECTION_RESULTS_IN" : "CE_LEADERBOARD_REFRESH", ("TIME", LobbyCard.TimeText(Math.Max(0, left))));
    }
}

/// <summary>Says that places are being counted.</summary>
public sealed class GlobalLeaderboardRefreshView : Component
{
    [Bound] private Label refreshTextLanguageSupportView = null!;

    public void ShowView(string token) => refreshTextLanguageSupportView.UpdateTokenAndRefresh(token);
}

/// <summary>Collects what the player's place has brought, when the event is over.</summary>
public sealed class GlobalLeaderboardResultsView : Component
{
    [Bound] private Button resultCollectButton = null!;
    private string leaderboardType_ = "";
    private Action<bool> _responseCallback = static _ => { };

    private static GlobalLeaderboardController Leaderboard => GlobalLeaderboardController.Instance;

    public void Init(string leaderboardType, Action<bool> responseCallback)
    {
        (leaderboardType_, _responseCallback) = (leaderboardType, responseCallback);
        Object.SetActive(true);
        // Needs a result, which the RESULT state ensures. Without rewards the button reads as a
        // mere confirmation, yet pressing it still claims and so clears the result.
        resultCollectButton.Label!.UpdateTokenAndRefresh(Leaderboard.GetLeaderboardResult(leaderboardType)!.Reward.Count > 0
            ? "COLLECT_TEXT_TOKEN"
            : "PRIVACY_OKAY");
    }

    private async Task OnResultClicked(Button button)
    {
        // Counted before the claim, because a successful claim removes the result that decides the
        // label.
        TW.StatsController.CountV2("button", 1, "global_lb",
            $"result_{(Leaderboard.GetLeaderboardResult(leaderboardType_)?.Reward.Count > 0 ? "COLLECT_TEXT_TOKEN" : "PRIVACY_OKAY")}", leaderboardType_);
        _responseCallback(await Leaderboard.ClaimReward(leaderboardType_, button) != null);
    }
}
