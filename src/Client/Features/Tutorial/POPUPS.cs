/*
 * Registers the tutorial's popups by their asset paths and keeps what Add returns as their ids.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int FTUE_V3_START_SCREEN = Add("Popups/Loading/FtueV3StartScreen");
    public static readonly int FTUE_V3_PRIVATE_JOIN = Add("Popups/Loading/FtueV3FriendGamePopup");
    public static readonly int FTUEV2_LEAVE_GAME_POPUP = Add("Popups/Game/FtueV2LeaveGamePopup");
}
