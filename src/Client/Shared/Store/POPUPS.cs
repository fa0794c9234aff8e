/*
 * Registers the store's popups by their paths; each field keeps the number that Add returned, by
 * which the rest of the program can name the popup.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int STORE_POPUP_NEW = Add("Popups/Lobby/BuyPopup_New");
    public static readonly int INSUFFICIENT_FUNDS_POPUP = Add("Popups/Common/InsufficientFundsPopup");
    public static readonly int NEW_INSUFFICIENT_FUNDS_POPUP = Add("Popups/Common/NewInsufficientFundsPopup");
    public static readonly int NEW_STORE_REWARD_POPUP = Add("Popups/Lobby/StoreRewardPopup");
    public static readonly int GENERIC_FEATURE_RELEASE_POPUP = Add("Popups/Lobby/ChestOnStore/FeatureReleasePopup");
}
