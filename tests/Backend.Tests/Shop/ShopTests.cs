/*
 * Tests the shop by writing its shop.json, asking for the offers as a client does, and comparing
 * amounts, purchases and free gifts. Sell must come first in a test, because the expected numbers
 * rest on the packs and gifts that it lays down. Time is bent by choosing when a sale began or
 * when an order was made, not by moving a clock. Two tests start the host again on the same
 * folder, to see what is counted anew and what is remembered.
 */
using Duzu.Backend.Shop;

namespace Duzu.Backend.Tests;

public sealed class ShopTests : RunningBackend
{
    private async Task<StoreLogin> Offers((string Pid, string Token) player) =>
        Records.Read<StoreLogin>((await Post("/receipt/get", ("pid", player.Pid), ("access_token", player.Token))).Payload);

    /// <summary>
    /// Replaces the whole file, so a later call ends the sales of an earlier one. The sales go to
    /// the coins; cash has none.
    /// </summary>
    private void Sell(string sales) => File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, "shop.json"), $$"""
        {
          "coins": {
            "packs": [{ "id": "a", "price": 1, "amount": 1000 }, { "id": "b", "price": 2, "amount": 2400 }, { "id": "c", "price": 10, "amount": 12340 }],
            "sales": [{{sales}}]
          },
          "cash": { "packs": [{ "id": "d", "price": 1, "amount": 20 }], "sales": [] },
          "gifts": { "coins": { "hours": 24, "amounts": [30] }, "cash": { "hours": 6, "amounts": [2] } }
        }
        """);

    [Fact]
    public async Task Packs_say_what_they_hold_more_and_a_sale_adds_to_them_while_it_lasts()
    {
        var player = await Guest();
        Sell("");
        Assert.Equal([("a", 1000L), ("b", 2400), ("c", 12340)],
            (await Offers(player)).viewData!.coinsPacksInfo.Select(pack => (pack.pkgId, pack.grantInfo.basePrice)));

        // It began long ago for an hour each day, and is in the middle of one.
        Sell($$"""{ "percent": 10, "begins": "{{Calendar.Now.AddDays(-3).AddMinutes(-30):O}}", "hours": 1, "everyDays": 1 }""");
        var packs = (await Offers(player)).viewData!;
        // Ten percent more would be 1100, 2640 and 13574, but the packs show 1500, 3000 and 14000:
        // amounts are rounded up generously. The crossed-out number is the plain amount.
        Assert.Equal([(1500L, 1000L), (3000, 2400), (14000, 12340)],
            packs.coinsPacksInfo.Select(pack => (pack.grantInfo.basePrice, pack.grantInfo.discountInfo!.crossPrice)));
        // Half of the hour is left, in milliseconds, with a minute's room for a slow run.
        Assert.InRange(long.Parse(packs.coinsPacksInfo[0].grantInfo.discountInfo!.offerApplied[DiscountInfo.FeatureForCashAndCoinSaleTimer]["timer_delta"]),
            29 * 60_000, 30 * 60_000);
        Assert.Equal((20L, null), (packs.gemsPacksInfo[0].grantInfo.basePrice, packs.gemsPacksInfo[0].grantInfo.discountInfo));

        // Whoever has paid during a sale is given it after, and so is who was at the till by then.
        var end = Calendar.Now.AddHours(-1);
        Sell($$"""{ "percent": 10, "begins": "{{end.AddHours(-1):O}}", "hours": 1, "everyDays": 0 }""");
        player = await Guest();
        await Offers(player);
        // Minutes count from the end of the sale. An order 10 minutes late still gets 14000 and
        // one 20 minutes late gets 12340, unless its id carries the percent, as c+10 does: that
        // holds even after 50.
        foreach (var (id, after, coins) in new[] { ("c", -5, 14000), ("c", 10, 14000), ("c", 20, 12340), ("c+10", 50, 14000) })
            Assert.Equal(coins, Service<Shelf>().Find(new(player.Pid, id, [], end.AddMinutes(after)))!.ToNode()["coins"].Int);
        Assert.Equal((1000L, null),
            ((await Offers(player)).viewData!.coinsPacksInfo[0].grantInfo.basePrice, (await Offers(player)).viewData!.coinsPacksInfo[0].grantInfo.discountInfo));
    }

    [Fact]
    public async Task The_days_coins_follow_the_players_level_and_stay_as_they_were_shown()
    {
        Sell("");
        var (player, veteran) = (await Guest(), await Guest());
        // Adds the least experience of that level to what is there, so a second call goes beyond
        // the level's edge.
        void Reach(int level, string pid) =>
            Service<Database>().Change(() => Service<Purses>().Add(pid, "game", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(level)));
        async Task<JSONNode> Gift(string pid, string token) =>
            (await Post("/user/getUserExtendedInfo", ("pid", pid), ("access_token", token))).Payload["storeRewardMeta"]["coins"];
        long Coins() => Service<PlayerStore>().Find(player.Pid)!.Coins;
        Reach(8, player.Pid);
        var shown = await Gift(player.Pid, player.Token);
        Reach(20, player.Pid);
        var before = Coins();
        // Level 20 is reached between showing and claiming. The claim must still pay the 60 shown
        // at level 8, twice the 30 in the file, and the second one nothing.
        for (var i = 0; i < 2; i++) await Post("/user/claimDailyStoreRewards", ("pid", player.Pid), ("access_token", player.Token), ("assetType", "coins"));
        Assert.Equal((60, 60), (shown["qty"].Long, Coins() - before));
        // What is free doesn't outgrow what is sold.
        Reach(40, veteran.Pid);
        // Level 40 brings 80, not much above the 60 of level 8: the growth has a limit.
        Assert.Equal(80, (await Gift(veteran.Pid, veteran.Token))["qty"].Long);
    }

    [Fact]
    public async Task What_many_have_bought_says_so_from_the_next_day()
    {
        Sell("");
        var player = await Guest();
        string Tags() => Service<Shelf>().Tags.version;
        Assert.Equal("c,", Tags());
        // One order below the mark and one pack right on it: 19 don't count as many, 20 do.
        foreach (var (pack, times) in new[] { ("a", 19), ("b", 20) })
            for (var i = 0; i < times; i++)
                Service<Database>().Change(() => Service<Database>()
                    .Execute("INSERT INTO orders (id, pid, pack, granted, at) VALUES ($id, $pid, $pack, '', $now)", ("$id", $"{pack}{i}"), ("$pid", player.Pid),
                        ("$pack", pack), ("$now", ServerTime.Now.ToUnixTimeMilliseconds())));
        // The new host looks at the orders afresh, in place of waiting for a day to pass. Tags
        // asks for the service at each call and so reads from the new one.
        await host_.DisposeAsync();
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
        Assert.Equal("c,,b", Tags());
    }

    [Fact]
    public async Task Somebodys_first_pack_holds_more_and_there_is_only_one()
    {
        Sell("");
        var shop = Path.Combine(folder_, "content", "shop.json");
        // Replaces the text in both places, for coins and for cash, and relies on the empty sales
        // that Sell("") has just written.
        File.WriteAllText(shop, File.ReadAllText(shop).Replace("\"sales\": []", "\"sales\": [], \"first\": 50"));
        var player = await Guest();
        var first = (await Offers(player)).viewData!.gemsPacksInfo[0];
        Assert.Equal((30L, 20L), (first.grantInfo.basePrice, first.grantInfo.discountInfo!.crossPrice));
        async Task<long> Buy(string order) =>
            Bought((await Post($"/purchase/{player.Pid}/finish", ("access_token", player.Token),
                ("dataString", Records.Write(new PurchaseData { orderId = order, productId = first.pkgId, developerPayload = player.Pid })))).Payload)["cash"].Long;
        // Evaluated from left to right. Order "one" finished again hears its 30 once more, though
        // it is no longer the first; the new order "two" gets the plain 20.
        Assert.Equal((30, 30, 20), (await Buy("one"), await Buy("one"), await Buy("two")));
        Assert.Equal(20, (await Offers(player)).viewData!.gemsPacksInfo[0].grantInfo.basePrice);
    }

    [Fact]
    public async Task Each_gift_is_there_once_in_its_time_also_after_a_restart()
    {
        Sell("");
        var player = await Guest();
        (string, string)[] form = [("pid", player.Pid), ("access_token", player.Token)];
        Task<(int Code, JSONNode Payload)> Claim(string currency, string request) =>
            Post("/user/claimDailyStoreRewards", [.. form, ("assetType", currency), ("request_id", request)]);
        var taken = await Claim("coins", "one");
        Assert.Equal(30, taken.Payload["reward"]["coins"].Int);
        // The other one is still there.
        var gifts = Records.Read<StoreRewardMeta>(taken.Payload["storeMeta"]);
        // False means taken and true means still to be had, so claiming coins has left the cash
        // gift alone.
        Assert.Equal((false, true, StoreRewardType.FREE), (gifts.Coin.ClaimStatus, gifts.Cash.ClaimStatus, gifts.RewardType));
        Assert.InRange(gifts.Coin.CooldownTime, 0, 24 * 3_600_000);

        await host_.DisposeAsync();
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
        // The same request id gets its old answer even from a new host; a new id on the next line
        // finds the gift taken.
        Assert.Equal(taken.Payload.ToString(), (await Claim("coins", "one")).Payload.ToString());
        Assert.False((await Claim("coins", "two")).Payload.Has("reward"));
        Assert.Equal(2, (await Claim("cash", "three")).Payload["reward"]["cash"].Int);
        var user = (await Post($"/user/{player.Pid}/get_v2", form)).Payload["user"];
        // 5000 + 30 coins and 50 + 2 cash: the repeated claim was answered but not paid again.
        Assert.Equal((5030, 52), (user["chips_free"].Int, user["gems"].Int));
    }
}
