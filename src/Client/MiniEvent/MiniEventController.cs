/*
 * Holds the mini event that runs or comes next and tells listeners when it changes. Whole events
 * come in through Take, from login, Refresh, Ask and left rewards, while games send only progress,
 * through UpdateMilestoneProgressData. Take turns the told times into moments on the clock, loads
 * the theme and calls Refreshed, which sets the reminders and the multiplier handler and raises
 * Changed. A timer asks for the next event once this one has ended. The lobby entries, in-game
 * line and reward hooks at the end read the same controller and keep no state themselves.
 */
using System.Collections;

namespace Duzu;

/// <summary>The mini event that runs or comes next, as the server has last told it.</summary>
public sealed partial class MiniEventController : AbstractController<MiniEventController>, IEventMultiplierHandler
{
    /// <summary>Seconds between two looks at the clock.</summary>
    private const float Beat = 5;

    private readonly ScheduleEventData schedule_ = new();
    /// <summary>
    /// Until the first Take this is the earliest date there is, so IsBoosted is false.
    /// </summary>
    private DateTime boostEndTime_;
    /// <summary>
    /// The callback goes through Instance because a field initializer can't use the object's own
    /// members.
    /// </summary>
    private readonly LeftRewards<MiniEventAnswer> left_ = new("/user/collectMiniEventsUncollectedReward", answer => Instance.Take(answer.miniEventsData));
    /// <summary>
    /// True while Follow waits for the server, so that FollowTime doesn't send a second request.
    /// </summary>
    private bool isAsking_;
    /// <summary>
    /// The latest flight of keys; while it isn't done, FlyKeys starts no other.
    /// </summary>
    private Routine? flight_;

    /// <summary>
    /// Starts as an event object rather than null, so readers need no null check before the first
    /// Take.
    /// </summary>
    public MiniEventsData Data { get; private set; } = new();
    public MiniEventTheme Theme { get; } = new();
    public event Action? Changed;

    protected override void Initialize() => Schedule(FollowTime, 1, Beat);

    public void Take(MiniEventsData data)
    {
        // Must be compared before Data is replaced. Counts of two different events say nothing
        // about a gain, hence the check of the id.
        if (data.eventId == Data.eventId && data.MilestoneProgression > Data.MilestoneProgression) FlyKeys();
        Data = data;
        // Times are told as milliseconds from now: 60,000 means one minute ahead. Data must
        // therefore be taken as it arrives, since taking the same data again later would push all
        // its times back.
        DateTime At(long told) => Clock.UtcNow.AddMilliseconds(told);
        (schedule_.promotionTime, schedule_.startTime, schedule_.endTime, boostEndTime_) = (At(data.promotionTime), At(data.startTime), At(data.endTime), At(data.boostData.boostEndTime));
        // Refreshed is handed over here and also called below. State is NONE until the theme is
        // loaded, so whatever depends on it has to be worked out again afterwards.
        Theme.Load(data.theme, Refreshed);
        left_.Offer(data.left, "MINI_EVENT_NAME");
        Refreshed();
    }

    private void Refreshed()
    {
        Remind();
        // Decided anew at each refresh, so that an event that is over, or that the player hasn't
        // unlocked, is left without a handler.
        if (IsMiniEventRunning && Data.isUnlocked) EventsMultiplierController.Instance.RegisterHandlers(EventMultiplierEvents.MINIEVENT, this);
        else EventsMultiplierController.Instance.UnRegisterHandlers(EventMultiplierEvents.MINIEVENT);
        Log.Tell(Changed);
    }

