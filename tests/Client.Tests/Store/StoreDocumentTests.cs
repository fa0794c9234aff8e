/*
 * Checks how the client's store reads what a server says: amounts, sales, presents, the catalogue
 * of exclusive things and what is bought from it. Tests either use what the lobby brings at login
 * or hand a StoreLogin of their own to Store.Take, in which case the packs' prices are added to
 * PaymentController first. StoreController and PaymentController are reached through their shared
 * Instance, so what one step puts in is there for the next. Sales run out because the stage's
 * clock is moved, not because a test waits.
 */
namespace Duzu.Tests;

public sealed class StoreDocumentTests() : DocumentedLobby("Store", "Payments")
{
    private static StoreController Store => StoreController.Instance;

    /// <summary>Adds the packs' prices, which servers other than the game's own send in a bundle.</summary>
    private static void AddPrices() => PaymentController.Instance.AddNewProduct(new()
    {
        packs = [.. new (string Id, double Price)[]
        {
            ("coins_pack_99", 1.19), ("coins_pack_399", 4.79), ("coins_pack_799", 8.99), ("gems_pack_60_v2", .99), ("gems_pack_250", 3.59),
            ("gems_pack_700", 8.49),
        }.Select(pack => new TW.ConfigItem { pkg_id = pack.Id, price = [pack.Price * 83, pack.Price] })],
    });

    [Fact]
    public void Packs_and_their_offers_are_as_servers_say()
    {
        AddPrices();
        // The presents can be claimed only after the store's data has come, so this wait keeps the
        // checks below from running before it.
        Await(() => Store.canClaimDailyStoreReward);
        // While the sale is on, 61,000 coins plus 25% would be 76,250, and 76,500 is expected: the
        // store shows a rounded amount.
        Assert.Equal([(12000, 0, ""), (76500, 25, "STORE_MOST_BOUGHT"), (160000, 0, "STORE_BEST_VALUE")],
            Store.Coins.Select(pack => (pack.amount, pack.salePercent, pack.tag)));
        Assert.Equal(("gems_pack_250", "gems_pack_700", "coins_pack_399"),
            (Store.Cash[1].id, Store.GeRecommendedPackForOOC(500, "cash")!.id, Store.GeRecommendedPackForOOC(5000, "coins")!.id));
        // In an hour and a half the sale is over; what remains is for the first purchase.
        stage.Step(5400);
        stage.Advance(1);
        // The usual 61,000 coins plus the 10% of a first purchase would be 67,100, and 67,500 is
        // that sum rounded up. This offer has no countdown, so SecondsLeft is 0.
        Assert.Equal((67500, 61000, 10, true, 0L),
            (Store.Coins[1].amount, Store.Coins[1].usualAmount, Store.Coins[1].salePercent, Store.Coins[1].isFirst, Store.Coins[1].SecondsLeft));
        // And there are free coins again.
        Assert.Equal((500, true), (Store.storeRewardMeta.Coin.Qty, Store.storeRewardMeta.Coin.ClaimStatus));
    }

    /// <summary>
    /// The amounts are coins per unit of price. 1,249 against 1,000 is 24.9% more and shows as 20,
    /// and 1,500 shows as 50. In the second row the third pack gives 1,200, less than the 1,500 of
    /// the one before, and then no pack shows a bonus.
    /// </summary>
    [Theory]
    [InlineData(new long[] { 1000, 1249, 1500 }, new[] { 0, 20, 50 })]
    // One that is worse than a smaller one would show it.
    [InlineData(new long[] { 1000, 1500, 1200 }, new[] { 0, 0, 0 })]
    public void Larger_packs_say_how_much_more_they_hold_for_the_money(long[] amounts, int[] percents)
    {
        // Price and content are both multiplied by the pack's place, which leaves the given amount
        // as the value for one unit of money. Places count from 0, so one is added to keep the
        // first price above zero.
        PaymentController.Instance.AddNewProduct(new() { packs = [.. amounts.Index().Select(pack => new TW.ConfigItem
        {
            pkg_id = $"p{pack.Index}", price = [(pack.Index + 1) * 80, pack.Index + 1],
        })] });
        Store.Take(new StoreLogin { viewData = new() { coinsPacksInfo = [.. amounts.Index().Select(pack => new PackResponse
        {
            pkgId = $"p{pack.Index}",
            grantInfo = new() { basePrice = pack.Item * (pack.Index + 1), basePriceForDiscount = pack.Item * (pack.Index + 1) },
        })] } });
        Assert.Equal(percents, Store.Coins.Select(pack => pack.bonus));
    }

