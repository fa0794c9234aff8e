/*
 * Registers the popups about friends through Add and keeps the number each gets, by which
 * PopupController and ActionShowPopup are asked for them; being set at run time, the numbers can't
 * serve as constants in case labels.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int FRIENDS_POPUP = Add("Popups/Lobby/FriendsPopUp", "FriendsPopup");
    public static readonly int FRIENDS_POPUP_V2 = Add("Popups/Lobby/FbFriendsMigration/FriendsPopupVariant3", "FriendsPopupV2");
    public static readonly int MANAGE_FRIENDS_POPUP = Add("Popups/Lobby/FbFriendsMigration/ManageFriendPopup", "ManageFriendsPopup");
    public static readonly int FRIENDS_ACTIONS_POPUP = Add("Popups/Lobby/FbFriendsMigration/FriendsActionsPopup");
    public static readonly int GET_MORE_FRIENDS_POPUP = Add("Popups/Lobby/GetMoreFriendsPopup");
    public static readonly int FRIENDS_SYNC_POPUP = Add("Popups/Lobby/FbFriendsMigration/FBSyncRewardPopup", "FriendsSyncPopup");
    /// <summary>
    /// Built on a view under Common, so changes to that view show here, too.
    /// </summary>
    public static readonly int FRIENDS_LIMIT_REACH_POPUP = Add("Popups/Common/DynamicGenericPopup", "FriendsLimitReachPopup");
    public static readonly int SEND_FRIEND_REQUEST_POPUP = Add("Popups/Lobby/FbFriendsMigration/SendFriendRequestPopup");
}
