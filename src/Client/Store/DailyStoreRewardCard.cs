/*
 * Shows the store's gift in one currency and claims it from the server. Show picks the state of
 * the card from the current offers, and Count renews the clock each second between two changes of
 * offers. Both buttons end in Claim, the one for clips only by way of the rewarded video. The
 * answer goes to StoreController, whose OffersChanged brings the card back to Show.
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
    /// The var pattern matches whatever it meets and only gives the gifts a name, so the currency
    /// alone decides. Looked up anew at each use, because a claim replaces the offers.
    /// </summary>
    private StoreReward Gift => StoreController.Instance.Offers.gifts is var gifts && Currency == ItemTypes.Cash ? gifts.cash : gifts.coins;

    protected override void OnEnabled()
    {
        StoreController.Instance.OffersChanged += Show;
        Schedule(Count, 1, 1);
        Show();
    }

    protected override void OnDisabled()
    {
        CancelAll();
        // The controller may be gone before the card, and then there is nothing to unsubscribe
        // from.
        if (StoreController.NullableInstance is { } store) store.OffersChanged -= Show;
    }

    /// <summary>
    /// Exactly one of the two buttons and the clock is seen: claimStatus chooses between button and
    /// clock, isForClip between the buttons. While the player waits, the text names nextQty instead
    /// of qty.
    /// </summary>
    private void Show()
    {
        var gift = Gift;
        RewardButton.Object.SetActive(gift is { claimStatus: true, isForClip: false });
        AdsButton.Object.SetActive(gift is { claimStatus: true, isForClip: true });
        ClockView.SetActive(!gift.claimStatus);
        var amount = Utils.GetLocaleNumber(gift.claimStatus ? gift.qty : gift.nextQty);
        GiftText.UpdateTokenAndRefresh(gift.claimStatus ? "STORE_GIFT_TODAY" : "STORE_GIFT_NEXT", new Dictionary<string, string> { ["GIFT"] = $"<sprite name=\"{(Currency == ItemTypes.Cash ? "cash" : "coin")}\"> {amount}" });
        Count();
    }

    private void Count() => TimerTextView.Text = LobbyCard.TimeText(StoreController.Instance.SecondsLeft(Gift.cooldownTime));

    private Task OnClaimButtonClick(Button button) => Claim(button, "claim");

    private void OnAdsButtonClick(Button button)
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        // The callback can't await the claim, so Log.Watch takes the task.
        AdsController.Instance.ShowRewardedVideo("daily_store_reward_" + Currency, () => Log.Watch(Claim(button, "watch_ad_enabled")));
    }

    private async Task Claim(Button button, string how)
    {
        TW.StatsController.CountV2("button", 1, "store", "daily_reward", how, Currency);
        // Read before the request, since the answer puts the next gift in this one's place.
        var amount = Gift.qty;
        // Spelled with the namespace, because plain Claim means this method here. Without an
        // answer to take, the offers are fetched again, so the card shows what the server holds.
        if (await Duzu.Claim.Take<StoreOffers>(button, "/user/claimDailyStoreRewards", new ClaimStoreReward { assetType = Currency }, from: GiftPicture, closes: false) is { } offers) StoreController.Instance.Take(offers);
        else await StoreController.Instance.Refresh();
        // Free cash leads along the trail, too.
        if (Currency == ItemTypes.Cash) await CashTreasureTrailController.Instance.CashPurchased(amount);
    }
}
