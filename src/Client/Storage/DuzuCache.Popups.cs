namespace Duzu;

/// <summary>Which popups were shown, and when.</summary>
public static partial class DuzuCache
{
    /// <summary>True until the lobby has loaded once.</summary>
    public static bool FirstLobbyLoad { get => firstLobbyLoad_.Value; set => firstLobbyLoad_.Value = value; }
    private static readonly CacheValue<bool> firstLobbyLoad_ = Flag("tw:t:firstLobbyLoad", true, When.Changed);

    /// <summary>A level-up popup is due.</summary>
    public static bool LevelUpPopupShow { get => levelUpPopupShow_.Value; set => levelUpPopupShow_.Value = value; }
    private static readonly CacheValue<bool> levelUpPopupShow_ = Flag("tw:t:levelupPopupShown");

    /// <summary>The community popup is due.</summary>
    public static bool ShowCommunityPopup { get => showCommunityPopup_.Value; set => showCommunityPopup_.Value = value; }
    private static readonly CacheValue<bool> showCommunityPopup_ = Flag("tw:t:communityPopupShow");

    /// <summary>Time (seconds) the community popup was last shown.</summary>
    public static int CommunityPopupShownTime { get => communityPopupShownTime_.Value; set => communityPopupShownTime_.Value = value; }
    private static readonly CacheValue<int> communityPopupShownTime_ = Number("tw:t:communityPopupShownTime");

    /// <summary>Time (seconds) the cash-for-ads popup was last shown.</summary>
    public static int CashOnAdsPopupShownTime { get => cashOnAdsPopupShownTime_.Value; set => cashOnAdsPopupShownTime_.Value = value; }
    private static readonly CacheValue<int> cashOnAdsPopupShownTime_ = Number("tw:t:cashOnAdsPopupShownTime");

    /// <summary>Schedule data of the tracking-consent popup.</summary>
    public static string ATTPopupScheduleData { get => aTTPopupScheduleData_.Value; set => aTTPopupScheduleData_.Value = value; }
    private static readonly CacheValue<string> aTTPopupScheduleData_ = Text("tw:t:attschedule");

    /// <summary>Id of the event whose popup was last shown automatically.</summary>
    public static string EventAutoPoped { get => eventAutoPoped_.Value; set => eventAutoPoped_.Value = value; }
    private static readonly CacheValue<string> eventAutoPoped_ = Text("tw:t:event_id_auto_poped", when: When.Changed);

    /// <summary>Key of the next reward popup.</summary>
    public static string NextRewardPopupKey { get => nextRewardPopupKey_.Value; set => nextRewardPopupKey_.Value = value; }
    private static readonly CacheValue<string> nextRewardPopupKey_ = Text("tw:t:nextRewardPopupKey");

    /// <summary>Frequency of the next reward popup.</summary>
    public static int NextRewardPopupFrequency { get => nextRewardPopupFrequency_.Value; set => nextRewardPopupFrequency_.Value = value; }
    private static readonly CacheValue<int> nextRewardPopupFrequency_ = Number("tw:t:nextRewardPopupFrequency");

    /// <summary>Time the re-roll introduction popup was last opened.</summary>
    public static DateTime GetLastReRollIntroPopupOpened { get => getLastReRollIntroPopupOpened_.Value; set => getLastReRollIntroPopupOpened_.Value = value; }
    private static readonly CacheValue<DateTime> getLastReRollIntroPopupOpened_ = Minute("tw:t:reroll_promo_last_open", when: When.Changed);

    /// <summary>Number of times the re-roll introduction popup was shown.</summary>
    public static int RerollIntroPopupCount { get => rerollIntroPopupCount_.Value; set => rerollIntroPopupCount_.Value = value; }
    private static readonly CacheValue<int> rerollIntroPopupCount_ = Number("tw:t:reroll_pc");

    /// <summary>Show the ads-milestone interface.</summary>
    public static bool showAdsMilestoneUi { get => showAdsMilestoneUi_.Value; set => showAdsMilestoneUi_.Value = value; }
    private static readonly CacheValue<bool> showAdsMilestoneUi_ = Flag(CacheKeys.ADS_MILESTONE_SHOW, true, When.Changed);

    /// <summary>Time the ads-milestone popup was last shown automatically.</summary>
    public static DateTime LastAdsMileStoneAutoShowTime { get => lastAdsMileStoneAutoShowTime_.Value; set => lastAdsMileStoneAutoShowTime_.Value = value; }
    private static readonly CacheValue<DateTime> lastAdsMileStoneAutoShowTime_ = Moment(PerPlayer("tw:t:last_ads_milestone_auto_popup"), when: When.Changed);

