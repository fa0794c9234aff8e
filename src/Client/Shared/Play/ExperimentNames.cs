/*
 * Keys for ExperimentController.Variant, whose number the bet code compares to choose its
 * behaviour.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_GAME_JOIN_REVAMP = "duzu_game_join_revamp";
    public const string DUZU_BET_MAX_V2 = "duzu_bet_max_v2";
    /// <summary>
    /// From variant 2 on, BetTiers.First ignores DUZU_BET_MAX_V2 and the remembered bet.
    /// </summary>
    public const string DUZU_MAX_BET_V3 = "duzu_max_bet_v3";
    public const string BOARD_FLAUNTING_V1 = "duzu_board_flaunting_v1";
    public const string DUZU_BET_SCREEN_EVENT_PROMOTION = "duzu_bet_screen_event_promotion";
    public const string DUZU_BET_SCREEN_SALE_PROMOTION = "duzu_bet_screen_sale_promotion";
    /// <summary>
    /// Takes effect from variant 2, and only with betExceedCount at least 1 and no cooldown.
    /// </summary>
    public const string DUZU_MAX_PLUS_N = "duzu_max_plus_n";
    public const string VOICE_CHAT = "duzu_voice_chat";
}
