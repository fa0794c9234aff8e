/*
 * Keeps the weekly quest and tells the rest of the game about it. A new event comes in through
 * Take, be it from login, Refresh or a granted reward; Take replaces the old one, notes the time
 * and then tells the listeners. Times in the event count from that moment, so they are read
 * through Left. During a game OnTaskProgress raises single tasks in place, and FollowTime asks the
 * server again once the clock has overtaken what was told. The partial classes at the end hook the
 * quest into login, lobby and table.
 */
namespace Duzu;

public enum QuestEventState
{
    /// <summary>
    /// No quest has been told yet, or there is no current user.
    /// </summary>
    UNDEFINED = 0,
    /// <summary>The player's level is too low.</summary>
    NOT_ELIGIBLE = 1,
    /// <summary>
    /// Announced, but its start is still ahead.
    /// </summary>
    PROMOTION_STAGE = 2,
    /// <summary>It runs, and the player hasn't set out yet.</summary>
    SHOW_FIRST_UNLOCK = 3,
    EVENT_STARTED = 4,
    EVENT_END = 5,
}

/// <summary>
/// LOCKED still waits for its time; NOT_COMPLETED is past its time and closed all the same.
/// </summary>
public enum MilestoneState { UNDEFINED = 0, LOCKED = 1, COMPLETED = 2, CURRENT = 3, NOT_COMPLETED = 4 }

/// <summary>How much further the last game has brought a task.</summary>
public readonly record struct QuestGain(int MilestoneId, int TaskId, EventTask Task, int Added);

/// <summary>The quest of the week, as the server has last told it.</summary>
public sealed class QuestController : AbstractController<QuestController>
{
    /// <summary>Seconds between two looks at the clock.</summary>
    private const float Beat = 5;
    private const long Day = 86_400_000;

    /// <summary>
    /// Set together with Event, because Left measures every told time from here.
    /// </summary>
    private long toldAt_;
    private bool isAsking_;
    /// <summary>What all tasks had reached when the last game began.</summary>
    private (string Quest, int[][] Progress) beforeGame_ = ("", []);
    /// <summary>
    /// The answer to collecting holds a quest as well, which goes through Take like any other.
    /// </summary>
    private readonly LeftRewards<QuestAnswer> left_ = new("/user/collectQuestEndReward", answer => Instance.Take(answer.quest));

    public DuzuEvent Event { get; private set; } = new();
    public event Action? Changed;

    protected override void Initialize()
    {
        Schedule(FollowTime, 1, Beat);
        GameController.Instance.GameStarted += OnGameStarted;
    }

    protected override void OnDestroyed()
    {
        if (GameController.NullableInstance is { } games) games.GameStarted -= OnGameStarted;
        base.OnDestroyed();
    }

    /// <summary>
    /// The numbers are copied and not the tasks, since OnTaskProgress changes those in place. The
    /// id lets AddedByGame see whether they still belong to the current quest.
    /// </summary>
    public void OnGameStarted(Game? game) => beforeGame_ = (Event.id, [.. Event.milestones.Select(milestone => milestone.tasks.Select(task => task.progress).ToArray())]);

    /// <summary>
    /// A task at 3 before the game and at 5 now gives Added 2. Tasks are matched by position, so
    /// after a change of quest there is nothing to compare.
    /// </summary>
    public IEnumerable<QuestGain> AddedByGame => beforeGame_.Quest != Event.id ? [] :
        from milestone in Event.milestones.Index()
        from task in milestone.Item.tasks.Index()
        let added = task.Item.progress - beforeGame_.Progress[milestone.Index][task.Index]
        where added > 0
        select new QuestGain(milestone.Index + 1, task.Index + 1, task.Item, added);

    public void Take(DuzuEvent quest)
    {
        // ShowGame compares this with the new event further down.
        var before = Event;
        (Event, toldAt_) = (quest, Utils.MillisecondsNow());
        // The function holds on to this one quest, so each Take has to set it anew.
        AssetController.Instance.ItemsForQuest = kind => [.. quest.milestones.SelectMany(milestone => TokkaraPassReward.DeserializeBulk(milestone.reward)).Where(reward => $"{reward.type}" == kind).Select(reward => reward.GetId())];
        ShowGame(before);
        left_.Offer(quest.left, "QUEST_LEFT_FOR_YOU");
        PaymentController.Instance.AddNewProduct(new() { packs = [new() { pkg_id = QuestPacks.Pass, price = [quest.passPrice], image = "Art/crown", description_text = LanguageManager.Instance.GetText("QUEST_PASS") }] });
        Remind();
        // Listeners come after Event and toldAt_ are set, so what they read is already the new
        // state.
        Log.Tell(Changed);
        StoreController.Instance.Tell();
    }

