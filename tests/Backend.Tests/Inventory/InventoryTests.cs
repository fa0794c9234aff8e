/*
 * Plays through what a player can own, borrow, piece together, upgrade and wear, mostly by the
 * calls that a client makes. NewPlayer comes first in each test, because it sets the player_ that
 * Ask, Login and Coins use. The helpers build the forms, and the tests compare answer codes, the
 * user record of a new login and the balance in the store. Where time has to pass or pieces have
 * to be there already, a test changes the database or calls a service inside Change instead. Some
 * tests write files into the content folder to publish other prices or costs.
 */
namespace Duzu.Backend.Tests;

public sealed class InventoryTests : RunningBackend
{
    /// <summary>
    /// Codes of answers: 0 is success, Refused is for what the player may not do, NotEnough for a
    /// balance that is too small.
    /// </summary>
    private const int Refused = 1, NotEnough = 12;
    /// <summary>
    /// Empty until NewPlayer has run; whatever asks before that sends no pid and no token.
    /// </summary>
    private (string Pid, string Token) player_;

    /// <summary>
    /// Puts the player's pid and token in front of the form, so the tests name only what matters to
    /// them.
    /// </summary>
    private Task<(int Code, JSONNode Payload)> Ask(string path, params (string, string)[] form) =>
        Post(path, [("pid", player_.Pid), ("access_token", player_.Token), .. form]);
    /// <summary>Asks a path about a thing, in all the fields by which calls name one.</summary>
    private Task<(int Code, JSONNode Payload)> With(string path, string kind, string id) =>
        Ask(path, ("assetType", kind), ("assetName", kind), ("collectible_type", kind), ("assetId", id), ("collectible_id", id));
    /// <summary>
    /// The same path serves several kinds of purchase: purchaseItem 3 borrows a thing, and 2 in
    /// BuyFragments buys pieces of it.
    /// </summary>
    private Task<(int Code, JSONNode Payload)> Rent(string kind, string id) =>
        Ask("/payment/purchaseWithGameCurrencyNew", ("purchaseItem", "3"), ("assetType", kind), ("assetId", id), ("rentSource", "Store"));
    private Task<(int Code, JSONNode Payload)> BuyFragments(string kind, string id) =>
        Ask("/payment/purchaseWithGameCurrencyNew", ("purchaseItem", "2"), ("assetType", kind), ("assetId", id));
    /// <summary>
    /// Reports a clip as watched and gives back the code of the answer. Each call makes a new guid,
    /// so that two clips for the same thing count as two and not as one that was sent again.
    /// </summary>
    private async Task<int> Watch(string placement, string kind, string id)
    {
        var clip = WatchedClip.Of(player_.Pid, player_.Token, "1", 1, new Dictionary<string, string>
        {
            ["placementId"] = placement, ["guid"] = $"{Guid.NewGuid()}", ["packId"] = id, ["AssetType"] = kind,
        });
        // The clip is turned into a node and its entries into form fields, so that it's sent in
        // the shape in which a client reports it.
        return (await Ask("/payment/ClientOfferWallReward", [.. Records.ToNode(clip).Entries.Select(field => (field.Key, field.Value.Text))])).Code;
    }
    /// <summary>
    /// Logs in anew each time, so it shows what the backend holds now. A login can also change
    /// things: it's where something is lent to the player.
    /// </summary>
    private async Task<JSONNode> Login() => (await Ask($"/user/{player_.Pid}/get_v2")).Payload["user"];
    /// <summary>
    /// Read from the store and not from an answer, so a wrong number in an answer can't hide a
    /// wrong payment.
    /// </summary>
    private long Coins => Service<PlayerStore>().Find(player_.Pid)!.Coins;

    /// <summary>
    /// Starts a second host over the same folder, so what is there afterwards came from disk.
    /// Services that were taken from the old host mustn't be used after this.
    /// </summary>
    private async Task Restart()
    {
        await host_.DisposeAsync();
        host_ = await BackendHost.Start(new(folder_, Ports.Take()));
    }

    /// <summary>
    /// The coins and cash are added to what a guest begins with. Tests therefore remember Coins
    /// before they act and compare the difference, not a fixed sum.
    /// </summary>
    private async Task NewPlayer(long coins = 100_000, long cash = 1000)
    {
        player_ = await Guest();
        Change(() => Service<Purses>().Add(player_.Pid, "test", coins, cash));
    }