    /// <summary>While the game is in the background: when it begins and, as long as there is something to win, a few hours before its end.</summary>
    private void Remind()
    {
        // Both reminders are passed on at each refresh, with 0 for the time where there is nothing
        // to remind of, such as when the level is too low or the chest is already collected.
        var (isSoon, isOn) = (IsFeatureEligible && State == EventScheduleState.PROMOTION, IsMiniEventRunning && Data is { isUnlocked: true, isChestCollected: false });
        _TWSDK.NotificationHelper.Remind("mini_event_start_notification", Theme.Title, "MINI_EVENT_NEWS", isSoon ? _TWSDK.NotificationHelper.UntilPolite(SecondsLeft) : 0, "mini_event");
        _TWSDK.NotificationHelper.RemindOfLastDay("mini_event_end_notification", Theme.Title, isOn ? SecondsLeft : 0, "mini_event");
    }

    /// <summary>None before it is announced.</summary>
    public EventScheduleState State => Data.eventId.Length == 0 || !Theme.IsLoaded ? EventScheduleState.NONE : schedule_.GetState();
    public long SecondsLeft => schedule_.GetSecondsLeft();
    /// <summary>
    /// With no current user the comparison is with null and gives false.
    /// </summary>
    public bool IsFeatureEligible => UserController.GetCurrentUser()?.Level >= Data.unlockLevel;
    public bool IsMiniEventRunning => State == EventScheduleState.STARTED && IsFeatureEligible;
    /// <summary>There is a promotion to see rather than the tasks.</summary>
    public bool CanShowPromo => State == EventScheduleState.PROMOTION || IsMiniEventRunning && (!Data.isUnlocked || Data.isChestCollected);

    public bool IsBoosted => boostEndTime_ > Clock.UtcNow;
    /// <summary>
    /// A boost that ended ten seconds ago gives 0, not -10; parts of a second are dropped.
    /// </summary>
    public long BoostSecondsLeft => Math.Max(0, (long)(boostEndTime_ - Clock.UtcNow).TotalSeconds);

    /// <summary>
    /// The rule and the game type make no difference: any table counts as long as the chest is
    /// still to be won.
    /// </summary>
    public bool CheckEventIsActive(int ruleType, int gameType) => IsMiniEventRunning && !Data.isChestCollected;

    /// <summary>
    /// With a running boost of 2 this gives 2 and true. Without one it gives 1 and false, so
    /// multiplying by the result changes nothing.
    /// </summary>
    public bool CheckForDoubleUp(out float boosterMultiplier)
    {
        boosterMultiplier = IsBoosted ? Data.boostData.adBoostMultiplier : 1;
        return boosterMultiplier > 1;
    }

    public async Task Refresh()
    {
        // A failed call leaves the earlier event in place.
        if (await Server.Call<MiniEventAnswer>("/user/getMiniEvents") is { Success: true } answer) Take(answer.Payload!.miniEventsData);
    }

    /// <summary>The next event is told when this one is over.</summary>
    private void FollowTime()
    {
        // An ended event stays ENDED until new data replaces its times, so after a failed request
        // the next beat tries again.
        if (!isAsking_ && State == EventScheduleState.ENDED && !NetworkController.Instance.IsUserOffline()) Log.Watch(Follow());
    }

    private async Task Follow()
    {
        isAsking_ = true;
        // The flag must fall even when the call throws, or the next event would never be asked
        // for.
        try { await Refresh(); }
        finally { isAsking_ = false; }
    }

    /// <summary>A game has brought something.</summary>
    internal void UpdateMilestoneProgressData(MiniEventProgression news)
    {
        // Late news of an earlier event must not change the count of this one.
        if (news.eventId != Data.eventId) return;
        if (news.milestone > Data.MilestoneProgression) FlyKeys();
        // The count never falls: with 40 keys held, news of 35 leaves 40.
        Data.MilestoneProgression = Math.Max(Data.MilestoneProgression, news.milestone);
        // Tasks and progress are matched by position, so both must be in the same order. Zip stops
        // at the shorter one, and tasks beyond it keep their progress.
        foreach (var (task, progress) in Data.taskData.Zip(news.progress)) task.progress = progress;
        Log.Tell(Changed);
    }

