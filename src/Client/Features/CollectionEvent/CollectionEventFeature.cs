/*
 * Connects the collection event to the table, the lobby, logins and purchases. Rows lists the
 * packet handlers, lobby entries and reward descriptions, while the overrides pass logins,
 * purchases and grants on to CollectionEventController, which holds the event and its progress.
 * What happens at the table is kept by CollectionEventGameScenePlugin: packets feed it during a
 * game, and Show reads its Result once the game is finished. A reconnect can set the plugin's
 * IsEndMissed, which stays set until the next OnLobby uses and clears it.
 */
namespace Duzu;

[ViewPart("Board", "Board/CollectionItems")]
public sealed class CollectionEventFeature : Feature
{
    /// <summary>The name of the event's entry in the lobby.</summary>
    internal const string Entry = "collection_event";
    private const string Picture = "Art/collection-moonflower", Name = "COLLECTION_EVENT_NAME";

    private static CollectionEventController Collection => CollectionEventController.Instance;
    private static GlobalLeaderboardController Leaderboard => GlobalLeaderboardController.Instance;
    private static CollectionEventGameScenePlugin AtTable => CollectionEventGameScenePlugin.Instance;

    /// <summary>
    /// The delegates read the controller when they are called, so the entries follow a new login
    /// without being listed again. The main entry counts down to the end of play while the player
    /// can make progress, and to the results otherwise. The "_locked" entry leaves out announced
    /// events, which "_soon" already shows. News puts the start of the event before the free gift,
    /// and the gift before waiting rewards. GivesRewards skips the tiers already collected: with
    /// collected at 1, the tiers at index 0 and 1 are left out.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        new AtTable<GameStatePacket>(state => AtTable.ProcessCollectionInitPacket(state.Collection)),
        new AtTable<ReconnectAckPacket>(back => AtTable.IsEndMissed |= !back.Success || GameController.Instance.Game is { IsGameOver: true }),
        new AtTable<PostChaalEndPacket>(turn => AtTable.processChaalEndPacket(turn)),
        new AtTable<TurnAckPacket>(OnTurn), new AtTable<GameEndPacket>(OnGameEnd),
        new Hears<GlobalLeaderboardServiceConnectAck>(told => Leaderboard.HandleServiceConnectAck(told)),
        new Hears<GlobalLeaderboardInfoPacket>(told => Leaderboard.HandlePlayerInfoPacket(told)),
        new Hears<GlobalLeaderboardUpdatePacket>(told => Leaderboard.HandleLeagueUpdatePacket(told)),
        new Hears<RouterJoinAckPacket>(_ => Stage.Current.Post(() => Leaderboard.RefreshGlobalLeaderboardData())),
        new EventHubUI
        {
            Name = Entry, Place = LobbyPlace.Event, Priority = 8, Colour = "plum", FeatureSprite = Picture, Face = () => Collection.TokenArt, TitleText = Name,
            Title = () => Collection.TextOf("TITLE"), Feature = DuzuFeature.COLLECTION_EVENT,
            IsThere = () => Collection.CanShowCollectionEventUI,
            SecondsLeft = () => Collection.canMakeProgress ? Collection.SecondsLeft : Collection.SecondsToResults, Badge = () => Collection.Claimable,
            GetCardProgress = () => Collection.canMakeProgress ? Collection.GetMilestoneCardProgress() : null,
            News = () => Collection switch
            {
                { CanShowCollectionEventLiveSlide: true } => new LobbyNews("collection_event", Collection.TextOf("NEWS"))
                {
                    SecondsLeft = () => Collection.SecondsLeft, OnShowAction = () => DuzuCache.ShowNewCollectionLiveUi = false,
                },
                { CanShowTaskTray: true, Model.FreeRewardPresent: true } => new EventHubTaskTryMeta(
                    $"collection_event_gift_{Collection.Model.eventId}", "EVENT_REWARD_WAITS"),
                { CanShowTaskTray: true } => new EventHubTaskTryMeta("collection_event_reward", "EVENT_REWARD_WAITS")
                {
                    OnShowAction = Collection.Progress.SetTaskTrayShown,
                },
                _ => null,
            },
            OnCardClick = () => Collection.OnLobbyButtonClick(),
        },
        new EventHubUI
        {
            Name = Entry + "_soon", Place = LobbyPlace.Hub, FeatureSprite = Picture, Face = () => Collection.TokenArt, TitleText = Name,
            Title = () => Collection.TextOf("TITLE"), IsThere = () => Collection.IsAnnounced,
            Note = () => Collection.Model.ShowComingSoon
                ? LanguageManager.Instance.GetText("COMING_SOON_TEXT_TOKEN")
                : LanguageManager.Instance.GetText("START_TIMER_TOKEN", ("NUM", LobbyCard.TimeText(Collection.SecondsLeft))),
            OnCardClick = () => Collection.OnLobbyButtonClick(),
        },
        // Newcomers find it among all events, with the level that opens it.
        new EventHubUI
        {
            Name = Entry + "_locked", Place = LobbyPlace.Hub, FeatureSprite = Picture, Face = () => Collection.TokenArt, TitleText = Name,
            Title = () => Collection.TextOf("TITLE"),
            IsThere = () => Collection is { State: EventScheduleState.PROMOTION or EventScheduleState.STARTED, isLevelLocked: true, IsAnnounced: false },
            LevelLock = () => Collection.Config?.unlockLevel ?? 0,
            OnCardClick = () => Collection.OnLobbyButtonClick(),
        },
        // Items can be won with the steps that the player hasn't reached yet.
        new GivesRewards(DuzuFeature.COLLECTION_EVENT, (type, id) =>
            CollectionEventController.Instance is { canMakeProgress: true, Config: { } config } collection
                ? RewardSources.Among(config.tiers.Skip(collection.Progress.collected + 1).Select(config.RewardsOf), type, id,
                    new(collection.TokenArt, collection.TextOf("TITLE"), () => collection.ShowCollectionEventUI(RewardSources.FromItem(type, id))))
                : null),
        RewardPreview.ExplainPerk(TokkaraPassReward.RewardType.CE_POINTS_MODIFIER),
        new CountedReward("collectionTokens", "Art/collection-moonflower", "COLLECTION_EVENT_NAME")
        {
            Order = 1, Event = "collectionEvent", Face = () => Collection.TokenArt,
        },
    ];

    private static void OnTurn(TurnAckPacket turn)
    {
        // Pawn progress is taken only from the player's own turn, but the win data below is passed
        // on whoever moved.
        if (turn.Index == GameController.Instance.MyIndex) AtTable.OnPawnProgress(turn.PawnProgressArray);
        AtTable.OnPlayerWinMeta(turn.Win);
    }

    private static void OnGameEnd(GameEndPacket end)
    {
        // Must be read before OnPlayerWinMeta, which may set Result; afterwards an earlier result
        // couldn't be told from one that came with this packet.
        var wasTold = AtTable.Result != null;
        AtTable.OnPlayerWinMeta(end.WinMeta);
        // When a turn has already brought the result, the end of the game doesn't show the most
        // collected again.
        if (!wasTold) AtTable.ShowMostCollected();
    }

    internal static void ShowRules() => ActionShowPopup.Create(POPUPS.CE_LEADERBOARD_INFO_POPUP).RunAction();

    public override void AddExtendedParams(Dictionary<string, string> form) => Collection.AddExtendedParams(form);
    /// <summary>
    /// Without a "CE" object in the answer, OnLogin returns at once and the earlier Model stays.
    /// </summary>
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => Collection.OnLogin(answer.Node["CE"]);

    public override void OnPurchase(PurchaseResult result)
    {
        // The event's own pack: the answer's progress, if there is any, replaces the total, and a
        // popup shows the token count from the configuration.
        if (result.Node["CE"] is { IsObject: true } own) Collection.OnIAPGrant(Records.Read<CollectionPurchase>(own));
        // Tokens inside a store pack: their number is the difference in progress, so going from
        // 120 to 150 counts as 30. It runs after the event's own pack, so the difference starts
        // from the progress set there.
        if (result.Node["featurePurchaseResponse"]["collectionEvent"] is { IsObject: true } part)
            Collection.ApplyBundleGrant(Records.Read<CollectionPurchase>(part));
    }

    /// <summary>
    /// A grant carries an amount that is added to the progress, whereas a purchase carries the new
    /// total.
    /// </summary>
    public override void OnGranted(DuzuRewards rewards) => Collection.OnGranted(rewards);

    public override void OnLobby(LobbyComponent lobby)
    {
        // After a missed end the local progress may lack that game's tokens, so the login's data
        // is asked for again.
        if (AtTable.IsEndMissed && Collection.Model.eventId.Length > 0) UserController.Instance.StartExtendedUserDataGet();
        // Cleared even when there is no event, so one missed end leads to one request at most.
        AtTable.IsEndMissed = false;
        // Done without an event too, because a leaderboard can still be waiting for its results.
        Leaderboard.RefreshGlobalLeaderboardData();
        if (Collection.Model.eventId.Length > 0)
            TW.StatsController.CountV2("events", 0, Collection.CanShowCollectionEventUI ? "collection_event_icon_visible" : "collectionLbEndIconVisibleNo");
    }

    /// <summary>Shows the tokens that the game has brought, and what has multiplied or added to them.</summary>
    public override System.Collections.IEnumerator? Show(FinishedGame game)
    {
        // Result is null when the table has told of no tokens, and then the summary gets no line.
        if (AtTable.Result is not { } result || GameController.Instance.IsOffline()) return null;
        List<(string Text, bool IsBoosted)> stamps = [];
        // Both stamps can appear together, the multiplier first. A most collected bonus of 5 reads
        // "+5" and is the only one marked as boosted.
        if (result.multiplierGameWonBonus > 0) stamps.Add((result.multiplierString, false));
        if (result.mostCollectedBonus > 0) stamps.Add(($"+{result.mostCollectedBonus}", true));
        game.Bring(new(10, Collection.TokenArt, $"+{result.Total}", "COLLECTION_EVENT_NAME")
        {
            Stamps = stamps, Event = EventMultiplierEvents.COLLECTIONEVENT,
        });
        // Bring has already handed the line over, so there is no coroutine to run.
        return null;
    }
}
