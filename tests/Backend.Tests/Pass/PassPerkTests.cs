/*
 * Checks two perks of the season pass: free power-ups for each day and percentage discounts. The
 * first test writes the perk into the saved PassState, then plays real turns at a table and
 * compares the prices shown there with the cash left. The second gives rewards through Grants and
 * reads back what was stored or paid instead.
 */
using System.Text.Json;
using Duzu.Backend.Pass;

namespace Duzu.Backend.Tests;

public sealed class PassPerkTests
{
    [Fact]
    public void A_tier_makes_some_power_ups_of_each_day_free()
    {
        using var world = new GameWorld();
        var (player, other) = (world.NewPlayer(), world.NewPlayer());
        player.IsIdle = true;
        world.Change(() =>
        {
            var state = world.States.Read<PassState>(player.Pid);
            (state.season, state.freePowerUps) = (world.Seasons.Now.Number, 2);
            world.States.Save(state);
        });

        void Use(int count, params int[] prices)
        {
            foreach (var client in new[] { player, other })
                client.Say(new RoomJoinPacket(client.Pid, "", client.Receipt, (int)RuleType.CLASSIC, (int)GameType.TYPE_1v1, betAmount: 100));
            for (var i = 0; i < count; i++)
            {
                // The player's other moves are made here until a dice roll comes round again,
                // because a power-up is only used while the turn waits for a roll.
                world.PassUntil(() =>
                {
                    if (player.HasTurn && !player.Me.IsInDiceRoll) player.TakeTurn();
                    return player.HasTurn && player.Me.IsInDiceRoll;
                });
                Assert.Equal(prices[i], player.Me.PowerupPrice);
                player.Say(new DiceRollActionPacket(player.Me.Index, "4"));
            }
        }
        // Two uses are free and the third costs 3, so 50 cash becomes 47 and the free count stops
        // at 2.
        Use(3, 0, 0, 3);
        Assert.Equal(47, world.Players.Find(player.Pid)!.Cash);
        Assert.Equal(2, world.States.Read<PassState>(player.Pid).powerUpsUsed);
    }

    [Fact]
    public void Discounts_are_for_who_can_use_them()
    {
        using var world = new GameWorld();
        var (player, owner) = (world.NewPlayer(), world.NewPlayer());
        static Reward Read(string reward) => JsonSerializer.Deserialize<Reward>(reward, JsonSerializerOptions.Web)!;
        var discount = Read("""{ "perk": { "perks": [2], "meta": { "2": { "offerPercent": 20 } } } }""");
        world.Grants.Give(owner.Pid, "test", Read("""{ "seasonPass": { "track": "Diamond" } }"""));
        Assert.True(world.Grants.Give(player.Pid, "test", discount).Has("perk"));
        // The diamond pass leaves nothing to discount, so its owner gets 10 cash instead and their
        // saved discount stays 0.
        Assert.Equal(10, world.Grants.Give(owner.Pid, "test", discount)["cash"].Int);
        Assert.Equal((20, 0), (world.States.Read<PassState>(player.Pid).discount, world.States.Read<PassState>(owner.Pid).discount));
        // The tier number is cut off the product name, but a name that ends in a word is kept
        // whole.
        Assert.Equal("season_gold", Seasons.PassIn("season_gold_20"));
        Assert.Equal("season_gold_to_diamond", Seasons.PassIn("season_gold_to_diamond"));
    }
}