    /// <summary>All that games have brought flies to the event's card at once, when the player is back in the lobby.</summary>
    private void FlyKeys()
    {
        // Keys gained while a flight still waits for the lobby share that flight.
        if (flight_ is not { IsDone: false }) flight_ = StartRoutine(Fly());
    }

    private IEnumerator Fly()
    {
        yield return Wait.Until(LobbyAction.IsLobbyFree);
        ActionInitiateFlyIconToTarget.Create("mini_event", Theme.Key).RunAction();
    }

    /// <summary>The player sets out, or buys more keys.</summary>
    public async Task<bool> Ask(Button button, string path, object request)
    {
        // Returns before the spinner is shown, so there is none to hide.
        if (Utils.CheckAndShowOfflinePopup()) return false;
        Utils.ShowSpinner(button.Object);
        var answer = await Server.Call<MiniEventAnswer>(path, request);
        Utils.HideSpinner(button.Object);
        // A success carries the whole event, so Take brings the data, reminders and listeners up
        // to date; a failure is explained and changes no data.
        if (answer.Success) Take(answer.Payload!.miniEventsData);
        else Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
        return answer.Success;
    }

    public static void Count(string counter, string what, string detail = "") => TW.StatsController.CountV2(counter, 1, "mini_events", what, Instance.Data.eventId, detail);

    public void ShowPopup() => ActionShowPopup.Create(CanShowPromo ? POPUPS.MINI_EVENT_PROMO_POPUP : POPUPS.MINI_EVENT_TASK_POPUP).RunAction();
}

/// <summary>A new mini event shows itself once.</summary>
public sealed class MiniEventLobbyAutoShow : ILobbyAutoShow
{
    private static MiniEventController MiniEvent => MiniEventController.Instance;

    public int GetPopUpId() => POPUPS.MINI_EVENT_PROMO_POPUP;
    public int GetPriority() => 298;
    /// <summary>
    /// An event is new as long as its id differs from the one in the cache. Players who have
    /// unlocked it aren't shown it again.
    /// </summary>
    public bool CanShow() => MiniEvent.IsMiniEventRunning && !MiniEvent.Data.isUnlocked && DuzuCache.MiniEventId != MiniEvent.Data.eventId;
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);
    public void OnShowComplete(bool shown) { }
}

public static partial class LoginSteps
{
    public static readonly bool MiniEvent = Told<MiniEventsData>("miniEventsData", data => MiniEventController.Instance.Take(data));
    /// <summary>
    /// The same news may also come through RouterMessages below. Taking it twice is harmless, since
    /// the second time sets the same numbers.
    /// </summary>
    public static readonly bool MiniEventAtTable = Settled.Add(_ =>
        GameController.Instance.FeatureData.Register(new TaskNews<MiniEventProgression>(MiniEventProgression.Key, news => MiniEventController.Instance.UpdateMilestoneProgressData(news))));
}

public static partial class RouterMessages
{
    public static readonly bool MiniEvent = Hear<MiniEventProgression>(news => MiniEventController.Instance.UpdateMilestoneProgressData(news));
}

public static partial class LobbyEntries
{
    private static MiniEventController MiniEvent => MiniEventController.Instance;
    private static string MiniEventName => LanguageManager.Instance.GetText(MiniEvent.Theme.Title);

    /// <summary>
    /// Gives way to NextMiniEvent once the chest is collected. Progress counts from zero, not from
    /// the last reward: 30 keys with the next reward at 40 fill three quarters.
    /// </summary>
    public static readonly LobbyEntry MiniEventNow = new()
    {
        Name = "mini_event", Place = LobbyPlace.Event, Priority = 11, Colour = "plum", Picture = "Art/mini-games", Feature = DuzuFeature.MINI_EVENT, Face = () => MiniEvent.Theme.Key, Token = "MINI_EVENT_NAME", Title = () => MiniEventName,
        IsThere = () => MiniEvent.IsMiniEventRunning && !MiniEvent.Data.isChestCollected, SecondsLeft = () => MiniEvent.SecondsLeft, Badge = () => MiniEvent.Data.HasReward ? 1 : 0,
        Progress = () => MiniEvent.Data is { isUnlocked: true, NextReward: { } next } data ? (Math.Min(1, (float)data.MilestoneProgression / next.point), next.point) : (0, 0),
        News = () => MiniEvent.Data.isUnlocked ? null : new($"mini_event_{MiniEvent.Data.eventId}", "MINI_EVENT_NEWS") { Picture = MiniEvent.Theme.Key, SecondsLeft = () => MiniEvent.SecondsLeft },
        Open = () => MiniEvent.ShowPopup(),
    };

