/*
 * Gets an id from Add for the path of each referral popup; callers hand that id to PopupController
 * or ActionShowPopup to open it.
 */
namespace Duzu;

public static partial class POPUPS
{
    /// <summary>The programme: tasks, ladder and store.</summary>
    public static readonly int REFERRAL_BASE_POPUP = Add("Popups/Lobby/Referral/ReferralBasePopup");
    public static readonly int REFERRAL_INTRO_POPUP = Add("Popups/Lobby/Referral/ReferralIntroPopup");
    public static readonly int REFERRAL_INFO_POPUP = Add("Popups/Lobby/Referral/ReferralInfoPopup");
    public static readonly int BECOME_CREATOR_POPUP = Add("Popups/Lobby/Referral/BecomeCreatorPopup");
    /// <summary>
    /// Needs InsufficientOrbsPopup.Init with the price and the missing amount before it's shown.
    /// </summary>
    public static readonly int INSUFFICIENT_ORBS_POPUP = Add("Popups/Lobby/Referral/InsufficientOrbsPopup");
    /// <summary>
    /// Gets the friend's data and the granted amount before it's shown in the lobby.
    /// </summary>
    public static readonly int CONGRATULATION_POPUP = Add("Popups/Lobby/Referral/CongratulationPopup");
    public static readonly int REFERRAL_FRIENDS_JOINED = Add("Popups/Lobby/Referral/FriendsJoinedPopup");
}
