/*
 * Offers a rewarded clip in a popup. ActionShowWatchAdsPopup creates the popup and fills it with
 * its placement's reward before showing it, because the other methods read the placement from
 * adsInfo_. A press on the watch button starts the clip, or hides the popup and reports the
 * missing video when none is available. Once the clip closes, OfferNext either fills the same
 * popup again or hides it.
 */
namespace Duzu;

/// <summary>Says what a clip brings before it begins, and afterwards offers the next.</summary>
public sealed class WatchAdsPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private SceneObject CoinsLayer = null!, CashLayer = null!;
    [Bound] private Label CoinAmountText = null!, CashAmountText = null!, AdsLeftText = null!;
    private AdsInfo adsInfo_ = new("");

    private static AdsController Ads => AdsController.Instance;

    public void InitWatchAdsScreen(AdsInfo adsInfo)
    {
        adsInfo_ = adsInfo;
        // A reward that is neither coins nor cash hides both layers; the amount is written to both
        // labels regardless.
        CoinsLayer.SetActive(adsInfo.RewardType == ItemTypes.Coins);
        CashLayer.SetActive(adsInfo.RewardType == ItemTypes.Cash);
        foreach (var amount in new[] { CoinAmountText, CashAmountText }) amount.Text = "+" + Utils.GetLocaleNumber(adsInfo.RewardAmount);
        ShowLeft();
    }

    private void ShowLeft()
    {
        var left = Ads.GetAdsCountLeft(adsInfo_.PlacementId);
        // A negative count hides the label, while 0 is still shown as a number.
        AdsLeftText.Object.SetActive(left >= 0);
        AdsLeftText.UpdateTokenAndRefresh("WATCH_AD_POPUP_TXT02", ("NUM", $"{left}"));
    }

    public void OnPopupEnable()
    {
        // Only the cash placement with a delay above 0 holds the close button back; otherwise the
        // popup can be closed from the start.
        if (adsInfo_.PlacementId != AdsController.RewardedPlacements.CASH_ON_ADS || Ads.CashOnAdsCloseDelay is not (> 0 and var wait)) return;
        PopupComponent.HideCloseButton();
        Schedule(ShowClose, wait);
    }

    private void ShowClose() => PopupComponent.ShowCloseButton(true);

    public void OnPopupDisable()
    {
        // Drops a ShowClose that is still waiting and shows the button at once, so that closing
        // early doesn't leave it hidden on this popup.
        CancelAll();
        ShowClose();
    }

    private void OnWatchAdClicked()
    {
        TW.StatsController.CountV2("button", 1, nameof(WatchAdsPopup), "watch_ad", adsInfo_.PlacementId);
        SoundManager.Instance.PlayClickSound();
        if (Utils.CheckAndShowOfflinePopup()) return;
        if (Ads.IsVideoAvailable(adsInfo_.PlacementId))
        {
            Ads.ShowRewardedVideo(adsInfo_.PlacementId, closed: OfferNext);
            // That the clip has ended is told only a while later.
            if (Ads.GetAdsCountLeft(adsInfo_.PlacementId) == 0) Hide();
            else ShowLeft();
        }
        else
        {
            Hide();
            AdsController.TellVideoOver(nameof(WatchAdsPopup) + "-OWAC", adsInfo_.PlacementId);
        }
    }

    private void OfferNext()
    {
        // The popup may have gone before the clip closes, as when the last clip was started and
        // the count of 0 hid it.
        if (!IsRunning) return;
        if (OffersNext(adsInfo_.PlacementId)) InitWatchAdsScreen(adsInfo_);
        else Hide();
    }

    /// <summary>
    /// Variant 1 or lower never offers another clip, even when a video is ready.
    /// </summary>
    internal static bool OffersNext(string placement) =>
        ExperimentController.Variant(ExperimentNames.DUZU_REWATCH_ADS) > 1 && Ads.IsVideoAvailable(placement);
}

public sealed class ActionShowWatchAdsPopup : PopupAction
{
    private string placementId_ = "";

    public static ActionShowWatchAdsPopup Create(string placementId) => new() { placementId_ = placementId };

    public override void Start()
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.WATCH_ADS_POPUP) is not { } popup) return;
        popup.GetComponent<WatchAdsPopup>()!.InitWatchAdsScreen(AdsController.Instance.GetRewardForPlacementId(placementId_));
        PopupController.Instance.ShowPopup(popup);
    }
}

public static partial class POPUPS
{
    public static readonly int WATCH_ADS_POPUP = Add("Popups/Lobby/WatchAdsPopup");
}

public static partial class ExperimentNames
{
    /// <summary>The experiment in which the next clip is offered after one.</summary>
    public const string DUZU_REWATCH_ADS = "duzu_rewatch_ads";
}
