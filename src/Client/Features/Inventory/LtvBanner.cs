/*
 * Fills a banner with an item lent in return for watched clips and keeps its countdown going. Show
 * stores the card and its loan; ShowTime redraws the time left from them, once a second while the
 * component is enabled. The click handlers read the same two fields, so they rely on Show having
 * run.
 */
namespace Duzu;

/// <summary>Above the things of a kind: the one that is lent for clips now, and until when.</summary>
public sealed class LtvBanner : Component
{
    [Bound] private Picture Image = null!;
    [Bound] private Label LtvOfferDesc = null!, TimerCountdownText = null!, ProgressString = null!;
    [Bound] private SceneObject ExpireLayer = null!;
    private InventoryCardInfo card_ = null!;
    private ClipLoan loan_ = null!;

    protected override void OnEnabled() => Schedule(ShowTime, 0, 1);
    protected override void OnDisabled() => CancelAll();

    /// <summary>
    /// The card must have a loan for clips: the result is taken as not null and read at once.
    /// </summary>
    public void Show(InventoryCardInfo card)
    {
        (card_, loan_) = (card, InventoryController.Instance.LoanForClips(card)!);
        Image.Art = Art.Pictures.Named(card.Picture)!;
        LtvOfferDesc.UpdateTokenAndRefresh($"LTV_ADS_DISCRIPTION_{card.Type}", new Dictionary<string, string> { ["NUM"] = $"{loan_.Clips}", ["NAME"] = LanguageManager.Instance.GetText(card.Item.Title), ["TIME"] = Utils.FormatOneTime(loan_.Duration / 1000) });
        ProgressString.Text = $"{loan_.Watched}/{loan_.Clips}";
        ExpireLayer.SetActive(loan_.Until > 0);
        ShowTime();
    }

    private void ShowTime()
    {
        // The timer can tick before Show has set a card, and a loan whose Until is 0 has no end to
        // count down to.
        if (card_ == null || loan_.Until == 0) return;
        // Adding 999 rounds up to whole seconds: 1500 ms left gives 2499 / 1000 = 2, and 0 comes
        // only once the time has run out.
        var left = Math.Max(0, (loan_.Until - Utils.MillisecondsNow() + 999) / 1000);
        TimerCountdownText.UpdateTokenAndRefresh("LOAN_OF_THE_DAY", new Dictionary<string, string> { ["TIME"] = Utils.FormatTwoTime(left).Trim() });
        if (left == 0) InventoryController.Instance.RearrangeOrders();
    }

    private void OnPreviewClicked()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowAssetPreviewPopup.Create(card_.Type, card_.AssetId).RunAction();
    }

    private void WatchAds()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", loan_.Clips - loan_.Watched, "items_on_rent", "watch_ad", card_.Kind, card_.AssetId);
        InventoryAdsController.TriggerAd(card_);
    }
}
