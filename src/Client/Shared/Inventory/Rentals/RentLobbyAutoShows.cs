namespace Duzu;

/// <summary>Shows what was lent to the player for nothing; or, now and then, that things can be borrowed.</summary>
public sealed class RentItemLobbyAutoShow : ILobbyAutoShow
{
    private static RentItemController Loans => RentItemController.Instance;
    private static bool HasFreeItem => RentItemController.FreeItem.Length > 0;

    public int GetPopUpId() => HasFreeItem ? POPUPS.RENT_ITEM_CONGO_POPUP : POPUPS.RENT_ITEM_PROMO_POPUP;
    public int GetPriority() => 99;
    public bool CanShow() => HasFreeItem || Loans.ShouldPromote;
    /// <summary>Urgent for a thing that is lent for nothing: its day may be over on the next visit.</summary>
    public LobbyWeight Weight => HasFreeItem ? LobbyWeight.Urgent : LobbyWeight.News;

    public void GetPopUp(Action<SceneObject?> onLoaded)
    {
        var id = GetPopUpId();
        PopupController.Instance.CreateAndGetPopupAsync(id, popup =>
        {
            // The loan's time may have ended meanwhile.
            if (id != GetPopUpId()) popup = null;
            if (InventoryController.Instance.FindCard(RentItemController.FreeItem) is { } card)
                popup?.GetComponent<RentItemCongoPopup>()!.Init(card.Kind, card.assetId, isFreeItem: true);
            else popup?.GetComponent<RentItemPromoPopup>()!.Init([.. RentItemController.Rentable], Loans.IsRenewal);
            onLoaded(popup);
        });
    }

    public void OnShowComplete(bool shown)
    {
        if (!shown) return;
        if (HasFreeItem) RentItemController.ResetFreeItem();
        else Loans.OnPromoted();
    }
}

/// <summary>Tells that something the player had borrowed has gone back.</summary>
public sealed class RentItemExpiryAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.RENT_ITEM_EXPIRY_POPUP;
    public int GetPriority() => 96;
    public bool CanShow() => RentItemController.Instance.Ended is { } loan && InventoryController.Instance.GetAssetInfo(loan.assetType, loan.assetId) != null;

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), popup =>
    {
        popup?.GetComponent<RentItemExpiryPopup>()!.Init(RentItemController.Instance.Ended!);
        onLoaded(popup);
    });

    public void OnShowComplete(bool shown)
    {
        if (shown && RentItemController.Instance.Ended is { } loan) RentItemController.OnEndShown(loan);
    }
}
