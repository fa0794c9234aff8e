/*
 * Shows one daily gift of the store, in the currency set from outside, as one of three states: a
 * button to collect it, a button to watch a clip for it, or a clock. The state comes from
 * StoreController.storeRewardMeta and is drawn again whenever OffersChanged is raised, while a
 * timer moves the countdown on each second. Both ways of collecting update the store first and
 * then lead on to the cash trail where the gift is cash.
 */
namespace Duzu;

/// <summary>Coins or cash that the store gives away: to be collected, perhaps for a clip, or the time until the next ones.</summary>
public sealed class DailyStoreRewardCard : Component
{
    [Bound] private SceneObject ClockView = null!;
    [Bound] private Button RewardButton = null!, AdsButton = null!;
    [Bound] private Label GiftText = null!, TimerTextView = null!;
    [Bound] private Frame GiftPicture = null!;

    /// <summary>"coins" or "cash".</summary>
    public string Currency { get; set; } = ItemTypes.Coins;

    /// <summary>
    /// Read anew at each use, so a gift replaced by the controller is seen at the next tick or
    /// drawing.
    /// </summary>
    private StoreReward Gift => StoreController.Instance.storeRewardMeta is var gifts && Currency == ItemTypes.Cash ? gifts.cash : gifts.coins;

    protected override void OnEnabled()
    {
        StoreController.Instance.OffersChanged += Show;
        // The first tick comes after a second, since Show below already writes the time.
        Schedule(Count, 1, 1);
        Show();
    }

    protected override void OnDisabled()
    {
        CancelAll();
        if (StoreController.NullableInstance is { } store) store.OffersChanged -= Show;
    }

    private void Show()
    {
        var gift = Gift;
        var isForClip = StoreController.Instance.storeRewardMeta.rewardType == StoreRewardType.AD;
        // Just one of the three is visible: the clock while nothing can be claimed, otherwise the
        // button that fits the reward type.
        RewardButton.Object.SetActive(gift.claimStatus && !isForClip);
        AdsButton.Object.SetActive(gift.claimStatus && isForClip);
        ClockView.SetActive(!gift.claimStatus);
        var amount = Utils.GetLocaleNumber(gift.qty);
        GiftText.UpdateTokenAndRefresh(gift.claimStatus ? "STORE_GIFT_TODAY" : "STORE_GIFT_NEXT", new Dictionary<string, string> { ["GIFT"] = $"<sprite name=\"{(Currency == ItemTypes.Cash ? "cash" : "coin")}\"> {amount}" });
        Count();
    }

    /// <summary>
    /// From milliseconds to whole seconds; once the moment has passed it stays at 0.
    /// </summary>
    private void Count() => TimerTextView.Text = LobbyCard.TimeText(Math.Max(0, Gift.NextClaimStartTime - Utils.MillisecondsNow()) / 1000);

    private async Task OnClaimButtonClick(Button button)
    {
        Count("claim");
        // No answer means nothing was collected, so store and trail are left alone.
        if (await Claim.Take<StoreRewardClaimResponse>(button, "/user/claimDailyStoreRewards", new ClaimStoreReward { assetType = Currency }, from: GiftPicture, closes: false) is not { } answer) return;
        StoreController.Instance.OnStoreRewardConfigReceived(answer.storeMeta);
        // If the answer already brings the trail's state, that is used; otherwise LeadOn reports
        // the cash in a call of its own.
        if (answer.cashTreasureTrailObj is { } way) CashTreasureTrailController.Instance.ProcessFinishResponse(way);
        else await LeadOn();
    }

    private void OnAdsButtonClick(Button button)
    {
        // The gift is asked for in the callback of the clip, not at the tap.
        if (!Utils.CheckAndShowOfflinePopup()) AdsController.Instance.ShowRewardedVideo("daily_store_reward_" + Currency, () => Log.Watch(TakeForClip(button)));
    }

    private async Task TakeForClip(Button button)
    {
        Count("watch_ad_enabled");
        if (await AdsController.Instance.Collect(button, GiftPicture, closes: false) != null) StoreController.Instance.OnAdRewardSuccessFakingClient(Currency);
        await LeadOn();
    }

    private void Count(string how) => TW.StatsController.CountV2("button", 1, "store", "daily_reward", how, Currency);

    /// <summary>Free cash leads along the trail, too.</summary>
    private Task LeadOn() => Currency == ItemTypes.Cash ? CashTreasureTrailController.Instance.CashPurchased(Gift.qty) : Task.CompletedTask;
}
