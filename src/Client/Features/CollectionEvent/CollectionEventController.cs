namespace Duzu;

/// <summary>The event whose tokens lie on the boards of online games, as the server has last told it.</summary>
public sealed partial class CollectionEventController : AbstractController<CollectionEventController>, IEventMultiplierHandler
{
    /// <summary>Seconds between two looks at the clock.</summary>
    private const float Beat = 5;

    private readonly LeftRewards<CollectionAnswer> left_ = new("/user/collectible/claimuncollected", answer => Instance.Take(answer.collection));
    private long toldAt_;
    private bool isAsking_, isOfferingResult_;

    public TKCollectionEventsModel Model { get; private set; } = new();
    public SingleTrackProgressionRewardHandler progressionRewardHandler { get; private set; } = new([]);
    public event Action? Changed;

    protected override void Initialize() => Schedule(FollowTime, Beat, Beat);

    private long Left(long time) => Math.Max(0, time - (Utils.MillisecondsNow() - toldAt_)) / 1000;
    /// <summary>Until new games have no tokens any more.</summary>
    public long SecondsLeft => Left(Model.endsIn);
    /// <summary>Until the places are final.</summary>
    public long SecondsToResults => Left(Model.resultsIn);
    public long SecondsToNext => Left(Model.startsIn);

    /// <summary>Times how much tokens count, beside the bet.</summary>
    public int Modifier => ModifierSecondsLeft > 0 ? Model.modifier : 1;
    public long ModifierSecondsLeft => Left(Model.modifierLeft);

    public bool IsOpen => Model.takesPart && SecondsLeft > 0;
    /// <summary>It is over, but for the last games.</summary>
    public bool IsCoolingDown => Model.takesPart && SecondsLeft == 0 && SecondsToResults > 0;
    public bool IsAnnounced => Model is { eventId: "", isAnnounced: true } && !isLevelLocked && SecondsToNext > 0;
    public bool isLevelLocked => (UserController.GetCurrentUser()?.Level ?? 0) < Model.unlockLevel;

    public SingleTrackProgressionState State => progressionRewardHandler.GetCurrentState();
    /// <summary>Steps whose reward is ready, and the gift to begin with.</summary>
    public int Claimable => Model.takesPart ? State.Claimable + (Model.freeReward > 0 ? 1 : 0) : 0;
    public LeaguePlayerInfo? Me => Array.Find(Model.leaderboard.players, player => player.Pid == UserController.GetCurrentUser()?.Pid);

    private readonly Dictionary<string, CollectionTheme> themes_ = [];
    public CollectionTheme ThemeOf(CollectionThemeData theme) => themes_.TryGetValue(theme.name, out var known) ? known : themes_[theme.name] = new(theme, () => Log.Tell(Changed));
    private CollectionTheme Theme => ThemeOf(Model.theme);
    public string TokenArt => Theme.Token;
    public string Scene => Theme.Scene;
    public string TextOf(string part) => Theme.TextOf(part);

    public void Take(TKCollectionEventsModel model)
    {
        (Model, toldAt_) = (model, Utils.MillisecondsNow());
        progressionRewardHandler = new(model.tiers) { currentProgression = model.points, RewardCollected = model.collected };
        if (IsOpen) EventsMultiplierController.Instance.RegisterHandlers(EventMultiplierEvents.COLLECTIONEVENT, this);
        else EventsMultiplierController.Instance.UnRegisterHandlers(EventMultiplierEvents.COLLECTIONEVENT);
        _TWSDK.NotificationHelper.Remind("collection_event_start", TextOf("TITLE"), TextOf("NEWS"), IsAnnounced ? _TWSDK.NotificationHelper.UntilPolite(SecondsToNext) : 0, "collection_event");
        _TWSDK.NotificationHelper.RemindOfLastDay("collection_in_event_reminder_notification", TextOf("TITLE"), IsOpen ? SecondsLeft : 0, "collection_event");
        left_.Offer(model.uncollectedRewards, TextOf("TITLE"));
        if (model.result != null) OfferResult();
        Log.Tell(Changed);
    }

