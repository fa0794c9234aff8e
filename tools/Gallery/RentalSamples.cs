/*
 * Fills three rental popups of the lobby with made-up data. The base class gives the sample items
 * first and then hands the view, with one invented loan, to the subclass, which finds its popup
 * component there and starts it. Only the expiry sample uses the loan; the other two set up their
 * popups with values of their own.
 */
namespace Gallery;

internal abstract class RentalSample(string name) : ISample
{
    public string View => "Popups/Lobby/" + name;

    public void Fill(SceneObject view)
    {
        SampleItems.Give();
        Fill(view, new() { assetType = "dice", assetId = "23", rentItemExpirySource = "Store" });
    }

    protected abstract void Fill(SceneObject view, ExpiryMeta loan);
}

internal sealed class RentItemCongoSample() : RentalSample("RentItemCongoPopup")
{
    protected override void Fill(SceneObject view, ExpiryMeta loan)
    {
        var popup = view.GetComponent<RentItemCongoPopup>()!;
        // A board fills its picture, up to the clock.
        popup.Init("board", "5", isFreeItem: true);
        popup.OnPopupEnable();
    }
}

internal sealed class RentItemExpirySample() : RentalSample("RentItemExpiryPopup")
{
    protected override void Fill(SceneObject view, ExpiryMeta loan) => view.GetComponent<RentItemExpiryPopup>()!.Init(loan);
}

internal sealed class RentItemPromoSample() : RentalSample("RentItemPromoPopup")
{
    /// <summary>
    /// Takes at most two orders of each of the four kinds, so the popup gets eight or fewer,
    /// grouped in the order dice, pawn, board, frame.
    /// </summary>
    protected override void Fill(SceneObject view, ExpiryMeta loan) =>
        view.GetComponent<RentItemPromoPopup>()!.Init(
            [.. new[] { InventoryCardType.DICE, InventoryCardType.PAWN, InventoryCardType.BOARD, InventoryCardType.FRAME }.SelectMany(kind =>
                InventoryController.Instance.GetOrders(kind)
                    .Take(2))],
            isRenewal: false);
}
