/*
 * Registers the house ad's popup and keeps the number Add returns.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int HOUSE_AD_POPUP = Add("Popups/Lobby/HouseAdPopup");
}
