namespace Duzu;

public static partial class POPUPS
{
    public static readonly int REMATCH_SENDER = Add("Popups/Game/RematchSenderPopup");
    public static readonly int REMATCH_POPUP = Add("Popups/Game/RematchPopup");
    public static readonly int REMATCH_RECIEVER = Add("Popups/Game/RematchRecieverPopup");
    public static readonly int GAME_RESULT_POPUP = Add("Popups/Game/ResultPopUp");
    public static readonly int GAME_RESULT_POPUP_V2 = Add("Popups/Game/ResultPopUp_V2");
    public static readonly int RESULT_POPUP_2V2 = Add("Popups/Game/2v2ResultPopUp");
    public static readonly int LEVELUP_POPUP = Add("Popups/Lobby/LevelUpPopup");
}