    /// <summary>Servers may name either of the two amounts that a sale begins with.</summary>
    [Theory]
    [InlineData(0, 1000)]
    [InlineData(1000, 0)]
    public void A_sale_takes_nothing_from_the_other_packs_and_ends_with_what_there_was_before(long crossPrice, long basePriceForDiscount)
    {
        // The second pack costs twice as much, so its 3,000 coins are 1,500 at the first one's
        // price. Against the 1,000 that the first holds without the sale this is 50% more; against
        // its 1,300 during the sale it would be only about 15%.
        PaymentController.Instance.AddNewProduct(new() { packs = [new() { pkg_id = "p0", price = [80, 1] }, new() { pkg_id = "p1", price = [160, 2] }] });
        // The offer ends in five seconds, and the step of six seconds below passes that moment.
        var ends = new Dictionary<string, string> { ["offer_percent"] = "30", ["end_time"] = $"{Utils.MillisecondsNow() + 5000}" };
        Store.Take(new StoreLogin { viewData = new() { coinsPacksInfo =
        [
            new()
            {
                // basePrice already has the 30% in it: 1,000 and 300 more. In each row one of
                // basePriceForDiscount and crossPrice is 0, and the 1,000 has to be found in the
                // other.
                pkgId = "p0", grantInfo = new()
                {
                    basePrice = 1300, basePriceForDiscount = basePriceForDiscount,
                    discountInfo = new() { crossPrice = crossPrice, offerPercent = 30, offerApplied = new() { ["generic"] = ends } },
                },
            },
            new() { pkgId = "p1", grantInfo = new() { basePrice = 3000 } },
        ] } });
        Assert.Equal([0, 50], Store.Coins.Select(pack => pack.bonus));
        stage.Step(6);
        Assert.Equal((1000, 0), (Store.Coins[0].amount, Store.Coins[0].salePercent));
    }

    [Fact]
    public void A_present_that_is_taken_leaves_the_other_one()
    {
        Await(() => Store.canClaimDailyStoreReward);
        // The cash present is kept from before the claim to compare it later. The claim wants a
        // button and a frame, so one is made from markup without opening the store.
        var (cash, button) = (Store.storeRewardMeta.Cash, Views.Read("<button/>").GetComponent<Button>()!);
        // This answer names only the coins, now 550 and not yet to be claimed. A client that put
        // it in place of all of storeRewardMeta would lose the cash present and the reward type.
        said["/user/claimDailyStoreRewards"] = """{ "storeMeta": { "coins": { "claimStatus": false, "cooldownTime": 60000, "qty": 550 } }, "reward": { "coins": 500 } }""";
        // The claim is not awaited itself; the new amount of 550 is the sign that its answer has
        // been worked in.
        Log.Watch(Store.ClaimDailyStoreReward("coins", button, button.Frame));
        Await(() => Store.storeRewardMeta.Coin.Qty == 550);
        Assert.Equal((cash, StoreRewardType.FREE, false), (Store.storeRewardMeta.Cash, Store.storeRewardMeta.RewardType, Store.storeRewardMeta.Coin.ClaimStatus));
    }

