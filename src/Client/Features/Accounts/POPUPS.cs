/*
 * Registers the views of the account popups with Add and keeps the number that each call returns,
 * by which callers such as ActionShowPopup.Create name the popup to open.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int LOGIN_ACCOUNT_LINK_POPUP = Add("Popups/Lobby/Accounts/LinkProgressPopup");
    public static readonly int LOGIN_ACCOUNT_CONFLICT_POPUP = Add("Popups/Lobby/Accounts/LinkProgressConflictPopup");
    public static readonly int LOGIN_ACCOUNT_LINK_PROMO_POPUP = Add("Popups/Lobby/Accounts/LinkProgressPromoPopup");
    public static readonly int FRIENDS_SYNC_POPUP = Add("Popups/Lobby/Accounts/FriendsSyncPopup");
    public static readonly int FACEBOOK_RECONNECT_POPUP = Add("Popups/Lobby/Accounts/FacebookReconnectPopup");
    public static readonly int SNAP_PORT_DETAILS_POPUP = Add("Popups/Lobby/Accounts/SnapPortDetailsPopup");
}
