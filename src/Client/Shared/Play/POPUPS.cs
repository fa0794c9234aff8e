/*
 * Registers popup paths through Add when the class is initialised, and keeps the numbers by which
 * PopupController is asked for them.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int PRIVATE_CODE_ENTRY = Add("Popups/Lobby/privateTableEnterCodePopup");
    /// <summary>
    /// OnlineGameStartPopupResolver opens this one while the new bet UI is off, and looks for it
    /// first.
    /// </summary>
    public static readonly int ONLINE_GAME_POPUPV4 = Add("Popups/Lobby/onlineGameStartPopUpV4");
    public static readonly int ONLINE_GAME_NEW_POPUP = Add("Popups/Lobby/OnlineGameStartNewPopUp");
    public static readonly int LOCAL_GAME_STARTV2 = Add("Popups/Lobby/localGameStartPopUpV2");
    public static readonly int GAME_RESULT_POPUP = Add("Popups/Game/ResultPopUp");
    public static readonly int GAME_RESULT_POPUP_V2 = Add("Popups/Game/ResultPopUp_V2");
    public static readonly int RESULT_POPUP_2V2 = Add("Popups/Game/2v2ResultPopUp");
}
