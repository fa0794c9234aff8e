/*
 * Registers the streak info popup by its path, keeping Add's number.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int INGAME_STREAK_INFO_POPUP = Add("Popups/Game/InGameStreakInfoPopup");
}
