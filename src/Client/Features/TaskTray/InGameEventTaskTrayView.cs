/*
 * Follows the player's event tasks during an online game and shows their progress as pages that
 * can be swiped. A timer compares the running events with what has been shown, rebuilds the pages
 * when the set of tasks changes, and starts FollowTasks when one has moved on. The gap between
 * taskProgress_ and a task's current progress is what remains to be animated, so the cards are
 * drawn from the former. visiblePages_ and activePage_ are shared by the timer, the routine, the
 * automatic turns and the player's swipes, and must stay in step with the viewport.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

public partial class ComponentHolder
{
    [Bound] public InGameEventTaskTrayView inGameEventTaskTrayView_ = null!;
}

/// <summary>A task that the game in progress can fill.</summary>
public readonly record struct HudPage(InGameEvent Event, InGameEventTaskStatusData Task)
{
    /// <summary>
    /// Joined with the event's name, so that equal task ids in two events stay apart. A default
    /// HudPage has null here, since its initializer doesn't run.
    /// </summary>
    public string TaskKey { get; } = $"{Event.Name}:{Task.TaskId}";
}

/// <summary>
/// Shows at an online table how the player's tasks move on: by itself those that do, one after the other, and the rest when it's turned.
/// It makes way for whatever else opens there.
/// </summary>
public sealed partial class InGameEventTaskTrayView : Component
{
    /// <summary>Of each event.</summary>
    private const int MaxTaskDots = 3;
    /// <summary>Between two looks at the tasks.</summary>
    private const float Beat = .2f;
    /// <summary>At first it turns by itself a few times, to show that there is more.</summary>
    private const float autoRotateInterval = 4;
    private const int autoRotateMaxTransitions = 2;
    private const float GainSize = 60;

    [Bound] private Looks headerRoot = null!;
    [Bound] private Picture headerIconImage = null!;
    [Bound] private Label headerText = null!;
    [Bound] private BannerScrollSnapPooled trayViewport = null!;
    [Bound] private BannerPaginationIndicator taskDotsView = null!;
    [Bound] private ParticleEmitter Sparks = null!;

    /// <summary>
    /// In the order of the viewport's pages, so one index serves both. The entries are replaced on
    /// every beat to bring in fresh progress.
    /// </summary>
    private readonly List<HudPage> visiblePages_ = [];
    /// <summary>How far each task of this game has been shown.</summary>
    private readonly Dictionary<string, int> taskProgress_ = [];
    private string game_ = "", lastTrackedTaskId_ = "";
    private int activePage_, autoRotateTransitionsPlayed_;
    private bool autoRotationStoppedByUser_;
    /// <summary>
    /// Null or done when nothing is being animated. A new one is started only then, so two routines
    /// don't turn the pages against each other.
    /// </summary>
    private Routine? follow_;

    /// <summary>A game in which tasks are told here and nowhere else.</summary>
    public static bool IsInGameEventTaskHudGameActive => Game != null;

    /// <summary>
    /// The pattern also rejects a missing game, and a game in which the player has no index of
    /// their own.
    /// </summary>
    private static Game? Game => GameController.Instance.Game is { IsOfflineGame: false, IsGameOver: false, MyIndex: >= 0 } game && game.IsActive() ? game : null;

    protected override void OnCreated()
    {
        holder_ = Object.GetComponentInParent<ComponentHolder>()!;
        trayViewport.OnSelectionPageChangedEvent += OnPageChanged;
    }

    protected override void OnEnabled()
    {
        BoardIntroItemController.Instance.Gone += OnItemTaken;
        // The first look comes without delay, the next ones every .2 seconds.
        Schedule(RefreshInGameEventTaskHud, 0, Beat);
    }

    protected override void OnDisabled()
    {
        // The controller outlives this view, and would go on calling it after it's disabled.
        BoardIntroItemController.Instance.Gone -= OnItemTaken;
        CancelAll();
        // Also stops a running FollowTasks and the automatic turns.
        SetVisible(false);
    }

    private void RefreshInGameEventTaskHud()
    {
        if (Game is { } game) RefreshVisiblePages(game);
        else visiblePages_.Clear();
        SetVisible(visiblePages_.Count > 0 && CanShowInGameEventTaskHud);
        // What has moved on is seen once the tray is there.
        if (TrayPanel.Object.ActiveSelf && !isEntranceAnimating_ && follow_ is not { IsDone: false } && FindMoved() >= 0) follow_ = StartRoutine(FollowTasks());
    }

    private void BeginGameSession(Game game)
    {
        (game_, autoRotateTransitionsPlayed_, autoRotationStoppedByUser_) = (game.InstanceId, 0, false);
        // With the shown progress gone, the next look takes the current progress as its starting
        // point, and tasks completed before this game drop out.
        taskProgress_.Clear();
        visiblePages_.Clear();
    }

    /// <summary>What is done before the game begins isn't shown; what it completes stays.</summary>
    private void RefreshVisiblePages(Game game)
    {
        // Has to come before the pages are chosen, because the choice depends on taskProgress_,
        // which would still be that of the last game.
        if (game.InstanceId != game_) BeginGameSession(game);
        // Filtered before Take, so an event with five open tasks gives its first three. A task
        // that was seen unfinished in this game has its key in taskProgress_ and stays after
        // completion, so that its tick can be shown.
        var pages = InGameEvents.Running.SelectMany(row => row.Tasks().Select(task => new HudPage(row, task)).Where(page => !page.Task.IsCompleted || taskProgress_.ContainsKey(page.TaskKey)).Take(MaxTaskDots)).ToArray();
        // TryAdd keeps a value that is already there: shown at 2 and now at 5, it stays 2, and
        // FindMoved finds the difference.
        foreach (var page in pages) taskProgress_.TryAdd(page.TaskKey, page.Task.CurrentProgress);
        // Compares keys only. Progress alone doesn't rebuild the pages, which would break into an
        // animation that is running.
        var isSame = pages.Select(page => page.TaskKey).SequenceEqual(visiblePages_.Select(page => page.TaskKey));
        // An index outside the list gives a default page with a null key, which matches no task,
        // so the first page is chosen below.
        var active = visiblePages_.ElementAtOrDefault(activePage_).TaskKey;
        visiblePages_.Clear();
        visiblePages_.AddRange(pages);
        // By now the list holds the fresh tasks, so FindMoved sees new progress although the cards
        // are left alone.
        if (isSame) return;
        // The player stays on the same task when others come or go: on C in A, B, C, the loss of A
        // moves the index from 2 to 1. If the task itself is gone, -1 becomes 0.
        activePage_ = Math.Max(0, visiblePages_.FindIndex(page => page.TaskKey == active));
        FillPages();
        if (visiblePages_.Count > 0) OnPageChanged(activePage_);
    }

    /// <summary>
    /// Cards get the progress already shown rather than the current one, so that the growth is left
    /// for FollowTasks to play.
    /// </summary>
    private void FillPages() =>
        trayViewport.InitPooled(visiblePages_.Count, (cell, index) => cell.GetComponent<InGameEventTaskStatusView>()!.Render(visiblePages_[index], taskProgress_[visiblePages_[index].TaskKey]), activePage_);

    /// <summary>
    /// Gives -1 when all is shown. Progress that fell counts as moved too, and each visible page
    /// has its entry from RefreshVisiblePages.
    /// </summary>
    private int FindMoved() => visiblePages_.FindIndex(page => page.Task.CurrentProgress != taskProgress_[page.TaskKey]);

    /// <summary>Turns to each task that has moved on, and lets its bar grow.</summary>
    private IEnumerator FollowTasks()
    {
        // Looks again after each task, so progress made during an animation is shown in the same
        // run.
        while (FindMoved() is >= 0 and var moved)
        {
            ShowTaskAtDisplayIndex(moved);
            yield return Wait.Until(() => !trayViewport.IsMoving);
            // The timer may have shortened the list while the page was turning, so the index is
            // checked and the search starts over.
            if (moved >= visiblePages_.Count) continue;
            var (page, before) = (visiblePages_[moved], taskProgress_[visiblePages_[moved].TaskKey]);
            // Noted before the animations, so that the task isn't found again. Without this, a
            // page that has no card below would keep the loop going round for ever.
            taskProgress_[page.TaskKey] = page.Task.CurrentProgress;
            if (trayViewport.GetCellForPage(moved)?.GetComponent<InGameEventTaskStatusView>() is not { } card) continue;
            // Coins fly only for a rise, and only in events that have a gain: from 2 to 5 it's 3,
            // from the player's picture to the header's icon.
            if (page.Event.Gain is { } gain && page.Task.CurrentProgress > before) yield return CoinFlight.Start(holder_.WorldCanvas, gain(), holder_.PlayerController.playerComponents_[0].ProfilePicComponent.Frame.Position, headerIconImage.Frame, page.Task.CurrentProgress - before, GainSize);
            TrackTaskProgressShown(page);
            yield return card.PlayProgressAnimation(page, before);
            // The tick belongs to the step that completes the task: from 3 to 5 of 5 it plays, but
            // not if the target had been shown before.
            if (!page.Task.IsCompleted || before >= page.Task.TargetProgress) continue;
            TrackTaskCompletionShown(page);
            SoundManager.Instance.PlaySound(SOUNDS.EVENT_MILESTONE_REWARD_GRANT, SOUNDPOOL.COMMON);
            Sparks.Burst();
            yield return card.PlayTickAnimation();
        }
    }

    private void ShowTaskAtDisplayIndex(int displayIndex)
    {
        // Set before the viewport moves, so that OnPageChanged finds the index unchanged and
        // doesn't take this turn for a swipe by the player.
        activePage_ = displayIndex;
        trayViewport.GoToScreen(displayIndex);
    }

    private void StartAutoRotation() => Schedule(AutoRotate, autoRotateInterval, autoRotateInterval);
    private void StopAutoRotation() => Cancel(nameof(AutoRotate));

    private void AutoRotate()
    {
        // Gives way to the player, to FollowTasks and to a page in motion. A turn that is skipped
        // isn't counted, so it can still come on a later tick.
        if (autoRotationStoppedByUser_ || autoRotateTransitionsPlayed_ == autoRotateMaxTransitions || visiblePages_.Count < 2 || follow_ is { IsDone: false } || trayViewport.IsMoving) return;
        autoRotateTransitionsPlayed_++;
        // Wraps round: after page 2 of three pages, counted from 0, comes page 0.
        ShowTaskAtDisplayIndex((activePage_ + 1) % visiblePages_.Count);
    }

    private void OnPageChanged(int index)
    {
        // Turns made by the code set activePage_ beforehand, so a difference here means that the
        // player swiped, which ends the automatic turns for this game.
        if (index != activePage_)
        {
            // Counted before activePage_ changes, so it names the task that the player leaves.
            TrackTaskExplore(index > activePage_ ? TaskExploreSwipeLeftAction : TaskExploreSwipeRightAction);
            (activePage_, autoRotationStoppedByUser_) = (index, true);
        }
        if (index >= visiblePages_.Count) return;
        var page = visiblePages_[index];
        headerIconImage.Art = page.Event.Picture();
        headerText.UpdateTextAndRefresh(page.Event.Header());
        // Both looks are set each time, so that the colour of the last event goes; an event of
        // another colour has neither.
        headerRoot.Set("berry", page.Event.Colour == "berry");
        headerRoot.Set("plum", page.Event.Colour == "plum");
        UpdateTaskDots(page);
        TrackVisibleTaskImpression();
    }

    /// <summary>One for each task of the event.</summary>
    private void UpdateTaskDots(HudPage active)
    {
        // With pages A1, A2 and B1, the active A2 gives two dots with the second lit, and B1 gives
        // one.
        var group = visiblePages_.FindAll(page => page.Event == active.Event);
        taskDotsView.SetUp(group.Count, group.IndexOf(active));
    }

    internal void OpenActiveTaskPopup(HudPage page)
    {
        // A tap shows that the player has found the tray, so the automatic turns end even if the
        // offline popup comes instead of the event.
        autoRotationStoppedByUser_ = true;
        TrackTaskExplore(TaskExploreTapAction);
        SoundManager.Instance.PlayClickSound();
        if (!Utils.CheckAndShowOfflinePopup()) page.Event.Open();
    }

    // What is counted

    private const string tracking_k = "in_game_event_task", InGameToasterStatClass = "toaster_in_gamescene", GameSceneStatClass = "Gamescene", TaskExploreGameSceneStatClass = "task_explore_gamescene", TaskCompletionStatClass = "Task_Completion";
    private const string TaskExploreTapAction = "Tap", TaskExploreSwipeLeftAction = "Swipe left", TaskExploreSwipeRightAction = "Swipe right";

    /// <summary>Once for each time that it comes into sight.</summary>
    private void TrackVisibleTaskImpression()
    {
        // A page that is set while the tray is hidden or still coming in hasn't been seen yet, so
        // it isn't counted.
        if (!TrayPanel.Object.ActiveSelf || isEntranceAnimating_ || activePage_ >= visiblePages_.Count) return;
        var page = visiblePages_[activePage_];
        // Only a change of task counts: A, A, B, A is counted three times.
        if (page.TaskKey == lastTrackedTaskId_) return;
        lastTrackedTaskId_ = page.TaskKey;
        Track("tooltip", activePage_ + 1, page, InGameToasterStatClass, page.Task.TaskId);
    }

    private static void TrackTaskProgressShown(HudPage page) => Track("events", 1, page, "Task_Progress", GameSceneStatClass, page.Task.TaskId);
    private static void TrackTaskCompletionShown(HudPage page) => Track("events", 1, page, TaskCompletionStatClass, GameSceneStatClass, page.Task.TaskId);

    private void TrackTaskExplore(string action)
    {
        if (activePage_ < visiblePages_.Count) Track("button", activePage_ + 1, visiblePages_[activePage_], TaskExploreGameSceneStatClass, action, visiblePages_[activePage_].Task.TaskId);
    }

    private static void Track(string counter, int count, HudPage page, string what, string family, string genus = "")
    {
        TW.StatsController.CountV2(counter, count, tracking_k, page.Event.Name, what, family, genus);
        // Daily events are logged a second time under their own prefix. A completion becomes
        // daily_challenges_Task_Complete_visible, while other names go in unchanged, as in
        // daily_challenges_Task_Progress.
        if (page.Event.IsDaily) TWLogger.LogAnalyticsEvent("daily_challenges_" + (what == TaskCompletionStatClass ? "Task_Complete_visible" : what));
    }
}
