/*
 * Names experiments for look-ups such as ExperimentController.Variant; the strings are the keys,
 * so changing one asks for a different experiment.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_POWER_PLAY = "duzu_power_play";
    public const string DUZU_POWERUP_FREE_1STWEEK = "duzu_powerup_free_1stweek";
    public const string DUZU_FREE_PU_FIRSTX_GAMES = "duzu_free_pu_firstx_games";
    public const string DUZU_REROLL_UX_BOTH_BUTTON = "duzu_reroll_ux_both_button";
    public const string DUZU_FREEPOWERUP = "duzu_freepowerup";
}