    [Fact]
    public void A_sale_without_an_end_is_one_too_and_a_first_purchase_alone_is_none()
    {
        AddPrices();
        // Puts a single pack into the store with the named offers. Each offer gets an empty
        // dictionary, so none of them has an end time.
        void Sell(long crossPrice, params string[] offers) => Store.Take(new StoreLogin { viewData = new() { coinsPacksInfo = [new()
        {
            pkgId = "coins_pack_99",
            grantInfo = new()
            {
                basePrice = 1300, basePriceForDiscount = 1000,
                discountInfo = new() { crossPrice = crossPrice, offerPercent = 30, offerApplied = offers.ToDictionary(offer => offer, _ => new Dictionary<string, string>()) },
            },
        }] } });
        // With the first-purchase offer alone no pack counts as being on sale, and the section's
        // note speaks of the first purchase instead.
        Sell(1000, DiscountInfo.First);
        Assert.Null(StoreController.GetHighestOfferPackResponse(Store.Coins));
        Assert.Equal("FIRST_PURCHASE_STORE_TOKEN", StoreSections.Coins.Note!());
        // Once another offer stands beside it, the pack counts as on sale with its 30%.
        Sell(1000, "payday", DiscountInfo.First);
        Assert.Equal(30, StoreController.GetHighestOfferPackResponse(Store.Coins)?.salePercent);
        // Not every server says what is struck through.
        Sell(0, "payday");
        // With crossPrice at 0 the usual amount is taken from basePriceForDiscount, 1,000, while
        // the card's title keeps the 1,300 of basePrice.
        Assert.Equal(("1,300", 1000L), (StoreSections.Coins.GetCardsData().Single().title, Store.Coins[0].usualAmount));
    }

