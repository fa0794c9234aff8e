namespace Duzu;

/// <summary>Some of the things that can be borrowed.</summary>
public sealed class RentItemPromoPopup : PopupBase
{
    [Bound] private InventoryCardItem[] AssetPlaceHolder = null!;
    [Bound] private Label BodyText = null!;

    /// <param name="things">The finest first.</param>
    /// <param name="isRenewal">Whether the player has borrowed something not long ago.</param>
    public void Init(IReadOnlyList<InventoryCardInfo> things, bool isRenewal)
    {
        // One of each kind before there is a second.
        var shown = things.GroupBy(card => card.type).SelectMany(kind => kind.Select((card, i) => (card, i))).OrderBy(place => place.i)
            .Select(place => place.card);
        Views.ShowEach(shown, AssetPlaceHolder, (thing, card) => card.SetImage(thing, isStill: card != AssetPlaceHolder[0]));
        BodyText.UpdateTokenAndRefresh(isRenewal ? "RENT_RENEWAL_TEXT" : "RENT_PROMO_TEXT");
        TW.StatsController.CountV2("popup", 1, isRenewal ? "ltv_rental_renewal" : "ltv_rental");
    }

    private void CheckOutButton()
    {
        Hide();
        ActionShowStore.Create("rentals", source: "rental_promo").RunAction();
    }
}

public static partial class POPUPS
{
    public static readonly int RENT_ITEM_CONGO_POPUP = Add("Popups/Lobby/RentItemCongoPopup");
    public static readonly int RENT_ITEM_EXPIRY_POPUP = Add("Popups/Lobby/RentItemExpiryPopup");
    public static readonly int RENT_ITEM_PROMO_POPUP = Add("Popups/Lobby/RentItemPromoPopup");
}
