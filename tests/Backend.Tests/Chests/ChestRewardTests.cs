/*
 * Gives a guest chests twenty times and checks that the contents told add up to what the purse,
 * the fragments and the items have gained. Balances are taken before each round, so a round is
 * judged by its own difference and not by a running total.
 */
using System.Text.Json;

namespace Duzu.Backend.Tests;

public sealed class ChestRewardTests : RunningBackend
{
    [Fact]
    public async Task What_a_chest_shows_is_what_the_player_has()
    {
        var (grants, items, purses, pid) = (Service<Grants>(), Service<Items>(), Service<Purses>(), (await Guest()).Pid);
        for (var i = 0; i < 20; i++)
        {
            var (purse, pieces, things) = (purses.BalancesOf(pid)!, Pieces(), Things());
            // One gold and two diamond chests are asked for, and the answer has one entry per
            // chest, in that order.
            var told = grants.Give(pid, "test",
                JsonSerializer.Deserialize<Reward>("""{ "chests": { "reward": { "GOLD": { "count": 1 }, "DIAMOND": { "count": 2 } } } }""",
                    JsonSerializerOptions.Web)!);
            Assert.Equal(["GOLD", "DIAMOND", "DIAMOND"], told["chests"].Select(chest => chest["type"].Text));
            var contents = told["chests"].Select(chest => chest["rewards"]["rewards"]).ToArray();
            var now = purses.BalancesOf(pid)!;
            Assert.Equal((now.coins - purse.coins, now.cash - purse.cash),
                (contents.Sum(content => content["coins"].Long), contents.Sum(content => content["cash"].Long)));
            Assert.Equal(Pieces() - pieces, contents.Sum(content => content["fragments"].Sum(kind => kind.Sum(count => count.Int))));
            Assert.Equal(Things() - things, contents.Sum(content => content["assets"].Sum(kind => kind["assetId"].Count)));
        }
        int Pieces() => items.Fragments(pid).Values.Sum(kind => kind.Values.Sum());
        // Counts the entries of each kind except emoji, to match the asset ids that the contents
        // list.
        int Things() => items.Levels(pid).Where(kind => kind.Key != "emoji").Sum(kind => kind.Value.Count);
    }
}
