/*
 * Drives one GameConnectionHandler through joining, silence, reconnecting and closing, and checks
 * what it sends, what it passes on and when it opens a new line. The constructor wires the link to
 * a ScriptedGameServer, and the messages it receives gather in told_. Tests that need a running
 * match call Join first, which leaves one line open and one message in told_, so later counts
 * start from there. Time passes only as the tests move the stage, while sockets work in real time;
 * Await bridges the two by waiting for a condition before the test goes on.
 */
using System.Net;
using System.Net.Sockets;

namespace Duzu.Tests;

public sealed class GameLinkTests : ClientWorld
{
    private readonly ScriptedGameServer server_ = new();
    private readonly Session match_ = new();
    private readonly GameConnectionHandler link_;
    private readonly List<string> told_ = [];

    /// <summary>
    /// The user is made current and given the server's address before the link is created. The open
    /// listener picks the first packet by FromReconnect, so the server can tell a fresh join ("jr")
    /// from a return to the seat ("rc") by the first text on a line.
    /// </summary>
    public GameLinkTests()
    {
        UserController.Instance.SetCurrentUser(match_.User);
        match_.Address = server_.Address;
        link_ = GameConnectionHandler.Create(match_);
        link_.OnOpenListener(open => link_.SendPacket(open.FromReconnect ? new ReconnectPacket("p1", "i", "r", "k", "-1", "") : new RoomJoinPacket()));
        link_.OnMessageListener(told_.Add);
    }

    public override void Dispose()
    {
        base.Dispose();
        server_.Dispose();
    }

    /// <summary>A match that runs, as the link sees it.</summary>
    private sealed class Session : IGameSession
    {
        public bool HasDeclined => false;
        public readonly UserModel User = new();
        /// <summary>
        /// The setter writes both addresses of the user, but the getter reads only GlobalAddress. A
        /// test can therefore empty CurrentLiveServerAddress and still have an address here.
        /// </summary>
        public string Address { get => User.GlobalAddress; set => User.GlobalAddress = User.CurrentLiveServerAddress = value; }
        public bool Running, Left, IsBusy;
        /// <summary>
        /// No test sets these two, so both stay 0 and the last packet counts as coming from the own
        /// seat. The silence test relies on this.
        /// </summary>
        public int Seat, LastSeat;
        public bool IsInitialized => Running;
        public string InstanceId => "i";
        public bool IsOffline() => false;
        /// <summary>
        /// A busy player refuses to reconnect; IsBusy is how a test holds back the prompt.
        /// </summary>
        public bool ShouldReconnect() => !IsBusy;
        public float HeartBeatInterval { get; set; }
        public int OpponentMissedHeartBeat { get; set; }
        public int SelfMissedHeartBeat { get; set; }
        public int LastServerPacketIndex => LastSeat;
        public int MyIndex => Seat;
        public GameServers Servers => GameController.Instance.Servers;
        public void OfferOfflineGame() { }
        public void Disconnect(bool goToLobby, GameExitType exitType, string surveyOptionId) => Left = true;
    }

    /// <summary>
    /// The compiler fills in the source text of the condition, so each wait carries its own
    /// description without the caller writing one.
    /// </summary>
    private void Await(Func<bool> happened, [CallerArgumentExpression(nameof(happened))] string what = "") => LoopbackServer.Await(stage, happened, what);

    /// <summary>
    /// Plays the join to its end: the server hears "jr" and answers with "RA", which becomes
    /// told_[0]. Only then is the match marked as running and the retrying of the join stopped.
    /// </summary>
    private void Join()
    {
        link_.ConnectToGameServer(match_.Address);
        Await(() => server_.Heard.Any(m => m.StartsWith("""{"MI":"jr",""")));
        server_.Say("""{"MI":"RA","MP":{}}""");
        Await(() => told_.Count == 1);
        match_.Running = true;
        link_.StopTryReconnect();
    }

