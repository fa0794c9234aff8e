/*
 * Registers two popups that advertise extra coins or cash, and holds the component behind each.
 * The popup actions create a popup, call its Init, and only then queue it for showing. Init keeps
 * the offer's data, because the later button and closing handlers read it for statistics and for
 * where to go.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int OFFER_POPUP = Add("Popups/Lobby/OfferPopup");
    public static readonly int OFFER_POPUP_ANIMATED = Add("Popups/Lobby/OfferPopupAnimated");
}

/// <summary>Tells how much more there is of coins or cash, and for how long. It leads to the store.</summary>
public sealed class OfferPopup : PopupBase, IPopupDisable
{
    private const string Kingdom = "wto", Offer = "lt";

    [Bound] private Label OfferText = null!, TimerText = null!, OfferText2 = null!;
    [Bound] private Picture contentImage = null!;
    private OfferPopupData _offerPopupData;
    private string currencyType = "not_set";

    public void Init(OfferPopupData offerPopupData)
    {
        (_offerPopupData, currencyType) = (offerPopupData, offerPopupData.offerCurrencyType);
        // The text comes with its percent sign, so an overallDiscount of 25 arrives as "25%" and
        // reads "+25%".
        OfferText.Text = "+" + offerPopupData.offerText;
        OfferText2.UpdateTokenAndRefresh("OFFER_POPUP_SEC_FOOT", ("NUM", offerPopupData.offerText));
        // Text that was worked out when the offer arrived; it doesn't count down while the popup
        // is open.
        TimerText.Text = offerPopupData.timeLeft;
        contentImage.Art = currencyType == ItemTypes.Coins ? "Art/coins-huge" : "Art/cash-large";
        Count("popup", Kingdom, "show");
    }

    public void OnPopupDisable()
    {
        Count("button", "wto_dismiss_btn", "dismiss");
        Count("popup", Kingdom, "dismiss");
    }

    private void OnBuyButtonClickStarter()
    {
        Count("button", "wto_primary_btn", "visit_store");
        SoundManager.Instance.PlayClickSound();
        Hide();
        // Whatever isn't coins opens the cash side, the same split that Init makes for the
        // picture.
        ActionShowStore.Create(currencyType == ItemTypes.Coins ? ItemTypes.Coins : ItemTypes.Cash, source: Kingdom).RunAction();
    }

    /// <summary>
    /// Reads the fields that Init stores, so Init assigns them before it counts "show".
    /// </summary>
    private void Count(string counter, string kingdom, string what) =>
        TW.StatsController.CountV2(counter, 1, kingdom, Offer, currencyType, _offerPopupData.itemId, what);
}

/// <summary>Tells how much more a first purchase brings. It leads to where the server says.</summary>
public sealed class OfferPopupAnimated : PopupBase, IPopupDisable
{
    [Bound] private Label OfferText = null!, OfferPercentageValue = null!;
    [Bound] private Picture contentImage = null!;
    private OfferPopupData _offerPopupData;
    private string _offerType = "";

    /// <summary>
    /// offerToken chooses the headline; offerType, such as "fto", only labels the statistics.
    /// </summary>
    public void Init(OfferPopupData offerPopupData, string offerToken, string offerType)
    {
        (_offerPopupData, _offerType) = (offerPopupData, offerType);
        OfferText.UpdateTokenAndRefresh(offerToken);
        OfferPercentageValue.UpdateTokenAndRefresh("FTO_OFFER_FLOWER_TEXT", ("NUM", offerPopupData.offerText));
        contentImage.Art = offerPopupData.offerCurrencyType == ItemTypes.Coins ? "Art/coins-huge" : "Art/cash-large";
        Count("popup", "show");
    }

    public void OnPopupDisable()
    {
        Count("button", "close");
        Count("popup", "dismiss");
    }

    private void OnBuyButtonClickStarter()
    {
        Count("button", "primary_btn");
        SoundManager.Instance.PlayClickSound();
        Hide();
        PopupSurfacingHelper.OnPromoUIActionTrigger(_offerPopupData.url);
    }

    /// <summary>
    /// Unlike the count in OfferPopup, this one tells offers apart by type and sends neither
    /// currency nor item id.
    /// </summary>
    private void Count(string counter, string what) => TW.StatsController.CountV2(counter, 1, _offerType, what);
}
