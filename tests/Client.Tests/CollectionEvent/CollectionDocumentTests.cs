/*
 * Plays recorded documents to the client's event and leaderboard controllers and compares the
 * state they reach with fixed numbers. Login data goes in through OnLogin, while the router's
 * messages go in as typed records through the handlers of the board controller. The controllers
 * are shared instances, so each step builds on what the packets before it left, and the packets
 * have to keep their order. The last test also takes a prize through the popups, first with a
 * refused claim and then with one that is paid.
 */
namespace Duzu.Tests;

public sealed class CollectionDocumentTests() : DocumentedLobby("CollectionEvent", "GlobalLeaderboard")
{
    private static CollectionEventController Event => CollectionEventController.Instance;
    private static GlobalLeaderboardController Boards => GlobalLeaderboardController.Instance;
    private static LbState State => Boards.GetLbState(LeaderboardType.COLLECTIONEVENT);

    /// <summary>
    /// Takes the payload of one recorded message by its position: 0 and 3 are read as connect
    /// answers, 1 as player info, 2 as a point update. Reordering the document would break the
    /// tests that count on these positions.
    /// </summary>
    private static JSONNode Told(int message) => Documents.Read("GlobalLeaderboard/router.json")["from server"][message]["PY"];

    [Fact]
    public void An_event_stands_as_servers_tell_it_and_gives_all_steps_at_once()
    {
        Await(() => Event.Model.eventId == "ce-77");
        var state = Event.Progress;
        // completedTier counts from zero, so 2 means three steps are done and 40 of the next 200
        // tokens are there, which leaves 160. The fraction gives each step the same share,
        // whatever it needs: (3 + 40/200) / 5 = .64.
        Assert.Equal((410, 2, 40, 200, 160, .64f, 2),
            (state.progress, state.completedTier, state.progressInCurrentMS, state.Target, state.remainingProgressForCurrentMs,
                state.getFractionCompletion, Event.Claimable));
        Assert.Equal((EventScheduleState.STARTED, PurchaseType.MONEY, 2, "33"),
            (Event.State, Event.PurchaseViewInfo!.Type, Event.CEPointsModifierMetaActivated,
                DuzuCacheReaderWriter.Instance.GetStringFromCache("tw:cv:collectible")));
        CollectionEventController.Instance.ShowCollectionUI();
        Await(() => PopupController.Instance.IsActive(POPUPS.DUZU_REWARD_POPUP));
        // Ten tokens came in along the way, 410 to 420 and 40 to 50. collected counts from zero
        // like completedTier, so 2 says that all three finished steps have been taken.
        Assert.Equal((420, 2, 50), (Event.Progress.progress, Event.Progress.collected, Event.Progress.progressInCurrentMS));
        Assert.Empty(Differences);

        // Nothing is told of the configuration: the client has it.
        Event.OnLogin(Documents.Read("CollectionEvent/extended-free.json")["CE"]);
        Assert.Equal((1, false, 15), (Event.Claimable, Event.canShowProgress, Event.Progress.progress));
        Event.OnLogin(Documents.Read("CollectionEvent/extended-soon.json")["CE"]);
        Assert.Equal((true, false), (Event.IsAnnounced, Event.canMakeProgress));
    }

    [Fact]
    public void Who_waits_for_new_places_hears_of_them_once()
    {
        // The login's last answer tells of the event, too.
        Await(() => UserController.Instance.ExtendedUserDataFetchComplete);
        Boards.HandleServiceConnectAck(Records.Read<GlobalLeaderboardServiceConnectAck>(Told(0)));
        Event.OnGranted(new() { counted = { ["collectionTokens"] = 1 } });
        ((IGlobalLeaderboardCallbacks)Event).OnLeaderboardRefreshStarted();
        var told = 0;
        // Subscribed only after the grant and the start of the refresh, so that told counts just
        // what the packet and the time after it bring about.
        Event.Changed.Add(() => told++);
        Boards.HandlePlayerInfoPacket(Records.Read<GlobalLeaderboardInfoPacket>(Told(1)));
        // Leaves room for a second notice, which would raise told to 2.
        stage.Advance(11);
        Assert.Equal((1, LbSyncState.End), (told, Event.LeaderboardSyncState));
    }

