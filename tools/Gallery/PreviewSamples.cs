/*
 * Shows the previews of single items, in the inventory and in the store. Both samples hand out the
 * sample items first, because the previews look things up by type and id. An environment variable
 * picks another item or variant without a rebuild.
 */
namespace Gallery;

internal sealed class AssetPreviewSample : ISample
{
    public string View => "Popups/Lobby/AssetPreviewPopup";

    /// <summary>DUZU_ITEM=PAWN/12 shows another thing.</summary>
    public void Fill(SceneObject view)
    {
        SampleItems.Give();
        // Written as type/id. Without a slash there is no second part and the index throws, and so
        // does Enum.Parse for an unknown type.
        var item = (Environment.GetEnvironmentVariable("DUZU_ITEM") ?? "DICE/22").Split('/');
        var popup = view.GetComponent<AssetPreviewPopup>()!;
        popup.OnPopupEnable();
        popup.Show(InventoryController.Instance.GetInventoryCardInfo(Enum.Parse<InventoryCardType>(item[0]), item[1])!);
    }
}

internal sealed class StoreAssetPreviewSample : ISample
{
    public string View => "Popups/Lobby/StoreAssetPreviewPopup";

    /// <summary>SAMPLE=name or SAMPLE=perk shows something else.</summary>
    public void Fill(SceneObject view)
    {
        SampleItems.Give();
        var popup = view.GetComponent<StoreAssetPreview>()!;
        switch (Environment.GetEnvironmentVariable("SAMPLE"))
        {
            case "name":
                popup.SetAssetPreviewPopupFromInfo(new()
                {
                    assetSprite = "Art/season-pass", nameInGold = "Mira", descriptionToken = "GOLDTRACK_TOKEN_GP",
                }); break;
            case "perk":
                // Takes the info a reward would have and replaces only the text and the time left
                // in the copy.
                popup.SetAssetPreviewPopupFromInfo(RewardPreviewHandler.InfoOf(new(TokkaraPassReward.RewardType.CHEST_QUEUE, "", 1)) with
                {
                    descriptionToken = "CHEST_QUEUE_PERK",
                    seasonTimeLeft = 900_000_000,
                }); break;
            default: popup.SetAssetPreviewPopup("11", InventoryCardType.DICE); break;
        }
        // Turns on both page buttons and the buy button with actions that do nothing, so they can
        // be seen but change nothing.
        popup.SetExternalPagination(true, true, () => { }, () => { });
        popup.SetBuyButton(ItemTypes.Cash, "75", () => { });
    }
}
