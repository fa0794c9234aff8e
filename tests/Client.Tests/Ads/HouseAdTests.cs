/*
 * Follows the game's own clips from the offer to the reward that the backend pays. The tests open
 * an offer, let the stage's clock run to the clip's end, press "CollectButton" and compare coins,
 * cash or fragments with the number of clips left. Some also change the stored state, the clock or
 * the network, to cover other devices, reloads, pauses and days that end.
 */
using Duzu.Backend.Ads;
using Duzu.Backend.Inventory;

namespace Duzu.Tests;

public sealed class HouseAdTests : OnlineLobby
{
    [Fact]
    public void A_clip_that_was_seen_to_its_end_pays_and_one_that_was_closed_does_not()
    {
        Assert.Equal(50, Player.Cash);
        Tap("reward_hub");
        Tap("cash_on_ads");
        Assert.Contains("+2", play.Texts);
        Tap("WatchButton");
        stage.Advance(1);
        // One second in, there is no button to collect with yet.
        Assert.Null(play.Find("CollectButton"));
        PopupController.Instance.HidePopup(POPUPS.HOUSE_AD_POPUP);
        // Waits past the time at which the closed clip would have ended, so a payment that came in
        // spite of the closing would show in the sum.
        stage.Advance(8);

        // The next one is offered at once.
        Tap("WatchButton");
        stage.Advance(5);
        // The position is kept because the button may be gone after the first tap. The second tap
        // lands on the same spot and must not pay again.
        var button = play.Find("CollectButton")!.Frame.Position;
        play.Tap(button);
        play.Tap(button);
        Await(() => !IsShown(POPUPS.HOUSE_AD_POPUP));
        // Two clips were asked for, so 5 - 2 = 3 are left, but one was seen to its end: 50 + 2 =
        // 52.
        FetchReceipt();
        // A clip counts when it's asked for.
        Assert.Equal((52, 3), (Player.Cash, AdsController.Instance.GetAdsCountLeft("cash_on_ads")));
        // With the next day there are new ones, while the game stays open.
        stage.Step(86_400 - Utils.SecondsNow() % 86_400);
        // The step went exactly to the next multiple of 86,400 seconds; at 80,000 seconds into a
        // day it would be 6,400.
        Assert.Equal(5, AdsController.Instance.GetAdsCountLeft("cash_on_ads"));
    }

    [Fact]
    public void A_clip_whose_reward_comes_with_the_next_start_counts_there()
    {
        AdsController.Instance.ShowRewardedVideo(AdsController.RewardedPlacements.CASH_ON_ADS);
        // The clip has ended, but its reward isn't collected before the game reloads. It must
        // still be paid, and one of the five clips be used up.
        stage.Advance(6);
        LoginController.Instance.ReloadGame();
        stage.Advance(1);
        Await(AllIsAnswered);
        Assert.Equal(52, Player.Cash);
        Assert.Equal(4, AdsController.Instance.GetAdsCountLeft("cash_on_ads"));
    }

    [Fact]
    public void Clips_for_free_coins_that_another_device_has_shown_are_gone_here()
    {
        const string FreeCoins = AdsController.RewardedPlacements.LOBBY_FREE_ADS;
        // Writes to the backend what another device would have left there: all three clips shown,
        // the last a minute ago. The client learns of it when it begins anew.
        backend.Database.Change(() =>
        {
            var state = Service<PlayerStates>().Read<AdsState>(Player.Pid);
            (state.shown[FreeCoins], state.full[FreeCoins]) = (3, Utils.SecondsNow() - 60);
            Service<PlayerStates>().Save(state);
        });
        BeginAnew();
        Assert.Equal(0, AdsController.Instance.GetAdsCountLeft(FreeCoins));
    }

    [Fact]
    public void After_the_last_clip_no_other_is_offered()
    {
        const string FreeCoins = AdsController.RewardedPlacements.LOBBY_FREE_ADS;
        ActionShowWatchAdsPopup.Create(FreeCoins).RunAction();
        // Here "left" is what remains after the clip of this round, so three clips run through 2,
        // 1 and 0, and at 0 the offer must not come back.
        for (var left = AdsController.Instance.GetAdsCountLeft(FreeCoins) - 1; left >= 0; left--)
        {
            stage.Advance(3);
            Tap("WatchButton");
            stage.Advance(5);
            play.Tap("CollectButton");
            Await(() => !IsShown(POPUPS.HOUSE_AD_POPUP));
            Assert.Equal(left > 0, IsShown(POPUPS.WATCH_ADS_POPUP));
        }
    }

    [Fact]
    public void Who_finds_no_clip_for_a_moment_is_not_told_to_come_back_tomorrow()
    {
        // The pretended state is shared by the whole process, so it has to be taken back before
        // the test ends.
        Engine.Network.Pretended = Engine.Reachability.NotReachable;
        AdsController.TellVideoOver("test", AdsController.RewardedPlacements.CASH_ON_ADS);
        stage.Advance(1);
        Engine.Network.Pretended = null;
        Assert.Contains("No video right now", play.Texts);
    }

