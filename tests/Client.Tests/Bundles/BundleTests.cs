/*
 * Plays through the sale of bundles, from the entry in the lobby or the card in the store, past
 * the test checkout, to the coins, cash and things that arrive. A test that needs its own offer
 * replaces the backend's content first and then signs in or reloads, so that the client works with
 * it. Open, Pay and Collect are the usual path and belong in this order; refusals and broken calls
 * are put in between. The player begins with 5,000 coins and 50 cash, and the expected sums build
 * on that.
 */
using SkiaSharp;

namespace Duzu.Tests;

public sealed class BundleTests : OnlineLobby
{
    /// <summary>Ends the event in which bought cash brings something more.</summary>
    public BundleTests() =>
        SetContent("treasureTrail",
            """{ "when": { "begins": "2020-01-01T00:00:00Z", "hours": 1, "everyDays": 0 }, "tiers": [{ "points": 1, "reward": { "coins": 1 } }] }""");

    /// <summary>
    /// Asks the client's inventory and not the backend's database, so a thing counts only when the
    /// client knows of it.
    /// </summary>
    private static bool Has(string kind, string id) => InventoryController.Instance.IsInventoryIdOwned(kind, id);

    /// <summary>Opens an entry of the lobby, which may stand behind "All events".</summary>
    private void Open(LobbyEntry entry)
    {
        Assert.True(entry.IsThere());
        entry.Press();
        stage.Advance(1);
    }

    /// <summary>
    /// The parameters stand in the reverse order of the taps: the price opens the till first, then
    /// the button there pays or, as "RefuseButton", declines.
    /// </summary>
    private void Pay(string button = "PayButton", string price = "BuyButton")
    {
        Tap(price);
        Tap(button);
    }

    /// <summary>
    /// The extra second lets the client settle before the balances are compared.
    /// </summary>
    private void Collect()
    {
        CollectPurchase();
        stage.Advance(1);
    }

    /// <summary>
    /// The pack's 5,000 coins and 30 cash turn 5,000 and 50 into 10,000 and 80. The same sums must
    /// stand after a restart of the backend and a new receipt, which shows that the purchase is
    /// kept and not granted a second time.
    /// </summary>
    [Fact]
    public void A_bundle_brings_what_it_has_shown_and_is_gone_then()
    {
        Open(LobbyEntries.Find("starter_pack"));
        Assert.All(new[] { "5,000", "30", "$2" }, text => Assert.Contains(text, play.Texts));
        // Refused first: the popup has to stay open behind the message, so that the same offer can
        // be paid for right after.
        Pay("RefuseButton");
        Tap("ContinueButton");
        Assert.True(IsShown(POPUPS.STARTERPACK_POPUP));
        Pay();
        Await(() => !IsShown(POPUPS.STARTERPACK_POPUP));
        Collect();
        Assert.Equal((10_000, 80, true, true), (Player.Coins, Player.Cash, Has("dice", "11"), Has("frame", "5")));
        Await(() => !LobbyEntries.Find("starter_pack").IsThere());
        RestartBackend();
        FetchReceipt();
        Assert.Equal((10_000, 80), (Player.Coins, Player.Cash));
        Assert.Empty(BundleController.Instance.At("starter"));
    }

    /// <summary>
    /// The bundle is only for players who haven't paid. Buying an unrelated coin pack ends that, so
    /// the entry has to vanish though the bundle itself was never bought.
    /// </summary>
    [Fact]
    public void What_is_for_a_first_purchase_is_gone_when_something_else_was_the_first()
    {
        SetContent("bundles", """{ "bundles": [{ "id": "f", "title": "BUNDLE_FIRST", "place": "first", "price": 1, "for": { "unpaid": true }, "items": [[{ "coins": 9 }]] }] }""");
        SignInAnew();
        Assert.True(LobbyEntries.Find("first_pack").IsThere());
        PaymentController.Instance.Purchase("coins_pack_1", "test");
        stage.Advance(1);
        Tap("PayButton");
        Await(() => !LobbyEntries.Find("first_pack").IsThere());
    }

