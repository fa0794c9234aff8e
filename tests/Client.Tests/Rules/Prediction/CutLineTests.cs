/*
 * Disturbs the line between the client and the game server at chosen moments and checks that the
 * game, its result, its coins and its messages come out right. Most tests seat a rival with Meet,
 * move the table's clock with PlayOn or Pass until a condition holds, then cut, hold, slow or mend
 * the wire. Seconds are measured on Clock.RealTime, which advances with the table and not with the
 * computer's clock; Await is for what happens in real time. A new Game object is the sign that the
 * client has come back over a new line, so tests keep the old one to compare.
 */
using Duzu.Backend.Inventory;
using Duzu.Backend.Tests;

namespace Duzu.Tests;

public sealed class CutLineTests : SlowTable
{
    private readonly List<string> failures_ = [];
    /// <summary>
    /// Set by Meet, so it stays null in a test that only joins.
    /// </summary>
    private ScriptedClient rival_ = null!;

    public CutLineTests()
    {
        wire.Delay = 100;
        Log.Failure += Note;
    }

    public override void Dispose()
    {
        // Unsubscribed before the base class tears down, so that failures from the teardown aren't
        // noted.
        Log.Failure -= Note;
        base.Dispose();
    }

    private void Note(Exception failure)
    {
        // The test before may still have been saving something as its folder went.
        if (failure is not DirectoryNotFoundException) failures_.Add(failure.ToString());
    }

    /// <param name="brings">The rival's own board. A rival with one comes when the player sits at the table already.</param>
    private void Meet(RuleType rule, string brings = "")
    {
        // The board is added and equipped before the rival joins, as it has to be there when they
        // sit down. With a board the rival comes 2000 ms later, by which time the player has the
        // first seat; without one there is no delay.
        rival_ = NewPlayer();
        if (Catalogue.Shipped.Find("board", brings) is { } board)
            Service<Database>().Change(() =>
            {
                Service<Items>().Add(rival_.Pid, board);
                Service<Items>().Equip(rival_.Pid, board);
            });
        wire.Time.After(brings.Length > 0 ? 2000 : 0, () => rival_.Join(rule, GameType.TYPE_1v1, 100));
        Join(rule, GameType.TYPE_1v1);
    }

    [Fact]
    public void The_game_knows_whose_turn_the_server_has_named_last()
    {
        Meet(RuleType.CLASSIC);
        // Asks the board which seat is lit instead of asking Match, so the test compares what is
        // shown with the index that the server named last.
        bool IsMyTurn() => Table is { boardComponent.IsInitialized: true } table && table.PlayerController.GetPlayerComponent(Match.MyIndex)!.IsActivated;
        for (var turn = 0; turn < 4; turn++)
        {
            PlayOn(IsMyTurn);
            Assert.Equal(Match.MyIndex, GameController.Instance.LastServerPacketIndex);
            // Waits for the turn to pass, or the next round of the loop would look at the same
            // turn again.
            PlayOn(() => !IsMyTurn());
        }
    }

    [Fact]
    public void All_play_on_the_board_that_one_of_them_has_brought()
    {
        Meet(RuleType.CLASSIC, brings: "9");
        PlayOn(() => Match.IsMyTurn());
        // Board 9 has to be in use at the player's side too, though only the rival owns it. The
        // active pawn below shows that it can be played on.
        Assert.Equal((false, false), (BoardLoader.Instance.IsUsingDefaultBoard, BoardLoader.Instance.IsOutdated));
        PlayOn(() => Table!.PawnManager.GetAllPawns().Exists(pawn => pawn.isActive));
    }

