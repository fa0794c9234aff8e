using System.Globalization;

namespace Duzu;

/// <summary>The player's tasks of the day, as the server has last told them.</summary>
public sealed class DailyChallengeController : AbstractController<DailyChallengeController>
{
    public const string PopupSourceLobby = "lobby", PopupSourceEventHub = "event_hub", PopupSourceResultScreen = "result_screen",
        PopupSourceGameScene = "gamescene";

    private const string Clips = AdsController.RewardedPlacements.DAILY_CHALLENGE;

    private long toldAt_;
    private bool fetchInProgress_;
    private string popupTrackingSource_ = PopupSourceLobby;
    /// <summary>The places of tasks that aren't as the server has them: their cards offer to ask again.</summary>
    private readonly HashSet<int> failedBuckets_ = [];

    public DailyChallengeData Data { get; private set; } = new();
    public News Changed { get; } = new();

    protected override void Initialize()
    {
        // The next day begins, the points begin anew, or a reward has brought the level that opens it.
        _ = new Renewal(this, () => HasDailyChallengeData ? GetRefreshEndTime() <= 0 || HasProgressResetWindow && GetProgressResetLeft() <= 0
            : Variant > 1 && UserController.GetCurrentUser()?.Level >= Data.unlockLevel, FetchDailyChallengeData);
        Follow(GameController.Instance.GameStarted, OnGameStarted);
        Follow(GameController.Instance.GameStartMissed, OnGameStarted);
        Follow(LanguageManager.OnLanguageSet, Tell);
    }

    private static void OnGameStarted(Game? game) =>
        DuzuCache.challengesBeforeGame = string.Join(' ', Instance.Data.tasks.Select(task => $"{task.taskID}:{task.Progress}"));

    /// <summary>The tasks that the last game has brought further, and how much.</summary>
    public IEnumerable<(DailyChallengeData.Task Task, int Added)> AddedByGame =>
        from before in DuzuCache.challengesBeforeGame.Split(' ', StringSplitOptions.RemoveEmptyEntries)
        let progress = int.Parse(before.Split(':')[1], CultureInfo.InvariantCulture)
        let task = Data.tasks.FirstOrDefault(task => before.StartsWith($"{task.taskID}:", StringComparison.Ordinal))
        where task?.Progress > progress
        select (task, task.Progress - progress);

    public bool HasDailyChallengeData => Data.HasData;
    private static int Variant => ExperimentController.Variant(ExperimentNames.DUZU_DAILY_CHALLENGES);
    public bool IsLocked => !HasDailyChallengeData && Variant > 1 && UserController.GetCurrentUser()?.Level < Data.unlockLevel;
    public bool IsAdsEligible() => ExperimentController.Variant(ExperimentNames.DUZU_ADS_DAILY_CHALLENGES) > 1;

    public int ReadyCount => Data.tasks.Count(task => task.IsReady) + (Data.milestone.collect ? 1 : 0);
    /// <summary>Whether nothing of today is left to do or to collect.</summary>
    public bool IsDone => !HasCollectableReward() && !HasIncompleteDailyChallengeTask();
    private bool HasIncompleteDailyChallengeTask() => Data.tasks.Any(task => !task.isCompleted);
    public bool HasCollectableReward() => ReadyCount > 0;
    public bool ShouldShowInGameScene => Data is { HasData: true, showInGameScene: true };
    public bool ShouldShowInEventHub => Data is { HasData: true, showInEventHub: true };
    /// <summary>Whether a game's result shows the challenges below it: only while a task is still to be done.</summary>
    public bool ShouldShowResultPopupEvent => ShouldShowInEventHub && HasIncompleteDailyChallengeTask();
    /// <summary>Whether a clip may come before the next game.</summary>
    public bool ShouldShowNextGameAdFromDcResultCta => !Data.HasData || Data.showNextGameAdFromDcResultCta;
    public bool IsAdAvailable => AdsController.Instance.IsVideoAvailable(Clips);
    public EventMileStoneMetaForView GetEventHubCardProgress() => new(Data.milestone.Points, Data.milestone.Needed)
    {
        Next = Data.milestone.Shown.Level + 1, rewardAvaliable = HasCollectableReward(),
    };
    public bool HasFailed(int bucket) => failedBuckets_.Contains(bucket);

