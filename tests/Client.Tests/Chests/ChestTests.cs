/*
 * Runs the lobby against a backend with its own database and follows chests from a win through
 * unlocking, waiting, paying and opening to the cards and pieces they bring. Play is the usual
 * start: it gives the backend short chest rules, has the game learn them, settles games and
 * fetches the receipt that tells of the new chests. The tests then tap, wait, and compare what the
 * game shows with what the backend has stored. Several hold back or lose an answer, or move the
 * server's clock, to show that nothing is paid or granted twice.
 */
namespace Duzu.Tests;

public sealed class ChestTests : OnlineLobby
{
    /// <summary>
    /// The sums in the tests rest on these numbers. STARTER needs no time and gives 400 coins, 5
    /// cash and 10 pieces of one rare thing. GOLD gives 1,000 coins plus 7 and costs 4 cash for
    /// each hour begun, so its 150 minutes cost 3 × 4 = 12. Play writes a number for BONUS and a
    /// whole kind for KIND; before that the text isn't valid JSON.
    /// </summary>
    private const string Quick = """
        {
          "clipsPerDay": 6, "queue": 1, "wins": [{ "bet": 0, "percent": { "GOLD": 100 } }], "bonus": { "percent": BONUS, "pieces": { "RARE": { "count": 3, "cash": 6 } } },
          "kinds": {
            "STARTER": { "minutes": 0, "cashPerHour": 0, "coins": [400, 400], "cash": [5, 5],
            "always": { "fragments": { "reward": { "skuByRarityNumber": { "RARE": 1 }, "grantedFragmentsByRarity": { "RARE": 10 } } } }, "perhaps": [] },
            "GOLD": { "minutes": 150, "clip": 30, "cashPerHour": 4, "coins": [1000, 1000], "cash": [0, 0], "always": { "coins": 7 }, "perhaps": [] },
            "BRONZE": KIND, "SILVER": KIND, "EMERALD": KIND, "RUBY": KIND,
            "DIAMOND": { "minutes": 1, "cashPerHour": 1, "coins": [1, 1], "cash": [0, 0], "always": { "coins": 1 }, "perhaps": [], "price": 30 }
          }
        }
        """;

    private static (long Coins, long Cash) Purse => (Player.Coins, Player.Cash);
    private static VictoryChestModule Chests => ChestController.Instance.getVictoryChestModule();
    /// <summary>
    /// Index 0 is the slot with id "1", shown as Chest1. The backend's state counts from 0 as well,
    /// so Slots[1], id "2", Chest2 and state.slots[1] are one place.
    /// </summary>
    private static ChestStatus[] Slots => [.. Chests.SlotIds.Select(Chests.GetStatus)];

    /// <summary>Tells the game the kinds of chests, as a login would.</summary>
    private void Learn() => ChestController.Instance.Take(Engine.Records.Read<ChestConfiguration>(Service<Backend.Chests.ChestKinds>().Tell(Player.Pid).Document));

