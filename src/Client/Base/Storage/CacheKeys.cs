/*
 * Holds the texts under which values are stored, so that features sharing a value agree on its
 * key. Nothing runs here: a constant converts implicitly to a CacheKey, or goes to its constructor
 * with a function whose result is appended at each use. Nothing is put between the two, so a
 * separator has to be part of one of them. The values are compiled into the code that uses them,
 * so another assembly sees a changed text only once it is rebuilt.
 */
namespace Duzu;

/// <summary>Keys of stored values that several features share. Stored data rely on every letter.</summary>
public static class CacheKeys
{
    /// <summary>
    /// Has no separator at its end: with 7 appended it becomes tw:t:et_time7.
    /// </summary>
    public const string EVENT_TRACKER_TIME_PREFIX = "tw:t:et_time";
    public const string REROLL_ENABLE_PREF = "tw:t:rt_pref_enable";
    /// <summary>
    /// Lacks the tw: at the start, so a search for stored keys by that prefix passes it over.
    /// </summary>
    public const string REROLL_TOOL_TIP = "rt_tool_tip";
    public const string REROLL_OPT_IN_ = "tw:t:rt_opt_in";
    /// <summary>
    /// Brings its own colon: with 7 appended it becomes tw:cv:7.
    /// </summary>
    public const string CONFIG_VERSION_PREFIX = "tw:cv:";
    public const string GUEST_NAME_CHANGE_POPUP_LAST_SHOWN = "tw:t:guestNameChangePopupLastShown";
    /// <summary>
    /// Name and text differ; stored values are found by the text alone, so the name may change but
    /// the text may not.
    /// </summary>
    public const string SN_LOGIN_DAILY_LUCKY_CHEST_OPEN = "tw:t:fbLoginPopupOnDailyLuckyChestShown";
    public const string BLOCK_AUTO_GUEST_LOGIN = "tw:t:block_auto_guest_login";
    public const string COOP_EVENT_LIVE_SLIDER = "tw:t:coopEventLiveSlider";
    public const string QUEST_LIVE_SLIDER = "tw:eventLiveSlider";
    public const string COLLECTION_LIVE_SLIDER = "tw:collectionLiveSlider";
    public const string MINI_LIVE_SLIDER = "tw:miniLiveSlider";
    public const string MINIEVENT_MILESTONE = "tw:miniMilestone";
    public const string COLLECTION_COMPLETED_TIER = "tw:collectionCompleted";
    public const string QUEST_EVENT_ID = "tw:quest_event_id";
    public const string MINI_EVENT_ID = "tw:mini_event_id";
    public const string LEAGUE_INFO_HELP_SEEN = "tw:t:league_info_help_seen";
    public const string COLLECTION_EVENT_ID = "tw:collection_event_id";
    /// <summary>
    /// The space before _sale belongs to the key; without it, values already stored would no longer
    /// be found.
    /// </summary>
    public const string LAST_LOBBY_SALE_TYPE = "tw:last_lobby _sale_button_type";
    public const string ATTRIBUTION_CONVERSION_DATA = "tw:t:attributionConversionData";
    public const string SN_CONNECT_REWARD = "tw:t:sn_connect_reward";
    public const string POWER_PLAY = "tw:power_play";
    public const string ASSET_PREVIEW_FTUE_VIEW = "tw:asset_preview_ftue_view";
    public const string SN_LOGIN_ENABLED = "tw:fbLoginEnabled";
    public const string ASSET_PRE_DOWNLOAD_VERSIONS = "tw:t:asset_pre_download_versions";
    public const string ASSET_PRE_DOWNLOAD_ASSETS = "tw:t:asset_pre_download_assets";
    public const string GAMES_PLAYED_MULTIROLL = "tw:t:gamesPlayedWithMultirollOn";
    public const string MULTIROLL_PROMO_SHOWN_COUNT = "tw:t:multirollPromoShownCount";
    public const string ZEDERU_PROMO_SHOWN_COUNT = "tw:t:zederuPromoShownCount";
    public const string ZEDERU_PROMO_POPUP_LAST_SHOWN_TIME = "tw:t:zederuPromoPopupLastShownTime";
    public const string ZEDERU_EVENT_ELIGIBILITY_PREFIX = "tw:t:zederuEventEligibility";
    public const string ZEDERU_INBOX_SCHEDULED_EVENTS = "tw:t:zederuInboxScheduledEvents";
    public const string IS_MULTIROLL_USED = "tw:t:isMultiRollUsed";
    public const string IS_MULTIROLL_FEATURE_NEW = "tw:t:isMultiRollFeatureNew";
    public const string AD_WATCH_REVENUE_VALUES = "tw:t:ad_watch_revenues";
    public const string LAST_SHOWN_POPUP_IAP = "tw:t:iap_last_popup";
    /// <summary>
    /// EARLY_PAYER_PROPENSITY_IAP_KEY has this same text, so used without a suffix both names reach
    /// one stored value.
    /// </summary>
    public const string LAST_POPUP_IAP_SHOWN_COUNT = "tw:t:iap_popup";
    public const string LAST_FREE_POWERUP_SEEN_GAMEPLAY_COUNT = "tw:t:lastFreePowerupSeenGamePlayCount";
    public const string POWERUP_KILL_PATH_FTUE_SHOWN_COUNT = "tw:t:powerupKillPathFtueShownCount";
    public const string STARTER_QUEST_RESULT_NEW_TAG_SHOWN_COUNT = "tw:t:starterQuestResultNewTagShownCount";
    public const string DZERO_STATS = "_DzeroStat";
    public const string BOARD_SHOW_OFF_FEATURE_TOGGLE_ON = "tw:t:boardShowOffFeatureToggleOn";
    public const string UA_TYPE = "tw:t:uaType";
    public const string OFFER_PACK_AUTO_GRANT_REWARDS_KEY = "tw:t:ofr_pck_rwrd";
    public const string CUSTOM_BUNDLE_INTERACTED_ID = "tw:t:custom_bundle_interacted_id";
    public const string CUSTOM_BUNDLE_PURCHASE_STATE = "tw:t:custom_bundle_purchase_state";
    /// <summary>
    /// Equal to LAST_POPUP_IAP_SHOWN_COUNT: a change to either text separates the two.
    /// </summary>
    public const string EARLY_PAYER_PROPENSITY_IAP_KEY = "tw:t:iap_popup";
    public const string EARLY_PAYER_PROPENSITY_ADS_KEY = "tw:t:ads_popup";
    public const string EARLY_PAYER_PROPENSITY_FREE_REWARD_KEY = "tw:t:free_coins_popup";
}
