using Vantor;

namespace Duzu;

/// <summary>The event of wins in a row.</summary>
public sealed partial class StreakEventController : BaseEventController, IStreakEventHandler
{
    public static StreakEventController Instance => VantorController.Instance.GetFeatureHandler<StreakEventController>(FEATURE_URI.Streak)!;

    /// <summary>The event as views show it.</summary>
    public StreakEventViewData Event { get; private set; } = new();

    /// <summary>Whether there is a streak to see: whoever has come to the end sees it until the last reward is collected.</summary>
    private bool CanShowStreak => Event.claimed < Event.milestones.Length;
    public bool IsStreakEventActive => IsFeatureActive && CanShowStreak;

    public int GetStreakPointsForRuleGameAndBet(RuleType rule, GameType type, long bet) =>
        IsStreakEventActive ? Event.gameConfigs.GetStreakPointsForRuleGameAndBet(rule, type, bet) : 0;

    protected override string MultiplierEvent => EventMultiplierEvents.STREAK;
    public override bool CanProgressInThisGame(RuleType ruleType, GameType gameType) => IsStreakEventActive && IsGameEligibleForStreak(ruleType, gameType);
    public bool IsGameEligibleForStreak(RuleType ruleType, GameType gameType) => Event.gameConfigs.IsGameRuleEligible(ruleType, gameType);

    public EventMileStoneMetaForView GetCurrentMilestoneMeta() => Event.isCompleted
        ? new(Event.currPoint, -1) { Next = Event.currPoint, rewardAvaliable = Event.RedDotActive }
        : new(Event.normalizedPoints, Event.nextTargetNormalized)
        {
            Next = Event.currPoint - Event.normalizedPoints + Event.nextTargetNormalized, rewardAvaliable = Event.RedDotActive,
        };

    protected override void RefreshView()
    {
        Event = new(Config, GetCurrentPlayerData(), GetSubFeatureResultsInfo());
        _TWSDK.NotificationHelper.QueueLocalNotification("STREAK_EVENT_TOKEN", "STREAK_NEWS",
            IsAnnounced ? _TWSDK.NotificationHelper.UntilPolite(SecondsLeft) : 0, "streak_start_notification", "win_streak");
        _TWSDK.NotificationHelper.RemindOfLastDay("streak_end_notification", "STREAK_EVENT_TOKEN", IsStreakEventActive ? SecondsLeft : 0, "win_streak");
        if (IsPaused() == true) LobbyTurn.ShowSoon(CheckAndHandlePausedState, IsPaused);
        base.RefreshView();
    }

    private bool? IsPaused() => IsFeatureActive && Event.state == FeatureUserState.USER_PAUSED;

    /// <summary>Asks about a streak that broke while nobody was there, or went unanswered after the game.</summary>
    private void CheckAndHandlePausedState() => StreakGsPopup.Show(StreakGameEndPopupContext.OfPaused(Event), _ => { });

    /// <summary>
    /// Asks about a broken streak before a game that would let it go. The game begins only when the player has agreed to that, or restored the streak.
    /// </summary>
    internal Task<bool> AskBeforeGame(RuleType rule, GameType type, long bet)
    {
        if (IsPaused() != true || GetStreakPointsForRuleGameAndBet(rule, type, bet) == 0) return Task.FromResult(true);
        var decided = new TaskCompletionSource<bool>();
        StreakGsPopup.Show(StreakGameEndPopupContext.OfPaused(Event), isLetGo => decided.TrySetResult(isLetGo || IsPaused() != true));
        return decided.Task;
    }

    protected override void OnCollectButtonClicked(string featureId) => TW.StatsController.CountV2("button", 1, "streak_event", "uncollected_collect");

    /// <summary>Makes the next milestone the one whose reward waits, unless it was the last.</summary>
    protected override void MarkRewardAsCollected(string featureId)
    {
        if (featureId == GetIdWithSeason() && Event.claimed + 1 < Event.milestones.Length) IncrementClaimedRewardIndex(featureId);
        else base.MarkRewardAsCollected(featureId);
    }

    /// <summary>The results of past runs of the event whose rewards wait, also when some of a run's rewards were collected already.</summary>
    public override IEnumerable<string> Uncollected =>
        twFeatureDataWrapper.FeatureResultInfos.Where(result => result.Value.RewardsJson.Count > 0 && !IsSeasonLive(result.Key)).Select(result => result.Key);

    // The rewards of each run are claimed by the run's own id.
    protected override string ClaimIdOf(string resultId) => resultId;

    /// <summary>Collects the next reward, which flies from where it stands.</summary>
    public Task<bool> Claim(Button button, Frame from) => CollectReward(button, GetIdWithSeason(), from);

    /// <summary>Restores a broken streak, or lets it fall back.</summary>
    /// <param name="button">Waits meanwhile.</param>
    /// <param name="action">One of <see cref="VANTOR_GAME_ACTION"/>.</param>
    /// <param name="price">What the player has agreed to.</param>
    public async Task<bool> TakeAction(Button button, string action, int? price)
    {
        var answer = await Utils.SpinUntil(button.Object, Server.Call<VantorResponse>(FeatureApiRoutes.Action(GetFeatureName()), new GameAction
        {
            fid = GetLiveEventId(), Uri = action, featureUri = FeatureUri, price = price, games = UserController.GetCurrentUser()?.GamesPLayed,
        }));
        if (answer.Success && answer.Payload!.Read<VantorActionResponse>() is { Success: true } done)
        {
            OnActionResponse(done.RewardResultsJson[GetFeatureName()][answer.Payload.FID]);
            return true;
        }
        Duzu.Claim.Explain(answer);
        // It may have been decided already.
        VantorController.Instance.SendFeatureServiceConnectForced(FeatureUri);
        return false;
    }

    private void OnActionResponse(JSONNode detail)
    {
        var now = Records.Read<EventDetail>(detail);
        Update(player => (player.Points, player.State) = ((int)(now.EP ?? player.Points), FeatureUserState.USER_ACTIVE));
    }

    public void QueueForStreaksPopupShow(string source) => ActionShowPopup.Create(POPUPS.STREAK_EVENT_POPUP, source: source).RunAction();
    public override void Open() => QueueForStreaksPopupShow("");
}
