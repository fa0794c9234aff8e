namespace Duzu;

public static partial class POPUPS
{
    public static readonly int CHEST_POPUP = Add("Popups/Lobby/ChestPopup");
    public static readonly int CHEST_REWARD_POPUP = Add("Popups/Lobby/ChestAndCollectionRewardsPopup");
}
