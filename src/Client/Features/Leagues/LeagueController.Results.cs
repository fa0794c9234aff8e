namespace Duzu;

// Seasons that are over: each waits until it's collected.
public sealed partial class LeagueController
{
    private readonly List<LeagueResults> resultsList_ = [];
    private string grantedResultLeagueId_ = "";
    /// <summary>Whether this visit has told of new leagues.</summary>
    private bool hasToldOfNewTiers_;
    private bool isClaiming_;
    private LobbyTurn? offer_;

    /// <summary>The result that waits; none during a cooldown.</summary>
    public LeagueResults? GetResults() => isInCoolDown_ ? null : resultsList_.FirstOrDefault();

    public void HandleResults(LeagueResults results)
    {
        // Some servers don't say which division it was.
        if ((results.leagueId.Length == 0 || results.leagueId != grantedResultLeagueId_) && !resultsList_.Exists(one => one.leagueId == results.leagueId))
            resultsList_.Add(results);
    }

    private void OnResult(LeagueResults result)
    {
        HandleResults(result);
        if (GetResults() is not { } waiting) return;
        // Who didn't play, or neither scored nor won anything, has nothing to look at.
        if ((wasUserInactive_ || waiting is { points: 0, chips: 0, change: <= 0, rewardsV2.Count: 0 }) && !isClaiming_) Log.Watch(ClaimReward(null));
        else
        {
            CountFetch(waiting.change switch { > 0 => "promotion", < 0 => "demotion", _ => "stay" });
            CheckAndShowLeagueAutoPopup();
        }
    }

    /// <param name="button">The button that was pressed; null to collect a result that isn't shown.</param>
    /// <returns>False when the result still waits.</returns>
    public async Task<bool> ClaimReward(Button? button)
    {
        const string path = "/league/reward";
        if (isClaiming_ || resultsList_.Count == 0) return false;
        isClaiming_ = true;
        try
        {
            TW.StatsController.CountV2("championship", 1, "user_reward", "initiate");
            Task<bool> Take(LeagueResultResponse answer)
            {
                UserController.Instance.Purse.Gain(new(answer.chips, answer.cash, 0));
                return Task.FromResult(true);
            }
            var answer = button != null ? await Claim.Take<LeagueResultResponse>(button, path, more: new() { Confirm = Take, Refused = OnRefused })
                : await Claim.Ask<LeagueResultResponse>(path) is { Success: true, Payload: { } given } && await Take(given) ? given
                : null;
            TW.StatsController.CountV2("championship", 1, "user_reward", answer != null ? "success" : "fail");
            if (answer == null) return false;
            (HistoryStats, wasUserInactive_) = (answer.leagueHistoryStats, false);
            ClearResults();
            return true;
        }
        finally { isClaiming_ = false; }
    }

    /// <summary>
    /// Explains why a result couldn't be collected. When the server has refused, it may have been collected on another device: the service is asked
    /// what still waits.
    /// </summary>
    private void OnRefused(int code, string reason)
    {
        Claim.Explain(code, reason);
        if (code is not (NetworkController.RETURN_CODE_ERROR or NetworkController.RETURN_CODE_BAD_PARAMS)) return;
        resultsList_.Clear();
        Schedule(retryAfterTimeOut, AfterSeason);
    }

    private void ClearResults()
    {
        if (resultsList_ is not [var taken, ..]) return;
        grantedResultLeagueId_ = taken.leagueId;
        resultsList_.RemoveAt(0);
        offer_?.GoOn();
        CheckAndShowLeagueAutoPopup();
    }

    /// <summary>
    /// Shows in the lobby, when its turn comes, the first of these that is due: a result, the news of more leagues, or the player's first league.
    /// </summary>
    public void CheckAndShowLeagueAutoPopup()
    {
        if (!SceneController.Instance.IsInLobby()) return;
        if (GetResults() != null) (offer_ ??= new(() => GetResults() != null, () => ActionShowLeagueResultPopup.Create().RunAction())).Offer();
        else if (LeaguePromoFtueTracker.ShouldShowFtue && !hasToldOfNewTiers_)
        {
            hasToldOfNewTiers_ = true;
            LobbyTurn.ShowWhenCalm(ActionShowPopup.Create(POPUPS.LEAGUE_NEW_TIERS_POPUP).RunAction, () => LeaguePromoFtueTracker.ShouldShowFtue);
        }
        else if (myLeague_ > 0 && DuzuCache.FirstTimeLeaguesUnlocked)
            LobbyTurn.ShowWhenCalm(ActionShowLeagueUnlockedPopup.Create(myLeague_).RunAction, () => DuzuCache.FirstTimeLeaguesUnlocked);
    }
}

/// <summary>Tells players who know the old leagues once that there are more.</summary>
public static class LeaguePromoFtueTracker
{
    private static LeagueController League => LeagueController.Instance;

    public static bool ShouldShowFtue =>
        DuzuCache.canShowAdditionalTierFTUE && League.IsLeagueEnabled() && League is { AdditionalTiersExpOn: true, isLeagueInfoReceived: true }
            && League.GetMyPlayerInfo() != null;
    public static void MarkPromoSeen() => DuzuCache.canShowAdditionalTierFTUE = false;
    /// <summary>Whether the rules have a dot: nobody has read them yet.</summary>
    public static bool ShouldShowInfoDot => !DuzuCache.leagueInfoHelpSeen;
    public static void MarkInfoHelpSeen() => DuzuCache.leagueInfoHelpSeen = true;
}
