namespace Duzu;

/// <summary>An event of the server's calendar. It needs nothing of its own on the client but its texts.</summary>
public sealed class LiveEvent : ScheduleEventData
{
    public string Token = "", Info = "", Picture = "", Colour = "";
    public int Priority;

    public static LiveEvent From(JSONNode node)
    {
        var live = new LiveEvent
        {
            Token = node["token"].Text, Info = node["info"].Text, Picture = node["picture"].Text, Colour = node["colour"].Text,
            Priority = node["priority"].Int,
        };
        live.Deserialize(node);
        return live;
    }
}

/// <summary>The event hub: the events of the server's calendar beside those that have a feature of their own, and the order of them all.</summary>
public sealed class EventHubController : AbstractController<EventHubController>
{
    /// <summary>Where the server has no order of its own.</summary>
    private static readonly EventsType[] defaultOrder_ =
    [
        EventsType.Coop, EventsType.Streak, EventsType.Quest, EventsType.Collection, EventsType.MiniEvent, EventsType.EventHubChest, EventsType.RaceEvent,
        EventsType.Album, EventsType.DailyChallenge, EventsType.Puzzle,
    ];

    private EventHubConfig eventHubConfig_ = new();
    private LiveEvent[] live_ = [];
    private Renewal renewal_ = null!;

    /// <summary>Behind one that is over the server has another.</summary>
    protected override void Initialize() =>
        renewal_ = new(this, () => Array.Exists(live_, IsOver), () => UserController.Instance.GetExtendedUserData());

    private static bool IsOver(LiveEvent live) => live.GetState() == EventScheduleState.ENDED;

    private const string Ftue = "eventHubFtue";

    /// <summary>The way to the hub is still to be shown to the player.</summary>
    public static bool CanShowFTUE() => DuzuCache.GetEventHubCache()[Ftue].Bool;

    public static void ChangeFTUEPendingStatus(bool pending)
    {
        if (!DuzuCache.GetEventHubCache().Has(Ftue)) DuzuCache.ResetEventHubCache();
        var data = DuzuCache.GetEventHubCache();
        data[Ftue] = pending;
        DuzuCache.SetEventHubCache(data);
    }

    public static void ShowEventHub() => ActionShowPopup.Create(POPUPS.EVENT_HUB_POPUP).RunAction();

    private static int Variant => ExperimentController.Variant(ExperimentNames.DUZU_EVENT_HUB);
    /// <summary>What is most important has a tile of its own beside it.</summary>
    public static bool IsEligibleForEventHub() => Variant == 2;
    /// <summary>Every event is behind it.</summary>
    public static bool IsEligibleForEventHubStatic() => Variant == 3;
    /// <summary>Without it each event has its own tile, as long as there is room.</summary>
    public static bool HasHub => IsEligibleForEventHub() || IsEligibleForEventHubStatic();

    /// <summary>The smallest comes first.</summary>
    private Dictionary<string, int> getEventsPriority() =>
        eventHubConfig_.EventPriorities ?? defaultOrder_.Index().ToDictionary(kind => $"{kind.Item}", kind => kind.Index);

    /// <summary>As the server wants them for this player; what it doesn't name comes last.</summary>
    internal List<LobbyEntry> ReorderCardsByPriority(IEnumerable<LobbyEntry> entries)
    {
        var priorities = getEventsPriority();
        return [.. entries.OrderBy(entry => priorities.GetValueOrDefault($"{entry.EventType}", int.MaxValue))];
    }

    /// <param name="events">Of the calendar.</param>
    /// <param name="data">Null when nothing has changed for the hub.</param>
    public void OnUserLogin(JSONNode events, EventHubClientData? data)
    {
        if (data != null)
        {
            eventHubConfig_ = data.eventHubConfig;
            ChangeFTUEPendingStatus(data.ShowFtue);
        }
        live_ = [.. events.Select(LiveEvent.From)];
        if (!Array.Exists(live_, IsOver)) renewal_.Restart();
        LobbyEntries.Added.Clear();
        LobbyEntries.Added.AddRange(live_.SelectMany(Entries));
        foreach (var next in live_) Remind(next);
    }

