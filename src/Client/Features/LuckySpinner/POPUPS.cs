/*
 * Registers the wheel popup and its odds popup under their paths.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int LUCKY_SPINNER_POPUP = Add("Popups/Lobby/LuckySpinnerPopup");
    public static readonly int LUCKY_SPINNER_ODDS_POPUP = Add("Popups/Lobby/LuckySpinnerOddsPopup");
}
