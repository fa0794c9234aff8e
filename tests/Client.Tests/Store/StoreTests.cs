/*
 * Plays through the store as a player does, against a back end that the tests control, and checks
 * both what the screen shows and what the server keeps. A test usually opens the store by a tap or
 * through ActionShowStore, lets the stage's time pass, taps things by name or place and uses Await
 * where an answer has to come first. SetContent and the back end's services change what is sold or
 * owned, and a receipt or a new login carries that to the client. Price and Buy find cards by
 * where they stand, while GiveForClips and PutCashOnSale prepare presents and sales.
 */
using System.Numerics;
using Duzu.Backend;
using Duzu.Backend.Inventory;

namespace Duzu.Tests;

public sealed class StoreTests : OnlineLobby
{
    /// <summary>
    /// xUnit makes a new instance for each test, so this runs before each of them. The record of
    /// what was looked at is static and would otherwise reach from one test into the next, where
    /// views are counted.
    /// </summary>
    public StoreTests()
    {
        // Nobody has looked at anything since the game began.
        StoreController.statsent.Clear();
        // What is told after the login has its place in the store by then.
        Await(() => GemsDropController.Instance.Data.configs.Count > 0);
    }

    /// <summary>The price on the card that is seen first: rows are used again, so their order says nothing.</summary>
    private static Vector2 Price(int popup) => PopupController.Instance.GetPopup(popup, true)!.GetComponentsInChildren<ItemCard>()
        .OrderByDescending(card => card.Frame.Position.Y).ThenBy(card => card.Frame.Position.X).First().Object.GetComponentsInChildren<Button>().Last().Frame.Position;

    /// <summary>Finds a thing by its name, as players do, and taps its price twice.</summary>
    private void Buy(string name)
    {
        // The search field may still be open from an earlier call, so the button is tapped only
        // when the field isn't there.
        if (play.Find("Search") == null) Tap("SearchButton");
        play.Find("Search")!.GetComponent<TextField>()!.Text = name;
        stage.Advance(.2);
        // The place is measured once and used for both taps. The second one hits whatever stands
        // there by then, as an impatient finger would, and must not lead to a second purchase.
        var price = Price(POPUPS.STORE_POPUP_NEW);
        play.Tap(price);
        play.Tap(price);
        stage.Advance(.5);
    }

    [Fact]
    public void A_thing_is_found_by_name_bought_once_and_still_there_after_a_restart()
    {
        Tap("store");
        // Asks the section anew at each call, so the two lists show the order of the cards before
        // and after the purchase.
        string[] Dice() => [.. StoreSections.Dice.GetCardsData().Select(goods => goods.title)];
        var before = Dice();
        Buy("old log");
        play.Tap("PrimaryButton");
        Await(() => InventoryController.Instance.IsInventoryIdOwned("dice", "1"));
        // It goes behind the others when the store opens anew: the next one would slip under the finger.
        Assert.Equal(before, Dice());
        // A medal for dice has heard of it.
        Assert.Equal(1, AchievementController.Instance.AchievementData!.TaskData["cup"].GetProgress());
        stage.Advance(2);
        // What is left shows that the price was paid once, although Buy tapped it twice.
        Assert.Equal(3500, Player.Coins);
        Assert.True(play.Find("CollectLayer") != null && play.Find("BuyButton") == null);

        // After the restart the purchase has to come from what the back end stored, and the
        // receipt brings that to the client.
        RestartBackend();
        FetchReceipt();
        Assert.Equal((3500, true), (Player.Coins, InventoryController.Instance.IsInventoryIdOwned("dice", "1")));
    }

    /// <summary>
    /// Makes the back end give its presents for clips and brings the client's RewardType in line
    /// without a new login. The setting is put in by replacing text, so it works only while
    /// shop.json spells the beginning of its gifts exactly like this; otherwise Replace changes
    /// nothing and raises no error. Tell comes last, so whoever listens reads the new type.
    /// </summary>
    private void GiveForClips()
    {
        SetContent("shop", new StreamReader(typeof(BackendHost).Assembly.GetManifestResourceStream("shop.json")!).ReadToEnd()
            .Replace("\"gifts\": {", "\"gifts\": { \"areForClips\": true,"));
        StoreController.Instance.storeRewardMeta.RewardType =
            Service<Backend.Shop.Shelf>().GiftsFor(Service<Backend.Players.PlayerStates>().Read<Backend.Shop.GiftState>(Player.Pid)).RewardType;
        StoreController.Instance.Tell();
    }