    [Fact]
    public void The_lobbys_tile_promises_what_the_shop_gives_now()
    {
        AddPrices();
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_LOBBY_SALE_BUTTON, 2);
        LobbySaleButtonController.Instance.OnUserLogin(new() { lobbySaleButtonUrl = "/store/coins" });
        // The second round shows that the tile follows a new offer and doesn't keep its first
        // promise. The amounts alone would give 30% both times, so the expected numbers can only
        // come from offerPercent.
        foreach (var percent in new[] { 75, 25 })
        {
            Store.Take(new StoreLogin { viewData = new() { coinsPacksInfo = [new()
            {
                pkgId = "coins_pack_99",
                grantInfo = new() { basePrice = 1300, basePriceForDiscount = 1000, discountInfo = new() { offerPercent = percent, offerApplied = new() { ["payday"] = [] } } },
            }] } });
            play.Advance(1);
            Assert.Equal(["SALE", $"+{percent}%"], stage.Scenes.FindComponents<LobbySaleCarouselItem>(false).Select(word => word.GetComponent<Label>()!.Text));
        }
    }

    /// <summary>
    /// Opens the store at a section, or at its beginning for an empty name, with nothing lying over
    /// it. The lobby gets three seconds to bring up its own popups before they are hidden, since
    /// one that came later could catch the taps meant for the store.
    /// </summary>
    private void Open(string section)
    {
        // What the lobby shows by itself has been seen.
        Await(() => Store.canClaimDailyStoreReward);
        stage.Advance(3);
        PopupController.Instance.HideAllActivePopups();
        ActionShowStore.Create(section).RunAction();
        stage.Advance(2);
    }

    [Fact]
    public void Free_cash_is_taken_as_servers_give_it()
    {
        // It stands with the cash, which comes first here.
        Open("");
        Tap("RewardButton");
        Await(() => UserController.Instance.User!.Cash == 139);
        Assert.Equal((3, false), (Store.storeRewardMeta.Cash.Qty, Store.storeRewardMeta.Cash.ClaimStatus));
        Assert.Empty(Differences);
    }

    [Fact]
    public void The_catalogue_has_what_is_sold_only_for_a_while_and_what_is_over()
    {
        Assert.Equal("exclusive_owl_199", Store.GetStoreConfigForItemInSale(out _)!.Pkg_Id);
        // One pack can stand for several things, as exclusive_rent_59 does for frame 19 and board
        // 5. For a thing without such a pack the answer is an empty text, not null.
        Assert.Equal(["exclusive_owl_199", "exclusive_rent_59", "exclusive_rent_59", ""],
            new[] { "pawn_9", "frame_19", "board_5", "dice_7" }.Select(Store.GetExclusiveInventoryItemPackId));
        Assert.NotNull(Store.SoldAlone(TokkaraPassReward.RewardType.pawn, "9"));
        // What can be had stands at the top, and what is over at the end.
        Assert.Equal((false, true), (StoreSections.Exclusive.GetCardsData().Single().IsSoldOut, StoreSections.SoldOut.GetCardsData().Single().IsSoldOut));
        Assert.Contains("promo_lantern_299", PaymentController.Instance.Products.Keys);
        Assert.True(DuzuCache.ShowStoreHighlight);
        // Who looks at it sees how long it's there, and no price that no longer holds.
        ActionShowAssetPreviewPopup.Create(InventoryCardType.PAWN, "9").RunAction();
        stage.Advance(1);
        Assert.NotNull(play.Find("timerDurationView"));
        // Three hours take the clock past the end of the sale. From then on both lookups have to
        // give null and the cards have to count as sold out.
        stage.Step(10_800);
        stage.Advance(1);
        Assert.Null(play.Find("timerDurationView"));
        Assert.Null(Store.GetStoreConfigForItemInSale(out _));
        Assert.Null(Store.SoldAlone(TokkaraPassReward.RewardType.pawn, "9"));
        Assert.All(StoreSections.Exclusive.GetCardsData(), goods => Assert.True(goods.IsSoldOut));
    }

    [Fact]
    public void Whoever_looks_at_something_on_sale_can_buy_it_there_until_the_sale_ends()
    {
        Open("exclusive");
        // The card is searched for at each call, so the second look doesn't rely on one found
        // before the checkout was opened.
        void Look() => play.Tap(PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)!.GetComponentsInChildren<ExclusiveItemCard>()
            .First(card => card.PackageId == "exclusive_owl_199").Object.FindDeep("Window")!);
        Look();
        stage.Advance(1);
        Assert.True(PopupController.Instance.IsActive(POPUPS.STORE_ASSET_PREVIEW_POPUP));
        Tap("BuyButton");
        stage.Advance(1);
        // Buying hands over from the preview to the checkout: the first has to be gone when the
        // second is there.
        Assert.Equal((false, true),
            (PopupController.Instance.IsActive(POPUPS.STORE_ASSET_PREVIEW_POPUP), PopupController.Instance.IsActive(POPUPS.TEST_CHECKOUT_POPUP)));
        Tap("CloseButton");
        stage.Advance(2);
        Look();
        stage.Advance(1);
        Assert.NotNull(play.Find("timerDurationView"));
        // The sale runs out while the preview is open. The preview has to close by itself, or the
        // thing could still be ordered from it.
        stage.Step(10_800);
        stage.Advance(1);
        Assert.False(PopupController.Instance.IsActive(POPUPS.STORE_ASSET_PREVIEW_POPUP));
    }

    [Fact]
    public void An_entry_of_the_catalogue_is_bought_by_its_name()
    {
        Open("items");
        (string Title, bool IsOwned)[] Shelf() => [.. StoreSections.Items.GetCardsData().Select(goods => (goods.title, goods.IsOwned))];
        var before = Shelf();
        // Just one entry here may be priced in coins, as Single fails on a second one. The button
        // made for the click is only there because the method takes one.
        StoreSections.Items.GetCardsData().Single(goods => goods.Currency == "Art/coin").OnCardClicked(new SceneObject("b").AddComponent<Engine.Button>());
        stage.Advance(1);
        Tap("PrimaryButton");
        Await(() => InventoryController.Instance.IsInventoryIdOwned("board", "5"));
        Assert.Equal(30250, UserController.Instance.Purse.Owned.Coins);
        Assert.Empty(Differences);
        // It stays in its place, covered, until the store opens again.
        Assert.Equal(before.Select(goods => goods.Title), Shelf().Select(goods => goods.Title));
        Assert.Single(Shelf(), goods => goods.IsOwned);
        stage.Advance(2);
        Open("items");
        // The list is read again after the store was opened anew: one fewer that isn't owned, and
        // the bought one is gone.
        Assert.Equal(before.Length - 1, Shelf().Count(goods => !goods.IsOwned));
        Assert.DoesNotContain(Shelf(), goods => goods.IsOwned);
    }

    /// <summary>
    /// 12,340 plus 10% is 13,574 and becomes 14,000; 333 plus 15% is 382.95 and becomes 390. At 0%
    /// even an odd 1,001 stays as it is, and 220,000 is round already.
    /// </summary>
    [Theory]
    [InlineData(10, 12_340, true, 14_000)]
    [InlineData(15, 333, false, 390)]
    [InlineData(0, 1001, false, 1001)]
    [InlineData(10, 200_000, false, 220_000)]
    public void What_remains_of_an_offer_is_a_round_amount(int percent, long amount, bool isCoins, long rounded) =>
        Assert.Equal(rounded, OfferRoundingLogicController.CalculateBasePriceAfterOfferRemoval(percent, amount, isCoins));
}
