/*
 * Buys packs in a running game against a real backend and breaks the line, the server or the game
 * at different moments of the purchase. A purchase goes from PaymentController through the test
 * checkout to the server's "/finish", waits in DuzuCache.PendingPurchase until it's settled, and
 * is then shown in a reward popup to be collected. Lose, Delay, Refuse and page_ disturb the
 * answer to "/finish"; ProcessPendingPayments, a restart or the store asks again. The tests mostly
 * end by checking that nothing waits and that the goods came exactly once.
 */
namespace Duzu.Tests;

public sealed class PurchaseTests : OnlineLobby
{
    /// <summary>
    /// What the test store has on disk; a file that doesn't exist yet counts as a store without
    /// orders.
    /// </summary>
    private static string Orders => File.Exists(AppFolder.Inside("test-store.json")) ? File.ReadAllText(AppFolder.Inside("test-store.json")) : "";
    /// <summary>
    /// A purchase is over only when both sides have let go of it: the game's own list is empty and
    /// the store's file holds no order. Looking at one alone would miss a payment that the other
    /// still keeps.
    /// </summary>
    private static bool NothingWaits => DuzuCache.PendingPurchase.Count == 0 && !Orders.Contains("orderId");

    /// <summary>
    /// Buys the first product whose id begins with the given text and ends the checkout with the
    /// given button. The purchase is asked for twice and the button tapped twice on purpose, so
    /// each test that uses this also proves that a double tap neither pays nor gives twice.
    /// </summary>
    private void Choose(string button, string pack = "coins_pack_2")
    {
        var product = PaymentController.Instance.Products.Keys.First(id => id.StartsWith(pack, StringComparison.Ordinal));
        // Read before the purchase, since the tests later expect exactly 5000 + promised_ coins.
        promised_ = StoreController.Instance.Coins[1].amount;
        PaymentController.Instance.Purchase(product, "test");
        PaymentController.Instance.Purchase(product, "test");
        stage.Advance(1);
        // The place is kept because the first tap may close the popup, and the button couldn't be
        // found for the second.
        var place = play.Find(button)!.Frame.Position;
        play.Tap(place);
        play.Tap(place);
        stage.Advance(.1);
    }

    /// <summary>The coins that the pack had when it was bought; the next one may hold fewer.</summary>
    private long promised_;

    [Fact]
    public void A_pack_comes_once_when_it_is_paid_and_not_at_all_when_it_is_not()
    {
        foreach (var button in new[] { "RefuseButton", "CloseButton" })
        {
            Choose(button);
            stage.Advance(1);
            // A refusal is followed by a message that must be closed before the next round can
            // buy; closing the checkout leaves none.
            if (button == "RefuseButton") Tap("ContinueButton");
            Assert.True(NothingWaits);
        }
        Choose("PayButton");
        Await(() => NothingWaits);
        CollectPurchase();
        Assert.Equal(5000 + promised_, Player.Coins);
        // The balance is read anew from a restarted server, which shows that the coins were stored
        // there and not only added in the game.
        RestartBackend();
        FetchReceipt();
        Assert.Equal(5000 + promised_, Player.Coins);
    }

    /// <summary>What is read in India beside a product is what the till asks for.</summary>
    [Fact]
    public void Every_product_has_a_price_in_rupees_and_one_in_dollars()
    {
        // Events must be running for their products to be on the list. The images checked below
        // prove that they are; without that, the price check could pass by having too little to
        // look at.
        BeginEvents(hoursAgo: 30, "winStreak", "collectionEvent", "race", "puzzles", "miniEvents", "coOp", "albums", "quests");
        BeginAnew();
        var products = PaymentController.Instance.Products;
        Assert.Superset(new HashSet<string> { "Art/season-pass", "Art/crown", "Art/ticket-spin-gold" }, products.Values.Select(product => product.image).ToHashSet());
        // The list of offenders must be empty. A price needs exactly two numbers, the first at
        // least ten times the second: 399 and 4.79 pass, as 399 is above 47.9, while the same two
        // swapped fail, as 4.79 is below 3990.
        Assert.Empty(from product in products.Values
                     where product.price is not [var rupees, var dollars] || rupees < 10 * dollars
                     select $"{product.pkg_id}: {string.Join(' ', product.price)}");
    }

