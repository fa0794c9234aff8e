/*
 * Registers the store's popup and keeps the number that stands for it.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int STORE_POPUP_NEW = Add("Popups/Lobby/BuyPopup_New");
}
