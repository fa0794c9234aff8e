namespace Duzu;

/// <summary>What the player has seen of the running events.</summary>
public static partial class DuzuCache
{
    /// <summary>Id of the quest event to which the stored live-slider state belongs.</summary>
    public static string QuestEventId { get => questEventId_.Value; set => questEventId_.Value = value; }
    private static readonly CacheValue<string> questEventId_ = Text(CacheKeys.QUEST_EVENT_ID);

    /// <summary>Id of the mini event to which the stored live slider and milestone belong.</summary>
    public static string MiniEventId { get => miniEventId_.Value; set => miniEventId_.Value = value; }
    private static readonly CacheValue<string> miniEventId_ = Text(CacheKeys.MINI_EVENT_ID);

    /// <summary>Id of the collection event to which the stored live slider and tier belong.</summary>
    public static string CollectionEventId { get => collectionEventId_.Value; set => collectionEventId_.Value = value; }
    private static readonly CacheValue<string> collectionEventId_ = Text(CacheKeys.COLLECTION_EVENT_ID);

    /// <summary>Show the quest event's live slider as new.</summary>
    public static bool ShowNewQuestLiveUi { get => showNewQuestLiveUi_.Value; set => showNewQuestLiveUi_.Value = value; }
    private static readonly CacheValue<bool> showNewQuestLiveUi_ = Flag(new(CacheKeys.QUEST_LIVE_SLIDER + "_", () => $"{Pid}_{QuestEventId}"), true, When.Changed);

    /// <summary>Show the mini event's live slider as new.</summary>
    public static bool ShowNewMiniEventLiveUi { get => showNewMiniEventLiveUi_.Value; set => showNewMiniEventLiveUi_.Value = value; }
    private static readonly CacheValue<bool> showNewMiniEventLiveUi_ = Flag(new(CacheKeys.MINI_LIVE_SLIDER + "_", () => $"{Pid}_{MiniEventId}"), true, When.Changed);

    /// <summary>Show the collection event's live slider as new.</summary>
    public static bool ShowNewCollectionLiveUi { get => showNewCollectionLiveUi_.Value; set => showNewCollectionLiveUi_.Value = value; }
    private static readonly CacheValue<bool> showNewCollectionLiveUi_ = Flag(new(CacheKeys.COLLECTION_LIVE_SLIDER + "_", () => $"{Pid}_{CollectionEventId}"), true, When.Changed);

    /// <summary>Completed tier of the current collection event.</summary>
    public static int CCompletedTier { get => cCompletedTier_.Value; set => cCompletedTier_.Value = value; }
    private static readonly CacheValue<int> cCompletedTier_ = Number(new(CacheKeys.COLLECTION_COMPLETED_TIER + "_", () => CollectionEventId), when: When.Changed);

    /// <summary>Current milestone of the current mini event.</summary>
    public static int MCurrentMilestone { get => mCurrentMilestone_.Value; set => mCurrentMilestone_.Value = value; }
    private static readonly CacheValue<int> mCurrentMilestone_ = Number(new(CacheKeys.MINIEVENT_MILESTONE + "_", () => MiniEventId), when: When.Changed);

    /// <summary>The co-op event's live slider was shown.</summary>
    public static bool CoopEventLiveSlider { get => coopEventLiveSlider_.Value; set => coopEventLiveSlider_.Value = value; }
    private static readonly CacheValue<bool> coopEventLiveSlider_ = Flag(PerPlayer(CacheKeys.COOP_EVENT_LIVE_SLIDER + "_"), when: When.Changed);

    /// <summary>Red dot on the daily challenge.</summary>
    public static bool dailyChallengeRedDot { get => dailyChallengeRedDot_.Value; set => dailyChallengeRedDot_.Value = value; }
    private static readonly CacheValue<bool> dailyChallengeRedDot_ = Flag("tw:t:dailyChallengeRedDot");

    /// <summary>The daily challenge information was shown.</summary>
    public static bool dailyChallengeInfoShown { get => dailyChallengeInfoShown_.Value; set => dailyChallengeInfoShown_.Value = value; }
    private static readonly CacheValue<bool> dailyChallengeInfoShown_ = Flag(PerPlayer("tw:t:dailyChallengeInfoShown"));

    /// <summary>Red dot on the mini events.</summary>
    public static bool miniEventsRedDot { get => miniEventsRedDot_.Value; set => miniEventsRedDot_.Value = value; }
    private static readonly CacheValue<bool> miniEventsRedDot_ = Flag("tw:t:miniEventsRedDot", true);

