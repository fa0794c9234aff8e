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

    /// <summary>False for a newer invitation of that player than the last one asked for.</summary>
    public static bool HasSeenInvite(string pid, long timeMs)
    {
        if (InviteSeenList.TryGetValue(pid, out var seen) && seen >= timeMs) return true;
        InviteSeenList[pid] = timeMs;
        return false;
    }

    /// <summary>-1 when another league was noted last.</summary>
    public static int GetLeaguesLastKnownRank(string leagueId)
    {
        var rank = Node(LeagueRankKey);
        return rank["leagueId"].Text == leagueId && rank["lastKnownRank"].Exists ? rank["lastKnownRank"].Int : -1;
    }
    private const string LeagueRankKey = "tw:t:league_last_known_rank";

    public static List<int>? GetQuestMilestoneList() => Store.GetIntListFromCache(CacheKeys.QUEST_MILESTONE_LIST);

    /// <summary>Names of the computer players in offline games.</summary>
    public static List<string>? GetOfflineClassicNamesList() => Store.GetStringListFromCache("tw:offlineClassicNamesList");
    public static void SaveOfflineClassicNamesList(List<string>? list) => Store.SaveStringListToCache("tw:offlineClassicNamesList", list);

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
    private const string AchievementKey = "tw:t:AchievementNotifShown";
}
