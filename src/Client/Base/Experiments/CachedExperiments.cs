/*
 * Supplies the variants that a player starts from. ExperimentController.ReInitialize copies this
 * table into a new dictionary, and AddExperiment then overwrites or adds names in that copy, so
 * the table stays the same for the next player. A name that is in neither reads as 0 through
 * GetVariantForExperiment.
 */
namespace Duzu;

/// <summary>Variants of the experiments that the server doesn't mention.</summary>
public static class CachedExperiments
{
    /// <summary>
    /// Names must match in case, and one listed twice would silently take its later value, because
    /// the indexer overwrites. An entry of 0 reads the same as a missing one but still shows up in
    /// ExperimentController.Experiments. For example, duzu_ads_bot is 6 after ReInitialize, 1 after
    /// AddExperiment("duzu_ads_bot", 1), and 6 again after the next ReInitialize.
    /// </summary>
    public static readonly IReadOnlyDictionary<string, int> duzuDictionary = new Dictionary<string, int>
    {
        // Variant 0
        ["duzu_1p_4p_expt"] = 0,
        ["duzu_dailybonus_grant"] = 0,
        ["duzu_pawn_style"] = 0,
        ["duzu_all_lobby_buttons"] = 0,
        ["duzu_lobby_ads_btn"] = 0,
        ["duzu_new_mode_private"] = 0,
        ["duzu_new_modes_unlock"] = 0,
        ["duzu_event_back_removed"] = 0,
        ["duzu_dice_3d"] = 0,
        ["duzu_familiarity_popup"] = 0,
        ["duzu_tiktok_click_test"] = 0,
        ["duzu_first_game_actual_user"] = 0,
        ["duzu_block_surfacing"] = 0,
        ["duzu_admob_mediation"] = 0,
        ["duzu_network_listener"] = 0,
        ["duzu_dicejackpot_bucketing"] = 0,
        ["duzu_dicejackpot_cash"] = 0,
        ["duzu_league_reward_v2"] = 0,
        ["duzu_parcheesi"] = 0,
        ["duzu_pricing_changes"] = 0,
        // Variant 2
        ["duzu_ftue_glow"] = 2,
        ["duzu_local_notif_v1"] = 2,
        ["duzu_bot_v1"] = 2,
        ["duzu_add_friends_native_tws"] = 2,
        ["duzu_curreny_identifier"] = 2,
        ["duzu_powerup_help_v1"] = 2,
        ["duzu_leagues"] = 2,
        ["duzu_rush_mode"] = 2,
        ["duzu_rush_private"] = 2,
        ["duzu_rush_modes_unlock"] = 2,
        ["duzu_inventory"] = 2,
        ["duzu_emoji_pack_v1"] = 2,
        ["duzu_2v2_button"] = 2,
        ["duzu_lobby_redesign_S1"] = 2,
        ["duzu_lucky_key"] = 2,
        ["duzu_dicejackpot_winrate"] = 2,
        ["duzu_achievements_v1"] = 2,
        ["duzu_ios_att_consent"] = 2,
        ["duzu_custom_profile"] = 2,
        ["duzu_room_rejoin"] = 2,
        // Variant 3
        ["duzu_lobby_order"] = 3,
        ["duzu_powerups"] = 3,
        ["duzu_router"] = 3,
        ["duzu_2v2_start_popup"] = 3,
        ["duzu_gifts"] = 3,
        ["duzu_store_tags"] = 3,
        ["duzu_chest_fragment_excess"] = 3,
        ["duzu_chest_fragment_grant_v1"] = 3,
        // Variant 6
        ["duzu_ads_bot"] = 6,
    };
}
