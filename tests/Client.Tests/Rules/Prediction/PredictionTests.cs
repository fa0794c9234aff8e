/*
 * Plays games over a delayed line and checks that the dice the client shows ahead of the server
 * agree with what the server says later. The tests that play set up wire with Delay, Retell or
 * Hold, call Join, and let PlayOn or Pass drive client, line and tables by one simulated clock.
 * Afterwards they look at what was gathered on the way, such as Waits, Mismatches and
 * wire.Unknown. Two tests feed a GameSimulator by hand instead, with a list that collects what it
 * would show.
 */
using System.Numerics;
using System.Text.RegularExpressions;

namespace Duzu.Tests;

public sealed class PredictionTests : SlowTable
{
    /// <summary>Seconds that a die is in the air in any case.</summary>
    private const double Flight = .46;

    /// <summary>
    /// Filtered anew at each use, so it tells something only when read after the play.
    /// </summary>
    private IEnumerable<string> Mismatches => counted.Where(line => line.StartsWith("mismatch", StringComparison.Ordinal) || line.Contains("force_reconnect"));

    [Theory]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_1v1, 75)]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_2v2, 400)]
    [InlineData(RuleType.BOLT, GameType.TYPE_1v1, 400)]
    [InlineData(RuleType.RUSH, GameType.TYPE_2v2, 400)]
    [InlineData(RuleType.RUSH, GameType.TYPE_4p, 400)]
    [InlineData(RuleType.DASH_DEATH, GameType.TYPE_4p, 400)]
    public void On_a_slow_line_own_rolls_show_at_once_and_the_server_agrees(RuleType rule, GameType type, int delay)
    {
        // Milliseconds one way: at 400 an answer takes at least .8 seconds, longer than Flight, so
        // a value known within Flight can't be the server's answer to that tap.
        wire.Delay = delay;
        Join(rule, type);
        PlayOn(() => Game.IsGameOver);
        // The bound after this one is stricter for the bulk of the rolls: its integer division
        // rounds down, so 35 waits allow 3 above .1 seconds, and 9 allow none.
        Assert.All(Waits, wait => Assert.InRange(wait, 0, Flight));
        // Only who is quicker than the line waits at all, with the next roll of the same turn.
        Assert.InRange(Waits.Count(wait => wait > .1), 0, Waits.Count / 10);
        Assert.Empty(Mismatches);
        Assert.Empty(wire.Unknown);
        // What the player does is counted, and how the game is foreseen isn't.
        Assert.Contains(counted, line => line.StartsWith("game_dice_roll/tap", StringComparison.Ordinal) && line.Contains(Game.InstanceId));
        Assert.DoesNotContain(counted, line => line.StartsWith("game_start", StringComparison.Ordinal));
        // The player's own card says so before the next login.
        var account = Service<PlayerStore>().Find(Player.Pid)!;
        Assert.Equal((account.GamesWon, account.Earnings), (Player.GamesWon, Player.TotalEarning));
    }

    [Theory]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_4p)]
    [InlineData(RuleType.BOLT, GameType.TYPE_2v2)]
    [InlineData(RuleType.RUSH, GameType.TYPE_1v1)]
    public void Rolls_with_power_ups_and_those_taken_back_fit_in(RuleType rule, GameType type)
    {
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(3), cash: 100));
        RerollToggleController.Instance.UpdateRerollToggle(true);
        (wire.Delay, UsesPowerUps) = (400, true);
        Join(rule, type);
        PlayOn(() => Game.IsGameOver);
        // The player uses a power-up on about one roll in five, by a Random with a fixed seed; 0
        // shows that none was left over.
        Assert.Equal(0, Game.GetMyPlayer()!.PowerupCount);
        Assert.Empty(wire.Unknown);
        Assert.All(Waits, wait => Assert.InRange(wait, 0, Flight));
        Assert.Empty(Mismatches);
    }

    /// <summary>Re-rolls are foretold to players, too, who don't want any.</summary>
    [Fact]
    public void A_server_may_foretell_what_every_power_up_would_roll()
    {
        // Only a list that holds nothing but "0" matches, as the bracket must close right after
        // it: "NDM":{"2":["0"] becomes "NDM":{"2":["0","1","2","3","4","5","6","7"]. Longer lists
        // stay as they are.
        wire.Retell = text => Regex.Replace(text, """("NDM":\{"\d+":\["0")\]""", """$1,"1","2","3","4","5","6","7"]""");
        var told = 0;
        // Keeps the largest count of the whole game, since a later turn may foretell less.
        Match.Processed.Add(packet => told = Math.Max(told, packet is TurnAckPacket turn ? turn.PowerupDiceMeta.Count : 0));
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        PlayOn(() => Game.IsGameOver);
        Assert.Equal(7, told);
        Assert.Empty(Mismatches);
        Assert.DoesNotContain(counted, line => line.Contains("autoplay", StringComparison.OrdinalIgnoreCase));
    }

    /// <summary>The server says it with the answer to leaving, which ends the match.</summary>
    [Fact]
    public void A_match_against_a_friend_counts_also_for_who_leaves_it()
    {
        FriendController.Instance.Befriend("77", "");
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        // Set after Join, so that the match begins with the server's own words. Only a message
        // with "CK" gets the scores, 0 for the player and 1 for the friend, which the last check
        // expects.
        wire.Retell = text => text.Contains("\"CK\"") ? text.Replace("\"MP\":{", "\"MP\":{\"SBM\":{\"" + Player.Pid + "\":0,\"77\":1},") : text;
        Match.Disconnect(false);
        Pass(() => Match.Game == null);
        Assert.Equal((0, 1), (FriendController.Instance.getUsersScore("77"), FriendController.Instance.getOpponentScore("77")));
    }

    [Fact]
    public void Whose_turn_it_is_after_somebody_has_left_is_told_within_the_news_of_the_room()
    {
        Join(RuleType.CLASSIC, GameType.TYPE_4p);
        // Seats go round from 3 to 0, hence the remainder.
        var next = (Match.LastServerPacketIndex + 1) % 4;
        // Replaces whatever arrives from here on, so the turn can reach the next seat only through
        // NI in this message.
        wire.Retell = _ => $$"""{ "MI": "RU", "MP": { "PT": 9, "UI": "somebody", "NI": {{next}} } }""";
        Pass(() => Match.LastServerPacketIndex == next);
    }

    [Fact]
    public void A_roll_that_was_seen_isnt_shown_again_when_the_computer_moves_for_who_is_late()
    {
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        var (me, shown) = (Game.GetMyPlayer()!, new List<InGamePacket>());
        var simulator = new GameSimulator(Match, shown.Add);
        // The other seat's move foretells the player's next roll, a 6 under the key "0". Flipping
        // the bit 2 pairs seat 0 with 2, and 1 with 3.
        simulator.OnServerMessage(new PawnMoveAckPacket { Index = me.Index ^ 2, PowerupDiceMeta = { ["0"] = 6 } });
        simulator.ClientSendMessage(new DiceRollActionPacket(me.Index, "0"));
        Assert.Equal(6, Assert.IsType<DiceRollAckPacket>(Assert.Single(shown)).DiceRoll);
        me.AutoPlay = true;
        // The 6 is on show already, so the simulator takes the packet itself and passes on just
        // the move of pawn 2, as the second entry.
        Assert.True(simulator.OnServerMessage(new DiceRollAckPacket
        {
            Index = me.Index, PowerupId = "0", DiceRoll = 6, NextIndex = me.Index,
            PawnProgressArray = [new() { UserIndex = me.Index, PawnId = 2 }],
        }));
        Assert.Equal(2, Assert.IsType<PawnMoveAckPacket>(shown[1]).PawnProgressArray.Single().PawnId);
        Assert.Empty(Mismatches);
    }

    [Fact]
    public void Developers_can_leave_rolls_to_the_server()
    {
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        var (seat, shown) = (Match.MyIndex, new List<InGamePacket>());
        var simulator = new GameSimulator(Match, shown.Add);
        // The switch is static and would outlast this test, so it's cleared even when a check
        // fails.
        GameSimulator.SimulationDebugConf[SimulationDebugOption.DiceAction] = false;
        try
        {
            simulator.OnServerMessage(new PawnMoveAckPacket { Index = seat ^ 2, PowerupDiceMeta = { ["0"] = 6 } });
            simulator.ClientSendMessage(new DiceRollActionPacket(seat, "0"));
            Assert.Empty(shown);
            // Nothing was shown for this roll, so the simulator doesn't claim the packet, unlike a
            // roll it has foreseen.
            Assert.False(simulator.OnServerMessage(new DiceRollAckPacket { Index = seat, PowerupId = "0", DiceRoll = 6, NextIndex = -1 }));
        }
        finally { GameSimulator.SimulationDebugConf.Clear(); }
        // With the switch cleared, the move is shown at once, without waiting for the server.
        simulator.ClientSendMessage(new PawnMoveActionPacket(seat, 2, 0));
        Assert.Equal(2, Assert.IsType<PawnMoveAckPacket>(Assert.Single(shown)).PawnProgressArray.Single().PawnId);
        // What the next die shows nobody knows yet.
        simulator.ClientSendMessage(new DiceRollActionPacket(seat, "0"));
        Assert.Single(shown);
        Assert.Empty(Mismatches);
    }

    [Fact]
    public void Turns_that_arrive_at_once_are_seen_one_after_the_other()
    {
        var (places, jumps, next) = (new Dictionary<Pawn, Vector2>(), new List<string>(), Clock.RealTime);
        Join(RuleType.CLASSIC, GameType.TYPE_4p);
        PlayOn(() =>
        {
            // Every 9 seconds the line holds all messages back for 2.5 seconds, so that turns pile
            // up and arrive together.
            if (Clock.RealTime > next)
            {
                wire.Hold(2500);
                next = Clock.RealTime + 9;
            }
            // Runs once a frame, as PlayOn asks before each step whether it's done. There is no
            // table at first, hence the empty list. Places are noted on each frame, also outside
            // of rolls, so that a distance spans one frame only.
            foreach (var pawn in ActionController.Instance.componentHolder_?.PawnManager.GetAllPawns() ?? [])
            {
                // Nobody walks two cells between two frames.
                if (places.TryGetValue(pawn, out var before) && Vector2.Distance(before, pawn.Frame.Position) > 160
                    && ActionController.Instance.CurrentActionName == nameof(ActionDiceRoll))
                    jumps.Add($"{pawn.userIdx_} {pawn.pawnId_} at {Clock.RealTime:0.0}");
                places[pawn] = pawn.Frame.Position;
            }
            return Game.IsGameOver;
        });
        Assert.Empty(jumps);
        Assert.Empty(Mismatches);
    }
}
