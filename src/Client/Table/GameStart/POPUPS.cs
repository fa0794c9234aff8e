/*
 * Registers the popups for tables and rules by their resource paths and keeps the number that Add
 * returns for each. Callers such as OnlineStartPopUp pass that number to PopupController; it
 * exists only at run time, so it can't serve as a constant.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int TABLE_INFO_POPUP = Add("Popups/Game/TableInfoPopup");
    public static readonly int PLAYER_KICK_POPUP = Add("Popups/Game/KickoutPopUp", "KickoutPopup");
    public static readonly int JOIN_PRIVATE_TABLE = Add("Popups/Game/PrivateTableShareandInvite");
    public static readonly int NEW_JOIN_PRIVATE_TABLE_POPUP = Add("Popups/Game/NewPrivateTableShareandInvite");
    public static readonly int PRIVATE_ONLINE_NUDGE = Add("Popups/Loading/OnlineNudgeInPrivateGamePopup");
    public static readonly int RULES_INFO_POPUP = Add("Popups/Lobby/RulesInfoPopup");
    public static readonly int RULES_INFO_POPUPV2 = Add("Popups/Lobby/RulesInfoPopupV2");
    public static readonly int RULES_POPUP_2V2 = Add("Popups/Lobby/2v2RulesPopup");
    public static readonly int RULES_POPUP_2V2V2 = Add("Popups/Lobby/2v2RulesPopupV2");
}