    [Fact]
    public void Free_coins_and_cash_come_once_also_for_clips()
    {
        var gifts = StoreController.Instance.storeRewardMeta;
        // These are copies of the numbers from before the claim; gifts itself is read again later
        // and changes with the answer.
        var (coins, cash, free, freeCash) = (Player.Coins, Player.Cash, gifts.Coin.Qty, gifts.Cash.Qty);
        // The badge is a function and counts at each call: two presents at first, one after the
        // coins are taken, and none when the other needs a clip.
        var mark = LobbyEntries.Find("store").Badge!;
        Assert.Equal(2, mark());
        Tap("store");
        // The place is kept because the second tap has to land there whether or not the button
        // still exists. Only one present may come of both.
        var collect = play.Find("RewardButton")!.Frame.Position;
        play.Tap(collect);
        play.Tap(collect);
        Await(() => !StoreController.Instance.storeRewardMeta.Coin.ClaimStatus);
        stage.Advance(3);
        Assert.Equal((coins + free, cash), (Player.Coins, Player.Cash));
        Assert.Null(play.Find("RewardButton"));
        Assert.Equal(1, mark());

        // Clips are no presents.
        GiveForClips();
        Assert.Equal(0, mark());
        ActionShowStore.Create("cash_gift", source: "test").RunAction();
        stage.Advance(1);
        Tap("AdsButton");
        stage.Advance(2);
        // After two seconds the clip is still running, so no cash may have come. The five seconds
        // that follow see it through to the button that collects.
        Assert.Equal(cash, Player.Cash);
        stage.Advance(5);
        Tap("CollectButton");
        Await(() => Player.Cash == cash + freeCash);
        stage.Advance(3);
        Assert.Null(play.Find("AdsButton"));
        Assert.False(StoreController.Instance.canClaimDailyStoreReward);
    }

    [Fact]
    public void A_gift_that_is_taken_while_the_game_still_hears_of_the_day_is_not_offered_again()
    {
        // Holds back the answer about the day. It is given before the present is taken, so it
        // still calls the present free when it arrives at last.
        var rest = Delay("/user/getUserExtendedInfo");
        UserController.Instance.StartExtendedUserDataGet();
        Await(() => rest.IsGiven);
        Tap("store");
        Tap("RewardButton");
        Await(() => !StoreController.Instance.storeRewardMeta.Coin.ClaimStatus);
        // Look runs among the steps that work in the late answer and notes whether the present is
        // on offer at that moment. A check at the very end could miss an offer that is withdrawn
        // again, and the |= keeps what was seen once.
        var isOffered = false;
        void Look(UserGetExtendedResponse _) => isOffered |= StoreController.Instance.storeRewardMeta.Coin.ClaimStatus;
        LoginSteps.Extended.Add(Look, order: 1);
        // The list of steps is shared, so Look has to leave it even when the wait fails; otherwise
        // it would go on running in later logins.
        try
        {
            rest.Arrive();
            Await(AllIsAnswered);
        }
        finally { LoginSteps.Extended.Remove(Look); }
        Assert.False(isOffered);
    }

    [Fact]
    public void What_came_for_a_clip_is_not_offered_again_at_once()
    {
        GiveForClips();
        var cash = Player.Cash;
        ActionShowStore.Create("cash_gift", source: "test").RunAction();
        stage.Advance(1);
        Tap("AdsButton");
        stage.Advance(7);
        Tap("CollectButton");
        Await(() => Player.Cash > cash);
        stage.Advance(3);
        // Both are checked, as a clip for the cash may use up only the cash present: the coins,
        // which nobody took, stay on offer.
        Assert.Equal((true, false), (StoreController.Instance.storeRewardMeta.Coin.ClaimStatus, StoreController.Instance.storeRewardMeta.Cash.ClaimStatus));
    }

    /// <param name="days">The days since the sale of a bundle began; it lasts three days.</param>
    [Theory, InlineData(1, true), InlineData(5, false)]
    public void What_is_new_in_the_store_and_can_be_had_is_said_once(int days, bool isSaid)
    {
        // The mark is cleared first, so that only the new login can have set it.
        DuzuCache.ShowStoreHighlight = false;
        // A sale of 72 hours that began a day ago is still running. One that began five days ago
        // has been over for two, within its three grey days: it may be shown, but it can't be had
        // and is no news.
        SetContent("bundles", $$$"""{ "bundles": [{ "id": "l", "title": "PROMO_LEGENDARY", "place": "legendary", "price": 12, "greyDays": 3,"""
            + $$$""" "when": { "begins": "{{{ServerTime.Now.AddDays(-days):O}}}", "hours": 72, "everyDays": 0 }, "items": [[{ "assets": { "reward": { "dice": { "id": ["21"] } } } }]] }] }""");
        BeginAnew();
        Assert.Equal(isSaid, DuzuCache.ShowStoreHighlight);
        ActionShowStore.Create(source: "test").RunAction();
        stage.Advance(1);
        // The visit has cleared the mark, and a receipt that tells of the same bundle must not set
        // it again.
        FetchReceipt();
        Assert.False(DuzuCache.ShowStoreHighlight);
    }

