/*
 * Registers the piggy bank's popups by their paths; Add returns the number by which other code
 * asks for each.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int PIGGY_BANK_POPUP = Add("Popups/Lobby/PiggyBank/PiggyBankPopup");
    public static readonly int PIGGY_BANK_RULES_POPUP = Add("Popups/Lobby/PiggyBank/PiggyBankRulesInfoPopup");
    public static readonly int PIGGY_RESET_BREAK_POPUP = Add("Popups/Lobby/NewPiggyBankPopup");
    public static readonly int MANDATE_PIGGY_POPUP = Add("Popups/Game/MandatePiggyPopUp");
}
