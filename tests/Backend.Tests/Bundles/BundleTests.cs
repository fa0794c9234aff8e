/*
 * Checks what is offered in bundles, to whom and how often, and what a purchase gives. A test
 * usually writes bundles.json with Sell, makes a guest, reads the offers through Told, Offered or
 * Later and pays through Buy, then compares the answer with what the services hold. The content
 * file is rewritten while the backend runs, and the next request is expected to follow it. One
 * test instead weighs the bundles shipped with the backend against the prices of their parts.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Duzu.Backend.Shop;

namespace Duzu.Backend.Tests;

public sealed class BundleTests : RunningBackend
{
    /// <summary>
    /// Three dollar signs make three braces the placeholder, so that the closing braces of the JSON
    /// can stand as they are.
    /// </summary>
    private static string Thing(string id) => $$$"""{ "assets": { "reward": { "dice": { "id": ["{{{id}}}"] } } } }""";

    /// <summary>
    /// Replaces the whole file with the single bundle "b". The text in rest must be empty or end
    /// with a comma. Each array in items is one part of the bundle, and its entries are
    /// alternatives in order of preference.
    /// </summary>
    private void Sell(string rest, string items) => File.WriteAllText(
        Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, "bundles.json"),
        $$"""{ "bundles": [{ "id": "b", "title": "T", "place": "store", "price": 5, {{rest}} "items": [{{items}}] }] }""");

    private (string, string)[] Form((string Pid, string Token) player) => [("pid", player.Pid), ("access_token", player.Token)];
    /// <summary>
    /// Each call is a login, which may also hand over presents that are still due. With a blank
    /// version the bundles are sent in full; with the current one the inner bundleConfig is null,
    /// so Offered must not pass it.
    /// </summary>
    private async Task<BundleMeta> Told((string Pid, string Token) player, string version = "") =>
        Records.Read<BundleLogin>((await Post($"/user/{player.Pid}/get_v2", [.. Form(player), ("bundleConfigVersion", version)])).Payload["user"]).bundleConfig!;
    private async Task<List<BundlePackData>> Offered((string Pid, string Token) player) => (await Told(player)).bundleConfig!.bundles;
    private async Task<OffersExtended> Later((string Pid, string Token) player) =>
        Records.Read<OffersExtended>((await Post("/user/getUserExtendedInfo", Form(player))).Payload);

    /// <summary>
    /// The order id decides whether this is a new purchase: the same id again is answered anew but
    /// gives nothing twice. Tests that want another purchase need another id.
    /// </summary>
    private Task<(int Code, JSONNode Payload)> Buy((string Pid, string Token) player, string order, params (string Type, string Id)[] chosen) => Post(
        $"/purchase/{player.Pid}/finish", ("access_token", player.Token),
        ("dataString", Records.Write(new PurchaseData { orderId = order, productId = "b", developerPayload = player.Pid })),
        ("bundle_selection", Records.Write(new BundleSelectionContext
        {
            SelectedItems = [.. chosen.Select(item => new CustomBundleSelectedItem { Type = item.Type, ItemId = item.Id })],
        })));

    private bool Has(string pid, string id) => Service<Items>().Has(pid, Catalogue.Shipped.Find("dice", id)!);

    [Fact]
    public async Task In_place_of_what_a_player_has_the_next_thing_is_shown_and_given()
    {
        // Bought cash may bring more; not here.
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, "treasureTrail.json"),
            """{ "when": { "begins": "2020-01-01T00:00:00Z", "hours": 1, "everyDays": 0 }, "tiers": [{ "points": 1, "reward": { "coins": 1 } }] }""");
        Sell("", $"[{Thing("9")}, {Thing("10")}, {{ \"cash\": 70 }}], [{Thing("12")}], [{{ \"coins\": 10 }}]");
        var player = await Guest();
        // What is owned adds up from row to row: with nothing the 9 is shown, with 9 the 10, and
        // with both the 70 cash.
        foreach (var (owned, shown) in new[] { ("", "9"), ("9", "10"), ("10", "70") })
        {
            if (owned.Length > 0) Change(() => Service<Items>().Add(player.Pid, Catalogue.Shipped.Find("dice", owned)!));
            // The client shows the first that is new, which is what the server gives.
            Assert.Contains((await Offered(player)).Single().configItems_[0].Candidates, item => item.GetId() == shown || $"{item.Quantity}" == shown);
        }
        await Buy(player, "one");
        // The guest had 5000 coins and 50 cash. The first part fell through to its last
        // alternative, 70 cash, and the third brought 10 coins.
        Assert.Equal((5010, 120), (Service<Purses>().BalancesOf(player.Pid)!.coins, Service<Purses>().BalancesOf(player.Pid)!.cash));
        Assert.True(Has(player.Pid, "12"));
        // Nothing of it would be new.
        Assert.Empty(await Offered(player));
    }

    [Fact]
    public async Task What_is_better_than_others_begin_is_told_so_beside_all_that_the_player_has()
    {
        Sell("", """[{ "assets": { "reward": { "dice": { "id": ["21"], "level": 2 } } } }]""");
        var player = await Guest();
        await Buy(player, "one");
        Change(() => Service<Items>().Add(player.Pid, Catalogue.Shipped.Find("dice", "12")!));
        // Asked again, as after a crash.
        var dice = Bought((await Buy(player, "one")).Payload)["assets"]["dice"]["questInventory"]["dice"];
        // Die 21 keeps the level 2 it was sold with, and 12 has 1. As 12 was added after the
        // purchase, the repeated answer must come from what the player has now.
        Assert.Equal((2, 1), (dice["21"].Int, dice["12"].Int));
    }

    [Fact]
    public async Task A_slip_in_one_bundle_takes_none_of_the_others_away()
    {
        Sell("", "[{ \"coins\": 10 }]");
        var player = await Guest();
        var good = File.ReadAllText(Path.Combine(folder_, "content", "bundles.json"));
        string Other(string items, string place = "store", string id = "c") =>
            $$"""{ "id": "{{id}}", "title": "T", "place": "{{place}}", "price": 1, "items": [{{items}}] }""";
        // Each of these must cost only itself its place, be it an empty part, coins and cash in
        // one alternative, an unknown place or an id that is already taken.
        foreach (var slip in new[]
        {
            Other("""[{ "fragments": { "reward": { "skuByRarityNumber": { "RARE": 1 }, "grantedFragmentsByRarity": { "RARE": 2 } } } }]"""),
            Other("""[{ "vantor": [{ "album": { "cardPack": { "id": "GOLD" }, "fallback": { "coins": 800 } } }] }]"""),
            Other("[{}]"), Other("[{ \"coins\": 5, \"cash\": 5 }]"), Other("[{ \"coins\": 5 }]", "starter"), Other("[{ \"coins\": 5 }]", "legendary"),
            Other("""[{ "assets": { "reward": { "dice": { "id": ["8", "9"] } } } }]"""), Other("""[{ "perk": { "perks": [4], "days": 7 } }]"""),
            Other("[{ \"lastGame\": true }]"), Other("[{ \"coins\": 5 }]", id: "b"),
        })
        {
            // The text "}] }" occurs only at the end of the good file, so the second bundle lands
            // behind the first. Starting from the good text each time keeps the slips from piling
            // up.
            File.WriteAllText(Path.Combine(folder_, "content", "bundles.json"), good.Replace("}] }", $"}}, {slip}] }}"));
            // The slip stands on both sides only so that a failure names it.
            Assert.Equal((slip, "b"), (slip, string.Join(' ', (await Offered(player)).Select(bundle => bundle.BundleId))));
        }
        // A sound second bundle put in the same way does appear, so it was the slips that kept the
        // others out.
        File.WriteAllText(Path.Combine(folder_, "content", "bundles.json"), good.Replace("}] }", $"}}, {Other("[{ \"coins\": 5 }]")}] }}"));
        Assert.Equal(2, (await Offered(player)).Count);
    }

    [Fact]
    public async Task What_was_chosen_is_given_and_never_less_than_was_paid_for()
    {
        Sell($"\"required\": 2, \"options\": [[{Thing("8")}], [{Thing("9")}], [{Thing("10")}], [{Thing("11")}]],", "[{ \"coins\": 10 }]");
        // Too few choices are filled up from the first options: 11 alone brings 8 as well. A die
        // that isn't an option, 22, and a repeated 9 don't count, so 8 joins the 9.
        foreach (var (chosen, given) in new[]
        {
            (new[] { "10", "11" }, new[] { "10", "11" }), (["11"], ["8", "11"]), (["22", "9", "9"], ["8", "9"]), ([], ["8", "9"]),
        })
        {
            // A new guest for each row, since things already owned would blur what was given. The
            // player's id doubles as an order id that hasn't been used.
            var player = await Guest();
            await Buy(player, player.Pid, [.. chosen.Select(id => ("dice", id))]);
            Assert.Equal(given, new[] { "8", "9", "10", "11", "22" }.Where(id => Has(player.Pid, id)));
        }
    }

    [Fact]
    public async Task An_offer_is_there_for_whom_it_is_meant_and_as_often_as_it_says()
    {
        var player = await Guest();
        // The first window closed an hour ago and opens again only in nine days, so the bundle is
        // gone. The second opens in three hours and is already sent.
        foreach (var (rest, isThere) in new[]
        {
            ("", true), ("\"for\": { \"fromLevel\": 2 },", false), ("\"for\": { \"newForDays\": 2 },", true), ("\"for\": { \"afterDays\": 1 },", false),
            ($"\"when\": {{ \"begins\": \"{Calendar.Now.AddHours(-3):O}\", \"hours\": 2, \"everyDays\": 9 }},", false),
            ($"\"when\": {{ \"begins\": \"{Calendar.Now.AddHours(3):O}\", \"hours\": 48, \"everyDays\": 9 }},", true),
        })
        {
            Sell(rest, "[{ \"coins\": 10 }]");
            Assert.Equal(isThere, (await Offered(player)).Count == 1);
        }
        Sell("\"inAll\": 2, \"perDay\": 1,", "[{ \"coins\": 10 }]");
        foreach (var order in new[] { "", "one", "two" })
        {
            // The second order goes beyond perDay but has been paid for, so it is carried out and
            // counted. Both fall on the same day, which is why the daily and the total count
            // agree.
            if (order.Length > 0) await Buy(player, order);
            var (meta, count) = ((await Told(player)).bundleMeta!.Single(), Service<Orders>().Of(player.Pid)["b"].Count());
            Assert.Equal((count, count), (meta.DailyCount, meta.TotalCount));
        }
        // A bundle that is used up is still sent. It is the client's own check against the counts
        // that holds it back.
        Assert.False((await Offered(player)).Single().IsAvailable((await Told(player)).bundleMeta!.Single()));
        // Who has it isn't sent it again.
        Assert.Null((await Told(player, (await Told(player)).bundleConfig!.bundleConfigVersion)).bundleConfig);
        // Someone who has paid no longer sees an offer for the unpaid, yet the orders under the
        // same bundle id stay counted.
        Sell("\"for\": { \"unpaid\": true },", "[{ \"coins\": 10 }]");
        Assert.Empty(await Offered(player));
        Assert.Equal(2, Service<Orders>().Of(player.Pid)["b"].Count());
    }

    [Fact]
    public async Task Who_has_played_on_somebodys_board_is_offered_it_for_a_while()
    {
        Sell("\"for\": { \"board\": \"3\", \"hours\": 24 },", """[{ "assets": { "reward": { "board": { "id": ["3"] } } } }]""");
        var player = await Guest();
        async Task<JSONNode> Boards() => (await Post("/user/getUserExtendedInfo", Form(player))).Payload["featureBundles"]["boardSelector"];
        foreach (var (board, count) in new[] { ("", 0), ("4", 0), ("3", 1) })
        {
            // The stake has to be taken before the room can be settled. The board goes into the
            // room's name so that each game has its own.
            Change(() => Service<Bets>().Take(board + "room", [player.Pid], 1));
            Change(() => Service<Bets>().Settle(board + "room", [new(player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, false, 0) { Board = board }]));
            Assert.Equal(count, (await Boards()).Count);
        }
        // The 24 hours run from the game on that board, not from a fixed date.
        Assert.InRange((Records.Read<BundlePackData>((await Boards())[0]).Ends - Calendar.Now)!.Value.TotalHours, 23.9, 24);
        // Though its place is the store, the offer is told among featureBundles and not in the
        // list sent at login.
        Assert.Empty(await Offered(player));
        // Owning the board ends the offer before its time is up.
        Change(() => Service<Items>().Add(player.Pid, Catalogue.Shipped.Find("board", "3")!));
        Assert.Equal(0, (await Boards()).Count);
    }

    [Fact]
    public async Task Who_has_run_out_is_told_at_once_and_no_more_often_than_the_offer_says()
    {
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, "bundles.json"), """
            { "frequencies": { "rescue": { "maxCount": 2 } }, "bundles": [{ "id": "b", "title": "T", "place": "rescue", "price": 5, "for": { "coinsBelow": 300, "hours": 24, "everyDays": 3 },
              "items": [[{ "coins": 10 }]] }] }
            """);
        var player = await Guest();
        // Asking is not without effect: an offer that has been told is not told again for the same
        // shortage. Both this request and the one in Later can carry it.
        async Task<string?> Receipt() => Records.Read<OffersExtended>((await Post("/receipt/get", Form(player))).Payload).walletTriggerOffer?.bundleId;
        Assert.Null(await Receipt());
        // Leaves 5000 - 4900 = 100 coins, below the 300 of the offer.
        Change(() => Service<Purses>().Spend(player.Pid, "test", coins: 4900));
        Assert.Equal("b", await Receipt());
        Assert.Null(await Receipt());
        // Who has come to coins meanwhile lacks nothing.
        Change(() => Service<Purses>().Add(player.Pid, "test", coins: 4900));
        Assert.Null((await Later(player)).walletTriggerOffer);
        Change(() => Service<Purses>().Spend(player.Pid, "test", coins: 4900));
        // A new shortage brings the offer a second time, which reaches the maxCount of 2.
        Assert.Equal("b", (await Later(player)).walletTriggerOffer?.bundleId);
        Assert.Null((await Later(player)).walletTriggerOffer);
    }

    [Fact]
    public async Task Presents_come_with_the_purchase_each_by_itself_and_once()
    {
        // The amounts differ in their digits, so the sum shows which presents came: 1 + 20 + 300 =
        // 321.
        Sell("\"gifts\": [[{ \"coins\": 1 }], [{ \"coins\": 20 }], [{ \"coins\": 300 }]],", "[{ \"cash\": 10 }]");
        var player = await Guest();
        Assert.Equal(3, (await Told(player)).bundleMeta!.Single().Rewards!.Count);
        // Whoever asks again hears the same.
        for (var ask = 0; ask < 2; ask++)
        {
            var result = (await Buy(player, "one")).Payload["result"];
            Assert.Equal([1, 20, 300], result["rewards"].Select(present => present["coins"].Int));
            // Coins from presents don't count as purchased; only the 10 cash of the bundle itself
            // does.
            Assert.Equal((0, 10), (result["chipsPurchased"].Int, result["gemPurchased"].Int));
            Assert.Equal(5321, Service<Purses>().BalancesOf(player.Pid)!.coins);
        }
    }

    [Fact]
    public async Task Presents_that_could_not_be_given_come_with_a_later_login_and_once()
    {
        Sell("\"gifts\": [[{ \"coins\": 1 }], [{ \"coins\": 20 }]],", "[{ \"cash\": 10 }]");
        var player = await Guest();
        long Coins() => Service<Purses>().BalancesOf(player.Pid)!.coins;
        // Makes the booking of the 20 coins fail in the database while other bookings go through.
        Change(() => Service<Duzu.Backend.Store.Database>()
            .Execute("CREATE TRIGGER broken BEFORE INSERT ON ledger WHEN NEW.coins = 20 BEGIN SELECT RAISE(ABORT, 'broken'); END"));
        // The repeat must not claim presents that were never given, so neither answer has rewards.
        for (var ask = 0; ask < 2; ask++) Assert.False((await Buy(player, "one")).Payload["result"].Has("rewards"));
        Assert.Single((await Told(player)).bundleMeta!);
        // Even the single coin, which could have been booked, is missing: the presents are given
        // together or not at all.
        Assert.Equal(5000, Coins());
        Change(() => Service<Duzu.Backend.Store.Database>().Execute("DROP TRIGGER broken"));
        // The first login brings 1 + 20 coins, the second nothing more.
        for (var login = 0; login < 2; login++)
        {
            await Told(player);
            Assert.Equal(5021, Coins());
        }
    }

    [Fact]
    public async Task Points_of_a_season_are_among_what_is_sold()
    {
        var player = await Guest();
        // A season opens with a level.
        Change(() => Service<Purses>().Add(player.Pid, "test", xp: 5000));
        async Task<int> Points() => (await Post("/user/tokkarapass/data", Form(player))).Payload["tokkaraPassData"]["PP"].Int;
        Sell("", "[{ \"seasonPoints\": 70 }]");
        Assert.Equal(("eventProgress", "tokkaraPass", 70),
            (await Offered(player)).Single().configItems_.Select(item => (item.Type, item.Param("feature").Text, item.Quantity)).Single());
        // Read before buying, as the purchase is only held to add exactly 70 to whatever is there.
        var before = await Points();
        Assert.Equal(70, Bought((await Buy(player, "one")).Payload)["seasonPoints"].Int);
        Assert.Equal(before + 70, await Points());
    }

    [Fact]
    public async Task Who_lacks_little_of_a_quest_can_buy_the_rest_and_gets_money_when_nothing_is_left()
    {
        void Set(string name, string json) =>
            File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, name + ".json"), json);
        const string task = """{ "deed": "Play", "count": 1000, "reward": { "coins": 1 } }""";
        Set("questHunt", $$"""{ "name": "n", "story": "s", "theme": "", "milestones": [{ "reward": { "coins": 1 }, "passReward": { "coins": 1 }, "tasks": [{{task}}, {{task}}] }] }""");
        // The long span keeps the quest open whenever the test runs, and unlockLevel 0 lets a new
        // guest take part.
        Set("quests", """{ "begins": "2020-01-01T00:00:00Z", "days": 10000, "hours": 240000, "hoursBetween": 0, "unlockLevel": 0, "skips": { "tasks": 1, "cash": [1], "milestone": 1 },"""
            + """ "clip": { "minutes": 1, "pauseMinutes": 1 }, "passPrice": 1, "order": ["questHunt"] }""");
        Sell("\"perDay\": 0,", "[{ \"questMilestone\": true }]");
        var player = await Guest();
        // The quest must have begun for the player, or there would be no milestone to complete.
        Change(() => Service<Duzu.Backend.Quests.WeeklyQuests>().Begin(player.Pid));
        await Buy(player, "one");
        // Both tasks stand at their full count of 1000 without a game having been played.
        Assert.All(Service<Duzu.Backend.Quests.WeeklyQuests>().QuestFor(player.Pid).eventData!["1"][1].Values, done => Assert.Equal(1000, done.Int));
        // A payment may arrive when the tasks have been done otherwise.
        Assert.Equal(25, Bought((await Buy(player, "two")).Payload)["cash"].Int);
    }

    /// <summary>
    /// The parts are worth what the largest packs of money give for a dollar. Whoever has all things already, and gets money for them, pays no more,
    /// either.
    /// </summary>
    [Fact]
    public void Every_bundle_costs_less_than_its_parts()
    {
        using var shipped = typeof(BackendHost).Assembly.GetManifestResourceStream("bundles.json")!;
        var bundles = JsonNode.Parse(shipped, documentOptions: new() { CommentHandling = JsonCommentHandling.Skip })!["bundles"]
            .Deserialize<Bundles.Bundle[]>(JsonSerializerOptions.Web)!;
        var shelf = Service<Shelf>();
        double Dollars(long coins, long cash) => shelf.Dollars(coins, cash);
        // What isn't sold alone, but put together from pieces, counts as the cheapest of its kind.
        bool IsSold(Item thing) => thing.Price.purchaseWithNew is PurchaseType.CASH or PurchaseType.COINS;
        // A thing that isn't sold takes the lowest price among sold ones of its kind and rarity,
        // so the recursion ends after one step. Min throws if there is none, which fails the test
        // rather than counting the thing as worthless.
        double Price(Item thing) => !IsSold(thing)
            ? Catalogue.Shipped.All.Where(other => other.Kind == thing.Kind && other.Rarity == thing.Rarity && IsSold(other)).Min(Price)
            : thing.Price.purchaseWithNew == PurchaseType.CASH ? Dollars(0, thing.Price.amount) : Dollars(thing.Price.amount, 0);
        // The season sells its points for cash.
        var boosters = Service<Boosters.BoosterStock>().Kinds;
        // Ten season points count as one cash, so 70 points are worth 7. A booster counts as the
        // Cash of its kind times the quantity.
        double Worth(Reward reward) =>
            Dollars(reward.ToNode()["coins"].Long,
                reward.ToNode()["cash"].Long + reward.ToNode()["seasonPoints"].Long / 10
                    + reward.ToNode()["boosters"]["reward"].Entries.Sum(kind => boosters[int.Parse(kind.Key)].Cash * kind.Value["quantity"].Long))
                + reward.Things().Sum(Price);
        foreach (var bundle in bundles)
            // What can't be had elsewhere has no other price.
            foreach (var part in new Func<Reward[], Reward>[] { item => item[0], item => item[^1] }.Skip(bundle.Place == "legendary" ? 1 : 0))
            {
                // Takes the cheapest options a player could choose, so that no choice makes a bad
                // deal. With worths 3, 1 and 2 and two required, it is 1 + 2.
                var chosen = (bundle.Options ?? []).Select(option => Worth(part(option))).Order().Take(bundle.Required).Sum();
                Assert.True(bundle.Items.Concat(bundle.Gifts ?? []).Sum(item => Worth(part(item))) + chosen > bundle.Price, bundle.Id);
            }
    }

    [Fact]
    public async Task An_offer_says_what_its_parts_cost_at_least()
    {
        var player = await Guest();
        // The cheaper option counts, 1500 cash and not 3000, so the price told is never more than
        // the choice is worth.
        Sell("\"required\": 1, \"options\": [[{ \"cash\": 3000 }], [{ \"cash\": 1500 }]],", "[{ \"coins\": 150000 }]");
        // Each is the largest pack.
        Assert.Equal(50 + 50, (await Offered(player)).Single().ActualPriceDollar, 2);
        var die = Catalogue.Shipped.All.First(item => item.Kind == "dice" && item.Price.purchaseWithNew == PurchaseType.CASH);
        Sell("", $"[{Thing(die.Id)}], [{{ \"cash\": 1500 }}]");
        // With 1500 cash at 50 dollars, a die for 300 cash is worth 300 * 50 / 1500 = 10, which
        // makes 60. Parts of a dollar are dropped.
        Assert.Equal(Math.Floor(50 + die.Price.amount * 50 / 1500d), (await Offered(player)).Single().ActualPriceDollar, 2);
    }

    [Fact]
    public async Task Small_packs_are_for_who_has_bought_fewer_than_their_limit()
    {
        Sell("", "[{ \"coins\": 10 }]");
        var file = Path.Combine(folder_, "content", "bundles.json");
        string Small(int limit) => $$"""{ "packs": { "coinPacks": ["coins_pack_1"], "cashPacks": [] }, "purchaseLimit": {{limit}} }""";
        // Puts smallPacks in front by opening the object anew and cutting the first brace off the
        // old text, which is read before the file is overwritten.
        File.WriteAllText(file, $$"""{ "smallPacks": { "packsConfig": { "1": {{Small(1)}}, "2": {{Small(3)}} } },{{File.ReadAllText(file)[1..]}}""");
        var (player, told) = (await Guest(), new List<string>());
        // Asks first and then buys, so the rows stand for 0 to 3 purchases. Limit 1 drops out
        // after the first and limit 3 after the third.
        for (var bought = 0; bought < 4; bought++)
        {
            told.Add(string.Join(' ', (await Later(player)).slConfig!.packsConfig.Keys));
            await Buy(player, $"{bought}");
        }
        Assert.Equal(["1 2", "2", "2", ""], told);
    }
}
