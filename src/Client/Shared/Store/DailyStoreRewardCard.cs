/*
 * Draws one of the store's gifts, for the currency in assetType, from what StoreController holds.
 * While the card is enabled, a refresh of the store's data redraws all of it, and a beat each
 * second redraws only the countdown. Clicks go back to StoreController with the currency, the
 * button and the image.
 */
namespace Duzu;

/// <summary>Coins or cash that the store gives away: to be collected, perhaps for a clip, or the time until the next ones.</summary>
public sealed class DailyStoreRewardCard : Component
{
    [Bound] private SceneObject ClockView = null!, RedDot = null!;
    [Bound] private Button RewardButton = null!, AdsButton = null!;
    [Bound] private Label AssetAmount = null!, TimerTextView = null!;
    [Bound] private Frame AssetImage = null!;

    /// <summary>"coins" or "cash".</summary>
    public string assetType { get; set; } = ItemTypes.Coins;

    private static StoreController Store => StoreController.Instance;

    protected override void OnEnabled()
    {
        Follow(Store.OnStorePackDataRefresh, UpdateCardData);
        Schedule(UpdateCoolDownTimer, 1, 1);
        // Fills the card at once, countdown included, so the schedule can start a second later.
        UpdateCardData();
    }

    protected override void OnDisabled()
    {
        CancelAll();
    }

    /// <summary>
    /// ClaimStatus decides between a button and the clock, and the reward type decides which
    /// button, so the two buttons never show together.
    /// </summary>
    private void UpdateCardData()
    {
        var (gift, isForClip) = (Store.GiftOf(assetType), Store.storeRewardMeta.RewardType == StoreRewardType.AD);
        RewardButton.Object.SetActive(gift.ClaimStatus && !isForClip);
        AdsButton.Object.SetActive(gift.ClaimStatus && isForClip);
        // Without a clip to play the button stays in sight but can't be pressed.
        AdsButton.Interactable = StoreController.HasClip(assetType);
        ClockView.SetActive(!gift.ClaimStatus);
        RedDot.SetActive(gift.ClaimStatus && !isForClip);
        AssetAmount.UpdateTokenAndRefresh(gift.ClaimStatus ? "STORE_GIFT_TODAY" : "STORE_GIFT_NEXT",
            ("GIFT", $"<sprite name=\"{(assetType == ItemTypes.Cash ? "cash" : "coin")}\"> {Utils.GetLocaleNumber(gift.Qty)}"));
        UpdateCoolDownTimer();
    }

    /// <summary>
    /// Milliseconds become whole seconds, rounded down: 90,500 left gives 90. A start time that has
    /// passed gives 0, not a negative time.
    /// </summary>
    private void UpdateCoolDownTimer() =>
        TimerTextView.Text = LobbyCard.TimeText(Math.Max(0, Store.GiftOf(assetType).NextClaimStartTime - Utils.MillisecondsNow()) / 1000);

    /// <summary>
    /// The offline check comes first, so a click without a connection is neither counted nor
    /// claimed.
    /// </summary>
    private Task OnClaimButtonClick(Button button)
    {
        if (Utils.CheckAndShowOfflinePopup()) return Task.CompletedTask;
        Count("claim");
        return Store.ClaimDailyStoreReward(assetType, button, AssetImage);
    }

    private void OnAdsButtonClick(Button button)
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        Count("watch_ad_enabled");
        Store.ShowDailyRewardAd(assetType, button, AssetImage);
    }

    private void Count(string how) => TW.StatsController.CountV2("button", 1, "store", "daily_reward", how, assetType);
}
