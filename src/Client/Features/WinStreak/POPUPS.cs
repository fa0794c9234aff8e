namespace Duzu;

public static partial class POPUPS
{
    public static readonly int STREAK_EVENT_POPUP = Add("Popups/Lobby/streak/StreakEventPopup");
    /// <summary>What a game has done to the streak, or leaving it would do.</summary>
    public static readonly int STREAK_EVENT_GS = Add("Popups/Lobby/streak/StreakEventGSPopup");
}
