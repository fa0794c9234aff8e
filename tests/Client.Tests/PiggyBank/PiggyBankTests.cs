/*
 * Exercises a player's piggy bank from feeding to breaking, with the client's controllers and the
 * back end's services both taking part. Win settles a game directly in the back end's Bets service
 * and then fetches a receipt, so that the client's Player has caught up before Owned is compared.
 * The player starts with 5000 coins, 50 cash and 800 in the pig, and the expected numbers build on
 * that. Deadlines are reached by moving Backend.ServerTime, while stage.Advance lets the client's
 * windows run on.
 */
using Duzu.Backend.PiggyBank;

namespace Duzu.Tests;

public sealed class PiggyBankTests : OnlineLobby
{
    /// <summary>
    /// Coins change by the prize less the bet, so Win(500, 900) adds 400. Bet and prize go through
    /// the same room name, and the receipt comes last because it has to report both.
    /// </summary>
    private void Win(long bet, long prize, GameType type = GameType.TYPE_1v1)
    {
        Service<Bets>().Take("room", [Player.Pid], bet);
        Service<Bets>().Settle("room", [new(Player.Pid, RuleType.CLASSIC, type, prize, 0, true, 0)]);
        FetchReceipt();
    }

    private static (long Coins, long Cash, long InPig) Owned => (Player.Coins, Player.Cash, Player.PiggyWallet);

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_pig_that_won_games_have_fed_is_bought_once_whether_the_player_breaks_it_or_leaves(bool breaks)
    {
        Assert.Equal((5000, 50, 800), Owned);
        // The numbers fit a quarter of the prize: 900 gives 225, and 800 at the high bet gives 200
        // times three, which is 600. The third game would add 1350 to 1625, but the pig stops at
        // 2000.
        Win(500, 900);
        Assert.Equal((5400, 50, 1025), Owned);
        // High bets are worth three times as much to it, and no pig holds more than it has room for.
        Win(1000, 800);
        Assert.Equal((5200, 50, 1625), Owned);
        Win(1000, 1800);
        Assert.Equal((6000, 50, 2000), Owned);

        // Full, it shows itself.
        Assert.True(new PiggyBreakLobbyAutoShow().CanShow());
        Tap("reward_hub");
        Tap("piggy_bank");
        stage.Advance(1);
        Tap("PriceButton");
        Tap("PayButton");
        Await(() => play.Find("PiggyBankUnlockedLayer") != null);
        stage.Advance(1);
        // Paying already puts a new pig of 800 in place, while the 2000 that were bought reach the
        // purse only once the old one is broken or its window is left.
        Assert.Equal((6000, 50, 800), Owned);
        if (breaks) Tap("PiggyBankUnlockedLayer");
        else PopupController.Instance.HidePopup(POPUPS.PIGGY_BANK_POPUP);
        Await(() => Owned == (8000, 50, 800) && !IsShown(POPUPS.PIGGY_BANK_POPUP));
        // A fresh receipt must not add the 2000 a second time, and the break counts once on either
        // way out.
        FetchReceipt();
        Assert.Equal((8000, 50, 800), Owned);
        Assert.Equal(1, PiggyController.Instance.PiggyBreakCount);
    }

    [Fact]
    public void A_window_that_was_closed_meanwhile_takes_nothing_from_the_purse_or_the_next_pig()
    {
        void Buy()
        {
            Tap("PriceButton");
            Tap("PayButton");
        }
        PiggyController.Instance.Open();
        stage.Advance(1);
        // Holds back the answer that finishes the purchase, so that the back end has done its part
        // while the client doesn't know it yet. The window is closed in that gap, and the 800 must
        // still arrive without anybody tapping the pig.
        var answer = Delay($"/purchase/{Player.Pid}/finish");
        Buy();
        Await(() => answer.IsGiven);
        PopupController.Instance.HidePopup(POPUPS.PIGGY_BANK_POPUP);
        answer.Arrive();
        Await(() => Owned == (5800, 50, 800));

        PiggyController.Instance.Open();
        stage.Advance(1);
        Buy();
        // A second order brings thanks.
        Await(() => IsShown(POPUPS.RENT_ITEM_CONGO_POPUP));
        PopupController.Instance.HidePopup(POPUPS.RENT_ITEM_CONGO_POPUP);
        Tap("PiggyBankUnlockedLayer");
        PopupController.Instance.HidePopup(POPUPS.PIGGY_BANK_POPUP);
        // The second pig brings its 800 once, although its layer is tapped and its window hidden
        // right after. The window opened next must still stand after 9 seconds, so nothing left
        // over from the last break may close it.
        Assert.Equal((6600, 50, 800), Owned);
        PiggyController.Instance.Open();
        stage.Advance(9);
        Assert.True(IsShown(POPUPS.PIGGY_BANK_POPUP) && play.Find("PiggyBankLayer") != null);
    }

