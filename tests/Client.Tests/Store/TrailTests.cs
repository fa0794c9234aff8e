/*
 * Follows the prizes of a treasure trail from the payment to the purse, with a client and a back
 * end that both run in the test. The constructor sets up a trail and waits until the client has
 * it. Each test then notes the coins, gets cash by purchase or gift, and compares later amounts
 * with that note. Most of them end in the same sum, seen once in the sequential grant popup; they
 * differ in where the player is and what interrupts them.
 */
using Duzu.Backend;

namespace Duzu.Tests;

public sealed class TrailTests : OnlineLobby
{
    /// <summary>
    /// Both prizes are granted together, so the tests look for their sum: 777 + 333 = 1110, written
    /// by N0 with a group separator.
    /// </summary>
    private const int First = 777, Second = 333;

    public TrailTests()
    {
        // The first two tiers need 1 and 2 points and are meant to be reached by a single purchase
        // or gift. The third, at 9999, stays out of reach, so the trail isn't finished.
        SetContent("treasureTrail", $$"""
            { "when": {{Calendar.When(hoursAgo: 1, hours: 24, everyDays: 0)}}, "packs": "cash_pack_",
              "tiers": [{ "points": 1, "reward": { "coins": {{First}} } }, { "points": 2, "reward": { "coins": {{Second}} } }, { "points": 9999, "reward": { "cash": 1 } }] }
            """);
        FetchExtended();
        Await(() => CashTreasureTrailController.Instance.IsCashTreasureTrailEnabled);
    }

    private long OwnedCoins => Service<PlayerStore>().Find(Player.Pid)!.Coins;
    /// <summary>
    /// Counts the milestones that the store popup draws as reached, which tells how far the way has
    /// been shown, not what has been granted.
    /// </summary>
    private static int Reached => PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)!.GetComponentsInChildren<Picture>()
        .Count(picture => picture.Object.Name == "greenMileStone");

    private void OpenStore(string section = CashTreasureTrailController.Section)
    {
        ActionShowStore.Create(section, source: "test").RunAction();
        stage.Advance(2);
    }

    private void Buy()
    {
        PaymentController.Instance.Purchase("cash_pack_2", "test");
        stage.Advance(1);
        Tap("PayButton");
        Await(() => IsShown(POPUPS.NEW_STORE_REWARD_POPUP));
    }

    /// <summary>The purse grows by the prizes when they are seen, and not before.</summary>
    private void SeePrizes(long coins)
    {
        // The assertion runs at each poll, so coins that arrive before the popup fail the test at
        // once instead of being overlooked.
        Await(() => { Assert.Equal(coins, Player.Coins); return IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP); });
        Assert.Contains($"{First + Second:N0}", CollectGrant());
        stage.Advance(3);
        // The client's purse and the one stored by the back end must agree; either alone could
        // hide a prize that was only displayed or only booked.
        Assert.Equal((coins + First + Second, coins + First + Second), (Player.Coins, OwnedCoins));
        Assert.False(IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        Assert.Single(counted, row => row.Contains("treasure_trail/reward_collected", StringComparison.Ordinal));
    }

    /// <param name="section">Where the store is open; empty for whoever buys elsewhere and sees no trail.</param>
    [Theory, InlineData(CashTreasureTrailController.Section), InlineData("dice"), InlineData("")]
    public void Prizes_of_bought_cash_are_seen_after_the_way_to_them(string section)
    {
        var coins = Player.Coins;
        if (section.Length > 0) OpenStore(section);
        Buy();
        stage.Advance(2);
        // While the thanks for the purchase are still open, the sum of the prizes must not be
        // readable yet.
        Assert.DoesNotContain(play.Texts, text => text.Contains($"{First + Second:N0}", StringComparison.Ordinal));
        Tap("CollectButton");
        // With a store open, both milestones must turn before the popup may come. Without one
        // there is no way to watch, and the prizes follow directly.
        if (section.Length > 0) Await(() => { Assert.False(IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP)); return Reached == 2; });
        // News of the store lay it out anew, also between the way and the prizes.
        stage.Advance(.6);
        StoreController.Instance.Tell();
        SeePrizes(coins);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Free_cash_leads_there_too(bool isForClip)
    {
        var coins = Player.Coins;
        if (isForClip)
        {
            SetContent("shop", new StreamReader(typeof(BackendHost).Assembly.GetManifestResourceStream("shop.json")!).ReadToEnd()
                .Replace("\"gifts\": {", "\"gifts\": { \"areForClips\": true,"));
            // The shelf was changed only in the back end, so the client's reward type is set from
            // it by hand, and Tell passes the change on before the store opens.
            StoreController.Instance.storeRewardMeta.RewardType =
                Service<Backend.Shop.Shelf>().GiftsFor(Service<Backend.Players.PlayerStates>().Read<Backend.Shop.GiftState>(Player.Pid)).RewardType;
            StoreController.Instance.Tell();
        }
        ActionShowStore.Create("cash_gift", source: "test").RunAction();
        stage.Advance(1);
        Tap(isForClip ? "AdsButton" : "RewardButton");
        if (isForClip)
        {
            stage.Advance(7);
            Tap("CollectButton");
        }
        SeePrizes(coins);
    }

    [Fact]
    public void At_a_table_prizes_count_at_once_and_are_seen_in_the_lobby()
    {
        JoinTable();
        PlayUntil(() => GameController.Instance.IsMyTurn());
        stage.Advance(2);
        var coins = Player.Coins;
        // Without gratification there are no thanks to collect at the table, so the coins are
        // awaited right after paying. The popup must stay away until the player is back in the
        // lobby.
        PaymentController.Instance.Purchase("cash_pack_2", "test", needGratification: false);
        stage.Advance(1);
        Tap("PayButton");
        Await(() => Player.Coins == coins + First + Second);
        stage.Advance(2);
        Assert.False(IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        GameController.Instance.Disconnect(true);
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        Assert.Contains($"{First + Second:N0}", CollectGrant());
    }

    /// <summary>
    /// The cut comes before the thanks are collected, when one of two milestones is reached, or
    /// when the prizes are already on show.
    /// </summary>
    [Theory, InlineData("thanks"), InlineData("way"), InlineData("prize")]
    public void Whoever_is_cut_off_on_the_way_has_the_prizes_once(string where)
    {
        var coins = Player.Coins;
        OpenStore();
        Buy();
        if (where != "thanks")
        {
            stage.Advance(2);
            Tap("CollectButton");
            Await(() => where == "way" ? Reached == 1 : IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        }
        RestartBackend();
        PaymentController.Instance.Object.Destroy();
        // Both sides start anew and the client does so without a flush, so the prizes have to
        // survive through what the back end has stored.
        Restart(flush: false);
        LoginController.Instance.ReloadGame();
        Await(AllIsAnswered);
        stage.Advance(3);
        PopupController.Instance.HideAllActivePopups();
        stage.Advance(3);
        // What the popup says isn't checked here, as the three cuts leave different things to see;
        // only the purses and the orders below count.
        CollectGrant();
        FetchReceipt();
        stage.Advance(3);
        Assert.Equal((coins + First + Second, coins + First + Second), (Player.Coins, OwnedCoins));
        // The restart must not turn the one purchase into a second order.
        Assert.Single(backend.Database.Query("SELECT id FROM orders", row => row.GetString(0)));
    }
}
