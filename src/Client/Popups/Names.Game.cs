/*
 * Gives int ids to the popups used around a game, through the same Add as the rest of POPUPS. The
 * first two paths lie directly under Popups, the others under Popups/Game, with LuckyCharm and
 * Powerups as folders of their own below it. A path is plain text that the compiler doesn't check,
 * so a misspelt one still builds.
 */
namespace Duzu;

public partial class PopupController
{
    public static partial class POPUPS
    {
        public static readonly int RENT_ITEM_EXPIRY_POPUP = Add("Popups/RentItemExpiryPopup");
        public static readonly int GAME_EXIT_SURVEY = Add("Popups/GameExitSurvey");

        public static readonly int REMATCH_RECIEVER = Add("Popups/Game/RematchRecieverPopup");
        public static readonly int REMATCH_SENDER = Add("Popups/Game/RematchSenderPopup");
        public static readonly int TABLE_INFO_POPUP = Add("Popups/Game/TableInfoPopup");
        /// <summary>
        /// Add also gets a name here, which differs from the end of the path only in the case of
        /// one letter: KickoutPopUp against KickoutPopup. Keep both spellings when editing.
        /// </summary>
        public static readonly int PLAYER_KICK_POPUP = Add("Popups/Game/KickoutPopUp", "KickoutPopup");
        public static readonly int GAME_RESULT_POPUP = Add("Popups/Game/ResultPopUp");
        public static readonly int GAME_RESULT_POPUP_V2 = Add("Popups/Game/ResultPopUp_V2");
        public static readonly int GAME_LEAVE_RESULT_POPUP = Add("Popups/Game/UserLeaveResultsPopUp");
        public static readonly int JOIN_PRIVATE_TABLE = Add("Popups/Game/PrivateTableShareandInvite");
        public static readonly int REROLL_INFO_POPUP = Add("Popups/Game/ReRollInfoPopup");
        public static readonly int REMATCH_POPUP = Add("Popups/Game/RematchPopup");
        /// <summary>
        /// The V2 path belongs to this id, while LOCAL_INFO_POPUP below has the path without a
        /// number. The two are different popups by their ids, not two versions under one name.
        /// </summary>
        public static readonly int LOCAL_ADS_POPUP = Add("Popups/Game/LocalAdRewardPopupV2");
        public static readonly int LOCAL_INFO_POPUP = Add("Popups/Game/LocalAdRewardPopup");
        public static readonly int LOCAL_ADS_CONGRATS = Add("Popups/Game/LocalAdRewardPopupCongrats");
        public static readonly int GIFT_POPUP = Add("Popups/Game/GiftPopup");
        public static readonly int RESULT_POPUP_2V2 = Add("Popups/Game/2v2ResultPopUp");
        /// <summary>
        /// The first 2V2 belongs to the popup's name and the last V2 matches the _V2 that ends the
        /// path, so this id and the one above are easily swapped.
        /// </summary>
        public static readonly int RESULT_POPUP_2V2_V2 = Add("Popups/Game/2v2ResultPopUp_V2");
        public static readonly int CHAT_POPUP = Add("Popups/Game/ChatPopup");
        public static readonly int QUICK_CHAT_LAYER = Add("Popups/Game/QuickChatLayer");
        public static readonly int MANDATE_PIGGY_POPUP = Add("Popups/Game/MandatePiggyPopUp");
        public static readonly int INGAME_STREAK_INFO_POPUP = Add("Popups/Game/InGameStreakInfoPopup");
        public static readonly int FTUEV2_LEAVE_GAME_POPUP = Add("Popups/Game/FtueV2LeaveGamePopup");
        public static readonly int NEW_JOIN_PRIVATE_TABLE_POPUP = Add("Popups/Game/NewPrivateTableShareandInvite");
        public static readonly int IN_GAME_GENERIC_NOTIF = Add("Popups/Game/InGameGenericNotif");

        public static readonly int LUCKY_CHARM_IN_GAME_GRATIFICATION_POPUP = Add("Popups/Game/LuckyCharm/LuckyCharmInGameGratificationPopup");
        public static readonly int LUCKY_CHARM_INGAME_POPUP = Add("Popups/Game/LuckyCharm/LuckyCharmInGamePopup");

        public static readonly int POWERUP_INFO_POPUP = Add("Popups/Game/Powerups/PowerupInfoPopup");
        public static readonly int POWERUP_REROLL_INFO_POPUP = Add("Popups/Game/Powerups/PowerupReRollInfoPopup");
    }
}