    /// <summary>Current season id of the gold pass.</summary>
    public static string GoldPassEventId { get => goldPassEventId_.Value; set => goldPassEventId_.Value = value; }
    private static readonly CacheValue<string> goldPassEventId_ = Text("tw:t:gold_pass_season_id");

    /// <summary>Time the gold-pass value popup was last shown (-1 never).</summary>
    public static long GoldPassValuePopUpLastShown { get => goldPassValuePopUpLastShown_.Value; set => goldPassValuePopUpLastShown_.Value = value; }
    private static readonly CacheValue<long> goldPassValuePopUpLastShown_ = Long(new("tw:goldPassValuePopUpLastShown_", () => $"{Pid}_{GoldPassEventId}"), -1);

    /// <summary>Time the gold-pass new-season popup was last shown (-1 never).</summary>
    public static long GoldPassNewSeasonPopupLastShown { get => goldPassNewSeasonPopupLastShown_.Value; set => goldPassNewSeasonPopupLastShown_.Value = value; }
    private static readonly CacheValue<long> goldPassNewSeasonPopupLastShown_ = Long(new("tw:goldPassNewSeasonPopupLastShown", () => $"{Pid}_{GoldPassEventId}"), -1);

    /// <summary>Number of times the gold-pass new-season popup was shown.</summary>
    public static int GoldPassNewSeasonPopupCount { get => goldPassNewSeasonPopupCount_.Value; set => goldPassNewSeasonPopupCount_.Value = value; }
    private static readonly CacheValue<int> goldPassNewSeasonPopupCount_ = Number(new("tw:goldPassNewSeasonPopupCount", () => $"{Pid}_{GoldPassEventId}"));

    /// <summary>The pass popup was visited for the first time.</summary>
    public static bool TokkaraPassFirstVist { get => tokkaraPassFirstVist_.Value; set => tokkaraPassFirstVist_.Value = value; }
    private static readonly CacheValue<bool> tokkaraPassFirstVist_ = Flag("tw:t:firstTokkaraPassVisit");

    /// <summary>Leagues were unlocked for the first time.</summary>
    public static bool FirstTimeLeaguesUnlocked { get => firstTimeLeaguesUnlocked_.Value; set => firstTimeLeaguesUnlocked_.Value = value; }
    private static readonly CacheValue<bool> firstTimeLeaguesUnlocked_ = Flag("tw:t:FirstUnlockOfLeagues", when: When.Changed);

    /// <summary>The league unlock popup was shown.</summary>
    public static bool LeaugeUnlockPopupShown { get => leaugeUnlockPopupShown_.Value; set => leaugeUnlockPopupShown_.Value = value; }
    private static readonly CacheValue<bool> leaugeUnlockPopupShown_ = Flag("tw:t:LeaugeUnlockPopupShown", true, When.Changed);

    /// <summary>The league's additional-tier introduction may be shown.</summary>
    public static bool canShowAdditionalTierFTUE { get => canShowAdditionalTierFTUE_.Value; set => canShowAdditionalTierFTUE_.Value = value; }
    private static readonly CacheValue<bool> canShowAdditionalTierFTUE_ = Flag(PerPlayer("tw:t:canShowAdditionalTierFTUE"), true);

    /// <summary>The league information help was seen.</summary>
    public static bool leagueInfoHelpSeen { get => leagueInfoHelpSeen_.Value; set => leagueInfoHelpSeen_.Value = value; }
    private static readonly CacheValue<bool> leagueInfoHelpSeen_ = Flag(PerPlayer(CacheKeys.LEAGUE_INFO_HELP_SEEN));

    /// <summary>The league ranking-point introduction may be shown.</summary>
    public static bool canShowRankingPointFTUE { get => canShowRankingPointFTUE_.Value; set => canShowRankingPointFTUE_.Value = value; }
    private static readonly CacheValue<bool> canShowRankingPointFTUE_ = Flag(PerPlayer("tw:t:canShowRankingPointFTUE"), true);

    /// <summary>Number of cross-promotion quests viewed.</summary>
    public static int XPromoCountViewed { get => xPromoCountViewed_.Value; set => xPromoCountViewed_.Value = value; }
    private static readonly CacheValue<int> xPromoCountViewed_ = Number(PerPlayer("xPromoQuestCount"), when: When.Positive);

    /// <summary>Time the cross-promotion popup was last shown automatically (-1 never).</summary>
    public static long XPromoAutoPopUpLastShown { get => xPromoAutoPopUpLastShown_.Value; set => xPromoAutoPopUpLastShown_.Value = value; }
    private static readonly CacheValue<long> xPromoAutoPopUpLastShown_ = Long("tw:xPromoAutoPopUpLastShown", -1);
}
