/*
 * Registers a popup's path through Add and keeps the number returned.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int MANDATE_PIGGY_POPUP = Add("Popups/Game/MandatePiggyPopUp");
}
