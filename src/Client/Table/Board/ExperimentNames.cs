/*
 * Keys that callers hand to ExperimentController.Variant, which answers with a number they
 * compare: the private table's flow needs more than 1, the places of the HUD's buttons exactly 2.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_STATS_BOLT_UNLOCK = "duzu_stats_bolt_unlock";
    public const string DUZU_SELF_AUTOBOT = "duzu_self_autobot";
    public const string DUZU_POWERUP_V2 = "duzu_powerup_v2";
    /// <summary>
    /// The lookup goes by this value, whose prefix differs from the constant's name.
    /// </summary>
    public const string DUZU_FTUE_NEW_PRIVATE_FLOW = "tk_ftue_new_private_flow";
    public const string DUZU_FTUE_START_SCREEN_BACK_BTN = "tk_ftue_start_screen_back_btn";
    public const string DUZU_CHAT_MUTE = "duzu_chat_mute";
    public const string DUZU_GIFTS = "duzu_gifts";
    public const string DUZU_FTUE_V2_NEW_BURGERMENU_OPTIONS = "duzu_ftue_v2_new_burgermenu_options";
    public const string DUZU_BANNER_HUD_SWITCH = "duzu_banner_hud_switch";
    public const string DUZU_BANNER_HUD_SWITCH_BOTTOM = "duzu_banner_hud_switch_bottom";
    public const string DUZU_GAME_SCENE_POLISH_EXPERIMENT = "duzu_game_scene_polish_v1";
}
