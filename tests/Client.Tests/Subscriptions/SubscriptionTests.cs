/*
 * Plays subscriptions from the purchase to the last day's cash, against a back end whose stored
 * state the tests can change. A purchase goes through the pay button and the reward popup; after
 * that each day's cash waits in the inbox until it's claimed. Days pass by moving the stored
 * periods back and beginning the lobby anew, after which the inbox is compared with the amounts
 * expected. A second class plays a lobby on documented answers and checks how the side games read
 * them and reckon with them.
 */
using Duzu.Backend.Subscriptions;

namespace Duzu.Tests;

public sealed class SubscriptionTests : OnlineLobby
{
    /// <summary>
    /// A day in milliseconds: 24 * 60 * 60 * 1000.
    /// </summary>
    private const long Day = 86_400_000;

    /// <summary>
    /// Makes days pass without touching a clock: both ends of each running period move back, so its
    /// length stays the same. LetPass(3) moves them by 259,200,000 ms. LetPass(0) moves nothing and
    /// only begins anew, which shows that a new start pays nothing twice.
    /// </summary>
    private void LetPass(int days)
    {
        var state = Service<PlayerStates>().Read<SubscriptionState>(Player.Pid);
        foreach (var running in state.running) (running.from, running.until) = (running.from - days * Day, running.until - days * Day);
        // Must be saved before the lobby begins anew, or it would still meet the old periods.
        backend.Database.Change(() => Service<PlayerStates>().Save(state));
        BeginAnew();
        stage.Advance(1);
    }

    /// <summary>
    /// Sorted by amount, so that the checks don't depend on the order in the inbox.
    /// </summary>
    private static long[] Waiting =>
        [.. GemsDropInboxHandler.Instance.GetInboxData().Select(item => ((GemsDropInboxData)item.Data).Payload).Select(drop => drop.reward["cash"].Long).Order()];

    /// <summary>
    /// Looks a second time after a second more, because a drop that comes too late or twice would
    /// otherwise go unnoticed.
    /// </summary>
    private void AwaitWaiting(params long[] cash)
    {
        Await(() => Waiting.SequenceEqual(cash));
        stage.Advance(1);
        Assert.Equal(cash, Waiting);
    }

