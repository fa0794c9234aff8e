using Duzu;
using Engine;

namespace Gallery;

internal sealed class AssetPreviewSample : ISample
{
    public string View => "Popups/Lobby/AssetPreviewPopup";

    /// <summary>DUZU_ITEM=PAWN/12 shows another thing.</summary>
    public void Fill(SceneObject view)
    {
        SampleItems.Give();
        var item = (Environment.GetEnvironmentVariable("DUZU_ITEM") ?? "DICE/22").Split('/');
        var popup = view.GetComponent<AssetPreviewPopup>()!;
        popup.OnPopupEnable();
        popup.Show(InventoryController.Instance.GetInventoryCardInfo(Enum.Parse<InventoryCardType>(item[0]), item[1])!);
    }
}
