using System.Collections;
using System.Numerics;

namespace Duzu;

public partial class ComponentHolder
{
    [Bound] public InGameEventTaskTrayView TaskTray = null!;
}

/// <summary>A task that the game in progress can fill.</summary>
public readonly record struct HudPage(InGameEvent Event, InGameEventTaskStatusData Task)
{
    public string Key { get; } = $"{Event.Name}:{Task.TaskId}";
}

/// <summary>
/// Shows at an online table how the player's tasks move on: by itself those that do, one after the other, and the rest when it's turned.
/// It makes way for whatever else opens there.
/// </summary>
public sealed partial class InGameEventTaskTrayView : Component
{
    private const int MaxTaskDots = 3;
    /// <summary>Between two looks at the tasks.</summary>
    private const float Beat = .2f;
    /// <summary>At first it turns by itself a few times, to show that there is more.</summary>
    private const float AutoRotateInterval = 4;
    private const int AutoRotateMaxTransitions = 2;
    private const float GainSize = 60;

    [Bound] private Looks HeaderLook = null!;
    [Bound] private Picture EventIcon = null!;
    [Bound] private Label HeaderText = null!;
    [Bound] private BannerScrollSnap Pages = null!;
    [Bound] private BannerPaginationIndicator Dots = null!;
    [Bound] private ParticleEmitter Sparks = null!;

    private readonly List<HudPage> pages_ = [];
    /// <summary>How far each task of this game has been shown.</summary>
    private readonly Dictionary<string, int> shown_ = [];
    private string game_ = "";
    private int turnsLeft_, page_;
    private Routine? follow_;

    /// <summary>A game in which tasks are told here and nowhere else.</summary>
    public static bool TellsTasks => Game != null;

    private static Game? Game => GameController.Instance.Game is { IsOfflineGame: false, IsGameOver: false, MyIndex: >= 0 } game && game.IsActive() ? game : null;

    protected override void OnCreated()
    {
        holder_ = Object.GetComponentInParent<ComponentHolder>()!;
        Pages.Fill = (index, cell) => cell.GetComponent<InGameEventTaskStatusView>()!.Render(pages_[index], shown_[pages_[index].Key]);
        Pages.SelectionPageChangedEvent += OnPageChanged;
    }

    protected override void OnEnabled()
    {
        BoardIntroItemController.Instance.Gone += OnItemTaken;
        Schedule(Refresh, 0, Beat);
    }

    protected override void OnDisabled()
    {
        BoardIntroItemController.Instance.Gone -= OnItemTaken;
        CancelAll();
        SetVisible(false);
    }

    private void Refresh()
    {
        if (Game is { } game) RefreshVisiblePages(game);
        else pages_.Clear();
        SetVisible(pages_.Count > 0 && MayShow);
        if (TrayPanel.Object.ActiveSelf && follow_ is not { IsDone: false } && FindMoved() >= 0) follow_ = StartRoutine(FollowTasks());
    }

    /// <summary>What is done before the game begins isn't shown; what it completes stays.</summary>
    private void RefreshVisiblePages(Game game)
    {
        if (game.InstanceId != game_)
        {
            (game_, turnsLeft_) = (game.InstanceId, AutoRotateMaxTransitions);
            shown_.Clear();
            pages_.Clear();
        }
        var pages = InGameEvents.Running.SelectMany(row => row.Tasks().Select(task => new HudPage(row, task)).Where(page => !page.Task.IsCompleted || shown_.ContainsKey(page.Key)).Take(MaxTaskDots)).ToArray();
        foreach (var page in pages) shown_.TryAdd(page.Key, page.Task.CurrentProgress);
        var isSame = pages.Select(page => page.Key).SequenceEqual(pages_.Select(page => page.Key));
        var active = pages_.ElementAtOrDefault(page_).Key;
        pages_.Clear();
        pages_.AddRange(pages);
        if (isSame) return;
        Pages.PageCount = pages_.Count;
        GoTo(Math.Max(0, pages_.FindIndex(page => page.Key == active)), atOnce: true);
        if (pages_.Count > 0) OnPageChanged(page_);
    }

    private int FindMoved() => pages_.FindIndex(page => page.Task.CurrentProgress != shown_[page.Key]);

    /// <summary>Turns to each task that has moved on, and lets its bar grow.</summary>
    private IEnumerator FollowTasks()
    {
        while (FindMoved() is >= 0 and var moved)
        {
            GoTo(moved);
            yield return Wait.Until(() => !Pages.IsMoving);
            if (moved >= pages_.Count) continue;
            var (page, before) = (pages_[moved], shown_[pages_[moved].Key]);
            shown_[page.Key] = page.Task.CurrentProgress;
            if (Pages.Visible.FirstOrDefault(cell => cell.Page == moved).Cell?.GetComponent<InGameEventTaskStatusView>() is not { } card) continue;
            if (page.Event.Gain is { } gain && page.Task.CurrentProgress > before) yield return CoinFlight.Start(holder_.WorldCanvas, gain(), holder_.PlayerController.playerComponents_[0].ProfilePicComponent.Frame.Position, EventIcon.Frame, page.Task.CurrentProgress - before, GainSize);
            Track("events", 1, page, "Task_Progress", "Gamescene", page.Task.TaskId);
            yield return card.PlayProgressAnimation(page, before);
            if (!page.Task.IsCompleted || before >= page.Task.TargetProgress) continue;
            Track("events", 1, page, "Task_Completion", "Gamescene", page.Task.TaskId);
            SoundManager.Instance.PlaySound(SOUNDS.EVENT_MILESTONE_REWARD_GRANT, SOUNDPOOL.COMMON);
            Sparks.Burst();
            yield return card.PlayTickAnimation();
        }
    }

    private void GoTo(int page, bool atOnce = false)
    {
        page_ = page;
        Pages.GoToScreen(page, atOnce);
    }

    private void AutoRotate()
    {
        if (turnsLeft_ == 0 || pages_.Count < 2 || follow_ is { IsDone: false } || Pages.IsMoving) return;
        turnsLeft_--;
        GoTo((page_ + 1) % pages_.Count);
    }

    private void OnPageChanged(int index)
    {
        if (index != page_)
        {
            TrackTaskExplore(index > page_ ? "Swipe left" : "Swipe right");
            (page_, turnsLeft_) = (index, 0);
        }
        if (index >= pages_.Count) return;
        var page = pages_[index];
        EventIcon.Art = page.Event.Picture();
        HeaderText.UpdateTextAndRefresh(page.Event.Header());
        HeaderLook.Set("berry", page.Event.Colour == "berry");
        HeaderLook.Set("plum", page.Event.Colour == "plum");
        var group = pages_.FindAll(other => other.Event == page.Event);
        (Dots.Count, Dots.Page) = (group.Count, group.IndexOf(page));
        if (TrayPanel.Object.ActiveSelf) Track("tooltip", index + 1, page, "toaster_in_gamescene", page.Task.TaskId);
    }

    internal void OnTap(HudPage page)
    {
        turnsLeft_ = 0;
        TrackTaskExplore("Tap");
        SoundManager.Instance.PlayClickSound();
        if (!Utils.CheckAndShowOfflinePopup()) page.Event.Open();
    }

    private void TrackTaskExplore(string action)
    {
        if (page_ < pages_.Count) Track("button", page_ + 1, pages_[page_], "task_explore_gamescene", action, pages_[page_].Task.TaskId);
    }

    private static void Track(string counter, int count, HudPage page, string what, string family, string genus = "") => TW.StatsController.CountV2(counter, count, "in_game_event_task", page.Event.Name, what, family, genus);
}