    /// <summary>
    /// Settles the given number of games and shows their chests in the lobby. The first chest is
    /// the STARTER, even after a lost game; further wins bring GOLD until the four slots are full,
    /// so Play(3) leaves OPEN, LOCKED, LOCKED, EMPTY. With games at 0 it only sets the rules.
    /// </summary>
    private void Play(int games, bool won = true, int bonus = 0, int minutes = 150)
    {
        SetContent("chests", Quick.Replace("BONUS", $"{bonus}").Replace("150", $"{minutes}")
            .Replace("KIND", """{ "minutes": 1, "cashPerHour": 1, "coins": [1, 1], "cash": [0, 0], "always": { "coins": 1 }, "perhaps": [] }"""));
        Learn();
        for (var i = 0; i < games; i++)
        {
            Service<Bets>().Take($"room{i}", [Player.Pid], 100);
            Service<Bets>().Settle($"room{i}", [new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 100, 0, won, 0)]);
        }
        FetchReceipt();
        stage.Advance(2);
    }

    /// <summary>
    /// The popup is opened before a receipt has told the game of the two purchases, so it still
    /// sells, and the backend refuses the third. The 2,000 cash added covers two at 320 and would
    /// cover another, so the refusal is about the number for the day and not about the purse.
    /// </summary>
    [Fact]
    public void Whose_other_device_has_bought_the_last_one_of_the_day_hears_so_and_is_not_offered_it_again()
    {
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", cash: 2000));
        FetchReceipt();
        for (var i = 0; i < 2; i++)
            DoElsewhere("/payment/purchaseWithGameCurrencyNew", new PurchaseWithGameCurrency
            {
                purchaseItem = PurchaseItems.CHEST_ON_STORE, chestType = "DIAMOND", purchaseWith = "cash", purchase_amount = "320",
            });
        ChestPopup.Show("DIAMOND");
        stage.Advance(1);
        Tap("OpenNowLayer");
        Tap("PrimaryButton");
        Await(() => play.Texts.Contains(LanguageManager.Instance.GetText("CHEST_SOLD_OUT")));
        // A short step lets the receipt that follows the refusal begin; without it the next wait
        // could end before one is in progress.
        stage.Advance(.1);
        Await(() => !UserController.Instance.IsReceiptFetchInProgress());
        stage.Advance(1);
        Assert.Contains(play.Texts, text => text.StartsWith("Sold out for today", StringComparison.Ordinal));
    }

    /// <summary>
    /// Two quick taps and a lost answer must still open the chest once. 5,000 coins and 50 cash
    /// become 5,400 and 55, and a receipt afterwards doesn't add the contents a second time.
    /// </summary>
    [Fact]
    public void A_newcomer_opens_a_chest_at_once_and_has_all_that_was_in_it_although_the_answer_was_lost_and_the_show_is_skipped()
    {
        ResultSteps.Run(new(new(), 2));
        Play(1, won: false);
        Assert.Contains("Welcome chest: it's waiting in the lobby!", play.Texts);
        Lose("/user/openChest");
        var button = play.Find("OpenButton")!.Frame.Position;
        play.Tap(button);
        play.Tap(button);
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
        // It's the player's before the lid moves, though the purse doesn't show it yet.
        Assert.Equal((5400, 55), (Service<PlayerStore>().Find(Player.Pid)!.Coins, Service<PlayerStore>().Find(Player.Pid)!.Cash));
        stage.Advance(1);
        PopupController.Instance.TryClosingActivePopup();
        PopupController.Instance.TryClosingActivePopup();
        Await(() => !IsShown(POPUPS.CHEST_REWARD_POPUP));
        stage.Advance(2);
        Assert.Equal((5400, 55), Purse);
        Assert.Equal(10, InventoryController.Instance.FragmentProgress.Values.Sum(kind => kind.Values.Sum()));
        FetchReceipt();
        Assert.Equal((5400, 55), Purse);
        Assert.All(Slots, status => Assert.Equal(ChestStatus.EMPTY, status));
    }

    /// <summary>On a slow line the chest comes between two games, or during the second one.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void A_chest_that_comes_too_late_for_its_result_isnt_the_next_games(bool isPlayingAgain)
    {
        ResultSteps.Run(new(new(), 1));
        stage.Advance(5);
        if (!isPlayingAgain) Play(1);
        JoinTable();
        PlayUntil(() => GameController.Instance.IsActive());
        if (isPlayingAgain) Play(1);
        // With false the chest arrives before the next game starts, with true while it is being
        // played. Either way the player has one chest by now, and the result that follows must not
        // claim it as its own.
        Assert.Single(Player.ChestSlots);
        ResultSteps.Run(new(new(), 2));
        for (var i = 0; i < 5; i++)
        {
            stage.Advance(1);
            Assert.DoesNotContain(play.Texts, text => text.EndsWith("it's waiting in the lobby!", StringComparison.Ordinal));
        }
    }

    [Fact]
    public void Chests_are_still_in_the_lobby_when_nobody_answers()
    {
        Play(1);
        var chest = Player.GetChestSlotAt("1")!.chestId;
        // From here on calls go unanswered, so the reload has to bring up the lobby from what the
        // device has kept. The same chestId in slot "1" shows that it did, and the flag shows that
        // no login came through.
        Lose("/", int.MaxValue);
        LoginController.Instance.ReloadGame();
        Await(() => SceneController.Instance.IsLobbyLoaded() && play.Find("Chest1") != null);
        Assert.Equal((false, chest), (UserController.Instance.UserOnlineLoginComplete, Player.GetChestSlotAt("1")?.chestId));
    }

    [Fact]
    public void Chests_unlock_one_after_the_other_or_for_the_price_that_is_shown()
    {
        Play(6);
        Assert.Equal([ChestStatus.OPEN, ChestStatus.LOCKED, ChestStatus.LOCKED, ChestStatus.LOCKED], Slots);
        // The first of the two finds nothing unlocking and offers UnlockButton; the second finds
        // one under way and offers UnlockQueueLayer. The popup must stay open after each press, so
        // it is closed here before the next slot is tapped.
        foreach (var (slot, button) in new[] { ("Chest2", "UnlockButton"), ("Chest3", "UnlockQueueLayer") })
        {
            Tap(slot);
            play.Tap(button);
            // It can be hurried at once.
            Await(() => play.Find(button) == null);
            Assert.True(IsShown(POPUPS.CHEST_POPUP));
            PopupController.Instance.TryClosingActivePopup();
            stage.Advance(1);
        }
        // The queue holds one chest ("queue": 1). With that place taken the fourth is LOCKED; once
        // the third moves up to unlock, the fourth becomes QUABLE.
        Assert.Equal([ChestStatus.OPEN, ChestStatus.UNLOCKING, ChestStatus.QUEUED, ChestStatus.LOCKED], Slots);

        // Two and a half hours cost as much as three.
        Tap("Chest2");
        Assert.Equal("12", play.Text("PriceText"));
        // Nothing is paid at one tap.
        Tap("OpenNowLayer");
        Tap("SecondaryButton");
        Assert.True(IsShown(POPUPS.CHEST_POPUP));
        Tap("OpenNowLayer");
        play.Tap("PrimaryButton");
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
        PopupController.Instance.TryClosingActivePopup();
        PopupController.Instance.TryClosingActivePopup();
        Await(() => !IsShown(POPUPS.CHEST_REWARD_POPUP));
        stage.Advance(2);
        // Coins are 5,000 + 1,000 + 7 and cash is 50 − 12: the price was paid once, and the
        // declined question cost nothing.
        Assert.Equal((6007, 38), Purse);
        // The next one doesn't wait for it any more.
        Assert.Equal([ChestStatus.OPEN, ChestStatus.EMPTY, ChestStatus.UNLOCKING, ChestStatus.QUABLE], Slots);
    }

    [Theory, InlineData("Chest2", "UnlockButton"), InlineData("Chest3", "UnlockQueueLayer")]
    public void Who_has_paid_for_a_chest_reads_no_refusal_whatever_they_press_until_it_opens(string slot, string button)
    {
        Play(3);
        if (slot == "Chest3")
        {
            Tap("Chest2");
            play.Tap("UnlockButton");
            Await(() => Slots[1] == ChestStatus.UNLOCKING);
            PopupController.Instance.TryClosingActivePopup();
            stage.Advance(1);
        }
        Tap(slot);
        Tap("OpenNowLayer");
        // Delay holds the answer back: at IsGiven the backend has opened the chest, and until
        // Arrive the game doesn't know. The tap in between asks to unlock a chest that is no
        // longer there.
        var opened = Delay("/user/openChest");
        Tap("PrimaryButton");
        Await(() => opened.IsGiven);
        Tap(button);
        opened.Arrive();
        Await(() =>
        {
            Assert.DoesNotContain(LanguageManager.Instance.GetText("CHEST_IS_GONE"), play.Texts);
            return IsShown(POPUPS.CHEST_REWARD_POPUP);
        });
        Await(AllIsAnswered);
        stage.Advance(1);
        Assert.DoesNotContain(LanguageManager.Instance.GetText("CHEST_IS_GONE"), play.Texts);
    }

    /// <summary>A second press on the button would open something else.</summary>
    [Fact]
    public void A_chest_opens_in_front_of_its_popup_and_the_lobby_is_never_bare_in_between()
    {
        Play(2);
        Tap("Chest2");
        play.Tap("UnlockButton");
        Await(() => Slots[1] == ChestStatus.UNLOCKING && play.Find("UnlockButton") == null);
        // Both sides have to find that the time is over: for the backend three hours are more than
        // the chest's 150 minutes, and for the game opensAt is set to now.
        Backend.ServerTime.Ahead = TimeSpan.FromHours(3);
        Player.GetChestSlotAt("2")!.opensAt = Utils.MillisecondsNow();
        stage.Advance(1);
        play.Tap("OpenNowLayer");
        Await(() =>
        {
            Assert.True(PopupController.Instance.StackCount > 0);
            return IsShown(POPUPS.CHEST_REWARD_POPUP);
        });
        Await(() => !IsShown(POPUPS.CHEST_POPUP));
    }

    /// <summary>
    /// Leaves Chest2 unlocking and Chest3 queued behind it, with the popup closed again. It needs
    /// both chests locked and the queue empty, as Play(3) leaves them.
    /// </summary>
    private void UnlockOneAndQueueAnother()
    {
        foreach (var (slot, button) in new[] { ("Chest2", "UnlockButton"), ("Chest3", "UnlockQueueLayer") })
        {
            Tap(slot);
            play.Tap(button);
            Await(() => play.Find(button) == null);
            PopupController.Instance.TryClosingActivePopup();
            stage.Advance(1);
        }
    }

    /// <summary>
    /// The chest whose time runs has a notification planned, found by its chestId in the data. The
    /// queued one gets its own when it starts to unlock, but a little later: it isn't there after
    /// one second and is after four.
    /// </summary>
    [Fact]
    public void Each_chest_that_unlocks_calls_the_player_back()
    {
        static bool Calls(string slot) => TW.TWSDK.LNInstance.GetScheduledLocalNotifID()
            .Any(id => TW.TWSDK.LNInstance.GetLNInfoById(id)!.data.Contains(Player.GetChestSlotAt(slot)!.chestId));

        Play(3);
        UnlockOneAndQueueAnother();
        Assert.Equal((true, false), (Calls("2"), Calls("3")));
        Player.GetChestSlotAt("2")!.opensAt = Utils.MillisecondsNow();
        Await(() => Slots[2] == ChestStatus.UNLOCKING);
        stage.Advance(1);
        // The word of the first comes first.
        Assert.False(Calls("3"));
        stage.Advance(3);
        Assert.True(Calls("3"));
    }

    [Fact]
    public void A_chest_that_waits_needs_no_more_than_its_time_whatever_the_devices_clock_says()
    {
        Play(3);
        Backend.ServerTime.Ahead = TimeSpan.FromHours(5);
        BeginAnew();
        stage.Advance(3);
        play.Find("FTUEOverlay")?.GetComponent<Button>()!.Click();
        PopupController.Instance.HideAllActivePopups();
        stage.Advance(1);
        UnlockOneAndQueueAnother();
        Player.GetChestSlotAt("2")!.opensAt = Utils.MillisecondsNow();
        Await(() => Slots[2] == ChestStatus.UNLOCKING);
        // Server and device differ by five hours, or 300 minutes. The queued chest needs 150; a
        // time reckoned with the wrong clock would be off by 300, at 450 or −150, and so fall
        // outside 149 to 300.
        Assert.InRange(Chests.GetTimeLeft("3"), 149 * 60_000, 300 * 60_000);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Nobody_pays_for_another_chest_than_the_one_they_were_asked_about(bool hasHeard)
    {
        Play(2);
        Tap("Chest2");
        Tap("OpenNowLayer");
        // It's opened on another device, and a game there has brought one of the same kind.
        var cash = Player.Cash;
        // The new chest lies in the same slot and is of the same kind, so its number has to tell
        // it from the one in the question. With hasHeard the game learns of it before the player
        // agrees, without it the backend must notice; neither way may cost cash.
        backend.Database.Change(() =>
        {
            var state = Service<PlayerStates>().Read<Backend.Chests.ChestsState>(Player.Pid);
            state.slots[1] = new() { type = "GOLD", number = 9 };
            Service<PlayerStates>().Save(state);
        });
        if (hasHeard) FetchReceipt();
        play.Tap("PrimaryButton");
        stage.Advance(1);
        Await(AllIsAnswered);
        Assert.Equal((cash, ChestStatus.LOCKED), (Service<PlayerStore>().Find(Player.Pid)!.Cash, Slots[1]));
        Assert.Contains(LanguageManager.Instance.GetText("CHEST_IS_GONE"), play.Texts);
    }

    [Fact]
    public void A_press_on_a_chest_counts_although_another_begins_to_unlock_meanwhile()
    {
        Play(6);
        // A receipt that is still on its way would undo what is set here.
        Await(AllIsAnswered);
        // The place is worked out before the press, and the finger is lifted there, because the
        // slot may be drawn anew when its status goes from LOCKED to QUABLE in between.
        var place = play.Find("Chest3")!.Frame.ToWorld(play.Find("Chest3")!.Frame.Box.Center);
        play.Press("Chest3");
        UserController.Instance.User!.GetChestSlotAt("2")!.opensAt = Utils.MillisecondsNow() + 60_000;
        stage.Advance(1);
        Assert.Equal([ChestStatus.OPEN, ChestStatus.UNLOCKING, ChestStatus.QUABLE, ChestStatus.QUABLE], Slots);
        play.Stage.Inputs.Up(place);
        stage.Advance(1);
        Assert.True(IsShown(POPUPS.CHEST_POPUP));
    }

    [Fact]
    public void A_bought_chest_is_paid_once_and_opens_at_once()
    {
        Play(0);
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", cash: 100));
        FetchReceipt();
        ActionShowStore.Create("chests").RunAction();
        stage.Advance(1);
        Assert.Contains("Diamond chest", play.Texts);
        StoreSections.All.Single(section => section.Name == "chests").GetCardsData!().Single().Show!();
        stage.Advance(1);
        Assert.Equal("30", play.Text("PriceText"));
        var button = play.Find("OpenNowLayer")!.Frame.Position;
        play.Tap(button);
        stage.Advance(1);
        var agree = play.Find("PrimaryButton")!.Frame.Position;
        // The second tap falls on the place where the button was and must not buy another: 50 +
        // 100 − 30 leaves 120 cash, and one DIAMOND gives 1 + 1 coins.
        play.Tap(agree);
        play.Tap(agree);
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
        stage.Advance(1);
        PopupController.Instance.TryClosingActivePopup();
        PopupController.Instance.TryClosingActivePopup();
        Await(() => !IsShown(POPUPS.CHEST_REWARD_POPUP));
        stage.Advance(2);
        Assert.Equal((5002, 120), Purse);
    }

    /// <summary>
    /// A GOLD chest holds no pieces itself, so the count grows by 3 with each offer taken: 3 for
    /// cash, then 6 and 9 after clips. Three chests at 12 and one offer at 6 make 42, which the 50
    /// cash at the start covers.
    /// </summary>
    [Fact]
    public void A_chest_offers_pieces_for_cash_or_a_clip_and_each_offer_is_taken_once()
    {
        Play(4, bonus: 100);
        int Pieces() => InventoryController.Instance.FragmentProgress.Values.Sum(kind => kind.Values.Sum());
        void Open(string slot)
        {
            Tap(slot);
            Tap("OpenNowLayer");
            play.Tap("PrimaryButton");
            Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
            stage.Advance(1);
            PopupController.Instance.TryClosingActivePopup();
            stage.Advance(1);
        }
        Open("Chest2");
        var cash = Player.Cash;
        // The purchase goes through but its answer is lost, and the button is hit twice: 3 pieces
        // and 6 cash less show that it counted once.
        Lose("/user/grantBonusItem");
        Tap("cashButton");
        var agree = play.Find("PrimaryButton")!.Frame.Position;
        play.Tap(agree);
        play.Tap(agree);
        Await(() => Pieces() == 3 && play.Find("cashButton") == null);
        stage.Advance(3);
        Assert.Equal((cash - 6, true), (Player.Cash, play.Find("cashButton") == null));
        // Then comes all of it, and the next tap is the last.
        Tap("CollectButton");
        stage.Advance(3);
        Tap("CollectButton");
        Await(() => !IsShown(POPUPS.CHEST_REWARD_POPUP));

        // Some servers only say that the clip counts.
        foreach (var (slot, pieces) in new[] { ("Chest3", 6), ("Chest4", 9) })
        {
            Open(slot);
            saysOnlyYes_ = slot == "Chest4";
            play.Tap("watchAdsButton");
            stage.Advance(6);
            // The clip's popup and the chest's both use the name CollectButton, so the search
            // stays inside the clip's popup.
            play.Tap(PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.Descendants(false).First(part => part.Name == "CollectButton"));
            Await(() => Pieces() == pieces);
            stage.Advance(3);
            Tap("CollectButton");
            stage.Advance(3);
            Tap("CollectButton");
            Await(() => !IsShown(POPUPS.CHEST_REWARD_POPUP));
        }
        FetchReceipt();
        Assert.Equal(9, Pieces());
    }

    /// <summary>The server keeps what a chest offers until the next one opens.</summary>
    [Fact]
    public void Of_two_chests_that_are_tapped_the_second_opens_when_the_first_has_been_seen()
    {
        Play(3, bonus: 100, minutes: 0);
        string Offered() => Service<PlayerStates>().Read<Backend.Chests.BonusItemState>(Player.Pid).offered?.item ?? "";
        // Written as kind_id, the form in which the backend names an offered item, so that the two
        // can be compared as text.
        string Pieces() => string.Join(' ', from kind in InventoryController.Instance.FragmentProgress from thing in kind.Value where thing.Value > 0 select $"{kind.Key}_{thing.Key}");
        var chests = new[] { "Chest2", "Chest3" }.Select(slot => play.Find(slot)!.FindDeep("OpenButton")!).ToArray();
        var answer = Delay("/user/openChest");
        foreach (var chest in chests) play.Tap(chest);
        // Both taps fall before the first answer. The offer is read once the backend has opened
        // the first chest, and the pieces bought later must match it: had the second chest been
        // opened at once, its offer would have taken that place.
        Await(() => answer.IsGiven);
        var offered = Offered();
        answer.Arrive();
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
        stage.Advance(1);
        Await(AllIsAnswered);
        PopupController.Instance.TryClosingActivePopup();
        stage.Advance(1);
        Tap("cashButton");
        Tap("PrimaryButton");
        Await(() => Pieces().Length > 0);
        Assert.Equal(offered, Pieces());
        stage.Advance(3);
        for (var i = 0; i < 2; i++, stage.Advance(3)) play.Tap("CollectButton");
        Await(() => Offered().Length > 0 && IsShown(POPUPS.CHEST_REWARD_POPUP));
        Assert.Equal([ChestStatus.OPEN, ChestStatus.EMPTY, ChestStatus.EMPTY, ChestStatus.EMPTY], Slots);
    }

    [Fact]
    public void The_second_of_two_that_are_tapped_stays_where_it_is_when_a_game_begins_before_the_first_is_seen()
    {
        Play(3, minutes: 0);
        var answer = Delay("/user/openChest");
        foreach (var slot in new[] { "Chest2", "Chest3" }) play.Tap(play.Find(slot)!.FindDeep("OpenButton")!);
        Await(() => answer.IsGiven);
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.IsActive());
        answer.Arrive();
        // Five seconds on the stage, with short real pauses so that work on other threads can go
        // on. The opened chest must not cover the game in that time.
        for (var i = 0; i < 20; i++)
        {
            stage.Advance(.25);
            Thread.Sleep(10);
            Assert.False(IsShown(POPUPS.CHEST_REWARD_POPUP));
        }
        GameController.Instance.ManualUserLeaveGame();
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
        Assert.Equal([ChestStatus.OPEN, ChestStatus.EMPTY, ChestStatus.OPEN, ChestStatus.EMPTY], Slots);
    }

    /// <summary>
    /// Set by a test and read in Deliver; volatile makes the change seen there even if Deliver runs
    /// on another thread.
    /// </summary>
    private volatile bool saysOnlyYes_;

    /// <summary>
    /// Lets an answer through as it is, except for the reward of a clip while the flag is set: then
    /// it says yes with an empty payload, and the game has to know by itself what the clip was for.
    /// </summary>
    protected override string? Deliver(string path, string answer) =>
        saysOnlyYes_ && path == AdsController.Reward ? """{"returnCode":0,"payload":"{}","h":"1"}""" : answer;

    [Fact]
    public void A_clip_shortens_the_time_of_the_chest_for_which_it_was_watched()
    {
        Play(3);
        Tap("Chest2");
        play.Tap("UnlockButton");
        Await(() => Slots[1] == ChestStatus.UNLOCKING);
        stage.Advance(1);
        Assert.Contains("Videos today: 0/6", play.Texts);
        // There are more at midnight, and it's noon.
        Assert.InRange(Chests.TimeToNextAd - Utils.SecondsNow(), 11 * 3600, 12 * 3600);
        Tap("ReduceTimeLayer");
        stage.Advance(6);
        play.Tap(PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.Descendants(false).First(part => part.Name == "CollectButton"));
        Await(() => play.Texts.Contains("Videos today: 1/6"));
        FetchReceipt();
        Assert.InRange(Chests.GetTimeLeft("2"), 119 * 60_000, 120 * 60_000);
        // Half an hour less is half an hour's price less.
        Assert.Equal(8, Chests.GetCashToOpen("2"));

        // Midnight brings more.
        (Player.ChestAdsWatchedCount, Chests.TimeToNextAd) = (6, Utils.SecondsNow() + 3);
        stage.Advance(1);
        Assert.Null(play.Find("ReduceTimeLayer"));
        stage.Advance(3);
        Assert.NotNull(play.Find("ReduceTimeLayer"));
        Assert.Contains("Videos today: 0/6", play.Texts);

        // One that opens by itself meanwhile needs no clip any more, and nobody reads a refusal.
        Tap("ReduceTimeLayer");
        stage.Advance(6);
        // The clip is over but not yet collected when the server's clock jumps ahead, so the
        // reward is asked for a chest with no time left to shorten.
        Backend.ServerTime.Ahead = TimeSpan.FromHours(3);
        play.Tap(PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.Descendants(false).First(part => part.Name == "CollectButton"));
        Await(AllIsAnswered);
        Assert.DoesNotContain(LanguageManager.Instance.GetText("CHEST_IS_GONE"), play.Texts);
    }

    [Fact]
    public void Cards_come_one_at_a_tap_with_the_offer_among_them_and_in_the_end_all_lie_there()
    {
        Play(0);
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.CHEST_REWARD_POPUP)!;
        var closed = 0;
        popup.GetComponent<ChestRewardPopup>()!.InitializePopup(new() { chestType = CHEST_TYPE.GOLD_CHEST }, new()
        {
            coins = 50, cash = 10, fragments = new() { ["dice"] = new() { ["12"] = 3 } }, assets = new() { ["dice"] = new() { assetId = [20] } },
            mysteryItem = new() { cost = 6, rarity = "RARE", fragments = new() { ["dice"] = new() { ["13"] = 3 } } },
        }, null, "", 0, () => closed++);
        PopupController.Instance.ShowPopup(popup);
        var corner = new System.Numerics.Vector2(-600, -1000);
        string Front() => string.Join(' ', new[] { "coinsCard", "cashCard", "fragmentCard", "bonusItemCard", "inventoryItemCard" }.Where(card =>
            play.Find(card) != null));
        stage.Advance(1);
        play.Tap(corner);
        stage.Advance(1);
        Assert.Equal("", Front());
        play.KeepPicture("chest-closed");
        // Each pair is a card and the number on the red dot once the card lies there: there are
        // five cards, so 4 are left after the first and no number is shown after the last.
        foreach (var (card, left) in new[] { ("coinsCard", "4"), ("cashCard", "3"), ("fragmentCard", "2"), ("bonusItemCard", "1"), ("inventoryItemCard", "") })
        {
            play.Tap(corner);
            stage.Advance(.4);
            // It's still flying.
            play.Tap(corner);
            // The tap in flight neither brings the next card nor is saved up: two seconds later
            // the same card is in front and the count has gone down by one only.
            Assert.Equal(card, Front());
            play.KeepPicture($"chest-{card}-flies");
            stage.Advance(2);
            Assert.Equal((card, left),
                (Front(), play.Find("RedDot")?.Descendants(false).Select(part => part.GetComponent<Engine.Label>()?.Text)
                    .FirstOrDefault(text => text?.Length > 0) ?? ""));
            play.KeepPicture($"chest-{card}");
        }
        play.Tap(corner);
        stage.Advance(3);
        play.KeepPicture("chest-all");
        // Four of the five cards lie there in the end, as the offer was not taken, and the
        // callback has not run before CollectButton is tapped.
        Assert.Equal(("", 0, 4), (Front(), closed, popup.GetComponentsInChildren<RewardCardComponent>().Count()));
        play.Tap("CollectButton");
        stage.Advance(3);
        Assert.Equal((false, 1), (IsShown(POPUPS.CHEST_REWARD_POPUP), closed));
    }

    /// <summary>With the chests that are shipped.</summary>
    [Theory]
    [InlineData(720, 1280), InlineData(1280, 720)]
    public void A_newcomer_is_led_to_the_first_chest_and_through_its_opening(int width, int height)
    {
        stage.WidthFor = Engine.CanvasScaleController.ReferenceWidth;
        stage.Fit(new(width, height));
        SetContent("chests", QuietDays.Shipped("chests"));
        Learn();
        LoseGames(1);
        ChestFTUE.Instance.Take(true);
        // Goes one step of the lesson: waits for the words, taps the place they point to and waits
        // until the lesson's popup is gone. With the chest's popup open it also checks that the
        // speech covers neither contents nor status.
        void Follow(string text)
        {
            Await(() => play.Texts.Contains(text));
            stage.Advance(1);
            play.KeepPicture($"chest-{width}-{text[..5]}");
            // What is in it and when it opens can be read.
            var words = play.Find("Speech")!.Frame.WorldBounds;
            if (IsShown(POPUPS.CHEST_POPUP))
                Assert.All(new[] { "ChestContainer", "Always", "StatusText" }, told => Assert.False(play.Find(told)!.Frame.WorldBounds.Overlaps(words)));
            play.Tap("Place");
            Await(() => !IsShown(POPUPS.CHEST_FTUE));
        }
        Follow("You've won a chest! Tap it.");
        // Who leaves it before the next word is led there again.
        PopupController.Instance.TryClosingActivePopup();
        stage.Advance(1);
        Follow("You've won a chest! Tap it.");
        Follow("A chest takes some time to open. Let's start!");
        Await(() => Slots[0] == ChestStatus.UNLOCKING);
        var cash = Player.Cash;
        Follow("Don't want to wait? Cash opens it at once.");
        stage.Advance(1);
        // Even here it isn't paid at one tap.
        Assert.Equal(cash, Service<PlayerStore>().Find(Player.Pid)!.Cash);
        play.Tap("SecondaryButton");
        // The server's clock and the stage both go on by 20 seconds, so the chest is due on both
        // sides.
        Backend.ServerTime.Ahead = TimeSpan.FromSeconds(20);
        stage.Advance(20);
        Follow("Your chest is ready. Open it!");
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
        Assert.Equal(cash + 5, Service<PlayerStore>().Find(Player.Pid)!.Cash);
        // What had still been on its way speaks of a chest that is open.
        ActionShowPopup.Create(POPUPS.CHEST_FTUE).RunAction();
        stage.Advance(1);
        Assert.False(IsShown(POPUPS.CHEST_FTUE));
    }

    /// <summary>As on a second device, where the lesson is still due.</summary>
    [Fact]
    public void The_lobby_waits_for_no_lesson_while_another_chest_unlocks_before_the_first()
    {
        SetContent("chests", QuietDays.Shipped("chests"));
        Learn();
        WinGames(2);
        // Half an hour (1,800,000 ms) of unlocking in slot "2" makes the first chest QUABLE, so it
        // can't be started yet as the lesson wants. Until then LobbyGuide.Runs must stay false,
        // and the lesson begins when that time is over.
        Player.GetChestSlotAt("2")!.opensAt = Utils.MillisecondsNow() + 1_800_000;
        Assert.Equal([ChestStatus.QUABLE, ChestStatus.UNLOCKING], Slots[..2]);
        ChestFTUE.Instance.Take(true);
        Assert.False(LobbyGuide.Runs);
        Player.GetChestSlotAt("2")!.opensAt = Utils.MillisecondsNow();
        Await(() => play.Texts.Contains("You've won a chest! Tap it."));
        Assert.True(LobbyGuide.Runs);
    }

    [Fact]
    public void Who_has_all_pieces_of_a_thing_is_shown_once_where_they_are_put_together()
    {
        Play(0);
        ChestFTUE.Instance.Take(true);
        var item = Backend.Inventory.Catalogue.Shipped.All.First(item => item is { Kind: "dice", Price.purchaseWithNew: PurchaseType.FRAGMENTS });
        // Just as many pieces are given as the thing costs, so the next receipt completes it and
        // the lesson is due.
        backend.Database.Change(() => Service<Backend.Inventory.Items>().AddFragments(Player.Pid, item, item.Price.amount));
        FetchReceipt();
        Await(() => IsShown(POPUPS.CHEST_FRAGMENT_FTUE));
        stage.Advance(1);
        play.Tap(play.Find("inventory")!.Frame.Position);
        Await(() => IsShown(POPUPS.INVENTORY_POPUP_V2));
        Await(() => play.Find("ConvertButton") != null);
        stage.Advance(1);
        PopupController.Instance.HideAllActivePopups();
        FetchReceipt();
        stage.Advance(3);
        Assert.False(IsShown(POPUPS.CHEST_FRAGMENT_FTUE));
    }

    [Fact]
    public void Who_has_a_thing_at_its_highest_level_hears_once_that_more_of_its_pieces_are_extra()
    {
        var items = Service<Backend.Inventory.Items>();
        var item = Backend.Inventory.Catalogue.Shipped.All.First(item => item is { Kind: "dice", Price.purchaseWithNew: PurchaseType.FRAGMENTS });
        backend.Database.Change(() =>
        {
            items.Add(Player.Pid, item);
            // Raises the thing from level 1 to the highest, which takes one step fewer than there
            // are levels: four for a maximum of 5.
            for (var level = 1; level < items.Upgrades.GetAssetMaxLevel(item.Kind, item.Id); level++) items.Raise(Player.Pid, item);
            items.AddFragments(Player.Pid, item, 3);
        });
        FetchReceipt();
        Await(() => InventoryController.Instance.FindCard($"dice_{item.Id}") is { IsOwned: true, MaxFragments: 0, Fragments: 3 });
        foreach (var isTold in new[] { true, false })
        {
            var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.CHEST_REWARD_POPUP)!;
            popup.GetComponent<ChestRewardPopup>()!.InitializePopup(new() { chestType = CHEST_TYPE.GOLD_CHEST },
                new() { fragments = new() { ["dice"] = new() { [item.Id] = 3 } } }, null, "", 0, static () => { });
            PopupController.Instance.ShowPopup(popup);
            stage.Advance(2);
            play.Tap("CollectButton");
            stage.Advance(3.8);
            Assert.Equal(isTold, IsShown(POPUPS.TOAST) && play.Texts.Contains("Already at its highest level: these pieces are extra."));
            PopupController.Instance.HideAllActivePopups();
            stage.Advance(1);
        }
    }

    [Fact]
    public void The_next_chests_pieces_can_be_bought_after_a_lost_answer()
    {
        Play(4, bonus: 100);
        int Pieces() => Service<Backend.Inventory.Items>().Fragments(Player.Pid).Values.Sum(kind => kind.Values.Sum());
        void Open(string slot)
        {
            Tap(slot);
            Tap("OpenNowLayer");
            play.Tap("PrimaryButton");
            Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
            stage.Advance(1);
            PopupController.Instance.TryClosingActivePopup();
            stage.Advance(1);
        }
        void Buy()
        {
            Tap("cashButton");
            Tap("PrimaryButton");
        }
        Open("Chest2");
        // The backend grants the first 3 pieces though the game doesn't hear of it, which is why
        // Pieces counts on the backend. The second chest's purchase has to count as a new one:
        // taken for a repeat, it would leave the sum at 3 instead of 6.
        GoUnheard("/user/grantBonusItem", Buy);
        Assert.Equal(3, Pieces());
        PopupController.Instance.HideAllActivePopups();
        stage.Advance(2);
        Open("Chest3");
        Buy();
        Await(() => Pieces() == 6);
    }

    /// <summary>In the popup that is still open the next press means the first one, of which nothing was heard. Opened anew it means another.</summary>
    [Fact]
    public void A_second_chest_from_the_store_can_be_bought_after_a_lost_answer()
    {
        Play(0);
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", cash: 50));
        FetchReceipt();
        long Cash() => Service<PlayerStore>().Find(Player.Pid)!.Cash;
        void Buy()
        {
            Tap("OpenNowLayer");
            Tap("PrimaryButton");
        }
        void Open()
        {
            PopupController.Instance.HideAllActivePopups();
            stage.Advance(1);
            ChestPopup.Show("DIAMOND");
            stage.Advance(1);
        }
        Open();
        // The first purchase is paid but unheard. Pressed again in the same popup it is a repeat,
        // so one price is taken: 50 + 50 − 30 = 70.
        GoUnheard("/payment/", Buy);
        Buy();
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
        Assert.Equal(70, Cash());
        // Counted once, though a receipt has told of it, too.
        Assert.Equal(1, ChestController.Instance.getStoreChestModule().CountBought("DIAMOND"));
        stage.Advance(5);
        Open();
        // Another unheard purchase takes 30, and after the popup is opened anew the next one is
        // separate: 70 − 30 − 30 = 10.
        GoUnheard("/payment/", Buy);
        Open();
        Buy();
        Await(() => IsShown(POPUPS.CHEST_REWARD_POPUP));
        Assert.Equal(10, Cash());
    }

    [Fact]
    public void The_next_chest_in_the_same_place_unlocks_after_a_lost_answer()
    {
        Play(2);
        void Unlock()
        {
            Tap("Chest2");
            play.Tap("UnlockButton");
        }
        // The backend starts the unlocking and the game doesn't hear of it. The chest is then
        // opened elsewhere for the full 12 cash, and a new win fills the freed slot "2".
        GoUnheard("/user/unlockChest", Unlock);
        DoElsewhere("/user/openChest", new OpenChest { slot_id = "2", chest_type = "GOLD", cash_amount = 12 });
        Service<Bets>().Take("next", [Player.Pid], 100);
        Service<Bets>().Settle("next", [new(Player.Pid, RuleType.CLASSIC, GameType.TYPE_1v1, 100, 0, true, 0)]);
        PopupController.Instance.HideAllActivePopups();
        FetchReceipt();
        stage.Advance(2);
        Unlock();
        // A time above 0 on the new chest shows that this press was taken as a call of its own and
        // not as a repeat of the lost one, which had the same slot and kind.
        Await(() => Service<PlayerStates>().Read<Backend.Chests.ChestsState>(Player.Pid).slots[1].opensAt > 0);
    }
}