    [Fact]
    public void Whoever_has_too_little_is_led_to_a_pack_that_does_and_back_to_what_they_wanted()
    {
        Tap("store");
        Buy("clingy");
        Await(() => IsShown(POPUPS.NEW_INSUFFICIENT_FUNDS_POPUP));
        stage.Advance(.5);
        // 21,000 are missing.
        Assert.DoesNotContain("$5", play.Texts);
        Assert.Equal(5000, Player.Coins);
        // Kept for the comparison below, which shows when the offers that follow the purchase have
        // arrived. Without that wait the next Buy could measure a price just before the new layout
        // moves it.
        var offers = StoreController.Instance.ViewData;
        play.Tap(Price(POPUPS.NEW_INSUFFICIENT_FUNDS_POPUP));
        stage.Advance(1);
        Tap("PayButton");
        // A purchase changes the offers, and they lay the store out anew.
        Await(() => IsShown(POPUPS.NEW_STORE_REWARD_POPUP) && StoreController.Instance.ViewData != offers);
        CollectPurchase();
        Await(() => !IsShown(POPUPS.NEW_INSUFFICIENT_FUNDS_POPUP));
        stage.Advance(3);
        Assert.True(IsShown(POPUPS.STORE_POPUP_NEW));

        // The same search and the same taps as before now lead to the question whether to buy,
        // because the pack has brought enough coins.
        Buy("clingy");
        Await(() => play.Find("PrimaryButton") != null);
        play.Tap("PrimaryButton");
        Await(() => InventoryController.Instance.IsInventoryIdOwned("frame", "14"));
    }

