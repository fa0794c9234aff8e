/*
 * Feeds recorded router messages to the client's co-op event code and checks the team, wheel,
 * invitations and rewards that come of them. Hear takes a range of the recording by position and
 * hands it to VantorController as if it had just arrived. Each test hears the first three
 * messages, which set up the event and its team; the two after them answer invitations. Tests in
 * which the client itself sends to the router call OpenRouter first, which connects it to a
 * listener on this machine.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Vantor;

namespace Duzu.Tests;

public sealed class CoOpDocumentTests() : DocumentedLobby("CoOp")
{
    private static CoOpController CoOp => CoOpController.Instance;

    /// <summary>
    /// The id is replaced in the message's text, so longer ids that contain it, such as the one
    /// with a season, change too. Messages are chosen by position: one inserted into the recording
    /// would shift what the tests hear.
    /// </summary>
    private static void Hear(int first, int count, string eventId = "coopwinter")
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_COOP_CONTROL, 2);
        foreach (var message in Documents.Read("CoOp/router.json")["from server"].Skip(first).Take(count))
            VantorController.Instance.OnRouterMessageReceived(JSONNode.Parse($"{message}".Replace("coopwinter", eventId)));
    }

    [Fact]
    public void A_team_stands_as_servers_tell_it_and_turns_its_wheel()
    {
        Hear(0, 3);
        Assert.Equal(("coopwinter_1797948000", "coopwinter_2", TournamentState.TOURNAMENT_STARTED, 260, 640d),
            (CoOp.GetCurrentEventUniqueKey(), CoOp.GetFeatureIdWithSeason(), CoOp.State, CoOp.EventProgress, CoOp.GetCurrencyNumber()));
        // A progress of 260 is 10 into a stretch of 250 that began at 250.
        Assert.Equal(new(10, 250) { Next = 3, rewardAvaliable = true }, CoOp.GetCardProgress());
        Assert.Equal(["Meera", "Mira", "Jonas"], GlobalTeamController.Instance.GetTeammates("team-731", true).Select(player => player.Name));
        Assert.Equal((2, 2, 2), (CoOp.getStageIndexForProgression(260), DuzuCache.GetCoOpEventCRI(), CoOp.GetUnSeenInvitesCount()));
        // Earlier seasons and the present one.
        Assert.Equal(["coopwinter_1", "coopwinter_2"], GlobalEventsController.Instance.ResultData.Keys.Order());

        Await(() => SpinWheelController.Instance.Config?.slots.Length == 8);
        Assert.Equal(("mini_game", "coopwinter_wheel", 4),
            SpinWheelController.Instance.Config!.assetBundleDetails is { } look ? (look.type, look.name, look.version) : default);
        // The turn adds 240 to the progress of 260 and takes 200 from the currency of 640.
        // Reaching 500 also moves the milestone index from 2 to 3.
        var turn = SpinWheelController.Instance.PlayerTap(2);
        Await(() => turn.IsCompleted);
        Assert.Equal((3, 500, 440d, 3), (turn.Result, CoOp.EventProgress, CoOp.GetCurrencyNumber(), DuzuCache.GetCoOpEventCRI()));
        // More than one result can be waiting, so this offers and collects until none is left. It
        // offers only while the popup is closed, and the popup or its button may not be there yet
        // on an early pass.
        Await(() =>
        {
            if (!PopupController.Instance.IsActive(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP)) CoOp.OfferRewards(() => { });
            PopupController.Instance.GetPopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, true)?.FindDeep("CollectButton")?.GetComponent<Button>()!.Click();
            return !CoOp.HasUncollectedReward();
        });
        Assert.Empty(Differences);
    }

    /// <summary>The line to the router. It's kept here, or the garbage collector would close it at some moment.</summary>
    private TcpClient? line_;

    /// <summary>Opens a router that lets everybody in, and says nothing else.</summary>
    private TcpListener OpenRouter()
    {
        // Port 0 lets the system pick a free port, which LocalEndpoint then tells the client. The
        // caller has to dispose of the listener.
        var router = new TcpListener(IPAddress.Loopback, 0);
        router.Start();
        RouterController.Instance.OnUserGetResponse(new() { user = new() { newDefaultRouter = $"{router.LocalEndpoint}" } });
        RouterController.Instance.OnReady();
        // The connection is awaited by polling. Reading Result at once would block this thread
        // before the client could go on.
        var line = router.AcceptTcpClientAsync();
        Await(() => line.IsCompleted);
        line_ = line.Result;
        // The client counts as connected only after this acknowledgement, and the end code marks
        // where the message stops.
        line_.GetStream().Write(Encoding.ASCII.GetBytes(RouterText.Of(new WsRouterMessage<RouterJoinAckPacket>(PacketConstants.ROUTER_SERVICE.ROUTER,
            PacketConstants.ROUTER_URI.JOIN_ACK, 0, "", new())) + RouterText.EndMessageCode));
        Await(RouterController.Instance.IsConnected);
        return router;
    }

    [Fact]
    public void Whoever_was_just_invited_stays_in_sight_when_the_server_suggests_them_no_more()
    {
        using var router = OpenRouter();
        Hear(0, 3);
        ActionShowPopup.Create(POPUPS.CO_OP_INVITE_TEAMMATES_POPUP).RunAction();
        // Looks the card up anew each time, since the list may have been rebuilt. Single throws
        // when Lea is missing or listed twice, so finding the card is itself part of the check.
        FriendsCard Lea() => PopupPool.instance!.Object.GetComponentsInChildren<FriendsCard>()
            .Single(card => card.Object.GetComponentsInChildren<Label>().Any(label => label.Text == "Lea"));
        Await(() => play.Texts.Contains("Lea"));
        play.Advance(1);
        play.Tap(Lea().Object.FindDeep("Invite")!);
        play.Advance(1);
        Hear(3, 1);
        play.Advance(1);
        Assert.DoesNotContain("Invite", Lea().Object.GetComponentsInChildren<Label>().Select(label => label.Text));
    }

    [Fact]
    public void An_answer_settles_the_wish_that_it_names()
    {
        using var router = OpenRouter();
        Hear(0, 3);
        Task<TeamUpdateStatusCode?> Invite(string pid) => GlobalTeamController.Instance.SendTeamUpdate("team-731", [pid], GlobalTeamUpdateType.SEND_INVITE);
        // Three wishes are open at once, so an answer has to be matched to the right one.
        var (lost, second, third) = (Invite("60317752"), Invite("39966121"), Invite("47700158"));
        // PI names the second player, and the code 2 is read as TeamFull. The first wish has
        // waited longer but must stay open.
        VantorController.Instance.OnRouterMessageReceived(JSONNode.Parse("""
            { "HD": "VTR", "UR": "UPA", "FUR": "MGT", "SQ": 314, "PY": { "TI": "team-731", "SC": "2", "UT": "invite", "PI": ["39966121"] } }
            """));
        Await(() => second.IsCompleted);
        Assert.Equal((TeamUpdateStatusCode.TeamFull, false, false), (second.Result, lost.IsCompleted, third.IsCompleted));
        // Other servers don't name it.
        Hear(3, 1);
        // An answer without a name goes to the wish that has waited longest. The third still
        // waits.
        Await(() => lost.IsCompleted);
        Assert.Equal((TeamUpdateStatusCode.TeamUpdateSuccess, false), (lost.Result, third.IsCompleted));
    }

    [Fact]
    public void An_events_id_may_have_a_dash()
    {
        // The season follows the underscore, so a dash within the id must not disturb how it is
        // split off.
        Hear(0, 3, "coop-winter");
        Assert.Equal(("coop-winter_2", 260), (CoOp.GetFeatureIdWithSeason(), CoOp.EventProgress));
    }

    [Fact]
    public void What_is_refused_waits_on()
    {
        Hear(0, 3);
        refused = FeatureApiRoutes.CollectReward;
        // Repeats the offer and the press until the refusal is shown.
        Await(() =>
        {
            if (!PopupController.Instance.IsActive(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP)) CoOp.OfferRewards(() => { });
            PopupController.Instance.GetPopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, true)?.FindDeep("CollectButton")?.GetComponent<Button>()!.Click();
            return play.Texts.Contains(LanguageManager.Instance.GetText("ERROR_CLAIM_LB_MSG"));
        });
        // Both seasons' results must still be there, since a refused reward is not yet paid.
        Assert.Equal(["coopwinter_1", "coopwinter_2"], GlobalEventsController.Instance.ResultData.Keys.Order());
    }

    [Fact]
    public void What_an_earlier_season_has_left_is_offered_again_when_it_was_closed()
    {
        static bool IsOffered() => PopupController.Instance.IsActive(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        void AwaitOffer()
        {
            // The lobby is visited again only after five seconds without an offer. Loading it on
            // every poll would leave an offer no time to appear.
            var visitAgain = Clock.Time + 5;
            Await(() =>
            {
                if (Clock.Time > visitAgain)
                {
                    SceneController.Instance.loadLobbyScene(true);
                    visitAgain = Clock.Time + 5;
                }
                return IsOffered();
            });
        }

        Hear(0, 3);
        AwaitOffer();
        PopupController.Instance.HidePopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP);
        // Without this wait the second AwaitOffer could be satisfied by the popup that is just
        // closing.
        Await(() => !IsOffered());
        AwaitOffer();
    }

    /// <summary>The last milestone is always the server's.</summary>
    [Theory, InlineData(260, 2, "900, 3300"), InlineData(600, 3, "900, 3300, 0"), InlineData(950, 3, "900, 3300, 0")]
    public void Milestones_that_the_server_leaves_to_the_client_count_once(int progress, int index, string coins)
    {
        Hear(0, 3);
        // Index and result are set back so that milestones count from the start. At 260 two are
        // passed, for 900 and 3300 coins; at 600 a third adds an entry with 0 coins; 950 adds no
        // more.
        DuzuCache.SetCoOpEventCRI(0);
        GlobalEventsController.Instance.ClearResult("coopwinter_2");
        // The same progress comes twice, and the second time must add nothing.
        for (var i = 0; i < 2; i++) CoOp.OnMiniGameServerUpdate(JSONNode.Parse($$"""{ "EP": {{progress}} }"""));
        Assert.Equal((index, coins),
            (DuzuCache.GetCoOpEventCRI(), string.Join(", ",
                GlobalEventsController.Instance.GetEventResultForFeature("coopwinter_2")!.MergedRewards!.Select(reward => reward["coins"].Long))));
    }

    [Fact]
    public void A_teammates_reminder_leads_to_the_event_as_soon_as_it_is_known()
    {
        // The link is followed before any event is known and isn't followed again, so the client
        // has to remember it until the messages arrive.
        LinkRoutes.Follow(new Dictionary<string, string> { ["event"] = "coop_event" });
        stage.Advance(1);
        Hear(0, 3);
        Await(() => PopupController.Instance.IsActive(POPUPS.CO_OP_EVENT_POPUP));
    }

    [Fact]
    public void The_answer_to_an_earlier_turn_takes_nothing_back()
    {
        Hear(0, 3);
        // The lower progress arrives last, as a late answer would, and an old message follows it.
        // Neither may lower the 600 or the index.
        foreach (var progress in new[] { 600, 360 }) CoOp.OnMiniGameServerUpdate(JSONNode.Parse($$"""{ "EP": {{progress}} }"""));
        Hear(2, 1);
        Assert.Equal((600, 3), (CoOp.EventProgress, DuzuCache.GetCoOpEventCRI()));
    }

    [Fact]
    public void What_has_come_of_an_invitation_is_said()
    {
        Hear(0, 3);
        var codes = new List<TeamUpdateStatusCode>();
        // Added after the first three messages, so the list holds only the answers to invitations,
        // in their order.
        GlobalTeamController.Instance.OnTeamUpdateResponse.Add((_, code) => codes.Add(code));
        Hear(3, 2);
        Assert.Equal([TeamUpdateStatusCode.TeamUpdateSuccess, TeamUpdateStatusCode.TeamFull], codes);
        Assert.True(GlobalTeamController.Instance.IsTeamCompleted("team-731"));
    }

    [Fact]
    public void The_list_is_asked_for_once_for_a_team_that_it_lacks()
    {
        Hear(0, 3);
        int Asked() => counted.Count(what => what.Contains("send_service_connect", StringComparison.Ordinal));
        // Counted after the setup, which may have asked already. Three messages about the same
        // unknown team may add just one request.
        var before = Asked();
        for (var i = 0; i < 3; i++)
            VantorController.Instance.OnRouterMessageReceived(JSONNode.Parse("""{ "HD": "VTR", "UR": "FA", "FUR": "MGT", "SQ": 0, "PY": { "TI": "team-999" } }"""));
        Assert.Equal(before + 1, Asked());
    }
}
