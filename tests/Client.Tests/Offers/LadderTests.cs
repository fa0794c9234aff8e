/*
 * Checks ladders of offers from the backend's content to the screen: which step is next, what it
 * grants, and what the popup, the store and the reminders show. LadderTests writes its own content
 * with SetContent and fetches it before it looks at a ladder; claims, purchases and clips then
 * move LadderProgressPointer. LadderDocumentTests works on documented server answers instead and
 * checks what the client makes of them.
 */
namespace Duzu.Tests;

public sealed class LadderTests : OnlineLobby
{
    /// <summary>
    /// Three steps in order: 300 coins for free, 25 cash for money, 700 coins after 2 clips. The
    /// sale began an hour ago, so days = 1 leaves 23 hours and days = 3 leaves 71. Under $$ a
    /// single brace is JSON and a double one takes a value.
    /// </summary>
    private void SetLadder(double days = 1) => SetContent("ladders", $$"""
        { "ladder_sale": { "when": {{Calendar.When(hoursAgo: 1, hours: 24 * days, everyDays: 0)}}, "editions": [{ "tiers": [
          { "rewards": [[{ "coins": 300 }]] }, { "rewards": [[{ "cash": 25 }]], "price": [79, 1] }, { "rewards": [[{ "coins": 700 }]], "clips": 2 } ] }] } }
        """);

    private static LadderSaleAbstract Ladder => LadderSaleFeatureController.Instance.Sale;

    [Fact]
    public void A_ladder_goes_from_free_to_paid_to_free_and_keeps_its_place()
    {
        SetLadder();
        // Bought cash may bring more; not here.
        SetContent("treasureTrail",
            """{ "when": { "begins": "2020-01-01T00:00:00Z", "hours": 1, "everyDays": 0 }, "tiers": [{ "points": 1, "reward": { "coins": 1 } }] }""");
        FetchExtended();
        LadderSalesPopup.Show(Ladder);
        stage.Advance(1);
        Assert.Contains(play.Texts, text => text.EndsWith("$1", StringComparison.Ordinal));
        // Counts what can be taken for free: 1 while the first step is open, 0 when clips lead to
        // the next one.
        static int Presents() => LobbyEntries.Find("ladder_sale").Badge!();
        Assert.Equal(1, Presents());

        // The place is kept because the button may be gone after the first tap. The second tap
        // hits whatever stands there then and must not claim or buy anything: the pointer stops at
        // 1 and the 300 coins come once.
        var collect = play.Find("freeButton")!.Frame.Position;
        play.Tap(collect);
        play.Tap(collect);
        Await(() => Ladder.LadderProgressPointer == 1 && Player.Coins == 5300);
        stage.Advance(2);

        Tap("paidButton");
        Tap("PayButton");
        Await(() => Ladder.LadderProgressPointer == 2);
        CollectPurchase();
        stage.Advance(2);

        // Progress and cash are read again from a backend that has started anew, so they must have
        // been stored.
        RestartBackend();
        FetchExtended();
        Assert.Equal((2, 75), (Ladder.LadderProgressPointer, Player.Cash));
        Assert.Equal(0, Presents());
        // Two clips lead to it; who leaves one early has seen nothing.
        Tap("AdsButton");
        stage.Advance(2);
        // Closed after 2 seconds, before the clip is collected, so the loop below must still begin
        // with 2 clips left.
        PopupController.Instance.HidePopup(PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.GetComponent<PopupComponent>()!);
        for (var left = 2; left > 0; left--)
        {
            Assert.Equal(left, LadderCardAdsSection.GetAdsRemaining(Ladder, Ladder.LadderProgressPointer));
            Tap("AdsButton");
            stage.Advance(6);
            PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.GetComponentsInChildren<Button>()
                .First(button => button.Object.Name == "CollectButton").Click();
            var before = left;
            Await(() => LadderCardAdsSection.GetAdsRemaining(Ladder, Ladder.LadderProgressPointer) == before - 1);
            // Those that were watched are remembered.
            if (left == 2) FetchExtended();
        }
        // The pointer now equals the number of steps, so nothing is left and the ladder can't be
        // shown. The last step's 700 coins take the 5300 from before to 6000.
        Await(() => Ladder.LadderProgressPointer == 3 && Player.Coins == 6000 && !Ladder.CanShowLadder);
    }