    [Fact]
    public void A_clip_for_free_coins_that_is_paid_after_their_pause_is_one_of_the_next()
    {
        const string FreeCoins = AdsController.RewardedPlacements.LOBBY_FREE_ADS;
        // Uses up all three clips: two are closed after a second, and the last one ends without
        // its reward being collected.
        for (var left = 2; left >= 0; left--)
        {
            AdsController.Instance.ShowRewardedVideo(FreeCoins);
            stage.Advance(left > 0 ? 1 : 6);
            if (left > 0) PopupController.Instance.HidePopup(POPUPS.HOUSE_AD_POPUP);
            stage.Advance(3);
            Assert.Equal(left, AdsController.Instance.GetAdsCountLeft(FreeCoins));
        }
        // The last one was watched while the clock was ahead.
        var last = DuzuCache.FreeRewardedAdsLastMaxTime;
        // Puts the start of the pause a month into the future. Such a time can't be right, so the
        // client must offer clips again instead of waiting for it.
        DuzuCache.FreeRewardedAdsLastMaxTime = last.AddDays(30);
        Assert.Equal(3, AdsController.Instance.GetAdsCountLeft(FreeCoins));
        (DuzuCache.FreeRewardedAdsLastMaxTime, DuzuCache.FreeRewardedAdsShownCount) = (last, 3);
        // Nine hours take the clock past the pause. The reload then pays the clip still open, 5000
        // + 100 coins, and counts it among the new three, which leaves two.
        stage.Step(9 * 3600);
        LoginController.Instance.ReloadGame();
        stage.Advance(1);
        // A receipt may bring the coins before the answer comes.
        Await(() => Player.Coins == 5100 && AdsController.Instance.GetAdsCountLeft(FreeCoins) == 2);
    }

    [Theory]
    [InlineData(1, 100, false)]
    [InlineData(2, 5000, false)]
    [InlineData(2, 100, true)]
    public void Who_lost_a_small_game_has_the_coins_for_another_after_a_clip(int rank, long bet, bool isOffered)
    {
        var (offer, game) = ((ILobbyAutoShow)new RecoverCoinsByAdsLobbyAutoShow(), Match.Last);
        // Our own back end offers it with the result instead.
        ExperimentController.Instance.AddExperiment("duzu_ltv_iap_no_ads_flow", 1);
        // The limit that tells a small game: a bet of 100 lies below it, 5000 above. Rank 1 has
        // won and gets no offer either.
        ConfigurationController.Instance.BaseConfiguration.LobbyAdsMaxBoot = 1000;
        // Nothing is offered before there is a finished game to go by.
        Assert.False(offer.CanShow());
        (game.Initialized, game.FinalRank, game.BetAmount) = (true, rank, bet);
        Assert.Equal(isOffered, offer.CanShow());
        if (!isOffered) return;
        offer.GetPopUp(popup => PopupController.Instance.ShowPopup(popup));
        offer.OnShowComplete(true);
        stage.Advance(1);
        Tap("Watch");
        stage.Advance(6);
        Tap("CollectButton");
        Await(() => Player.Coins == 5100);
        // The offer is used up by having been shown, though the lost game is still the last one.
        Assert.False(offer.CanShow());
    }

    [Fact]
    public void A_clip_is_paid_for_what_costs_clips()
    {
        ActionShowAssetPreviewPopup.Create(InventoryCardType.DICE, "7").RunAction();
        Await(() => play.Find("WatchAdsButton") != null);
        stage.Advance(1);
        Tap("WatchAdsButton");
        stage.Advance(6);
        Tap("CollectButton");
        // One clip brings one fragment of the die, not the die itself.
        Await(() => InventoryController.Instance.GetInventoryCardInfo(InventoryCardType.DICE, "7")!.Fragments == 1);
        Assert.Equal(2, InventoryController.Instance.ClipsLeft);
    }

    [Fact]
    public void The_last_clip_for_a_die_counts_for_an_achievement_at_once_and_the_server_says_the_same()
    {
        int Dice() => AchievementController.Instance.AchievementData!.TaskData["cup"].GetProgress();
        Await(() => AchievementController.Instance.IsAchievementRunning());
        var die = Catalogue.Shipped.Find("dice", "7")!;
        // Gives the player all fragments but one, so that the next clip completes the die.
        Service<Database>().Change(() => Service<Items>().AddFragments(Player.Pid, die, die.Price.amount - 1));
        FetchReceipt();
        // Read after the receipt, so that the fragments just given can't shift the count later.
        var before = Dice();
        ActionShowAssetPreviewPopup.Create(InventoryCardType.DICE, "7").RunAction();
        Await(() => play.Find("WatchAdsButton") != null);
        stage.Advance(1);
        Tap("WatchAdsButton");
        stage.Advance(6);
        Tap("CollectButton");
        // The client raises the count by itself together with the ownership. The receipt that
        // follows must then confirm this number, not add the die a second time.
        Await(() => Dice() == before + 1 && InventoryController.Instance.IsInventoryIdOwned("dice", "7"));
        FetchReceipt();
        Assert.Equal(before + 1, Dice());
    }
}
