namespace Duzu;

public static partial class ExperimentNames
{
    /// <summary>How players begin a new quest. 2: it begins by itself as soon as they look at it; 3: its entry in the lobby is marked.</summary>
    public const string DUZU_EVENT_UNLOCK = "duzu_event_unlock";
}

// What the lobby and results show of the quest.
public sealed partial class QuestController
{
    private const int StarterQuestNewTagMaxShowCount = 2;

    internal static int UnlockVariant => ExperimentController.Variant(ExperimentNames.DUZU_EVENT_UNLOCK);

    public static string getQuestEventStateText(QuestEventState state) => state switch
    {
        QuestEventState.NOT_ELIGIBLE => "ineligible",
        QuestEventState.PROMOTION_STAGE => "marketing",
        QuestEventState.SHOW_FIRST_UNLOCK => "locked",
        QuestEventState.EVENT_STARTED => "active",
        _ => "unknown_state",
    };

    internal void onEventButtonClicked()
    {
        // It has ended under the player's finger.
        if (Is(QuestEventState.UNDEFINED, QuestEventState.EVENT_END))
        {
            TW.StatsController.CountV2("debug", 1, "events_tap", $"{GetEventState()}", event_.Id, "", "lobby");
            return;
        }
        TW.StatsController.CountV2("button", 1, "events", event_.Id, getQuestEventStateText(GetEventState()), "lobby");
        ActionShowQuestPopup.Create("lobby").RunAction();
    }

    /// <summary>Whether the lobby has still to say that the quest has begun. A newcomer's first quest is told of elsewhere.</summary>
    public bool CanShowQuestLiveSlide() => Is(QuestEventState.SHOW_FIRST_UNLOCK) && !IsCurrentEventStarterQuest && DuzuCache.ShowNewQuestLiveUi;

    public bool CanShowTaskTray() => Is(QuestEventState.EVENT_STARTED) && event_.ShowTaskTray();
    public void SaveMileStoneTaskShown() => event_.SetTaskTrayShown();

    /// <summary>Whether the lobby has still to say that another milestone has opened. It tells of rewards that wait first.</summary>
    public bool CanShowDayWiseSlider() => Is(QuestEventState.EVENT_STARTED) && !event_.ShowTaskTray() && event_.CanShowMileStoneAvailableTaskTray();
    public void SaveMileStoneShown() => event_.SetMileStoneTrayShown();

    /// <summary>News of a stage that has opened since the quest began.</summary>
    public EventHubTaskTryMeta? GetEventHubTaskMeta() => Is(QuestEventState.EVENT_STARTED) && event_.GetMaxAvailableMilestone() is > 1 and var open
        ? new($"quest_{GetEventId()}_unlocked_{open}", "EVENTHUB_DAYS_AVAILABLE") { Args = new() { ["NUMS"] = $"{open}" } } : null;

    /// <summary>Notes that the lobby has told of the new quest. Milestones that are open by now count as told, too.</summary>
    internal void SaveLiveSlideShown()
    {
        DuzuCache.ShowNewQuestLiveUi = false;
        SaveMileStoneShown();
    }

    /// <summary>Whether a newcomer's first quest hides its card, which goes when its last reward was collected.</summary>
    public bool ShouldHideCurrentStarterQuestEventHubCard() =>
        IsCurrentEventStarterQuest
            && (StarterQuest!.State == StarterQuestLifecycleState.COMPLETED
                || event_.GetFinalMilestoneData() is { HasCollectedRewards: true } or { HasCollectedPremiumReward: true });

    public bool ShouldShowResultPopupEventHubCard() =>
        !ShouldHideCurrentStarterQuestEventHubCard() && Is(QuestEventState.EVENT_STARTED) && event_.Config.ShowInResultPopup && IsInGameSurfacingAllowed;

    /// <summary>Whether a newcomer's quest is marked as new, as it is below the first results.</summary>
    public bool CanShowStarterQuestNewTag() => IsCurrentEventStarterQuest && DuzuCache.StarterQuestResultNewTagShownCount < StarterQuestNewTagMaxShowCount;
    public static void OnStarterQuestNewTagShown() => DuzuCache.StarterQuestResultNewTagShownCount++;
}