    [Fact]
    public void In_the_store_the_next_step_flies_to_where_the_last_one_stood()
    {
        SetContent("ladders", """{ "starter_ladder": { "newForDays": 14, "editions": [{ "tiers": [{ "rewards": [[{ "coins": 300 }]] },"""
            + """ { "rewards": [[{ "coins": 400 }], [{ "cash": 1 }]] }, { "rewards": [[{ "coins": 500 }], [{ "cash": 2 }]] }] }] } }""");
        FetchExtended();
        ActionShowStore.Create(StarterLadderStoreCard.Id).RunAction();
        stage.Advance(3);
        var card = PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)!.GetComponentInChildren<StarterLadderStoreCard>()!;
        // One fills the view: there is a way to the other, which stops where that begins.
        var steps = card.Object.FindDeep("_carousalScroller")!.GetComponent<ScrollView>()!;
        play.Tap("nextButtonGo");
        stage.Advance(1);
        // The second step's left edge is the aim, but the view can't scroll beyond its range, so
        // the smaller of the two counts.
        Assert.Equal(Math.Min(steps.Range.X, steps.Object.GetComponentsInChildren<StarterLadderCard>().ElementAt(1).Frame.OffsetMin.X), steps.Offset.X, 1f);
        play.Tap(card.Object.FindDeep("_activeCard")!.FindDeep("freeButton")!);
        var flight = card.Object.GetComponentInChildren<StarterLadderCardClaimAnimation>(true)!;
        Await(() => flight.IsPlaying);
        // The flying copy has to be within the view, and the row must already be back at 0, so
        // that the next step arrives where the claimed one stood.
        Assert.True(steps.Frame.WorldBounds.Overlaps(flight.Object.GetComponentInChildren<StarterLadderCard>()!.Frame.WorldBounds));
        Assert.Equal(0, steps.Offset.X);
        Await(() => !flight.IsPlaying);
        Assert.Equal(1, LadderSaleFeatureController.Instance.Starter.LadderProgressPointer);
    }

    [Fact]
    public void Whoever_comes_by_the_ladders_card_sees_all_its_steps_pass_by_once()
    {
        static StarterLadderStoreCard Card() => PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)!.GetComponentInChildren<StarterLadderStoreCard>()!;
        // Samples the scroll offset for 4 seconds, 40 times a tenth of a second, and returns the
        // greatest. The end position alone would miss a row that runs out and comes back.
        float Farthest()
        {
            var farthest = 0f;
            for (var beat = 0; beat < 40; beat++)
            {
                stage.Advance(.1);
                farthest = Math.Max(farthest, Card().Object.FindDeep("_carousalScroller")!.GetComponent<ScrollView>()!.Offset.X);
            }
            return farthest;
        }
        // Eight equal steps make the row long enough for the offset to pass 1000.
        SetContent("ladders", $$"""{ "starter_ladder": { "newForDays": 14, "editions": [{ "tiers": [{{string.Join(", ",
            Enumerable.Repeat("""{ "rewards": [[{ "coins": 300 }], [{ "cash": 1 }]] }""", 8))}}] }] } }""");
        FetchExtended();
        LobbyEntries.Find(StarterLadderStoreCard.Id).OnCardClick();
        Assert.True(Farthest() > 1000);
        PopupController.Instance.HidePopup(POPUPS.STORE_POPUP_NEW);
        stage.Advance(1);
        ActionShowStore.Create(StarterLadderStoreCard.Id).RunAction();
        Assert.Equal(0, Farthest());
    }

    [Fact]
    public void What_the_player_has_got_elsewhere_is_not_sold_once_more()
    {
        // An inner list holds alternatives, and the first that the player doesn't have yet is
        // sold: die 8 at first, 60 cash once the bundle has brought that die.
        SetContent("ladders", """{ "starter_ladder": { "newForDays": 14, "editions": [{ "tiers": [{ "rewards": [[{ "coins": 300 }]] },"""
            + """ { "rewards": [[{ "assets": { "reward": { "dice": { "id": ["8"] } } } }, { "cash": 60 }]], "price": [249, 3] }] }] } }""");
        FetchExtended();
        string Sold() => $"{LadderSaleAbstract.RewardsOf(LadderSaleFeatureController.Instance.Starter.Tiers[1]).Single().type}";
        Assert.Equal("dice", Sold());
        SetContent("bundles", """{ "bundles": [{ "id": "b", "title": "STARTER_PACK", "place": "store", "price": 2, "items": [[{ "assets": { "reward": { "dice": { "id": ["8"] } } } }]] }] }""");
        SignInAnew();
        PaymentController.Instance.Purchase("b", "test");
        stage.Advance(1);
        Tap("PayButton");
        Await(() => Sold() == "cash");
    }

    [Fact]
    public void What_was_bought_for_coins_is_not_sold_for_money_any_more()
    {
        // The same die goes into the ladder, the starter pack and the gifts of an offer, so that
        // one purchase has to change all three.
        const string die = """{ "assets": { "reward": { "dice": { "id": ["1"] } } } }""";
        SetContent("ladders", $$"""
            { "starter_ladder": { "newForDays": 14, "editions": [{ "tiers": [{ "rewards": [[{ "coins": 300 }]] },
            { "rewards": [[{{die}}, { "cash": 60 }]], "price": [249, 3] }] }] } }
            """);
        SetContent("bundles", $$"""
            { "bundles": [
              { "id": "w", "title": "STARTER_PACK", "place": "starter", "price": 2, "for": { "newForDays": 7 },
                "items": [[{{die}}, { "cash": 70 }], [{ "assets": { "reward": { "frame": { "id": ["5"] } } } }], [{ "cash": 30 }]] },
              { "id": "p", "title": "OFFER_PACK_FROG", "place": "offer_bundle", "price": 3, "items": [[{ "cash": 10 }]], "gifts": [[{{die}}, { "coins": 500 }]] }] }
            """);
        FetchExtended();
        SignInAnew();
        // Writes type, id and amount without a gap between the last two: die 1 has amount 0 and
        // reads "dice 10", 30 cash has no id and reads "cash 30".
        static string Text(IEnumerable<TokkaraPassReward> rewards) => string.Join(' ', rewards.Select(reward => $"{reward.type} {reward.GetId()}{reward.point}"));
        string Promised() => string.Join(" | ", Text(LadderSaleAbstract.RewardsOf(LadderSaleFeatureController.Instance.Starter.Tiers[1])),
            Text(TokkaraPassReward.MergeRewards(StarterPackController.Instance.Pack!.Items.Shown())),
            Text(BundleController.Instance.Find("p")!.Rewards.SelectMany(TokkaraPassReward.DeserializeBulk)));
        Assert.Equal("dice 10 | cash 30 dice 10 frame 50 | dice 10", Promised());
        Log.Watch(InventoryController.Instance.OnPurchaseClicked(AnyButton, InventoryController.Instance.FindCard("dice_1")!));
        stage.Advance(1);
        Tap("PrimaryButton");
        // With the die owned, the ladder falls back to 60 cash and the offer to 500 coins. In the
        // pack 70 cash takes the die's place and merges with the 30 that was there, which makes
        // 100.
        Await(() => Promised() == "cash 60 | cash 100 frame 50 | coins 500", nameof(Promised));
    }

    [Fact]
    public void What_was_bought_from_the_open_ladder_is_not_on_it_any_more()
    {
        SetContent("ladders", """
            { "starter_ladder": { "newForDays": 14, "editions": [{ "tiers": [{ "rewards": [[{ "coins": 300 }]] },
            { "rewards": [[{ "assets": { "reward": { "dice": { "id": ["1"] } } } }, { "cash": 61 }]], "price": [249, 3] }] }] } }
            """);
        FetchExtended();
        // The popup stays open through the purchase, so it has to redraw itself. The amount 61 is
        // the mark to look for: it may appear when the die has given way, not before.
        LadderSalesPopup.Show(LadderSaleFeatureController.Instance.Starter);
        stage.Advance(1);
        Assert.DoesNotContain("61", play.Texts);
        Log.Watch(InventoryController.Instance.OnPurchaseClicked(AnyButton, InventoryController.Instance.FindCard("dice_1")!));
        stage.Advance(1);
        Tap("PrimaryButton");
        Await(() => LadderSaleAbstract.RewardsOf(LadderSaleFeatureController.Instance.Starter.Tiers[1]).Single().IsMoney);
        stage.Advance(1);
        Assert.Contains("61", play.Texts);
    }

    [Fact]
    public void Each_ladder_reminds_of_what_is_free()
    {
        SetContent("ladders", """{ "starter_ladder": { "newForDays": 14, "editions": [{ "tiers": [{ "rewards": [[{ "coins": 300 }]] }] }] } }""");
        FetchExtended();
        Assert.Contains("starterLadder_daily_ln", DuzuCache.LnInfo);
        Assert.DoesNotContain("ladderSale_daily_ln", DuzuCache.LnInfo);
        // The new content names just ladder_sale, so the starter's reminder has to go while the
        // sale's comes.
        SetLadder(days: 3);
        FetchExtended();
        Assert.DoesNotContain("starterLadder_daily_ln", DuzuCache.LnInfo);
        Assert.Contains("ladderSale_daily_ln", DuzuCache.LnInfo);
    }
}

