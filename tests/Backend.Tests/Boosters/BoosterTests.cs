/*
 * Plays whole games in a simulated GameWorld to see what running boosters, lucky charms and
 * changed content do to them. Boosters are written into the player's state before the player
 * joins, then time is passed until the game is active or over, and what the client heard is
 * compared with the player's account. Starting balances of 5000 coins underlie the expected sums.
 */
namespace Duzu.Backend.Tests;

public sealed class BoosterTests
{
    [Fact]
    public void Games_that_begin_while_a_booster_runs_have_its_effect()
    {
        using var world = new GameWorld();
        var (boosted, plain) = (world.NewPlayer(), world.NewPlayer());
        world.Change(() => world.States.Save(Booster(world, boosted.Pid)));
        foreach (var client in new[] { boosted, plain }) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 1000);
        world.PassUntil(() => boosted.Game!.IsActive());
        // The boosted player has 7 power-ups at price 0, the other 5 at price 1.
        Assert.Equal((7, 0, 5, 1), (boosted.Me.PowerupCount, boosted.Me.PowerupPrice, plain.Me.PowerupCount, plain.Me.PowerupPrice));
        Assert.Equal((true, false),
            (boosted.Me.BoosterRoomData!.GetBoosterActiveStatus(BoosterType.PowerUpBooster),
                plain.Me.BoosterRoomData!.GetBoosterActiveStatus(BoosterType.PowerUpBooster)));
        // Both have a lucky charm, too.
        var xp = 2 * world.Server.Settings.PawnXp;
        // The charm's doubling is already within PawnXp, so it is the same for both. The booster's
        // factor is told beside it and must not be multiplied in twice.
        Assert.Equal((xp, 2, xp, 1), (boosted.Game!.RoomInfo.PawnXp, boosted.Game.RoomInfo.BoosterXpFactor, plain.Game!.RoomInfo.PawnXp,
            plain.Game.RoomInfo.BoosterXpFactor));

        world.PassUntil(() => boosted.Game.IsGameOver && plain.Game.IsGameOver);
        // Experience is paid for captures, for pawns that have reached home and for one more. With
        // 3 captures and 2 pawns home that is 6 times xp, and 12 times for the boosted player.
        foreach (var (client, factor) in new[] { (boosted, 2), (plain, 1) })
        {
            var (account, home) = (world.Players.Find(client.Pid)!,
                client.Me.PawnPos.Count(pawn => GameRulesConfiguration.Packed.Rules[RuleType.CLASSIC].HomePosition[0]
                    .Contains(pawn.Value)));
            Assert.Equal(factor * xp * (account.Captures + home + 1), world.XpOf(client));
        }
    }

    [Theory]
    [InlineData(GameType.TYPE_1v1, 1000, 250)]
    [InlineData(GameType.TYPE_1v1, 5000, 500)]
    [InlineData(GameType.TYPE_PRIVATE, 1000, 0)]
    public void A_part_of_what_was_lost_to_strangers_comes_back_and_the_rest_can_be_bought_back(GameType table, long bet, long back)
    {
        using var world = new GameWorld();
        var (one, two) = (world.NewPlayer(), world.NewPlayer());
        world.Change(() => { foreach (var client in new[] { one, two }) world.States.Save(Booster(world, client.Pid)); });
        world.PlayTogether(one, two, table, bet);
        var loser = one.Game!.GetMyRank() != 1 ? one : two;
        // What comes back and what can be bought back add up to the bet: for 1000 the loser holds
        // 5000 - 1000 + 250 = 4250 and may recover 750. At 5000 only 500 come back, less than the
        // quarter given at 1000. A private table gives nothing back and makes no offer.
        Assert.Equal((5000 - bet + back, table == GameType.TYPE_PRIVATE ? null : bet - back),
            (world.StakesOf(loser), loser.Heard.OfType<GameEndPacket>().Single().recoverCoinMeta?.maxAmount));
    }

    [Fact]
    public void Games_also_end_where_there_is_no_booster_that_gives_coins_back()
    {
        using var world = new GameWorld();
        // Only kind 0 is left in the content, so the loser gets nothing back and keeps 5000 - 1000
        // = 4000.
        world.SetContent("boosters", """{ "0": { "Cash": 8, "Minutes": 60, "Factor": 2 } }""");
        var (one, two) = (world.NewPlayer(), world.NewPlayer());
        world.PlayTogether(one, two, GameType.TYPE_1v1, 1000);
        Assert.Equal(4000, world.StakesOf(one.Game!.GetMyRank() != 1 ? one : two));
    }

    [Fact]
    public void What_was_promised_together_with_a_booster_that_is_no_more_comes_all_the_same()
    {
        using var world = new GameWorld();
        world.SetContent("boosters", """{ "0": { "Cash": 8, "Minutes": 60, "Factor": 2 } }""");
        var client = world.NewPlayer();
        // Kind 3 isn't in the content. It must not make the whole gift fail, so the 5 coins still
        // arrive.
        world.Change(() => world.Grants.Give(client.Pid, "test", Reward.Parse("""{ "coins": 5, "boosters": { "reward": { "3": { "quantity": 1 } } } }""")));
        Assert.Equal(5005, world.CoinsOf(client));
    }

    [Theory]
    [InlineData(0), InlineData(1)]
    public void A_broken_game_gives_a_charm_back_only_when_it_has_taken_one(int charms)
    {
        using var world = new GameWorld();
        world.SetContent("luckyCharm", $$"""{ "present": {{charms}}, "cash": 8, "factor": 2 }""");
        var both = new[] { world.NewPlayer(), world.NewPlayer() };
        foreach (var client in both) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        world.PassUntil(() => both.All(client => client.Game!.IsActive()));
        // Zero in both cases: the one charm has been taken by the game, or there was none. Only
        // the count after the restart tells them apart.
        Assert.Equal(0, world.States.Read<LuckyCharm.CharmState>(both[0].Pid).charms);
        world.Restart();
        Assert.Equal(charms, world.States.Read<LuckyCharm.CharmState>(both[0].Pid).charms);
    }

    /// <summary>
    /// Lets boosters 0, 1 and 2 run for a minute from now. The state is only returned, so the
    /// caller has to save it within a Change.
    /// </summary>
    private static Boosters.BoostersState Booster(GameWorld world, string pid)
    {
        var state = world.States.Read<Boosters.BoostersState>(pid);
        foreach (var type in new[] { 0, 1, 2 }) state.until[type] = Calendar.Now.ToUnixTimeSeconds() + 60;
        return state;
    }
}
