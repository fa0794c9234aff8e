/*
 * Tests the line between client and router from both of its ends, over loopback sockets.
 * RouterTests changes things through the backend's own services and waits until the client's
 * controllers show them, or the other way round. RouterLinkTests and OwnStatusTests put a bare
 * listener in the router's place and speak for it by hand, while StatusUpdateTests only writes and
 * reads packets, without a socket. On the wire each message ends with a backtick. What crosses a
 * socket arrives some time later, so the tests wait for a condition with Await before they
 * compare.
 */
using System.Net.Sockets;
using System.Text;
using Duzu.Backend;

namespace Duzu.Tests;

public sealed class RouterTests : OnlineLobby
{
    /// <summary>
    /// Asks the server anew at each use, so a wait can poll it; what the client believes is in
    /// StatusController.
    /// </summary>
    private FriendStatus Status => Service<Routers>().StatusOf(Player.Pid);

    [Fact]
    public void The_server_knows_who_is_there_and_reaches_them()
    {
        // The player starts with 5000 coins, from which the sums in the tests below are reckoned.
        Await(() => Status is { status: PlayerStatus.STAUS_LOBBY, chipAmount: 5000 });
        var friend = new FriendStatus(PlayerStatus.STATUS_GAME, "room", 2, "", 500, 9000, (int)RuleType.CLASSIC);
        Assert.True(Service<Routers>().Tell(Player.Pid, new StatusUpdatePacket { FriendStatusCache = { ["p2"] = friend } }));
        Await(() => StatusController.Instance.StatusOf("p2") == friend);
        Assert.False(Service<Routers>().Tell("nobody", new StatusUpdatePacket()));

        // Taken back, it never happened, and nobody hears of it.
        Assert.Throws<InvalidOperationException>(() => backend.Database.Change(() =>
        {
            // Told inside a change that throws, so the message must be dropped together with the
            // change.
            Service<Routers>().Tell(Player.Pid, new StatusUpdatePacket { FriendStatusCache = { ["p2"] = FriendStatus.Offline } });
            throw new InvalidOperationException();
        }));
        // A marker: the line keeps its order, so once p3 is there, an earlier message about p2
        // would be there too. Only then does the unchanged status of p2 prove anything.
        Service<Routers>().Tell(Player.Pid, new StatusUpdatePacket { FriendStatusCache = { ["p3"] = friend } });
        Await(() => StatusController.Instance.StatusOf("p3") == friend);
        Assert.Equal(friend, StatusController.Instance.StatusOf("p2"));

        RouterController.Instance.Reset();
        Await(() => Status == FriendStatus.Offline);
    }

