/*
 * Keeps the id used to create the popup for signing in again.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int REFRESH_FRIENDLIST_POPUP = Add("Popups/Lobby/RefreshFriendListPopup");
}