    /// <summary>The file changes while they stand at the till, and the server ends before they hear of their payment.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_has_paid_to_play_on_plays_on_and_has_something_for_it(bool wasFreeAnyhow)
    {
        // Writes the penalties anew with one punished player and the pack that pays the bail.
        // Calling it again replaces both, which is how the pack changes from "bail" to "ransom"
        // below while the checkout is open.
        void Punish(string pid, string pack) => SetContent("penalties",
            $$"""{ "bail": { "pack": "{{pack}}", "price": 3 }, "players": { "{{pid}}": { "offence": "a", "bail": true } } }""");
        Punish(Player.Pid, "bail");
        FetchReceipt();
        Await(() => IsShown(POPUPS.JAILING_POPUP));
        stage.Advance(1);
        // No answer to "/finish" gets through until this is set back to 0, so the player has paid
        // and is still blocked.
        Lose("/finish", int.MaxValue);
        Tap("BailNowBtn");
        Punish(wasFreeAnyhow ? "somebody else" : Player.Pid, "ransom");
        Tap("PayButton");
        stage.Advance(1);
        Assert.True(UserController.Instance.IsGameBlocked());
        RestartBackend();
        Lose("", 0);
        var before = Player.Cash;
        Await(() => !IsShown(POPUPS.JAILING_POPUP));
        // Two ends are possible: the payment bought the freedom and nothing is left to show, or
        // the player was free already and a reward waits to be collected, which keeps the purchase
        // pending until then.
        Await(() => NothingWaits || IsShown(POPUPS.NEW_STORE_REWARD_POPUP));
        if (wasFreeAnyhow) CollectPurchase();
        // Somebody who was free anyhow gets 90 cash for the payment; somebody who was freed by it
        // gets no cash besides.
        Assert.Equal((false, wasFreeAnyhow ? 90 : 0), (UserController.Instance.IsGameBlocked(), Player.Cash - before));
    }

    [Fact]
    public void Players_can_only_pay_or_leave()
    {
        // Takes away the further buttons that other tests use to refuse or interrupt a payment. It
        // must be set before the checkout opens.
        TestCheckoutPopup.HasOtherEnds = false;
        PaymentController.Instance.Purchase("cash_pack_1", "test");
        stage.Advance(1);
        Assert.Equal(["PayButton", "CloseButton"], PopupController.Instance.GetPopup(POPUPS.TEST_CHECKOUT_POPUP, true)!.GetComponentsInChildren<Button>()
            .Select(button => button.Object.Name).Where(name => name.EndsWith("Button", StringComparison.Ordinal)));
    }

    [Fact]
    public void The_steps_of_a_purchase_are_told_at_once()
    {
        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.Accepted;
        // The address may end with a slash, which is trimmed so that the path has only one. It's
        // set before the purchase, because the steps are reported while it runs.
        TW.StatsController.GetInstance()!.SetServerUrl($"{backend.Address}".TrimEnd('/') + "/stats/s");
        Choose("RefuseButton");
        var store = Service<IEnumerable<Backend.Feature>>().OfType<Backend.Statistics.StatisticsFeature>().Single().Store;
        // Waits for the row without restarting or leaving the game, so the step must be sent by
        // itself.
        Await(() => store.All().Any(row => row.Row.StartsWith("purchase,1,startPurchaseFlow,fail", StringComparison.Ordinal)));
    }

    [Fact]
    public void What_somebody_gives_the_player_shows_once_however_often_it_is_told()
    {
        var cash = Player.Cash;
        for (var i = 0; i < 2; i++)
        {
            // Both rounds carry the same transaction, "tx-1". The first one shows the popup and a
            // balance raised by 50; the second must show nothing.
            ActionShowCoinsCashUpdate.Create(new CashUpdateInfo("1", 50, "tx-1", "")).RunAction();
            Assert.Equal(i == 0, IsShown(POPUPS.PAYMENT_FEEDBACK));
            stage.Advance(1);
            if (i > 0) continue;
            Assert.Contains($"{cash + 50}", play.Texts);
            Tap("ContinueButton");
            stage.Advance(1);
        }
        // The server has the last word on the balance.
        Await(() => Player.Cash == cash);
    }

    private string page_ = "";
    /// <summary>
    /// Replaces the answer to "/finish" by page_ while that holds a text; other paths, and an empty
    /// page_, leave the answer as it came.
    /// </summary>
    protected override string? Deliver(string path, string answer) =>
        page_.Length > 0 && path.EndsWith("/finish", StringComparison.Ordinal) ? page_ : answer;

