namespace Duzu;

/// <summary>Keys of stored values that several features share. Stored data rely on every letter.</summary>
public static class CacheKeys
{
    public const string EVENT_TRACKER_TIME_PREFIX = "tw:t:et_time";
    public const string REROLL_ENABLE_PREF = "tw:t:rt_pref_enable";
    public const string REROLL_OPT_IN_ = "tw:t:rt_opt_in";
    public const string CONFIG_VERSION_PREFIX = "tw:cv:";
    public const string IS_GUEST_ELIGIBLE_FOR_AUTO_LOGIN = "tw:t:isGuestEligibleForAutoLogin";
    public const string BLOCK_AUTO_GUEST_LOGIN = "tw:t:block_auto_guest_login";
    public const string APPLE_AUTHENTICATED_PID = "tw:t:apple_authenticated_pid";
    public const string ATTRIBUTION_CONVERSION_DATA = "tw:t:attributionConversionData";
    public const string AD_WATCH_REVENUE_VALUES = "tw:t:ad_watch_revenues";
    public const string DZERO_STATS = "_DzeroStat";
    public const string OFFER_PACK_AUTO_GRANT_REWARDS_KEY = "tw:t:ofr_pck_rwrd";
}