    [Fact]
    public async Task What_was_bought_once_is_paid_once_used_and_still_there_after_a_restart()
    {
        await NewPlayer();
        var before = Coins;
        (string, string)[] die = [("assetType", "dice"), ("assetId", "2"), ("price", "2400"), ("request_id", "tap")];
        // The answer was lost, and the player taps again in another window.
        await Ask("/inventory/purchase", die);
        // Both calls carry the request_id "tap", so the second is answered like the first instead
        // of being refused as a purchase of something already owned.
        Assert.Equal(1, (await Ask("/inventory/purchase", die)).Payload["questInventory"]["dice"]["2"].Int);
        // Without a request_id this is a new purchase, and the die is there already.
        Assert.Equal(Refused, (await With("/inventory/purchase", "dice", "2")).Code);
        Assert.Equal("2", (await With("/user/changeQuestAsset", "dice", "2")).Payload["assetId"].Text);
        await Restart();
        var user = await Login();
        // 2400 is gone once, although the purchase was sent twice, and the die is still owned and
        // in use.
        Assert.Equal((before - 2400, "2", 1), (Coins, user["questAssetUsed"]["dice"].Text, user["questInventory"]["dice"]["2"].Int));
    }

    /// <summary>
    /// Clients fetch the records of prices with the next login. Until then, and when the records are damaged, they show the price from before.
    /// </summary>
    [Theory]
    [InlineData(false, true, 900)]
    [InlineData(false, false, 2400)]
    [InlineData(true, true, 2400)]
    public async Task A_thing_is_sold_at_the_price_that_was_published(bool isDamaged, bool comesAgain, int price)
    {
        await NewPlayer();
        // This login comes before the new price is published, so the player is known to have seen
        // the old one. Without a further login the old price of 2400 stays theirs.
        await Login();
        var records = LaterItems.Read("DiceConfiguration");
        // Lowers die 2 from 2400 to 900 in a copy of the records; all else in them stays the same.
        records["DicePacks"].Single(pack => pack["assetId"].Text == "2")["purchaseInfo"]["amount"] = 900;
        // The folder's name is the version, and it must be the same 77 that versions.json names
        // below. A damaged bundle has a proper manifest, but its records are a lone brace that
        // can't be parsed.
        var folder = Directory.CreateDirectory(Path.Combine(folder_, "content/assets/bundles/Android/configuration/diceconfiguration/77"));
        File.WriteAllBytes(Path.Combine(folder.FullName, "diceconfiguration"), ShippedBundles.Zip(
        [
            ("manifest.json", """{"assets":[{"name":"DiceConfiguration.asset","type":"DiceConfiguration","file":"dice"}]}"""u8.ToArray()),
            ("dice", System.Text.Encoding.UTF8.GetBytes(isDamaged ? "{" : records.ToString())),
        ]));
        File.WriteAllText(Path.Combine(folder_, "content/versions.json"), """{ "diceConfigurationVersion": "77" }""");
        // The login tells of version 77 even when its records are damaged; that case differs only
        // in the price, which stays at 2400.
        if (comesAgain) Assert.Equal("77", (await Login())["tolvi_config_versions"]["diceConfigurationVersion"].Text);
        var before = Coins;
        Task<(int Code, JSONNode)> Buy(int seen) => Ask("/inventory/purchase", ("assetType", "dice"), ("assetId", "2"), ("price", $"{seen}"));
        // The client sends the price that it showed. 1000 is neither the old nor the new one and
        // is refused, and then the right one is taken.
        Assert.Equal((Refused, 0), ((await Buy(1000)).Code, (await Buy(price)).Code));
        // One payment shows that the refused try cost nothing.
        Assert.Equal(before - price, Coins);
    }