    /// <summary>Lets the silence last until the link opens its next line, and waits for it.</summary>
    private void SitOutSilence()
    {
        // Counted before time moves, so that a line opened during the loop is seen as new. The
        // loop gives up after 60 seconds, and the wait below then fails the test instead of
        // hanging in it.
        var lines = server_.Lines;
        for (var i = 0; i < 60 && !link_.IsReconnecting(); i++) stage.Advance(1);
        Await(() => server_.Lines > lines && !link_.IsReconnecting());
    }

    [Fact]
    public void Messages_come_in_order_and_nothing_after_the_end()
    {
        Join();
        for (var i = 0; i < 3; i++) server_.Say($"m{i}");
        Await(() => told_.Count == 4);
        Assert.Equal(["m0", "m1", "m2"], told_[1..]);
        // No frame is run between this word and the end of the link, so the word may already have
        // arrived but must not be passed on.
        server_.Say("late");
        link_.Disconnect();
        link_.Close();
        Assert.False(link_.SendPacket("gone"));
        // Thirty seconds is twice the 15 seconds of silence that bring a reconnect elsewhere in
        // these tests. A link still alive would open a second line; the expected numbers are four
        // messages (RA, m0, m1, m2) and one line.
        stage.Advance(30);
        Assert.Equal((4, 1), (told_.Count, server_.Lines));
    }

    [Fact]
    public void Silence_brings_the_banner_then_the_question_and_an_answer_ends_both()
    {
        Join();
        SitOutSilence();
        SitOutSilence();
        // Two reconnects pass without a sign to the player; the third brings the banner, and after
        // two more the question follows.
        Assert.Equal(ReconnectionUIState.NONE, link_.gameReconnectionHandler.currentUIState);
        SitOutSilence();
        Assert.Equal(ReconnectionUIState.RECONNECTION_BANNER, link_.gameReconnectionHandler.currentUIState);
        SitOutSilence();
        SitOutSilence();
        for (var i = 0; i < 60 && !link_.WaitForReconnectPrompt; i++) stage.Advance(1);
        Assert.Equal((ReconnectionUIState.RECONNECTION_POPUP, true), (link_.gameReconnectionHandler.currentUIState, link_.WaitForReconnectPrompt));

        // Each line after the first asks for the seat.
        bool HasAsked() => server_.Heard.Count(m => m.StartsWith("""{"MI":"rc",""")) == server_.Lines - 1;
        // The newest line may still be on its way to the server when the prompt appears, so its
        // "rc" is awaited before lines are counted again.
        Await(HasAsked);
        var lines = server_.Lines;
        link_.ReconnectFromPrompt();
        Await(() => server_.Lines > lines && HasAsked());
        // The answer goes to the newest line, whose index is one less than the count. It is the
        // second message told, after the "RA" of the join.
        server_.Say("""{"MI":"RK","MP":{"RL":true}}""", server_.Lines - 1);
        Await(() => told_.Count == 2);
        Assert.Equal((ReconnectionUIState.NONE, false), (link_.gameReconnectionHandler.currentUIState, link_.WaitForReconnectPrompt));
    }

    /// <summary>The player can't be asked while something is on the screen that must not be interrupted.</summary>
    [Fact]
    public void Who_cant_be_asked_yet_is_asked_as_soon_as_they_can()
    {
        ExperimentController.Instance.AddExperiment("duzu_ws_library_timeout", 2);
        Join();
        // With the server gone, each further attempt to connect fails.
        server_.Dispose();
        match_.IsBusy = true;
        // Moves time in half seconds and stops early once the prompt is up. Before each move it
        // waits until the current attempt has failed, seen by an empty address, or has an open
        // socket; otherwise stage time would run ahead of the real sockets.
        void Wait(int seconds)
        {
            for (var end = Clock.RealTime + seconds; Clock.RealTime < end && !link_.WaitForReconnectPrompt; stage.Advance(.5))
                Await(() => link_.GetAddressToCurrentConnection() == "" || link_.IsSocketOpen());
        }
        Wait(60);
        Assert.False(link_.WaitForReconnectPrompt);
        match_.IsBusy = false;
        Wait(5);
        Assert.True(link_.WaitForReconnectPrompt);
    }

