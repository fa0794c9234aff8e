/*
 * Tests ladders of rewards, whose steps are free, sold or given for clips and are climbed in order
 * while an event runs. Each test writes ladders.json with a start that lies some hours back, and
 * moves the clock on by writing it again with another start. Players see a ladder through Ladders,
 * take steps through Claim and pay through the purchase path. The balance then shows what was
 * given, against the 5000 coins and 50 cash that a guest begins with.
 */
namespace Duzu.Backend.Tests;

public sealed class LadderTests : RunningBackend
{
    private const string Sale = "/user/ladderSale/rewardCollect", Starter = "/user/starterLadderSale/rewardCollect";

    /// <summary>
    /// Sets up two ladders: one that comes every day for two hours, with a free step and two that are sold, and one for newcomers, with a clip.
    /// </summary>
    private void SetLadder(double hoursAgo) => File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, "ladders.json"), $$"""
        { "ladder_sale": { "when": {{Calendar.When(hoursAgo: hoursAgo, hours: 2, everyDays: 1)}}, "editions": [{ "tiers": [
          { "rewards": [[{ "coins": 1 }]] }, { "rewards": [[{ "coins": 10 }]], "price": [79, 1] }, { "rewards": [[{ "coins": 100 }]], "price": [159, 2] } ] }] },
          "starter_ladder": { "newForDays": 1, "editions": [{ "tiers": [{ "rewards": [[{ "coins": 5 }], [{ "coins": 2 }]], "clips": 1 }] }] } }
        """);

    /// <summary>
    /// Sends the version of the ladder that the device has already. With an empty one the answer
    /// holds the whole config, and with the current one it leaves it out.
    /// </summary>
    private async Task<LadderLogin> Ladders((string Pid, string Token) player, string version = "") =>
        Records.Read<LadderLogin>((await Post("/user/getUserExtendedInfo", ("pid", player.Pid), ("access_token", player.Token),
            ("ladderSaleConfigVersion", version))).Payload);

    [Fact]
    public async Task Each_step_is_taken_once_in_its_turn_and_what_was_paid_for_comes_even_late()
    {
        var player = await Guest();
        async Task<LadderPayload?> Ladder() => (await Ladders(player)).ladderSaleClientPayload;
        Task<bool> Collect(string time, int tier) => Claim(player, Sale, time, tier);
        async Task<JSONNode> Buy(string order, string pack) =>
            (await Post($"/purchase/{player.Pid}/finish", ("access_token", player.Token), ("dataString", Records.Write(new PurchaseData
            {
                orderId = order, productId = pack, developerPayload = player.Pid,
            })))).Payload["result"];
        // Leaves out the 5000 coins of a new guest, so that it counts just what the ladder gave.
        long Coins() => Service<Purses>().BalancesOf(player.Pid)!.coins - 5000;

        SetLadder(1);
        var first = (await Ladder())!;
        // What is taken already isn't given again; the device only learns where the player stands.
        foreach (var (tier, works) in new[] { (1, false), (0, true), (0, true), (1, false), (-1, false) })
            Assert.Equal(works, await Collect(first.eventTimerData!.eventId, tier));
        // Step 0 was claimed twice with success but gave its one coin once. Step 1 is for sale and
        // couldn't be claimed, neither before nor after it.
        Assert.Equal((1, 1), ((await Ladder())!.progressPointer, Coins()));
        // Paid twice, by two devices: given twice, climbed once. An answer that was lost is the same again.
        string Pack(int tier) => first.config!.TierRewards[$"{tier}"].IapPack!.pkgId;
        // Two different orders for the same step, the second of them sent twice.
        foreach (var order in new[] { "one", "two", "two" })
        {
            var bought = (await Buy(order, Pack(1)))["ladderSaleIap"];
            Assert.Equal((2, 10), (bought["tierId"].Int, bought["rewardsGrant"]["coins"].Int));
        }
        // 1 + 10 + 10 = 21: both paid orders count and the repeated one doesn't. The player stands
        // at step 2, not 3.
        Assert.Equal((2, 21), ((await Ladder())!.progressPointer, Coins()));
        Assert.Null((await Ladders(player, (await Ladder())!.version!)).ladderSaleClientPayload!.config);

        // On the next day it begins at its foot, and last day's order is still owed.
        SetLadder(25);
        // It began 25 hours ago and comes every 24, so the second round has been running for an
        // hour.
        Assert.Equal(0, (await Ladder())!.progressPointer);
        // Pack still reads the config of the first round, so this pays for a step of a ladder that
        // is over.
        var late = await Buy("three", Pack(2));
        Assert.Equal((false, 100), (late.Has("ladderSaleIap"), late["chipsPurchased"].Int));
        // The 100 coins are added to the 21, but the player's place on the new ladder doesn't
        // move.
        Assert.Equal((0, 121), ((await Ladder())!.progressPointer, Coins()));
        Assert.False(await Collect(first.eventTimerData!.eventId, 0));
        // The new round has an id of its own; the old one was refused a line before.
        Assert.True(await Collect((await Ladder())!.eventTimerData!.eventId, 0));
        // After 27 hours the second round has been over for an hour, and the third is 21 hours
        // away.
        SetLadder(27);
        // The next one is told of before it begins.
        Assert.True((await Ladder())!.eventTimerData!.time.start_time > 0);
        Assert.False(await Collect(first.eventTimerData!.eventId, 1));
    }

    /// <summary>Players who are there a day before a ladder begins needn't come again when it does.</summary>
    [Fact]
    public async Task A_ladder_that_was_announced_comes_as_it_was_told()
    {
        // 160 of the 168 hours of a week have gone by, so the next ladder begins in 8 hours and is
        // only announced.
        var when = Calendar.When(hoursAgo: 160, hours: 2, everyDays: 7);
        // The last character of a theme sets what its paid step gives: theme2 gives 200 coins and
        // theme3 gives 300.
        void Write(params string[] themes) => File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, "ladders.json"), $$"""
            { "ladder_sale": { "when": {{when}}, "editions": [{{string.Join(", ", themes.Select(theme =>
                $$"""{ "theme": "{{theme}}", "tiers": [{ "rewards": [[{ "coins": 1 }]] }, { "rewards": [[{ "coins": {{theme[^1]}}00 }]], "price": [79, 1] }] }"""))}}] } }
            """);
        Write("theme1", "theme2");
        var player = await Guest();
        var told = (await Ladders(player)).ladderSaleClientPayload!.config!.TierRewards["1"];
        // Puts another edition where the announced one was. By its place in the list, the next
        // ladder would now be theme3.
        Write("theme1", "theme3", "theme2");
        var bought = await Post($"/purchase/{player.Pid}/finish", ("access_token", player.Token), ("dataString", Records.Write(new PurchaseData
        {
            orderId = "one", productId = told.IapPack!.pkgId, developerPayload = player.Pid,
        })));
        // The player was told of 200 and gets 200, so 5000 becomes 5200. By place it would have
        // been 5300.
        Assert.Equal((200, 5200), (told.reward["coins"].Int, Service<Purses>().BalancesOf(player.Pid)!.coins));
    }

    [Fact]
    public async Task Free_steps_behind_a_paid_one_come_by_themselves_when_the_time_is_over()
    {
        void Begin(double hoursAgo) => File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, "ladders.json"), $$"""
            { "ladder_sale": { "when": {{Calendar.When(hoursAgo, hours: 2, everyDays: 1)}}, "editions": [{ "tiers": [
              { "rewards": [[{ "coins": 1 }]] }, { "rewards": [[{ "coins": 10 }]], "price": [79, 1] }, { "rewards": [[{ "coins": 100 }]] },
              { "rewards": [[{ "coins": 1000 }]] }, { "rewards": [[{ "cash": 7 }]], "clips": 1 }, { "rewards": [[{ "cash": 7 }]] } ] }] } }
            """);
        Begin(1);
        var (payer, other) = (await Guest(), await Guest());
        var id = (await Ladders(payer)).ladderSaleClientPayload!.eventTimerData!.eventId;
        // Both take the free first step, but only the payer goes on to buy the second.
        foreach (var player in new[] { payer, other }) Assert.True(await Claim(player, Sale, id, 0));
        await Post($"/purchase/{payer.Pid}/finish", ("access_token", payer.Token), ("dataString", Records.Write(new PurchaseData
        {
            orderId = "one", productId = $"{id}.1", developerPayload = payer.Pid,
        })));
        // Gives coins and cash beyond a guest's first balance, and the number of notices in the
        // answer. The call comes before the balance is read, so what it hands out is already
        // counted.
        async Task<(long, long, int)> Purse((string Pid, string Token) player)
        {
            var seen = (await Post("/receipt/get", ("pid", player.Pid), ("access_token", player.Token))).Payload["purchaseNotifyData"].Count;
            return Service<Purses>().BalancesOf(player.Pid) is { } purse ? (purse.coins - 5000, purse.cash - 50, seen) : default;
        }
        Assert.Equal((11, 0, 0), await Purse(payer));
        // Two hours after its end, and when the next one has begun.
        foreach (var hours in new[] { 4, 25 })
        {
            Begin(hours);
            await Purse(payer);
            // The payer gets the free steps behind the paid one: 11 + 100 + 1000 = 1111. It stops
            // at the step that takes a clip, so the free cash behind that doesn't come either. The
            // other player stands before a step that is sold and gets nothing more. The call just
            // above makes this the payer's second look, which mustn't add anything.
            Assert.Equal(((1111, 0, 1), (1, 0, 0)), (await Purse(payer), await Purse(other)));
        }
        Assert.Equal(0, (await Ladders(payer)).ladderSaleClientPayload!.progressPointer);
    }

    /// <summary>Somebody has taken the first step, which is free, and paid for the second.</summary>
    [Theory]
    [InlineData("A B* C D")]
    [InlineData("E A B* C D")]
    [InlineData("B C D")]
    [InlineData("")]
    public async Task Whoever_climbs_goes_on_as_it_was_until_it_ends_and_has_each_step_once(string changed)
    {
        // Two starts for the same ladder: with the first it has an hour to go, and with the second
        // it ended two hours ago.
        var (now, before) = (Calendar.When(hoursAgo: 1, hours: 2, everyDays: 1), Calendar.When(hoursAgo: 4, hours: 2, everyDays: 1));
        // A letter is a step with ten times the coins of the letter before: A gives 1, B 10, C
        // 100, D 1000 and E 10,000. A star puts a price on it. Without steps the file holds no
        // ladder.
        void Set(string steps, string when) => File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, "ladders.json"),
            steps.Length == 0 ? "{}" : $$"""
                { "ladder_sale": { "when": {{when}}, "editions": [{ "tiers": [{{string.Join(", ", steps.Split(' ').Select(step =>
                    $$"""{ "rewards": [[{ "coins": {{Math.Pow(10, step[0] - 'A')}} }]]{{(step.EndsWith('*') ? ", \"price\": [79, 1]" : "")}} }"""))}}] }] } }
                """);
        Set("A B* C D", now);
        var (player, other) = (await Guest(), await Guest());
        long Coins() => Service<Purses>().BalancesOf(player.Pid)!.coins - 5000;
        var id = (await Ladders(player)).ladderSaleClientPayload!.eventTimerData!.eventId;
        // The other player looks at the ladder but takes no step, and so isn't bound to it when it
        // changes.
        await Ladders(other);
        Assert.True(await Claim(player, Sale, id, 0));
        await Post($"/purchase/{player.Pid}/finish", ("access_token", player.Token), ("dataString", Records.Write(new PurchaseData
        {
            orderId = "one", productId = $"{id}.1", developerPayload = player.Pid,
        })));
        Set(changed, now);
        Assert.Equal(2, (await Ladders(player)).ladderSaleClientPayload!.progressPointer);
        // Who hasn't begun sees the ladder as it is now, with five steps for "E A B* C D", or none
        // if it was taken away.
        Assert.Equal(changed.Split(' ', StringSplitOptions.RemoveEmptyEntries).Length, (await Ladders(other)).ladderSaleClientPayload?.config!.TierRewards.Count ?? 0);
        // Step 2 is still C for the one who climbs, although in "E A B* C D" that place now
        // belongs to B.
        Assert.True(await Claim(player, Sale, id, 2));
        // 1 + 10 + 100, from A, B and C of the ladder as it was at the start.
        Assert.Equal(111, Coins());
        // Ends the ladder, with steps that would each show up as 10,000 coins if they were taken
        // for the old ones.
        Set("E E E E E E", before);
        for (var login = 0; login < 2; login++) await Ladders(player);
        // D comes by itself after the end and adds 1000. The second login doesn't add it again.
        Assert.Equal(1111, Coins());
    }

    /// <summary>
    /// True for code 0, which a step that was already taken also gets while its event runs, so
    /// tests look at the balance as well.
    /// </summary>
    private async Task<bool> Claim((string Pid, string Token) player, string path, string time, int tier) =>
        (await Post(path, ("pid", player.Pid), ("access_token", player.Token), ("tierId", $"{tier}"), ("eventId", time))).Code == 0;

    [Fact]
    public async Task A_step_that_takes_a_clip_is_not_free_before_it()
    {
        SetLadder(1);
        var player = await Guest();
        var id = (await Ladders(player)).starterLadderPayload!.eventTimerData!.eventId;
        // The step costs no money, but its one clip hasn't been watched yet.
        Assert.False(await Claim(player, Starter, id, 0));
        // The clip names both event and step, so that it can be counted for this step of this
        // ladder.
        var clip = WatchedClip.Of(player.Pid, player.Token, "1", Calendar.Now.ToUnixTimeSeconds(), new Dictionary<string, string>
        {
            ["placementId"] = "ladder_sale_watch_ads", ["guid"] = "one", ["eventId"] = id, ["tierId"] = "0",
        });
        Assert.Equal(0, (await Post("/payment/ClientOfferWallReward",
            [("pid", player.Pid), ("access_token", player.Token), .. Records.ToNode(clip).Entries.Select(field => (field.Key, field.Value.Text))])).Code);
        // The clip is counted but doesn't give the reward by itself; the player still has to claim
        // the step.
        Assert.Equal(1, (await Ladders(player)).starterLadderPayload!.tierAdProgress);
        Assert.True(await Claim(player, Starter, id, 0));
        // The step holds two rewards, 5 and 2 coins, and both are given.
        Assert.Equal(5007, Service<Purses>().BalancesOf(player.Pid)!.coins);
    }
}
