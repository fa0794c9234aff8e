using System.Collections;

namespace Duzu;

/// <summary>The mini event that runs or comes next, as the server has last told it.</summary>
public sealed partial class MiniEventController : AbstractController<MiniEventController>, IEventMultiplierHandler
{
    private const float BurstTime = 2.1f;
    private const string LeftPath = "/user/collectMiniEventsUncollectedReward";

    private readonly ScheduleEventData schedule_ = new();
    private readonly LeftRewards<UncollectedRewardWithReceipt> left_ = new(LeftPath, answer => ShowChest(answer.chest, answer.rewards),
        (button, gone) =>
        {
            var isFirst = true;
            return Claim.Take<UncollectedRewardWithReceipt>(button, LeftPath, more: new()
            {
                IsLeft = true, Gone = gone, Next = answer =>
                {
                    // The first answer brings the money; whatever else is left takes one more request. By then the server may have told anew what is left.
                    (isFirst, var hasMore) = (false, isFirst && answer.rewardedCoins + answer.rewardedCash > 0);
                    return hasMore ? new { } : null;
                },
            });
        });
    private MiniEventsState buttonState_ = MiniEventsState.None;
    private DateTime boostEndTime_;
    private Routine? flight_;
    private int miniEventsProgDelta_;
    /// <summary>The state for which reminders were last scheduled. As long as it's the same, they aren't scheduled, and counted, again.</summary>
    private (string, MiniEventsState, EventScheduleState, bool, bool, bool) reminded_;

    public MiniEventsData Data { get; private set; } = new();
    public IReadOnlyList<MiniEventStep> Steps { get; private set; } = [];
    public MiniEventTheme Theme { get; } = new();
    public News Changed { get; } = new();
    /// <summary>Whether an offer has brought the keys of which <see cref="Changed"/> is telling right now.</summary>
    public bool IsMetaOfferCompletion { get; private set; }
    /// <summary>Whether the event couldn't be fetched from the server, so that the player may try again.</summary>
    public bool HasFailed => Failure.Length > 0;
    /// <summary>The token of the text that says why the server was asked in vain.</summary>
    public string Failure { get; private set; } = "";

    protected override void Initialize()
    {
        _ = new Renewal(this, () => State == EventScheduleState.ENDED
            || State == EventScheduleState.PROMOTION && schedule_.GetState() == EventScheduleState.STARTED, GetMiniEvents);
        Follow(LanguageManager.OnLanguageSet, Tell);
    }

    private void Tell() => Changed.Tell();

    public void SetMiniEventData(MiniEventsData data)
    {
        data.Rewards = [.. data.Rewards.OfType<MiniEventReward>()];
        if (data.eventId == Data.eventId && data.MilestoneProgression > Data.MilestoneProgression) FlyKeys();
        if (IsFeatureEligible && StateOfButton(data) is var state && state != buttonState_)
        {
            buttonState_ = state;
            TW.StatsController.CountV2("button_state", 1, "mini_events", $"{data.isUnlocked}", data.eventId, $"{state}");
        }
        (Data, Steps, Failure) = (data, MiniEventStep.AllOf(data), "");
        DateTime At(long told) => Clock.UtcNow.AddMilliseconds(told);
        (schedule_.promotionTime, schedule_.startTime, schedule_.endTime) = (At(data.time.promotion_time), At(data.time.start_time), At(data.time.end_time));
        SetBoost(data.boostData.isBoosted, data.boostData.boostEndTime);
        Theme.Load(data.theme, Refreshed);
        if (Pack is { } pack) PaymentController.Instance.AddNewProduct(new() { packs = [new()
        {
            pkg_id = pack.pkgId, price = [.. pack.prices], image = "Art/gift",
            description_text = LanguageManager.Instance.GetText("MINI_EVENT_NAME"),
        }] });
        Refreshed();
    }

    private static MiniEventsState StateOfButton(MiniEventsData data) => data.isChestCollected ? MiniEventsState.Ended : data.state;