    /// <param name="xp">Enough of it brings a level, and its coins.</param>
    [Theory]
    [InlineData(190, 0, 5090)]
    [InlineData(0, 20, 5150)]
    public void A_game_that_ends_without_its_player_pays_them_in_the_lobby(long prize, long xp, long coins)
    {
        Await(() => Status.status == PlayerStatus.STAUS_LOBBY);
        Service<Bets>().Take("room", [Player.Pid], 100);
        // The stake of 100 leaves 4900 of the 5000 coins. A prize of 190 makes 5090; without a
        // prize, the 20 xp bring a level and its 250 coins, which makes 5150.
        Service<Bets>().Settle("room", [new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, prize, xp, prize > 0, 0) { HasLeft = true }], levelUpCoins: 250);
        Await(() => Player.Coins == coins);
    }

    [Fact]
    public void Who_is_in_the_lobby_as_their_game_begins_sees_what_it_has_cost()
    {
        Await(() => Status.status == PlayerStatus.STAUS_LOBBY);
        Service<Bets>().Take("room", [Player.Pid], 100);
        // No table is opened here, so the features are told of the beginning by hand. The client
        // must then come to 5000 - 100 = 4900.
        Service<Features>().Tell(feature => feature.OnGameStarts(Player.Pid, new([])));
        Await(() => Player.Coins == 4900);
    }

    /// <summary>Gives the player coins, as when a cup's price comes back.</summary>
    private void Give(long coins) => backend.Database.Change(() =>
    {
        // Coins and news belong to one change: the news goes out only if the coins are really
        // booked.
        Service<Purses>().Add(Player.Pid, "test", coins);
        Service<Routers>().Tell(Player.Pid, new GrantNews());
    });

    [Fact]
    public void What_is_given_while_a_receipt_is_on_its_way_is_there_with_it()
    {
        Await(() => Status.status == PlayerStatus.STAUS_LOBBY);
        var receipt = Delay("/receipt/get");
        UserController.Instance.FetchPlayerReceipt(false);
        // By now the receipt has been made out, still without the gift, but the client doesn't
        // have it yet.
        Await(() => receipt.IsGiven);
        Give(70);
        // The line keeps its order: what is told after the news comes after it.
        Service<Routers>().Tell(Player.Pid, new StatusUpdatePacket { FriendStatusCache = { ["p2"] = new(PlayerStatus.STAUS_LOBBY) } });
        // Once p2 is seen, the news before it has reached the client as well, so the older receipt
        // surely arrives after the news.
        Await(() => StatusController.Instance.StatusOf("p2").status == PlayerStatus.STAUS_LOBBY);
        receipt.Arrive();
        Await(AllIsAnswered);
        // 5000 + 70. If the late receipt had the last word, the gift would be missing and 5000
        // would be left.
        Assert.Equal(5070, Player.Coins);
    }

    [Fact]
    public void What_is_given_while_the_line_is_away_is_there_as_it_comes_back()
    {
        Await(() => Status.status == PlayerStatus.STAUS_LOBBY);
        RestartBackend();
        Give(70);
        // The loss has to be noticed first; otherwise the next wait could be content with the old
        // connection.
        Await(() => !RouterController.Instance.IsConnected());
        Await(RouterController.Instance.IsConnected);
        Await(AllIsAnswered);
        Assert.Equal(5070, Player.Coins);
    }

    [Fact]
    public void Who_signs_in_on_another_device_ends_the_game_here_and_nobody_can_pretend_to()
    {
        Await(() => Status.status == PlayerStatus.STAUS_LOBBY);
        using var stranger = Join("forged");
        // Reading 0 bytes means that the server has closed the connection: the forged receipt was
        // turned away, and the player's own line stays as it was.
        Assert.Equal(0, stranger.GetStream().Read(new byte[1]));
        Assert.Equal(PlayerStatus.STAUS_LOBBY, Status.status);
        using var other = Join(Service<Receipts>().Issue(Player.Pid));
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("DISCONNECTED_BODY")));
        // A lost link is normally opened again after about two seconds, so half a minute without a
        // connection shows that the client has given way for good.
        stage.Advance(30);
        Assert.False(RouterController.Instance.IsConnected());
    }

    [Fact]
    public void A_game_that_was_being_played_can_go_on_on_the_other_device()
    {
        Await(() => Status.status == PlayerStatus.STAUS_LOBBY);
        JoinTable();
        Await(() => GameController.Instance.IsActive() && SceneController.Instance.IsInGame());
        // Looked up before the other device joins, to be compared with the table found afterwards.
        var table = Service<GameServer>().FindTableOf(Player.Pid);
        using var other = Join(Service<Receipts>().Issue(Player.Pid));
        Await(() => SceneController.Instance.IsInLobby() && play.Texts.Contains(LanguageManager.Instance.GetText("DISCONNECTED_BODY")));
        play.Advance(2);
        Assert.Contains(LanguageManager.Instance.GetText("DISCONNECTED_BODY"), play.Texts);
        Assert.Null(GameController.Instance.Game);
        // Without this, two missing tables would also count as the same one.
        Assert.NotNull(table);
        Assert.Same(table, Service<GameServer>().FindTableOf(Player.Pid));
    }

    [Fact]
    public void Friends_see_each_other_come_and_go()
    {
        var friend = Service<PlayerStore>().Create("FI", 1).Player.Pid;
        backend.Database.Change(() => Service<Friendships>().Befriend(Player.Pid, friend));
        Await(() => RouterController.Instance.IsConnected());
        // The end of this block closes the friend's line, and that alone makes the friend go
        // offline below.
        using (var line = Join(Service<Receipts>().Issue(friend), friend))
        {
            line.GetStream().Write(Encoding.ASCII.GetBytes(RouterText.Of(new WsRouterMessage<StatusSendPayload>("ST", "SS", 0, friend, new() { status = 1 }))
                + "`"));
            Await(() => StatusController.Instance.StatusOf(friend).status == PlayerStatus.STAUS_LOBBY);
        }
        Await(() => StatusController.Instance.StatusOf(friend) == FriendStatus.Offline);
    }

    /// <summary>
    /// Joins the router as a second device would, with a bare socket and a single join message. The
    /// player is the signed-in one unless a pid is given, and the receipt must have been issued for
    /// that pid. The caller owns the connection: it stays open until disposed.
    /// </summary>
    private TcpClient Join(string receipt, string? pid = null)
    {
        var client = new TcpClient("127.0.0.1", new Uri(backend.Address).Port);
        client.GetStream().Write(Encoding.ASCII.GetBytes(RouterText.Of(new WsRouterMessage<JoinRouterPacketParams>("RU", "JO", 0, pid ?? Player.Pid,
            new() { DU = "another" }) { AT = receipt }) + "`"));
        return client;
    }
}

