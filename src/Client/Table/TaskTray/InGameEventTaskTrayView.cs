using System.Collections;

namespace Duzu;

public partial class ComponentHolder
{
    [Bound] public InGameEventTaskTrayView inGameEventTaskTrayView_ = null!;
}

/// <summary>A task that the game in progress can fill.</summary>
/// <param name="Group">The task's event.</param>
/// <param name="Task">The task as it is now.</param>
public readonly record struct HudPage(InGameEvent Group, InGameEventTaskStatusData Task)
{
    public string TaskKey { get; } = $"{Group.Name}:{Task.TaskId}";
}

/// <summary>
/// Shows at an online table how the player's tasks move on. It turns by itself to those that have, one after the other; the player can turn it to the rest. It
/// makes way for whatever else opens there.
/// </summary>
public sealed partial class InGameEventTaskTrayView : Component
{
    /// <summary>The most dots that an event has.</summary>
    private const int MaxTaskDots = 3;
    /// <summary>Seconds between two looks at the tasks.</summary>
    private const float Beat = .2f;
    /// <summary>Seconds after which the tray turns by itself, a few times at first, to show that there is more.</summary>
    private const float autoRotateInterval = 4;
    private const int autoRotateMaxTransitions = 2;
    private const float GainSize = 60;

    [Bound] private InGameEventTaskStatusView currentTaskStatusView = null!, incomingTaskStatusView = null!;
    [Bound] private BannerPaginationIndicator taskDotsView = null!;

    private readonly List<HudPage> visiblePages_ = [];
    /// <summary>How far each task of this game has been shown.</summary>
    private readonly Dictionary<string, int> taskSnapshots_ = [];
    private string game_ = "", lastTrackedTaskId_ = "";
    private HudPage activePage_;
    private int autoRotateTransitionsPlayed_;
    private bool autoRotationStoppedByUser_;
    private Routine? gain_;

    /// <summary>Whether a game is played in which the tray tells of its tasks.</summary>
    public static bool IsInGameEventTaskHudGameActive => Game != null;

    /// <summary>The game whose tasks the tray shows; a tournament's match counts for none.</summary>
    private static Game? Game =>
        GameController.Instance is { Game: { IsOfflineGame: false, IsGameOver: false, MyIndex: >= 0 } game } match && game.IsActive()
            && !match.isTournamentRoom() ? game : null;

    protected override void OnCreated() => holder_ = Object.GetComponentInParent<ComponentHolder>()!;

    protected override void OnEnabled()
    {
        Follow(BoardIntroItemController.Instance.Gone, OnItemTaken);
        Follow(LanguageManager.OnLanguageSet, Translate);
        Schedule(RefreshInGameEventTaskHud, 0, Beat);
    }

    protected override void OnDisabled()
    {
        CancelAll();
        SetVisible(false);
    }

    private void Translate()
    {
        RefreshInGameEventTaskHud();
        if (GetPageIndex(activePage_) is >= 0 and var active) ShowPage(visiblePages_[active]);
    }

    private void RefreshInGameEventTaskHud()
    {
        if (Game is { } game) RefreshVisiblePages(game);
        else visiblePages_.Clear();
        SetVisible(visiblePages_.Count > 0 && CanShowInGameEventTaskHud);
        // What has moved on is seen once the tray is there, one after the other.
        if (!TrayPanel.Object.ActiveSelf || isEntranceAnimating_ || isTraySlideAnimating_ || isTrayDragging_ || currentTaskStatusView.IsAnimating
            || gain_ is { IsDone: false })
            return;
        if (visiblePages_.FindIndex(HasTaskProgressChanged) is not (>= 0 and var moved)) return;
        var page = visiblePages_[moved];
        if (page.Group.Gain != null && taskSnapshots_[page.TaskKey] < page.Task.CurrentProgress) gain_ = StartRoutine(FlyGain(page));
        else UpdateTask(page);
    }

    private void BeginGameSession(Game game)
    {
        (game_, activePage_, autoRotationStoppedByUser_, autoRotateTransitionsPlayed_) = (game.InstanceId, default, false, 0);
        taskSnapshots_.Clear();
        visiblePages_.Clear();
    }

