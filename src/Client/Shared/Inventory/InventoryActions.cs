/*
 * Opens the inventory at a chosen kind and category, and gets it ready beforehand. On entering the
 * lobby, InventoryLoginFeature first calls Prepare, then lets the controller update its red dots
 * and decide about showing the inventory.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int INVENTORY_POPUP_V2 = Add("Popups/Lobby/InventoryPopupV2");
}

public sealed class ActionShowInventoryPopup : PopupAction
{
    private const int FirstCards = 12;

    private InventoryCardType type_;
    private InventoryAssetCategory subType_;

    public static ActionShowInventoryPopup Create(InventoryCardType type, InventoryAssetCategory subType = InventoryAssetCategory.NONE) =>
        new() { type_ = type, subType_ = subType };

    /// <summary>Loads what the inventory shows first, while the player is still in the lobby.</summary>
    public static void Prepare()
    {
        Views.Prepare("Popups/Lobby/InventoryPopupV2");
        foreach (var card in InventoryController.Instance.GetOrders(InventoryCardType.DICE, InventoryController.Instance.FirstCategory).Take(FirstCards))
            Engine.Art.Prepare(Art.Pictures.Named(card.Picture) ?? "");
    }

    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.INVENTORY_POPUP_V2, popup =>
    {
        var inventory = popup?.GetComponent<InventoryPopupV2>();
        // Single emojis have no list of their own here: GetOrders mixes them into that of the
        // packs where the player is eligible.
        inventory?.Init(type_ == InventoryCardType.EMOJI ? InventoryCardType.EMOJIPACK : type_, subType_);
        if (!PopupController.Instance.ShowPopup(popup)) inventory?.ComeToFront();
        // Called inside the callback, so the action lasts until the popup has been created, not
        // until it's closed.
        OnComplete();
    });
}

public sealed class InventoryLoginFeature : Feature
{
    public override void OnLobby(LobbyComponent lobby)
    {
        ActionShowInventoryPopup.Prepare();
        InventoryController.Instance.FireRedDotStats();
        InventoryController.Instance.CheckAndShowInventory();
    }
}
