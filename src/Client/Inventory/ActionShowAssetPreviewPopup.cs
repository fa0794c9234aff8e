/*
 * Opens a popup with one inventory item, its texts and the actions that it allows. The action
 * keeps the item's type and id, requests the popup and, once that arrives, fills it from the card
 * before showing it.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int ASSET_PREVIEW_POPUP = Add("Popups/Lobby/AssetPreviewPopup");
}

/// <summary>One thing, large, with all that can be done with it.</summary>
public sealed class ActionShowAssetPreviewPopup : PopupAction
{
    private InventoryCardType type_;
    private string assetId_ = "";

    public static ActionShowAssetPreviewPopup Create(InventoryCardType type, string assetId) => new() { type_ = type, assetId_ = assetId };

    /// <summary>
    /// The card is looked up when the popup has arrived, so it reflects the inventory at that
    /// moment and not at the request.
    /// </summary>
    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.ASSET_PREVIEW_POPUP, popup =>
    {
        if (popup == null || InventoryController.Instance.GetInventoryCardInfo(type_, assetId_) is not { } card) return;
        popup.GetComponent<AssetPreviewPopup>()!.Show(card);
        PopupController.Instance.ShowPopup(popup);
        OnComplete();
    });
}

public sealed class AssetPreviewPopup : PopupBase
{
    [Bound] private ItemWindow Large = null!;
    [Bound] private Label Name = null!, Reason = null!;
    [Bound] private ItemActions Actions = null!;

    public void Show(InventoryCardInfo card)
    {
        Large.Show(card.Kind, card.Picture, card.Rarity);
        Name.UpdateTokenAndRefresh(card.Item.Title);
        // The token of the explanation is built from the title: HAT would lead to HAT_INFO. Emojis
        // have this line hidden.
        Reason.UpdateTokenAndRefresh(card.Item.Title + "_INFO");
        Reason.Object.SetActive(card.Type != InventoryCardType.EMOJI);
        Actions.Show(card);
    }
}
