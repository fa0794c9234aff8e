/*
 * Registers the paths of the chest popups with Add when the class is initialized, and keeps the
 * number that each call returns as the popup's handle.
 */
namespace Duzu;

public static partial class POPUPS
{
    /// <summary>
    /// These are set at run time and aren't constants, so they can't serve as case labels or
    /// default arguments.
    /// </summary>
    public static readonly int CHEST_POPUP = Add("Popups/Lobby/ChestAndCollections/ChestPopup");
    public static readonly int CHEST_REWARD_POPUP = Add("Popups/Lobby/ChestAndCollections/ChestAndCollectionRewardsPopup");
    public static readonly int LUCKY_CHEST_POPUP = Add("Popups/Lobby/LuckyChestPopup");
    /// <summary>
    /// Passes a second name, which differs from the last part of its path.
    /// </summary>
    public static readonly int CHEST_ALBUM_DROP_INFO_POPUP = Add("Popups/Lobby/ChestAndCollections/ChestAlbumDropInfoPopup", "ChestAlbumDropInfo");
    public static readonly int CHEST_RULES_POPUP = Add("Popups/Lobby/ChestAndCollections/ChestRulesPopup");
    public static readonly int CHEST_FRAGMENT_FTUE = Add("Popups/Lobby/FragmentTutorial");
    public static readonly int CHEST_FTUE = Add("Popups/Lobby/ChestFTUE");
    public static readonly int LUCKY_CHEST_HELP = Add("Popups/Lobby/LuckyChestRulesPopup");
    public static readonly int LUCKY_CHEST_FRIEND = Add("Popups/Lobby/SendKeysPopup");
}
