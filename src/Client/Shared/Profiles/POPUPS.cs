/*
 * Registers the popups for profiles and accounts by their paths. The ids are handed out by Add at
 * run time, so use the fields, never fixed numbers or constants.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int ACCOUNT_DELETION_POPUP = Add("Popups/Common/AccountDeletionPopUp");
    public static readonly int JAILING_POPUP = Add("Popups/Common/JailingPopUp");
    public static readonly int PLAYER_PROFILE_POPUP = Add("Popups/Lobby/PlayerProfilePopup");
    public static readonly int EDIT_POPUP = Add("Popups/Lobby/EditProfilePopup");
    public static readonly int GUEST_NAME_CHANGE_POPUP = Add("Popups/Lobby/GuestNameChangePopUp", "GuestNameChangePopup");
    public static readonly int COUNTRY_SELECT_POPUP = Add("Popups/Lobby/CountryPopup");
}
