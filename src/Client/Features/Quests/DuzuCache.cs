namespace Duzu;

/// <summary>The progress of all tasks of a quest.</summary>
public sealed class QuestStanding
{
    public string Quest = "";
    public Dictionary<string, int> Tasks = [];
}

public static partial class DuzuCache
{
    /// <summary>
    /// The quest as it stood when the last game began. It's stored, so that players who close the program meanwhile still see all that the game has
    /// brought.
    /// </summary>
    public static QuestStanding? QuestBeforeGame { get => questBeforeGame_.Value; set => questBeforeGame_.Value = value; }
    private static readonly CacheValue<QuestStanding?> questBeforeGame_ = Record<QuestStanding>(PerPlayer("tw:t:questBeforeGame"));

    /// <summary>Version of the configuration with all quests.</summary>
    internal static readonly CacheValue<string> QuestConfigVersion = Of("EventsConfiguration", Text(PerPlayer("tw:t:questConfigVersion")));

    /// <summary>The quest that the player has last looked at.</summary>
    public static string EventAutoPoped { get => eventAutoPoped_.Value; set => eventAutoPoped_.Value = value; }
    private static readonly CacheValue<string> eventAutoPoped_ = Text(PerPlayer("tw:t:event_id_auto_poped", wasShared: true))
        .OnceUnder(PerPlayer(CacheKeys.QUEST_EVENT_ID));

    /// <summary>The quest of the last login.</summary>
    public static string QuestEventId { get => questEventId_.Value; set => questEventId_.Value = value; }
    private static readonly CacheValue<string> questEventId_ = Text(CacheKeys.QUEST_EVENT_ID);

    /// <summary>Whether the lobby is still to tell that the quest has begun.</summary>
    public static bool ShowNewQuestLiveUi { get => showNewQuestLiveUi_.Value; set => showNewQuestLiveUi_.Value = value; }
    private static readonly CacheValue<bool> showNewQuestLiveUi_ = Flag(
        new(CacheKeys.QUEST_LIVE_SLIDER + "_", static () => $"{Pid}_{QuestController.Instance.GetEventId()}"), true, When.Changed);

    // Milestones and tasks whose rewards the lobby has told of, and milestones that it said were open. Every quest numbers them from the beginning.
    private static string OfQuest(string key) => $"{key}_{Pid}_{QuestController.Instance.GetEventId()}";
    /// <summary>A list of the present quest, or the one for all quests that earlier versions kept.</summary>
    private static List<T> Find<T>(Func<string, List<T>?> read, string key) => read(OfQuest(key)) ?? read(key) ?? [];

    private static void Keep<T>(Action<string, List<T>?> save, string key, List<T> list)
    {
        if (list.Count == 0) return;
        save(OfQuest(key), list);
        // It says nothing of the quests to come.
        Store.SaveStringToCache(key, "");
    }

    public static List<int> GetQuestMilestoneList() => Find(Store.GetIntListFromCache, "tw:questMilestoneList");
    public static void SaveQusetMilestoneList(List<int> list) => Keep(Store.SaveIntListToCache, "tw:questMilestoneList", list);
    public static List<string> GetQuestTaskList() => Find(Store.GetStringListFromCache, "tw:questTaskList");
    public static void SaveQusetTaskList(List<string> list) => Keep(Store.SaveStringListToCache, "tw:questTaskList", list);
    public static List<int> GetQuestMileStoneDayList() => Store.GetIntListFromCache("tw:questMilestoneDayList" + Pid) ?? [];
    public static void SaveQuestMileStoneDayList(List<int> list) => Store.SaveIntListToCache("tw:questMilestoneDayList" + Pid, list);

    /// <summary>How often a newcomer's quest has been marked as new below results.</summary>
    public static int StarterQuestResultNewTagShownCount
    {
        get => starterQuestResultNewTagShownCount_.Value;
        set => starterQuestResultNewTagShownCount_.Value = value;
    }
    private static readonly CacheValue<int> starterQuestResultNewTagShownCount_ = Number(PerPlayer(CacheKeys.STARTER_QUEST_RESULT_NEW_TAG_SHOWN_COUNT));
}
