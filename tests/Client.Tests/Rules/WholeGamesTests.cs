/*
 * Plays thousands of whole games to find states that the short scenes don't reach. The first test
 * lets HeadlessGame play by itself and checks the pawns after each turn; the second drives a Table
 * with random actions, some of them out of turn or meaningless, until the room is no longer
 * active. Both then check that the players are ranked once each. A last test plays a second game
 * in the same room.
 */
using Xunit.Abstractions;

namespace Duzu.Tests;

public class WholeGamesTests(ITestOutputHelper output)
{
    [Theory]
    [InlineData(RuleType.CLASSIC, 2)]
    [InlineData(RuleType.CLASSIC, 4)]
    [InlineData(RuleType.BOLT, 2)]
    [InlineData(RuleType.BOLT, 4)]
    [InlineData(RuleType.RUSH, 2)]
    [InlineData(RuleType.RUSH, 4)]
    [InlineData(RuleType.DASH_DEATH, 2)]
    [InlineData(RuleType.DASH_DEATH, 4)]
    [InlineData(RuleType.PARCHEESI, 2)]
    [InlineData(RuleType.PARCHEESI, 4)]
    public void A_thousand_games_end_with_everybody_ranked(RuleType rule, int players)
    {
        long rolls = 0;
        for (var seed = 0; seed < 1000; seed++)
        {
            var room = HeadlessGame.Play(rule, players, seed, afterTurn: r => { rolls++; CheckPositions(r); });
            var ranks = room.RankVector.Select(record => record.Rank).ToArray();
            Assert.Equal(players, room.RankVector.Select(record => record.UserId).Distinct().Count());
            Assert.Equal(players, ranks.Length);
            // Rush can give equal ranks to equal scores, so there the ranks are checked for their
            // range alone. Elsewhere they must run 1, 2, 3 and so on, in the order of RankVector.
            if (rule == RuleType.RUSH) Assert.All(ranks, rank => Assert.InRange(rank, 1, players));
            else Assert.Equal(Enumerable.Range(1, players), ranks);
        }
        output.WriteLine($"{rolls / 1000.0:0} actions a game");
    }

    [Theory]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_4p)]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_2v2)]
    [InlineData(RuleType.BOLT, GameType.TYPE_2v2)]
    [InlineData(RuleType.RUSH, GameType.TYPE_4p)]
    [InlineData(RuleType.DASH_DEATH, GameType.TYPE_4p)]
    public void A_game_ends_once_whoever_leaves_and_whatever_is_sent(RuleType rule, GameType kind)
    {
        for (var seed = 0; seed < 1000; seed++)
        {
            // The seed steers which actions are tried, while Table creates its room with the fixed
            // seed 1. A failure names the seed, which brings back the same choices.
            var (table, random) = (new Table(rule, [0, 1, 2, 3], kind), new Random(seed));
            var room = table.Room;
            while (room.IsActive())
            {
                var (turn, seat, pid) = (room.State.GetCurrentActiveUser()!, random.Next(4), $"p{random.Next(4)}");
                // Each disturbance has a chance of 1 in 300, so about 98 of 100 steps are ordinary
                // play and a game gets some way before somebody leaves.
                switch (random.Next(300))
                {
                    case 0: room.RemoveUser(pid); break;
                    case 1: room.ProcessClosePacket(new(pid, "", "", 0, "")); break;
                    case 2: if (room.State.SeatedPlayers[seat] is { } player) room.AIManager.SetAutoPlay(player, !player.AutoPlay); break;
                    // Pawns run from -1 to 4, one beyond each end of the valid numbers, and the
                    // seat may differ from the sender's. The answer isn't checked, as refusal is
                    // fine here.
                    case 3: room.ProcessMessage(pid, new PawnMoveActionPacket(seat, random.Next(-1, 5), 0)); break;
                    case 4: room.ProcessMessage(pid, new RerollAction()); break;
                    default: Assert.True(room.PlayFor(turn), $"seed {seed}: {string.Join("; ", table.Told.TakeLast(5))}"); break;
                }
                // Up to two seconds pass between actions, so that the room's own timers fire in
                // the midst of play.
                table.Time.Pass(random.Next(2000));
            }
            Assert.Single(table.Told, told => told.StartsWith("end"));
            Assert.Equal(4, room.RankVector.Select(record => record.UserId).Distinct().Count());
            Assert.Equal(4, room.RankVector.Count);
        }
    }

    [Fact]
    public void A_second_game_in_the_same_room_begins_from_nothing()
    {
        // Moving from 12 to 14 lands on a pawn of seat 2, so the first game leaves something
        // behind for the reset to clear.
        var table = new Table(RuleType.RUSH, [0, 2]).Place(0, 12, 1, 1, 1).Place(2, 14, 19, 19, 19).Roll(2).Move(0);
        table.Time.Pass(301_000);
        table.Roll(2);
        var (first, second) = (table.Room.GetPlayerById("p0")!, table.Room.GetPlayerById("p2")!);
        table.Room.ResetGameState();
        table.Room.TrySitOnTable(first);
        table.Room.TrySitOnTable(second);
        table.Room.ProcessMessage("p0", new GameStartActionPacket(false, 0));
        Assert.True(table.Room.IsActive());
        Assert.Equal((0, 0, false), (first.Score, first.NumberOfPawnsKilled, first.SelfGameCompleted));
        // The clock isn't set back, so the second game must count its time from its own start to
        // end here.
        table.Time.Pass(301_000);
        table.Roll(2);
        Assert.Equal("end: p0 1, p2 1", table.Told[^1]);
    }

    /// <summary>Every pawn stands where its seat can get, and in its home lane only when that is open.</summary>
    private static void CheckPositions(BaseSimulationRoom room)
    {
        foreach (var player in room.State.SeatedPlayers)
        {
            Assert.Equal(4, player.PawnPos.Count);
            Assert.Equal(4, player.NumberOfActivePawns + player.NumberOfInactivePawns + player.NumberOfCompletedPawns);
            foreach (var (_, cell) in player.PawnPos)
            {
                // Base and home lie outside the path, so they have no progress to convert.
                if (cell is BoardPosition.InBase or BoardPosition.Home) continue;
                var progress = room.GetLocalProgressForPawn(player.Index, cell);
                Assert.InRange(progress, 0, room.GetTotalLengthForPawn());
                // Going from cell to progress and back must give the same cell. Dash death takes
                // the cell itself as the local position, so there the progress isn't what is
                // converted back.
                Assert.Equal(cell, room.ConvertLocalToGlobalPosition(player.Index, room.RuleType == RuleType.DASH_DEATH ? cell : progress));
                // In bolt the cells from 36 on are the home lane, which a seat may enter only once
                // it is allowed to. Rush has no such lane, so its pawns stay within 0 to 35.
                if (room.RuleType == RuleType.BOLT && cell >= 36) Assert.True(room.CanEnterHouse(player.Index));
                if (room.RuleType == RuleType.RUSH) Assert.InRange(cell, 0, 35);
            }
        }
    }
}
