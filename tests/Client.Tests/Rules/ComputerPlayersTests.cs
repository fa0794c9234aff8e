/*
 * Measures whether the room's own choice of pawn is better than chance by playing seeded games
 * without a screen. Player p0 moves as GetPawnIdToMove says, p1 through AnyPawn, and the share of
 * p0's wins must pass a bound for each rule.
 */
using Xunit.Abstractions;

namespace Duzu.Tests;

public class ComputerPlayersTests(ITestOutputHelper output)
{
    [Theory]
    [InlineData(RuleType.CLASSIC)]
    [InlineData(RuleType.BOLT)]
    [InlineData(RuleType.RUSH)]
    [InlineData(RuleType.DASH_DEATH)]
    public void The_computer_beats_a_player_who_moves_at_random(RuleType rule)
    {
        const int Games = 1000;
        // A fixed seed, like the game seeds counted up below, keeps the random player's choices
        // repeatable.
        var random = new Random(7);
        var wins = 0;
        for (var seed = 0; seed < Games; seed++)
        {
            var room = HeadlessGame.Play(rule, 2, seed,
                (r, player) => player.Pid == "p0" ? r.GetPawnIdToMove(player.Index, player.PrevDiceRollValue) : AnyPawn(r, player, random));
            // A shared first place is no win.
            if (room.GetPlayerRank("p0") == 1 && room.GetPlayerRank("p1") != 1) wins++;
        }
        output.WriteLine($"{wins * 100.0 / Games} %");
        Assert.True(wins > Games * 0.65, $"{wins} of {Games}");
    }

    private static int AnyPawn(BaseSimulationRoom room, LocalGamePlayer player, Random random)
    {
        var movable = Enumerable.Range(0, 4).Where(pawn => room.IsValidMove(player.Index, pawn, player.PrevDiceRollValue)).ToArray();
        // Needs at least one valid move: with none, Next(0) gives 0 and the index throws.
        return movable[random.Next(movable.Length)];
    }
}