    /// <summary>The answer is lost, a page of somebody else comes in its place, or the server fails.</summary>
    [Theory, InlineData("nothing"), InlineData("a page"), InlineData("a failure")]
    public void What_the_server_does_not_answer_is_told_of_and_comes_once_by_itself_later(string answer)
    {
        if (answer == "nothing") Lose("/finish", int.MaxValue);
        else if (answer == "a page") page_ = "<html>Welcome to our hotel</html>";
        else Rename("orders", "lost_orders");
        Choose("PayButton");
        AwaitWord();
        // Nobody pays for it a second time meanwhile, nor for another pack that holds so much only as the first one.
        foreach (var pay in new Action[]
        {
            () => StoreSections.Cash.GetCardsData().First().OnCardClicked(null!),
            () => PaymentController.Instance.Purchase(DuzuCache.PendingPurchase[0].purchaseConfig!.pkg_id, "test"),
        })
        {
            Tap("ContinueButton");
            pay();
            stage.Advance(1);
            // No checkout may open while the first payment is unsettled; instead the player reads
            // the same message again, which the next round then closes.
            Assert.False(IsShown(POPUPS.TEST_CHECKOUT_POPUP));
            AwaitWord();
        }
        if (answer == "a failure") Rename("lost_orders", "orders");
        page_ = "";
        RestartBackend();
        Lose("/finish", 0);
        Await(() => NothingWaits);
        stage.Advance(1);
        // The order is settled by the game itself after the server is back, so no message about a
        // delay may be left or shown again.
        Assert.False(IsShown(POPUPS.PAYMENT_FEEDBACK));
        CollectPurchase();
        FetchReceipt();
        Assert.Equal(5000 + promised_, Player.Coins);
    }

    [Fact]
    public void An_order_that_is_refused_for_good_is_told_of_once_and_still_comes_when_the_server_knows_it()
    {
        void AwaitRefusal()
        {
            Await(() => IsShown(POPUPS.PAYMENT_FEEDBACK));
            stage.Advance(1);
            Assert.Contains(LanguageManager.Instance.GetText("ORDER_REFUSED"), play.Texts);
            Tap("ContinueButton");
        }
        // Unlike a lost answer, this is a clear no from the server. The purchase still stays in
        // the pending list and goes on being asked for.
        Refuse("/finish", "There is no such pack");
        Choose("PayButton");
        AwaitRefusal();
        for (var start = 0; start < 2; start++)
        {
            PaymentController.Instance.Object.Destroy();
            Restart(flush: false);
            LoginController.Instance.ReloadGame();
            // The count is taken first so that a rise proves a new request in this session.
            // Without that, the missing popup below could simply mean that nobody had asked yet.
            var asked = DuzuCache.PendingPurchase[0].RetryCount;
            Await(() => InLobby && DuzuCache.PendingPurchase[0].RetryCount > asked);
            stage.Advance(5);
            Assert.False(IsShown(POPUPS.PAYMENT_FEEDBACK));
        }
        // Its price can be tapped again: that asks again, and costs nothing.
        var pack = DuzuCache.PendingPurchase[0].purchaseConfig!.pkg_id;
        // A refused order doesn't count as paid, whereas one that merely waits for its answer
        // does.
        Assert.False(PaymentController.Instance.IsPaid(pack));
        PaymentController.Instance.Purchase(pack, "test");
        AwaitRefusal();
        Assert.Equal(5000, Player.Coins);

        // Asked for again while a refusal is still on its way.
        var refusal = Delay("/finish");
        // Sends a request whose refusal is held back, lifts the refusal, and asks once more while
        // the first request is still open. The late refusal must not cancel or swallow the second
        // request, which is the one that brings the coins.
        PaymentController.Instance.ProcessPendingPayments();
        Await(() => refusal.IsGiven);
        Refuse("/finish", null);
        PaymentController.Instance.ProcessPendingPayments();
        refusal.Arrive();
        Await(() => NothingWaits);
        CollectPurchase();
        Assert.Equal(5000 + promised_, Player.Coins);
    }

    /// <summary>
    /// Makes the server fail in its database and mends it again when called with the names swapped;
    /// the rows stay in the table meanwhile.
    /// </summary>
    private void Rename(string table, string name) => backend.Database.Change(() => { backend.Database.Execute($"ALTER TABLE {table} RENAME TO {name}"); });

    /// <summary>
    /// Waits for the message that a payment is still being processed and leaves it open, so callers
    /// must tap "ContinueButton" before they go on.
    /// </summary>
    private void AwaitWord()
    {
        Await(() => IsShown(POPUPS.PAYMENT_FEEDBACK));
        stage.Advance(1);
        Assert.Contains(LanguageManager.Instance.GetText("ORDER_PROCESS_1"), play.Texts);
    }