    private void SetBoost(bool isBoosted, long left)
    {
        boostEndTime_ = isBoosted ? Clock.UtcNow.AddMilliseconds(left) : default;
        Cancel(nameof(OnBoostEnd));
        if (isBoosted) Schedule(OnBoostEnd, boostEndTime_.AddSeconds(1));
    }

    /// <summary>Fetches the event anew after a boost has ended, and updates an open start popup, so that it doesn't promise too many keys.</summary>
    private void OnBoostEnd()
    {
        EventsMultiplierController.Instance.UpdateOnlinePopupv3State();
        Log.Watch(GetMiniEvents());
    }

    private void Refreshed()
    {
        Remind();
        if (IsMiniEventRunning && IsMiniEventsUnlocked) EventsMultiplierController.Instance.RegisterHandlers(EventMultiplierEvents.MINIEVENT, this);
        else EventsMultiplierController.Instance.UnRegisterHandlers(EventMultiplierEvents.MINIEVENT);
        Tell();
    }

    /// <summary>
    /// Schedules reminders for when the game is in the background: when the event is announced, when it begins and, as long as there is something to win, a few
    /// hours before its end.
    /// </summary>
    private void Remind()
    {
        // The name comes with the theme.
        if (Data.theme.assetBundleName.Length > 0 && !Theme.AssetBundleLoaded) return;
        var now = (Data.eventId, Data.state, schedule_.GetState(), IsFeatureEligible, IsMiniEventsUnlocked, Data.isChestCollected);
        if (now == reminded_) return;
        reminded_ = now;
        var name = LanguageManager.Instance.GetText(Theme.Title);
        long Until(bool isAhead, DateTime time) =>
            IsFeatureEligible && isAhead ? _TWSDK.NotificationHelper.UntilPolite((long)(time - Clock.UtcNow).TotalSeconds) : 0;
        _TWSDK.NotificationHelper.QueueMiniEventPromoNotification(
            Until(Data.state == MiniEventsState.Buffer && schedule_.GetState() == EventScheduleState.NONE, schedule_.promotionTime), name);
        _TWSDK.NotificationHelper.QueueMiniEventStartNotification(
            Until(Data.state == MiniEventsState.Promotion && schedule_.GetState() == EventScheduleState.PROMOTION, schedule_.startTime), name);
        _TWSDK.NotificationHelper.QueueMiniEventEndRemainderNotification(
            IsMiniEventRunning && IsMiniEventsUnlocked && !Data.isChestCollected ? _TWSDK.NotificationHelper.UntilLastDay(SecondsLeft) : 0, name);
    }

    /// <summary>The event's state: none before it's announced. It has started only once the server has told so, with the event's rewards.</summary>
    public EventScheduleState State => Data.eventId.Length == 0 || Data.state == MiniEventsState.None ? EventScheduleState.NONE
        : schedule_.GetState() == EventScheduleState.STARTED && !IsTold ? EventScheduleState.PROMOTION : schedule_.GetState();

    private bool IsTold => Data.state == MiniEventsState.Started && Steps.Count > 0;
    public long SecondsLeft => schedule_.GetSecondsLeft();
    /// <summary>Whether the event's start time is still to come. After that time, the server may still have to tell that the event has started.</summary>
    public bool IsAhead => IsMiniEventInPromo && schedule_.GetState() == EventScheduleState.PROMOTION;
    private static bool IsOffered => ExperimentController.Variant(ExperimentNames.DUZU_MINI_EVENTS) > 0;
    public bool IsFeatureEligible => IsOffered && UserController.GetCurrentUser()?.Level >= Data.unlockLevel;
    public bool IsLocked => IsOffered && !IsFeatureEligible && State == EventScheduleState.STARTED;
    public bool IsMiniEventRunning => State == EventScheduleState.STARTED && IsFeatureEligible;
    public bool IsMiniEventsUnlocked => Data.isUnlocked || Data.isAutoUnlock;
    /// <summary>Whether the event is announced, and hasn't started yet.</summary>
    public bool IsMiniEventInPromo => State == EventScheduleState.PROMOTION;
    public bool CanShowPromo => IsMiniEventInPromo || IsMiniEventRunning && (!IsMiniEventsUnlocked || Data.isChestCollected);

