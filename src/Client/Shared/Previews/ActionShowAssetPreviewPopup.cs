namespace Duzu;

public static partial class POPUPS
{
    public static readonly int ASSET_PREVIEW_POPUP = Add("Popups/Lobby/AssetPreviewPopup", "AssetPreviewPopUp");
}

/// <summary>Shows one thing in play, with all that can be done with it.</summary>
public sealed class ActionShowAssetPreviewPopup : PopupAction
{
    private InventoryCardType type_;
    private string assetId_ = "", source_ = "";
    private PreviewSequence? sequence_;
    private CustomActionButtonData? customButtonData;

    /// <param name="type">The thing's kind.</param>
    /// <param name="assetId">The thing's id within its kind.</param>
    /// <param name="sequence">The rewards through which the arrows lead; null for all things of this kind.</param>
    /// <param name="source">Where the player has found it, for statistics.</param>
    /// <param name="buttonData">A button for when the thing can't be had in any other way; null for none.</param>
    public static ActionShowAssetPreviewPopup Create(InventoryCardType type, string assetId, PreviewSequence? sequence = null, string source = "inventory",
        CustomActionButtonData? buttonData = null) =>
        new() { type_ = type, assetId_ = assetId, sequence_ = sequence, source_ = sequence?.Source ?? source, customButtonData = buttonData };

    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.ASSET_PREVIEW_POPUP, popup =>
    {
        if (popup == null || InventoryController.Instance.GetInventoryCardInfo(type_, assetId_) is not { } card) return;
        PopupController.Instance.ShowPopup(popup, statOverride: sequence_?.Tracking);
        popup.GetComponent<AssetPreviewPopup>()!.Initialize(card, sequence_, source_, customButtonData);
        OnComplete();
    });
}

public sealed class PreviewsFeature : Feature
{
    /// <summary>Prepares the popup in the lobby: the first thing that is tapped opens as quickly as the others.</summary>
    public override void OnLobby(LobbyComponent lobby)
    {
        Views.Prepare("Popups/Lobby/AssetPreviewPopup");
        foreach (var kind in ItemPreviewComponent.Kinds) Views.Prepare("Previews/" + kind);
    }
}
