/*
 * Holds the keys by which ExperimentController looks up a player's variants. There are two classes
 * of the same name: inside ExperimentController the plain name ExperimentNames means the nested
 * one, while elsewhere in the namespace it means the top-level one, and the nested one has to be
 * written with its outer class. A key that the server didn't send isn't reported: the lookup gives
 * 0, just as for a player outside the experiment. A typing error here therefore switches a feature
 * to its default without a sign.
 */
namespace Duzu;

/// <summary>Experiments by the names that the server uses.</summary>
public static partial class ExperimentNames
{
    /// <summary>
    /// The values are compile-time constants and get copied into the assemblies that use them, so
    /// after a change those must be built again.
    /// </summary>
    public const string DUZU_2V2_BUTTON = "duzu_2v2_button";
    public const string DUZU_DICEJACKPOT_BUCKETING = "duzu_dicejackpot_bucketing";
    public const string DUZU_LOCAL_CURRENCIES = "duzu_local_currencies";
    /// <summary>
    /// The key says "spin" where the constant says SPINNER. Keys can't be derived from the
    /// constants' names, so search for both.
    /// </summary>
    public const string LUCKY_SPINNER_ENHANCEMENT = "duzu_lucky_spin_enhancement";
    public const string DUZU_ROOM_REJOIN = "duzu_room_rejoin";
    public const string VOICE_CHAT = "duzu_voice_chat";
    public const string DUZU_BOOSTERS = "duzu_boosters";
    public const string DUZU_MANDATORY_RAKE = "duzu_mandatory_rake";
    public const string DUZU_NOTIFICATION_REVAMP = "duzu_notification_revamp";
    /// <summary>
    /// The key names the private table and 30d but not the maximum bet, so a search for "max_bet"
    /// misses it.
    /// </summary>
    public const string MAX_BET_PRIVATE_TABLE = "duzu_private_table_30d";
    public const string DUZU_STATS_FREEZE = "duzu_stats_freeze";
    public const string DUZU_STATS_BOLT_UNLOCK = "duzu_stats_bolt_unlock";
    public const string DUZU_GAME_FREEZE_STATS = "duzu_game_freeze_stats";
    public const string DUZU_GAME_JOIN_REVAMP = "duzu_game_join_revamp";
    /// <summary>
    /// The key has its words in another order and no TEMP.
    /// </summary>
    public const string DUZU_CHECKSUM_NEW_LOGIC_TEMP = "duzu_new_checksum_logic";
    public const string DUZU_POPUP_FLOW_CHANGE = "duzu_popup_flow_change";
    public const string DUZU_SELF_AUTOBOT = "duzu_self_autobot";
    public const string DUZU_BET_MAX_V2 = "duzu_bet_max_v2";
    /// <summary>
    /// This key starts with "tk_" although the constant starts with DUZU, so a filter on the
    /// "duzu_" prefix would pass over it.
    /// </summary>
    public const string DUZU_STOP_HEARTBEAT_RESPONSE = "tk_stop_heartbeat_response";
    public const string DUZU_POWERUP_V2 = "duzu_powerup_v2";
    /// <summary>
    /// Not a higher variant of DUZU_BET_MAX_V2 but a key of its own, with "max" and "bet" swapped.
    /// Each is looked up separately, and a player can have a variant in both.
    /// </summary>
    public const string DUZU_MAX_BET_V3 = "duzu_max_bet_v3";
    public const string DUZU_MAX_PLUS_N = "duzu_max_plus_n";
    public const string DUZU_POWER_PLAY = "duzu_power_play";
    public const string DUZU_FREEPOWERUP = "duzu_freepowerup";
    public const string DUZU_BACK_BUTTON_OPT = "duzu_back_button_opt";
    public const string DUZU_BET_AMOUNT_BELOW_START_V1 = "duzu_bet_amount_below_start_v1";
    public const string DUZU_DATA_CLEANER = "duzu_data_cleaner";
    public const string DUZU_EVENTS_MULTIPLIER = "duzu_events_multiplier";
    public const string DUZU_AUTO_POPUP_DEBUG = "duzu_popup_auto_debug";
    public const string DUZU_SUBSCRIPTIONS_V1 = "duzu_subscriptions_v1";
    public const string DUZU_GEM_DAILY_DRIP_PACK = "duzu_gem_daily_drip_pack";
    public const string DUZU_POPUP_SCENE_LIGHT = "duzu_popup_scene_light";
    public const string DUZU_CONTEXTUAL_POWERUP_FTUE = "duzu_contextual_powerup_ftue";
    public const string DUZU_POWERUP_ADOPTION_V1 = "duzu_powerup_adoption_v1";
    public const string DUZU_POWERUP_INTRODUCTION_V1 = "duzu_powerup_introduction_v1";
    public const string TK_AUTH_LINK_SETUP = "tk_auth_link_setup";
    public const string DUZU_FIREBASE_DISABLE = "duzu_firebase_disable";
    public const string DUZU_FTUE_V3_START_SCREEN = "duzu_ftue_v3_start_screen";
    public const string DUZU_POPUP_FORCE_DESTROY_ON_HIDE = "duzu_popup_force_destroy_on_hide";
    public const string BOARD_FLAUNTING_V1 = "duzu_board_flaunting_v1";
    /// <summary>
    /// Another key with "tk_" behind a DUZU constant.
    /// </summary>
    public const string DUZU_FTUE_NEW_PRIVATE_FLOW = "tk_ftue_new_private_flow";
    public const string DUZU_ASSET_CDN_SWITCH = "duzu_asset_cdn_switch";
}

public sealed partial class ExperimentController
{
    /// <summary>The older half of the names.</summary>
    public static class ExperimentNames
    {
        public const string DUZU_CHAT_MUTE = "duzu_chat_mute";
        public const string DUZU_PIGGY_BANK = "duzu_piggy_bank";
        public const string DUZU_DOTNET_CONNECT = "duzu_dotnet_connect";
        /// <summary>
        /// The key is plural and carries a version, neither of which the constant shows.
        /// </summary>
        public const string ACHIEVEMENT = "duzu_achievements_v1";
        public const string DUZU_ENABLE_WSS = "duzu_enable_wss";
        public const string DUZU_PROGRESSIVE_DAILY_BONUS = "duzu_progressive_daily_bonus";
        public const string DUZU_PDB_V2 = "duzu_pdb_v2";
        public const string DUZU_DAILY_CHALLENGES = "duzu_daily_challenges";
        public const string DUZU_BOARD = "duzu_board";
        public const string DUZU_MINI_EVENTS = "duzu_mini_events";
        public const string DUZU_TOKKARA_PASS = "duzu_tokkara_pass";
        public const string DUZU_PAWN_FREEZE = "duzu_pawn_freeze";
        public const string CONFIRMATION_SWITCH = "duzu_confirmation_popup_switch";
        public const string DUZU_CONFIG_DEBUG = "duzu_config_debug";
        public const string DUZU_CHESTS_STORE = "duzu_chests_store";
        public const string DUZU_LOBBY_POINTER_FTUE = "duzu_lobby_pointer_ftue";
        public const string DUZU_RADICAL_ACTIVE_GF = "duzu_radical_active_gf";
    }
}
