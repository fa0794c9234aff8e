/*
 * Plays a game from joining to the last prize, for several rules and table sizes, with one
 * scripted client per person and bots on the seats left over. It checks the seating and the bets
 * first, then lets time pass until the game is over for each client and compares their packets
 * with the stored accounts.
 */
namespace Duzu.Backend.Tests;

public sealed class WholeGameTests : IDisposable
{
    private readonly GameWorld world_ = new();

    public void Dispose() => world_.Dispose();

    [Theory]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_4p, 2)]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_1v1, 1)]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_2v2, 3)]
    [InlineData(RuleType.BOLT, GameType.TYPE_4p, 4)]
    [InlineData(RuleType.RUSH, GameType.TYPE_4p, 4)]
    [InlineData(RuleType.DASH_DEATH, GameType.TYPE_1v1, 2)]
    public void People_meet_play_to_the_end_and_are_paid(RuleType rule, GameType type, int people)
    {
        var clients = Enumerable.Range(0, people).Select(_ => world_.NewPlayer()).ToArray();
        foreach (var client in clients) client.Join(rule, type, 100);
        // Joining with equal rule, type and bet must bring them all to one table.
        Assert.Equal(1, world_.Server.TableCount);
        world_.PassUntil(() => clients.All(client => client.Game!.IsActive()));

        var seats = type == GameType.TYPE_1v1 ? 2 : 4;
        var game = clients[0].Game!;
        Assert.Equal(seats, game.GetSeatedPlayers());
        Assert.Equal(seats - people, game.SeatedPlayers.Count(player => player.Name.StartsWith("Bot ")));
        // A bet of 100 leaves each person 4900, so two people hold 9800 together.
        Assert.Equal(people * 4900, world_.CoinsOf(clients));

        world_.PassUntil(() => clients.All(client => client.Game!.IsGameOver));
        Assert.Single(clients.Select(client => client.Board).Distinct());
        var prizes = new Prizes(new(rule, type, type, 100), world_.Server.Offer.FindPrize(rule, type, 100)!.Value, world_.Server.Settings, seats);
        foreach (var client in clients)
        {
            var account = world_.Players.Find(client.Pid)!;
            // Single also fails if a player is missing from the results or listed twice.
            var result = client.Last<GameEndPacket>().WinMeta.RewardsMeta.Single(result => result.UserId == client.Pid);
            Assert.Equal((result.Reward, account.Avatar), (account.Earnings, result.Avatar));
            Assert.Equal((1, result.Rank == 1 ? 1 : 0), (account.GamesPlayed, account.GamesWon));
            // Pawns that ended at home earn experience like captures do, plus one for the game: 2
            // captures and 4 pawns home make 7 times PawnXp, before doubling.
            var home = client.Me.PawnPos.Count(pawn => GameRulesConfiguration.Packed.Rules[rule].HomePosition[0].Contains(pawn.Value));
            // A lucky charm doubles it.
            Assert.Equal(2 * world_.Server.Settings.PawnXp * (account.Captures + home + 1), world_.XpOf(client));
            // Levels reached on the way pay coins too. Without a level packet the sum is 0.
            var bonus = client.Heard.OfType<LevelUpdatePacket>().Sum(level => level.LC);
            Assert.Equal(4900 + result.Reward + bonus, world_.CoinsOf(client));
            // Only the device of who rolls next knows the plain roll, and none that is to be paid for.
            Assert.All(client.Heard.OfType<DiceRollAckPacket>(),
                roll => Assert.True(roll.PowerupDiceMeta.Count == 0 || (roll.NextIndex == client.Game!.MyIndex && roll.PowerupDiceMeta.Keys.Single() == "0")));
        }
        // Whoever wins, 95 of each seat's 100 is paid out: 190 for two seats, 380 for four.
        var won = game.GameEndRewardsMeta.Sum(result => result.Reward);
        Assert.Equal(type == GameType.TYPE_4p ? 380 : seats * 95, won);
    }
}
