/*
 * Runs the event's popup from opening to closing. OnPopupEnable subscribes to the event
 * controller, fills the views and starts Begin, which either leads a newcomer to the free gift or
 * goes to the next step and collects what is ready. Later changes come in through RefreshPopupUI,
 * and granted tokens through Receive, which ends in the same checkAndClaim. The routines share
 * claim_, so that they don't collect twice at once. OnPopupDisable stops them and forgets what was
 * shown.
 */
using System.Collections;

namespace Duzu;

/// <summary>
/// The event's popup: the steps that the player's tokens have reached, their rewards, and the leaderboard. Rewards that are ready are collected by
/// themselves.
/// </summary>
public sealed class CollectionEventPopup : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>Seconds until what is reached is collected, and until the first tokens are given.</summary>
    private const float UntilClaim = 3, UntilGift = 2;
    /// <summary>
    /// Part of UntilGift, not added to it: the focus comes after 1 second and the gift after 1
    /// more, 2 in all.
    /// </summary>
    private const float Pause = 1;

    [Bound] private Label EventName = null!, timerUIUI = null!;
    [Bound] private Picture Scene = null!;
    [Bound] private CollectionProgressUI progressUI = null!;
    [Bound] private CollectionFinalReward finalReward = null!;
    [Bound] private CollectionMultiplierActiveNotification ModifierPill = null!;
    [Bound] private GlobalLeaderboardView CollectionLeaderboardView = null!;
    [Bound] private CollectionHow[] How = null!;
    /// <summary>
    /// The latest collecting of rewards. It is kept when the popup closes, so one that is still
    /// running also holds back a claim after reopening.
    /// </summary>
    private Task? claim_;
    /// <summary>
    /// The leaderboard's states at the last refresh, or null before the first one of an opening.
    /// </summary>
    private (LbState, LbSyncState)? shown_;

    private static CollectionEventController Event => CollectionEventController.Instance;
    private static GlobalLeaderboardController Leaderboard => GlobalLeaderboardController.Instance;

    public void OnPopupEnable()
    {
        Follow(Event.Changed, RefreshPopupUI);
        Follow(Event.TokensGranted, Receive);
        Follow(Stage.Reshaped, () => { if (Event.canMakeProgress) ShowNextStep(); });
        TW.StatsController.CountV2("popup", 1, "collection_event", "show", $"{Event.Progress.completedTier}", $"{Event.CurrentLbState}");
        if (Event is { canMakeProgress: true, Progress: var state })
            TW.StatsController.CountV2("events", state.progress, "collectionEvent", "milestone_progress_event_lobby",
                $"{state.progressInCurrentMS}_{state.remainingProgressForCurrentMs}_{state.completedTier + 1}");
        RefreshPopupUI();
        Schedule(ShowTime, 0, 1);
        Log.Watch(Event.CheckToUnlockLeaderboard());
        Leaderboard.RefreshGlobalLeaderboardData();
        // Needs RefreshPopupUI to have run, since that decides whether the steps are active.
        if (progressUI.Object.ActiveSelf) finalReward.MsShowAndHide();
        StartRoutine(Begin());
    }

    public void OnPopupDisable()
    {
        // With null here, the first refresh after reopening differs from it and is counted again.
        shown_ = null;
        CancelAll();
        StopAllRoutines();
        AssetPreviewFtueView.Hide(Object);
    }

    private void ShowTime()
    {
        ModifierPill.Refresh();
        progressUI.FollowOffer();
        // While the leaderboard is ending, the text depends on the time to the results: with 90
        // seconds left it counts down to them; at 0 it says that the event has ended if the state
        // is RESULT, and otherwise that the leaderboard is refreshing. Outside that phase, the
        // time left is that of the event, or that until its start during PROMOTION.
        var (token, left) = Event.IsLeaderboardEndFlowActive
            ? (Event.SecondsToResults > 0 ? "COLLECTION_RESULTS_IN" : Event.CurrentLbState == LbState.RESULT ? "EVENT_ENDED_TITLE" : "CE_LEADERBOARD_REFRESH",
                Event.SecondsToResults)
            : (Event.State == EventScheduleState.PROMOTION ? "GAME_STARTS_IN_V2" : "SEASON_TIME_LEFT", Event.SecondsLeft);
        if (!Event.CanLookAtIt) Hide();
        else timerUIUI.UpdateTokenAndRefresh(token, ("TIME", LobbyCard.TimeText(left)));
    }

    private void RefreshPopupUI()
    {
        if (!IsRunning) return;
        SetTheme();
        SettProgressThemeViewsStatus(!Event.IsLeaderboardEndFlowActive);
        // An empty list of tiers must not get through, because InitTierData takes the last one by
        // index and would ask for -1.
        if (Event.Config is { tiers.Length: > 0 } config) InitTierData(config);
        RefreshLeaderboardView();
    }

    private void RefreshLeaderboardView()
    {
        var state = (Event.CurrentLbState, Event.LeaderboardSyncState);
        // Changed can be raised many times with the same pair of states; only a pair that differs
        // from the last one is counted.
        if (state != shown_) TW.StatsController.CountV2("popup", 1, "ce_leaderboard_refresh", $"{state.CurrentLbState}", $"{state.LeaderboardSyncState}");
        shown_ = state;
        ShowLeaderboardView();
        if (state.LeaderboardSyncState != LbSyncState.End) ShowLeaderboardRefreshView("CE_LEADERBOARD_REFRESH");
    }

    private void SetTheme()
    {
        EventName.UpdateTokenAndRefresh(Event.TextOf("TITLE"));
        Scene.Art = Event.Scene;
        // Only the first sentence gets the event's own token as picture; the others keep theirs.
        // The texts count from 1, so three views take COLLECTION_HOW_1 to COLLECTION_HOW_3.
        for (var i = 0; i < How.Length; i++) How[i].Show(i == 0 ? Event.TokenArt : "", $"COLLECTION_HOW_{i + 1}");
    }

    private void InitTierData(TKCollectionEventsClientConfig config)
    {
        progressUI.Init(config);
        progressUI.UpdateUI(Event.Progress);
        // Indexes start at 0: with four tiers, the last step is 3. Pressing it opens the final
        // reward's view by assignment, so repeated refreshes don't pile up handlers.
        progressUI[config.tiers.Length - 1].Pressed = finalReward.OnMSIconClick;
    }

    /// <summary>Shows or hides the steps: once tokens don't count any more, only the leaderboard is shown.</summary>
    private void SettProgressThemeViewsStatus(bool on)
    {
        progressUI.Object.SetActive(on);
        CollectionLeaderboardView.GetComponent<Looks>()!.Set("alone", !on);
    }

    private void ShowLeaderboardView() =>
        CollectionLeaderboardView.ShowLeaderboardLayer(LeaderboardType.COLLECTIONEVENT, Event.TokenArt, Event.LeaderboardClaimRewardCallback);
    private void ShowLeaderboardRefreshView(string token) => CollectionLeaderboardView.UpdateRefreshViewStatus(token);

    /// <summary>Scrolls to the step whose reward comes next.</summary>
    private void ShowNextStep() =>
        progressUI.SetImmediateScroll(Event.Progress.Claimable > 0 ? Event.Progress.collected + 1 : Event.Progress.completedTier + 1);

    private IEnumerator Begin()
    {
        // The steps have their places by then.
        yield return null;
        if (!Event.canMakeProgress) yield break;
        // A free reward that is still there marks a first visit. That path ends without
        // checkAndClaim, which then runs only when TokensGranted leads to Receive.
        if (!Event.Model.FreeRewardPresent)
        {
            ShowNextStep();
            yield return checkAndClaim();
            yield break;
        }
        // Whoever comes for the first time sees where it leads.
        progressUI.SetImmediateScroll(int.MaxValue);
        yield return Wait.Seconds(Pause);
        progressUI.showFocus(0);
        yield return Wait.Seconds(UntilGift - Pause);
        Log.Watch(Event.claimFreeReward());
    }

    /// <summary>Lets new tokens fly in, and collects the rewards that they have reached.</summary>
    private void Receive(int tokens) => StartRoutine(ShowFlyAndInit(tokens));

    private IEnumerator ShowFlyAndInit(int tokens)
    {
        // Waits until the tokens have arrived, so that collecting starts only after the player has
        // seen them counted.
        yield return progressUI.Receive(Scene.Frame.Position, tokens);
        yield return checkAndClaim();
    }

    private IEnumerator checkAndClaim()
    {
        if (Event.Progress.Claimable < 1) yield break;
        yield return Wait.Seconds(UntilClaim);
        // What lies over the popup is seen first.
        yield return Wait.Until(() => PopupController.Instance.IsOnTop(Object));
        // Both conditions are checked again because time has passed. Begin and Receive can wait
        // here side by side: the first starts the claim, and the second finds it unfinished or
        // nothing left to claim. A claim that failed counts as completed, so it doesn't block the
        // next attempt.
        if (claim_ is { IsCompleted: false } || Event.Progress.Claimable < 1) yield break;
        // The rewards are collected together, but shown from the highest step reached. Claimable
        // being at least 1 is what makes completedTier a usable index here.
        var tier = progressUI[Event.Progress.completedTier];
        claim_ = Event.claimAllReward(tier.GetComponent<Button>()!, tier.Frame);
        Log.Watch(claim_);
    }

    private void OnPlayPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "collection_event", "play");
        Hide();
        ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE).RunAction();
    }

    private void OnClickInfo()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "collectionEvent", "info");
        CollectionEventFeature.ShowRules();
    }

    private void OnClosePressed()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }
}

/// <summary>What the event asks of players, in a sentence with a picture.</summary>
public sealed class CollectionHow : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Text = null!;

    /// <param name="art">The picture; empty for that of the view.</param>
    public void Show(string art, string token)
    {
        if (art.Length > 0) Icon.Art = art;
        Text.UpdateTokenAndRefresh(token);
    }
}