    /// <summary>A client keeps the records that it has fetched until it's told of others.</summary>
    [Fact]
    public async Task Whoever_has_seen_a_published_price_is_led_back_from_it()
    {
        await NewPlayer();
        var file = Path.Combine(Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName, "versions.json");
        string[] keys = ["diceConfigurationVersion", "frameConfigurationVersion", "boardConfigurationVersion", "pawnConfigurationVersion",
            "trailConfigurationVersion", "emojiPackConfigurationVersion"];
        // Publishes version 77 for all six kinds of records, without any records to go with it.
        File.WriteAllText(file, $"{{ {string.Join(", ", keys.Select(key => $"\"{key}\": \"77\""))} }}");
        var published = (await Login())["tolvi_config_versions"];
        File.Delete(file);
        var now = published;
        // The backend may take a while to see that the file is gone, so this asks again every 100
        // ms, up to 600 times, which is at least a minute. It ends early once the first key has
        // changed.
        for (var look = 0; look < 600 && now[keys[0]].Text == "77"; look++)
        {
            await Task.Delay(100);
            now = (await Login())["tolvi_config_versions"];
        }
        // An empty version wouldn't do, since a client that holds 77 must be told of another one
        // to let go of it. Each key is looked at, because the loop waited for the first alone.
        Assert.All(keys, key => Assert.Equal(("77", true), (published[key].Text, now[key].Text is { Length: > 0 } version && version != "77")));
    }

    [Fact]
    public async Task A_refusal_leaves_everything_as_it_was()
    {
        // Nothing is added, so the player has just what a guest begins with, which is too little
        // for die 23.
        await NewPlayer(coins: 0, cash: 0);
        var before = await Login();
        // Each row is a path, a thing and the code it must bring. Die 23 is for sale but too dear,
        // 13 is made from pieces and can't be bought whole, 22 can't be upgraded by who doesn't
        // have it, and an id that isn't known gives 2. Path and id stand on both sides of the
        // comparison so that a failure names its row.
        foreach (var (path, kind, id, code) in new[]
        {
            ("/inventory/purchase", "dice", "23", NotEnough), ("/inventory/purchase", "dice", "24", Refused),
            ("/inventory/purchase", "dice", "default", Refused), ("/inventory/purchase", "emoji", "7", Refused),
            ("/inventory/purchase", "dice", "13", Refused), ("/inventory/purchase", "dice", "nosuch", 2), ("/user/changeQuestAsset", "dice", "23", Refused),
            ("/user/completeCollectible", "dice", "13", Refused), ("/user/completeCollectible", "dice", "23", Refused),
            ("/user/assetUpgrade", "dice", "22", Refused),
            ("/user/assetUpgrade", "dice", "default", Refused),
        }) Assert.Equal((path, id, code), (path, id, (await With(path, kind, id)).Code));
        Assert.Equal((Refused, Refused), ((await Rent("dice", "1")).Code, (await BuyFragments("dice", "1")).Code));
        Assert.Equal(Refused, (await Ask("/user/updateEmojiDeck", ("assetId", "14"), ("assetToReplace", "1"))).Code);
        var after = await Login();
        // Compared as text, so any change inside these parts counts, such as an entry that was
        // added with a zero.
        foreach (var key in new[] { "questInventory", "fragmentAssetProgress", "questAssetUsed", "ltvAssetUsed", "emojiData", "chips_free" })
            Assert.Equal(before[key].ToString(), after[key].ToString());
    }

    [Fact]
    public async Task Fragments_make_a_thing_and_make_it_better()
    {
        await NewPlayer();
        var (items, royal, cactus) = (Service<Items>(), Catalogue.Shipped.Find("dice", "22")!, Catalogue.Shipped.Find("dice", "13")!);
        Change(() =>
        {
            // Twelve pieces are two more than the die takes: completing it uses 10 and leaves the
            // 2 that are checked below.
            items.AddFragments(player_.Pid, cactus, 12);
            items.Add(player_.Pid, royal);
            // Die 22 is owned at level 1, and 30 pieces are what its next two levels take
            // together.
            items.AddFragments(player_.Pid, royal, 30);
        });
        var whole = (await With("/user/completeCollectible", "dice", "13")).Payload;
        Assert.Equal((1, 2), (whole["questInventory"]["dice"]["13"].Int, whole["fragmentAssetProgress"]["dice"]["13"].Int));

        var before = Coins;
        await With("/user/assetUpgrade", "dice", "22");
        var better = (await With("/user/assetUpgrade", "dice", "22")).Payload;
        // From level 1 to 3 in two upgrades, with no pieces left and 7500 coins paid for both.
        Assert.Equal((3, 0, before - 7500), (better["questInventory"]["dice"]["22"].Int, better["fragmentAssetProgress"]["dice"]["22"].Int, Coins));
        // With its pieces used up, the die goes no further.
        Assert.Equal(Refused, (await With("/user/assetUpgrade", "dice", "22")).Code);
    }

    [Fact]
    public async Task What_is_sold_better_than_others_begin_comes_like_that_and_takes_nothing_from_who_is_further()
    {
        await NewPlayer();
        // A gift of die 22 that begins at level 2 instead of 1.
        var (better, items) = (Reward.Parse("""{ "assets": { "reward": { "dice": { "id": ["22"], "level": 2 } } } }"""), Service<Items>());
        int Level() => items.Levels(player_.Pid)["dice"]["22"];
        Service<Grants>().Give(player_.Pid, "test", better);
        Assert.Equal(2, Level());
        // Lifts the die to level 3, so that the same gift now lies below what the player has.
        Change(() => items.Raise(player_.Pid, Catalogue.Shipped.Find("dice", "22")!));
        Service<Grants>().Give(player_.Pid, "test", better);
        // Still 3: the gift neither sets the level back to 2 nor adds to it.
        Assert.Equal(3, Level());
    }

    [Fact]
    public async Task Where_it_costs_something_to_put_a_thing_together_whoever_cannot_pay_keeps_the_pieces()
    {
        var content = Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName;
        // Both files are needed here: this one switches to a claim cost of 2, and upgrades.json
        // sets the price for level 1 of die 13 to a million coins. They're written before the
        // player comes.
        File.WriteAllText(Path.Combine(content, "inventory.experiments.json"), """{"duzu_chest_claim_cost":2}""");
        File.WriteAllText(Path.Combine(content, "upgrades.json"),
            """{"assetGroup":{"dice":{"grown":["13"]}},"maxLevelInfo":{"dice":{"grown":1}},"costInfo":{"dice":{"grown":{"1":{"purchaseWith":"coins","quantity":1000000}}}},"fragmentReq":{}}""");
        await NewPlayer();
        var (items, cactus, before) = (Service<Items>(), Catalogue.Shipped.Find("dice", "13")!, Coins);
        // Gives just as many pieces as the die takes, so any that were lost in the failed try
        // would be missed in the next one.
        Change(() => items.AddFragments(player_.Pid, cactus, cactus.Price.amount));
        // Code and balance are compared together: the refusal must come before anything is taken.
        Assert.Equal((NotEnough, before), ((await With("/user/completeCollectible", "dice", "13")).Code, Coins));
        Change(() => Service<Purses>().Add(player_.Pid, "test", coins: 1_000_000));
        // No pieces were added since the refusal, so success proves that they were kept. The
        // million that was added is spent again, which brings the balance back to what it was
        // before.
        Assert.Equal((1, before), ((await With("/user/completeCollectible", "dice", "13")).Payload["questInventory"]["dice"]["13"].Int, Coins));
    }

    [Fact]
    public async Task What_was_borrowed_goes_back_by_itself_and_the_player_has_their_own_again()
    {
        await NewPlayer();
        // The player wears a die of their own first, so that there's something to go back to when
        // the loan ends.
        await With("/inventory/purchase", "dice", "2");
        await With("/user/changeQuestAsset", "dice", "2");
        Assert.True((await Rent("dice", "23")).Payload["status"].Bool);
        await With("/user/changeQuestAsset", "dice", "23");
        var user = await Login();
        // The two looks are kept apart: questAssetUsed still names the player's own die while
        // ltvAssetUsed names the borrowed one.
        Assert.Equal(("2", "23"), (user["questAssetUsed"]["dice"].Text, user["ltvAssetUsed"]["dice"].Text));
        // Milliseconds left of a day, which has 86,400,000. The lower bound leaves 400 seconds for
        // the test to get here.
        Assert.InRange(user["rentItemData"]["rentedItems"]["dice"]["23"].Long, 86_000_000, 86_400_000);

        // Ends the loan by moving its end to the first millisecond of 1970; nobody has to give the
        // die back.
        Change(() => host_.Database.Execute("UPDATE rentals SET until = 1"));
        Assert.Equal("2", Service<Items>().LooksOf(player_.Pid).Used["dice"]);
        // Now the loan ended a minute ago, which is recent enough for the login to tell of it.
        Change(() => host_.Database.Execute("UPDATE rentals SET until = $ago", ("$ago", Calendar.Now.ToUnixTimeMilliseconds() - 60_000)));
        // A second loan that is still running mustn't hide the news about the first one.
        Change(() => Service<Items>().Rent(player_.Pid, Catalogue.Shipped.Find("trail", "3")!, 7 * ServerTime.Day, RentSource.Reward));
        // It's told for a day, however often an answer is lost and whatever else is borrowed.
        for (var i = 0; i < 2; i++) Assert.Equal("23", (await Login())["rentItemData"]["expiryMeta"]["assetId"].Text);
        // Borrowing the die again makes the news untrue, and the next login no longer has it.
        Assert.Equal(0, (await Rent("dice", "23")).Code);
        Assert.Equal(JSONKind.None, (await Login())["rentItemData"]["expiryMeta"].Kind);
        // What the player has by now isn't gone.
        Change(() => host_.Database.Execute("UPDATE rentals SET until = $ago", ("$ago", Calendar.Now.ToUnixTimeMilliseconds() - 60_000)));
        // Both loans have run out by now, but the player owns the two things before the next
        // login, so neither is told as gone.
        Change(() => { foreach (var (kind, id) in new[] { ("dice", "23"), ("trail", "3") }) Service<Items>().Add(player_.Pid, Catalogue.Shipped.Find(kind, id)!); });
        Assert.Equal(JSONKind.None, (await Login())["rentItemData"]["expiryMeta"].Kind);
    }

    [Fact]
    public async Task What_is_borrowed_and_in_use_stays_in_use_when_it_is_bought()
    {
        await NewPlayer();
        // Here the die is borrowed and put on before it's bought, so at the time of the purchase
        // it's in use only as a loan.
        await Rent("dice", "23");
        await With("/user/changeQuestAsset", "dice", "23");
        Assert.Equal(0, (await With("/inventory/purchase", "dice", "23")).Code);
        // Takes the loan away, so that what is still worn can come from the purchase alone.
        Change(() => host_.Database.Execute("UPDATE rentals SET until = 1"));
        Assert.Equal("23", Service<Items>().LooksOf(player_.Pid).Used["dice"]);
    }

    [Fact]
    public async Task Whoever_has_played_a_while_is_lent_something_now_and_then_without_losing_their_own_look()
    {
        await NewPlayer();
        await With("/inventory/purchase", "dice", "2");
        await With("/user/changeQuestAsset", "dice", "2");
        // A new player is lent nothing yet and gets the promotion instead.
        Assert.Equal(("", (int)RentPopupType.promotion), ((await Login())["rentItemData"]["freeItem"].Text, (await Login())["rentItemData"]["promoPopup"].Int));
        // Makes the player one who has played five times, and the next login lends something.
        Change(() => host_.Database.Execute("UPDATE players SET played = 5"));
        // The loan is named as kind and id with an underscore between them. Split makes at most
        // two parts, so an id with an underscore of its own stays whole.
        var loan = (await Login())["rentItemData"]["freeItem"].Text.Split('_', 2);
        var user = await Login();
        // The second login names the same loan and not another one. The player's own die is still
        // in use, and no borrowed die has taken its place.
        Assert.Equal((string.Join('_', loan), "2", ""),
            (user["rentItemData"]["freeItem"].Text, user["questAssetUsed"]["dice"].Text, user["ltvAssetUsed"]["dice"].Text));
        Assert.InRange(user["rentItemData"]["rentedItems"][loan[0]][loan[1]].Long, 86_000_000, 86_400_000);
        // One at a time, and not again so soon.
        Change(() => host_.Database.Execute("UPDATE rentals SET until = $ago", ("$ago", Calendar.Now.ToUnixTimeMilliseconds() - 86_400_000 * 3L)));
        // The loan ended three days ago, and yet this login brings no new one.
        user = await Login();
        // Adds up the borrowed things of all kinds, since a new loan needn't be of the same kind
        // as the last.
        Assert.Equal((0, (int)RentPopupType.expired), (user["rentItemData"]["rentedItems"].Sum(kind => kind.Count), user["rentItemData"]["promoPopup"].Int));
    }

    [Fact]
    public async Task Who_buys_again_finds_a_trail_with_it_once_in_a_while()
    {
        await NewPlayer();
        // Finishes a purchase of the same pack under the given order id, which is what tells a new
        // purchase from one that is sent again.
        async Task<JSONNode> Order(string id) => (await Ask($"/purchase/{player_.Pid}/finish",
            ("dataString", Records.Write(new PurchaseData { orderId = id, productId = "cash_pack_1", developerPayload = player_.Pid })))).Payload["result"];
        async Task<JSONNode> Foreseen() => (await Ask("/user/getUserExtendedInfo")).Payload["payerGratification"];
        // The first purchase brings no trail, but from then on the player can see which one the
        // next will bring.
        Assert.False((await Order("a"))["payerGratificationRewards"].Exists);
        Assert.Equal("3", (await Foreseen())["trailId"].Text);
        // The answer may have been lost.
        for (var i = 0; i < 2; i++)
        {
            // The same order is sent twice, and both answers must name the trail as lent and as
            // put on.
            var thanks = await Order("b");
            Assert.Equal(("3", "3"),
                (thanks["payerGratificationRewards"]["rentAssets"]["trail"]["assetsRented"][0]["assetId"].Text,
                    thanks["payerGratificationEquipped"]["trail"].Text));
        }
        // A third purchase so soon after brings nothing, and no trail is in prospect either.
        Assert.False((await Order("c"))["payerGratificationRewards"].Exists);
        Assert.False((await Foreseen())["isEligible"].Bool);
        // The trail of the second purchase is still worn; the third one didn't take it off.
        Assert.Equal("3", (await Login())["ltvAssetUsed"]["trail"].Text);
    }

    [Fact]
    public async Task A_die_a_frame_and_pawns_are_lent_at_a_time_each_once_after_its_clips()
    {
        await NewPlayer();
        var user = await Login();
        // Single fails unless exactly one pawn is offered. The offers are taken from the login, so
        // the test doesn't depend on which things are chosen.
        var (die, pawn) = (user["ltvOffer"]["ltvDicePack"], user["newltvOffer"]["Pawn"].Entries.Single());
        Assert.True(user["ltvOffer"].Has("ltvFramePack"));
        // The two count in opposite ways: dice tell how many clips are left, with -1 before the
        // first, and pawns tell how many were watched, from 0.
        Assert.Equal((-1, 0), (user["ltvAssetProgressLeft"]["dice"].Int, user["newltvAssetProgress"]["Pawn"][pawn.Key].Int));
        // Die 2 isn't the one on offer, so a clip for it is refused.
        Assert.Equal(Refused, await Watch("DiceRent", "dice", "2"));
        for (var i = 0; i < die["amount"].Int; i++)
        {
            // With an amount of 3, the login says 2 after the first clip and 1 after the second.
            // The first round is left out because it would read -1.
            if (i > 0) Assert.Equal(die["amount"].Int - i, (await Login())["ltvAssetProgressLeft"]["dice"].Int);
            Assert.Equal(0, await Watch("DiceRent", "dice", die["assetId"].Text));
        }
        for (var i = 0; i < pawn.Value["MaxAdsCount"].Int; i++) Assert.Equal(0, await Watch("PawnRent", "pawn", pawn.Key));
        var after = await Login();
        Assert.True(after["rentItemData"]["rentedItems"]["dice"].Has(die["assetId"].Text) && after["rentItemData"]["rentedItems"]["pawn"].Has(pawn.Key));
        // What was lent is no longer offered, while the frame, for which no clip was watched,
        // still is.
        Assert.Equal((false, false, true), (after["ltvOffer"].Has("ltvDicePack"), after["newltvOffer"].Has("Pawn"), after["ltvOffer"].Has("ltvFramePack")));
        // Further clips for the die are refused while it's lent.
        Assert.Equal(Refused, await Watch("DiceRent", "dice", die["assetId"].Text));
        // The die is back before its offer is over.
        Change(() => host_.Database.Execute("UPDATE rentals SET until = 1"));
        after = await Login();
        // The die has gone back, but its offer doesn't return with that, or it could be borrowed
        // over and over within one offer.
        Assert.Equal((false, false), (after["rentItemData"]["rentedItems"]["dice"].Has(die["assetId"].Text), after["ltvOffer"].Has("ltvDicePack")));
        Assert.Equal(Refused, await Watch("DiceRent", "dice", die["assetId"].Text));
    }

    [Fact]
    public async Task Pieces_are_sold_as_often_as_the_offer_says()
    {
        await NewPlayer();
        var offers = (await Ask("/user/refresh")).Payload;
        // Keys of offers are made of kind and id, as in "dice_13", and are split again wherever
        // the thing is named in a call.
        var (key, card) = offers["fragments"]["RARE"].Entries.First();
        for (var i = 0; i < card["maxBuyCount"].Int; i++) Assert.Equal(0, (await BuyFragments(key.Split('_')[0], key.Split('_')[1])).Code);
        Assert.Equal(Refused, (await BuyFragments(key.Split('_')[0], key.Split('_')[1])).Code);
        // Every purchase brings the number of pieces on the card, so the total is that number
        // times maxBuyCount. The refused one added none.
        Assert.Equal(card["maxBuyCount"].Int * card["fragments"].Int, (await Login())["fragmentAssetProgress"][key.Split('_')[0]][key.Split('_')[1]].Int);
        // The offers stay for a day, counted in milliseconds, and were first looked at a moment
        // ago.
        Assert.InRange((await Ask("/user/refresh")).Payload["expiry"].Long, 86_000_000, 86_400_000);
    }

    [Fact]
    public async Task Nobody_pays_for_pieces_of_no_use()
    {
        await NewPlayer();
        // Looks for a thing that is made from pieces, because only there does Price.amount say how
        // many are needed.
        var (key, card) = (await Ask("/user/refresh")).Payload["fragments"]["RARE"].Entries.First(offer =>
            Catalogue.Shipped.Find(offer.Key.Split('_')[0], offer.Key.Split('_')[1])!.Price.purchaseWithNew == PurchaseType.FRAGMENTS);
        var (kind, id) = (key.Split('_')[0], key.Split('_')[1]);
        var item = Catalogue.Shipped.Find(kind, id)!;
        // Leaves the player one piece short, so that a whole card would bring more than can be
        // used.
        Change(() => Service<Items>().AddFragments(player_.Pid, item, item.Price.amount - 1));
        var before = Coins;
        // The first purchase fills the gap, and the second has nothing left to fill.
        Assert.Equal((0, Refused), ((await BuyFragments(kind, id)).Code, (await BuyFragments(kind, id)).Code));
        // Only the missing piece is paid for. If a card had 10 pieces for 500 coins, this would
        // take 50, and the player ends with exactly the number needed.
        Assert.Equal((before - card["purchaseInfo"]["amount"].Int / card["fragments"].Int, item.Price.amount),
            (Coins, Service<Items>().Fragments(player_.Pid)[kind][id]));
    }

    /// <summary>Pieces of two things, where so many are of use.</summary>
    [Theory]
    [InlineData(10)]
    [InlineData(1, 10)]
    public async Task Pieces_become_coins_only_when_nothing_can_use_them(params int[] missing)
    {
        await NewPlayer();
        var (items, before) = (Service<Items>(), Coins);
        // Everything rare that the player could still use pieces for, with the largest need first,
        // so that the things left open below have room for what they're meant to lack.
        var lacking = items.MissingFragments(player_.Pid, "RARE").OrderByDescending(thing => thing.Missing).ToArray();
        Change(() =>
        {
            // Fills each thing up to what it should still lack. Past the end of missing,
            // ElementAtOrDefault gives 0 and the thing is filled completely; with (1, 10) the
            // first lacks 1, the second 10 and the others nothing.
            foreach (var (i, (item, all)) in lacking.Index()) items.AddFragments(player_.Pid, item, all - missing.ElementAtOrDefault(i));
        });
        // Four pieces for two things, though with (10) just one can use any and with (1, 10) one
        // of them can use a single piece.
        Service<Grants>().Give(player_.Pid, "test",
            Reward.Parse("""{ "fragments": { "reward": { "skuByRarityNumber": { "RARE": 2 }, "grantedFragmentsByRarity": { "RARE": 4 } } } }"""));
        // All four must be of use: 10 becomes 6, and 1 + 10 becomes 7. Shared out evenly, one of
        // the two pieces for the thing that lacks 1 would be left over and become coins.
        Assert.Equal((missing.Sum() - 4, before), (items.MissingFragments(player_.Pid, "RARE").Sum(thing => thing.Missing), Coins));
    }

    [Fact]
    public async Task What_costs_clips_comes_with_the_last_of_them_and_only_some_count_a_day()
    {
        await NewPlayer();
        // From pieces, sold, and everybody's.
        foreach (var id in new[] { "13", "2", "default" }) Assert.Equal(Refused, await Watch("duzu_collectable_ads", "dice", id));
        // All but one were watched on other days.
        Change(() => Service<Items>().AddFragments(player_.Pid, Catalogue.Shipped.Find("dice", "7")!, 3));
        // Watched clips are counted as pieces. Three were put in and one is left, so this die
        // takes four.
        Assert.Equal(1, (await Login())["inventoryAssetProgressLeft"]["dice"]["7"].Int);
        Assert.Equal(0, await Watch("duzu_collectable_ads", "dice", "7"));
        var user = await Login();
        // The clip just watched brought the die and leaves two for today. The three that were put
        // in directly don't count against the day.
        Assert.Equal((1, 2), (user["questInventory"]["dice"]["7"].Int, user["clipsLeft"].Int));
        Assert.Equal(Refused, await Watch("duzu_collectable_ads", "dice", "7"));
        // These two use up what is left of the day, so the next one is refused although the frame
        // is another thing than the die.
        for (var i = 0; i < 2; i++) Assert.Equal(0, await Watch("duzu_collectable_ads", "frame", "3"));
        Assert.Equal(Refused, await Watch("duzu_collectable_ads", "frame", "3"));
    }

    [Fact]
    public async Task An_emoji_of_the_players_own_takes_the_place_of_another()
    {
        await NewPlayer();
        await With("/inventory/purchase", "emojiPack", "2");
        // The first of the new ones have come to the free places by themselves.
        var deck = (await Login())["emojiData"]["emojiDeck"]["emoji_deck"].Texts().ToArray();
        // Takes the last emoji of the pack, as the first ones may be in the deck already.
        var own = Catalogue.Shipped.Find("emojiPack", "2")!.Emojis[^1];
        Assert.Equal(EmojiDecks.Places, deck.Length);
        // The expected deck changes at place 3 alone, so the comparison below also shows that the
        // other places were left as they were.
        deck[3] = (await Ask("/user/updateEmojiDeck", ("assetId", own), ("assetToReplace", deck[3]))).Code == 0 ? own : "";
        // The deck must come back from disk, not from memory.
        await Restart();
        Assert.Equal(deck, (await Login())["emojiData"]["emojiDeck"]["emoji_deck"].Texts());
    }

    [Fact]
    public async Task The_emojis_of_a_borrowed_pack_go_back_with_it()
    {
        await NewPlayer();
        var before = (await Login())["emojiData"]["emojiDeck"]["emoji_deck"].Texts().ToArray();
        var borrowed = Catalogue.Shipped.Find("emojiPack", "5")!.Emojis;
        // Borrowing the pack puts its first emoji into the deck without a further call.
        Assert.Contains(borrowed[0], (await Rent("emojiPack", "5")).Payload["emojiDeck"].Texts());
        // Then the player puts another one of the pack in its place, so the deck holds a borrowed
        // emoji of their own choice when the loan ends.
        Assert.Equal(0, (await Ask("/user/updateEmojiDeck", ("assetId", borrowed[^1]), ("assetToReplace", borrowed[0]))).Code);
        Change(() => Service<Database>().Execute("UPDATE rentals SET until = 0"));
        // The whole deck is as it was before the loan, including the place that the player had
        // changed by hand.
        Assert.Equal(before, (await Login())["emojiData"]["emojiDeck"]["emoji_deck"].Texts());
        // Once the pack is back, its emojis can't be put into the deck any more.
        Assert.Equal(Refused, (await Ask("/user/updateEmojiDeck", ("assetId", borrowed[0]), ("assetToReplace", before[0]))).Code);
    }
}