    /// <summary>Time the free-reward tooltip of the ads milestone was last shown.</summary>
    public static DateTime LastFreeToolTipShownForAdsLadder { get => lastFreeToolTipShownForAdsLadder_.Value; set => lastFreeToolTipShownForAdsLadder_.Value = value; }
    private static readonly CacheValue<DateTime> lastFreeToolTipShownForAdsLadder_ = Moment(PerPlayer("tw:t:last_free_tool_tip_shown_ads_milestone"), when: When.Changed);

    /// <summary>Time the maximum-bet tooltip was last shown.</summary>
    public static DateTime LastMaxBetUiShown { get => lastMaxBetUiShown_.Value; set => lastMaxBetUiShown_.Value = value; }
    private static readonly CacheValue<DateTime> lastMaxBetUiShown_ = Moment(PerPlayer("tw:t:last_max_bet_shown"), when: When.Changed);

    /// <summary>Number of times the maximum-bet tooltip was shown.</summary>
    public static int MAxBetUiCount { get => mAxBetUiCount_.Value; set => mAxBetUiCount_.Value = value; }
    private static readonly CacheValue<int> mAxBetUiCount_ = Number(PerPlayer("tw:t:maxBetUiCount"), when: When.Changed);

    /// <summary>The store rating link was pressed.</summary>
    public static bool RateUsClicked { get => rateUsClicked_.Value; set => rateUsClicked_.Value = value; }
    private static readonly CacheValue<bool> rateUsClicked_ = Flag("tw:t:store_rate_clicked", when: When.Changed);

    /// <summary>Rating the player gave.</summary>
    public static int UserRating { get => userRating_.Value; set => userRating_.Value = value; }
    private static readonly CacheValue<int> userRating_ = Number("tw:t:UserRating", when: When.Changed);

    /// <summary>Number of in-app rating prompts shown.</summary>
    public static int InAppRateUsCount { get => inAppRateUsCount_.Value; set => inAppRateUsCount_.Value = value; }
    private static readonly CacheValue<int> inAppRateUsCount_ = Number("tw:t:inAppRateUsCount");

    /// <summary>Time text of the last in-app rating prompt.</summary>
    public static string InAppRateUsShownTime { get => inAppRateUsShownTime_.Value; set => inAppRateUsShownTime_.Value = value; }
    private static readonly CacheValue<string> inAppRateUsShownTime_ = Text("tw:t:InAppRateUsShownTime", "0");

    /// <summary>The coin-seize popup was shown.</summary>
    public static bool IsCoinSeizePopupShown { get => isCoinSeizePopupShown_.Value; set => isCoinSeizePopupShown_.Value = value; }
    private static readonly CacheValue<bool> isCoinSeizePopupShown_ = Flag("tw:t:isCoinSeizePopupShown");

    /// <summary>Coins seized from a penalised player.</summary>
    public static float CurrentSeizedCoins { get => currentSeizedCoins_.Value; set => currentSeizedCoins_.Value = value; }
    private static readonly CacheValue<float> currentSeizedCoins_ = Decimal("tw:t:currentSeizedCoins");

    /// <summary>Eligible for the lighter popup scene.</summary>
    public static bool IsEligibleForPopupSceneLight { get => isEligibleForPopupSceneLight_.Value; set => isEligibleForPopupSceneLight_.Value = value; }
    private static readonly CacheValue<bool> isEligibleForPopupSceneLight_ = Flag("tw:t:IsEligibleForPopupSceneLight");

    /// <summary>Game instance for which the exit survey was seen.</summary>
    public static string InstanceIdForGameExitSurveySeen { get => instanceIdForGameExitSurveySeen_.Value; set => instanceIdForGameExitSurveySeen_.Value = value; }
    private static readonly CacheValue<string> instanceIdForGameExitSurveySeen_ = Text("tw:t:InstanceIdForGameExitSurveySeen");

    /// <summary>The lobby's social-network like button was pressed.</summary>
    public static bool LobbySnLikePressed { get => lobbySnLikePressed_.Value; set => lobbySnLikePressed_.Value = value; }
    private static readonly CacheValue<bool> lobbySnLikePressed_ = Flag("tw:t:snlike_pressed", when: When.Changed);

    /// <summary>The social-network login popup was shown at the daily lucky chest.</summary>
    public static bool SnLoginPopupOnDailyLuckyChestShown { get => snLoginPopupOnDailyLuckyChestShown_.Value; set => snLoginPopupOnDailyLuckyChestShown_.Value = value; }
    private static readonly CacheValue<bool> snLoginPopupOnDailyLuckyChestShown_ = Flag(CacheKeys.SN_LOGIN_DAILY_LUCKY_CHEST_OPEN);
}