    [Fact]
    public void A_game_on_this_device_speaks_the_same_way()
    {
        // The local server builds the room from this packet, so unlike the other tests it needs a
        // player and a kind of game.
        link_.OnOpenListener(_ => link_.SendPacket(new RoomJoinPacket("p1", "Ann", "", (int)RuleType.CLASSIC, (int)GameType.TYPE_1v1)));
        link_.ConnectToOfflineServer();
        // Two frames without any time passing are enough for the join and its answer.
        stage.Step(0);
        stage.Step(0);
        var join = Assert.IsType<RoomJoinAckPacket>(GameInMessagesFactory.Decode(told_[0]));
        Assert.Equal("p1", Assert.Single(join.PlayerInfoMap!.Values).pid);
        // A minute of silence would have brought reconnects on a network line; here it must not.
        // Closing the link must also remove the room from the local server.
        stage.Advance(60);
        Assert.False(link_.IsReconnecting());
        link_.Close();
        Assert.Equal(0, LocalGameServer.Instance.RoomCount);
    }

    [Fact]
    public void The_old_line_goes_on_when_it_speaks_before_the_new_one_opens()
    {
        Join();
        // The system accepts the TCP connection, but nobody answers the WebSocket handshake, so
        // the new line stays half open for the whole test.
        using var deaf = new TcpListener(IPAddress.Loopback, 0);
        deaf.Start();
        match_.Address = $"ws://{deaf.LocalEndpoint}";
        link_.Reconnect();
        // What the player does meanwhile isn't lost, nor said twice.
        link_.SendPacket(new DiceRollActionPacket(0, "0"));
        // A word on the old line while the new one is still opening makes the link give up the new
        // one and keep the old address.
        server_.Say("back");
        Await(() => told_.Count == 2);
        Assert.Equal((false, true, server_.Address), (link_.IsReconnecting(), link_.IsSocketOpen(), link_.GetAddressToCurrentConnection()));
        link_.SendPacket(new ViewProfileActionPacket(1));
        // Three texts in all: the join, the roll sent during the reconnect, and the profile view.
        // The roll standing second, and the count of three, show it was sent once and in order.
        Await(() => server_.Heard.Count == 3);
        Assert.Equal(new DiceRollActionPacket(0, "0").ToText(), server_.Heard.ElementAt(1));
    }

    /// <summary>A line that opens and breaks when the test says so.</summary>
    private sealed class Line : Connection
    {
        public readonly List<string> Said = [];

        public static Line Create(string address) => Create<Line>(address);
        public override bool IsReadyState() => wsReady_;
        public override void SendMessage(string text) => Said.Add(text);
        /// <summary>
        /// Does nothing, so the line stays unopened until Open is called.
        /// </summary>
        public override void ConnectWs() { }
        public void Say(string text) => Queue(() => messageListener_(this, text));

        /// <summary>
        /// The listeners are called through Queue, so nothing reaches the link until the stage runs
        /// a frame.
        /// </summary>
        public void Open() => Queue(() =>
        {
            wsReady_ = true;
            openListener_(this);
        });

        public void Break()
        {
            wsReady_ = false;
            Queue(() => closeListener_(this, "broken"));
        }
    }

    [Theory]
    [InlineData("older", "older")]
    [InlineData("newer", "newer")]
    [InlineData("newer older", "newer")]
    [InlineData("broken older", "older")]
    public void Of_two_lines_that_are_being_opened_the_first_goes_on_and_says_whose_it_is(string events, string goesOn)
    {
        Join();
        List<Line> lines = [];
        // Replaced only after Join, so the first line is the real one and lines[0] and lines[1]
        // are those of the two Reconnect calls.
        link_.Dial = address =>
        {
            lines.Add(Line.Create(address));
            return lines[^1];
        };
        link_.Reconnect();
        link_.Reconnect();
        foreach (var what in events.Split(' '))
        {
            if (what == "broken") lines[1].Break();
            else lines[what == "older" ? 0 : 1].Open();
            // Lets the link handle one event before the next happens; in "newer older" the newer
            // line has already won when the older one opens.
            stage.Step(.1);
        }
        var (line, other) = goesOn == "older" ? (lines[0], lines[1]) : (lines[1], lines[0]);
        Assert.StartsWith("""{"MI":"rc",""", Assert.Single(line.Said));
        Assert.Empty(other.Said);
        line.Say("back");
        stage.Step(.1);
        Assert.Equal("back", told_[^1]);
    }

