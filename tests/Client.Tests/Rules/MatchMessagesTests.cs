/*
 * Feeds messages to GameController and checks what the match, the user's balances, the popups and
 * the table make of them. The constructor runs before each test case and leaves a match in room
 * "r" with the player in seat 0 and "you" in seat 2, both with 500 coins. Hear then wraps some
 * fields into a message and has it processed at once. Whatever is animated or switches scenes
 * needs stage.Advance before it can be checked, and how far a test advances often is the very
 * point of it.
 */
namespace Duzu.Tests;

/// <summary>An online match that hears exactly the messages that a test wants.</summary>
public sealed class MatchMessagesTests : ClientWorld
{
    private readonly GameController match_;

    public MatchMessagesTests()
    {
        DuzuCache.Init();
        SceneController.Instance.loadLobbyScene();
        stage.Advance(.5);
        UserController.Instance.SetCurrentUser(new());
        match_ = GameController.Instance;
        // Nobody has asked for this match: whoever plays here has no id.
        Hear("RA", """
            "II":"i","MID":1,"GID":1,"RS":3,"IN":0,"RF":{"px":5},"PI":{"0":{"pid":"","index":0,"cashInHand":500,"gems":100,"powerupCount":3,"powerupPrice":20,
            "powerups":{"4":{"levelUnlock":"1"},"7":{"levelUnlock":"1"}}},
            "2":{"pid":"you","name":"You: 2","index":2,"cashInHand":500}}
            """);
        stage.Advance(1);
    }

    /// <summary>
    /// The fields in mp follow "RI" and a comma, so there must be at least one, without a comma in
    /// front. The blanks between the last braces matter: braces that touch the inserted value would
    /// be read as part of it. Another room than "r" means a message that isn't for this match.
    /// </summary>
    private void Hear(string id, string mp, string room = "r") =>
        match_.ProcessMessage(GameInMessagesFactory.Decode($$"""{"MI":"{{id}}","MP":{"RI":"{{room}}",{{mp}} } }""")!);

    [Theory]
    [InlineData("", 100, 3, 20)] // a plain roll
    [InlineData("4", 80, 2, 25)] // paid at the price that was shown
    [InlineData("7", 80, 2, 25)] // two dice are paid when they are asked for
    [InlineData("9", 100, 3, 20)] // not on offer
    public void A_power_up_is_paid_with_the_roll_that_uses_it(string powerup, int cash, int left, int price)
    {
        var told = new List<string>();
        // The two dice of "7" are paid here, before the roll: 100 - 20 = 80. The message that
        // follows must not charge them again, which would leave 60.
        PowerupController.Instance.getController(powerup).HandleBeforeDiceRoll(match_.GetMyPlayer()!);
        // Listening starts only now, so that a payment made before the roll isn't counted. The
        // event is static and would keep the listener beyond this test, hence the Remove below.
        GamePlayer.OnPowerupStateChanged.Add(told.Add);
        // A left of 2 marks the cases in which the power-up was used. Only then does the message
        // name a new count and the new price of 25, which must not be what this roll costs.
        Hear("DRA", $$""" "UI":"","IN":0,"NI":-1,"DR":[4],"PUI":"{{powerup}}"{{(left == 2 ? ""","PUC":2,"PUP":25""" : "")}} """);
        GamePlayer.OnPowerupStateChanged.Remove(told.Add);
        var me = match_.GetMyPlayer()!;
        Assert.Equal((cash, left, price, left == 2 ? 1 : 0), (me.Cash, me.PowerupCount, me.PowerupPrice, told.Count));
    }

    [Theory]
    [InlineData(-1, true)]
    [InlineData(0, false)]
    public void The_first_pawn_out_brings_power_ups_even_when_a_reconnect_tells_of_it(int pawn, bool areHidden)
    {
        // Puts the power-ups on the board at the start. No move is ever heard here, so the pawn
        // positions of the reconnect, 0 for a pawn that is out, must be enough to take the item
        // off its tile.
        match_.ProcessMessage(new BootCollectPacket { RoomId = "r", InstanceId = "i", PowerupTileCell = 0 });
        match_.ProcessMessage(new ReconnectAckPacket
        {
            Success = true, RoomId = "r", InstanceId = "i", GameType = 1, State = (int)RoomState.ACTIVE,
            PlayerInfoMap = new() { ["0"] = new() { pid = "", index = 0, pawnIndexes = new() { [0] = pawn, [1] = -1 } } },
        });
        Assert.Equal(areHidden, BoardIntroItemController.Instance.IsItemOnTile(BoardIntroItemType.PowerupIntro));
    }

