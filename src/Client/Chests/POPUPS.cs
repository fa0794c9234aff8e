/*
 * Registers the chest popups by layout path; the numbers that Add returns are what callers use to
 * show or hide them.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int CHEST_POPUP = Add("Popups/Lobby/ChestPopup");
    public static readonly int CHEST_REWARD_POPUP = Add("Popups/Lobby/ChestAndCollectionRewardsPopup");
    public static readonly int LUCKY_CHEST_POPUP = Add("Popups/Lobby/LuckyChestPopup");
    public static readonly int LUCKY_CHEST_FRIEND = Add("Popups/Lobby/SendKeysPopup");
}
