/*
 * Turns three paths under Popups/Loading into int ids through Add while the class is initialised,
 * for callers that name a popup.
 */
namespace Duzu;

public partial class PopupController
{
    public static partial class POPUPS
    {
        public static readonly int FTUE_V3_START_SCREEN = Add("Popups/Loading/FtueV3StartScreen");
        public static readonly int FTUE_V3_PRIVATE_JOIN = Add("Popups/Loading/FtueV3FriendGamePopup");
        public static readonly int PRIVATE_ONLINE_NUDGE = Add("Popups/Loading/OnlineNudgeInPrivateGamePopup");
    }
}