    [Fact]
    public void Who_leaves_as_the_line_dies_comes_to_the_lobby_and_can_play_again()
    {
        Await(() => RecoverCoinController.Instance.isEligible);
        Join(RuleType.CLASSIC, GameType.TYPE_1v1, bet: 1000);
        PlayOn(() => Match.IsMyTurn());
        wire.Cut();
        Match.ManualUserLeaveGame();
        Assert.True(IsShown(POPUPS.GAME_LEAVE_RESULT_POPUP));
        // Nobody answers a farewell on a dead line, so the client has to stop waiting by itself:
        // not before 5 seconds, nor after 15.
        var left = Clock.RealTime;
        Pass(() => InLobby);
        Assert.InRange(Clock.RealTime - left, 5, 15);
        wire.Mend();
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        PlayOn(() => Match.IsMyTurn());
        Assert.Empty(failures_);
    }

    /// <summary>
    /// The server may still keep the abandoned room for the same bet, so the new game must have
    /// another RoomId. The second case puts a local game in between, which needs no line but passes
    /// through the same match controller.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Who_has_left_a_game_on_a_dead_line_finds_another_one_for_the_same_bet(bool playsMeanwhile)
    {
        Meet(RuleType.CLASSIC);
        PlayOn(() => Match.IsMyTurn());
        var room = Game.RoomId;
        wire.Cut();
        Match.ManualUserLeaveGame();
        Pass(() => InLobby);
        if (playsMeanwhile)
        {
            Match.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
            Pass(() => Match.IsActive());
            Match.ManualUserLeaveGame();
            Pass(() => InLobby);
        }
        wire.Mend();
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        Assert.NotEqual(room, Game.RoomId);
        Assert.Empty(failures_);
    }

    /// <summary>
    /// The button is tapped while the client is reconnecting and the old line still holds back what
    /// it has to say. Its late words must not disturb the search for the next game.
    /// </summary>
    [Fact]
    public void The_next_game_is_found_though_the_last_ones_line_speaks_again()
    {
        Meet(RuleType.RUSH);
        PlayOn(() => Game.IsGameOver);
        Pass(() => play.Texts.Contains("Play again"));
        wire.Hold(14_000);
        Pass(Match.IsReconnecting);
        var before = Game;
        play.Tap("NextBtn");
        AwaitGame(before);
        Assert.Empty(failures_);
    }

