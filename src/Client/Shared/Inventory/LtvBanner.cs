/*
 * Shows one card with its clip loan and counts down to the loan's end. Show must run first, since
 * the timer and both buttons read the card and loan it stores. Each tick works out the time left
 * afresh, and the one that finds none stops the timer and has InventoryController rearrange its
 * orders.
 */
namespace Duzu;

/// <summary>Shows above the things of a kind the one that is lent for clips now, and until when.</summary>
public sealed class LtvBanner : Component
{
    [Bound] private Picture Image = null!;
    [Bound] private Label LtvOfferDesc = null!, TimerCountdownText = null!, ProgressString = null!;
    [Bound] private SceneObject ExpireText = null!;
    private InventoryCardInfo card_ = null!;
    private ClipLoan loan_ = null!;

    protected override void OnDisabled() => CancelAll();

    public void Show(InventoryCardInfo card)
    {
        (card_, loan_) = (card, InventoryController.Instance.LoanForClips(card)!);
        Image.Art = Art.Pictures.Named(card.Picture)!;
        LtvOfferDesc.UpdateTokenAndRefresh(InventoryController.GetLtvAdsDescription(card.type), InventoryController.GetLtvArguments(card, loan_));
        ProgressString.Text = $"{loan_.Watched}/{loan_.Clips}";
        ExpireText.SetActive(loan_.Until > 0);
        CancelAll();
        Schedule(ShowTime, 0, 1);
    }

    private void ShowTime()
    {
        // 0 means that no end is set; going on would take the loan for a finished one and
        // rearrange the orders.
        if (loan_.Until == 0) return;
        // Rounds up to whole seconds: 1 ms left still gives 1, 1001 ms gives 2.
        var left = Math.Max(0, (Utils.GetTimeRemaining(loan_.Until) + 999) / 1000);
        TimerCountdownText.UpdateTokenAndRefresh("END_TIMER_TOKEN", ("NUM", LobbyCard.TimeText(left)));
        if (left > 0) return;
        // Once is enough, even when nobody takes the banner away.
        CancelAll();
        InventoryController.Instance.RearrangeOrders();
    }

    private void OnPreviewClicked()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowAssetPreviewPopup.Create(card_.type, card_.assetId).RunAction();
    }

    private void WatchAds()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", loan_.Clips - loan_.Watched, "items_on_rent", "watch_ad", card_.Kind, card_.assetId);
        InventoryAdsController.TriggerAd(card_);
    }
}