    /// <summary>While the game is in the background: of what waits a day later, or else of the next milestone when it opens; and a day before the end as long as there is something to do.</summary>
    private void Remind()
    {
        // In any other state both reminders get a time of 0, and the milestones aren't looked at.
        var isOn = GetEventState() == QuestEventState.EVENT_STARTED;
        var (waits, left) = !isOn ? ("", 0)
            : ReadyCount > 0 ? ("QUEST_REMIND_READY", Day)
            : Event.CurrentMilestone is { HasCompletedAllTasks: false } ? ("QUEST_REMIND_TASKS", Day)
            : Array.Find(Event.milestones, milestone => !milestone.isAvailable) is { } next ? ("QUEST_REMIND_OPEN", next.opensIn) : ("", 0);
        // Take has just run, so opensIn still holds as told. A reminder that wouldn't come before
        // the end gets 0: with 10 hours left, one a day later is dropped.
        _TWSDK.NotificationHelper.Remind("in_event_reminder_notification", Event.name, waits, left < Left(Event.endsIn) ? left : 0, "quest");
        // This call is given seconds, the one above milliseconds.
        _TWSDK.NotificationHelper.RemindOfLastDay("event_end_reminder_notification", Event.name, isOn && !Event.milestones[^1].HasCompletedAllTasks ? Event.endsIn / 1000 : 0, "quest");
    }

    /// <summary>Milliseconds that are left of a time in what was told; below 0 when it has passed.</summary>
    public long Left(long told) => told - (Utils.MillisecondsNow() - toldAt_);
    /// <summary>
    /// Counts to the start while that is ahead, then to the end, and stops at 0. A start told as
    /// 60,000 and 15 seconds old gives 45.
    /// </summary>
    public long SecondsLeft => Math.Max(0, Left(Event.startsIn) > 0 ? Left(Event.startsIn) : Left(Event.endsIn)) / 1000;

    /// <summary>
    /// The order decides: the level goes before the times, so a player below it gets NOT_ELIGIBLE
    /// even after the end.
    /// </summary>
    public QuestEventState GetEventState() =>
        Event.id.Length == 0 || UserController.GetCurrentUser() is not { } user ? QuestEventState.UNDEFINED
        : user.Level < Event.levelToUnlock ? QuestEventState.NOT_ELIGIBLE
        : Left(Event.startsIn) > 0 ? QuestEventState.PROMOTION_STAGE
        : Left(Event.endsIn) <= 0 ? QuestEventState.EVENT_END
        : Event.hasUnlocked ? QuestEventState.EVENT_STARTED : QuestEventState.SHOW_FIRST_UNLOCK;

    /// <summary>
    /// Tasks go first: with all of them done it is COMPLETED, whether open or not.
    /// </summary>
    public MilestoneState GetMilestoneState(int id) => Event.milestones[id - 1] switch
    {
        { HasCompletedAllTasks: true } => MilestoneState.COMPLETED,
        { isAvailable: true } => MilestoneState.CURRENT,
        var milestone => Left(milestone.opensIn) > 0 ? MilestoneState.LOCKED : MilestoneState.NOT_COMPLETED,
    };

    /// <summary>Where there is something to collect, or else to do; before the player sets out, the last one with all that it promises.</summary>
    public int GetLowestUncollectedMilestone()
    {
        if (!Event.hasUnlocked) return Event.milestones.Length;
        var ready = Array.FindIndex(Event.milestones, milestone => milestone.HasUncollectedRewards);
        // A reward waiting at index 2 gives milestone 3. With nothing ready and no current
        // milestone LastIndexOf gives -1, which is raised to 0 and so gives milestone 1.
        return 1 + (ready >= 0 ? ready : Math.Max(0, Array.LastIndexOf(Event.milestones, Event.CurrentMilestone)));
    }

    public int ReadyCount => Event.milestones.Sum(milestone => milestone.UncollectedRewards.Count());

    public async Task Refresh()
    {
        // An unsuccessful answer leaves the last quest standing.
        if (await Server.Call<QuestAnswer>("/user/quest") is { Success: true } answer) Take(answer.Payload!.quest);
    }

    /// <summary>A milestone opens, or the next quest is announced.</summary>
    private void FollowTime()
    {
        // One request at a time. If the quest is still behind after an answer, the next beat asks
        // again.
        if (!isAsking_ && IsBehind && !NetworkController.Instance.IsUserOffline()) Log.Watch(Follow());
    }

    /// <summary>
    /// Behind means that the quest is over, that it runs without a current milestone, or that the
    /// current one is done and the next is due: an opensIn of 60,000 told 61 seconds ago leaves
    /// -1,000.
    /// </summary>
    private bool IsBehind => GetEventState() == QuestEventState.EVENT_END
        || GetEventState() == QuestEventState.EVENT_STARTED && (Event.CurrentMilestone is not { } current || current.HasCompletedAllTasks && Array.Find(Event.milestones, milestone => !milestone.isAvailable) is { } next && Left(next.opensIn) <= 0);

