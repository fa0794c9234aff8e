namespace Duzu;

public static partial class POPUPS
{
    public static readonly int IN_GAME_STREAK_INFO = Add("Popups/Game/InGameStreakInfoPopup");
}