    /// <summary>How many rewards the player has.</summary>
    public int Collected => Data.isChestCollected ? Steps.Count : Math.Clamp(Data.CurrentMilestone, 0, Math.Max(0, Steps.Count - 1));
    /// <summary>The next reward; null after the chest.</summary>
    public MiniEventStep? GetMilestoneReward() => Steps.ElementAtOrDefault(Collected);
    public MiniEventStep GetFinalChestReward() => Steps[^1];
    /// <summary>Whether all that is left is the chest.</summary>
    public bool IsChestReward => Collected == Steps.Count - 1;
    public bool IsMiniEventFinalRewardCollected => Data.isChestCollected;
    /// <summary>Whether the lobby has still to say that the event has begun.</summary>
    public bool CanShowMiniEventLiveSlide => IsMiniEventRunning && DuzuCache.ShowNewMiniEventLiveUi;
    /// <summary>Whether the lobby has still to say that a reward waits.</summary>
    public bool CanShowTaskTray => IsMiniEventRunning && claimableState && Data.MilestoneProgression != DuzuCache.MCurrentMilestone;
    public void SaveTaskShown() => DuzuCache.MCurrentMilestone = Data.MilestoneProgression;
    public bool claimableState => GetMilestoneReward() is { } next && Data.MilestoneProgression >= next.Point;

    public bool hasLobbyNotif() => DuzuCache.miniEventsRedDot || claimableState;

    public void DisableRedDot()
    {
        if (DuzuCache.miniEventsRedDot) DuzuCache.miniEventsRedDot = false;
    }

    public bool IsBoosted => boostEndTime_ > Clock.UtcNow;
    public long BoostSecondsLeft => Math.Max(0, (long)(boostEndTime_ - Clock.UtcNow).TotalSeconds);
    /// <summary>The pack with keys for money, where they are offered.</summary>
    public IapPack? Pack =>
        Data.iapPack is { pkgId.Length: > 0, prices.Length: > 0 } pack && ExperimentController.Variant(ExperimentNames.DUZU_MINI_EVENT_IAP) > 1 ? pack : null;
    public int BonusClipsLeft => Data.bonusTaskData is { bonusAdsPerDay.Length: > 0 } ? Math.Max(0, Data.bonusAdTaskLimit - Data.bonusAdTaskCompleted) : 0;

    public bool CheckEventIsActive(int ruleType, int gameType) => IsMiniEventRunning && !Data.isChestCollected;
    public string Art => Theme.Key;

    public bool CheckForDoubleUp(out float boosterMultiplier)
    {
        boosterMultiplier = IsBoosted ? Data.boostData.adBoostMultiplier : 1;
        return boosterMultiplier > 1;
    }

    public async Task GetMiniEvents()
    {
        var answer = await Server.Learn<MiniEventsWithReceipt>("/user/getMiniEvents",
            unheard: () => InitFailureView(NetworkController.ReasonOf(NetworkController.RETURN_CODE_HOST_UNREACHABLE, "")));
        if (!answer.Success)
        {
            InitFailureView(answer.Reason);
            return;
        }
        var (before, hadReward) = (Data.eventId, claimableState);
        SetMiniEventData(answer.Payload!.miniEventsData ?? new());
        // Only receipts tell of what is left.
        if (hadReward && Data.eventId != before) UserController.Instance.FetchPlayerReceipt(false);
    }

    private void InitFailureView(string reason)
    {
        TWLogger.Log($"MiniEvents: Failure View Initialized: {reason}");
        Failure = reason;
        Tell();
    }

