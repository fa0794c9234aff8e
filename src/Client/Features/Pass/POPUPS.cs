namespace Duzu;

public static partial class POPUPS
{
    public static readonly int TOKKARA_PASS_POPUP = Add("Popups/Lobby/Pass/TokkaraPassPopup");
    public static readonly int TOKKARA_PASS_INFO_POPUP = Add("Popups/Lobby/Pass/TokkaraPassInfoPopup");
    public static readonly int TOKKARA_PASS_PURCHASE_POPUP = Add("Popups/Lobby/Pass/TokkaraPassPurchasePopup");
    public static readonly int DIAMOND_PASS_PURCHASE_POPUP = Add("Popups/Lobby/Pass/DiamondPassPurchasePopup");
    public static readonly int TOKKARA_PASS_SKIP_TIER_POPUP = Add("Popups/Lobby/Pass/TokkaraPassSkipTierPopup");
    public static readonly int GOLDPASS_FRIEND_REWARD_POPUP = Add("Popups/Lobby/Pass/GoldPassFriendRewardPopup");
    public static readonly int DIAMONDPASS_FRIEND_REWARD_POPUP = Add("Popups/Lobby/Pass/DiamondPassFriendRewardPopup");
    public static readonly int GOLDPASS_VALUE_POPUP = Add("Popups/Lobby/Pass/GoldPassValuePopup");
    public static readonly int DIAMONDPASS_VALUE_POPUP = Add("Popups/Lobby/Pass/DiamondPassValuePopup");
    public static readonly int GOLDPASS_NEW_SEASON_POPUP = Add("Popups/Lobby/Pass/GoldPassNewSeasonPopup");
}