    private long Left(long told) => Math.Max(0, told - (Utils.MillisecondsNow() - toldAt_)) / 1000;
    public long GetRefreshEndTime() => Left(Data.endTimeDiff);
    public bool HasProgressResetWindow => Data.progressResetTimeDiff > 0;
    public long GetProgressResetLeft() => Left(Data.progressResetTimeDiff);

    /// <summary>The rewards behind an id; none when the server hasn't described it.</summary>
    public List<TokkaraPassReward> ResolveRewardDefinition(string rewardId)
    {
        if (rewardId.Length == 0) return [];
        if (Data.rewardDefinitions.GetValueOrDefault(rewardId)?.reward is { IsObject: true } reward) return TokkaraPassReward.DeserializeBulk(reward);
        TWLogger.Log($"DC reward definition missing for id={rewardId}");
        return [];
    }

    public List<TokkaraPassReward> RewardsOf(DailyChallengeData.Task task) => task.taskRewardId.Length > 0 ? ResolveRewardDefinition(task.taskRewardId)
        : task.taskReward > 0 && Enum.TryParse<TokkaraPassReward.RewardType>(task.taskRewardType, out var money) ? [new(money, task.taskReward)] : [];

    public InGameEventTaskStatusData CreateDailyTaskStatusData(DailyChallengeData.Task task) => new()
    {
        TaskId = $"{task.taskID}", CurrentProgress = task.isCompleted ? task.Target : task.Progress, TargetProgress = task.Target,
        Icon = TaskIconCatalog.GetSprite(task.taskIconKey), Text = TaskNameFormatter.Choose(task.taskName), ShowInGameHud = task.showInGameHud,
        Rewards = [new("Art/star", $"{task.taskMilestone}"), .. RewardsOf(task).Take(1).Select(InGameEventTaskRewardData.Of)],
    };

    public string SetPopupTrackingSource(string source) => popupTrackingSource_ = source;
    public string GetPopupTrackingSource() => popupTrackingSource_;

    private void Tell() => Changed.Tell();

    /// <summary>Stores all tasks of a day.</summary>
    public void OnDailyChallengeResponse(DailyChallengeData data)
    {
        (Data, toldAt_) = (data, Utils.MillisecondsNow());
        failedBuckets_.Clear();
        // Only players who have done all of today are reminded of the next day.
        _TWSDK.NotificationHelper.QueueLocalNotification("DAILY_CHALLENGES_TOKEN", "DAILY_NEWS",
            HasDailyChallengeData && IsDone ? _TWSDK.NotificationHelper.UntilPolite(GetRefreshEndTime()) : 0,
            "daily_challenge_notification", "daily_challenge");
        Tell();
    }

    /// <summary>Whether tasks that the player has begun stay when a new day begins.</summary>
    public static bool KeepsBegunTasks => Variant > 2;
    /// <summary>Whether another task may come in place of this one at any moment.</summary>
    public bool IsLoading(DailyChallengeData.Task task) => fetchInProgress_ && GetRefreshEndTime() <= 0 && (task.isCompleted || !KeepsBegunTasks);

    public async Task FetchDailyChallengeData()
    {
        if (fetchInProgress_) return;
        fetchInProgress_ = true;
        Tell();
        var answer = await Server.Learn<DailyChallengeWithReceipt>("/user/getDailyChallengeData", unheard: InitFailureView);
        fetchInProgress_ = false;
        if (answer is { Success: true, Payload.dailyChallengeData: { HasData: true } day }) OnDailyChallengeResponse(day);
        else InitFailureView();
    }

    /// <summary>Makes the cards of all tasks offer to ask the server again.</summary>
    private void InitFailureView()
    {
        fetchInProgress_ = false;
        failedBuckets_.UnionWith(Enumerable.Range(0, Data.tasks.Length));
        Tell();
    }

