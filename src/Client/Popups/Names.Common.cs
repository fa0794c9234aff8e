/*
 * Gives int ids to the popups under Popups/Common. When the class is initialised, the fields pass
 * their paths to Add and keep the int it returns, so other code can name a popup without its path.
 * DNPopupLimiterController compares such an int with POPUPS.Hash of the names the server sends. C#
 * runs the initialisers of one part of a partial class from top to bottom but fixes no order
 * between parts, so a field here must not depend on one in another part.
 */
namespace Duzu;

public partial class PopupController
{
    public static partial class POPUPS
    {
        public static readonly int TOAST = Add("Popups/Common/Toast");
        public static readonly int GENERIC_IMAGE_POPUP = Add("Popups/Common/GenericImagePopUp");
        /// <summary>
        /// Only the final 2 sets this path apart from the one above. Both ids are plain ints, so
        /// the compiler can't notice when one is passed for the other.
        /// </summary>
        public static readonly int GENERIC_IMAGE_POPUP2 = Add("Popups/Common/GenericImagePopUp2");
        public static readonly int BRIGHT_SDK_POPOPUP = Add("Popups/Common/BrightSDKPopup");
        public static readonly int INGAME_NOTIFICATION = Add("Popups/Common/InGameNotification");
        public static readonly int PAYMENT_FEEDBACK = Add("Popups/Common/PaymentFeedbackPopup");
        public static readonly int WATCH_ADS_REWARD_POPUP = Add("Popups/Common/WatchAdsRewardPopup");
        public static readonly int INSUFFICIENT_FUNDS_POPUP = Add("Popups/Common/InsufficientFundsPopup");
        public static readonly int NEW_INSUFFICIENT_FUNDS_POPUP = Add("Popups/Common/NewInsufficientFundsPopup");
        public static readonly int PROMO_POPUP = Add("Popups/Common/PromoPopup");
        public static readonly int STARTERPACK_POPUP = Add("Popups/Common/StarterPackPopup");
        public static readonly int VC_PERMISSION_POPUP = Add("Popups/Common/VCPermissionPopUp");
        public static readonly int GENERIC_REWARD_POPUP = Add("Popups/Common/GenericRewardPopup");
        public static readonly int DUZU_REWARD_POPUP = Add("Popups/Common/DuzuRewardsPopup");
        public static readonly int ACCOUNT_DELETION_POPUP = Add("Popups/Common/AccountDeletionPopUp");
        public static readonly int JAILING_POPUP = Add("Popups/Common/JailingPopUp");
        public static readonly int COMMON_POPUP = Add("Popups/Common/CommonPopup");
        public static readonly int SEQUENTIAL_GRANT_POPUP = Add("Popups/Common/SequentialGrantPopup");
        public static readonly int DASH_COMING_SOON = Add("Popups/Common/DashPromoPopup");
        public static readonly int NO_ADS_ENHANCEMENT_POPUP = Add("Popups/Common/NoAdsEnhancementPopup");
        public static readonly int AGE_SIGNAL_POPUP = Add("Popups/Common/AgeSignalsPopup");
        public static readonly int DYNAMIC_GENERIC_POPUP = Add("Popups/Common/DynamicGenericPopup");
        public static readonly int NO_ADS_IAP_POPUP = Add("Popups/Common/NoAdsIapPopup");
    }
}