    /// <summary>
    /// The login's answer is given by the server before the game but reaches the client in the
    /// middle of it, and replaces the Player object. What the client needs to return to the table
    /// must outlive that exchange.
    /// </summary>
    [Fact]
    public void The_way_back_to_the_table_is_known_though_a_login_was_answered_during_the_game()
    {
        var answer = Delay("/get_v2");
        UserController.Instance.TellAnew();
        Pass(() =>
        {
            // The server answers in real time while Pass moves only the table's clock; the short
            // sleep lets the answer come before too many steps are spent.
            Thread.Sleep(1);
            return answer.IsGiven;
        });
        Meet(RuleType.CLASSIC);
        PlayOn(() => Match.IsMyTurn());
        var (player, before) = (Player, Game);
        answer.Arrive();
        Await(() => Player != player);
        wire.Cut();
        Pass(Match.IsReconnecting);
        wire.Mend();
        PlayOn(() => Game != before);
        Assert.Empty(failures_);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_gave_up_on_a_silent_server_hears_that_their_game_goes_on_as_soon_as_it_speaks_again(bool playsMeanwhile)
    {
        // Calls take real time, of which the table's clock knows nothing.
        void PassCalmly(Func<bool> happened, [CallerArgumentExpression(nameof(happened))] string what = "") => Pass(() =>
        {
            // Without this wait, the 20 seconds below could run off on the table's clock before a
            // single call had been answered or had failed.
            LoopbackServer.Await(stage, () => NetworkController.Instance.OpenCalls == 0);
            return happened();
        }, what);

        Meet(RuleType.CLASSIC);
        PlayOn(() => Match.IsMyTurn());
        var room = Game.RoomId;
        wire.Cut();
        // Cutting the wire stops only the game's own line. The calls that ask about the user have
        // to fail too, or the client would learn of its game from them.
        Lose("/user/", times: 1000);
        Pass(() => play.Texts.Contains("Try again"));
        stage.Advance(1);
        play.Tap(play.All<Button>("SecondaryButton")[0].Object);
        Pass(() => InLobby);
        var left = Clock.RealTime;
        PassCalmly(() => Clock.RealTime > left + 20);
        if (playsMeanwhile)
        {
            Match.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
            PassCalmly(() => Match.IsActive());
        }
        // The game doesn't wait until they have looked at this.
        else ActionShowPopup.Create(POPUPS.SETTING_POPUP).RunAction();
        // Both ways to the server are opened again before the local game is left, so the offer to
        // return can be made as soon as the player is free.
        wire.Mend();
        Lose("", times: 0);
        if (playsMeanwhile) Match.ManualUserLeaveGame();
        PassCalmly(() => play.Texts.Contains("Back to the game"));
        // 20 of these seconds were spent in silence above, which leaves at most about 30 for the
        // client to notice the server and make its offer.
        Assert.InRange(Clock.RealTime - left, 20, 50);
        stage.Advance(1);
        Tap("ContinueButton");
        PassCalmly(() => Match.IsActive() && Game.RoomId == room);
        Assert.Empty(failures_);
    }

    /// <summary>
    /// The lobby may be there before the old match is let go. So the test waits for both in turn,
    /// and allows 15 seconds for the second.
    /// </summary>
    [Fact]
    public void Who_leaves_on_a_line_that_has_died_unnoticed_is_out_of_the_game_all_the_same()
    {
        Meet(RuleType.RUSH);
        PlayOn(() => Game.IsGameOver);
        Pass(() => ResultPopups.IsShown);
        wire.Cut();
        Match.ManualUserLeaveGame();
        Pass(() => InLobby);
        var left = Clock.RealTime;
        Pass(() => Match.Game == null);
        Assert.InRange(Clock.RealTime - left, 0, 15);
    }

    private static Dice DieAt(int seat) => Table!.PlayerController.GetPlayerComponent(seat)!.DiceRef;
    /// <summary>
    /// Conditions for catching the game at a certain moment. They are evaluated anew at each call,
    /// so the static table can serve several tests, but they need a board that is initialized. In a
    /// game of two the rival sits opposite: from seat 2, (2 + 2) % 4 gives seat 0.
    /// </summary>
    private static readonly Dictionary<string, Func<bool>> moments_ = new()
    {
        ["roll"] = () => DieAt(Match.MyIndex).isRolling_,
        ["rival's roll"] = () => DieAt((Match.MyIndex + 2) % 4).isRolling_,
        ["choice"] = () => Table!.PawnManager.GetAllPawns().Exists(pawn => pawn.isActive),
        ["move"] = () => ActionController.Instance.CurrentActionName == nameof(ActionPawnJump),
        ["capture"] = () => ActionController.Instance.CurrentActionName == nameof(ActionTakePawnToBase),
    };

    /// <summary>
    /// Cuts the line in the middle of an animation or a choice, where the board is ahead of or
    /// behind the state of the game. Whatever was half done, the client must come back within 15
    /// seconds of the mending and end with the same pawns on the same cells as the rival.
    /// </summary>
    [Theory]
    [InlineData(RuleType.CLASSIC, "roll", 2)]
    [InlineData(RuleType.CLASSIC, "roll", 20)]
    [InlineData(RuleType.CLASSIC, "rival's roll", 2)]
    [InlineData(RuleType.BOLT, "rival's roll", 20)]
    [InlineData(RuleType.RUSH, "choice", 2)]
    [InlineData(RuleType.CLASSIC, "choice", 20)]
    [InlineData(RuleType.CLASSIC, "move", 2)]
    [InlineData(RuleType.RUSH, "move", 20)]
    [InlineData(RuleType.RUSH, "capture", 2)]
    [InlineData(RuleType.BOLT, "capture", 20)]
    public void Whose_line_is_cut_comes_back_to_the_game_as_it_stands(RuleType rule, string moment, int seconds)
    {
        Meet(rule);
        PlayOn(() => Table is { boardComponent.IsInitialized: true } && moments_[moment]());
        var (before, mended) = (Game, Clock.RealTime + seconds);
        wire.Cut();
        // The player goes on playing while the line is dead, so taps that reach nobody are part of
        // the case.
        PlayOn(() => Clock.RealTime >= mended);
        wire.Mend();
        PlayOn(() => Game != before);
        Assert.InRange(Clock.RealTime - mended, 0, 15);
        PlayOn(() => Game.IsGameOver);
        Assert.Equal(Cells(rival_.Game!), Cells(Game));
        Assert.Empty(failures_);
    }

    [Theory]
    [InlineData(1600)]
    [InlineData(2500)]
    public void Whose_line_is_slow_when_it_stands_again_is_back_as_soon_as_it_opens(int delay)
    {
        Meet(RuleType.CLASSIC);
        PlayOn(() => Match.IsMyTurn());
        var before = Game;
        wire.Cut();
        Pass(Match.IsReconnecting);
        // From then on a new one is tried every few seconds.
        Pass(12);
        // Slowed while still cut, so that the first attempt to get through already meets the
        // delay. A client that gave up each attempt too early would never return.
        wire.Delay = delay;
        wire.Mend();
        var mended = Clock.RealTime;
        PlayOn(() => Game != before);
        Assert.InRange(Clock.RealTime - mended, 0, 12);
        // The turn has to leave the player and come back, which shows that the new line carries
        // words both ways.
        PlayOn(() => !Match.IsMyTurn());
        PlayOn(() => Match.IsMyTurn());
        Assert.Empty(failures_);
    }

    /// <summary>
    /// The line is only held here, so what it was given arrives late instead of being lost. A press
    /// made while the client looks for a new line must still count.
    /// </summary>
    [Theory]
    [InlineData("RematchBtn")]
    [InlineData("acceptButton")]
    public void What_is_pressed_while_a_new_line_is_opened_is_heard_when_the_old_one_speaks_again(string button)
    {
        Meet(RuleType.RUSH);
        PlayOn(() => Game.IsGameOver);
        Pass(() => play.Texts.Contains("Play again"));
        var first = Game.InstanceId;
        if (button == "acceptButton")
        {
            rival_.Say(new RematchRequestPacket(Game.RoomId, 0));
            Pass(() => IsShown(POPUPS.REMATCH_RECIEVER));
        }
        Pass(1);
        wire.Hold(14_000);
        Pass(Match.IsReconnecting);
        Tap(button);
        Pass(() => rival_.Heard.Exists(packet => packet is RematchRequestAckPacket) || Match.IsActive());
        // The rival accepts only if the game hasn't started by then; in either case the new
        // InstanceId is what proves the rematch.
        if (!Match.IsActive()) rival_.Say(new RematchAcceptPacket());
        Pass(() => Match.IsActive() && Game.InstanceId != first);
        Assert.Empty(failures_);
    }

    /// <summary>
    /// A line that recovers keeps its Game object, hence Assert.Same. The real cut afterwards must
    /// be noticed as if nothing had happened before, so that one false alarm doesn't make the
    /// client deaf to the next.
    /// </summary>
    [Fact]
    public void A_line_that_has_only_faltered_is_missed_when_it_dies_later()
    {
        Meet(RuleType.CLASSIC);
        PlayOn(() => Match.IsMyTurn());
        var before = Game;
        wire.Hold(12_000);
        Pass(Match.IsReconnecting);
        Pass(() => !Match.IsReconnecting());
        Assert.Same(before, Game);
        PlayOn(() => !Match.IsMyTurn());
        wire.Cut();
        var cut = Clock.RealTime;
        PlayOn(() => Clock.RealTime > cut + 2);
        wire.Mend();
        PlayOn(() => Game != before);
        Assert.InRange(Clock.RealTime - cut, 0, 30);
    }

    /// <summary>Nobody can play while the game says that it reconnects.</summary>
    [Fact]
    public void Who_has_just_rolled_as_the_line_falters_plays_on_when_it_speaks_again()
    {
        Meet(RuleType.CLASSIC);
        // Something must be there to tap: a pawn that may move, or a die that runs, accepts a tap
        // and isn't rolling.
        bool CanPlay() => Table!.PawnManager.GetAllPawns().Exists(pawn => pawn.isActive)
            || DieAt(Match.MyIndex) is { IsRunning: true, CanTap: true, isRolling_: false };
        // A try counts only if the client noticed the silence and the turn is still the player's.
        // A roll that leaves no move can pass the turn on, and then the next roll is tried.
        for (var hasPlayedOn = false; !hasPlayedOn;)
        {
            PlayOn(() => Table is { boardComponent.IsInitialized: true } && Match.IsMyTurn() && DieAt(Match.MyIndex).isRolling_);
            wire.Hold(5500);
            var (rolled, isNoticed) = (Clock.RealTime, false);
            Pass(() =>
            {
                // Remembers a reconnection that is over by the end of the wait. The 7 seconds
                // cover the 5.5 of silence and leave 1.5 for catching up.
                isNoticed |= Match.IsReconnecting();
                return Clock.RealTime > rolled + 7;
            });
            hasPlayedOn = isNoticed && Match.IsMyTurn();
            if (hasPlayedOn) Assert.True(CanPlay());
        }
        Assert.False(Game.GetMyPlayer()!.AutoPlay);
        // The ring runs out when the computer takes over, and no later.
        var ring = Table!.PlayerController.GetPlayerComponent(Match.MyIndex)!.ProfilePicComponent.Object.FindDeep("FillImage")!.GetComponent<Shape>()!;
        // Keeps the last sweep seen before the computer takes over. It starts at a full ring, so a
        // takeover before the first look would fail the check below, which allows a fifth at most.
        var left = 1f;
        Pass(() =>
        {
            if (Game.GetMyPlayer()!.AutoPlay) return true;
            left = ring.Sweep;
            return false;
        });
        Assert.InRange(left, 0, .2f);
        Assert.Empty(failures_);
    }

    /// <summary>
    /// For 40 seconds after waking the client must not return to the table, though the line is
    /// whole again. The press of a key stands for the person who opens the laptop, and only then
    /// may a new Game arrive.
    /// </summary>
    [Fact]
    public void A_laptop_that_wakes_by_itself_takes_no_seat_and_who_opens_it_plays_on()
    {
        Meet(RuleType.CLASSIC);
        PlayOn(() => Match.IsMyTurn());
        var before = Game;
        wire.Cut();
        stage.WakeUp(90);
        wire.Mend();
        var awake = Clock.RealTime;
        Pass(() => Clock.RealTime >= awake + 40);
        Assert.Same(before, Game);
        stage.Inputs.Press(Key.None);
        PlayOn(() => Game != before);
        Assert.Empty(failures_);
    }

    /// <summary>
    /// Writes down where the pawns stand, for comparing two clients: seat 0 with pawns on 4, 20, 30
    /// and 41 gives "0:4,20,30,41". Seats are sorted, as the clients may list them differently;
    /// pawns keep their order, so they are compared one by one.
    /// </summary>
    private static string Cells(Game game) =>
        string.Join(' ', game.SeatedPlayers.OrderBy(player => player.Index)
            .Select(player => $"{player.Index}:{string.Join(',', player.PawnPos.Select(pawn => pawn.Value))}"));

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whose_line_is_cut_at_the_result_can_still_play_again(bool isAsked)
    {
        Meet(RuleType.RUSH);
        PlayOn(() => Game.IsGameOver);
        Pass(() => play.Texts.Contains("Play again"));
        var (before, cut, instance) = (Game, Clock.RealTime, Game.InstanceId);
        wire.Cut();
        // Said while the player can't hear it, so the request has to be part of what they learn on
        // coming back. That is why the text waited for below differs between the cases.
        if (isAsked) rival_.Say(new RematchRequestPacket(before.RoomId, 0));
        Pass(() => Clock.RealTime >= cut + 3);
        wire.Mend();
        Pass(() => Game != before);
        Pass(() => play.Texts.Contains(isAsked ? "Accept" : "Play again"));
        var shown = Clock.RealTime;
        Pass(() => Clock.RealTime >= shown + 1);
        play.Tap(isAsked ? "acceptButton" : "RematchBtn");
        Pass(() =>
        {
            if (!isAsked && rival_.Heard.Exists(packet => packet is RematchRequestAckPacket)) rival_.Say(new RematchAcceptPacket());
            return Match.IsActive() && Game.InstanceId != instance;
        });
        Assert.Empty(failures_);
    }

    [Fact]
    public void Who_reads_the_result_is_left_alone_however_long_the_line_is_dead()
    {
        Meet(RuleType.RUSH);
        PlayOn(() => Game.IsGameOver);
        Pass(() => play.Texts.Contains("Play again"));
        wire.Cut();
        var cut = Clock.RealTime;
        Pass(() => Clock.RealTime >= cut + 90);
        Assert.True(ResultPopups.IsShown);
        Assert.DoesNotContain("Try again", play.Texts);
        wire.Mend();
        Pass(() => !Match.IsReconnecting());
        // Taken only after the reconnection, which can itself replace the Game object; AwaitGame
        // would otherwise take that for the next game.
        var before = Game;
        play.Tap("NextBtn");
        AwaitGame(before);
        Assert.Empty(failures_);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_missed_the_end_reads_the_result_though_another_game_was_asked_for(bool isCalledOff)
    {
        Meet(RuleType.RUSH);
        // The cut comes within the last two seconds of the timed game, so that its end falls into
        // the silence.
        PlayOn(() => Match.IsActive() && Game.GetSecondsRemaining() < 2);
        var colour = PawnSelectionController.ToName(Match.GetColorOfPlayer(Match.MyIndex, true));
        wire.Cut();
        // Once the rival has heard of the end, it's certain that the game was over before the line
        // was mended.
        Pass(() => rival_.Heard.Exists(packet => packet is GameEndPacket));
        rival_.Say(new RematchRequestPacket(Game.RoomId, 0));
        if (isCalledOff) rival_.Say(new RematchDeclinePacket());
        wire.Mend();
        Pass(() => ResultPopups.IsShown);
        var shown = Clock.RealTime;
        Pass(() => Clock.RealTime >= shown + 1);
        Assert.True(ResultPopups.IsShown);
        // A request that still stands must be offered together with the result; one that was
        // called off must leave no trace.
        Assert.Equal(!isCalledOff, play.Texts.Contains("Accept"));
        // The board behind it, the podium in the lobby: all have the colours of that game.
        Assert.Equal(colour, Assert.Single(LastGame.Load()!.Players, player => player.IsMe).Colour);
        Assert.Empty(failures_);
    }

    /// <summary>
    /// The handler is replaced by one that throws, so the result must appear by another way, and
    /// GameEnded must still be raised exactly once. Failures aren't checked, since the test causes
    /// one on purpose.
    /// </summary>
    [Fact]
    public void Whoever_cant_follow_the_last_message_reads_the_result_all_the_same()
    {
        Meet(RuleType.RUSH);
        Match.Handle<GameEndPacket>(_ => throw new InvalidOperationException("It can't be followed"));
        var ends = 0;
        Match.GameEnded.Add(_ => ends++);
        PlayOn(() => ResultPopups.IsShown);
        Assert.Equal(1, ends);
    }

    /// <summary>
    /// The answer to this request arrives after the end and brings the board anew. Ten seconds
    /// later the result must still be on the screen.
    /// </summary>
    [Fact]
    public void The_result_stays_though_the_board_had_been_asked_for_anew_just_before_the_end()
    {
        Meet(RuleType.RUSH);
        PlayOn(() => Game.IsGameOver);
        var end = Clock.RealTime;
        Match.SendReinitializeRequest();
        Pass(() => Clock.RealTime >= end + 10);
        Assert.True(ResultPopups.IsShown);
    }

    [Fact]
    public void Who_has_asked_for_another_game_and_left_on_a_dead_line_doesnt_pay_for_it()
    {
        Meet(RuleType.RUSH);
        PlayOn(() => Game.IsGameOver);
        Pass(() => play.Texts.Contains("Play again"));
        Match.RematchPlugin.SendGameRematch(InGameCommunicationAddOn.NONE);
        Pass(() => rival_.Heard.Exists(packet => packet is RematchRequestAckPacket));
        // Read when the server already knows of the request, so that a bet taken for the rematch
        // would show as a difference at the end.
        var coins = Service<PlayerStore>().Find(Player.Pid)!.Coins;
        wire.Cut();
        Match.ManualUserLeaveGame();
        Pass(() => InLobby);
        wire.Mend();
        // The router's line is a real one.
        Await(() =>
        {
            Pass(.1);
            return rival_.Heard.Exists(packet => packet is RematchDeclineAckPacket);
        });
        // An acceptance that comes after the refusal must start nothing; ten seconds are left for
        // a wrong start to show.
        rival_.Say(new RematchAcceptPacket());
        Pass(10);
        Assert.False(rival_.Game!.IsActive());
        Assert.Equal(coins, Service<PlayerStore>().Find(Player.Pid)!.Coins);
    }

    /// <summary>
    /// With 0 the line, which has a delay of 100 ms, is cut while the request is still on its way;
    /// with 1 it has had time to arrive. The rematch must come about in both cases.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Whose_line_is_cut_after_asking_for_another_game_plays_it(double after)
    {
        Meet(RuleType.RUSH);
        PlayOn(() => Game.IsGameOver);
        Pass(() => play.Texts.Contains("Play again"));
        // Pass checks its condition again and again, so this flag makes the rival accept only
        // once.
        var (before, asked, accepts) = (Game.InstanceId, Clock.RealTime, true);
        Match.RematchPlugin.SendGameRematch(InGameCommunicationAddOn.NONE);
        Pass(() => Clock.RealTime >= asked + after);
        wire.Cut();
        Pass(() => Clock.RealTime >= asked + 3);
        wire.Mend();
        Pass(() =>
        {
            if (accepts && rival_.Heard.Exists(packet => packet is RematchRequestAckPacket))
            {
                accepts = false;
                rival_.Say(new RematchAcceptPacket());
            }
            return Match.IsActive() && Game.InstanceId != before;
        });
        PlayOn(() => Game.IsGameOver);
        Assert.Empty(failures_);
    }

    [Fact]
    public void Who_is_asked_to_be_a_friend_as_the_line_dies_hears_it_later_and_a_gift_is_said_to_be_lost()
    {
        Meet(RuleType.CLASSIC);
        PlayOn(() => Match.IsMyTurn());
        var rival = Game.SeatedPlayers.Single(player => player.Index != Match.MyIndex);
        wire.Cut();
        var asked = FriendRequestService.Instance.SendFriendRequest(FriendRequestSource.GameProfile, "", rival.Pid, rival.Name);
        // The request counts as made although the line is dead; it is kept and must reach the
        // server after the mending. A gift, by contrast, is given up, and the player is told so.
        Assert.True(asked.IsCompletedSuccessfully);
        Table!.PlayerController.GetPlayerComponent(rival.Index)!.Object.GetComponentInChildren<SeatGift>(true)!.ShowGiftPopup();
        stage.Step(.1);
        Table.GameSocialController.Object.GetComponentInChildren<GiftCard>()!.GetComponent<Button>()!.Click();
        Pass(Match.IsReconnecting);
        wire.Mend();
        Pass(() => play.Texts.Contains(LanguageManager.Instance.GetText("GIFT_LOST")));
        Await(() => Service<Friendships>().HasAsked(Player.Pid, rival.Pid));
        Await(() => FriendRequestService.Instance.GetFriendRequestUIState(rival.Pid) == FriendRequestUIState.FriendRequestSent);
        // 5000 coins less the bet of 100: the lost gift has cost nothing.
        Assert.Equal(4900, Service<PlayerStore>().Find(Player.Pid)!.Coins);
    }

    [Fact]
    public void What_is_ticked_on_a_dead_line_is_not_said_to_hold()
    {
        // The experience is added at the server, so the client knows its new level only after
        // fetching a receipt. That has to be done before the game begins.
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(2)));
        Player.GamesPLayed = 5;
        UserController.Instance.FetchPlayerReceipt(false);
        Await(() => Player.Level == 2);
        Meet(RuleType.CLASSIC);
        RerollToggleComponent? Box() => Table?.PowerupLayer.Object.GetComponentInChildren<RerollToggleComponent>();
        // The box must have reached its width before it can be tapped.
        PlayOn(() => Box() is { Frame.WorldBounds.Width: > 80 } && !Match.IsMyTurn());
        wire.Cut();
        play.Tap(Box()!.Object);
        // The tick shows at once, before the server has confirmed it. When no answer comes it must
        // be taken back, both in the box, if that is still there, and in the controller.
        Assert.True(Box()!.GetComponent<Toggle>()!.IsOn);
        Pass(() => play.Texts.Contains("We can't reach the game right now."));
        Assert.False(Box()?.GetComponent<Toggle>()!.IsOn ?? false);
        Assert.False(RerollToggleController.Instance.GetCurrentGameValue());
    }

