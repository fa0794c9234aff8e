/*
 * Registers the popups of collection events through Add as the static fields are initialised, and
 * keeps the number that identifies each one.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int COLLECTION_EVENT_POPUP = Add("Popups/Lobby/CollectionEvents/TKCollectionEventPopup");
    public static readonly int CE_LEADERBOARD_INFO_POPUP = Add("Popups/Lobby/CollectibleLeaderboardInfoPopUp");
    /// <summary>Shows how an event's leaderboard has ended.</summary>
    public static readonly int GLOBAL_LEADERBOARD_REWARD_POPUP = Add("Popups/Lobby/CollectionResultPopup", "GlobalLeaderboardRewardPopup");
}