    [Theory]
    [InlineData(0, 10, 14, 2, 5)] // a capture
    [InlineData(0, 54, -2, -1, 5)] // a pawn at home
    [InlineData(0, 10, 14, -1, 0)]
    [InlineData(2, 10, 14, 0, 0)] // somebody else's
    [InlineData(2, 54, -2, -1, 0)]
    public void Own_captures_and_pawns_at_home_earn_experience(int seat, int from, int to, int captured, int xp)
    {
        // A captured of -1 means that nobody is hit and the list stays empty. Otherwise a pawn of
        // that seat goes from the cell just reached back to -1.
        var captures = captured < 0 ? "" : $$"""{"userIdx":{{captured}},"pawnId":0,"finalPos":-1,"movementArray":[{{to}},-1]}""";
        Hear("PPA", $$""" "IN":{{seat}},"NI":-1,"PRM":[{"userIdx":{{seat}},"pawnId":0,"finalPos":{{to}},"movementArray":[{{from}},{{to}}]}],"CM":[{{captures}}] """);
        stage.Advance(3);
        Assert.Equal((xp, 0), (UserController.GetCurrentUser()!.Xp, match_.XpBeforeGame));
    }

    /// <summary>The server books it when the game is over, and until then tells of balances without it.</summary>
    [Fact]
    public void Experience_of_the_running_game_survives_a_purchase_and_counts_once()
    {
        var purse = UserController.Instance.Purse;
        Hear("PPA", """ "IN":0,"NI":-1,"PRM":[{"userIdx":0,"pawnId":0,"finalPos":-2,"movementArray":[54,-2]}],"CM":[] """);
        stage.Advance(3);
        // The server's 20 doesn't contain the 5 for the pawn that came home, so the user sees 20 +
        // 5 = 25 while Owned stays at 20. The profile message below repeats the 20 and must not
        // take the 5 away.
        purse.Take(new PurseBalances { n = 1, coins = 400, xp = 20 });
        Assert.Equal((400, 25, 20), (UserController.GetCurrentUser()!.Coins, UserController.GetCurrentUser()!.Xp, purse.Owned.Xp));
        match_.ProcessMessage(new ProfileGetPacket { RoomId = "r", Xp = 20 });
        Assert.Equal(25, UserController.GetCurrentUser()!.Xp);
        // From here on the game's 5 is no longer added on top: the next balance of 25 has to stay
        // 25 and not become 30.
        match_.Disconnect(true);
        stage.Advance(11);
        purse.Take(new PurseBalances { n = 2, coins = 400, xp = 25 });
        Assert.Equal(25, UserController.GetCurrentUser()!.Xp);
    }

    /// <summary>Something is bought while the last pawn still goes home, or just after it.</summary>
    [Theory]
    [InlineData(0, 3), InlineData(3, 0)]
    public void Experience_of_a_finished_game_is_not_counted_twice(float before, float after)
    {
        Hear("PPA", """ "IN":0,"NI":-1,"PRM":[{"userIdx":0,"pawnId":0,"finalPos":-2,"movementArray":[54,-2]}],"CM":[] """);
        stage.Advance(before);
        Hear("GE", """ "PWM":{"IN":0,"UI":"","USR":1,"RW":140} """);
        // After the end of the game a balance counts as complete, so 10 stays 10 and doesn't
        // become 15. With 0 and 3 the end arrives while the pawn is still walking, and its arrival
        // later must not add 5 either. With 3 and 0 the walk has been seen before the end comes.
        UserController.Instance.Purse.Take(new PurseBalances { n = 1, xp = 10 });
        stage.Advance(after);
        Assert.Equal(10, UserController.GetCurrentUser()!.Xp);
    }

