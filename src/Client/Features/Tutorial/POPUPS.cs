namespace Duzu;

public static partial class POPUPS
{
    public static readonly int FTUE_V3_START_SCREEN = Add("Popups/Loading/FtueV3StartScreen");
    public static readonly int FTUE_V3_FRIEND_GAME = Add("Popups/Loading/FtueV3FriendGamePopup");
    public static readonly int FTUE_V2_LEAVE_GAME = Add("Popups/Game/FtueV2LeaveGamePopup");
}
