/*
 * Adds popups for power-ups, re-rolls and power play by path, and keeps the number that Add
 * returns for each.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int POWERUP_INFO_POPUP = Add("Popups/Game/Powerups/PowerupInfoPopup");
    public static readonly int POWERUP_REROLL_INFO_POPUP = Add("Popups/Game/Powerups/PowerupReRollInfoPopup");
    public static readonly int REROLL_INFO_POPUP = Add("Popups/Game/ReRollInfoPopup");
    /// <summary>
    /// PowerPlayFeature passes this number to ActionShowPopup when the lobby entry is tapped.
    /// </summary>
    public static readonly int POWER_PLAY_PROMO_POPUP = Add("Popups/Lobby/PowerPlayPromoPopup");
    public static readonly int REROLL_LOBBY_POPUP = Add("Popups/Lobby/ReRollPopup");
}