    /// <summary>The table knows before the server is asked.</summary>
    /// <returns>The player's rank before and now; 0 without one.</returns>
    internal (long Old, long New) SetProgress(int points)
    {
        Model.points = progressionRewardHandler.currentProgression = points;
        var (me, old) = (Me, Me?.Rank ?? 0);
        if (me != null)
        {
            me.Points = points;
            Model.leaderboard.players = LeaguePlayerInfo.Ranked(Model.leaderboard.players.OrderByDescending(player => player.Points));
        }
        Log.Tell(Changed);
        return (old, me?.Rank ?? 0);
    }

    private void FollowTime()
    {
        if (Model.unlockLevel == 0 || isAsking_ || NetworkController.Instance.IsUserOffline()) return;
        if (Model.eventId.Length > 0 ? SecondsToResults == 0 : SecondsToNext == 0) Log.Watch(Refresh());
    }

    public async Task Refresh()
    {
        isAsking_ = true;
        try
        {
            if (await Server.Call<CollectionAnswer>("/user/collectible") is { Success: true } answer) Take(answer.Payload!.collection);
        }
        finally { isAsking_ = false; }
    }

    /// <summary>The next reward flies from where it stands.</summary>
    public async Task<bool> Claim(Button button, Frame from)
    {
        TW.StatsController.CountV2("button", 1, "collection_event", "milestone_reward_collect", Model.eventId);
        if (await Duzu.Claim.Take<CollectionAnswer>(button, "/user/collectible/claim", new ClaimCollectionReward { eventId = Model.eventId, tier = Model.collected }, from, closes: false) is not { } answer) return false;
        Take(answer.collection);
        return true;
    }

    /// <summary>The first tokens are a gift.</summary>
    public async Task<bool> claimFreeReward()
    {
        TW.StatsController.CountV2("button", 1, "collection_event", "milestone_reward_collect", "free");
        if (await Server.Call<CollectionAnswer>("/user/collectible/claimfree") is not { Success: true } answer) return false;
        Take(answer.Payload!.collection);
        return true;
    }

    /// <summary>Once a visit, until it's collected.</summary>
    private void OfferResult()
    {
        if (isOfferingResult_) return;
        isOfferingResult_ = true;
        ActionController.Instance.RunActionOnCondition(ActionShowCollectionResultPopup.Create(), LobbyAction.IsLobbyFree);
    }

    /// <summary>After a long absence there may be another one.</summary>
    internal void OnResultCollected(TKCollectionEventsModel? now)
    {
        isOfferingResult_ = false;
        if (now != null) Take(now);
    }

    public string Art => TokenArt;

    public bool CheckEventIsActive(int ruleType, int gameType) => IsOpen && gameType != (int)GameType.TYPE_PRIVATE;

    public bool CheckForDoubleUp(out float boosterMultiplier)
    {
        boosterMultiplier = Modifier;
        return Modifier > 1;
    }

    public static void ShowPopup() => ActionShowPopup.Create(POPUPS.COLLECTION_EVENT_POPUP).RunAction();
}

public sealed class CollectionEventFeature : Feature
{
    private static CollectionEventGameScenePlugin AtTable => CollectionEventGameScenePlugin.Instance;

    public override IEnumerable<object> Rows =>
    [
        new AtTable<GameStatePacket>(state => AtTable.ProcessCollectionInitPacket(state.Collection)), new AtTable<PostChaalEndPacket>(AtTable.ProcessChaalEndPacket),
        new AtTable<TurnAckPacket>(turn => AtTable.OnPlayerWinMeta(turn.Win)), new AtTable<GameEndPacket>(end => AtTable.OnPlayerWinMeta(end.WinMeta)),
    ];
}

public static partial class LoginSteps
{
    public static readonly bool Collection = Told<TKCollectionEventsModel>("collectionEvent", collection => CollectionEventController.Instance.Take(collection));
}