public sealed class RouterLinkTests : ClientWorld
{
    private readonly TcpListener server_ = new(System.Net.IPAddress.Loopback, 0);
    private readonly RouterConnectionHandler link_;
    /// <summary>
    /// What the link has reported, in order: "open", "lost " with the reason, or the text of a
    /// message.
    /// </summary>
    private readonly List<string> told_ = [];

    public RouterLinkTests()
    {
        // Port 0 lets the system choose a free port, which LocalEndpoint knows only after the
        // start; hence the listener starts before the link is given its address.
        server_.Start();
        link_ = new SceneObject("link").AddComponent<RouterConnectionHandler>();
        link_.OnOpenListener = () => told_.Add("open");
        link_.OnCloseListener = reason => told_.Add("lost " + reason);
        link_.OnMessageListener = told_.Add;
        link_.ConnectToRouter($"{server_.LocalEndpoint}");
        // The system completes the connection while it still waits in the listener's queue, so the
        // link opens before a test accepts it.
        Await("open");
    }

    public override void Dispose()
    {
        base.Dispose();
        server_.Dispose();
    }

    /// <summary>
    /// Looks only at the newest report, so a step that brings two reports must be awaited by its
    /// last. On a timeout the whole list is shown.
    /// </summary>
    private void Await(string last)
    {
        try { Await(() => told_.LastOrDefault() == last); }
        catch (TimeoutException) { Assert.Fail($"{last} after {string.Join(", ", told_)}"); }
    }

    private void Await(Func<bool> happened, [CallerArgumentExpression(nameof(happened))] string what = "") =>
        Engine.Tests.LoopbackServer.Await(stage, happened, what);
    private static void Say(TcpClient line, string text) => line.GetStream().Write(Encoding.ASCII.GetBytes(text + "`"));

    [Fact]
    public void A_lost_link_is_opened_again_and_one_that_nobody_answers_too()
    {
        // Accepted and closed at once: the link hears of a loss without a reason, which is why the
        // text awaited next ends in a space.
        server_.AcceptTcpClient().Dispose();
        Await("lost ");
        stage.Advance(2.1);
        Await("open");
        // This connection is held open but says nothing, so that the time for the answer to the
        // join runs out.
        using var silent = server_.AcceptTcpClient();
        stage.Advance(10.1);
        Await("lost join_ack_timeout");
        stage.Advance(2.1);
        Await("open");
    }

    [Fact]
    public void After_a_silence_the_old_line_goes_on_when_it_speaks_first()
    {
        using var line = server_.AcceptTcpClient();
        // Takes the place of the server's answer to the join. Without it the link would be given
        // up after some ten seconds, as in the test above, long before the silence is over.
        link_.OnRouterJoined();
        Say(line, "HB");
        // Three bytes are the answer "HB" and its backtick. They stay unread on purpose and are
        // counted again below.
        Await(() => line.Available == 3);
        // Stops new connections but leaves the accepted one open, so whatever is heard from here
        // on came over the old line.
        server_.Stop();
        stage.Advance(21.5);
        Say(line, "back");
        Await("back");
        link_.SendPacket(new DummyPayload());
        // The three unread bytes and three more for "{}" with its backtick. An additional
        // heartbeat or a packet sent twice would make it more.
        Await(() => line.Available == 6);
        var heard = new byte[6];
        line.GetStream().ReadExactly(heard);
        Assert.Equal("HB`{}`", Encoding.ASCII.GetString(heard));
    }
}