    [Fact]
    public void Who_subscribes_beside_the_daily_bonus_sees_where_the_cash_goes()
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(1280, 800));
        // The popup is opened by hand below, so both the pack's information and the daily bonus
        // must have come by then.
        Await(() => GemsDropController.Instance.GetDailyBonusPackInfo() != null && DailyBonusController.Instance.IsInitialized());
        DailyBonusController.ShowDailyBonusPopup();
        stage.Advance(1);
        play.KeepPicture("daily-bonus");
        play.Tap(PopupController.Instance.GetPopup(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP, true)!.GetComponentInChildren<GemsDropDailyBonusCard>()!
            .Object.FindDeep("buyButton")!);
        stage.Advance(1);
        // Another one than the card's.
        play.Tap(play.All<Toggle>("Pack")[^1].Object);
        play.Tap(PopupController.Instance.GetPopup(POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP_V2, true)!.FindDeep("buyButton")!);
        stage.Advance(1);
        Tap("PayButton");
        Await(() => IsShown(POPUPS.DUZU_REWARD_POPUP));
        Assert.False(IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP));
        stage.Advance(1);
        Tap("CollectButton");
        Await(() => IsShown(POPUPS.GEMS_DROP_FTUE_POPUP));
        play.KeepPicture("first-cash-comes");
        stage.Advance(3);
        play.KeepPicture("first-cash-is-there");
        Tap("awesomeButton");
        Await(() => !IsShown(POPUPS.GEMS_DROP_FTUE_POPUP));
        Assert.Equal(InboxTabType.Announcements, InboxController.Instance.GetInitialTab());
    }

    /// <summary>
    /// The choice in the popup changes between the back end's answer and its arrival. The popup
    /// must close all the same, and the reward be shown.
    /// </summary>
    [Fact]
    public void Who_looks_at_another_subscription_while_theirs_comes_can_go_on()
    {
        Await(() => GemsDropController.Instance.Data.configs.Count > 0);
        GemsDropSubscriptionPopup.Show("subscription_week", "test");
        stage.Advance(1);
        Tap("buyButton");
        // Set up before the payment, since the answer to be held back follows from that tap.
        var answer = Delay("/finish");
        Tap("PayButton");
        Await(() => answer.IsGiven);
        play.Tap(play.All<Toggle>("Pack")[^1].Object);
        answer.Arrive();
        Await(() => IsShown(POPUPS.DUZU_REWARD_POPUP));
        Assert.False(IsShown(POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP_V2));
    }

    /// <summary>
    /// The purchase is made at the table, where its reward can be collected; the popup about the
    /// inbox is awaited only once the player has left the game.
    /// </summary>
    [Fact]
    public void Who_subscribes_between_two_games_plays_on_and_sees_where_the_cash_goes_in_the_lobby()
    {
        Await(() => GemsDropController.Instance.Data.configs.Count > 0);
        JoinTable();
        PlayUntil(() => GameController.Instance.IsMyTurn());
        stage.Advance(2);
        PaymentController.Instance.Purchase("subscription_week", "test");
        stage.Advance(1);
        Tap("PayButton");
        Await(() => IsShown(POPUPS.DUZU_REWARD_POPUP));
        stage.Advance(1);
        Tap("CollectButton");
        Await(() => !DuzuRewardController.Instance.IsShowing);
        GameController.Instance.ManualUserLeaveGame();
        Await(() => IsShown(POPUPS.GEMS_DROP_FTUE_POPUP));
    }

    [Fact]
    public void Who_has_bought_a_pack_sees_its_things_before_a_subscription_is_offered()
    {
        Await(() => GemsDropController.Instance.Data.configs.Count > 0);
        GemsDropController.Instance.Data.CanShowSurfacingPopup = true;
        PaymentController.Instance.Purchase("starter_pack", "test");
        stage.Advance(1);
        Tap("PayButton");
        Await(() => IsShown(POPUPS.NEW_STORE_REWARD_POPUP));
        stage.Advance(2);
        Tap("CollectButton");
        Await(() => IsShown(POPUPS.ASSET_PREVIEW_POPUP));
        Assert.False(IsShown(POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP_V2));
        // Closes each preview as it comes, however many there are, until the offer follows. The
        // check before has made sure that the two don't overlap.
        Await(() =>
        {
            if (IsShown(POPUPS.ASSET_PREVIEW_POPUP)) PopupController.Instance.HidePopup(POPUPS.ASSET_PREVIEW_POPUP);
            return IsShown(POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP_V2);
        });
    }

    [Fact]
    public void A_subscription_brings_cash_every_day_renews_itself_and_ends_when_the_player_wants_it()
    {
        Await(() => GemsDropController.Instance.Data.configs.Count > 0);
        GemsDropSubscriptionPopup.Show("subscription_week", "test");
        stage.Advance(1);
        Tap("buyButton");
        Tap("PayButton");
        // What comes at once is shown with what is to follow.
        Await(() => IsShown(POPUPS.DUZU_REWARD_POPUP));
        Assert.Superset(new HashSet<string> { "30", "Your subscription begins with this. Each day's cash waits in your inbox." }, play.Texts.ToHashSet());
        stage.Advance(1);
        Tap("CollectButton");
        // The 80 include the 30 paid at once. The first day's 10 aren't in it, as they wait in the
        // inbox.
        Await(() => Player.Cash == 80 && !IsShown(POPUPS.DUZU_REWARD_POPUP));
        Assert.Equal(80, Service<PlayerStore>().Find(Player.Pid)!.Cash);
        // The first day's flies to where each day's will be.
        Await(() => IsShown(POPUPS.GEMS_DROP_FTUE_POPUP));
        stage.Advance(3);
        Tap("awesomeButton");
        Await(() => !IsShown(POPUPS.GEMS_DROP_FTUE_POPUP));
        AwaitWaiting(10);
        Await(() => GemsDropController.Instance.Data.configs.Exists(pack => pack is { pkgId: "subscription_week", timeLeft: > 0, renews: true }));

        // The days missed come together, and nothing comes twice.
        LetPass(3);
        // Three missed days at 10 each come as one drop of 30, beside the first day's 10, which
        // nobody has claimed.
        AwaitWaiting(10, 30);
        LetPass(0);
        AwaitWaiting(10, 30);

        // Collected once, also when another device still shows it.
        Tap("inbox");
        stage.Advance(1);
        play.KeepPicture("subscription-inbox");
        var drop = GemsDropInboxHandler.Instance.GetInboxData().Select(item => ((GemsDropInboxData)item.Data).Payload).Last();
        Tap("ClaimButton");
        // 80 and the claimed 30. The 10 stay in the inbox, with the only claim button left.
        Await(() => Player.Cash == 110);
        AwaitWaiting(10);
        Assert.Single(play.All<Button>("ClaimButton"));
        // Sends the claim for the same drop again, past the inbox, which no longer shows it. The
        // back end must refuse, and its own balance stay at 110.
        var again = Server.Call<GemsDropClaimResult>("/user/gemsdrop/claimreward", new ClaimGemsDrop
        {
            pkgId = drop.pkgId, day = drop.day, rewardInstanceId = drop.RewardInstanceId,
        });
        Await(() => again.IsCompleted);
        Assert.False(again.Result.Payload!.success);
        Assert.Equal(110, Service<PlayerStore>().Find(Player.Pid)!.Cash);

        // Renewed: what every period begins with is shown in the lobby, and its first day waits.
        LetPass(4);
        Await(() => play.Texts.Contains("Your subscription has renewed, and this comes with it."));
        // It rises into place.
        stage.Advance(3);
        Tap("CollectButton");
        // The renewal pays its 30 at once: 110 + 30.
        Await(() => Player.Cash == 140);
        // Seven days have passed in all. The 40 are the last three days of the old week and the
        // first of the new one, at 10 each.
        AwaitWaiting(10, 40);

        GemsDropSubscriptionPopup.Show("subscription_week", "test");
        stage.Advance(1);
        Tap("Renews");
        // Waits for the stored state, not for the display: LetPass reads that state and saves it
        // again, so the choice has to be in it before.
        Await(() => !Service<PlayerStates>().Read<SubscriptionState>(Player.Pid).running[0].renews);
        LetPass(30);
        // Thirty days lead far beyond the end, but only the six days left of the second week are
        // paid: 60. Without renewal nothing follows.
        AwaitWaiting(10, 40, 60);
        Assert.All(GemsDropController.Instance.Data.configs, pack => Assert.Equal(0, pack.timeLeft));
    }
}

