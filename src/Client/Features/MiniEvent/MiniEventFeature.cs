/*
 * Connects the mini event to the lobby, the table and the server's messages. The rows hand
 * incoming data to MiniEventController and describe the event's cards, tasks and rewards through
 * delegates that ask the controller again on each call, so the feature keeps no state of its own.
 * The overrides pass on what other answers say about keys and rewards. A click on a card leads to
 * ShowPopup, where the controller picks the promo or the tasks. MiniEventLobbyAutoShow brings up
 * the promo without a click.
 */
namespace Duzu;

public sealed class MiniEventFeature : Feature
{
    private const string Picture = "Art/mini-games", Name = "MINI_EVENT_NAME";

    private static MiniEventController MiniEvent => MiniEventController.Instance;
    /// <summary>
    /// Looked up on each call, because the title comes with the theme, which may finish loading
    /// after the event's data has arrived.
    /// </summary>
    private static string Title => LanguageManager.Instance.GetText(MiniEvent.Theme.Title);

    /// <summary>
    /// At most one of the two cards and the locked entry applies at a time. The first card needs a
    /// running event with its chest uncollected, the second an announced event or a collected
    /// chest, and the locked entry a player below the unlock level. In the news, the start of a
    /// still locked event comes before a waiting reward, and showing either one stores that it was
    /// shown, so it doesn't repeat.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        new Told<MiniEventsData>("miniEventsData", data => MiniEvent.SetMiniEventData(data)) { Needs = "theme" },
        new Told<MiniEventsUncollectedRewards>("miniEventsUncollectedRewards", left => MiniEvent.GetUncollectedRewards(left)),
        new AtTable<TaskProgressNotificationPacket>(news => MiniEvent.OnTaskProgress(news)),
        new EventHubUI
        {
            Name = "mini_event", Place = LobbyPlace.Event, Priority = 11, Colour = "plum", FeatureSprite = Picture, Feature = DuzuFeature.MINI_EVENT,
            Face = () => MiniEvent.Theme.Key, TitleText = Name, Title = () => Title,
            IsThere = () => MiniEvent.IsMiniEventRunning && !MiniEvent.IsMiniEventFinalRewardCollected, SecondsLeft = () => MiniEvent.SecondsLeft,
            Badge = () => MiniEvent.claimableState ? 1 : 0, CanShowRedDot = () => MiniEvent.hasLobbyNotif(),
            GetCardProgress = () => MiniEvent.IsMiniEventsUnlocked && MiniEvent.GetMilestoneReward() is { } next
                ? new(MiniEvent.Data.MilestoneProgression, next.Point) { Next = next.Point, rewardAvaliable = MiniEvent.claimableState }
                : null,
            News = () => MiniEvent switch
            {
                { IsMiniEventsUnlocked: false, CanShowMiniEventLiveSlide: true } => new LobbyNews("mini_event", "MINI_EVENT_NEWS")
                {
                    Picture = MiniEvent.Theme.Key, SecondsLeft = () => MiniEvent.SecondsLeft,
                    OnShowAction = () => DuzuCache.ShowNewMiniEventLiveUi = false,
                },
                { CanShowTaskTray: true } => new EventHubTaskTryMeta("mini_event_reward", "EVENT_REWARD_WAITS")
                {
                    Picture = MiniEvent.Theme.Key, OnShowAction = MiniEvent.SaveTaskShown,
                },
                _ => null,
            },
            OnCardClick = onEventButtonClicked,
        },
        // Among all events: one that is announced, or that the player has finished.
        new EventHubUI
        {
            Name = "mini_event_soon", Place = LobbyPlace.Hub, FeatureSprite = Picture, Face = () => MiniEvent.Theme.Key, TitleText = Name, Title = () => Title,
            IsThere = () => MiniEvent.IsFeatureEligible && MiniEvent.IsMiniEventInPromo
                || MiniEvent.IsMiniEventRunning && MiniEvent.IsMiniEventFinalRewardCollected,
            Note = () => MiniEvent.IsMiniEventInPromo
                ? LanguageManager.Instance.GetText(MiniEvent.IsAhead ? "START_TIMER_TOKEN" : "END_TIMER_TOKEN",
                    ("NUM", LobbyCard.TimeText(MiniEvent.SecondsLeft)))
                : LanguageManager.Instance.GetText("ME_COLLECTED_TOKEN"),
            OnCardClick = onEventButtonClicked,
        },
        LobbyEntries.Locked("mini_event", Picture, Name, () => MiniEvent.Data.unlockLevel, () => MiniEvent.IsLocked),
        // One line for all of its tasks: they bring keys again and again, and those lead to the next reward.
        new InGameEvent
        {
            Name = "mini_event", Picture = () => MiniEvent.Theme.Key, Header = () => Title, Colour = "plum", Priority = 1, Gain = () => MiniEvent.Theme.Key,
            Open = () => MiniEvent.ShowPopup(),
            IsThere = () => MiniEvent is { IsMiniEventRunning: true, IsMiniEventsUnlocked: true, Data.isChestCollected: false },
            Tasks = () => MiniEvent.GetMilestoneReward() is { } next ? [StatusOf(next)] : [],
        },
        new CountedReward("miniEventKeys", "Art/mini-games", "MINI_EVENT_NAME") { Order = 2, Event = "miniEvents", Face = () => MiniEvent.Theme.Key },
        // Items can be won with the rewards that the player hasn't reached yet.
        new GivesRewards(DuzuFeature.MINI_EVENT, (type, id) =>
            MiniEventController.Instance is { IsMiniEventRunning: true } events
                ? RewardSources.Among(events.Steps.Skip(events.Collected).SelectMany(step => step.Items), type, id,
                    new(events.Theme.Key, events.Theme.Title, events.ShowPopup))
                : null),
    ];

    private static void onEventButtonClicked()
    {
        MiniEventController.Count("button", "lobby_button");
        // This clears only the stored dot. The card keeps its notification while a reward can be
        // claimed.
        MiniEvent.DisableRedDot();
        MiniEvent.ShowPopup();
    }

    /// <summary>
    /// The id holds the number of rewards collected, so each step counts as a task of its own:
    /// after two rewards of event "e7" it is "e7.2", after the third "e7.3". Progress is capped at
    /// the target, so 120 keys towards 100 show as 100 of 100. Only the step's first item is shown.
    /// </summary>
    private static InGameEventTaskStatusData StatusOf(MiniEventStep next) => new()
    {
        TaskId = $"{MiniEvent.Data.eventId}.{MiniEvent.Collected}", CurrentProgress = Math.Min(MiniEvent.Data.MilestoneProgression, next.Point),
        TargetProgress = next.Point, Icon = "Art/gift", Text = LanguageManager.Instance.GetText("MINI_EVENT_NEXT"),
        Rewards = [.. next.Items.Take(1).Select(InGameEventTaskRewardData.Of)],
    };

    public override void OnLobby(LobbyComponent lobby)
    {
        // Running includes the level check, so a player for whom the event is locked isn't
        // counted.
        if (MiniEvent.IsMiniEventRunning) TW.StatsController.CountV2("debug", 1, "minievent_debug", "Button_instantiate", "Visible");
    }

    public override void OnTaskProgress(TaskProgress progress)
    {
        // An answer without this part leaves the keys alone. The controller also drops news that
        // comes before the event has started with its steps.
        if (progress.miniEvents is { } told) MiniEvent.UpdateMilestoneProgressData(told);
    }

    public override void OnRefreshedRewards(RefreshRewardsResponse answer)
    {
        // The new ids are matched to the held rewards by position, not by key, so both lists must
        // have the same order. If three are told for five held, the last two keep their old ids.
        if (answer.Part<MiniEventRefresh>().miniEventsData is { } refresh) MiniEvent.MergeRefreshRewardData(refresh);
    }

    /// <summary>Notes keys that an offer or a clip has brought.</summary>
    public override void OnGranted(DuzuRewards rewards)
    {
        // The count only triggers a fetch and isn't added here, so the total comes from the server
        // and the keys aren't counted twice.
        if (rewards.Count("miniEventKeys") > 0) Log.Watch(MiniEvent.GetMiniEvents());
    }
}

/// <summary>A new mini event shows itself once.</summary>
public sealed class MiniEventLobbyAutoShow : ILobbyAutoShow
{
    private static MiniEventController MiniEvent => MiniEventController.Instance;

    public int GetPopUpId() => POPUPS.MINI_EVENT_PROMO_POPUP;
    public int GetPriority() => 298;
    /// <summary>
    /// The promo popup stores the event's id whenever it opens, also after a click, which makes
    /// this false until an event with another id runs. An event that is already unlocked isn't
    /// shown this way.
    /// </summary>
    public bool CanShow() => MiniEvent.IsMiniEventRunning && !MiniEvent.IsMiniEventsUnlocked && DuzuCache.MiniEventId != MiniEvent.Data.eventId;
}