    private async Task Follow()
    {
        isAsking_ = true;
        // Without the finally, one failed request would leave the flag set and stop all later
        // ones.
        try { await Refresh(); }
        finally { isAsking_ = false; }
    }

    /// <summary>During a game tasks come further one by one.</summary>
    internal void OnTaskProgress(QuestTaskNews news)
    {
        // News of another quest, with numbers out of range or without a gain is dropped: at 4,
        // news of 3 or 4 changes nothing.
        if (news.event_id != Event.id || Event.milestones.ElementAtOrDefault(news.mile_id - 1)?.tasks.ElementAtOrDefault(news.task_id - 1) is not { } task || task.progress >= news.progress) return;
        var before = task.progress;
        // Changed in place, so rows that hold this task see the new number too.
        task.progress = news.progress;
        Log.Tell(Changed);
        PlayedTask.ShowProgress(task, before, task.progress - before);
    }

    /// <summary>What a game counts as a whole is known after it.</summary>
    private void ShowGame(DuzuEvent before)
    {
        // The result has a card for it.
        if (before.id != Event.id || PopupController.Instance.IsActive(POPUPS.QUEST_POPUP) || ResultPopups.IsShown) return;
        // The ids are equal here, so old and new tasks are paired by position. Progress on deeds
        // other than Play and Win is passed over.
        foreach (var (was, now) in before.milestones.SelectMany(milestone => milestone.tasks).Zip(Event.milestones.SelectMany(milestone => milestone.tasks)))
            if (now.deed is QuestDeed.Play or QuestDeed.Win && now.progress > was.progress) PlayedTask.ShowProgress(now, was.progress, now.progress - was.progress);
    }
}

public static partial class LoginSteps
{
    public static readonly bool Quest = Told<DuzuEvent>("quest", quest => QuestController.Instance.Take(quest));
    public static readonly bool QuestAtTable = Settled.Add(_ =>
        GameController.Instance.FeatureData.Register(new TaskNews<QuestTaskNews>(QuestTaskNews.Key, news => QuestController.Instance.OnTaskProgress(news))));
}

public static partial class LobbyEntries
{
    private static QuestController Quest => QuestController.Instance;
    private static bool HasQuest(params QuestEventState[] states) => states.Contains(Quest.GetEventState());

    /// <summary>
    /// NOT_ELIGIBLE is left to LockedQuest, so the two entries are never there together.
    /// </summary>
    public static readonly LobbyEntry WeeklyQuest = new()
    {
        Name = "quest", Place = LobbyPlace.Event, Priority = 10, Colour = "teal", Picture = "Art/quest-scroll", Token = "QUEST_TITLE",
        IsThere = () => HasQuest(QuestEventState.PROMOTION_STAGE, QuestEventState.SHOW_FIRST_UNLOCK, QuestEventState.EVENT_STARTED),
        Badge = () => Quest.ReadyCount, Feature = DuzuFeature.QUEST_EVENT, SecondsLeft = () => Quest.SecondsLeft,
        News = () => HasQuest(QuestEventState.SHOW_FIRST_UNLOCK) ? new($"quest_{Quest.Event.id}", "QUEST_NEWS") { SecondsLeft = () => Quest.SecondsLeft } : null,
        Open = () => ActionShowPopup.Create(POPUPS.QUEST_POPUP).RunAction(),
    };

    public static readonly LobbyEntry LockedQuest = Locked("quest", "Art/quest-scroll", "QUEST_TITLE", () => Quest.Event.levelToUnlock, () => HasQuest(QuestEventState.NOT_ELIGIBLE));
}

public static partial class InGameEvents
{
    private static QuestController Quest => QuestController.Instance;

    /// <summary>
    /// The keys of the tasks count from 0, unlike the numbers in QuestGain: the first task of the
    /// second milestone ends in ".1.0".
    /// </summary>
    public static readonly InGameEvent WeeklyQuest = new()
    {
        Name = "quest", Picture = () => "Art/quest-scroll", Header = () => LanguageManager.Instance.GetText("QUEST_TITLE"), Colour = "berry", Priority = 2, IsThere = () => Quest.GetEventState() == QuestEventState.EVENT_STARTED,
        Tasks = () => Quest.Event.CurrentMilestone is { } current ? current.tasks.Select((task, i) => PlayedTask.StatusOf($"{Quest.Event.id}.{Array.IndexOf(Quest.Event.milestones, current)}.{i}", task)) : [],
        Open = () => ActionShowPopup.Create(POPUPS.QUEST_POPUP).RunAction(),
    };
}