    /// <summary>
    /// With an interval of 7000 ms, two more missed beats allowed add 14 seconds: 8 for a limit of
    /// 2, 22 for a limit of 4. The limit for the others has no effect here, as the last packet
    /// counts as the own seat's.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 15)]      // no limits of its own: three checks, as before the match
    [InlineData(2, 4, 8)]       // the last word was about the own seat
    [InlineData(4, 2, 22)]
    public void A_match_says_how_much_silence_it_bears(int own, int others, int seconds)
    {
        Join();
        (match_.HeartBeatInterval, match_.SelfMissedHeartBeat, match_.OpponentMissedHeartBeat) = (7000, own, others);
        // The new limits are set after the match began, so the link has to be told to take them
        // up.
        link_.RefreshHeartBeatChecks();
        stage.Advance(seconds - .5);
        Assert.False(link_.IsReconnecting());
        // On a busy machine the next line may be there a frame later.
        for (var i = 0; i < 60 && !link_.IsReconnecting(); i++) stage.Step(1 / 60.0);
        Assert.True(link_.IsReconnecting());
    }

    [Theory]
    [InlineData(true, true)]
    [InlineData(false, false)]
    public void A_roll_without_an_answer_reconnects(bool silent, bool reconnects)
    {
        match_.User.ReconnectionParams = new() { reconnectDelayAfterPlayerAction = 4, uxOnPlayerActionTimeout = 1 };
        Join();
        // The roll goes out at 2 seconds and the test ends at 6.5, so 4.5 seconds pass after it,
        // more than the delay of 4. An answer halfway leaves only 2.5 seconds of silence. Both
        // stay below the 15 seconds of ordinary silence, so only the roll can cause the reconnect.
        stage.Advance(2);
        link_.SendPacket(new ViewProfileActionPacket(1));
        link_.SendPacket(new DiceRollActionPacket(0, "0"));
        stage.Advance(2);
        if (!silent)
        {
            server_.Say("six");
            Await(() => told_.Count == 2);
        }
        stage.Advance(2.5);
        Assert.Equal((reconnects, reconnects ? ReconnectionUIState.RECONNECTION_BANNER : ReconnectionUIState.NONE),
            (counted.Exists(c => c.StartsWith("debug/reconnect/self_action_timeout")), link_.gameReconnectionHandler.currentUIState));
    }

    [Fact]
    public void A_join_that_knew_no_server_chooses_one_at_the_next_try()
    {
        // Only the live address is emptied; the session still knows the server through
        // GlobalAddress, and the retry within 10.1 seconds must reach it.
        match_.User.CurrentLiveServerAddress = "";
        link_.ConnectToGameServer("");
        stage.Advance(10.1);
        Await(() => server_.Heard.Count > 0);
    }

    [Fact]
    public void A_server_that_is_down_is_tried_again_until_the_player_is_told()
    {
        server_.Dispose();
        SceneController.Instance.loadLobbyScene();
        link_.ConnectToGameServer(match_.Address);
        for (var i = 0; i < 5; i++)
        {
            // An empty address shows that the attempt has failed. Waiting for it in each of the
            // five rounds keeps the retries from falling behind the stage clock.
            Await(() => link_.GetAddressToCurrentConnection() == "");
            stage.Advance(3);
        }
        // Once the popup has been shown, no further try may be left waiting.
        Assert.False(link_.IsScheduled("RetryJoin"));
        Assert.Contains("debug/reconnect_popup_show////", counted);
    }
}
