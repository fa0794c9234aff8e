/*
 * Registers the power-up info popup's path and keeps the id that Add returns.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int POWERUP_INFO_POPUP = Add("Popups/Game/Powerups/PowerupInfoPopup");
}