public sealed class StatusUpdateTests
{
    [Fact]
    public void What_is_told_arrives_as_it_was_said_and_nothing_in_a_name_ends_it()
    {
        var packet = new StatusUpdatePacket
        {
            FriendStatusCache = { ["p1"] = new(PlayerStatus.STATUS_GAME, "room7", 3, "host", 500, 12000, 1), ["p2"] = FriendStatus.Offline },
            InviteStatuses = { new()
            {
                friendPid = "p9", roomId = "r1", gameType = 1, betAmount = 500, rule_type = 1, senderName = "Zoë`;,{", senderAvatar = 3,
                ExpireTimeMS = 960, canLowerPrivateBet = true,
            } },
        };
        var text = RouterText.Of(packet);
        // Only printable ASCII may go out, and no bare backtick, since that would end the message
        // in the middle of a name.
        Assert.DoesNotContain(text, letter => letter is '`' or < ' ' or > '~');
        var heard = Records.Read<StatusUpdatePacket>(text);
        Assert.Equal(packet.FriendStatusCache, heard.FriendStatusCache);
        var invite = Assert.Single(heard.InviteStatuses);
        // The letter ë and the backtick survive the journey. The semicolon and the comma each
        // become a space, and the opening brace becomes a round bracket.
        Assert.Equal(("p9", "r1", 500, "Zoë`  (", 3, 960, true),
            (invite.friendPid, invite.roomId, invite.betAmount, invite.senderName, invite.senderAvatar, invite.ExpireTimeMS, invite.canLowerPrivateBet));
    }

    [Theory]
    [InlineData("NRI;p9;r1;1;addr1;addr2;900;500;x;1;y;true;0;false;0;player9;3;sn1;pic1;960;true;,", 960)]
    [InlineData("ATU;{a:1,b:2};,NRI;p9;r1;1;addr1;addr2;900;500;x;1;y;true;0;false;1;,NRI;unfinished", -1)]
    public void Invitations_of_any_length_are_understood(string own, long expires)
    {
        var node = JSONNode.Object();
        node["list"] = JSONNode.Object();
        node["list"]["self_updates"] = own;
        // The second row has an entry of another kind, an invitation that stops before the time,
        // and one that is cut off. Only the middle one counts, and its missing time reads as -1.
        var invite = Assert.Single(Records.Read<StatusUpdatePacket>(node).InviteStatuses);
        Assert.Equal(("p9", 1, 500, 1, true, false, expires),
            (invite.friendPid, invite.gameType, invite.betAmount, invite.rule_type, invite.showUpdate_, invite.isPrivateTable, invite.ExpireTimeMS));
    }
}

public sealed class OwnStatusTests : DocumentedLobby
{
    [Fact]
    public void Friends_learn_after_a_game_how_the_player_is_and_not_with_every_look_at_the_lobby()
    {
        using var server = new TcpListener(System.Net.IPAddress.Loopback, 0);
        server.Start();
        // A made-up receipt is enough to lead the client to this listener instead of the backend's
        // router.
        new RouterFeature().OnSettled(new() { user = { newDefaultRouter = $"{server.LocalEndpoint}" } });
        Await(server.Pending);
        using var line = server.AcceptTcpClient();
        var heard = "";
        Say("""{"HD":"RU","UR":"JOA","PY":{"SE":["ST"]}}""");
        Await(() => CountOf("SC") > 0);
        Say("""{"HD":"ST","UR":"SCA","PY":{}}""");
        Await(() => CountOf("SS") == 1);
        Assert.Contains($"\"param1\":\"{UserController.GetCurrentUser()!.Coins}\"", heard);

        Assert.True(StatusController.Instance.MarkStatusEnteredLobby());
        StatusController.Instance.ResetMyStatusUpdateTimer();
        Assert.True(StatusController.Instance.MarkStatusEnteredLobby());
        // The server begins to count anew: nothing is lost, and nobody connects again.
        foreach (var number in new[] { 1, 0, 1 }) Say($$"""{"HD":"ST","UR":"SU","SQ":{{number}},"PY":{} }""");
        // Sent after the two marks on the same line, so when it has arrived, nothing that they
        // sent is still on its way.
        RouterController.Instance.SendMessage("ST", "last", new DummyPayload(), managed: false);
        Await(() => CountOf("last") == 1);
        // Two marks have brought only one more SS, and the numbers that start anew have brought no
        // second SC.
        Assert.Equal((1, 2), (CountOf("SC"), CountOf("SS")));

        void Say(string text) => line.GetStream().Write(Encoding.ASCII.GetBytes(text + "`"));

        // Takes only the bytes that are there, so it doesn't block, and adds them to what was
        // heard before. A message that arrives in pieces is therefore counted once it is complete.
        // The text splits into one part more than there are matches.
        int CountOf(string uri)
        {
            var bytes = new byte[line.Available];
            line.GetStream().ReadExactly(bytes);
            heard += Encoding.ASCII.GetString(bytes);
            return heard.Split($"\"HD\":\"ST\",\"UR\":\"{uri}\"").Length - 1;
        }
    }
}
