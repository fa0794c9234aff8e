namespace Duzu;

public static partial class POPUPS
{
    public static readonly int ACHIEVEMENT_PROGRESS = Add("Popups/Lobby/AchievementProgressNotification");
    public static readonly int ACHIEVEMENT_POPUP = Add("Popups/Lobby/AchievementPopup");
}
