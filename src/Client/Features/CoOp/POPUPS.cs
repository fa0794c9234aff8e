namespace Duzu;

public static partial class POPUPS
{
    public static readonly int CO_OP_EVENT_POPUP = Add("Popups/Lobby/CoOpEvents/CoOpEventPopup");
    public static readonly int CO_OP_INTRO_POPUP = Add("Popups/Lobby/CoOpEvents/CoOpEventIntroPopup");
    public static readonly int CO_OP_INFO_POPUP = Add("Popups/Lobby/CoOpEvents/CoOpInfoPopup");
    public static readonly int CO_OP_EVENT_INSUFFICIENT_CURRENCY_POPUP = Add("Popups/Lobby/CoOpEvents/CoOpEventInsufficientCurrencyPopup");
    public static readonly int CO_OP_INVITE_TEAMMATES_POPUP = Add("Popups/Lobby/CoOpEvents/InviteTeammatePopup");
}
