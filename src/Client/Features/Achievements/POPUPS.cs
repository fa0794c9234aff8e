/*
 * Registers the two achievement views and keeps the number that Add returns for each.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int ACHIEVEMENT_NOTIF_TOASTER = Add("Popups/Lobby/achievementProgressNotification");
    public static readonly int ACHIEVEMENT_POPUP = Add("Popups/Lobby/AchievementPopup");
}
