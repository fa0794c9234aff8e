/*
 * Names experiments by constant strings, so that callers share one spelling.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_STATS_FREEZE = "duzu_stats_freeze";
    public const string DUZU_GAME_FREEZE_STATS = "duzu_game_freeze_stats";
    /// <summary>
    /// The value starts with tk_, unlike its neighbours, so it can't be derived from the constant's
    /// name.
    /// </summary>
    public const string DUZU_STOP_HEARTBEAT_RESPONSE = "tk_stop_heartbeat_response";
    public const string DUZU_ENABLE_WSS = "duzu_enable_wss";
    public const string DUZU_PAWN_FREEZE = "duzu_pawn_freeze";
    public const string DUZU_RESULT_SCREEN_COIN_GRANT_IAP = "duzu_result_screen_coin_grant_iap";
    public const string DUZU_RADICAL_ACTIVE_GF = "duzu_radical_active_gf";
}