    public void MergeRefreshRewardData(MiniEventRefresh.Part refresh)
    {
        foreach (var (old, now) in Data.Rewards.Zip(refresh.rewards)) old.rewardId = now.rewardId;
        if (Data.FinalReward is { } last && refresh.finalReward is { } other) last.rewardId = other.rewardId;
        Steps = MiniEventStep.AllOf(Data);
        Tell();
    }

    /// <summary>Updates the player's number of keys from the answer to something that may have brought some.</summary>
    internal void UpdateMilestoneProgressData(MiniEventProgression news)
    {
        // Below 0 it says nothing.
        if (!IsTold || news.milestone < 0) return;
        SetBoost(news.isBoosted, news.boostStartTimestamp);
        IsMetaOfferCompletion = news.animateMetaOfferCompletion;
        // During a game the table tells of keys before the server's answers count them.
        SetKeys(GameController.Instance.IsActive() ? Math.Max(news.milestone, Data.MilestoneProgression) : news.milestone, news.animateLobby);
        IsMetaOfferCompletion = false;
    }

    /// <summary>Adds keys won during a game, or for a clip: the server has them in its next answer.</summary>
    internal void AddMiniEventsProg(int keys)
    {
        if (IsTold && keys > 0) SetKeys(Math.Min(Data.MilestoneProgression + keys, GetFinalChestReward().Point), true);
    }

    /// <summary>Shows keys at the seat of whoever has won them. What comes in a burst is shown at once.</summary>
    internal void OnTaskProgress(TaskProgressNotificationPacket news)
    {
        if (news.miniEventsProgress is not (> 0 and var keys)) return;
        if (news.pid == UserController.GetCurrentUser()?.Pid) AddMiniEventsProg(keys);
        if (!IsMiniEventRunning) return;
        miniEventsProgDelta_ += keys;
        if (IsScheduled(nameof(miniEventsProgDelta_))) return;
        Schedule(nameof(miniEventsProgDelta_), () =>
        {
            var (count, player) = (miniEventsProgDelta_, GameController.Instance.Game?.GetPlayerById(news.pid));
            miniEventsProgDelta_ = 0;
            if (player != null) ActionMiniEventsAnimateKey.Create(count, player.Index).RunAction();
        }, BurstTime);
    }

    private void SetKeys(int keys, bool flies)
    {
        if (flies && keys > Data.MilestoneProgression) FlyKeys();
        Data.MilestoneProgression = keys;
        Tell();
    }

    /// <summary>Lets all that games have brought fly to the event's card at once, when the player is back in the lobby.</summary>
    private void FlyKeys()
    {
        if (flight_ is not { IsDone: false }) flight_ = StartRoutine(Fly());
    }

    private IEnumerator Fly()
    {
        yield return Wait.Until(LobbyAction.IsLobbyFree);
        ActionInitiateFlyIconToTarget.Create(new("mini_event", Theme.Key)).RunAction();
    }

    /// <summary>Offers the uncollected rewards of the last event.</summary>
    public void GetUncollectedRewards(MiniEventsUncollectedRewards left)
    {
        var told = JSONNode.Object();
        if (left.coins > 0) told["coins"] = left.coins;
        if (left.cash > 0) told["cash"] = left.cash;
        if (left.vantor.Count > 0) told["vantor"] = left.vantor;
        List<TokkaraPassReward> rewards = told.Count > 0 ? TokkaraPassReward.DeserializeBulk(told) : [];
        if (left.things.Count > 0) rewards.AddRange(left.things.SelectMany(TokkaraPassReward.DeserializeBulk));
        else if (left.chest > 0) rewards.Add(new(TokkaraPassReward.RewardType.chest, "GOLD", left.chest));
        left_.Offer(rewards, "MINI_EVENT_NAME");
    }

    /// <summary>Shows the chest. What was in it is the player's already.</summary>
    private static void ShowChest(JSONNode chest, JSONNode contents)
    {
        if (!chest.IsObject || !contents.IsObject) return;
        var opened = JSONNode.Parse("""{ "chests": [{ "type": "GOLD", "rewards": {} }] }""");
        opened["chests"][0]["rewards"]["rewards"] = contents;
        DuzuRewardController.Instance.TriggerRewardFlow(DuzuRewards.FromJson(opened));
    }