    /// <summary>Among all events: one that is announced, or that the player has finished.</summary>
    public static readonly LobbyEntry NextMiniEvent = new()
    {
        Name = "mini_event_soon", Place = LobbyPlace.Hub, Picture = "Art/mini-games", Face = () => MiniEvent.Theme.Key, Token = "MINI_EVENT_NAME", Title = () => MiniEventName,
        IsThere = () => MiniEvent.IsFeatureEligible && MiniEvent.State == EventScheduleState.PROMOTION || MiniEvent.IsMiniEventRunning && MiniEvent.Data.isChestCollected,
        Note = () => MiniEvent.State == EventScheduleState.PROMOTION ? LanguageManager.Instance.GetText("START_TIMER_TOKEN", new Dictionary<string, string> { ["NUM"] = Utils.FormatOneTime(MiniEvent.SecondsLeft) }) : LanguageManager.Instance.GetText("QUEST_COLLECTED"),
        Open = () => MiniEvent.ShowPopup(),
    };

    /// <summary>
    /// For players below the level, and only while the event runs; a promotion isn't shown to them,
    /// because NextMiniEvent asks for the level too.
    /// </summary>
    public static readonly LobbyEntry LockedMiniEvent = Locked("mini_event", "Art/mini-games", "MINI_EVENT_NAME", () => MiniEvent.Data.unlockLevel, () => MiniEvent is { State: EventScheduleState.STARTED, IsFeatureEligible: false });
}

public static partial class InGameEvents
{
    private static MiniEventController MiniEvent => MiniEventController.Instance;

    /// <summary>One line for all of its tasks: they bring keys again and again, and those lead to the next reward.</summary>
    public static readonly InGameEvent MiniEventNow = new()
    {
        Name = "mini_event", Picture = () => MiniEvent.Theme.Key, Header = () => LanguageManager.Instance.GetText(MiniEvent.Theme.Title), Colour = "plum", Priority = 1,
        IsThere = () => MiniEvent.IsMiniEventRunning && MiniEvent.Data is { isUnlocked: true, isChestCollected: false },
        Tasks = () => MiniEvent.Data is { NextReward: { } next } data ? [PlayedTask.StatusOf($"{data.eventId}.{data.CurrentMilestone}", new() { quantity = next.point, progress = Math.Min(data.MilestoneProgression, next.point), reward = next.reward }) with { Icon = "Art/gift", Text = LanguageManager.Instance.GetText("MINI_EVENT_NEXT") }] : [],
        Gain = () => MiniEvent.Theme.Key, Open = () => MiniEvent.ShowPopup(),
    };
}

public static partial class RewardSteps
{
    /// <summary>An offer or a clip has brought keys.</summary>
    public static readonly bool MiniEvent = Granted.Add(rewards => { if (rewards.miniEventKeys > 0) Log.Watch(MiniEventController.Instance.Refresh()); });
}

public static partial class RewardSources
{
    /// <summary>The way to the chest brings it.</summary>
    public static readonly bool MiniEvent = Add(DuzuFeature.MINI_EVENT, (type, id) =>
        MiniEventController.Instance is { IsMiniEventRunning: true } events && events.Data.Rewards.Skip(events.Data.CurrentMilestone).Any(step => Holds(step.reward, type, id))
            ? new(events.Theme.Key, events.Theme.Title, events.ShowPopup) : null);
}