    [Fact]
    public void A_board_stands_as_its_service_tells_it()
    {
        var told = Records.Read<GlobalLeaderboardServiceConnectAck>(Told(0));
        Boards.HandleServiceConnectAck(told);
        // A board that has changed comes without its times.
        foreach (var board in (told = Records.Read<GlobalLeaderboardServiceConnectAck>(Told(0))).LBI.Values) board.PL = JSONNode.None;
        // The state is still expected to be RUNNING further down, so an answer without PL must not
        // wipe out what the first one brought.
        Boards.HandleServiceConnectAck(told);
        Boards.HandlePlayerInfoPacket(Records.Read<GlobalLeaderboardInfoPacket>(Told(1)));
        string Ranks() => string.Join(' ',
            Boards.GetRunningLeaderboardPlayerData(LeaderboardType.COLLECTIONEVENT).Select(row => $"{row.Rank} {row.Pid} {row.Points}"));
        // Each row reads rank, player, points. Two players with 505 points still get a rank each,
        // 3 and 4.
        Assert.Equal("1 47700158 615 2 60317752 540 3 50988431 505 4 70415523 505", Ranks());
        Boards.HandleLeagueUpdatePacket(Records.Read<GlobalLeaderboardUpdatePacket>(Told(2)));
        Assert.Equal("1 47700158 620 2 70415523 571 3 60317752 548 4 50988431 506", Ranks());
        Assert.Equal((LbState.RUNNING, 9000), (State, Boards.GetLeaderboardRewardsForRank(LeaderboardType.COLLECTIONEVENT, 3)["coins"].Int));
        Assert.False(Boards.GetLeaderboardRewardsForRank(LeaderboardType.COLLECTIONEVENT, 51).Exists);
        // Made before the raised points arrive, so it starts with 571 points in second place. 571
        // + 60 = 631 passes the leader's 620, hence the move from 2 to 1 asserted below.
        var inGame = new GlobalLeaderboardRankChangeHandler(Boards.GetRunningLeaderboardPlayerData(LeaderboardType.COLLECTIONEVENT));
        // The server has counted them already.
        var news = Records.Read<GlobalLeaderboardUpdatePacket>(Told(2));
        // Relies on 571 being in each list of the message, as IndexOf would otherwise give -1 and
        // the indexer would throw.
        foreach (var points in news.PointList.Values) points[points.IndexOf(571)] += 60;
        Boards.HandleLeagueUpdatePacket(news);
        Assert.Equal((2, 1), inGame.UpdateMyPoints(60));
        Assert.Equal(["70415523", "47700158", "60317752"], inGame.GetPlayersNearestToMyRank().Select(row => row.Pid));

        // The board itself isn't told again.
        Boards.HandleServiceConnectAck(Records.Read<GlobalLeaderboardServiceConnectAck>(Told(3)));
        Assert.Equal((LbState.RESULT, 1, "snowfair"),
            (State, Boards.LeaderboardConfigs.Count, Boards.GetLeaderboardConfig(LeaderboardType.COLLECTIONEVENT)!.ClientMeta.Theme.themeName));
        // The rows don't come sorted by rank, and the comparison holds them to this order.
        Assert.Equal([1, 6, 3],
            GlobalLeaderboardController.GetLeaderboardResultPlayerData(Boards.GetLeaderboardResult(LeaderboardType.COLLECTIONEVENT)!).Select(row => row.Rank));
        // Whoever is refused hears why, and is offered it again on the next visit.
        refused = ClaimGlobalReward.Path;
        CollectUntil(() => play.Texts.Contains(LanguageManager.Instance.GetText("SOMETHING_WENT_WRONG")));
        Assert.Equal(LbState.RESULT, State);
        refused = "";
        // That it was paid may be said in one of two places.
        said[ClaimGlobalReward.Path] = """{ "data": { "isSuccess": true, "coins": 5 } }""";
        // Entering the lobby anew is the next visit, on which the result is offered again.
        SceneController.Instance.loadLobbyScene(true);
        CollectUntil(() => State == LbState.RUNNING);
        Assert.Empty(Differences);
    }

    /// <summary>
    /// Clicks inside the condition that Await keeps asking, so a popup is answered whenever it
    /// turns up, in either order. A button that isn't interactable is left alone until a later
    /// round. The text of the caller's condition is passed on to Await, since the lambda built here
    /// would say little about what was waited for.
    /// </summary>
    private void CollectUntil(Func<bool> isReached, [CallerArgumentExpression(nameof(isReached))] string what = "") => Await(() =>
    {
        // An earlier event has left something, too.
        foreach (var popup in new[] { POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, POPUPS.GLOBAL_LEADERBOARD_REWARD_POPUP })
            if (PopupController.Instance.IsActive(popup)
                && PopupController.Instance.GetPopup(popup, true)?.FindDeep("CollectButton")?.GetComponent<Button>() is { Interactable: true } button)
                button.Click();
        return isReached();
    }, what);
}