    [Fact]
    public void Who_has_broken_enough_for_a_day_can_go_on_the_next_without_a_restart()
    {
        // Two breaks noted for today reach the limit. The count belongs to its day, so moving the
        // server's clock on by one day and fetching a receipt lifts it, with no new login.
        backend.Database.Change(() =>
        {
            var pig = Service<PlayerStates>().Read<PiggyState>(Player.Pid);
            (pig.day, pig.breaks) = (Backend.ServerTime.Today, 2);
            Service<PlayerStates>().Save(pig);
        });
        FetchReceipt();
        Assert.True(PiggyController.Instance.IsPiggyBreakLimitReached());
        Backend.ServerTime.Ahead += TimeSpan.FromDays(1);
        FetchReceipt();
        Assert.False(PiggyController.Instance.IsPiggyBreakLimitReached());
    }

    [Fact]
    public void A_pig_is_worth_its_price_and_its_hammer_breaks_no_larger_one()
    {
        // The first coin pack in the shop sets the measure: for its price a pig must hold at least
        // as many coins as the pack would give, and at most a tenth more.
        var shop = StoreController.Instance.Coins[0];
        Assert.All(PiggyController.Instance.PiggyWalletConfig,
            pig => Assert.InRange(pig.defaultVal / Utils.ParseDouble(pig.price[1]), shop.usualAmount / shop.Prices[1], 1.1 * shop.usualAmount / shop.Prices[1]));

        // One that was begun long ago grows with its player, and so does its price.
        backend.Database.Change(() => { backend.Database.Execute("UPDATE players SET xp = 1000000"); });
        FetchReceipt();
        Assert.Equal(10_000, Player.PiggyWallet);
        // Buys the small pig's pack directly while the pig holds 10,000. Only 2000 coins are
        // added, which is as much as the small pig of the first test can hold, and the large pig
        // stays whole.
        PaymentController.Instance.Purchase("piggy_pack_1", "test");
        stage.Advance(1);
        Tap("PayButton");
        CollectPurchase();
        FetchReceipt();
        Assert.Equal((7000, 50, 10_000), Owned);
    }

    [Fact]
    public void It_stays_when_the_next_login_has_nothing_new_to_say_of_it()
    {
        Assert.True(PiggyController.Instance.IsPiggyFeaturePresent());
        LoginController.Instance.ReloadGame();
        play.Advance(.5);
        Await(() => InLobby);
        Assert.True(PiggyController.Instance.IsPiggyFeaturePresent());
    }

    [Fact]
    public void A_pig_that_is_switched_off_eats_nothing()
    {
        void Switch(bool on)
        {
            var answer = PiggyController.Instance.OnPiggySettingsChanged(on, "settings");
            Await(() => answer.IsCompleted);
        }
        // Both games still pay their 400 coins each, which makes 5800, but the pig stays at 800.
        // Once it's switched on again, the next game feeds it 225 as usual, and nothing is made up
        // for the games before.
        Switch(false);
        Win(500, 900);
        Win(500, 900, GameType.TYPE_PRIVATE);
        Assert.Equal((false, (5800, 50, 800)), (DuzuCache.PiggyEnabled, Owned));
        Switch(true);
        Win(500, 900);
        Assert.Equal((true, (6200, 50, 1025)), (DuzuCache.PiggyEnabled, Owned));
    }

    /// <summary>Fills a piggy bank that ends after some hours, as servers can have it.</summary>
    private void FeedOneThatEnds(int hours = 1)
    {
        // The pig is fed before the new content is set, so the check for 1025 also shows that a
        // pig which gets an end keeps what it holds.
        Win(500, 900);
        SetContent("piggyBank",
            File.ReadAllText(Sources.Inside("src", "Backend", "Features", "PiggyBank", "Content", "piggyBank.json")).Replace("\"hours\": 0", $"\"hours\": {hours}"));
        var turned = PiggyController.Instance.OnPiggyWalletUpdate();
        Await(() => turned.IsCompleted);
        Assert.Equal((PiggyTimerState.ACTIVE, 1025), (PiggyController.Instance.GetPiggyTimerState, Player.PiggyWallet));
    }

