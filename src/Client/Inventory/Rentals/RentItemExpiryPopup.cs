/*
 * Offers another loan of a thing whose loan has ended. Init has to run before a button is pressed:
 * it looks the thing up and keeps it in card_, which the renewal then hands to
 * InventoryController.Rent. The popup closes once Rent answers true, or at once when the player
 * chooses to look round the store.
 */
namespace Duzu;

/// <summary>What the player had borrowed has gone back. Who misses it can have it for another while.</summary>
public sealed class RentItemExpiryPopup : PopupBase
{
    [Bound] private ItemWindow Window = null!;
    [Bound] private Label BodyText = null!, Price = null!;
    [Bound] private Picture Currency = null!;
    [Bound] private Button AgainButton = null!;
    private InventoryCardInfo card_ = null!;

    public void Init(Loan ended)
    {
        card_ = InventoryController.Instance.GetInventoryCardInfo(InventoryController.GetTypeFromString(ended.assetType), ended.assetId)!;
        Window.Show(card_.Kind, card_.Picture, card_.Rarity);
        BodyText.UpdateTokenAndRefresh("RENTAL_ENDED_TEXT", new Dictionary<string, string> { ["NAME"] = LanguageManager.Instance.GetText(card_.Item.Title) });
        var price = InventoryController.Instance.RentalPrice(card_);
        // Without a rental price the button is hidden, and currency and price are left as they
        // were.
        AgainButton.Object.SetActive(price != null);
        if (price != null) (Currency.Art, Price.Text) = (price.purchaseWith == ItemTypes.Cash ? "Art/cash" : "Art/coin", Utils.GetLocaleNumber(price.amount));
    }

    private async Task OnAgain(Button button)
    {
        TW.StatsController.CountV2("button", 1, "ltv_rental", "popup", "renew");
        // On false the popup stays open.
        if (await InventoryController.Instance.Rent(button, card_)) Hide();
    }

    private void CheckOutButton()
    {
        TW.StatsController.CountV2("button", 1, "ltv_rental", "popup", "check_out");
        Hide();
        ActionShowStore.Create("rentals", "rental_expiry").RunAction();
    }
}