public sealed class LadderDocumentTests() : DocumentedLobby("Offers")
{
    private static LadderSaleFeatureController Ladders => LadderSaleFeatureController.Instance;

    [Fact]
    public void Nothing_that_servers_say_of_ladders_is_lost()
    {
        // Reading the payloads may lose nothing but entries that end like price.0 or prices.0,
        // where a number is merely written another way.
        var extended = Documents.Read("Offers/extended.json");
        // "49.0" is written as "49".
        foreach (var key in new[] { "ladderSaleClientPayload", "starterLadderPayload" })
            Assert.All(Documents.Lost<LadderPayload>(extended[key]), lost => Assert.Matches("rices?.0$", lost));
        foreach (var path in new[] { "/user/ladderSale/rewardCollect", "/user/starterLadderSale/rewardCollect" })
            Assert.All(Documents.Calls("Offers", path).Answers.SelectMany(Documents.Lost<LadderSaleRewardResponse>),
                lost => Assert.StartsWith("rewardsGrant", lost));
    }

    [Fact]
    public void Ladders_are_climbed_as_servers_tell_it()
    {
        Await(() => Ladders.Sale.CanShowLadder && Ladders.Starter.CanShowLadder);
        // The pointer counts from 0, so 2 of 6 is the sale's third step, with 2 clips to watch.
        // The starter ladder stands on its second step of 4 and asks for none.
        Assert.Equal((2, 6, 2, true),
            (Ladders.Sale.LadderProgressPointer, Ladders.Sale.Tiers.Count, LadderCardAdsSection.GetAdsRemaining(Ladders.Sale, 2), Ladders.Sale.PurchaseInited));
        Assert.Equal((1, 4, 0, false),
            (Ladders.Starter.LadderProgressPointer, Ladders.Starter.Tiers.Count, LadderCardAdsSection.GetAdsRemaining(Ladders.Starter, 1),
                Ladders.Starter.PurchaseInited));

        // One shows itself whenever the player comes back, but not on the way in.
        bool IsOpen() => PopupController.Instance.IsActive(POPUPS.LADDER_SALES_POPUP);
        // Waiting for this first gives the check below its meaning, as a popup that opens by
        // itself on the way in might otherwise still be to come.
        Await(() => PopupController.Instance.AutoPopupsInitialized);
        Assert.False(IsOpen());
        SceneController.Instance.loadLobbyScene(true);
        Await(IsOpen);
        // So have other offers.
        PopupController.Instance.HideAllActivePopups();
        Await(() => !IsOpen());
        LadderSalesPopup.Show(Ladders.Starter);
        stage.Advance(1);
        Tap("freeButton");
        Await(() => Ladders.Starter.LadderProgressPointer == 2);

        // Each answer is read into a new PurchaseResult and run through the steps that follow a
        // purchase. Together they take the sale from 2 to 4 and the starter ladder, which the free
        // step has brought to 2, on to 3.
        foreach (var bought in Documents.Calls("Offers", "/purchase/{pid}/finish").Answers)
        {
            var result = new PurchaseResult();
            result.Deserialize(bought["result"]);
            LoginSteps.Purchased.Run(result);
        }
        Assert.Equal((4, 3, true), (Ladders.Sale.LadderProgressPointer, Ladders.Starter.LadderProgressPointer, Ladders.Starter.PurchaseInited));
        Assert.Equal("", string.Join("; ", Differences));
    }
}
