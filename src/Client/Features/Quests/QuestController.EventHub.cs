namespace Duzu;

public static partial class ExperimentNames
{
    /// <summary>How players set out on a new quest. 2: by themselves, as soon as they look at it; 3: its entry in the lobby is marked.</summary>
    public const string DUZU_EVENT_UNLOCK = "duzu_event_unlock";
}

// What the lobby and results show of the quest.
public sealed partial class QuestController
{
    private const int StarterQuestNewTagMaxShowCount = 2;

    internal static int UnlockVariant => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_EVENT_UNLOCK);

    public static string getQuestEventStateText(QuestEventState state) => state switch
    {
        QuestEventState.NOT_ELIGIBLE => "ineligible", QuestEventState.PROMOTION_STAGE => "marketing", QuestEventState.SHOW_FIRST_UNLOCK => "locked", QuestEventState.EVENT_STARTED => "active", _ => "unknown_state",
    };

    internal void onEventButtonClicked()
    {
        // It has ended under the player's finger.
        if (!IsQuestRunning())
        {
            TW.StatsController.CountV2("debug", 1, "events_tap", $"{GetEventState()}", event_.Id, "", "lobby");
            return;
        }
        TW.StatsController.CountV2("button", 1, "events", event_.Id, getQuestEventStateText(GetEventState()), "lobby");
        ActionShowQuestPopup.Create("lobby").RunAction();
    }

    /// <summary>It has begun, and the player hasn't set out.</summary>
    public bool CanShowQuestLiveSlide() => Is(QuestEventState.SHOW_FIRST_UNLOCK) && DuzuCache.ShowNewQuestLiveUi;

    /// <summary>Rewards wait of which the lobby hasn't told.</summary>
    public bool CanShowTaskTray()
    {
        if (!Is(QuestEventState.EVENT_STARTED)) return false;
        var (milestones, tasks) = GetWaiting();
        return milestones.Except(DuzuCache.GetQuestMilestoneList()).Any() || tasks.Except(DuzuCache.GetQuestTaskList()).Any();
    }

    public void SaveMileStoneTaskShown()
    {
        var (milestones, tasks) = GetWaiting();
        DuzuCache.SaveQusetMilestoneList(milestones);
        DuzuCache.SaveQusetTaskList(tasks);
    }

    private (List<int> Milestones, List<string> Tasks) GetWaiting()
    {
        var waiting = event_.Milestones.Where(milestone => milestone.HasUncollectedRewards).ToArray();
        return ([.. waiting.Where(milestone => milestone.CanShowRedDot || milestone.CanShowRedDotPremium).Select(milestone => milestone.Id)], [.. waiting.SelectMany(milestone => milestone.TasksData).Where(task => task.CanShowRedDot).Select(task => task.Id)]);
    }

    /// <summary>A milestone has opened since the lobby last told of one.</summary>
    public bool CanShowDayWiseSlider() => Is(QuestEventState.EVENT_STARTED) && !CanShowTaskTray() && GetOpenMilestones().Except(DuzuCache.GetQuestMileStoneDayList()).Any();
    public void SaveMileStoneShown() => DuzuCache.SaveQuestMileStoneDayList(GetOpenMilestones());

    /// <summary>A stage has opened since the quest began.</summary>
    public EventHubTaskTryMeta? GetEventHubTaskMeta() => Is(QuestEventState.EVENT_STARTED) && GetOpenMilestones() is { Count: > 1 } open
        ? new($"quest_{GetEventId()}_unlocked_{open.Count}", "EVENTHUB_DAYS_AVAILABLE") { Args = new() { ["NUMS"] = $"{open.Count}" } } : null;

    private List<int> GetOpenMilestones() => [.. event_.Milestones.Where(milestone => milestone.GetTimeLeftForStart() < 1).Select(milestone => milestone.Id)];

    /// <summary>A new quest: all that is told of it begins anew.</summary>
    internal void SaveLiveSlideShown()
    {
        DuzuCache.ShowNewQuestLiveUi = false;
        SaveMileStoneShown();
    }

    public bool ShouldShowResultPopupEventHubCard() => Is(QuestEventState.EVENT_STARTED) && event_.Config.ShowInResultPopup && IsInGameSurfacingAllowed;

    /// <summary>Below its first results a newcomer's quest is marked.</summary>
    public bool CanShowStarterQuestNewTag() => IsCurrentEventStarterQuest && DuzuCache.StarterQuestResultNewTagShownCount < StarterQuestNewTagMaxShowCount;
    public static void OnStarterQuestNewTagShown() => DuzuCache.StarterQuestResultNewTagShownCount++;
}