    /// <summary>The game's word is lost on the way, the answer is lost, or the game doesn't even hear of the payment.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void Whatever_is_sold_comes_once_wherever_the_line_breaks(bool isAtTheTable)
    {
        Await(() => GemsDropController.Instance.Data.configs.Count > 0);
        if (isAtTheTable)
        {
            JoinTable();
            PlayUntil(() => GameController.Instance.IsMyTurn());
            stage.Advance(2);
        }
        string[] sold = ["coins_pack_2", "cash_pack_5", "starter_pack", "no_ads_7", "voice_week"];
        foreach (var (i, pack) in sold.Index())
        {
            // The five packs mix the ways to fail: the first, third and fifth get no answer, and
            // the third is also interrupted at the checkout. The second and fourth go through
            // undisturbed.
            Lose("/finish", i % 2 == 0 ? int.MaxValue : 0);
            PaymentController.Instance.Purchase(pack, "test");
            stage.Advance(1);
            Tap(i % 3 == 2 ? "InterruptButton" : "PayButton");
            long Given() => backend.Database.Query("SELECT COUNT(*) FROM orders WHERE pack = $pack", row => row.GetInt64(0), ("$pack", pack))[0];
            // For a payment that the game heard of, the server books the order even when its
            // answer is lost. After an interruption there's nothing to wait for, as the order is
            // booked only when it's asked for again below.
            if (i % 3 != 2) Await(() => Given() == 1);
            stage.Advance(1);
            Lose("/finish", 0);
            PaymentController.Instance.ProcessPendingPayments();
            // One is seen after the other.
            Await(() =>
            {
                // Popups are closed at each look, because a reward on the screen holds up the ones
                // behind it and their purchases would stay pending.
                PopupController.Instance.HideAllActivePopups();
                return NothingWaits;
            });
            // Asking again for an order that was already booked must not add a second row. The
            // pack is compared too, so that a failure names it.
            Assert.Equal((pack, 1L), (pack, Given()));
            stage.Advance(1);
        }
        FetchReceipt();
        // The game's coins and the server's must agree after all the repeated requests, or
        // something was counted twice or lost on one side.
        Assert.Equal(UserController.Instance.Purse.Owned.Coins, Service<Backend.Players.PlayerStore>().Find(Player.Pid)!.Coins);
    }

    [Fact]
    public void What_the_game_has_not_heard_of_is_held_and_comes_to_its_buyer_when_the_store_opens()
    {
        Choose("InterruptButton");
        AwaitWord();
        Tap("ContinueButton");
        Assert.Contains(PaymentController.Instance.Products.Keys, PaymentController.Instance.IsPaid);
        var buyer = DuzuCache.Pid;
        // With another player logged in, the held purchase must neither be given to that player
        // nor be dropped from the list.
        DuzuCache.Pid = "somebody else";
        PaymentController.Instance.ProcessPendingPayments();
        stage.Advance(1);
        Assert.Equal((5000, false), (Player.Coins, NothingWaits));
        DuzuCache.Pid = buyer;
        // Opening the store is enough to settle it; the pending payments aren't processed by hand
        // here.
        Tap("store");
        Await(() => NothingWaits);
        CollectPurchase();
        Assert.Equal(5000 + promised_, Player.Coins);
    }