    /// <summary>
    /// The muting happens while the server can't be told, so the client has to pass it on after
    /// reconnecting, without being asked again.
    /// </summary>
    [Fact]
    public void The_server_learns_whom_a_player_has_muted_while_the_line_was_cut()
    {
        Meet(RuleType.CLASSIC);
        PlayOn(() => Match.IsMyTurn());
        wire.Cut();
        AbuseController.Instance.MutePid(rival_.Pid);
        Pass(Match.IsReconnecting);
        wire.Mend();
        Pass(() => Service<TableTalk>().MutedBy(Player.Pid).Count == 1);
        Assert.Empty(failures_);
    }

    /// <summary>
    /// The words are sent either after the client has noticed the dead line or before. In both
    /// cases they must be back in the field, so that a second Enter can say them, and leave it only
    /// once they are heard.
    /// </summary>
    [Theory, InlineData(true), InlineData(false)]
    public void What_is_written_while_the_line_is_cut_can_be_said_afterwards(bool isNoticed)
    {
        Meet(RuleType.CLASSIC);
        Pass(() => play.Find("ChatButton") != null && !Match.IsMyTurn());
        play.Tap("ChatButton");
        var field = play.Find<TextField>("UserInputText");
        wire.Cut();
        if (isNoticed) Pass(Match.IsReconnecting);
        void Say()
        {
            play.Press(Key.Enter);
            stage.Step(.1);
        }
        play.Type("Still here");
        Say();
        Pass(Match.IsReconnecting);
        stage.Step(.1);
        Assert.Equal("Still here", field.Text);
        wire.Mend();
        Pass(() => !Match.IsReconnecting());
        Say();
        Pass(() => Game.Said.Exists(line => line.Msg == "Still here"));
        Assert.Equal("", field.Text);
    }

    /// <summary>
    /// Here the words were already on their way when the line fell silent. They return to the field
    /// while the client reconnects, but the old line delivers them after all. Then the field must
    /// be emptied, or the player would say the same thing twice.
    /// </summary>
    [Fact]
    public void What_was_heard_over_a_slow_line_is_not_given_back()
    {
        Meet(RuleType.CLASSIC);
        Pass(() => play.Find("ChatButton") != null && !Match.IsMyTurn());
        play.Tap("ChatButton");
        var field = play.Find<TextField>("UserInputText");
        play.Type("Still here");
        play.Press(Key.Enter);
        stage.Step(.1);
        wire.Hold(15_000);
        Pass(Match.IsReconnecting);
        stage.Step(.1);
        Assert.Equal("Still here", field.Text);
        Pass(() => Game.Said.Exists(line => line.Msg == "Still here"));
        stage.Step(.1);
        Assert.Equal("", field.Text);
    }
}
