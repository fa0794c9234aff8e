/*
 * Registers the daily bonus popups by path and keeps the number Add returns for each, which
 * callers pass on to open them.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int DAILY_BONUS_POPUP = Add("Popups/Lobby/LoginBonus");
    public static readonly int DAILY_BONUS_INFO_POPUP = Add("Popups/Lobby/progressiveInfoPopup");
    public static readonly int DAILY_BONUS_PROGRESSIVE_POPUP = Add("Popups/Lobby/dailyProgressiveBonusNew");
    public static readonly int DAILY_BONUS_PROGRESSIVE_REWARD_POPUP = Add("Popups/Lobby/dailyProgressiveReward");
}