    /// <summary>Makes a task's card offer to ask the server again, as the server has answered for another task than the card shows.</summary>
    private void InitFailureView(int bucketId, string exceptionMessage)
    {
        failedBuckets_.Add(bucketId);
        TWLogger.Log(exceptionMessage);
    }

    /// <summary>Stores new rewards for the day's tasks. A task for which the server names no reward has none any more.</summary>
    public void MergeRefreshRewardData(DailyChallengeRefreshData refresh)
    {
        Data.milestone.milestoneRewardId = refresh.milestone.milestoneRewardId;
        Data.milestone.milestoneLevel = refresh.milestone.milestoneLevel ?? Data.milestone.milestoneLevel;
        foreach (var (i, task) in Data.tasks.Index()) task.taskRewardId = refresh.tasks.ElementAtOrDefault(i)?.taskRewardId ?? "";
        Tell();
    }

    /// <summary>Updates the progress of tasks from the answer to a call that may count for them.</summary>
    public void OnTaskProgressionReceived(IEnumerable<DailyChallengeProgression> progression)
    {
        foreach (var entry in progression)
            if (entry.progress is [var done, var target, ..])
                UpdateTaskProgress(entry.bucketId, entry.taskId, PreserveLiveTaskProgress(entry.bucketId, done), target, entry.isCompleted);
        Tell();
    }

    /// <summary>The progress to show: during a game the table may have told more than the server's other answers.</summary>
    private int PreserveLiveTaskProgress(int bucketId, int progress) =>
        GameController.Instance.IsActive() ? Math.Max(progress, Data.tasks.ElementAtOrDefault(bucketId)?.Progress ?? 0) : progress;

    private void UpdateTaskProgress(int bucketId, int taskId, int progress, int target, bool isCompleted)
    {
        if (Data.tasks.ElementAtOrDefault(bucketId) is not { } task) return;
        if (task.taskID != taskId) InitFailureView(bucketId, $"Task Progression mismatched with Task ID. user={task.taskID} - server={taskId}");
        else (task.taskProgress, task.isCompleted) = ([progress, target], task.isCompleted || isCompleted);
    }

    /// <summary>Adds the steps that the running game has brought, by the task's id.</summary>
    public void OnInGameTaskProgressionReceived(IReadOnlyDictionary<int, int> added)
    {
        foreach (var (id, steps) in added)
            if (steps > 0 && Data.tasks.Index().FirstOrDefault(task => task.Item.taskID == id) is { Item: { IsReached: false, HasSteps: true } task } found)
            {
                var before = task.Progress;
                UpdateTaskProgress(found.Index, id, Math.Min(before + steps, task.Target), task.Target, task.isCompleted);
                // Each step would be too much: the quest tells of them, too.
                if (task.IsReady) PlayedTask.ShowProgress(CreateDailyTaskStatusData(task), before, task.taskMilestone);
            }
        Tell();
    }

    /// <param name="bucket">The place of the task that is done.</param>
    /// <param name="button">The button that was pressed.</param>
    /// <param name="from">Where the reward is seen.</param>
    /// <param name="taken">Called when the reward is collected, before views hear of it.</param>
    public async Task CollectTaskReward(int bucket, Button button, Frame from, Action taken)
    {
        var task = Data.tasks[bucket];
        if (!task.IsReady || !NetworkController.Instance.CheckForOnlineAndShowPopup("dailyChallengeTaskCollect")) return;
        var request = new CollectDailyChallengeTask { bucket_id = bucket, task_id = task.taskID };
        await Collect<DailyChallengeTaskReward>($"dcTask:{bucket}", button, "/user/collectDailyChallengeTaskReward", request, from, answer =>
        {
            taken();
            (Data.milestone, task.isCompleted) = (answer.milestone, true);
        });
    }

    public async Task CollectMilestoneReward(Button button, Frame from)
    {
        if (!Data.milestone.collect) return;
        await Collect<MilestoneReward>("dcMilestone", button, "/user/collectDailyChallengeMilestone",
            new CollectDailyChallengeMilestone { level = Data.milestone.Shown.Level }, from,
            OnMilestoneChestOpen, () => TW.StatsController.CountV2("debug", 1, "chest_debug", "open_now_fail",
                UserController.GetCurrentUser()?.Pid ?? "", "daily_challenges"));
    }