public sealed class SideGameDocumentTests() : DocumentedLobby("Subscriptions", "RecoverCoins", "DiceJackpot", "CashTreasureTrail")
{
    /// <summary>
    /// The steps build on each other: points and balances carry over from one side game to the
    /// next, so a changed order changes the numbers expected.
    /// </summary>
    [Fact]
    public void Another_server_is_understood_and_asked_as_it_expects()
    {
        // Two renewals; then the offer comes by itself, as the lobby's own popups do.
        foreach (var _ in new int[2])
        {
            Await(() => PopupController.Instance.IsActive(POPUPS.DUZU_REWARD_POPUP));
            stage.Advance(1);
            Tap("CollectButton");
        }
        Await(() => PopupController.Instance.IsActive(POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP_V2));
        stage.Advance(1);
        Tap("CloseButton");
        Assert.Equal([11L, 12L],
            GemsDropInboxHandler.Instance.GetInboxData().Select(item => ((GemsDropInboxData)item.Data).Payload).Select(drop => drop.reward["cash"].Long).Order());
        Assert.Equal([(DurationType.Month, 90L, 21L), (DurationType.BiMonthly, 190L, 22L)],
            GemsDropController.Instance.Data.configs.Select(pack => (pack.Duration, pack.OneTimeReward, pack.DailyReward)));
        Assert.True(RecoverCoinController.Instance.isEligible);

        var trail = CashTreasureTrailController.Instance;
        Assert.Equal([100L, 250, 500, 800, 1200], trail.Tiers.Select(tier => tier.Points));
        Assert.Equal(("1,200", 240L), (RewardRendererHelper.GetRenderValues(trail.RewardsOf(trail.Tiers[1])[0]).Text, trail.totalPoints));
        var points = trail.CashPurchased(20);
        Await(() => points.IsCompleted);
        Assert.Equal(260, trail.totalPoints);
        // 260 points have passed the tiers of 100 and 250 but not that of 500, which is number 2
        // when counted from zero.
        Assert.Equal((2, false), (trail.nextMileStone, trail.IsAllMileStoneUnlocked()));
        RouterMessages.Tell("PN", "DATA", Documents.Read("CashTreasureTrail/push.json")["an advertisement for cash was counted"]);
        // A message from the router adds 3 points without a purchase, so the total must follow
        // what is told as well as what is bought.
        Assert.Equal(263, trail.totalPoints);

        var roll = DiceJackpotController.Instance.OnDiceRollClicked(20000, DiceJackpotRoll.Exactly);
        Await(() => roll.IsCompleted);
        // The trail's prize is still to be seen.
        Assert.Equal((28250, 151, 2250),
            (UserController.Instance.Purse.Owned.Coins, UserController.GetCurrentUser()!.Cash, DiceJackpotController.Instance.JackPotDefaultBet));

        // This answer says what it has moved, and no balance.
        RecoverCoinController.Instance.OnGameEnd("r-58120", null);
        var button = PopupController.Instance.CreateAndGetPopup(POPUPS.DUZU_REWARD_POPUP)!.FindDeep("CollectButton")!.GetComponent<Button>()!;
        var recovered = RecoverCoinController.Instance.RecoverCoin(button, 4500, 45, button.Frame);
        Await(() => recovered.IsCompleted);
        // Reckoned from the balance before: 28250 + 4500 coins and 151 - 45 cash. The experience
        // must stay as it was.
        Assert.Equal(new Money(32750, 106, UserController.Instance.Purse.Owned.Xp), UserController.Instance.Purse.Owned);
        // Joined into one text, so that a failure shows every difference at once.
        Assert.Equal("", string.Join("; ", Differences));
    }
}