    [Fact]
    public void Who_lacks_cash_in_a_window_above_the_store_is_led_before_it()
    {
        Tap("store");
        // The preview lies above the store, and the shortage above both. If only the shortage were
        // closed, the preview would still cover the store to which the player is sent.
        ActionShowAssetPreviewPopup.Create(InventoryCardType.DICE, "22").RunAction();
        stage.Advance(1);
        ActionShowInsufficientFundsPopup.Create(ItemTypes.Cash, 100_000, isBet: false, "test").RunAction();
        stage.Advance(1);
        Tap("StoreButton");
        Assert.Same(PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true), PopupController.Instance.Foremost);
    }

    [Fact]
    public void Who_has_borrowed_something_above_their_things_is_led_before_the_store()
    {
        Tap("inventory");
        ActionShowStore.Create().RunAction();
        stage.Advance(1);
        // Three windows now lie on each other: the player's things, the store and the loan. The
        // loan's button has to bring the things to the front; just closing the loan would leave
        // the store over them.
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.RENT_ITEM_CONGO_POPUP)!;
        popup.GetComponent<RentItemCongoPopup>()!.Init("dice", "22", isFreeItem: false);
        PopupController.Instance.ShowPopup(popup);
        stage.Advance(1);
        // The button is found by the action it is bound to and only within this popup, since the
        // windows below have buttons of their own.
        play.Tap(popup.GetComponentsInChildren<Button>(false).Single(button => button.Tap == "CheckOutButton").Object);
        stage.Advance(1);
        Assert.Same(PopupController.Instance.GetPopup(POPUPS.INVENTORY_POPUP_V2, true), PopupController.Instance.Foremost);
    }

    [Fact]
    public void The_chosen_tab_leads_back_to_where_its_part_begins()
    {
        Tap("store");
        Tap("Looks");
        var page = play.Find("Page")!.GetComponentInParent<ScrollView>()!;
        var begin = page.Offset;
        page.ScrollTo(begin + new Vector2(0, 900));
        stage.Advance(1);
        // This makes sure that the scroll has moved the page but stayed within the same part. If
        // another tab were on by now, the next tap would be an ordinary change of tab and prove
        // nothing about the chosen one.
        Assert.True(play.Find("Looks")!.GetComponent<Toggle>()!.IsOn && page.Offset != begin);
        Tap("Looks");
        Assert.Equal(begin, page.Offset);
    }

    [Fact]
    public void Whoever_comes_for_a_bundle_sees_it_and_one_that_was_looked_at_counts()
    {
        // The last bundle is the one farthest from where the list begins, so the store has to go
        // to it by its id.
        var bundle = BundleController.Instance.At("store").Last();
        ActionShowStore.Create(bundlePackId: bundle.PackageId, source: "test").RunAction();
        // The bundle is counted only after it has been in view, and four seconds leave time both
        // for the way there and for that.
        stage.Advance(4);
        Assert.Contains(LanguageManager.Instance.GetText(bundle.TitleText), play.Texts);
        Assert.Contains(counted, row => row.StartsWith($"purchase/bundle_visible/{bundle.BundleId}/", StringComparison.Ordinal));
    }

    [Fact]
    public void In_a_broad_window_the_store_opens_with_the_tab_of_what_is_seen()
    {
        // The size is set before the store opens, so that its very first layout is the broad one
        // and the right tab has to be on without any scrolling.
        stage.Fit(new(1280, 800));
        ActionShowStore.Create(source: "test").RunAction();
        stage.Advance(1);
        Assert.Equal((true, false), (play.Find("Coins")!.GetComponent<Toggle>()!.IsOn, play.Find("Looks")!.GetComponent<Toggle>()!.IsOn));
    }

    [Fact]
    public void A_section_that_was_looked_at_counts_once()
    {
        // Counts the rows instead of asking whether there is one, so a section that is reported
        // twice fails the test.
        int Seen(string section) => counted.Count(row => row.StartsWith("purchase/section_visible/" + section + "/", StringComparison.Ordinal));
        Tap("store");
        // Opening the store doesn't count yet; a section has to be in view for a while first.
        Assert.Equal(0, Seen("gift"));
        stage.Advance(4);
        Assert.Equal((1, 0), (Seen("gift"), Seen("cash")));
        // The way to the cash leaves the gifts behind. Their count has to stay at 1 while that of
        // the cash goes from 0 to 1.
        ActionShowStore.Create("cash", source: "test").RunAction();
        stage.Advance(3);
        Assert.Equal((1, 1), (Seen("gift"), Seen("cash")));
    }

    [Fact]
    public void Bought_cash_is_seen_to_reach_one_prize_after_the_other()
    {
        var trail = CashTreasureTrailController.Instance;
        // The tiers need 20, 60 and 1,000 points. The 70 points that are told below pass the first
        // two and leave the third as the next aim, so the text goes from 0/20 to 70/1,000.
        trail.OnLogin(new()
        {
            isCurrentCycleActive = true, endTime = 100_000_000, Config = JSONNode.Parse("""
                { "version": "test", "rewards": { "1": { "coins": 5 } }, "tiers": { "1": { "tasksPointsRequired": "20", "rewards": [1] }, "2": { "tasksPointsRequired": "60", "rewards": [1] },
                  "3": { "tasksPointsRequired": "1000", "rewards": [1] } } }
                """),
        });
        ActionShowStore.Create("treasure_trail", source: "test").RunAction();
        stage.Advance(2);
        Assert.Contains("0/20", play.Texts);
        trail.ProcessFinishResponse(new() { pointsAdded = true, totalPoints = 70 });
        // Told again while the first cash still flies, it stays one way.
        trail.ProcessFinishResponse(new() { pointsAdded = true, totalPoints = 70 });
        int Reached() => PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)!.GetComponentsInChildren<Picture>()
            .Count(picture => picture.Object.Name == "greenMileStone");
        var seen = new List<int>();
        // Runs for at most eight seconds in steps of a tenth, and notes the number of green
        // milestones only when it changes. The -1 for an empty list lets the first count, 0, in.
        // If both milestones turned green in the same step, the list would be 0 and 2, and the
        // test would fail.
        for (var i = 0; i < 80 && !play.Texts.Contains("70/1,000"); i++)
        {
            stage.Advance(.1);
            if (seen.LastOrDefault(-1) != Reached()) seen.Add(Reached());
        }
        Assert.Equal([0, 1, 2], seen);
        Assert.Contains("70/1,000", play.Texts);
    }

    [Theory]
    [InlineData("no_ads_7"), InlineData("starter_pack")]
    public void Without_clips_their_rewards_come_at_once(string pack)
    {
        Tap("store");
        PaymentController.Instance.Purchase(pack, "test");
        stage.Advance(1);
        Tap("PayButton");
        CollectPurchase();
        Await(() => NoAdsController.Instance.IsOn);
        stage.Advance(3);
        // Read only after the purchase was collected, so that cash which came with the pack can't
        // be taken for the present.
        var cash = Player.Cash;
        GiveForClips();
        ActionShowStore.Create("cash_gift", source: "test").RunAction();
        stage.Advance(1);
        Tap("AdsButton");
        Await(() => play.Find("CollectButton") != null);
        // There is nothing to watch, and nothing says so.
        Assert.Contains(LanguageManager.Instance.GetText("NO_ADS_PERK"), play.Texts);
        Assert.DoesNotContain(LanguageManager.Instance.GetText("AD_NOTE"), play.Texts);
        Tap("CollectButton");
        Await(() => Player.Cash > cash);
    }

    [Fact]
    public void A_time_without_clips_that_is_sold_once_at_a_time_can_be_had_again_when_it_is_over()
    {
        var noAds = NoAdsController.Instance;
        // The experiment's value of 3 chooses the entry named 3 in the configuration below, so the
        // two have to agree.
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_NO_ADS, 3);
        noAds.LoadNoAdsConfiguration(Records.Read<NoAdsConfiguration>(JSONNode.Parse("""{ "experiments": { "3": { "week": { "buyAbleAgain": false } } },"""
            + """ "packs": { "week": { "pkgId": "week", "duration": 604800000, "price": [79, 0.95] } } }""")));
        // The pack's full time is 604,800,000 milliseconds, seven days, but the server says that
        // 60,000 are left, and that is what counts. The 62 seconds below go just past it, and the
        // pack is no longer owned.
        noAds.ParseNoAdsConfig(new() { packs = [new() { active_pack = "week", no_ads_timer = 60_000 }] });
        Assert.True(noAds.Goods.Single().IsOwned);
        stage.Advance(62);
        Assert.False(noAds.Goods.Single().IsOwned);
    }

    [Fact]
    public void What_was_precious_stands_grey_for_some_days_and_cant_be_bought()
    {
        // The sale began five days ago and lasted three, so it has been over for two. That is less
        // than its three grey days, and the thing still stands in the store.
        SetContent("bundles", $$$"""{ "bundles": [{ "id": "l", "title": "PROMO_LEGENDARY", "place": "legendary", "price": 12, "greyDays": 3,"""
            + $$$""" "when": { "begins": "{{{ServerTime.Now.AddDays(-5):O}}}", "hours": 72, "everyDays": 0 }, "items": [[{ "assets": { "reward": { "dice": { "id": ["21"] } } } }]] }] }""");
        SignInAnew();
        FetchReceipt();
        ActionShowStore.Create("exclusive", source: "test").RunAction();
        stage.Advance(2);
        Assert.Contains(LanguageManager.Instance.GetText("STORE_SOLD_OUT"), play.Texts);
        // The tap goes to where the price stands on the first card, and no checkout may come of
        // it.
        play.Tap(Price(POPUPS.STORE_POPUP_NEW));
        stage.Advance(1);
        Assert.False(IsShown(POPUPS.TEST_CHECKOUT_POPUP));
    }

    /// <summary>The login brings some sections later than others.</summary>
    [Fact]
    public void What_comes_later_does_not_push_away_what_the_player_is_about_to_buy()
    {
        var gift = StoreController.Instance.storeRewardMeta.Coin;
        var free = gift.Qty;
        // With an amount of 0 the coin present takes no room in the store, as if it hadn't come
        // yet. Giving the amount back and calling Tell lets it appear late, while the player is
        // already further down.
        gift.Qty = 0;
        ActionShowStore.Create("coins").RunAction();
        stage.Advance(2);
        var before = Price(POPUPS.STORE_POPUP_NEW);
        gift.Qty = free;
        StoreController.Instance.Tell();
        stage.Advance(1);
        // The store has to scroll along by as much as the late section has added above. A
        // difference of up to one unit is allowed.
        Assert.Equal(before.Y, Price(POPUPS.STORE_POPUP_NEW).Y, 1f);
        // Also on the way there.
        gift.Qty = 0;
        StoreController.Instance.Tell();
        ActionShowStore.Create("cash").RunAction();
        stage.Advance(.2);
        // After a fifth of a second the store is still on its way to the cash, so the end of that
        // way moves while it is under way. The place reached is then compared with that of a
        // second visit which nothing disturbs.
        gift.Qty = free;
        StoreController.Instance.Tell();
        stage.Advance(2);
        before = Price(POPUPS.STORE_POPUP_NEW);
        ActionShowStore.Create("cash").RunAction();
        stage.Advance(2);
        Assert.Equal(before.Y, Price(POPUPS.STORE_POPUP_NEW).Y, 1f);
    }

    [Fact]
    public void The_way_to_the_store_says_why_a_visit_is_worth_it()
    {
        // Joins the names of those that are active, so two tooltips at once fail the comparison as
        // well as a wrong one.
        string Shown() => string.Join(',',
            new[] { "TooltipWithTimer", "DailyStoreToolTip", "SaleToolTipGo" }.Where(name => play.Find(name) is { IsActive: true }));
        // The offer of this visit has been seen.
        DuzuCache.OfferPackLastShownVisit = DuzuCache.LobbyVisitCount;
        Player.GamesPLayed = 3;
        StoreController.Instance.Tell();
        stage.Advance(1);
        Assert.Equal("", Shown());
        // Without this promotion nothing was shown a second after Tell. With it the tooltip comes,
        // but with a delay: not yet after 0.4 seconds, but after 1.4.
        Player.SetEligibleFeatureOfferMeta(new() { LobbySalePromotion = true });
        StoreController.Instance.Tell();
        stage.Advance(.4);
        Assert.Equal("", Shown());
        stage.Advance(1);
        Assert.Equal("DailyStoreToolTip", Shown());
        play.Tap(play.Find("DailyStoreToolTip")!.GetComponentInChildren<Button>()!.Object);
        Assert.True(IsShown(POPUPS.STORE_POPUP_NEW));
        // Whoever has been there knows of the gift.
        PopupController.Instance.HidePopup(POPUPS.STORE_POPUP_NEW);
        stage.Advance(2);
        Assert.NotEqual("DailyStoreToolTip", Shown());
    }

    [Fact]
    public void The_pack_at_the_table_is_one_of_the_newcomers_or_else_what_a_receipt_names()
    {
        // Builds a login with five packs. All but c are of the type epp, rewards are listed only
        // for b and d, and b is also the one that the nudge names. Both frequencies are 1, so a
        // single showing uses them up.
        static EarlyPayerPacks Told(bool isEligible) => Engine.Records.Read<EarlyPayerPacks>(Engine.JSONNode.Parse($$"""
            {
              "isEligibleForNewPacks": {{(isEligible ? "true" : "false")}}, "clientNudgeConfig": { "pkgId": "b" },
              "config": {
                "nudgeData": { "baseAmount": 1000 }, "iap_reward_config": { "clientIAPRewrd": [{ "package_id": "b", "rewards": [] }, { "package_id": "d", "rewards": [] }] },
                "iapConfigList": [{ "session_frequency": 1, "life_time_frequency": 1, "iap_pack_set": [{ "pkgId": "a", "purchaseType": "epp" }, { "pkgId": "b", "purchaseType": "epp" },
                { "pkgId": "c", "purchaseType": "cash" }, { "pkgId": "d", "purchaseType": "epp" }, { "pkgId": "e", "purchaseType": "epp" }] }]
              }
            }
            """));
        var packs = EarlyPayerIapController.Instance;
        packs.OnLogin(Told(isEligible: true));
        // An eligible player gets d, which is of the type epp and has rewards. The named b is
        // chosen only when the player isn't eligible, as the second login shows.
        Assert.Equal("d", packs.NudgePack?.pkgId);
        FetchReceipt();
        Assert.Equal("d", packs.nudgePkgId);
        packs.OnLogin(Told(isEligible: false));
        Assert.Equal("b", packs.NudgePack?.pkgId);
        // As often as it may be, it was shown.
        packs.CountShown();
        Assert.Null(packs.NudgePack);
        FetchReceipt();
        Assert.Equal("", packs.nudgePkgId);
    }

    /// <summary>Only some servers send a number of purchases that grows by itself.</summary>
    [Fact]
    public void A_number_of_purchases_grows_once_a_day()
    {
        // Today adds less than numberOffset to the base: 1,000 and something from 0 to 49. Asking
        // again on the same day has to give the same number, or it would jump before the player's
        // eyes.
        var config = new ClientNudgeConfigGameScene { baseAmount = 1000, numberOffset = 50 };
        var first = EPPTooltipPurchases.Today(config);
        Assert.InRange(first, 1000, 1049);
        Assert.Equal(first, EPPTooltipPurchases.Today(config));
        // The kept number is a whole day old, so a new one is due. It grows from the kept 5,000
        // and doesn't start over at baseAmount.
        DuzuCache.EPPTooltipPurchaseCache = new() { eppAmt = 5000, lastShownTime = Utils.SecondsNow() - TIME_IN_SECONDS.DAY };
        Assert.InRange(EPPTooltipPurchases.Today(config), 5000, 5049);
    }

    [Fact]
    public void Pieces_that_were_bought_are_seen_to_join_the_others()
    {
        DuzuRewards Pieces(int count) => new() { fragments = new() { ["RARE"] = new() { ["dice_13"] = count } }, ShownBy = ActionShowStoreRewardPopup.Show };
        // The pieces are added before anything is shown, as the popup expects: the player then
        // owns 3 and 4, which is 7. The popup has to begin with what there was before its own 4,
        // so with 3, and reach 7 after the tap.
        DuzuRewardController.ApplyAllRewards(Pieces(3));
        DuzuRewardController.ApplyAllRewards(Pieces(4));
        var all = InventoryController.Instance.FindCard("dice_13")!.MaxFragments;
        DuzuRewardController.Instance.TriggerRewardFlow(Pieces(4));
        stage.Advance(3);
        Assert.Contains($"3 / {all}", play.Texts);
        Tap("CollectButton");
        stage.Advance(3);
        Assert.Contains($"7 / {all}", play.Texts);
        Tap("CloseButtonLayer");
        stage.Advance(1);
        Assert.False(IsShown(POPUPS.NEW_STORE_REWARD_POPUP));
    }

    /// <summary>The inventory shows single emojis, though the store sells them in packs.</summary>
    [Fact]
    public void Emojis_are_sold_lent_and_promised_by_the_pack()
    {
        // Lists kind and id of the emoji cards in a section. They are sorted, so the comparisons
        // below depend on what is there and not on where it stands.
        string[] Sold(StoreSection section) =>
            [.. section.GetCardsData!().Select(goods => goods.Thing!).Where(card => card.Kind.StartsWith("emoji", StringComparison.Ordinal))
                .Select(card => $"{card.Kind} {card.assetId}").Order()];
        var (sold, lent) = (Sold(StoreSections.Emojis), Sold(StoreSections.Rentals));
        Assert.Contains("emojiPack emoji_pack_5", sold);
        // The changes are made in the back end alone, so the client knows of the loan and the new
        // pack only after the receipt.
        backend.Database.Change(() =>
        {
            Service<Items>().Rent(Player.Pid, Catalogue.Shipped.Find("emojiPack", "5")!, 90_000, RentSource.Reward);
            Service<Items>().Add(Player.Pid, Catalogue.Shipped.Find("emojiPack", "2")!);
        });
        FetchReceipt();
        // What is for sale stays the same, although pack 2 is owned by now and pack 5 is lent.
        // Only the rentals change: they lose the pack that is lent.
        Assert.Equal(sold, Sold(StoreSections.Emojis));
        Assert.Equal(lent.Except(["emojiPack emoji_pack_5"]), Sold(StoreSections.Rentals));
        // A reward has to show the card of the whole pack in each case: 2 is owned, 3 is neither
        // given nor lent here, and 5 is lent.
        Assert.Equal(["emoji_pack_2", "emoji_pack_3", "emoji_pack_5"],
            new[] { "2", "3", "5" }.Select(id => RewardPreviewHandler.CardOf(new(TokkaraPassReward.RewardType.emojiPack, id, 1))?.assetId));
    }

    [Fact]
    public void Rules_of_borrowing_are_behind_a_button()
    {
        Tap("store");
        if (play.Find("Search") == null) Tap("SearchButton");
        play.Find("Search")!.GetComponent<TextField>()!.Text = "volcano";
        stage.Advance(.5);
        Tap("RulesButton");
        Assert.Contains(LanguageManager.Instance.GetText("RENT_RULES"), play.Texts);
    }

    /// <summary>Puts cash on sale for ten seconds: that is over before a receipt can bring other packs.</summary>
    private static IapPackages PutCashOnSale()
    {
        // The packs are changed in place and given to Take as if a server had sent them. The
        // timer_delta of 10,000 milliseconds makes the ten seconds. The same objects are returned,
        // so a caller can see what the end of the sale does to them.
        var packs = StoreController.Instance.ViewData;
        foreach (var pack in packs.gemsPacksInfo)
            pack.grantInfo.discountInfo = new()
            {
                offerPercent = 25, crossPrice = 1,
                offerApplied = new() { [DiscountInfo.FeatureForCashAndCoinSaleTimer] = new() { ["offer_percent"] = "25", ["timer_delta"] = "10000" } },
            };
        StoreController.Instance.Take(new StoreLogin { viewData = packs });
        return packs;
    }

    [Fact]
    public void Nobody_pays_for_a_sale_that_ends_while_they_are_at_the_till()
    {
        PutCashOnSale();
        // The checkout opens while the sale still runs, and 600 seconds away take the clock far
        // past its ten. Paying then has to end with a notice, and the back end, which is asked
        // directly, must have no order.
        StoreSections.Buy(StoreController.Instance.Cash[0], "test");
        stage.Advance(1);
        ComeBackAfter(600);
        stage.Advance(1);
        Tap("PayButton");
        stage.Advance(1);
        Assert.Contains(LanguageManager.Instance.GetText("PRICE_CHANGED"), play.Texts);
        Assert.Empty(Service<Orders>().Of(Player.Pid));
    }

    [Fact]
    public void A_sale_shows_at_the_purse_as_long_as_it_lasts()
    {
        var packs = PutCashOnSale();
        // The sign at the purse is told its own end, ten seconds like that of the packs. Two
        // seconds pass before the first look and ten more during the sleep, so the second look
        // comes after both ends.
        Player.SetEligibleFeatureOfferMeta(new() { offerPackType = "/store/cash", offerEndTime = 10_000 });
        stage.Advance(2);
        Assert.Equal("+25%", play.Find("Percent")?.GetComponent<Label>()!.Text);
        // The machine sleeps.
        ComeBackAfter(10);
        stage.Advance(1);
        Assert.Null(play.Find("Percent"));
        // What remains is round.
        Assert.All(packs.gemsPacksInfo, pack => Assert.Equal(pack.grantInfo.basePriceForDiscount, pack.grantInfo.basePrice));
    }

    /// <summary>The back end works out by its own what bundles save.</summary>
    [Fact]
    public void Packs_cost_the_same_on_both_sides()
    {
        var shop = JSONNode.Parse(new StreamReader(typeof(BackendHost).Assembly.GetManifestResourceStream("shop.json")!).ReadToEnd());
        // Ids and prices are compared in order, coins before cash, so packs in another order fail
        // too. A client's pack has a list of prices, and the last one is compared with the back
        // end's.
        Assert.Equal(shop["coins"]["packs"].Concat(shop["cash"]["packs"]).Select(pack => (pack["id"].Text, pack["price"].Double)),
            ConfigurationController.Instance.StoreConfiguration.PacksConfig.Select(pack => (pack.pkg_id, pack.price[^1])));
    }

    [Fact]
    public void At_a_table_the_store_has_only_what_helps_there()
    {
        JoinTable();
        PlayUntil(() => GameController.Instance.IsMyTurn());
        ActionShowStore.Create("coins").RunAction();
        stage.Advance(2);
        Assert.Contains($"{StoreController.Instance.Coins[0].amount:N0}", play.Texts);
        // A section takes part by its IsAtTheTable. The expected list fixes both which ones do and
        // their order, so it has to be changed along with a new section for the table.
        var shown = StoreSections.All.Where(section => section.IsAtTheTable).Select(section => section.Name).ToArray();
        Assert.Equal(["bundles", "coins", "epp", "starter_ladder", "season_pass", "event_pass", "cash", "treasure_trail", "exclusive"], shown);
        Assert.Null(play.Find("Looks"));
        // The page ends with its last packs: they come no higher, and theirs is the chosen tab.
        static string Chosen() =>
            PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)!.GetComponentsInChildren<Toggle>().Single(tab => tab.IsOn).Object.Name;
        ActionShowStore.Create("cash").RunAction();
        stage.Advance(2);
        // Chosen uses Single, so it fails when no tab is on and also when two are. Here the cash
        // can't reach the top of the page, and a choice made by what stands there would give
        // another tab.
        Assert.Equal("Cash", Chosen());
        // Also when a first purchase has made it shorter.
        stage.Fit(new(1280, 800));
        stage.Advance(1);
        ActionShowStore.Create("cash").RunAction();
        stage.Advance(1);
        // The purchase happens while the store is open at the cash, so the page changes under the
        // player and the tab has to hold.
        PaymentController.Instance.Purchase("cash_pack_1", "test");
        stage.Advance(1);
        Tap("PayButton");
        CollectPurchase();
        stage.Advance(1);
        Assert.Equal("Cash", Chosen());
    }
}