    private void OnMilestoneChestOpen(MilestoneReward answer)
    {
        Data.milestone = answer.milestone;
        MergeMilestoneCollectData(answer.dailyChallengeData);
        DuzuCache.ShowCommunityPopup = true;
        TW.StatsController.CountV2("debug", 1, "community", "marked_for_open", "dc_milestone_collect");
    }

    private async Task Collect<T>(string key, Button button, string path, CollectInGame request, Frame from, Action<T> take, Action? onFailed = null)
        where T : GenericReceiptGetResponse, new()
    {
        if (await InGameRewardCollectionController.Instance.Collect<T>(key, button, path, request, from, closes: false) is { } answer)
        {
            take(answer);
            Tell();
        }
        else if (!InGameRewardCollectionController.Instance.IsBusy)
        {
            onFailed?.Invoke();
            Log.Watch(FetchDailyChallengeData());
        }
    }

    private void MergeMilestoneCollectData(DailyChallengeData told)
    {
        if (told.rewardDefinitions.Count > 0) Data.rewardDefinitions = told.rewardDefinitions;
        // The next chest can be told in either part of the answer, or in both.
        if (told.milestone.milestoneLevel > 0) Data.milestone.milestoneLevel = told.milestone.milestoneLevel;
        if (told.milestone.milestoneRewardId.Length > 0) Data.milestone.milestoneRewardId = told.milestone.milestoneRewardId;
        // Both count from the same moment.
        if (told.endTimeDiff > 0 && told.progressResetTimeDiff > 0)
            (Data.endTimeDiff, Data.progressResetTimeDiff, toldAt_) = (told.endTimeDiff, told.progressResetTimeDiff, Utils.MillisecondsNow());
    }

    /// <summary>Asks for another task: in place of one that is open, or after one that was collected.</summary>
    /// <param name="price">The price that the player has agreed to.</param>
    /// <returns>False when nobody has answered.</returns>
    public async Task<bool> GetNextTask(int bucket, bool isTaskReplace, int task, int price)
    {
        var answer = await Server.Call<DailyChallengeNewTask>("/user/assignNewDailyChallengeTask", new AssignNewDailyChallengeTask
        {
            bucket_id = bucket, refresh = isTaskReplace ? "True" : "False", task = task, price = price,
        });
        if (!answer.Success) Claim.Explain(answer);
        if (!answer.Success || !OnNewTaskResponse(bucket, isTaskReplace, answer.Payload!.dailyChallengeNewTask))
            Log.Watch(FetchDailyChallengeData());
        return answer.ErrorCode != NetworkController.RETURN_CODE_HOST_UNREACHABLE;
    }

    /// <returns>False when it can't be a new task.</returns>
    private bool OnNewTaskResponse(int bucket, bool isTaskReplace, DailyChallengeData.Task? task)
    {
        if (task is not { taskID: > 0, Progress: 0, HasSteps: true } || task.taskID == Data.tasks[bucket].taskID
            || task.taskRewardId.Length > 0 && !Data.rewardDefinitions.ContainsKey(task.taskRewardId))
            return false;
        Data.tasks[bucket] = task;
        if (isTaskReplace) Data.freeReplace = false;
        TW.StatsController.CountV2("button", 1, isTaskReplace ? "replace_challenge" : "buy_challenge", $"{task.taskID}", "daily_challenges", "completed");
        Tell();
        return true;
    }

    /// <summary>Shows a clip, which is one step of a task.</summary>
    public void TriggerAd(int bucket) => AdsController.Instance.ShowRewardedVideo(Clips, new() { ["bucketId"] = $"{bucket}" }, () =>
    {
        TW.StatsController.CountV2("quest", 1, "ad_completed", $"{Data.tasks[bucket].taskID}", "", "daily_challenges", "client");
        OnInGameTaskProgressionReceived(new Dictionary<int, int> { [Data.tasks[bucket].taskID] = 1 });
        // The receipt has the server's own count.
        UserController.Instance.FetchPlayerReceipt(false);
    });
}