    /// <summary>Begins the event for the player, who has pressed the button for it; false when that failed.</summary>
    public async Task<bool> UnlockMiniEvents(Button button)
    {
        Count("button", "lets_go");
        if (await Ask<MiniEventsWithReceipt>(button, "/user/unlockMiniEvents") is not { Payload.miniEventsData: { } data }) return false;
        SetMiniEventData(data);
        return IsMiniEventsUnlocked;
    }

    public async Task GetBoosterOnCash(Button button)
    {
        var cost = Data.boostData.cashCost;
        if (PurchaseConfirmation.CanPay(ItemTypes.Cash, cost, "Mini_Event_Cash_Boost")
            && await Ask<MiniEventsBoostResponse>(button, "/user/buyMiniEventsBooster",
                new BuyMiniEventBoost { bought = Data.boostData.cashBoosterUseCount, price = cost }) is { Payload.boosterData: { } boost } answer)
        {
            // It has run since the server wrote its answer.
            boost.boostEndTime -= (long)(answer.requestTimeInMs / 2);
            SetBoost(boost);
            Utils.ShowPurseAtTheTable();
        }
    }

    private void SetBoost(MiniEventBoostData boost)
    {
        Data.boostData = boost;
        SetBoost(boost.isBoosted, boost.boostEndTime);
        Tell();
    }

    private static async Task<ResponsePayload<T>?> Ask<T>(Button button, string path, object? request = null) where T : class, new()
    {
        if (Utils.CheckAndShowOfflinePopup()) return null;
        var answer = await Utils.SpinUntil(button.Object, Server.Call<T>(path, request));
        if (!answer.Success) Claim.Explain(answer);
        return answer;
    }

    public void TriggerAd()
    {
        TW.StatsController.CountV2("ads", 1, "mini_events", Data.eventId);
        AdsController.Instance.ShowRewardedVideo(AdsController.RewardedPlacements.MINI_EVENT, [], OnAdsReward);
    }

    private void OnAdsReward()
    {
        TW.StatsController.CountV2("minievent", 1, "ad_completed", "", "", "mini_events", "client");
        var boost = Data.boostData;
        (boost.isBoosted, boost.boostEndTime) = (true, 1000 * boost.boosterTimerInSec);
        boost.adBoosterUseCount++;
        SetBoost(boost);
    }

    public void TriggerBonusAd() => AdsController.Instance.ShowRewardedVideo(AdsController.RewardedPlacements.MINI_EVENT_BONUS_ADS, [], () =>
    {
        Data.bonusAdTaskCompleted++;
        AddMiniEventsProg(Data.bonusTaskData?.bonusPoints ?? 0);
    });

    /// <param name="button">The button that was pressed.</param>
    /// <param name="from">Where the reward is seen.</param>
    public async Task CollectMilestoneReward(Button button, Frame from)
    {
        Count("button", IsChestReward ? "grand_reward_collect" : "milestone_reward_collect");
        var request = new CollectMiniEventReward { eventId = Data.eventId, step = Data.CurrentMilestone };
        if (await Claim.Take<MiniEventsWithReceipt>(button, "/user/collectMiniEventsMilestoneReward", request, from, closes: false) is not { } answer)
        {
            Log.Watch(GetMiniEvents());
            return;
        }
        if (answer.miniEventsData is { } data) SetMiniEventData(data);
        ShowChest(answer.chest, answer.rewards);
    }

    public static void Count(string counter, string what, string detail = "") =>
        TW.StatsController.CountV2(counter, 1, "mini_events", what, Instance.Data.eventId, detail);

    public void ShowPopup() => ActionShowPopup.Create(CanShowPromo ? POPUPS.MINI_EVENT_PROMO_POPUP : POPUPS.MINI_EVENT_TASK_POPUP).RunAction();
}
