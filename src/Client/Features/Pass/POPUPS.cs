/*
 * Gives the popups of the season pass the numbers by which other code asks for them: an action
 * hands one to PopupController, which gives back the popup or nothing. Each field passes a path to
 * Add and keeps the int it returns. Initializers run once, from top to bottom, before a field is
 * read.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int TOKKARA_PASS_POPUP = Add("Popups/Lobby/tokkarapass/TokkaraPassPopup");
    public static readonly int TOKKARA_PASS_INFO_POPUP = Add("Popups/Lobby/tokkarapass/TokkaraPassInfoPopup");
    public static readonly int TOKKARA_PASS_PURCHASE_POPUP = Add("Popups/Lobby/tokkarapass/TokkaraPassPurchasePopup");
    public static readonly int DIAMOND_PASS_PURCHASE_POPUP = Add("Popups/Lobby/tokkarapass/DiamondPassPurchasePopup");
    public static readonly int TOKKARA_PASS_SKIP_TIER_POPUP = Add("Popups/Lobby/tokkarapass/TokkaraPassSkipTierPopup");
    public static readonly int GOLDPASS_FRIEND_REWARD_POPUP = Add("Popups/Lobby/GoldPassFriendRewardPopup");
    public static readonly int DIAMONDPASS_FRIEND_REWARD_POPUP = Add("Popups/Lobby/DiamondPassFriendRewardPopup");
    public static readonly int GOLDPASS_VALUE_POPUP = Add("Popups/Lobby/GoldPassValuePopup");
    public static readonly int DIAMONDPASS_VALUE_POPUP = Add("Popups/Lobby/DiamondPassValuePopup");
    public static readonly int GOLDPASS_NEW_SEASON_POPUP = Add("Popups/Lobby/GoldPassNewSeasonPopup");
}