    /// <summary>While the game is in the background: when what has been announced begins, or in the morning, should it still run then.</summary>
    private static void Remind(LiveEvent live)
    {
        if (live.GetState() != EventScheduleState.PROMOTION) return;
        var wait = _TWSDK.NotificationHelper.UntilPolite(live.GetSecondsLeft());
        if (Clock.UtcNow.AddMilliseconds(wait) < live.endTime)
            _TWSDK.NotificationHelper.QueueLocalNotification(live.Token, live.Info, wait, $"{live.eventId}_start_notification", live.eventId);
    }

    /// <summary>In the lobby while it runs, and in the hub before.</summary>
    private static IEnumerable<LobbyEntry> Entries(LiveEvent live)
    {
        LobbyEntry Entry(LobbyPlace place, EventScheduleState state, Func<long> left, Func<string>? note) => new()
        {
            Name = live.eventId, Place = place, FeatureSprite = live.Picture, TitleText = live.Token, Colour = note == null ? live.Colour : "plum",
            Priority = note == null ? live.Priority : -10 + live.Priority,
            IsThere = () => live.GetState() == state, SecondsLeft = left, Note = note, WorksOffline = true, OnCardClick = () => Tell(live),
            News = () => state == EventScheduleState.STARTED ? new($"{live.eventId} {live.startTime:yyyy-MM-dd}", live.Info) : null,
        };
        yield return Entry(LobbyPlace.Event, EventScheduleState.STARTED, () => live.GetSecondsLeft(), null);
        yield return Entry(LobbyPlace.Hub, EventScheduleState.PROMOTION, () => live.GetSecondsLeft(),
            () => LanguageManager.Instance.GetText("START_TIMER_TOKEN",
                new Dictionary<string, string> { ["NUM"] = Utils.FormatOneTime(live.GetSecondsLeft()) }));
    }

    private static void Tell(LiveEvent live)
    {
        // Who chooses a bet is on the way to a game already.
        if (live.GetState() == EventScheduleState.STARTED && !OnlineGameStartPopupResolver.IsActive())
            ActionShowGenericPopup.Create(live.Token, live.Info, () => ActionShowOnlineGamePopup.CreateOnline(GameType.NONE, RuleType.NONE).RunAction(),
                primaryButtonText: "PLAY_NOW_TOKEN", showClose: true)
                .RunAction();
        else ActionShowGenericPopup.Create(live.Token, live.Info, primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction();
    }
}

public sealed class EventHubFeature : Feature
{
    public override IEnumerable<object> Rows => [EventHubChestController.Entry];

    public override void AddExtendedParams(Dictionary<string, string> form)
    {
        if (DuzuCache.HasSeenEventHubFtue) form[EventHubClientData.Seen] = "1";
    }

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        EventHubController.Instance.OnUserLogin(answer.dataNode["liveEvents"], answer.dataNode["eventHubData"].As(Records.Read<EventHubClientData>));
        EventHubChestController.Instance.OnUserLogin(answer.dataNode["eventhubChest"]);
    }

    /// <summary>The last tile of the lobby's row.</summary>
    internal static LobbyEntry Hub { get; } = new()
    {
        Name = "all_events", Place = LobbyPlace.Event, FeatureSprite = "Art/events", TitleText = "ALL_EVENTS_TOKEN", Colour = "cream",
        Badge = () => Behind.Sum(entry => LobbyEntries.Ask(entry.Badge)), CanShowRedDot = CheckIfRedDotShouldBeShown,
        OnCardClick = OnEventHubClicked,
    };

    private static bool CheckIfRedDotShouldBeShown() => Behind.Any(entry => LobbyEntries.Ask(entry.CanShowRedDot));

    private static void OnEventHubClicked()
    {
        TW.StatsController.CountV2("button", 1, "events_hub", "open");
        EventHubController.ShowEventHub();
    }

    /// <summary>What has no tile to show its mark on. One tile shows an offer.</summary>
    private static IEnumerable<LobbyEntry> Behind =>
        LobbyEntries.Listed.Except(LobbyEntries.Shown(LobbyPlace.Event)).Where(entry => entry != LobbySaleButton.Offer);
}

public static partial class ExperimentNames
{
    public const string DUZU_EVENT_HUB = "duzu_event_hub";
    public const string DUZU_EVENTHUB_CHEST = "duzu_eventhub_chest";
}