    /// <summary>Servers name what is new.</summary>
    [Fact]
    public void Fields_that_a_message_does_not_name_keep_their_values()
    {
        Hear("RA", """
            "II":"i","MID":1,"GID":1,"RS":3,"IN":0,"PI":{"0":{"pid":"","index":0,"freePowerupPerkClaimed":true,"bActive":{"2":true}},
            "2":{"pid":"you","index":2,"questAssetUsed":{"dice":"684","trail":"3"},"questAssetUsedLevel":{"dice":2}}}
            """);
        // Names only the cash and the count, so the claimed perk and the active booster have to
        // stay.
        Hear("BC", """ "IN":0,"PI":{"0":{"pid":"","index":0,"cashInHand":400,"powerupCount":3}} """);
        var me = match_.GetMyPlayer()!;
        Assert.Equal((400, true, true), (me.Coins, me.freePowerupPerkClaimed, me.BoosterRoomData!.GetBoosterActiveStatus(BoosterType.PowerUpBooster)));
        // A field that is named does count, even when it is false or an empty map: both values are
        // cleared.
        Hear("BC", """ "IN":0,"PI":{"0":{"pid":"","index":0,"freePowerupPerkClaimed":false,"bActive":{}}} """);
        Assert.Equal((false, false), (me.freePowerupPerkClaimed, me.BoosterRoomData!.GetBoosterActiveStatus(BoosterType.PowerUpBooster)));

        // Within a named map the same holds for its entries: the trail goes from "3" to "12",
        // while dice "684" and its level 2 remain.
        Hear("EAU", """ "PD":"you","QAU":{"trail":"12"} """);
        var you = match_.Game!.GetPlayerById("you")!;
        Assert.Equal(("684", 2, "12"), (you.QuestAssetUsed["dice"], you.QuestAssetUsedLevel["dice"], you.QuestAssetUsed["trail"]));
        Assert.Empty(me.QuestAssetUsed);
        // What the player has put on, the login has told.
        UserController.GetCurrentUser()!.SetItemsInUse(new() { trail = "1", board = "5" });
        Assert.True(match_.GetTrailEffectForUser(me.Index, out _));
        Assert.Equal("5", match_.Game!.GetSelectedBoardIdToApply());
    }

    [Theory]
    [InlineData("\"CI\":-1,\"GM\":0", 750, 50)]
    [InlineData("\"CI\":620,\"GM\":7", 620, 7)]
    public void A_level_reached_in_a_game_pays_at_once_and_leaving_changes_only_named_balances(string balances, int coins, int cash)
    {
        UserController.Instance.UpdatePlayerEconomy(500, 50);
        // The 250 is added at once to the player at the table and to the user, 500 + 250 = 750 for
        // both.
        Hear("LU", """ "XP":430,"LC":250,"LE":7 """);
        var user = UserController.GetCurrentUser()!;
        Assert.Equal((750, 750, 430), (match_.GetMyPlayer()!.Coins, user.Coins, user.Xp));
        // A CI of -1 and a GM of 0 count as not named and leave 750 and 50 alone; 620 and 7
        // replace them.
        Hear("CK", balances);
        Assert.Equal((coins, cash), (user.Coins, user.Cash));
    }

    /// <summary>The first game ends while its table is still being set up.</summary>
    [Fact]
    public void A_return_to_the_start_screen_works_while_scenes_are_switched()
    {
        SceneController.Instance.loadLobbyScene(true);
        // Runs with no time in between, while the lobby is still loading. The load must not win in
        // the end: the start screen is open and no scene is current.
        ActionReturnToStartScreen.Create(withFriends: false).RunAction();
        stage.Advance(3);
        Assert.True(PopupController.Instance.IsActive(POPUPS.FTUE_V3_START_SCREEN));
        Assert.Equal("", SceneController.Instance.CurrentSceneName);
    }

