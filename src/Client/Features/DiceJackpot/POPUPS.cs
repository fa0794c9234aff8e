/*
 * Registers two dice jackpot popups by path and keeps the numbers Add returns.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int DICE_JACKPOT_POPUP = Add("Popups/Lobby/DiceJackpot/DiceJackpotPopup");
    public static readonly int DICE_JACKPOT_RULES_POPUP = Add("Popups/Lobby/DiceJackpot/DiceJackpotRulesInfoPopup");
}
