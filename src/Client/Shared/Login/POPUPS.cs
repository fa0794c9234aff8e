/*
 * Keeps the ids that Add returns for these popups' paths.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int LOGIN_ACCOUNT_LINK_POPUP = Add("Popups/Lobby/LoginAccount/ALLinkProgressPopup");
    public static readonly int GUESTS_POPUP = Add("Popups/Loading/GuestsPopup");
}