    /// <summary>The server is silent, and the player has no receipt.</summary>
    [Theory]
    [InlineData(false), InlineData(true)]
    public void A_match_that_cannot_be_joined_says_so_unless_the_player_has_declined_it(bool hasDeclined)
    {
        var isOver = false;
        match_.TryRoomJoinMaxRetryReached.Add(() => isOver = true);
        // Starts a join that gets no answer. The listener above has to be there first, as its call
        // is the only sign that the attempts are over; the loop below gives up after 25 steps, so
        // a missing call fails the assertion rather than hanging.
        match_.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, ConstantsDuzu.GameColorOrder[0],
            tournamentGameMetaInfo: new() { TournamentProvider = "zederu", BracketId = "b", IsJoinRejected = hasDeclined });
        // Nobody waits longer to hear that it comes to nothing.
        for (var seconds = 0; seconds < 25 && !isOver; seconds++)
        {
            stage.Advance(1);
            // That nobody answers takes its time in life.
            LoopbackServer.Await(stage, () => NetworkController.Instance.OpenCalls == 0);
        }
        stage.Advance(1);
        Assert.Equal((true, !hasDeclined), (isOver, PopupController.Instance.IsAnyPopupActive()));
    }

    [Fact]
    public void Only_a_kick_from_this_table_ends_the_game()
    {
        var failed = 0;
        match_.RematchPlugin.Failed.Add(() => failed++);
        // Without a room the message only tells that the rematch has failed: the count goes to 1
        // and the match runs on. The one after it is for another room and changes nothing, not
        // even the count.
        Hear("FK", "\"FID\":\"rematchNotAvailable\"", "");
        Hear("FK", "\"RRT\":true", "another");
        stage.Advance(1);
        Assert.Equal((1, true), (failed, match_.IsActive()));
        Hear("FK", "\"RRT\":true,\"FID\":\"rematchNotAvailable\"");
        stage.Advance(1);
        Assert.Null(match_.Game);
        // Where the reason can be read.
        Assert.Equal((2, true, true), (failed, SceneController.Instance.IsInLobby(), PopupController.Instance.IsAnyPopupActive()));
    }

    [Fact]
    public void Chat_lines_of_players_at_the_table_are_shown_under_their_names()
    {
        // A line is an id, an underscore, a name, a colon and the text. The name "You: 2" has a
        // colon itself and the text may have underscores, so cutting at the first or last of them
        // goes wrong. The name shown is the one known at the table, not "Guest7". Preset 99
        // doesn't exist and stays plain text, a bare "you" gives an empty line, and the stranger's
        // line is dropped.
        Hear("SO", """ "SMS":["you_You: 2:a_b: c","you_You: 2:em:5","you_You: 2:tt:3","you_You: 2:tt:99","SYSTEM_x|Hello","you","stranger_x:y","you_Guest7:bye"] """);
        Assert.Equal(["2 You: 2: a_b: c", "2 You: 2: 5 emoji", "2 You: 2: QUICK_MESSAGE_3 preset", "2 You: 2: tt:99", "0 Hello", "2 You: 2: ", "2 You: 2: bye"],
            match_.Game!.Said.Select(line => $"{line.Index} {line.UserName}{line.Msg}{(line.IsEmoji ? " emoji" : line.IsQuickText ? " preset" : "")}"));
    }

    /// <summary>In Rush everybody has a rank all along.</summary>
    [Fact]
    public void The_leader_of_an_unfinished_game_has_not_won()
    {
        // The rank of 1 is known to the running game at once, but Match.Last must keep 0 until the
        // game is over.
        Hear("DRA", """ "UI":"","IN":0,"NI":2,"DR":[4],"PSC":{"":{"rank":1,"score":20},"you":{"rank":2}} """);
        Assert.Equal((1, 0), (match_.Game!.GetMyRank(), Match.Last.FinalRank));
    }

    [Fact]
    public void The_lobby_knows_the_last_games_result_and_opens_the_choice_of_a_bet()
    {
        Hear("GE", "\"IN\":2,\"UI\":\"you\",\"PWM\":{\"IN\":2,\"UI\":\"you\",\"USR\":1,\"RW\":900,\"RWM\":{\"0\":{\"p\":\"you\",\"r\":1,\"rw\":900},\"1\":{\"p\":\"\",\"r\":2}}}");
        // Asked for while the match still exists, and expected to be open once the lobby is back.
        // The result likewise has to outlive Game, which is null by then.
        match_.ShowOnlineBetSelectionPopup();
        match_.Disconnect(true);
        stage.Advance(2);
        Assert.Null(match_.Game);
        Assert.True(Match.Last is { Initialized: true, IsOffline: false, FinalRank: 2, gameType: GameType.TYPE_1v1 });
        Assert.True(OnlineGameStartPopupResolver.IsActive());
    }

    [Theory]
    [InlineData(RuleType.CLASSIC)]
    [InlineData(RuleType.RUSH)]
    public void A_computer_player_that_takes_over_a_seat_has_its_pawns_and_the_teams_points(RuleType rule)
    {
        // All four pawns of a seat stand on the same cell. Even seats form team 0 with 20 points
        // and rank 2, odd ones team 1 with 21 points and rank 1; a cell of -2 also marks the seat
        // as finished.
        string Seat(int index, string pid, int cell) => $$"""
            "{{index}}":{"pid":"{{pid}}","index":{{index}},"teamId":"{{index % 2}}","gameScore":{{20 + index % 2}},"rank":{{2 - index % 2}},
            "pawns":{"0":{{cell}},"1":{{cell}},"2":{{cell}},"3":{{cell}} },"gameCompleted":{{(cell == -2 ? "true" : "false")}} }
            """;
        string Seats(string partner) =>
            $$""" "PI":{ {{Seat(0, "", 5)}},{{Seat(1, "a", 18)}},{{Seat(2, partner, rule == RuleType.CLASSIC ? -2 : 31)}},{{Seat(3, "b", 44)}} } """;
        Hear("RA", $$"""
            "II":"i","MID":{{(int)rule}},"GID":2,"RS":3,"IN":0,{{Seats("friend")}},
            "TIN":[{"teamId":"0","teamMembers":["","friend"]},{"teamId":"1","teamMembers":["a","b"]}]
            """);
        stage.Advance(3);
        Hear("RIA", $$""" "RS":3,"IN":0,"RWB":{"prevPid":"friend","newId":"bot"},{{Seats("bot")}} """);
        stage.Advance(1);
        var table = ActionController.Instance.componentHolder_!;
        // Four seats with four pawns make 16. More would mean that the friend's pawns stayed
        // beside the new ones, and fewer than 4 for "bot" that they weren't handed over.
        Assert.Equal((16, 4), (table.PawnManager.GetAllPawns().Count, table.PawnManager.GetAllPawnsByPid("bot")?.Count));
        if (rule != RuleType.RUSH) return;
        string Points() => string.Join(' ', Enumerable.Range(0, 4)
            .Select(seat => table.boardComponent.GetPlayerBaseByIndex(seat)!.Object.FindDeep("ScoreObj")!.GetComponent<Label>()!.Text));
        Assert.Equal("20 21 20 21", Points());

        // A capture that isn't seen, as the next turn is here already, counts all the same.
        Hear("PPA", """
            "IN":1,"NI":2,"PRM":[{"userIdx":1,"pawnId":0,"finalPos":31,"movementArray":[18,31]}],"CM":[{"userIdx":2,"pawnId":0,"finalPos":-1,"movementArray":[31,-1]}],
            "PSC":{"a":{"gameScore":30},"b":{"gameScore":30},"":{"gameScore":20},"bot":{"gameScore":20} }
            """);
        // Comes with no time passed since the capture, so that one is cut short. Its points must
        // still reach the labels of both seats of team 1, which go from 21 to 30.
        Hear("DRA", """ "UI":"bot","IN":2,"NI":3,"DR":[4] """);
        stage.Advance(3);
        Assert.Equal("20 30 20 30", Points());
    }

    [Fact]
    public void A_table_that_is_set_up_anew_goes_on_at_its_usual_pace()
    {
        stage.Advance(3);
        var (backlog, seen) = (match_.Object.GetComponent<TurnBacklog>()!, 0);
        Hear("DRA", """ "UI":"you","IN":2,"NI":-1,"DR":[4] """);
        stage.Advance(.1);
        // These rolls queue up behind the one being played. None has been handled after the next
        // .1, but the clock runs faster to catch up.
        for (var roll = 0; roll < 3; roll++) backlog.Take(new DiceRollAckPacket { Index = 2 }, _ => seen++);
        stage.Advance(.1);
        Assert.Equal((0, true), (seen, Clock.Scale > 1));
        // A table set up anew doesn't wait its turn: the three rolls are handled at once and then
        // this packet, which makes 4, and the clock returns to 1.
        backlog.Take(new ReinitializeAckPacket(), _ => seen++);
        stage.Advance(.1);
        Assert.Equal((4, 1), (seen, Clock.Scale));
    }
}
