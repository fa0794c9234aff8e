/*
 * Adds the tournaments' two popups and keeps the ids for opening them.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int ZEDERU_LOBBY_POPUP = Add("Popups/Zederu/ZederuLobbyPopup");
    public static readonly int ZEDERU_PROMO_POPUP = Add("Popups/Zederu/ZederuPromoPopup");
}
