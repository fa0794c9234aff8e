namespace Duzu;

/// <summary>An event of the server's calendar. It needs nothing of its own on the client but its texts.</summary>
public sealed class LiveEvent : ScheduleEventData
{
    public string Token = "", Info = "", Picture = "", Colour = "";
    public int Priority;

    public static LiveEvent From(JSONNode node)
    {
        var live = new LiveEvent { Token = node["token"].Text, Info = node["info"].Text, Picture = node["picture"].Text, Colour = node["colour"].Text, Priority = node["priority"].Int };
        live.Deserialize(node);
        return live;
    }
}

/// <summary>What the event hub has beside the features' own events: those of the calendar, and a free chest.</summary>
public sealed class EventHubController : AbstractController<EventHubController>
{
    internal const string Chest = "event_hub_chest";

    /// <summary>By the clock of this device; none for who has no chest yet.</summary>
    private long? nextClaimAt_;

    private bool IsChestReady => nextClaimAt_ <= Utils.SecondsNow();

    private EventHubClientData hub_ = new();

    /// <summary>The hub is explained to who opens it for the first time.</summary>
    public bool ShowFtue => hub_.ShowFtue;

    // The server names kinds of events, this game its entries; some have several, such as "quest_locked".
    private static readonly Dictionary<string, string> kinds_ = new()
    {
        ["Quest"] = "quest", ["Collection"] = "collection_event", ["MiniEvent"] = "mini_event", ["EventHubChest"] = Chest, ["Streak"] = "win_streak",
        ["Coop"] = "coop", ["RaceEvent"] = "race_event", ["Album"] = "album", ["DailyChallenge"] = "daily_challenge", ["Puzzle"] = "puzzle",
    };

    /// <summary>As the server wants them for this player.</summary>
    internal List<LobbyEntry> Order(List<LobbyEntry> entries)
    {
        if (hub_.eventHubConfig.EventPriorities is not { } priorities) return entries;
        int PlaceOf(LobbyEntry entry) => priorities.Where(kind => kinds_.TryGetValue(kind.Key, out var name) && entry.Name.StartsWith(name, StringComparison.Ordinal)).Select(kind => kind.Value).DefaultIfEmpty(int.MaxValue).First();
        return [.. entries.OrderBy(PlaceOf)];
    }

    public void OnLogin(JSONNode events, JSONNode chest, EventHubClientData hub)
    {
        hub_ = hub;
        nextClaimAt_ = chest.IsObject ? ByThisClock(Records.Read<EventHubChestLoginData>(chest).LoginData.nextClaimAt) : null;
        var live = events.Select(LiveEvent.From).ToArray();
        LobbyEntries.Added.Clear();
        LobbyEntries.Added.AddRange([.. live.SelectMany(Entries), ChestEntry()]);
        foreach (var next in live) Remind(next);
    }

    private static long ByThisClock(long moment) => Utils.SecondsNow() + UserController.Instance.SecondsUntil(moment);

    /// <summary>While the game is in the background: when what has been announced begins, or in the morning, should it still run then.</summary>
    private static void Remind(LiveEvent live)
    {
        if (live.GetState() != EventScheduleState.PROMOTION) return;
        var wait = _TWSDK.NotificationHelper.UntilPolite(live.GetSecondsLeft());
        if (Clock.UtcNow.AddMilliseconds(wait) < live.endTime) _TWSDK.NotificationHelper.QueueLocalNotification(live.Token, live.Info, wait, $"{live.eventId}_start_notification", live.eventId);
    }

    /// <summary>In the lobby while it runs, and in the hub before.</summary>
    private static IEnumerable<LobbyEntry> Entries(LiveEvent live)
    {
        LobbyEntry Entry(LobbyPlace place, EventScheduleState state, Func<long> left, Func<string>? note) => new()
        {
            Name = live.eventId, Place = place, Picture = live.Picture, Token = live.Token, Colour = note == null ? live.Colour : "plum", Priority = note == null ? live.Priority : -10 + live.Priority,
            IsThere = () => live.GetState() == state, SecondsLeft = left, Note = note, WorksOffline = true, Open = () => Tell(live),
            News = () => state == EventScheduleState.STARTED ? new($"{live.eventId} {live.startTime:yyyy-MM-dd}", live.Info) : null,
        };
        yield return Entry(LobbyPlace.Event, EventScheduleState.STARTED, () => live.GetSecondsLeft(), null);
        yield return Entry(LobbyPlace.Hub, EventScheduleState.PROMOTION, () => live.GetSecondsLeft(),
            () => LanguageManager.Instance.GetText("START_TIMER_TOKEN", new Dictionary<string, string> { ["NUM"] = Utils.FormatOneTime(live.GetSecondsLeft()) }));
    }

    private static void Tell(LiveEvent live)
    {
        // Who chooses a bet is on the way to a game already.
        if (live.GetState() == EventScheduleState.STARTED && !OnlineGameStartPopupResolver.IsActive())
            ActionShowGenericPopup.Create(live.Token, live.Info, () => ActionShowOnlineGamePopup.CreateOnline(GameType.NONE, RuleType.NONE).RunAction(), primaryButtonText: "PLAY_NOW_TOKEN", showClose: true).RunAction();
        else ActionShowGenericPopup.Create(live.Token, live.Info, primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction();
    }

    private LobbyEntry ChestEntry() => new()
    {
        Name = Chest, Place = LobbyPlace.Hub, Picture = "Art/chest-teal", Token = "EVENTHUB_CHEST", Colour = "berry", Priority = 100,
        IsThere = () => nextClaimAt_ != null, Badge = () => IsChestReady ? 1 : 0, SecondsLeft = () => Math.Max(0, (nextClaimAt_ ?? 0) - Utils.SecondsNow()),
        News = () => IsChestReady ? new($"{Chest} {Utils.SecondsNow() / 86_400}", "EVENTHUB_CHEST_READY") : null,
        Open = () =>
        {
            if (IsChestReady) Log.Watch(OpenChest());
            else Toast.Show("COLLECTED_ALREADY");
        },
    };

    private async Task OpenChest()
    {
        if (PopupController.Instance.GetPopup(POPUPS.EVENT_HUB_POPUP, true)?.GetComponentsInChildren<LobbyCard>(false).FirstOrDefault(card => card.Entry.Name == Chest)?.GetComponent<Button>() is not { } button) return;
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_OPEN_EPIC, SOUNDPOOL.COMMON);
        var shown = GrantedRewardsPopup.With(POPUPS.GENERIC_REWARD_POPUP, () => new("EVENTHUB_CHEST", "EVENTHUB_CHEST_NEXT", new() { ["TIME"] = Utils.FormatOneTime((nextClaimAt_ ?? 0) - Utils.SecondsNow()) }));
        if (await Claim.Take<EventHubChestReward>(button, "/user/eventHubChest", closes: false, shownBy: shown) is { } claim) nextClaimAt_ = ByThisClock(claim.NextClaimAt);
    }
}

public sealed class EventHubFeature : Feature
{
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => EventHubController.Instance.OnLogin(answer.dataNode["liveEvents"], answer.dataNode["eventhubChest"], Records.Read<EventHubClientData>(answer.dataNode["eventHubData"]));
}
