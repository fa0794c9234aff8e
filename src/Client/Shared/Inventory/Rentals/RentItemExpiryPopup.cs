namespace Duzu;

/// <summary>Tells players that a borrowed thing has gone back. If they had paid for it, they can borrow it again at once.</summary>
public sealed class RentItemExpiryPopup : PopupBase, IPopupDisable
{
    [Bound] private InventoryCardItem AssetPlaceHolder = null!;
    [Bound] private Label BodyText = null!, Price = null!;
    [Bound] private Picture Currency = null!;
    [Bound] private Button AgainButton = null!;
    [Bound] private Button checkNowButton = null!;
    private InventoryCardInfo card_ = null!;
    /// <summary>Where the loan came from; null when nobody has said it.</summary>
    private RentSource? rentalSource;

    public void Init(ExpiryMeta ended)
    {
        card_ = InventoryController.Instance.GetInventoryCardInfo(InventoryController.GetTypeFromString(ended.assetType), ended.assetId)!;
        rentalSource = Enum.TryParse<RentSource>(ended.rentItemExpirySource, out var source) ? source : null;
        AssetPlaceHolder.SetImage(card_);
        BodyText.UpdateTokenAndRefresh("RENTAL_ENDED_TEXT", ("NAME", LanguageManager.Instance.GetText(card_.Item.Title)));
        checkNowButton.Label!.UpdateTokenAndRefresh(rentalSource is null or RentSource.Reward ? "PRIVACY_OKAY" : "CHECK_NOW_TOKEN");
        // To whoever has paid for it once; the others had it for something else.
        var price = rentalSource is RentSource.Store or RentSource.Event ? RentItemController.Instance.GetPurchaseInfo(card_.Kind, card_.assetId) : null;
        AgainButton.Object.SetActive(price != null);
        if (price != null) (Currency.Art, Price.Text) = (price.Currency == ItemTypes.Cash ? "Art/cash" : "Art/coin", Utils.GetLocaleNumber(price.amount));
    }

    public void OnPopupDisable() => TW.StatsController.CountV2("button", 1, "ltv_rental", "popup", "close");

    private async Task OnAgain(Button button)
    {
        TW.StatsController.CountV2("button", 1, "ltv_rental", "popup", "renew");
        if (await InventoryController.Instance.Rent(button, card_)) Hide();
    }

    private void CheckOutButton()
    {
        if (rentalSource == null)
        {
            Hide();
            return;
        }
        TW.StatsController.CountV2("button", 1, "ltv_rental", "popup", "check_out");
        RentItemController.OnEndUsed();
        Hide();
        if (rentalSource == RentSource.LTV) ActionShowInventoryPopup.Create(card_.type, InventoryAssetCategory.SPECIAL).RunAction();
        else if (rentalSource != RentSource.Reward) ActionShowStore.Create("rentals", source: "rental_expiry").RunAction();
    }
}
