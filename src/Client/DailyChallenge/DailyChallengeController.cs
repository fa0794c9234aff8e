/*
 * Holds the day's tasks and passes each change on through Changed. Whole answers from login,
 * Refresh or a collected reward come in through Take, which replaces Data; single steps come
 * through OnProgress, which alters a task in place. Time left is worked out from the moment of the
 * last Take, and once it has run out, a scheduled check asks the server for new tasks. The lobby
 * entries and the in-game event below read the same instance and keep no state of their own.
 */
namespace Duzu;

/// <summary>The player's tasks of the day, as the server has last told them.</summary>
public sealed class DailyChallengeController : AbstractController<DailyChallengeController>
{
    /// <summary>Seconds between two looks at the clock.</summary>
    private const float Beat = 5;

    /// <summary>
    /// Local milliseconds at which Data was taken. The server tells spans, not moments, so this
    /// must be set together with Data.
    /// </summary>
    private long toldAt_;
    /// <summary>
    /// True while Follow waits, so that the next beat doesn't send a second request.
    /// </summary>
    private bool isAsking_;
    /// <summary>What the tasks had reached when the last game began.</summary>
    private (int Task, int Progress)[] beforeGame_ = [];

    public DailyChallengeData Data { get; private set; } = new();
    public event Action? Changed;

    protected override void Initialize()
    {
        Schedule(FollowTime, 1, Beat);
        GameController.Instance.GameStarted += OnGameStarted;
    }

    protected override void OnDestroyed()
    {
        // At teardown the games may already be gone, so they are looked up without being required.
        if (GameController.NullableInstance is { } games) games.GameStarted -= OnGameStarted;
        base.OnDestroyed();
    }

    /// <summary>
    /// Numbers are copied out, because OnProgress changes the tasks themselves. The id goes with
    /// them, so that a task exchanged meanwhile isn't compared with its predecessor.
    /// </summary>
    private void OnGameStarted(Game? game) => beforeGame_ = [.. Data.tasks.Select(task => (task.taskID, task.progress))];

    /// <summary>The tasks that the last game has brought further, and how much.</summary>
    public IEnumerable<(int Bucket, ChallengeTask Task, int Added)> AddedByGame =>
        from task in Data.tasks.Take(beforeGame_.Length).Index()
        let before = beforeGame_[task.Index]
        where before.Task == task.Item.taskID && task.Item.progress > before.Progress
        select (task.Index, task.Item, task.Item.progress - before.Progress);

    /// <summary>
    /// Data and its time change before Changed is told, so listeners that read SecondsLeft already
    /// get the new day.
    /// </summary>
    public void Take(DailyChallengeData data)
    {
        (Data, toldAt_) = (data, Utils.MillisecondsNow());
        // Whoever hasn't done these knows what there is to do.
        _TWSDK.NotificationHelper.Remind("daily_challenge_notification", "DAILY_CHALLENGES_TOKEN", "DAILY_NEWS", HasData && IsDone ? _TWSDK.NotificationHelper.UntilPolite(SecondsLeft) : 0, "daily_challenge");
        Log.Tell(Changed);
    }

    /// <summary>
    /// Ask this along with IsDone: with no tasks and no chest ready, IsDone is true as well,
    /// because All holds for an empty list.
    /// </summary>
    public bool HasData => Data.tasks.Length > 0;
    /// <summary>
    /// Two ready tasks and a ready chest make 3.
    /// </summary>
    public int ReadyCount => Data.tasks.Count(task => task.IsReady) + (Data.milestone.IsReady ? 1 : 0);
    /// <summary>Of today nothing is left to do or to collect.</summary>
    public bool IsDone => ReadyCount == 0 && Data.tasks.All(task => task.hasCollected);

    /// <summary>
    /// Told 90,000 ms, with 30,500 ms gone since, 59,500 remain, which gives 59 seconds. A span
    /// that has passed gives 0, not a negative number.
    /// </summary>
    private long Left(long told) => Math.Max(0, told - (Utils.MillisecondsNow() - toldAt_)) / 1000;
    public long SecondsLeft => Left(Data.endTimeDiff);
    public long SecondsUntilReset => Left(Data.progressResetTimeDiff);

    public async Task Refresh()
    {
        // Without a successful answer the old Data stays and Changed isn't told.
        if (await Server.Call<DailyChallengeAnswer>("/user/getDailyChallengeData") is { Success: true } answer) Take(answer.Payload!.dailyChallengeData);
    }

    /// <summary>The next day begins.</summary>
    private void FollowTime()
    {
        // If the request fails, SecondsLeft is still 0 and the next beat tries again.
        if (HasData && SecondsLeft == 0 && !isAsking_ && !NetworkController.Instance.IsUserOffline()) Log.Watch(Follow());
    }

