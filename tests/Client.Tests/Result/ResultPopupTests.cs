/*
 * Drives the result popup and what follows from it: the ways on, rematches, payment, and things
 * that a game has brought. Show fills the popup directly, for tests of its looks. PlayOnline and
 * FinishOnline instead bring the client to an online table and its end by handing packets to
 * GameController, so no server takes part. Time moves when a test advances it, and the controllers
 * are shared instances, so the order of packets and waits matters. In all of these tests the
 * player is "me", unless a test says otherwise.
 */
using System.Collections;

namespace Duzu.Tests;

public sealed class ResultPopupTests : LobbyWorld
{
    /// <summary>
    /// The order here is the order of the names in WaysOn, whatever the places of the buttons on
    /// the screen.
    /// </summary>
    private static readonly string[] ways_ = ["LobbyBtn", "SpectateBtn", "OkayBtn", "NextBtn", "RematchBtn"];

    /// <summary>
    /// Shows a result without any packet. The player is "me", and the rematch flag is passed on
    /// twice, as the popup takes it in two places. With zero seconds the popup is caught before its
    /// motion has run.
    /// </summary>
    private void Show(WinMeta result, bool isGameOver = true, bool isLocalGame = false, bool isComputerMode = false, bool isPrivate = false,
        bool rematch = false, bool isRush = false, double seconds = 1)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(ResultPopup.GetResultPopupName())!;
        // The results are set before the popup is shown, so it opens with its final content.
        popup.GetComponent<ResultPopup>()!.SetResults(result, "me", isRush, isGameOver, isLocalGame, isComputerMode, isPrivate, rematch, 20, false, rematch);
        PopupController.Instance.ShowPopup(popup);
        play.Advance(seconds);
    }

    /// <summary>
    /// Builds the places in the order given; the id also serves as the name.
    /// </summary>
    private static WinMeta Result(params (string Pid, int Rank, long Reward)[] players)
    {
        var result = new WinMeta();
        foreach (var (pid, rank, reward) in players) result.RewardsMeta.Add(new() { UserId = pid, Name = pid, Rank = rank, Reward = reward });
        return result;
    }

    /// <summary>
    /// Names the ways that can be found at the moment, joined by spaces, so one comparison covers
    /// both the missing and the surplus ones.
    /// </summary>
    private string WaysOn => string.Join(' ', ways_.Where(way => play.Find(way) != null));

    /// <summary>
    /// The situation is a list of words, each switching on one flag. "over private rematch" is a
    /// finished private game with a rematch on offer: it leads to the lobby or the rematch, while
    /// the same without "rematch" offers watching instead.
    /// </summary>
    [Theory]
    [InlineData("over", "LobbyBtn NextBtn")]
    [InlineData("over rematch", "LobbyBtn NextBtn RematchBtn")]
    [InlineData("over private rematch", "LobbyBtn RematchBtn")]
    [InlineData("over private", "LobbyBtn SpectateBtn")]
    [InlineData("", "LobbyBtn SpectateBtn NextBtn")]
    [InlineData("private", "LobbyBtn SpectateBtn")]
    [InlineData("local", "LobbyBtn OkayBtn")]
    [InlineData("over local", "LobbyBtn NextBtn")]
    public void Every_situation_has_its_ways_on(string situation, string ways)
    {
        var words = situation.Split(' ');
        Show(Result(("me", 1, 190), ("you", 2, 0)), words.Contains("over"), words.Contains("local"), false, words.Contains("private"),
            words.Contains("rematch"));
        Assert.Equal(ways, WaysOn);
    }

    [Fact]
    public void When_the_offer_of_a_rematch_ends_the_next_game_is_the_main_way_on()
    {
        Show(Result(("me", 1, 190), ("you", 2, 0)), rematch: true);
        var next = play.Find<Looks>("NextBtn");
        Assert.True(next.Has("secondary"));
        // Remembered while the button exists, since the place is probed after it has gone.
        var rematch = play.Find("RematchBtn")!.Frame.Position;
        play.Until(() => play.Find("RematchBtn") == null);
        play.Advance(.1);
        // A press that comes too late hits nothing else.
        Assert.Null(stage.Pointers.TargetAt(rematch)?.GetComponent<Button>());
        play.Advance(1);
        // A second later the next game has moved into the place of the rematch.
        Assert.Equal("NextBtn", stage.Pointers.TargetAt(rematch)!.Name);
        Assert.Equal("LobbyBtn NextBtn", WaysOn);
        Assert.False(next.Has("secondary"));
    }

    /// <summary>
    /// Without a next game, the lobby is what remains once the offer of a rematch has run out.
    /// </summary>
    [Theory, InlineData(1440, 900), InlineData(640, 1138)]
    public void The_last_way_on_is_as_broad_as_the_row(int width, int height)
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(width, height));
        Show(Result(("me", 1, 190), ("you", 2, 0)), isPrivate: true, rematch: true);
        play.Until(() => WaysOn == "LobbyBtn");
        play.Advance(1);
        // The widths may differ by one unit, which leaves room for rounding.
        Assert.Equal(play.Find("Choice")!.Frame.WorldBounds.Width, play.Find("LobbyBtn")!.Frame.WorldBounds.Width, 1f);
    }

    [Fact]
    public void Points_can_still_be_read_beside_the_experience_that_a_game_brought()
    {
        // The rival comes first with 80 points and the player second with 10.
        var result = Result(("you", 1, 190), ("me", 2, 0));
        (result.RewardsMeta[0].GameScore, result.RewardsMeta[1].GameScore) = (80, 10);
        Show(result, isRush: true);
        play.Find<ResultCard>("ResultCards").AddXp(15);
        Assert.Contains(play.Texts, text => text.EndsWith("80 points", StringComparison.Ordinal));
        // The experience is put after the points instead of replacing them.
        Assert.Contains("10 points   +15 XP", play.Texts);
    }

    /// <summary>The popup is used again and again.</summary>
    [Fact]
    public void Nothing_is_left_of_the_result_before()
    {
        // The first result has a crown and a third place, the second has neither, so anything left
        // over would show.
        Show(Result(("me", 1, 190), ("you", 2, 0), ("he", 3, 0)));
        Assert.NotNull(play.Find("Crown"));
        Assert.Contains("he", play.Texts);
        PopupController.Instance.HideAllActivePopups();
        play.Advance(1);
        Show(Result(("you", 1, 190), ("me", 2, 0)));
        Assert.Null(play.Find("Crown"));
        Assert.DoesNotContain("he", play.Texts);
    }

    /// <summary>All motion is stopped, for instance, when the line is opened anew.</summary>
    [Fact]
    public void The_places_are_as_large_as_ever_when_all_motion_is_stopped()
    {
        // Not a moment passes after showing, so the cards are still at the start of their motion
        // when it is stopped.
        Show(Result(("me", 1, 190), ("you", 2, 0)), seconds: 0);
        ActionController.Instance.StopAllActions(true);
        Assert.All(play.All<ResultCard>("ResultCards"), card => Assert.Equal(1, card.Frame.Scale.X));
    }

    [Fact]
    public void Who_wins_again_is_celebrated_again()
    {
        for (var game = 0; game < 2; game++)
        {
            Show(Result(("me", 1, 190), ("you", 2, 0)));
            Assert.True(play.Find<ParticleEmitter>("InTheAir").IsAlive);
            PopupController.Instance.HideAllActivePopups();
            // Gives the first celebration time to die out, so that the second round finds a new
            // one and not its rest.
            play.Advance(20);
        }
    }

    /// <summary>
    /// The same 1900 coins are written with a comma in English and with a point in German.
    /// </summary>
    [Theory]
    [InlineData(Languages.ENGLISH, "I just won a match", "earned 1,900 Coins")]
    [InlineData(Languages.GERMAN, "eine Partie gewonnen", "1.900 Münzen")]
    public void Friends_are_told_what_was_won(Languages language, string game, string coins)
    {
        LanguageManager.Instance.ChangeLanguage(language);
        Show(Result(("me", 1, 1900), ("you", 2, 0)));
        Tap("CameraBtn");
        Assert.Contains(game, Application.Clipboard);
        Assert.Contains(coins, Application.Clipboard);
        // The invitation link has to be the very end of the shared text.
        Assert.EndsWith(LinkConfigController.Instance.getLinkConfig().inviteNow1Link, Application.Clipboard);
    }

    /// <summary>
    /// Brings the client to a running online table with a bet of 500. The coins are spliced into
    /// the message as raw JSON, so they must be a whole property. A private table gets a third
    /// player, "he"; other kinds have "me" and "you" alone, even with four seats.
    /// </summary>
    private void PlayOnline(string coins = "\"inHand\":1600", GameType table = GameType.TYPE_1v1, string host = "")
    {
        SessionController.Instance.OnlineLoginInProgress = true;
        user.Receipt = "valid";
        // The way into the game scene; then the table of a server takes the place of the device's.
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        play.Until(() => GameController.Instance.IsActive(), 20);
        // The device's own game must go before the server's table is taken in.
        GameController.Instance.ResetOldGame();
        GameController.Instance.ProcessMessage(GameInMessagesFactory.Decode($$"""
            {"MI":"RA","MP":{"RI":"r","II":"i","BAMT":500,"MID":1,"GID":{{(int)table}},"CI":"{{host}}","RS":3,"PI":{"0":{"pid":"me","name":"Marmalade",{{coins}},"index":0,"state":3,"ctr":"IN"},
            "2":{"pid":"you","name":"Clover","index":2,"state":3,"ctr":"IN"}
            {{(table == GameType.TYPE_PRIVATE ? ""","3":{"pid":"he","name":"Biscuit","index":3,"state":3,"ctr":"IN"} """ : "")}} } } }
            """)!);
        play.Advance(1);
    }

    /// <summary>At the end of an online game that the player has won.</summary>
    private void FinishOnline(string coins = "\"inHand\":1600", GameType table = GameType.TYPE_1v1, string host = "", WinMeta? result = null)
    {
        // The result must fit the table that PlayOnline has set up. By default "me" wins 900
        // coins, which makes 1600 + 900 = 2500 in hand.
        PlayOnline(coins, table, host);
        GameController.Instance.ProcessMessage(new GameEndPacket
        {
            RoomId = "r", Index = -1, IsRematchAvailable = true, RematchTimer = 20_000,
            WinMeta = result ?? Result(("me", 1, 900), ("you", 2, 0)),
        });
        // The result follows the packet after a while; one more second lets it settle.
        play.Until(() => IsShown(ResultPopup.GetResultPopupName()));
        play.Advance(1);
    }

    /// <summary>
    /// The news of the win can arrive with the move that made it, or for the first time with the
    /// answer to a reconnection. Either way it is shown until the player goes on to watch, and not
    /// again after that.
    /// </summary>
    [Theory, InlineData(true), InlineData(false)]
    public void Who_is_home_first_reads_of_it_once_and_keeps_the_crown_though_the_line_is_opened_anew(bool hasSeenIt)
    {
        PlayOnline(table: GameType.TYPE_4p);
        var finish = Result(("me", 1, 900));
        (finish.UserId, finish.Index, finish.Rank, finish.RewardsMeta[0].Index) = ("me", 0, 1, 0);
        // Answers a reconnection to the running game, in which the player is already home and the
        // others still play. The crown must stand at the player's seat afterwards, since the board
        // is set up anew from this packet.
        void ComeBack()
        {
            GameController.Instance.ProcessMessage(new ReconnectAckPacket
            {
                Success = true, RoomId = "r", InstanceId = "i", State = (int)RoomState.ACTIVE, GameType = (int)GameType.TYPE_4p, CurrentIndex = 2, LastWin = finish,
                PlayerInfoMap = new()
                {
                    ["me"] = new() { pid = "me", index = 0, SelfGameCompleted = true, rank = 1 }, ["you"] = new() { pid = "you", index = 2 },
                    ["he"] = new() { pid = "he", index = 3 },
                },
            });
            play.Advance(2);
            var seat = ActionController.Instance.componentHolder_!.PlayerController.GetPlayerComponent(0)!;
            Assert.True(seat.Object.FindDeep("Crown")!.IsActive);
        }
        // Here the win is heard before the line is lost; otherwise LastWin in the first answer is
        // the only news of it.
        if (hasSeenIt)
        {
            GameController.Instance.ProcessMessage(new PawnMoveAckPacket { RoomId = "r", Index = 0, NextIndex = 2, HasPlayerWinInfo = true, Win = finish });
            play.Until(() => ResultPopups.IsShown, 20);
        }
        ComeBack();
        Assert.Equal("You won!", play.Text("HeaderText"));
        Tap("SpectateBtn");
        // The second answer carries the same win again, which the player has by now read.
        ComeBack();
        Assert.False(ResultPopups.IsShown);
    }

    [Fact]
    public void Who_began_without_the_server_is_still_found_when_it_knows_them_by_another_id()
    {
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        play.Until(() => GameController.Instance.IsActive(), 20);
        // Read before the user is replaced, as the finished game goes on using this id.
        var own = GameController.Instance.Game!.GetMyPlayer()!.Pid;
        var known = new UserModel();
        known.userData_.pid = "known";
        // From here on the current user's id is no longer the one under which the player sits at
        // the table.
        UserController.Instance.SetCurrentUser(known);
        GameController.Instance.ProcessMessage(new GameEndPacket
        {
            RoomId = GameController.Instance.Game.RoomId, Index = -1, WinMeta = Result((own, 1, 0), ("LOCAL_BOT_1", 2, 0)),
        });
        play.Until(() => IsShown(POPUPS.GAME_RESULT_POPUP));
        // The first card belongs to the player although its id isn't that of the current user.
        Assert.Equal([true, false], play.All<ResultCard>("ResultCards").Select(card => card.IsMine));
    }

    [Fact]
    public void In_a_broad_window_the_places_leave_the_winners_their_room()
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(1600, 900));
        FinishOnline(table: GameType.TYPE_4p, result: Result(("you", 1, 190), ("he", 2, 0), ("she", 3, 0), ("me", 4, 0)));
        // Header and places stand side by side: the right edge of one lies before the left edge of
        // the other.
        Assert.True(play.Find("HeaderText")!.Frame.WorldBounds.Right < play.Find("ResultCards")!.Frame.WorldBounds.X);
    }

    [Fact]
    public void Who_wants_to_leave_a_game_hears_what_it_costs()
    {
        PlayOnline();
        Tap("Menubutton");
        Tap("LeaveButton");
        // The 500 is the bet in the message with which PlayOnline opens the table.
        Assert.Equal("If you leave now, your bet of 500 coins is lost.", play.Text("BodyTxt"));
    }

    /// <summary>Friends' coins only move among them: who is the last to go gets what all have put in.</summary>
    [Theory, InlineData("he", "If you leave now, your bet of 500 coins is lost."), InlineData("you he", "Do you really want to leave?")]
    public void At_a_private_table_only_the_last_to_go_loses_no_bet(string gone, string said)
    {
        PlayOnline(table: GameType.TYPE_PRIVATE);
        // With "he" gone, "you" still plays and the bet would be lost. With both gone the player
        // is the last, and the question names no loss.
        foreach (var pid in gone.Split()) GameController.Instance.ProcessMessage(new UserLeavePacket { Pid = pid, NextIndex = -1 });
        play.Advance(1);
        Tap("Menubutton");
        Tap("LeaveButton");
        Assert.Equal(said, play.Text("BodyTxt"));
    }

    [Fact]
    public void A_tables_card_tells_in_the_players_language_what_there_is_to_win()
    {
        LanguageManager.Instance.ChangeLanguage(Languages.GERMAN);
        PlayOnline(table: GameType.TYPE_PRIVATE);
        // The start packet names 1000 for the winner and no coins for the second.
        var game = GameController.Instance.Game!;
        // Of four friends the second would have won, too.
        game.WinRewards[2] = 500;
        game.ProcessGameStartPacket(new() { RInfo = new() { WinAmount = 1000, WinXp = [60] } });
        Tap("Menubutton");
        Tap("tableInfoBtn");
        // The second prize set before the start must have gone, and the amount is written the
        // German way.
        Assert.Equal(("Klassisch", "1.000", null), (play.Text("RuleText"), play.Text("WinAmountText"), play.Find("SecondPrize")));
        LanguageManager.Instance.ChangeLanguage(Languages.ENGLISH);
    }

    [Fact]
    public void Who_the_host_leaves_a_private_table_to_can_ask_for_another_game()
    {
        // "you" is the host, so at first the player can't ask and reads whom they wait for.
        FinishOnline(table: GameType.TYPE_PRIVATE, host: "you");
        var rematch = play.Find<Button>("RematchBtn");
        Assert.Equal((false, "Waiting for the host"), (rematch.IsInteractable, rematch.Label!.Text));
        // The host's leaving names the player as the new host, which unlocks the same button.
        GameController.Instance.ProcessMessage(new UserLeavePacket { Pid = "you", NewHostPid = "me" });
        play.Advance(1);
        Assert.Equal((true, "Rematch"), (rematch.IsInteractable, rematch.Label.Text));
        // With "he" gone as well, nobody is left to play with, so the button goes.
        GameController.Instance.ProcessMessage(new UserLeavePacket { Pid = "he" });
        play.Advance(1);
        Assert.DoesNotContain("RematchBtn", WaysOn);
    }

    /// <summary>
    /// Counts what the flight layer holds at the moment; zero means that the payment has landed or
    /// was cut short.
    /// </summary>
    private int FlyingCoins => play.Find("FlightLayer")!.Children.Count();

    [Fact]
    public void Who_finds_no_next_table_comes_back_to_the_lobby_and_can_play_there()
    {
        FinishOnline();
        Assert.NotEqual(0, FlyingCoins);
        Tap("NextBtn");
        // Going on ends the flight at once instead of taking it along.
        Assert.Equal(0, FlyingCoins);
        // No table is ever answered here, so the client has to give up by itself.
        play.Until(SceneController.Instance.IsLobbyLoaded, 60);
        play.Advance(1);
        // Were the client still joining, the lobby's button could not open a new game.
        Assert.False(GameController.Instance.IsJoiningRoom());
        Tap("PrimaryButton");
        Assert.True(OnlineGameStartPopupResolver.IsActive());
    }

    /// <summary>
    /// -700 in hand and 900 won make 200, which is less than the bet of 500, so the rematch leads
    /// to another way to play.
    /// </summary>
    [Fact]
    public void Who_has_too_few_coins_to_play_again_can_play_against_the_computer()
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.INSUFFICIENT_POPUP, 2);
        FinishOnline("\"inHand\":-700");
        Tap("RematchBtn");
        Tap("OtherWay");
        Assert.True(OnlineGameStartPopupResolver.IsActive());
        Tap("StartButton");
        play.Until(() => GameController.Instance.IsActive(), 20);
        play.Advance(1);
        // The new game must not begin beneath the result or the popup about the coins.
        Assert.False(PopupController.Instance.IsAnyPopupActive());
    }

    [Fact]
    public void When_the_next_table_refuses_the_player_only_the_lobby_is_left()
    {
        FinishOnline();
        Tap("NextBtn");
        // Shows that the search for a new table has really begun before it is refused.
        Assert.True(DuzuCache.IsDZeroStatEventTriggered($"{DZeroStatEvent.NewGame}"));
        GameController.Instance.ProcessMessage(new ForceKickPacket { Disconnect = true });
        play.Advance(1);
        // The refusal cuts the connection, so neither a rematch nor another attempt is offered.
        Assert.Equal("LobbyBtn", WaysOn);
    }

    [Fact]
    public void A_result_can_still_be_read_when_its_table_has_gone_during_a_lost_connection()
    {
        FinishOnline();
        Assert.Equal("LobbyBtn NextBtn RematchBtn", WaysOn);
        // A refused reconnection means that the table is gone: the rematch goes with it, but a new
        // table can still be looked for.
        GameController.Instance.ProcessMessage(new ReconnectAckPacket { Success = false });
        play.Advance(1);
        Assert.Equal("LobbyBtn NextBtn", WaysOn);
        Tap("NextBtn");
        Assert.True(GameController.Instance.IsJoiningRoom());
    }

    /// <summary>
    /// The rival's refusal takes back their own offer: both the question and the button for a
    /// rematch must go.
    /// </summary>
    [Fact]
    public void An_offer_to_play_again_that_is_called_off_cant_be_accepted_any_more()
    {
        FinishOnline();
        GameController.Instance.ProcessMessage(new RematchRequestAckPacket { RoomId = "r", Name = "Clover", BetAmount = 500 });
        play.Advance(1);
        Assert.True(PopupController.Instance.IsActive(POPUPS.REMATCH_RECIEVER));
        GameController.Instance.ProcessMessage(new RematchDeclineAckPacket { RoomId = "r", Pid = "you" });
        play.Advance(1);
        Assert.Equal((false, "LobbyBtn NextBtn"), (PopupController.Instance.IsActive(POPUPS.REMATCH_RECIEVER), WaysOn));
    }

    /// <summary>Something can hold the result back for a while.</summary>
    [Fact]
    public void An_offer_to_play_again_that_comes_before_the_result_is_asked_with_it()
    {
        PlayOnline();
        var (isHeld, ends) = (true, new GameEndPacket { RoomId = "r", Index = -1, IsRematchAvailable = true, RematchTimer = 20_000, WinMeta = Result(("me", 1, 900), ("you", 2, 0)) });
        // The end and the question both arrive while the result is held, in that order.
        GameController.Instance.HoldResultWhile(() => isHeld);
        GameController.Instance.ProcessMessage(ends);
        GameController.Instance.ProcessMessage(new RematchRequestAckPacket { RoomId = "r", Name = "Clover", BetAmount = 500, Timer = 12 });
        play.Advance(3);
        // Three seconds are enough to see that the hold works; nothing is shown until it is
        // released.
        Assert.False(IsShown(ResultPopup.GetResultPopupName()));
        isHeld = false;
        play.Until(() => IsShown(POPUPS.REMATCH_RECIEVER));
        play.Advance(1);
        Assert.Contains(play.Texts, text => text.Contains("Clover"));
        // The button must be the topmost thing at its place, so that the result, opened at about
        // the same time, doesn't cover it.
        Assert.Equal("acceptButton", stage.Pointers.TargetAt(play.Find("acceptButton")!.Frame.Position)?.Name);
    }

    [Fact]
    public void A_press_beside_the_buttons_ends_what_flies_and_a_refusal_is_read_beside_the_name()
    {
        FinishOnline();
        Assert.NotEqual(0, FlyingCoins);
        // The tap hits the header, not a button, and the count jumps to 1600 + 900 = 2,500.
        play.Tap(play.Find("HeaderText")!.Frame.Position);
        Assert.Equal((0, "2,500"), (FlyingCoins, play.Text("CoinsValue")));
        play.Advance(5);
        // The coins that were cut short must not be added once more later.
        Assert.Equal("2,500", play.Text("CoinsValue"));
        Tap("RematchBtn");
        GameController.Instance.ProcessMessage(new RematchDeclineAckPacket { RoomId = "r", Pid = "you" });
        play.Advance(1);
        Assert.Equal("LobbyBtn NextBtn", WaysOn);
        // The refusal is read on the result itself, as there is no question open that it could
        // close.
        Assert.Contains("Not now", play.Texts);
    }

    /// <summary>
    /// No packet answers the wish. After 31 seconds, longer than the 20 of the offer, the client
    /// has to withdraw the rematch by itself.
    /// </summary>
    [Fact]
    public void Who_gets_no_answer_to_the_wish_to_play_again_doesnt_wait_for_ever()
    {
        FinishOnline();
        Tap("RematchBtn");
        play.Advance(31);
        Assert.Equal("LobbyBtn NextBtn", WaysOn);
    }

    /// <summary>
    /// Goes through a rematch from both sides: the player asks, or is asked and accepts. The
    /// packets have the same order in both cases, but the seats are taken in turn by whoever asked
    /// and whoever answered.
    /// </summary>
    [Theory, InlineData(true), InlineData(false)]
    public void When_both_play_again_the_button_counts_down_to_the_game(bool asks)
    {
        FinishOnline();
        void Hear(InGamePacket packet) => GameController.Instance.ProcessMessage(packet);
        // Tells that somebody has taken a seat for the next game, which counts as their
        // acceptance.
        void Sit(string pid, int seat) => Hear(new JoinTablePacket { RoomId = "r", UserId = pid, Index = seat, RematchStat = (int)RematchStatus.ACCEPT });
        if (asks) Tap("RematchBtn");
        Hear(new RematchAckPacket { RoomId = "r", IsRematchAvailable = true, Pids = ["me", "you"], Timer = 20_000 });
        if (!asks)
        {
            Hear(new RematchRequestAckPacket { RoomId = "r", Name = "Clover", BetAmount = 500, Timer = 12 });
            play.Advance(1);
            Tap("acceptButton");
        }
        // The one who asked sits first. The other has yet to follow, so the button still waits for
        // an answer.
        Sit(asks ? "me" : "you", asks ? 0 : 2);
        play.Advance(1);
        var button = play.Find<Button>("RematchBtn");
        // The popup for the asking side is open only if the player asked.
        Assert.Equal((asks, "Waiting for an answer…"), (IsShown(POPUPS.REMATCH_SENDER), button.Label!.Text));
        Picture("asked");
        var result = PopupController.Instance.GetPopup(ResultPopup.GetResultPopupName(), true)!;
        // Both offers are switched on by hand, so that their absence below shows that the
        // countdown has removed them.
        foreach (var offer in new[] { "Clip", "RecoverCoinOuter" }) result.FindDeep(offer)!.SetActive(true);
        Sit(asks ? "you" : "me", asks ? 2 : 0);
        Hear(new CountdownStartPacket { RoomId = "r", Timer = 5000 });
        play.Advance(.5);
        // Half a second into a countdown of five, the button says 3: the result closes before the
        // game begins, not with it.
        Assert.Equal((false, "Starts in 3"), (IsShown(POPUPS.REMATCH_SENDER), button.Label.Text));
        Picture("starts");
        Assert.Equal((null, null), (play.Find("Clip"), play.Find("RecoverCoinOuter")));
        // Whoever presses too late doesn't leave the new game.
        Assert.NotEqual("LobbyBtn", stage.Pointers.TargetAt(play.Find("LobbyBtn")!.Frame.Position)?.Name);
        // Escape must not close the result or leave the table during the countdown.
        play.Press(Key.Escape);
        play.Advance(2);
        Assert.Equal((true, "Starts in 1"), (ResultPopups.IsShown, button.Label.Text));
        play.Advance(1);
        // Closed 3.5 seconds after the countdown began, with 1.5 seconds of it left.
        Assert.False(ResultPopups.IsShown);

        void Picture(string when)
        {
            if (asks) play.KeepPicture($"rematch-{when}");
        }
    }

    /// <summary>
    /// Both players bring a board of their own, "3" and "6", and the countdown's overrides settle
    /// on "6". The new board must be in place while the result still covers it.
    /// </summary>
    [Fact]
    public void The_board_that_is_drawn_for_another_game_lies_behind_the_result()
    {
        // Boards of players need both experiments at this setting.
        foreach (var boards in new[] { ExperimentNames.DUZU_BOARD, ExperimentNames.BOARD_FLAUNTING_V1 }) SetExperiment(boards, 2);
        FinishOnline();
        void Hear(InGamePacket packet) => GameController.Instance.ProcessMessage(packet);
        Tap("RematchBtn");
        Hear(new RematchAckPacket { RoomId = "r", IsRematchAvailable = true, Pids = ["me", "you"], Timer = 20_000 });
        foreach (var (pid, seat, board) in new[] { ("me", 0, "3"), ("you", 2, "6") })
        {
            Hear(new JoinTablePacket { RoomId = "r", UserId = pid, Index = seat, RematchStat = (int)RematchStatus.ACCEPT });
            // Sent right after the seat is taken, so the seat exists when its board is named.
            Hear(new EquippedAssetUpdatePacket { RoomId = "r", Pid = pid, QuestAssetUsed = new() { ["board"] = board } });
        }
        Hear(new CountdownStartPacket
        {
            RoomId = "r", Timer = 3000, GameAssetOverrides = new()
            {
                ["board"] = new() { Selected = { ["me"] = new() { assetId = "6", isEligible = true } }, Owner = new() { pid = "you", name = "Clover" } },
            },
        });
        play.Advance(1);
        Assert.Equal((true, "6"), (ResultPopups.IsShown, stage.Scenes.FindComponents<BoardComponents>().Single().BoardId));
    }

    /// <summary>
    /// Follows the host's view of a private rematch through acceptance, refusal and leaving. The
    /// start button can be pressed while at least two have accepted.
    /// </summary>
    [Fact]
    public void The_host_of_a_private_table_sees_who_plays_again_and_begins_with_two()
    {
        FinishOnline(table: GameType.TYPE_PRIVATE, host: "me");
        Tap("RematchBtn");
        void Sit(string pid, int seat) => GameController.Instance.ProcessMessage(new JoinTablePacket
        {
            RoomId = "r", UserId = pid, Index = seat, RematchStat = (int)RematchStatus.ACCEPT,
        });
        GameController.Instance.ProcessMessage(new RematchAckPacket { RoomId = "r", IsRematchAvailable = true, Pids = ["me", "you", "he"] });
        // Everybody sees the colour of the new seat.
        Sit("me", 1);
        Assert.Equal(ConstantsDuzu.GameColorOrder[1], GameController.Instance.GetColorOfPlayer(1, true));
        play.Advance(1);
        // Counts the signs of one kind in the popup, which gives the number of people in that
        // state.
        int Shown(string layer) => play.Find("Content")!.GetComponentsInChildren<Graphic>(false).Count(sign => sign.Object.Name == layer);
        // The player has accepted and two have yet to answer, so the game can't begin.
        Assert.Equal((1, 0, 2, false), (Shown("AcceptLayer"), Shown("RejectLayer"), Shown("WaitingLayer"), play.Find<Button>("StartButton").IsInteractable));
        GameController.Instance.ProcessMessage(new RematchDeclineAckPacket { RoomId = "r", Pid = "he" });
        Sit("you", 2);
        play.Advance(1);
        // "me" and "you" have accepted and "he" has refused: two are enough, though one is
        // missing.
        Assert.Equal((2, 1, 0, true), (Shown("AcceptLayer"), Shown("RejectLayer"), Shown("WaitingLayer"), play.Find<Button>("StartButton").IsInteractable));
        GameController.Instance.ProcessMessage(new UserLeavePacket { Pid = "you", NextIndex = -1 });
        play.Advance(1);
        // Leaving after accepting counts like a refusal, which takes the player back to one and
        // locks the button.
        Assert.Equal((1, 2, 0, false), (Shown("AcceptLayer"), Shown("RejectLayer"), Shown("WaitingLayer"), play.Find<Button>("StartButton").IsInteractable));
        // There are four places to see.
        foreach (var (pid, seat) in new[] { ("she", 2), ("they", 3) })
        {
            // A newcomer has to be known at the table before taking a seat.
            GameController.Instance.ProcessMessage(new RoomJoinUpdatePacket { RoomId = "r", Pid = pid, Name = pid });
            Sit(pid, seat);
        }
        play.Advance(1);
        // "me", "she" and "they" have accepted. Of the two who have gone, one alone still finds a
        // place among the four.
        Assert.Equal((3, 1, 0, true), (Shown("AcceptLayer"), Shown("RejectLayer"), Shown("WaitingLayer"), play.Find<Button>("StartButton").IsInteractable));
        Tap("InviteButton");
        Assert.True(PopupController.Instance.IsActive(BaseJoinPrivateTablePopup.GetPopupName()));
    }

    [Fact]
    public void At_a_private_table_the_question_to_play_again_closes_after_its_time()
    {
        FinishOnline(table: GameType.TYPE_PRIVATE, host: "you");
        GameController.Instance.ProcessMessage(new RematchRequestAckPacket { RoomId = "r", Name = "Clover", BetAmount = 500, Timer = 12 });
        // The question has 12 seconds: it is still open after 11 and closed after 13.
        play.Advance(11);
        Assert.True(PopupController.Instance.IsActive(POPUPS.REMATCH_RECIEVER));
        play.Advance(2);
        Assert.Equal((false, "LobbyBtn"), (PopupController.Instance.IsActive(POPUPS.REMATCH_RECIEVER), WaysOn));
    }

    /// <summary>Nobody could ask any more by then, but the table waits for the answer.</summary>
    [Fact]
    public void Who_is_asked_late_to_play_again_has_all_the_time_that_the_question_says()
    {
        FinishOnline();
        // By the end of the test more than the 20 seconds of the first offer have passed, but the
        // question's own 20 began later and still have two to run.
        play.Advance(12);
        GameController.Instance.ProcessMessage(new RematchAckPacket { RoomId = "r", IsRematchAvailable = true, Pids = ["me", "you"], Timer = 20_000 });
        GameController.Instance.ProcessMessage(new RematchRequestAckPacket { RoomId = "r", Name = "Clover", BetAmount = 500, Timer = 20 });
        play.Advance(18);
        Assert.True(PopupController.Instance.IsActive(POPUPS.REMATCH_RECIEVER));
    }

    [Fact]
    public void The_question_to_play_again_goes_with_the_last_who_could()
    {
        FinishOnline(table: GameType.TYPE_PRIVATE, host: "you");
        // Hears one packet and gives the client a second to act on it before the next.
        void Hear(InGamePacket news)
        {
            GameController.Instance.ProcessMessage(news);
            play.Advance(1);
        }
        Hear(new RematchAckPacket { RoomId = "r", IsRematchAvailable = true, Pids = ["me", "you", "he"] });
        Hear(new RematchRequestAckPacket { RoomId = "r", Name = "Clover", BetAmount = 500, Timer = 20 });
        Hear(new JoinTablePacket { RoomId = "r", UserId = "you", Index = 0, RematchStat = (int)RematchStatus.ACCEPT });
        Hear(new UserLeavePacket { Pid = "he", NextIndex = -1 });
        // "he" has left, but "you", who asked, is still at the table, so the question stands.
        Assert.True(PopupController.Instance.IsActive(POPUPS.REMATCH_RECIEVER));
        Hear(new UserLeavePacket { Pid = "you", NewHostPid = "me", NextIndex = -1 });
        // Now nobody is left to play with. Although the player has become the host, there is
        // nobody to ask either.
        Assert.Equal((false, "LobbyBtn"), (PopupController.Instance.IsActive(POPUPS.REMATCH_RECIEVER), WaysOn));
    }

    /// <summary>
    /// Without experience the first step needs 20 points; with far more than any level asks for,
    /// there is no next one to count towards.
    /// </summary>
    [Theory]
    [InlineData(0, "0 / 20 XP")]
    [InlineData(int.MaxValue, "Highest level")]
    public void The_result_says_how_far_the_next_level_is_while_there_is_one(long xp, string note)
    {
        user.Xp = xp;
        FinishOnline();
        Assert.Equal(note, play.Text("XpText"));
    }

    [Fact]
    public void Who_wins_and_watches_on_is_paid_once()
    {
        // The payment is awaited to its end: 1600 + 900 coins.
        FinishOnline();
        play.Advance(3);
        Assert.Equal("2,500", play.Text("CoinsValue"));
        Show(Result(("me", 1, 900), ("you", 2, 0)));
        // A second result of the same game shows the same sum, and no coins fly again.
        Assert.Equal(("2,500", 0), (play.Text("CoinsValue"), FlyingCoins));
    }

    /// <summary>
    /// Equal points need a reason: with none at all it is the way home, with 20 each it is who got
    /// there first. With 20 to 0 the points speak for themselves and no reason is given.
    /// </summary>
    [Theory]
    [InlineData(0, 0, "Closer to home")]
    [InlineData(20, 20, "Got there first")]
    [InlineData(20, 0, "")]
    public void Who_goes_on_in_a_cup_with_equal_points_reads_why(int mine, int theirs, string told)
    {
        var result = Result(("me", 1, 0), ("you", 2, 0));
        (result.RewardsMeta[0].GameScore, result.RewardsMeta[1].GameScore) = (mine, theirs);
        // The tournament data make the game part of a cup; the reasons are checked in that case.
        Match.Last.tournamentMetaInfo = new() { TournamentProvider = "cup", BracketId = "b" };
        Show(result, isRush: true);
        // Joins all the reasons found, so showing both, or the wrong one, fails as well.
        Assert.Equal(told, string.Concat(new[] { "Closer to home", "Got there first" }
            .Where(reason => play.Texts.Any(text => text.EndsWith(reason, StringComparison.Ordinal)))));
    }

    /// <summary>
    /// Reads the numbers from left to right as they stand on the screen, whatever the order of the
    /// cells in the tree.
    /// </summary>
    private IEnumerable<string> ThingsOnTheStall => play.Find("Stall")!.GetComponentsInChildren<ResultCell>().OrderBy(cell => cell.Frame.Position.X)
        .Select(cell => cell.Object.FindDeep("Number")!.GetComponent<Label>()!.Text);

    [Fact]
    public void Who_was_home_first_sees_again_what_it_has_brought_when_the_others_have_finished()
    {
        PlayOnline(table: GameType.TYPE_4p);
        // The counter tells the first result of the game from the second, as the step runs for
        // both.
        var (shown, missed) = (0, 0);
        IEnumerator? Find(FinishedGame game)
        {
            // Some of it is news only once; of the rest the latest counts.
            if (shown++ == 0) game.Bring(new(20, "Art/coin", "chest", "") { Missed = () => missed++ });
            // Brings "1" at the first result and "2" at the second, both under the same order
            // number 40, so the later one takes the place of the earlier.
            game.Bring(new(40, "Art/coin", $"{shown}", ""));
            return null;
        }
        ResultSteps.Add(Find);
        try
        {
            Show(Result(("me", 1, 190)), isGameOver: false, seconds: 8);
            PopupController.Instance.HideAllActivePopups();
            Show(Result(("me", 1, 190), ("you", 2, 0)), seconds: 8);
        }
        finally { ResultSteps.Remove(Find); }
        // The chest was brought once and is kept, "1" has given way to "2", and nothing counts as
        // missed.
        Assert.Equal(("chest 2", 0), (string.Join(' ', ThingsOnTheStall), missed));
    }

    [Theory]
    [InlineData(true, 1, 0), InlineData(false, 0, 1)]
    public void Who_closes_the_first_result_before_anything_stands_there_hears_of_it_once_all_the_same(bool watchesOn, int seen, int missed)
    {
        // A table of four, so that a first result can be shown while the game goes on.
        PlayOnline(table: GameType.TYPE_4p);
        var (shown, arrived, told) = (0, 0, 0);
        IEnumerator? Find(FinishedGame game)
        {
            // Brought at the first result alone, and with two ends: Arrived when it reaches its
            // place, Missed when it can't be shown any more.
            if (shown++ == 0)
                game.Bring(new(20, "Art/coin", "chest", "") { Arrived = _ => { arrived++; return null; }, Missed = () => told++ });
            return null;
        }
        ResultSteps.Add(Find);
        try
        {
            // Half a second is too short for it to reach its place before the popup is hidden.
            Show(Result(("me", 1, 190)), isGameOver: false, seconds: .5);
            PopupController.Instance.HideAllActivePopups();
            play.Advance(8);
            // Closing the result decides nothing yet, as a second result may follow.
            Assert.Equal((0, 0), (arrived, told));
            // Watching on brings it to the second result; leaving the table means that there will
            // be none, so it is told as missed.
            if (watchesOn) Show(Result(("me", 1, 190), ("you", 2, 0)), seconds: 8);
            else GameController.Instance.Disconnect(true);
            play.Advance(8);
        }
        finally { ResultSteps.Remove(Find); }
        Assert.Equal((seen, missed), (arrived, told));
    }

    /// <summary>
    /// The number of a thing, not the time at which it is found, decides its place. One step throws
    /// on purpose, and the others must still bring theirs.
    /// </summary>
    [Fact]
    public void What_a_game_brings_has_one_order_whoever_finds_it_first()
    {
        var (missed, result) = (new List<string>(), Result(("me", 1, 190), ("you", 2, 0)));
        // Found after 0, 2, 3 and 9 seconds are 60, 10, 30 and 20.
        Func<FinishedGame, IEnumerator?>[] steps =
        [
            game => Find(game, 60, 0), game => Find(game, 10, 2), _ => throw new InvalidOperationException("broken"), game => Find(game, 30, 3),
            game => Find(game, 20, 9),
        ];
        foreach (var step in steps) ResultSteps.Add(step);
        try
        {
            Show(result);
            // With the second in Show this makes twelve, so even the slowest step has ended.
            play.Advance(11);
        }
        finally { Array.ForEach(steps, ResultSteps.Remove); }
        // Nobody waits for ever: the lobby tells of what comes late.
        Assert.Equal(("10 30 60", "20"), (string.Join(' ', ThingsOnTheStall), string.Join(' ', missed)));

        // Waits and then brings one thing whose order number is also its text, so the stall can be
        // read as a list of numbers.
        IEnumerator Find(FinishedGame game, int what, float after)
        {
            yield return Wait.Seconds(after);
            game.Bring(new(what, "Art/coin", $"{what}", "") { Missed = () => missed.Add($"{what}") });
        }
    }
}
