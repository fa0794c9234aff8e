using System.Text.Json;
using Vantor;

namespace Duzu;

/// <summary>What features note under keys of their own making.</summary>
public static partial class DuzuCache
{
    /// <summary>When each player's last invitation was made that has been seen, in epoch milliseconds.</summary>
    public static Dictionary<string, long> InviteSeenList { get; } = [];

    /// <summary>Data of the common popup.</summary>
    public static JSONNode CommonPopupData { get; set; } = JSONNode.None;
    public static int LastVoiceGamePurchaseType { get; set; }

    /// <summary>False for a newer invitation of that player than the last one asked for.</summary>
    public static bool HasSeenInvite(string pid, long timeMs)
    {
        if (InviteSeenList.TryGetValue(pid, out var seen) && seen >= timeMs) return true;
        InviteSeenList[pid] = timeMs;
        return false;
    }

    public static int GetTodayGamePowerplayCount(string key) => Store.GetIntFromCache("tw:t:powerplay_" + key);
    public static void SetTodayGamePowerplayCount(string key, int value) => Store.SaveIntToCache("tw:t:powerplay_" + key, value);

    /// <summary>-1 when another league was noted last.</summary>
    public static int GetLeaguesLastKnownRank(string leagueId)
    {
        var rank = Node(LeagueRankKey);
        return rank["leagueId"].Text == leagueId && rank["lastKnownRank"].Exists ? rank["lastKnownRank"].Int : -1;
    }

    public static void SetLeaguesLastKnownRank(string leagueId, int lastKnownRank)
    {
        var rank = JSONNode.Object();
        rank["leagueId"] = leagueId;
        rank["lastKnownRank"] = lastKnownRank;
        Store.SaveStringToCache(LeagueRankKey, rank.ToString());
    }

    public static int GetLeaderboardLastKnownRank(string leagueId) => GetLeaguesLastKnownRank(leagueId);
    public static void SetLeaderboardLastKnownRank(string leagueId, int lastKnownRank) => SetLeaguesLastKnownRank(leagueId, lastKnownRank);
    private const string LeagueRankKey = "tw:t:league_last_known_rank";

    public static List<int>? GetQuestMilestoneList() => Store.GetIntListFromCache(CacheKeys.QUEST_MILESTONE_LIST);
    public static void SaveQusetMilestoneList(List<int>? list) => Store.SaveIntListToCache(CacheKeys.QUEST_MILESTONE_LIST, list);
    public static List<string>? GetQuestTaskList() => Store.GetStringListFromCache(CacheKeys.QUEST_TASK_LIST);
    public static void SaveQusetTaskList(List<string>? list) => Store.SaveStringListToCache(CacheKeys.QUEST_TASK_LIST, list);
    public static List<int>? GetQuestMileStoneDayList() => Store.GetIntListFromCache(CacheKeys.QUEST_MILESTONEDAY_LIST + Pid);
    public static void SaveQuestMileStoneDayList(List<int>? list) => Store.SaveIntListToCache(CacheKeys.QUEST_MILESTONEDAY_LIST + Pid, list);

    /// <summary>Names of the computer players in offline games.</summary>
    public static List<string>? GetOfflineClassicNamesList() => Store.GetStringListFromCache("tw:offlineClassicNamesList");
    public static void SaveOfflineClassicNamesList(List<string>? list) => Store.SaveStringListToCache("tw:offlineClassicNamesList", list);

    public static DateTime GetXPromoLastViewedQuestTimestamp(string quest) => Store.GetDateTimeFromCache($"xPromoLastViewedQuestTimestamp${Pid}${quest}", default);
    public static void SetXPromoLastViewedQuestTimestamp(string quest, DateTime date) => Store.SaveDateTime($"xPromoLastViewedQuestTimestamp${Pid}${quest}", date);

    public static long GetLastShownInGameDiceJackpotTooltip() => Store.GetLong("tw:t:lastInGameDiceJackpotToolTipShown_" + Pid);
    public static void SetLastShownInGameDiceJackpotTooltip(long value) => Store.SaveLong("tw:t:lastInGameDiceJackpotToolTipShown_" + Pid, value);

    public static JSONNode GetEventHubCache() => Node("tw:t:eventhub" + Pid);
    public static void SetEventHubCache(JSONNode data) => Store.SaveStringToCache("tw:t:eventhub" + Pid, data.ToString());
    public static void ResetEventHubCache() => SetEventHubCache(JSONNode.Object());

    /// <summary>Each event of the first day is logged once per installation.</summary>
    public static bool IsDZeroStatEventTriggered(string eventName) => Store.GetStringFromCache(eventName + CacheKeys.DZERO_STATS) == eventName;
    public static void SetDZeroStatEventTriggered(string eventName) => Store.SaveStringToCache(eventName + CacheKeys.DZERO_STATS, eventName);

    /// <summary>The badge last announced, by task.</summary>
    public static StringIntDictionary GetAchievementNotifSeen() => achievementNotifSeen_ ??= ReadAchievementNotifSeen();
    private static StringIntDictionary? achievementNotifSeen_;

    private static StringIntDictionary ReadAchievementNotifSeen()
    {
        try { return Records.ReadTyped<StringIntDictionary>(Store.GetStringFromCache(AchievementKey, "{}")) ?? []; }
        catch (JsonException exception)
        {
            TWLogger.LogException(exception);
            return [];
        }
    }

    public static void UpdateAchievementNotifSeen(string taskId, int badge)
    {
        GetAchievementNotifSeen()[taskId] = badge;
        SetAchievementNotifSeen();
    }

    public static void SetAchievementNotifSeen() => Store.SaveStringToCache(AchievementKey, Records.WriteTyped(GetAchievementNotifSeen()));
    private const string AchievementKey = "tw:t:AchievementNotifShown";

    public static JSONNode GetOfferPopupFreq(string offerType) => Node(OfferKey(offerType));
    public static void SetOfferPopupFreq(JSONNode freqInfo, string offerType) => Store.SaveStringToCache(OfferKey(offerType), freqInfo.ToString());
    public static void ResetOfferPopupFreq(string offerType) => SetOfferPopupFreq(JSONNode.Object(), offerType);
    private static string OfferKey(string offerType) => "tw:t:offer_popup_freq" + (string.IsNullOrEmpty(offerType) ? "" : "_" + offerType);

    /// <summary>What an early payer paid, and when the store's tooltip told so.</summary>
    public static class EPPTooltipPurchaseCache
    {
        private static string Key => $"{CacheKeys.EPP_TOOL_TIP_PURCHASE_AMT}:{Pid}";
        public static JSONNode Get() => Node(Key) is { IsObject: true } node ? node : JSONNode.Object();
        public static void Set(JSONNode node) => Store.SaveStringToCache(Key, node.ToString());
    }
}
