/*
 * Tells the player that a rented item has expired and offers ways on from there. Init must run
 * first: it looks up the card and the source of the rental, and both buttons depend on these. The
 * source decides the label, whether renewing is offered with a price, and where the check-out
 * button leads.
 */
namespace Duzu;

/// <summary>What the player had borrowed has gone back. Who misses it can have it for another while.</summary>
public sealed class RentItemExpiryPopup : PopupBase, IPopupDisable
{
    [Bound] private ItemWindow Window = null!;
    [Bound] private Label BodyText = null!, Price = null!;
    [Bound] private Picture Currency = null!;
    [Bound] private Button AgainButton = null!;
    [Bound] private Button CheckNowButton = null!;
    private InventoryCardInfo card_ = null!;
    private RentSource source_;

    public void Init(ExpiryMeta ended)
    {
        card_ = InventoryController.Instance.GetInventoryCardInfo(InventoryController.GetTypeFromString(ended.assetType), ended.assetId)!;
        // A missing or unknown name doesn't throw; it leaves source_ at the enum's zero value.
        _ = Enum.TryParse(ended.rentItemExpirySource, out source_);
        Window.Show(card_.Kind, card_.Picture, card_.Rarity);
        BodyText.UpdateTokenAndRefresh("RENTAL_ENDED_TEXT", new Dictionary<string, string> { ["NAME"] = LanguageManager.Instance.GetText(card_.Item.Title) });
        CheckNowButton.Label!.UpdateTokenAndRefresh(source_ == RentSource.Reward ? "PRIVACY_OKAY" : "CHECK_NOW_TOKEN");
        // To whoever has paid for it once; the others had it for something else.
        var price = source_ is RentSource.Store or RentSource.Event ? RentItemController.Instance.GetPurchaseInfo(card_.Kind, card_.AssetId) : null;
        // No price, whether because of the source or because no purchase info is found, means no
        // button to rent again.
        AgainButton.Object.SetActive(price != null);
        if (price != null) (Currency.Art, Price.Text) = (price.Currency == ItemTypes.Cash ? "Art/cash" : "Art/coin", Utils.GetLocaleNumber(price.amount));
    }

    public void OnPopupDisable() => TW.StatsController.CountV2("button", 1, "ltv_rental", "popup", "close");

    private async Task OnAgain(Button button)
    {
        TW.StatsController.CountV2("button", 1, "ltv_rental", "popup", "renew");
        // The popup stays open when the rental doesn't go through, so the player can try again.
        if (await InventoryController.Instance.Rent(button, card_)) Hide();
    }

    private void CheckOutButton()
    {
        TW.StatsController.CountV2("button", 1, "ltv_rental", "popup", "check_out");
        RentItemController.OnEndUsed();
        Hide();
        // A loan for clips leads back to the inventory and a reward leads nowhere; other sources
        // open the rentals in the store.
        if (source_ == RentSource.LTV) ActionShowInventoryPopup.Create(card_.Type, InventoryAssetCategory.SPECIAL).RunAction();
        else if (source_ != RentSource.Reward) ActionShowStore.Create("rentals", "rental_expiry").RunAction();
    }
}
