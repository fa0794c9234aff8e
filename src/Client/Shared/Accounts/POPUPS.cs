/*
 * Registers popups by their path when the class is initialised and keeps the ids that Add returns,
 * which callers such as SnapMigrationAutoShow pass on to name a popup.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int LOGIN_ACCOUNT_CONFLICT_POPUP = Add("Popups/Lobby/LoginAccount/ALLinkProgressConflictPopup");
    public static readonly int LOGIN_ACCOUNT_LINK_PROMO_POPUP = Add("Popups/Lobby/LoginAccount/ALLinkProgressPromoPopup");
    public static readonly int GET_CONNECTED_POPUP = Add("Popups/Lobby/GetConnectedPopup");
    public static readonly int FACEBOOK_RECONNECT_POPUP = Add("Popups/Lobby/LoginAccount/FacebookReconnectPopup");
    public static readonly int SNAP_PORT_DETAILS_POPUP = Add("Popups/Lobby/SnapPort/SnapPortDetailsPopup");
}