    [Theory]
    [InlineData(0), InlineData(1), InlineData(2)]
    public void Who_pays_in_its_last_second_gets_what_was_in_it(int othersSeen)
    {
        FeedOneThatEnds();
        PiggyController.Instance.Open();
        stage.Advance(1);
        Tap("PriceButton");
        // It ends before the back end hears of it.
        Backend.ServerTime.Ahead = TimeSpan.FromHours(1);
        for (var other = 0; other < othersSeen; other++)
        {
            DoElsewhere("/receipt/get");
            Backend.ServerTime.Ahead += TimeSpan.FromHours(1);
        }
        Tap("PayButton");
        // Asks the back end's own store, so the result doesn't depend on what the client has
        // heard.
        Await(() => Service<PlayerStore>().Find(Player.Pid)!.Coins == 5400 + 1025);
    }

    [Fact]
    public void A_pig_that_nobody_breaks_in_its_time_makes_room_for_another()
    {
        FeedOneThatEnds();
        backend.Database.Change(() =>
        {
            var pig = Service<PlayerStates>().Read<Backend.PiggyBank.PiggyState>(Player.Pid);
            // Moves the birth back by an hour in milliseconds, the whole life of this pig. The
            // client then has to notice the end by itself as its own hour passes, since the test
            // fetches no receipt.
            pig.bornAt -= 3_600_000;
            Service<PlayerStates>().Save(pig);
        });
        stage.Step(3600);
        Await(() => Player.PiggyWallet == 800 && play.Texts.Contains("A new one has come."));
    }

    [Fact]
    public void Each_that_follows_has_its_time_and_its_last_day_is_told()
    {
        FeedOneThatEnds(26);
        var lobby = new PiggyBreakLobbyAutoShow();
        bool IsTold(int hour)
        {
            Backend.ServerTime.Ahead = TimeSpan.FromHours(hour);
            FetchReceipt();
            if (!lobby.CanShow()) return false;
            lobby.OnShowComplete(true);
            return true;
        }
        // Each pig lives 26 hours. At hour 2 the first has 24 left and is told, and at hour 3 it
        // has been told already. Hour 27 belongs to its successor, which is told at 29 and not
        // again at 30. Select runs the hours in order, which matters because each call moves the
        // clock and may mark a pig as told.
        Assert.Equal([false, true, false, false, true, false], new[] { 0, 2, 3, 27, 29, 30 }.Select(IsTold));
    }

    /// <summary>The back end has done what each choice said, and the player has heard of the last one.</summary>
    [Theory]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void The_last_choice_counts_also_when_it_is_one_whose_answer_was_lost_before(params bool[] lost)
    {
        void Choose(bool isOn, bool isLost)
        {
            Lose("/user/onPiggySettingsChanged", isLost ? 99 : 0);
            var asked = PiggyController.Instance.OnPiggySettingsChanged(isOn, "settings");
            Await(() => asked.IsCompleted);
        }
        // The last choice is off again, the same value as the first, whose answer was lost.
        // Whoever took it for a repetition of that one would leave the pig switched on.
        Choose(false, lost[0]);
        Choose(true, lost[1]);
        Assert.False(Service<PlayerStates>().Read<PiggyState>(Player.Pid).isOff);
        Choose(false, false);
        Assert.True(Service<PlayerStates>().Read<PiggyState>(Player.Pid).isOff);
    }

    /// <summary>
    /// How many answers to an "off" are still to be lost. At 0 the next decrement gives -1, so
    /// tests that leave it alone lose nothing.
    /// </summary>
    private volatile int lostOffs_;

    /// <summary>
    /// Null stands for an answer that never arrives. The count falls only for answers that match,
    /// because the conditions before it are checked first: from 3 it loses three and lets the
    /// fourth through. The backslash in the text is there because this JSON lies inside a JSON
    /// string.
    /// </summary>
    protected override string? Deliver(string path, string answer) =>
        path.Contains("onPiggySettingsChanged") && answer.Contains("piggy_turned_on\\\":false") && Interlocked.Decrement(ref lostOffs_) >= 0 ? null : answer;

    /// <summary>The game repeats the first question by itself, which mustn't come after the second.</summary>
    [Fact]
    public void A_switch_that_is_pressed_twice_on_a_bad_line_ends_as_it_was_pressed_last()
    {
        lostOffs_ = 3;
        // Both questions are on their way before either is waited for. The count must have been
        // used up in the end, or the repetitions that could overtake the "on" wouldn't have
        // happened.
        var (off, on) = (PiggyController.Instance.OnPiggySettingsChanged(false, "settings"), PiggyController.Instance.OnPiggySettingsChanged(true, "settings"));
        Await(() => off.IsCompleted && on.IsCompleted);
        Assert.Equal((false, true, true), (Service<PlayerStates>().Read<PiggyState>(Player.Pid).isOff, DuzuCache.PiggyEnabled, lostOffs_ <= 0));
    }
}
