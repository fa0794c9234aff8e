namespace Duzu;

/// <summary>The event hub: who has it, and in which order events stand there.</summary>
public sealed class EventHubController : AbstractController<EventHubController>
{
    /// <summary>The order of events where the server has none of its own.</summary>
    private static readonly EventsType[] defaultOrder_ =
    [
        EventsType.Coop, EventsType.Streak, EventsType.Quest, EventsType.Collection, EventsType.MiniEvent, EventsType.EventHubChest, EventsType.RaceEvent,
        EventsType.Album, EventsType.DailyChallenge, EventsType.Puzzle,
    ];

    private EventHubConfig eventHubConfig_ = new();

    private const string Ftue = "eventHubFtue";

    /// <summary>Whether the way to the hub is still to be shown to the player.</summary>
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
    /// <summary>Whether there is a hub beside which the most important event has a tile of its own.</summary>
    public static bool IsEligibleForEventHub() => Variant == 2;
    /// <summary>Whether there is a hub behind which every event is.</summary>
    public static bool IsEligibleForEventHubStatic() => Variant == 3;
    /// <summary>Whether there is a hub. Without it each event has its own tile, as long as there is room.</summary>
    public static bool HasHub => IsEligibleForEventHub() || IsEligibleForEventHubStatic();

    /// <summary>The priority of events; the smallest comes first.</summary>
    private Dictionary<string, int> getEventsPriority() =>
        eventHubConfig_.EventPriorities ?? defaultOrder_.Index().ToDictionary(kind => $"{kind.Item}", kind => kind.Index);

    /// <summary>Orders entries as the server wants them for this player; what it doesn't name comes last.</summary>
    internal List<LobbyEntry> ReorderCardsByPriority(IEnumerable<LobbyEntry> entries)
    {
        var priorities = getEventsPriority();
        return [.. entries.OrderBy(entry => priorities.GetValueOrDefault($"{entry.EventType}", int.MaxValue))];
    }

    /// <param name="data">Null when nothing has changed for the hub.</param>
    public void OnUserLogin(EventHubClientData? data)
    {
        if (data == null) return;
        eventHubConfig_ = data.eventHubConfig;
        ChangeFTUEPendingStatus(data.ShowFtue);
    }
}

public sealed class EventHubFeature : Feature
{
    public override IEnumerable<object> Rows => [EventHubChestController.Entry];

    /// <summary>Drops reminders of events that are no more, which earlier versions have left.</summary>
    public override void OnLogin(UserGetResponse answer)
    {
        foreach (var gone in new[] { "lantern_hours", "long_weekend" }) _TWSDK.TWSDKController.Instance.DeleteLocalNotification(gone + "_start_notification");
    }

    public override void AddExtendedParams(Dictionary<string, string> form)
    {
        if (DuzuCache.HasSeenEventHubFtue) form[EventHubClientData.Seen] = "1";
    }

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        EventHubController.Instance.OnUserLogin(answer.dataNode["eventHubData"].As(Records.Read<EventHubClientData>));
        EventHubChestController.Instance.OnUserLogin(answer.dataNode["eventhubChest"]);
    }

    /// <summary>The lobby's entry "All events": the last tile of the row.</summary>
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

    /// <summary>The entries behind the hub that have no tile of their own to show a mark on. The offer on sale has one.</summary>
    private static IEnumerable<LobbyEntry> Behind =>
        LobbyEntries.Listed.Except(LobbyEntries.Shown(LobbyPlace.Event)).Where(entry => entry != LobbySaleButton.Offer);
}

public static partial class ExperimentNames
{
    public const string DUZU_EVENT_HUB = "duzu_event_hub";
    public const string DUZU_EVENTHUB_CHEST = "duzu_eventhub_chest";
}
