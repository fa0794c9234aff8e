/*
 * Checks that a Game which is fed only with messages comes to know what the simulated room knows.
 * In the first test the room plays whole matches while Hear builds game_ from p1's join
 * acknowledgement and hands it the packets that follow. CheckWays looks at a move before the model
 * applies it, and Compare sets model against room after a turn. The remaining tests need no room:
 * they build a Game from a decoded join message and give it single packets.
 */
namespace Duzu.Tests;

/// <summary>The client's model of a match hears only messages, and must know what the room knows.</summary>
public class GameModelTests
{
    /// <summary>
    /// Null until p1's join acknowledgement reaches Hear. The other cases there dereference it, so
    /// that message has to come first for each seed.
    /// </summary>
    private Game? game_;

    [Theory]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_4p, 4)]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_2v2, 4)]
    [InlineData(RuleType.BOLT, GameType.TYPE_1v1, 2)]
    [InlineData(RuleType.RUSH, GameType.TYPE_4p, 4)]
    [InlineData(RuleType.DASH_DEATH, GameType.TYPE_4p, 3)]
    public void The_clients_model_of_a_match_agrees_with_the_room(RuleType rule, GameType kind, int players)
    {
        for (var seed = 0; seed < 20; seed++)
        {
            game_ = null;
            var time = new RoomTime();
            var room = HeadlessGame.Create(rule, players, seed, time, kind, new LocalGameplayMessenger(Hear));
            room.ProcessMessage("p0", new GameStartActionPacket(false, 0));
            while (room.IsActive())
            {
                // The comparison comes before time passes. If the clock ends the match, the loop
                // stops without another Compare, and the assertions below it are what checks the
                // end.
                room.PlayFor(room.State.GetCurrentActiveUser()!);
                Compare(room, game_!);
                time.Pass(500);
            }
            Assert.True(game_!.IsGameOver);
            Assert.Equal(room.RankVector.Select(result => (result.UserId, result.Rank, result.GameScore)),
                game_.GameEndRewardsMeta.Select(result => (result.UserId, result.Rank, result.GameScore)));
        }
    }

    /// <summary>Whoever comes back late finds the prize in their purse already.</summary>
    [Theory]
    [InlineData("")]
    [InlineData(""","PWM":{"IN":0,"UI":"me","USR":1,"RW":190,"RWM":{"0":{"p":"me","r":1,"rw":190}}}""")]
    public void A_prize_is_added_once(string finish)
    {
        // The 5090 is 4900 with the prize of 190 already in it. In the first case only the rank of
        // 1 hints at that; in the second the join carries the prize list too.
        const string Players = """
            "PI":{"0":{"pid":"me","index":0,"cashInHand":5090,"rank":1},"1":{"pid":"you","index":1,"cashInHand":4900}}
            """;
        var game = new Game((RoomJoinAckPacket)GameInMessagesFactory.Decode("""{"MI":"RK","MP":{"RI":"r","II":"i","MID":1,"GID":3,"RS":3,""" + Players
            + finish + "}}")!, false, "me");
        // The end names the 190 for "me" again, which must leave 5090 alone, while "you" goes from
        // 4900 to 4900 + 140 = 5040.
        game.ProcessGameEndPacket((GameEndPacket)GameInMessagesFactory.Decode("""{"MI":"GE","MP":{"RI":"r","PWM":{"IN":1,"UI":"you","USR":2,"RW":140"""
            + ""","RWM":{"0":{"p":"me","r":1,"rw":190},"1":{"p":"you","r":2,"rw":140}}}}}""")!);
        Assert.Equal((5090, 5040), (game.GetPlayerById("me")!.Coins, game.GetPlayerById("you")!.Coins));
    }

    [Fact]
    public void A_computer_player_that_takes_over_a_seat_joins_its_team()
    {
        var game = new Game((RoomJoinAckPacket)GameInMessagesFactory.Decode("""
            {"MI":"RK","MP":{"RI":"r","MID":1,"GID":4,"RS":3,"TIN":[{"teamId":"0","teamMembers":["me","friend"]},{"teamId":"1","teamMembers":["a","b"]}],
            "PI":{"0":{"pid":"me","index":0,"teamId":"0","captures":3},"2":{"pid":"friend","index":2,"teamId":"0"}}}}
            """)!, false, "me");
        Assert.Equal(3, game.GetMyPlayer()!.Captures);
        // No member list of the join names "bot", so the model has to find its team from this
        // packet. The 4 captures told here replace the 3 from the join.
        game.ProcessReinitializeAck(new()
        {
            State = (int)RoomState.ACTIVE, ReplaceInfo = new() { PrevPid = "friend", NewPid = "bot" },
            PlayerInfoMap = new() { ["me"] = new() { pid = "me", TeamId = "0", Captures = 4 }, ["bot"] = new() { pid = "bot", index = 2, TeamId = "0" } },
        });
        Assert.Equal(4, game.GetMyPlayer()!.Captures);
        Assert.True(game.TeamMap["0"].HasUser("bot"));
        Assert.False(game.TeamMap["1"].HasUser("bot"));
    }

    [Fact]
    public void A_winner_who_watches_the_others_still_sees_what_went_into_the_pig()
    {
        var game = new Game((RoomJoinAckPacket)GameInMessagesFactory.Decode("""{"MI":"RA","MP":{"RI":"r","MID":1,"GID":3,"RS":3}}""")!, false, "me");
        game.ProcessPawnProgress(new() { HasPlayerWinInfo = true, Win = new() { PiggyUserContribution = 600, PiggyGameContribution = 1200 } });
        game.ProcessGameEndPacket(new() { WinMeta = new() });
        Assert.Equal((600, 1200), (game.WinMeta!.PiggyUserContribution, game.WinMeta.PiggyGameContribution));
    }

    /// <summary>With dice that show nothing there would be no roll at all until the time is up.</summary>
    [Fact]
    public void Two_dice_can_be_chosen_only_while_both_have_a_value()
    {
        // In dice a key is a value and its list names the options that show it:
        // {"4":["0","6"],"2":["7"]} gives 4 for "6" and 2 for "7". An option in no list has no
        // value.
        static Game Join(string dice) =>
            new((RoomJoinAckPacket)GameInMessagesFactory.Decode("""{"MI":"RA","MP":{"RI":"r","MID":1,"GID":3,"RS":3,"PUI":"6","NDM":""" + dice + "}}")!,
                false, "me");
        Assert.False(Join("""{"4":["0","1"]}""").HasDice);
        var game = Join("""{"4":["6"],"2":["7"]}""");
        Assert.True(game.HasDice);
        // The game may end before one is rolled.
        game.ProcessGameStartPacket(new());
        Assert.False(game.HasDice);

        // A server that has foretold both isn't asked for them, and one that hasn't still has to say them.
        foreach (var (told, shown) in new[] { ("""{"4":["0","6"],"2":["7"]}""", (4, 2)), ("""{"4":["0"]}""", (0, 0)) })
        {
            game = Join(told);
            // Waiting for dice makes HasDice true even without values: those already told are kept
            // as 4 and 2, and the untold ones read 0.
            game.AwaitDice();
            Assert.Equal((true, shown), (game.HasDice, (game.GetPowerupDiceOptions("6"), game.GetPowerupDiceOptions("7"))));
        }
    }

    private void Hear(string pid, string text)
    {
        // One player's view is enough. As p1 sits down second, a table of more than two has
        // players who came before it and after it.
        if (pid != "p1") return;
        switch (GameInMessagesFactory.Decode(text))
        {
            case RoomJoinAckPacket joined: game_ = new(joined, true, pid); break;
            case RoomJoinUpdatePacket joined: game_!.ProcessNewUserJoin(joined); break;
            case RoomUpdatePacket { HackyPacket: JoinTablePacket seated }: game_!.SetIndexOfNewPlayer(seated); break;
            case BootCollectPacket start: game_!.ProcessGameStartPacket(start); break;
            case DiceRollAckPacket roll: game_!.ProcessDiceRollAck(roll); break;
            // CheckWays must run first, as ProcessPawnProgress moves the pawns whose old cells it
            // reads.
            case PawnMoveAckPacket move: CheckWays(move); game_!.ProcessPawnProgress(move); break;
            case GameEndPacket end: game_!.ProcessGameEndPacket(end); break;
            default: throw new InvalidOperationException(text);
        }
    }

    /// <summary>Each way begins where the pawn was last seen and ends where it now stands.</summary>
    private void CheckWays(TurnAckPacket turn)
    {
        // Captures are measured against the model before the turn as well: a pawn taken at 31 and
        // sent to -1 needs a way that starts with 31 and ends with -1.
        foreach (var step in turn.PawnProgressArray.Concat<PawnMovementInfo>(turn.CaptureInfoArray))
            Assert.Equal((game_!.GetPlayerByIndex(step.UserIndex)!.GetCellIndex(step.PawnId), step.FinalPos), (step.MovementArray[0], step.MovementArray[^1]));
    }

    private static void Compare(BaseSimulationRoom room, Game game)
    {
        Assert.Equal(room.RuleType, game.RuleType);
        foreach (var seated in room.State.SeatedPlayers)
        {
            var known = game.GetPlayerByIndex(seated.Index)!;
            Assert.Equal(seated.Pid, known.Pid);
            Assert.Equal(seated.TeamId, known.TeamId);
            // The room's own pawn values are not compared as they are; GetChangePosition first
            // turns them into what the model holds. The order of the pawns counts too.
            Assert.Equal(seated.PawnPos.Select(pawn => room.GetChangePosition(pawn.Value)), known.PawnPos.Select(pawn => pawn.Value));
            if (room.IsScoreBased()) Assert.Equal(seated.Score, known.Score);
        }
        if (!room.IsActive()) return;
        Assert.Equal(room.State.CurrentIndex, game.CurrentIndex);
        var player = game.GetPlayerByIndex(game.CurrentIndex)!;
        Assert.Equal(room.State.GameStateEnum == GameStateEnum.WAITING_FOR_ROLL_ACTION, player.IsInDiceRoll);
    }
}