    /// <summary>Looks for the tasks to show: those that weren't done yet when the game began, also after the game has completed them.</summary>
    private void RefreshVisiblePages(Game game)
    {
        var isFirst = game.InstanceId != game_;
        if (isFirst) BeginGameSession(game);
        visiblePages_.Clear();
        foreach (var group in InGameEvents.Running)
            visiblePages_.AddRange(group.Tasks().Select(task => new HudPage(group, task))
                .Where(page => !page.Task.IsCompleted || taskSnapshots_.ContainsKey(page.TaskKey)).Take(MaxTaskDots));
        foreach (var page in visiblePages_) taskSnapshots_.TryAdd(page.TaskKey, page.Task.CurrentProgress);
        if (isFirst)
        {
            currentTaskStatusView.InitializeProgressHistory(visiblePages_);
            incomingTaskStatusView.InitializeProgressHistory(visiblePages_, currentTaskStatusView);
        }
        if (visiblePages_.Count > 0 && GetPageIndex(activePage_) < 0) ShowPage(visiblePages_[0]);
    }

    private int GetPageIndex(HudPage page) => visiblePages_.FindIndex(other => IsSamePage(other, page));
    private static bool IsSamePage(HudPage page, HudPage other) => page.TaskKey == other.TaskKey;
    private static bool ArePagesInSameGroup(HudPage page, HudPage other) => page.Group == other.Group;

    /// <summary>A task as the tray has shown it, which may be less than it has reached.</summary>
    private HudPage CreateTaskStatusData(HudPage page) => page with { Task = page.Task with { CurrentProgress = taskSnapshots_[page.TaskKey] } };

    private bool HasTaskProgressChanged(HudPage page) => taskSnapshots_[page.TaskKey] != page.Task.CurrentProgress;

    private static bool HasTaskCompleted(HudPage previous, HudPage page) => page.Task.IsCompleted && !previous.Task.IsCompleted;

    private void ShowPage(HudPage page)
    {
        activePage_ = page;
        currentTaskStatusView.Render(CreateTaskStatusData(page));
        UpdateTaskDots();
        TrackVisibleTaskImpression();
    }

    /// <summary>Turns to a task that has moved on, and lets its bar grow.</summary>
    private void UpdateTask(HudPage page)
    {
        if (!page.Task.ShowInGameHud)
        {
            taskSnapshots_[page.TaskKey] = page.Task.CurrentProgress;
            if (IsSamePage(page, activePage_)) ShowPage(page);
            return;
        }
        StopAutoRotation();
        if (!IsSamePage(page, activePage_) && TryPlayTraySlideTransition(page, GetTransitionDirectionToPage(page, activePage_), TurnOn)) return;
        TurnOn();

        void TurnOn()
        {
            ShowTaskProgress(page);
            StartAutoRotation();
        }
    }

    private void ShowTaskProgress(HudPage page)
    {
        var previous = CreateTaskStatusData(page);
        taskSnapshots_[page.TaskKey] = page.Task.CurrentProgress;
        ShowPage(page);
        TrackTaskProgressShown(page);
        if (HasTaskCompleted(previous, page)) TrackTaskCompletionShown(page);
    }

    /// <summary>Lets what a game has brought fly from the player's seat to the event, before its bar grows.</summary>
    private IEnumerator FlyGain(HudPage page)
    {
        StopAutoRotation();
        if (!IsSamePage(page, activePage_)) TryPlayTraySlideTransition(page, GetTransitionDirectionToPage(page, activePage_));
        yield return Wait.Until(() => !isTraySlideAnimating_);
        if (taskSnapshots_.TryGetValue(page.TaskKey, out var before) && TrayPanel.Object.ActiveSelf)
            yield return CoinFlight.Start(holder_.WorldCanvas, page.Group.Gain!(),
                holder_.PlayerController.playerComponents_[0].ProfilePicComponent.Frame.Position, currentTaskStatusView.EventIcon,
                page.Task.CurrentProgress - before, GainSize);
        if (GetPageIndex(page) >= 0 && TrayPanel.Object.ActiveSelf) UpdateTask(page);
    }

