/*
 * Registers the views of two popups and keeps their ids.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int USER_REWARD_POPUP = Add("Popups/Lobby/UserRewardPopUp");
    public static readonly int INBOX_POPUP = Add("Popups/Lobby/InboxPopup");
}