    /// <summary>The game or the session ends after the server has given it and before anybody has seen it, in the lobby or at a table.</summary>
    [Theory, InlineData(false, true), InlineData(true, true), InlineData(false, false)]
    public void What_came_while_the_game_was_killed_or_began_anew_is_seen_the_next_time(bool isAtTheTable, bool isKilled)
    {
        if (isAtTheTable)
        {
            JoinTable();
            PlayUntil(() => GameController.Instance.IsMyTurn());
            stage.Advance(2);
        }
        Buy("cash_pack_1");
        Await(() => IsShown(POPUPS.NEW_STORE_REWARD_POPUP));
        // What has come waits until the one before was collected.
        Buy("coins_pack_1");
        // The pattern fits a list of exactly one purchase that the server has given. The first
        // pack has left the list once its popup is shown, while the second waits behind it.
        Await(() => DuzuCache.PendingPurchase is [{ State: PaymentState.Given }]);
        if (isKilled)
        {
            PaymentController.Instance.Object.Destroy();
            // Restarts without flushing, as a killed game would, so only what was already saved is
            // there afterwards. In the other case the session alone begins anew.
            Restart(flush: false);
        }
        LoginController.Instance.ReloadGame();
        Await(() => InLobby && IsShown(POPUPS.NEW_STORE_REWARD_POPUP));
        Assert.True(NothingWaits);
        // Both packs were booked once, so showing the reward again hasn't led to another order.
        Assert.Equal(2L, backend.Database.Query("SELECT COUNT(*) FROM orders", row => row.GetInt64(0))[0]);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void What_was_bought_in_the_lobby_or_at_another_table_covers_no_game_that_has_begun_since(bool isAtATable)
    {
        void Play()
        {
            // Begins a local game and waits until the scene has been switched and the game is
            // active, so that the time measured afterwards belongs to this game.
            GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
            Await(() => SceneController.Instance.IsInGame() && !SceneController.Instance.IsSwitching && GameController.Instance.IsActive());
            stage.Advance(2);
        }
        if (isAtATable) Play();
        void AssertNothingCoversTheGame()
        {
            // By then it would be told that it's late.
            stage.Advance(6);
            Assert.Null(PopupController.Instance.Foremost);
        }
        PaymentController.Instance.Purchase("cash_pack_1", "test");
        stage.Advance(1);
        // Holds the answer back so that a new game can begin between the payment and its arrival.
        var answer = Delay("/finish");
        Tap("PayButton");
        Await(() => answer.IsGiven);
        if (isAtATable)
        {
            GameController.Instance.ManualUserLeaveGame();
            Await(SceneController.Instance.IsLobbyLoaded);
        }
        Play();
        AssertNothingCoversTheGame();
        var cash = Player.Cash;
        answer.Arrive();
        // The cash is added as soon as the answer comes, but its popup has to wait: it's collected
        // only after the game has been left.
        Await(() => Player.Cash > cash);
        AssertNothingCoversTheGame();
        GameController.Instance.ManualUserLeaveGame();
        CollectPurchase();
        Assert.True(NothingWaits);
    }

    [Fact]
    public void An_answer_that_comes_after_another_login_keeps_nothing_waiting()
    {
        var answer = Delay("/finish");
        Buy("coins_pack_1");
        Await(() => answer.IsGiven);
        LoginController.Instance.ReloadGame();
        // The old lobby is still there at first, so its end is awaited before the new one;
        // otherwise the next line could pass at once and the answer would arrive in the old
        // session.
        Await(() => !InLobby);
        Await(() => InLobby);
        answer.Arrive();
        Await(() => NothingWaits);
        // The session before would have said by now that it's late.
        stage.Advance(5);
        Assert.False(IsShown(POPUPS.PAYMENT_FEEDBACK));
    }

    /// <summary>The game has ended while it was told of a payment.</summary>
    [Fact]
    public void A_purchase_that_was_cut_short_is_told_of_once_when_its_product_is_known_again()
    {
        var file = AppFolder.Inside("payment.txt");
        File.WriteAllText(file, "|gplay_moon|completed|t-1|{}|LocalStore|Origin|-1");
        var told = new List<string>();
        var manager = new TW.TWIAPManager((pack, _, _, end) => told.Add($"{pack} {end}"));
        PaymentController.Instance.StartRoutine(manager.HandleAppInitCache());
        stage.Advance(1);
        // The product isn't known yet, so nobody is told and the entry stays in the file, now
        // marked as retried. The mark lets a later start know that it has been through this
        // before.
        Assert.Equal("|gplay_moon|completedretried|t-1|{}|LocalStore|Origin|-1|0", File.ReadAllText(file));
        manager.AddNewProduct(new() { packs = [new() { pkg_id = "moon" }] });
        stage.Advance(1);
        // The entry for "gplay_moon" is matched to the product "moon". It's told with an unknown
        // end, since the game stopped before the outcome was seen, and the file goes so that it
        // isn't told again.
        Assert.Equal(["moon Unknown"], told);
        Assert.False(File.Exists(file));
    }

    [Fact]
    public void A_price_that_the_server_changes_is_new_at_the_checkout_too()
    {
        foreach (var price in new[] { 79, 99 })
        {
            // The same id is added twice, first at 79 and then at 99. The second round fails if a
            // known product keeps its first price.
            ConfigurationController.Instance.AddProductsToFetch(new() { packs = [new() { pkg_id = "moon", price = [price, 1] }] });
            ConfigurationController.Instance.FetchProducts();
            Assert.Equal(price, PaymentController.Instance.Products["moon"].price[0]);
        }
    }

    /// <summary>
    /// One plain purchase, paid with a single tap; the second in between gives the checkout time to
    /// open. It doesn't wait for the answer, so callers can hold it back or await what they need.
    /// </summary>
    private void Buy(string pack)
    {
        PaymentController.Instance.Purchase(pack, "test");
        stage.Advance(1);
        Tap("PayButton");
    }
}