    /// <summary>Several answers tell of the same packs, also while somebody stands at the till.</summary>
    [Fact]
    public void An_offer_has_one_name_and_one_price_at_the_till_whoever_tells_of_it()
    {
        // The packs for who hasn't paid begin a day after the first login.
        RestartBackend(TimeSpan.FromDays(2));
        BeginAnew();
        // Later it would lie over the till.
        Await(() => IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP));
        PopupController.Instance.HideAllActivePopups();
        // Writes each product as one text of key, description and prices, so a change in any of
        // them shows up in a plain comparison.
        static Dictionary<string, string> Sold() => PaymentController.Instance.Products.ToDictionary(product => product.Key,
            product => $"{product.Key}: {product.Value.description_text}, {string.Join('/', product.Value.price)}");
        // Taken before anything is bought; the later answers are measured against this state.
        var sold = Sold();
        Assert.Contains("early_small", sold.Keys);
        PaymentController.Instance.Purchase("rescue_small", "test");
        Assert.Contains(LanguageManager.Instance.GetText("OUT_OF_CURRENCY_TITLE"), play.Texts);
        // Each of these calls brings an answer that tells of packs while the till is still open.
        foreach (var ask in new[] { FetchReceipt, FetchExtended, SignInAnew })
        {
            ask();
            var now = Sold();
            // Looks the products up by the earlier keys: one that has disappeared fails the
            // lookup, while additional ones are let through.
            Assert.Equal(sold.Values, sold.Keys.Select(product => now[product]));
        }
        Tap("PayButton");
        CollectPurchase();
        // The backend must hold exactly one order for the pack, in spite of the answers that came
        // in between.
        Assert.Single(Service<Backend.Players.Orders>().Of(Player.Pid)["rescue_small"]);
    }

    [Fact]
    public void What_is_sold_once_a_day_is_for_sale_again_at_midnight()
    {
        SetContent("bundles", """{ "bundles": [{ "id": "day", "title": "BUNDLE_FIRST", "place": "store", "price": 1, "perDay": 1, "items": [[{ "coins": 100 }]] }] }""");
        // Puts the backend's clock 40 seconds before the next midnight. At 15:00:00, for example,
        // it goes ahead by 8:59:20.
        Backend.ServerTime.Ahead = Calendar.Now.Date.AddDays(1) - Calendar.Now.UtcDateTime - TimeSpan.FromSeconds(40);
        LoginController.Instance.ReloadGame();
        Await(() => InLobby && BundleController.Instance.Find("day") != null);
        // Reports the purchase directly to the controller, since only the waiting time matters
        // here and not the till.
        BundleController.Instance.OnBundlePurchase("day");
        long Left() => BundleController.Instance.SecondsUntilNext(BundleController.Instance.Find("day")!);
        // The wait may be shorter than 40 seconds because the clock has run on during the reload,
        // but it can't be over yet.
        Assert.InRange(Left(), 1, 40);
        stage.Advance(Left());
        Assert.Equal(0, Left());
    }

    [Fact]
    public void The_store_turns_no_page_while_somebody_pays()
    {
        ActionShowStore.Create(bundlePackId: "bundle_lantern").RunAction();
        stage.Advance(3);
        var shelf = PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)!.GetComponentInChildren<BundleShelf>()!;
        // The card in front is the one whose horizontal position is nearest to the middle of the
        // shelf.
        var card = shelf.Object.GetComponentsInChildren<BuyPopupBundlePackLayer>().MinBy(card => Math.Abs(card.Frame.Position.X - shelf.Frame.Position.X))!;
        card.Object.GetComponentInChildren<OfferButton>()!.GetComponent<Button>()!.Click();
        Await(() => play.Find("RefuseButton") != null);
        // Goes second by second for a minute and looks each time; a single look at the end would
        // miss a shelf that had turned all the way round.
        for (var i = 0; i < 60; i++)
        {
            stage.Advance(1);
            Assert.Equal("bundle_lantern", shelf.Current);
        }
        Tap("RefuseButton");
        // Once the till is closed the shelf must turn by itself again, which also proves that it
        // was the payment that held it.
        Await(() => shelf.Current != "bundle_lantern");
        // A price at the side only brings its bundle to the front.
        var side = shelf.Object.GetComponentsInChildren<BuyPopupBundlePackLayer>().First(card => !card.IsThisBannerCentered);
        side.Object.GetComponentInChildren<OfferButton>()!.GetComponent<Button>()!.Click();
        stage.Advance(1);
        Assert.Equal((true, false), (side.IsThisBannerCentered, IsShown(POPUPS.TEST_CHECKOUT_POPUP)));
    }

    [Fact]
    public void The_store_turns_no_page_under_the_keys_and_takes_them_along_when_they_turn_it()
    {
        ActionShowStore.Create(bundlePackId: "bundle_lantern").RunAction();
        stage.Advance(3);
        var popup = PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)!;
        var shelf = popup.GetComponentInChildren<BundleShelf>()!;
        // Looked up anew on each call, because another card is in the middle after a turn. Single
        // also fails when no card or more than one claims to be centered.
        Button Price() => shelf.Object.GetComponentsInChildren<BuyPopupBundlePackLayer>().Single(card => card.IsThisBannerCentered)
            .Object.FindDeep("BuyButton")!.GetComponent<Button>()!;
        Price().Focus();
        // With the focus on the price the shelf has to stand still for the whole minute, though
        // nobody is paying.
        stage.Advance(60);
        Assert.Equal(("bundle_lantern", true), (shelf.Current, Price().HasFocus));
        play.Press(Key.Right);
        stage.Advance(1);
        Assert.NotEqual("bundle_lantern", shelf.Current);
        // The focus must have moved to the price of the new card in the middle; on the old card it
        // would be at the side.
        Assert.True(Price().HasFocus);
        // A sideways turn of the wheel moves the shelf back by one, whereas the upright turn below
        // must leave it alone and scroll the list.
        stage.Inputs.Wheel(shelf.Frame.Position, new(-1, 0));
        stage.Advance(1);
        Assert.Equal("bundle_lantern", shelf.Current);
        // The wheel goes on down the page.
        stage.Inputs.Wheel(shelf.Frame.Position, new(0, -1));
        stage.Advance(1);
        Assert.Equal("bundle_lantern", shelf.Current);
        Assert.True(popup.GetComponentInChildren<CellList>()!.View.Offset.Y > 0);
    }

    [Fact]
    public void What_was_paid_for_before_the_link_broke_comes_once()
    {
        // Breaks the calls to "/finish" without end, so the payment is made but its completion
        // doesn't get through. Setting the number to 0 later mends the link.
        Lose("/finish", int.MaxValue);
        Open(LobbyEntries.Find("starter_pack"));
        Pay();
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("ORDER_PROCESS_1")));
        stage.Advance(1);
        Tap("ContinueButton");
        RestartBackend();
        Lose("/finish", 0);
        Collect();
        // The pack has come once, and no pending purchase is left that could be asked for again.
        Assert.Equal((10_000, 80, 0), (Player.Coins, Player.Cash, DuzuCache.PendingPurchase.Count));
    }

    /// <summary>
    /// The buttons show the price again, also in a popup that is opened anew, and whoever taps one reads what has become of their money.
    /// </summary>
    [Fact]
    public void What_is_paid_and_refused_can_be_asked_for_again_and_comes_once()
    {
        Refuse("/finish", "not now");
        Open(LobbyEntries.Find("starter_pack"));
        Pay();
        // The first round meets the refusal of the payment and keeps "not now", so the tap is
        // refused again. The second round meets that refusal and lifts it with null, so its tap
        // brings the goods.
        foreach (var reason in new[] { "not now", null })
        {
            Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("ORDER_REFUSED")));
            stage.Advance(3);
            // Calls still under way must be answered before the refusal is changed, or they might
            // get the answer meant for the next tap.
            Await(AllIsAnswered);
            PopupController.Instance.HideAllActivePopups();
            stage.Advance(1);
            Refuse("/finish", reason);
            Open(LobbyEntries.Find("starter_pack"));
            Tap("BuyButton");
            // The money has been taken already, so the tap may only ask for the goods again and
            // mustn't open the till a second time.
            Assert.False(IsShown(POPUPS.TEST_CHECKOUT_POPUP));
        }
        Collect();
        Assert.Equal((10_000, 80, 0), (Player.Coins, Player.Cash, DuzuCache.PendingPurchase.Count));
    }

    /// <summary>
    /// Both ways out of the popup are tried in turn; the second round also shows that the entry can
    /// be opened again after the first.
    /// </summary>
    [Fact]
    public void Whoever_wants_nothing_is_back_where_they_were()
    {
        foreach (var way in new[] { "NoButton", "CloseButton" })
        {
            Open(LobbyEntries.Find("starter_pack"));
            Tap(way);
            Assert.False(IsShown(POPUPS.STARTERPACK_POPUP));
        }
        Assert.True(InLobby);
    }

    [Fact]
    public void A_bundle_stands_before_its_own_background_and_is_bought_in_the_store()
    {
        DuzuCache.IsAppFirstLaunchAfterInstall = false;
        // The picture bundles have to come from the test's backend, so the address is set before
        // the popup asks for its background.
        ConstantsDuzu.AssetBundleBaseUrl = backend.Address + "/content/assets/bundles/";
        SetContent("bundles", """{ "bundles": [{ "id": "w", "title": "BUNDLE_WINTER", "place": "store", "price": 5, "look": "bundle-snow","""
            + """ "items": [[{ "assets": { "reward": { "dice": { "id": ["8"] } } } }], [{ "coins": 5000 }]] }] }""");
        SignInAnew();
        BundleDovoredozPopup_v2.Show(BundleController.Instance.Find("w")!);
        // The background is waited for because it isn't there at once when the popup appears.
        Await(() => play.Find("Backdrop") is { IsActive: true });
        play.Advance(1);
        Tap("BuyButton");
        // The price in this popup leads to the store with the till on top of it, and the popup
        // itself has to be gone.
        Await(() => IsShown(POPUPS.STORE_POPUP_NEW) && IsShown(POPUPS.TEST_CHECKOUT_POPUP));
        Assert.False(IsShown(POPUPS.BUNDLE_DOVOREDOZ_POPUP_V2));
        Tap("PayButton");
        Collect();
        Assert.Equal((10_000, true), (Player.Coins, Has("dice", "8")));
    }

    /// <summary>
    /// Offers four dice, of which two must be chosen, and 100 coins that come in any case. With
    /// waits set to false the caller gets control while the cards are still flying.
    /// </summary>
    private void OpenChoice(bool waits = true)
    {
        string Thing(string id) => $$$"""[{ "assets": { "reward": { "dice": { "id": ["{{{id}}}"] } } } }]""";
        SetContent("bundles", $$"""{ "bundles": [{ "id": "c", "title": "CUSTOM_BUNDLE", "place": "custom_bundle", "price": 3, "required": 2, "items": [[{ "coins": 100 }]],"""
            + $$""" "options": [{{Thing("8")}}, {{Thing("9")}}, {{Thing("10")}}, {{Thing("11")}}] }] }""");
        SignInAnew();
        Open(LobbyEntries.Find("custom_bundle"));
        // The things fly to their places first.
        if (waits) stage.Advance(2);
    }

    [Fact]
    public void Things_to_choose_from_are_in_their_places_when_the_window_changes_while_they_are_dealt()
    {
        stage.Fit(new(720, 1280));
        OpenChoice(waits: false);
        // Positions are rounded to whole units, so tiny remainders of a movement don't count as a
        // difference.
        string Places() => string.Join(' ', stage.Scenes.FindComponents<CustomBundleItemCard>().Select(card => $"{card.Frame.Position:0} {card.Frame.Scale.X}"));
        stage.Fit(new(1920, 1010));
        stage.Advance(.2);
        // Remembered a fifth of a second after the change and compared three seconds later: a card
        // still flying, or flying to its place in the old window, would give another text.
        var places = Places();
        stage.Advance(3);
        Assert.Equal(Places(), places);
    }

    [Fact]
    public void The_arrow_points_to_what_can_be_chosen_below_it_or_beside_it()
    {
        stage.Fit(new(720, 1280));
        OpenChoice();
        // Upright, the arrow keeps its rotation of 0; in the wide window it is turned by 90. The
        // first size comes again at the end to show that the turn is taken back.
        foreach (var (width, height, turn) in new[] { (720, 1280, 0), (1920, 1010, 90), (720, 1280, 0) })
        {
            stage.Fit(new(width, height));
            stage.Advance(.5);
            play.KeepPicture($"choice-{width}");
            Assert.Equal(turn, play.Find("selectionArrow")!.Parent!.Frame.Rotation);
        }
    }

    [Fact]
    public void Of_a_bundle_to_choose_from_exactly_what_was_chosen_comes()
    {
        OpenChoice();
        // The third drops the first.
        foreach (var place in new[] { 0, 1, 3 })
        {
            // Two are required, so the button is off before the first and the second choice and on
            // before the third. Choosing places 0, 1 and 3 picks dice 8, 9 and 11, of which 8
            // drops out.
            Assert.Equal(place == 3, play.Find("purchaseBuyButton")!.GetComponent<Button>()!.Interactable);
            PopupController.Instance.GetPopup(POPUPS.CUSTOM_BUNDLES_POPUP, true)!.GetComponentsInChildren<CustomBundleItemCard>().ElementAt(place)
                .GetComponent<Button>()!.Click();
        }
        stage.Advance(1);
        Pay("RefuseButton", "purchaseBuyButton");
        // After the refusal the retry leads to the till again, and what was chosen must still
        // hold.
        Pay(price: "RetryPurchaseLayer");
        Collect();
        Assert.Equal(["9", "11"], new[] { "8", "9", "10", "11" }.Where(id => Has("dice", id)));
        Assert.Equal(5100, Player.Coins);
    }

    /// <summary>Whoever buys the offer first sees what was in it.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Between_two_games_only_likely_payers_see_an_offer_and_however_it_is_closed_the_next_game_begins(bool isBought)
    {
        SetContent("bundles", """{ "bundles": [{ "id": "e", "title": "BUNDLE_FIRST", "place": "epp", "price": 1, "for": { "unpaid": true }, "items": [[{ "coins": 2500 }]] }] }""");
        // Without ladders no other offer of that kind can come between the games; the starter pack
        // is marked as shown below for the same reason.
        SetContent("ladders", "{}");
        FetchExtended();
        SignInAnew();
        BundleController.MarkPopupShownForBundleId("starter_pack");
        var games = GameController.Instance;
        games.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, SKColors.Blue);
        Await(() => games.IsActive() && !SceneController.Instance.IsSwitching);
        // Asks for the next game and follows it until another room is active. When an offer is
        // due, the room must stay the same until the offer, and after a purchase the reward too,
        // has been closed.
        void PlayOn(bool isOffered)
        {
            var last = games.Game!.RoomId;
            Assert.True(games.OnNextGame());
            if (isOffered)
            {
                Await(() => IsShown(POPUPS.NEWPLAYER_IAP_POPUP));
                stage.Advance(1);
                Assert.All(new[] { "2,500", "$1" }, text => Assert.Contains(play.Texts, shown => shown.StartsWith(text, StringComparison.Ordinal)));
                Assert.Equal(last, games.Game.RoomId);
                if (isBought)
                {
                    Pay(price: "btnReference");
                    Await(() => IsShown(POPUPS.NEW_STORE_REWARD_POPUP));
                    stage.Advance(2);
                    Assert.Equal(last, games.Game.RoomId);
                    Tap("CollectButton");
                }
                else Tap("NoButton");
            }
            Await(() => games.Game is { } next && next.RoomId != last && games.IsActive());
            Assert.False(IsShown(POPUPS.NEWPLAYER_IAP_POPUP));
        }

        games.NextGamePlayedCount = 4;
        PlayOn(isOffered: false);
        // Only this answer makes the player a likely payer, so the round before it had no offer.
        // The limits of 9 are far above the single showing and can't be what keeps the offer away
        // in the last round.
        EcpmPotentialPayer.Instance.OnLogin(new()
        {
            iapEligible = true, config = JSONNode.ParseOrNone("""{ "version": "1", "client_data": { "AutoShowFrequencyPopup": { "session_frequency": 9, "life_time_frequency": 9 } } }"""),
        });
        PlayOn(isOffered: true);
        // Once a day.
        PlayOn(isOffered: false);
    }
}