    /// <summary>The shorter way to a page: 1 forward, -1 back.</summary>
    private int GetTransitionDirectionToPage(HudPage target, HudPage previous)
    {
        var (to, from, pages) = (GetPageIndex(target), GetPageIndex(previous), visiblePages_.Count);
        return from < 0 || (from - to + pages) % pages >= (to - from + pages) % pages ? 1 : -1;
    }

    /// <summary>Shows the task of a number; behind the last one comes the first.</summary>
    private void ShowTaskAtDisplayIndex(int displayIndex)
    {
        var (active, page) = (GetPageIndex(activePage_), visiblePages_[(displayIndex + visiblePages_.Count) % visiblePages_.Count]);
        if (!TryPlayTraySlideTransition(page, Math.Sign(displayIndex - active))) ShowPage(page);
    }

    private bool CanAutoRotate =>
        !autoRotationStoppedByUser_ && autoRotateTransitionsPlayed_ < autoRotateMaxTransitions && visiblePages_.Count > 1
            && !isTraySlideAnimating_ && !isTrayDragging_;

    private void StartAutoRotation() => Schedule(AutoRotate, autoRotateInterval, autoRotateInterval);
    private void StopAutoRotation() => Cancel(nameof(AutoRotate));

    private void AutoRotate()
    {
        if (!CanAutoRotate || currentTaskStatusView.IsAnimating) return;
        autoRotateTransitionsPlayed_++;
        ShowTaskAtDisplayIndex(GetPageIndex(activePage_) + 1);
    }

    private void StopAutoRotationByUser()
    {
        autoRotationStoppedByUser_ = true;
        StopAutoRotation();
    }

    /// <summary>Shows one dot for each task of the event.</summary>
    private void UpdateTaskDots()
    {
        var group = visiblePages_.FindAll(page => ArePagesInSameGroup(page, activePage_));
        taskDotsView.SetUp(group.Count, group.FindIndex(page => IsSamePage(page, activePage_)));
    }

    private void OpenActiveTaskPopup()
    {
        if (isEntranceAnimating_ || isTraySlideAnimating_) return;
        StopAutoRotationByUser();
        TrackTaskExplore(TaskExploreTapAction);
        SoundManager.Instance.PlayClickSound();
        if (!Utils.CheckAndShowOfflinePopup()) activePage_.Group.Open();
    }

    // What is counted

    private const string tracking_k = "in_game_event_task", InGameToasterStatClass = "toaster_in_gamescene", GameSceneStatClass = "Gamescene",
        TaskExploreGameSceneStatClass = "task_explore_gamescene", TaskCompletionStatClass = "Task_Completion";
    private const string TaskExploreTapAction = "Tap", TaskExploreSwipeLeftAction = "Swipe left", TaskExploreSwipeRightAction = "Swipe right";

    /// <summary>Counts a task once for each time that it comes into sight.</summary>
    private void TrackVisibleTaskImpression()
    {
        if (!TrayPanel.Object.ActiveSelf || isEntranceAnimating_ || GetPageIndex(activePage_) is not (>= 0 and var index)
            || activePage_.TaskKey == lastTrackedTaskId_)
            return;
        lastTrackedTaskId_ = activePage_.TaskKey;
        Track("tooltip", index + 1, activePage_, InGameToasterStatClass, activePage_.Task.TaskId);
    }

    private static void TrackTaskProgressShown(HudPage page) => Track("events", 1, page, "Task_Progress", GameSceneStatClass, page.Task.TaskId);
    private static void TrackTaskCompletionShown(HudPage page) => Track("events", 1, page, TaskCompletionStatClass, GameSceneStatClass, page.Task.TaskId);
    private void TrackTaskExplore(string action) =>
        Track("button", Math.Max(0, GetPageIndex(activePage_)) + 1, activePage_, TaskExploreGameSceneStatClass, action, activePage_.Task.TaskId);

    private static void Track(string counter, int count, HudPage page, string what, string family, string genus = "")
    {
        TW.StatsController.CountV2(counter, count, tracking_k, page.Group.Name, what, family, genus);
        if (page.Group.IsDaily) TWLogger.LogAnalyticsEvent("daily_challenges_" + (what == TaskCompletionStatClass ? "Task_Complete_visible" : what));
    }
}