    private async Task Follow()
    {
        isAsking_ = true;
        try { await Refresh(); }
        finally { isAsking_ = false; }
    }

    internal void OnProgress(ChallengeNews news)
    {
        // The same news can come through the table and through the router, so it counts only if it
        // goes beyond what is known: at 3, another 3 is dropped and a 5 is taken. News for an
        // empty place or for a task since exchanged is dropped, too.
        if (Data.tasks.ElementAtOrDefault(news.bucket_id) is not { } task || task.taskID != news.task_id || task.progress >= news.progress) return;
        var before = task.progress;
        task.progress = news.progress;
        Log.Tell(Changed);
        // Each step would be too much: the quest tells of them, too.
        if (task.IsReady) PlayedTask.ShowProgress(task, before, task.stars);
    }
}

public static partial class LoginSteps
{
    public static readonly bool DailyChallenge = Told<DailyChallengeData>("dailyChallengeData", data => DailyChallengeController.Instance.Take(data));
    public static readonly bool DailyChallengeAtTable = Settled.Add(_ =>
        GameController.Instance.FeatureData.Register(new TaskNews<ChallengeNews>(ChallengeNews.Key, news => DailyChallengeController.Instance.OnProgress(news))));
}

public static partial class RouterMessages
{
    public static readonly bool DailyChallenge = Hear<ChallengeNews>(news => DailyChallengeController.Instance.OnProgress(news));
}

public static partial class LobbyEntries
{
    private static DailyChallengeController Challenge => DailyChallengeController.Instance;

    /// <summary>
    /// Gives way to DailyChallengeDone as soon as IsDone holds, so the two are not shown together.
    /// The name of the news is built from now plus the time left, that is from the day's end, so it
    /// doesn't move on with the clock: 150,000 + 50,000 and, an hour later, 153,600 + 46,400 both
    /// make 200,000.
    /// </summary>
    public static readonly LobbyEntry DailyChallenge = new()
    {
        Name = "daily_challenge", Place = LobbyPlace.Event, Priority = 10, Colour = "teal", Picture = "Art/daily-challenge", Token = "DAILY_CHALLENGES_TOKEN",
        IsThere = () => Challenge.HasData && !Challenge.IsDone, Badge = () => Challenge.ReadyCount, SecondsLeft = () => Challenge.SecondsLeft, Open = OpenChallenge,
        News = () => Challenge.Data.tasks.All(task => task.progress == 0) ? new($"daily_challenge_{(Utils.SecondsNow() + Challenge.SecondsLeft) / 86_400}", "DAILY_NEWS") : null,
    };

    /// <summary>Whoever has done all of today leaves the place to others.</summary>
    public static readonly LobbyEntry DailyChallengeDone = new()
    {
        Name = "daily_challenge_done", Place = LobbyPlace.Hub, Picture = "Art/daily-challenge", Token = "DAILY_CHALLENGES_TOKEN",
        IsThere = () => Challenge.HasData && Challenge.IsDone, Note = () => LanguageManager.Instance.GetText("DAILY_NEW_IN", new Dictionary<string, string> { ["TIME"] = Utils.FormatOneTime(Challenge.SecondsLeft) }), Open = OpenChallenge,
    };

    /// <summary>
    /// Stands in while there are no tasks and the server has named a level that unlocks them.
    /// </summary>
    public static readonly LobbyEntry LockedChallenge = Locked("daily_challenge", "Art/daily-challenge", "DAILY_CHALLENGES_TOKEN", () => Challenge.Data.levelToUnlock, () => Challenge is { HasData: false, Data.levelToUnlock: > 0 });

    private static void OpenChallenge() => ActionShowPopup.Create(POPUPS.DAILY_CHALLENGE_POPUP).RunAction();
}

public static partial class InGameEvents
{
    private static DailyChallengeController Challenge => DailyChallengeController.Instance;

    /// <summary>
    /// The place goes into each task's key, so that two tasks with the same id stay apart.
    /// </summary>
    public static readonly InGameEvent DailyChallenge = new()
    {
        Name = "daily_challenge", Picture = () => "Art/daily-challenge", Token = () => "DAILY_CHALLENGES_TOKEN", Priority = 3, IsThere = () => Challenge.HasData, ReadyCount = () => Challenge.ReadyCount,
        Tasks = () => Challenge.Data.tasks.Select((task, i) => ($"{i}.{task.taskID}", (EventTask)task)), Points = task => ("Art/star", ((ChallengeTask)task).stars),
        Open = () => ActionShowPopup.Create(POPUPS.DAILY_CHALLENGE_POPUP).RunAction(),
    };
}