public static partial class LobbyEntries
{
    private static CollectionEventController Collection => CollectionEventController.Instance;

    public static readonly LobbyEntry CollectionEvent = new()
    {
        Name = "collection_event", Place = LobbyPlace.Event, Priority = 8, Colour = "plum", Picture = "Art/collection-moonflower", Face = () => Collection.TokenArt,
        Token = "COLLECTION_EVENT_NAME", Title = () => Collection.TextOf("TITLE"), Feature = DuzuFeature.COLLECTION_EVENT,
        IsThere = () => Collection.IsOpen || Collection.IsCoolingDown, SecondsLeft = () => Collection.IsOpen ? Collection.SecondsLeft : Collection.SecondsToResults,
        Badge = () => Collection.Claimable,
        Progress = () => Collection.State is { HasTiersToComplete: true } state ? ((float)state.progressInCurrentMS / state.Target, Collection.Model.points + state.remainingProgressForCurrentMs) : (1, Collection.Model.points),
        News = () => Collection is { IsOpen: true, Model.points: 0 } ? new($"collection_event_{Collection.Model.eventId}", Collection.TextOf("NEWS")) { SecondsLeft = () => Collection.SecondsLeft } : null,
        Open = CollectionEventController.ShowPopup,
    };

    public static readonly LobbyEntry NextCollectionEvent = new()
    {
        Name = "collection_event_soon", Place = LobbyPlace.Hub, Picture = "Art/collection-moonflower", Face = () => Collection.TokenArt, Token = "COLLECTION_EVENT_NAME", Title = () => Collection.TextOf("TITLE"),
        IsThere = () => Collection.IsAnnounced, Note = () => LanguageManager.Instance.GetText("START_TIMER_TOKEN", new Dictionary<string, string> { ["NUM"] = Utils.FormatOneTime(Collection.SecondsToNext) }),
        Open = ShowCollectionRules,
    };

    /// <summary>Newcomers find it among all events, with the level that opens it.</summary>
    public static readonly LobbyEntry LockedCollectionEvent = new()
    {
        Name = "collection_event_locked", Place = LobbyPlace.Hub, Picture = "Art/collection-moonflower", Face = () => Collection.TokenArt, Token = "COLLECTION_EVENT_NAME", Title = () => Collection.TextOf("TITLE"),
        IsThere = () => Collection is { Model.eventId.Length: > 0, isLevelLocked: true }, Note = () => LanguageManager.Instance.GetText("UNLOCK_TEXT_TOKEN", new Dictionary<string, string> { ["NUM"] = $"{Collection.Model.unlockLevel}" }),
        Open = ShowCollectionRules,
    };

    internal static void ShowCollectionRules() => ActionShowGenericPopup.Create(Collection.TextOf("TITLE"), "COLLECTION_ABOUT", primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction();
}

public static partial class RewardSteps
{
    public static readonly bool Collection = Granted.Add(rewards =>
    {
        if (rewards.collectionTokens > 0 || rewards.perks.Exists(perk => perk.type == TokkaraPassReward.RewardType.CE_POINTS_MODIFIER)) Log.Watch(CollectionEventController.Instance.Refresh());
    });
}

public static partial class RewardPreviewHandler
{
    public static readonly bool DoubleTokens = ExplainPerk(TokkaraPassReward.RewardType.CE_POINTS_MODIFIER);
}

public static partial class RewardSources
{
    /// <summary>A step that the player hasn't reached yet brings it.</summary>
    public static readonly bool Collection = Add(DuzuFeature.COLLECTION_EVENT, (type, id) =>
        CollectionEventController.Instance is { IsOpen: true } collection && collection.Model.tiers.Skip(collection.Model.collected).Any(tier => Holds(tier.reward, type, id))
            ? new(collection.TokenArt, collection.TextOf("TITLE"), CollectionEventController.ShowPopup) : null);
}
