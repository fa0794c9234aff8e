/*
 * Opens the inventory popup and puts its entry in the lobby footer. Tapping the entry runs the
 * action with DICE; the action loads the popup, initialises it with a kind, shows it and only then
 * completes.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int INVENTORY_POPUP_V2 = Add("Popups/Lobby/InventoryPopupV2");
}

public sealed class ActionShowInventoryPopup : PopupAction
{
    private InventoryCardType type_;
    public static ActionShowInventoryPopup Create(InventoryCardType type) => new() { type_ = type };

    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.INVENTORY_POPUP_V2, popup =>
    {
        // Emojis have no list of their own here: the EMOJIPACK list already holds the owned ones.
        popup?.GetComponent<InventoryPopupV2>()!.Init(type_ == InventoryCardType.EMOJI ? InventoryCardType.EMOJIPACK : type_);
        PopupController.Instance.ShowPopup(popup);
        OnComplete();
    });
}

public static partial class LobbyEntries
{
    /// <summary>
    /// EMOJI is left out because CountNews for EMOJIPACK already covers owned emojis, which would
    /// otherwise count twice.
    /// </summary>
    private static readonly InventoryCardType[] kinds_ = [InventoryCardType.DICE, InventoryCardType.PAWN, InventoryCardType.FRAME, InventoryCardType.BOARD, InventoryCardType.EMOJIPACK, InventoryCardType.TRAIL];

    public static readonly LobbyEntry Inventory = new()
    {
        Name = "inventory", Place = LobbyPlace.Footer, KeptPlace = 2, Picture = "Art/backpack", Token = "FOOTER_ITEMS",
        Badge = () => kinds_.Sum(InventoryController.Instance.CountNews),
        Open = () => ActionShowInventoryPopup.Create(InventoryCardType.DICE).RunAction(),
    };
}
