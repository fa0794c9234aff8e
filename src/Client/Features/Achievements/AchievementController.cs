using System.Collections;

namespace Duzu;

/// <summary>The signed-in player's achievements.</summary>
public sealed class AchievementController : AbstractController<AchievementController>
{
    private const float FetchDelay = 300;
    /// <summary>The most stars that the lobby tells of one after the other. The badge on the player's picture counts the rest.</summary>
    private const int MostInARow = 3;
    private const string Fetch = nameof(FetchAchievementData), ConfigName = "AchievementConfiguration";

    private AchievementConfig? config_;
    private Routine? telling_;
    /// <summary>Whether all waiting stars are being collected: no single one can be collected meanwhile.</summary>
    private bool isTakingAll_;
    /// <summary>The achievements as the player was last told of them.</summary>
    private Achievement? seen_;

    public Achievement? AchievementData { get; private set; }
    public News Changed { get; } = new();
    /// <summary>The parts of a star's target at which the player is told of the star, such as .5 and 1.</summary>
    public float[] NotifThresholds { get; private set; } = [];

    private static int Variant => ExperimentController.Variant(ExperimentNames.ACHIEVEMENT);

    public bool IsAchievementRunning() => AchievementData is { } data && data.HasConfigUpdated() && Variant > 1;

    /// <param name="told">What the login says of the configuration; the server leaves it out when the device has the same version.</param>
    public void LoadAchievementConfiguration(JSONNode told) =>
        ConfigurationController.Instance.TakeConfiguration(ConfigName, told["config"], told["version"].Text, DuzuCache.AchievementConfigVersion,
            OnConfigLoaded);

    internal void OnConfigLoaded(JSONNode config)
    {
        if (!config.Has("achievements") || !config.Has("tasks")) return;
        config_ = new(config["achievements"], config["tasks"], config["rewards"]);
        LanguageManager.AddToDynamicTable(config["localization"]);
        Bind();
    }

    public void SetAchievementData(Achievement? achievement, float[] notifThresholds)
    {
        NotifThresholds = notifThresholds;
        SetAchievementData(achievement);
    }

    public void SetAchievementData(Achievement? achievement)
    {
        if (achievement == null) return;
        AchievementData = achievement;
        seen_ ??= achievement;
        Bind();
    }

    /// <summary>In the lobby, tells the player of each star that can be collected, and of each that has come half way since the last visit.</summary>
    private IEnumerator CheckForFtueNotifInLobby()
    {
        yield return Wait.Until(LobbyAction.IsLobbyFree);
        if (!IsAchievementRunning()) yield break;
        var (before, now) = (seen_!, AchievementData!);
        // That somebody has learned the game is no feat.
        if (UserController.GetCurrentUser() is not { GamesPLayed: > 1 })
            foreach (var task in now.TaskData.Values.Where(task => task.IsClaimable())) SetTold(task);
        var all = from task in now.TaskData.Values
                  let old = before.TaskData.GetValueOrDefault(task.TaskId)
                  let isReady = task.IsClaimable() && !IsTold(task)
                  where isReady || old != null && before.HasCrossedThreshold(task.TaskId, task.GetProgress() - old.GetProgress()) is > 0 and < 1
                  orderby isReady descending
                  select (task, From: old?.GetProgress() ?? task.GetProgress(), Star: task.GetStarsByProgress() - (isReady ? 1 : 0));
        var news = all.ToArray();
        if (news.Length > 0)
        {
            // When the lobby has no room for news, a later visit tells of the stars.
            if (!LobbyTurn.HasRoomFor(LobbyWeight.News, passesBy: true)) yield break;
            LobbyTurn.CountShown(passesBy: true);
        }
        seen_ = now;
        foreach (var (task, from, star) in news.Take(MostInARow)) Tell(task, from, star, SceneController.Instance.IsInLobby);
        foreach (var (task, _, _) in news.Skip(MostInARow).Where(told => told.task.IsClaimable())) SetTold(task);
    }

    private static bool IsTold(AchievementTask task) => DuzuCache.GetAchievementNotifSeen().GetValueOrDefault(task.TaskId) >= task.GetStarsByProgress();

    private static void SetTold(AchievementTask task) => DuzuCache.UpdateAchievementNotifSeen(task.TaskId, task.GetStarsByProgress());

    /// <param name="task">The task as it is now.</param>
    /// <param name="from">The task's progress before.</param>
    /// <param name="star">The number of the star to tell of, from 0.</param>
    /// <param name="canStillShow">Whether the player is still where a half-finished star can be shown; a finished one is shown anywhere.</param>
    private void Tell(AchievementTask task, int from, int star, Func<bool> canStillShow)
    {
        var isReached = task.GetProgress() >= task.GetTargetValue(star);
        TW.StatsController.CountV2("achievements", 1, isReached ? "progress_toaster_100" : "progress_toaster_50", task.TaskId, "", $"{star + 1}");
        if (isReached) SetTold(task);
        SliderNotificationController.Instance.Enqueue(new AchievementProgressNotificationInfo
        {
            Task = task, From = from, Star = star,
            CanStillShow = isReached ? () => AchievementData!.TaskData.GetValueOrDefault(task.TaskId)?.GetTotalStars() <= star : canStillShow,
        });
    }

    /// <summary>Notes that the player has read how far a task is: the lobby tells only what has come since then.</summary>
    internal void OnTold(AchievementTask task)
    {
        if (seen_ != AchievementData && seen_!.TaskData.GetValueOrDefault(task.TaskId)?.GetProgress() < task.GetProgress())
            seen_.TaskData[task.TaskId] = task;
    }

    /// <summary>Adds the progress that the server reports during a game, and tells the player of a star that comes nearer by it.</summary>
    public void ProcessAchievementNotification(AchievementNotificationPacket news)
    {
        if (!IsAchievementRunning() || news.Pid != UserController.GetCurrentUser()?.Pid || AchievementData!.AddDelta(news.TaskId, news.TaskProgress) <= 0)
            return;
        var task = AchievementData.TaskData[news.TaskId];
        var (from, star) = (task.GetProgress(), task.GetStarsByProgress());
        AchievementData.FlushDelta();
        Tell(task, from, star, SceneController.Instance.IsInGame);
    }

    /// <summary>Counts a new league for the task that asks for leagues above Gold, and tells of its progress at once. The server counts it, too.</summary>
    public void OnLeagueChange(int league)
    {
        const string name = "ROAD_TRIUMPH";
        var reached = league <= (int)LeagueTier.Legend ? league - (int)LeagueTier.Gold : 0;
        if (!IsAchievementRunning() || AchievementData!.TaskData.Values.FirstOrDefault(task => task.GetName() == name) is not { } task
            || task.GetProgress() >= reached)
            return;
        var (from, star) = (task.GetProgress(), task.GetStarsByProgress());
        AchievementData.AddDelta(task.TaskId, 1);
        AchievementData.FlushDelta();
        Tell(task, from, star, SceneController.Instance.IsInLobby);
    }

    /// <summary>Counts an item that the player has got for clips, for the task that asks for such items.</summary>
    public void OnUnlockedByClips(string kind)
    {
        if (!IsAchievementRunning() || AchievementData!.AchievementConfig!.GetTaskIndex(kind == "dice" ? "DICE_HUNTER" : "WALL_FRAMES") is not { } id
            || !AchievementData.TaskData.TryGetValue(id, out var task))
            return;
        var (from, star, reached) = (task.GetProgress(), task.GetStarsByProgress(), AchievementData.AddDelta(id, 1));
        AchievementData.FlushDelta();
        if (reached > 0) Tell(task, from, star, SceneController.Instance.IsInLobby);
    }

    public static string ArtOf(string taskId) => Art.Pictures.Find("achievement", taskId) ?? "Art/achievement-win";

    /// <summary>Reads another player's achievements from their profile; null when the profile has none, or the configuration isn't known yet.</summary>
    public Achievement? Read(PlayerProfileModel person)
    {
        if (config_ == null || !person.achievementData.IsObject) return null;
        var theirs = new Achievement(person.achievementData, person.achievementId);
        theirs.UpdateConfig(person.achievementVariant > 1 ? new(config_, $"{person.achievementVariant}") : config_, []);
        return theirs;
    }

    /// <summary>Takes the reward for a task's next star.</summary>
    /// <param name="opening">Shows the reward, and lets it fly into the purse.</param>
    /// <param name="gone">Called when the star had been collected on another device, once the achievements are up to date.</param>
    public Task ClaimReward(Button button, string taskId, Func<Purse.Arrival, Task> opening, Action gone) =>
        isTakingAll_ ? Task.CompletedTask : Collect(button, NextOf(taskId), gone, new() { Opening = opening });

    /// <summary>Takes the rewards for all stars that wait, one after the other.</summary>
    public async Task ClaimAll(Button button, Action taken)
    {
        if (isTakingAll_ || FirstReady() is not { } asked) return;
        isTakingAll_ = true;
        try
        {
            await Collect(button, asked, taken, new()
            {
                Next = answer =>
                {
                    Take(answer.AchievementData);
                    // A server that doesn't count what was taken would be asked for ever.
                    return FirstReady() is { } next && (next.task_id, next.stars) != (asked.task_id, asked.stars) ? asked = next : null;
                },
            });
        }
        finally { isTakingAll_ = false; }
        taken();
    }

    private CollectAchievementReward NextOf(string taskId) =>
        new() { task_id = taskId, stars = AchievementData?.TaskData.GetValueOrDefault(taskId)?.GetTotalStars() };
    private CollectAchievementReward? FirstReady() => AchievementData?.TaskData.Values.FirstOrDefault(task => task.IsClaimable()) is { } task
        ? NextOf(task.TaskId)
        : null;

    private async Task Collect(Button button, CollectAchievementReward request, Action gone, ClaimMore<AchievementAPIResponse> more)
    {
        var isGone = false;
        var answer = await Claim.Take(button, "/user/collectAchievementReward", request, closes: false, more: more with { Gone = () => isGone = true });
        if (isGone)
        {
            await AskForAchievementData();
            gone();
        }
        if (answer == null) return;
        Take(answer.AchievementData);
        if (UserController.GetCurrentUser() is { } me)
            TWLogger.LogAnalyticsEvent(ConstantsDuzu.ANALYTICS_EARN_VIRTUAL_CURRENCY, new TWLogger.Parameter("coin", me.Coins),
                new TWLogger.Parameter("cash", me.Cash));
    }

    /// <summary>Stores the achievements in an answer, unless they are older than the known ones: of two requests the first may be answered last.</summary>
    internal void Take(Achievement? told)
    {
        if (AchievementData == null || told?.IsOlderThan(AchievementData) == false) SetAchievementData(told);
    }

    private void Bind()
    {
        if (config_ == null || AchievementData == null) return;
        AchievementData.UpdateConfig(config_, NotifThresholds);
        Changed.Tell();
        if (telling_ is not { IsDone: false }) telling_ = StartRoutine(CheckForFtueNotifInLobby());
    }

    /// <summary>
    /// Stores the server's state when it's ahead on some task. What only this device has counted stays until then, so that it isn't told of twice.
    /// </summary>
    public void UpdateAchievementData(Achievement? newState)
    {
        switch (AchievementData?.GetAchievementValidity(newState))
        {
            // The server counts a game when it's over.
            case AchievementValidity.INCOMPATIBLE when GameController.Instance.IsActive(): Schedule(Fetch, FetchAchievementData, FetchDelay); break;
            // It never counts all of a game that was left, and this device would be ahead for ever.
            case AchievementValidity.NOT_UPDATED or AchievementValidity.INCOMPATIBLE: Take(newState); break;
        }
    }

    /// <summary>Asks the server for the achievements: chests, friends and items count for them, too, and no message says so at once.</summary>
    public void FetchAchievementData() => Log.Watch(AskForAchievementData());

    private async Task AskForAchievementData()
    {
        if (SceneController.Instance.IsInGame()) return;
        var asked = AchievementData;
        var answer = await Server.Learn<AchievementAPIResponse>("/user/fetchAchievementData");
        // A star that was taken meanwhile isn't in it.
        if (answer.Success && this.Exists() && !SceneController.Instance.IsInGame() && AchievementData == asked)
            SetAchievementData(answer.Payload?.AchievementData);
    }
}

public sealed class AchievementAPIResponse : ReceiptGetResponse
{
    [NonSerialized] public Achievement? AchievementData;

    public override void Deserialize(JSONNode node)
    {
        base.Deserialize(node);
        AchievementData = Read(node);
    }

    /// <summary>Reads achievements under the two keys by which every answer carries them.</summary>
    internal static Achievement? Read(JSONNode node) =>
        node["achievementData"].IsObject && node["achievementId"].Exists ? new(node["achievementData"], node["achievementId"].Text) : null;
}

[ViewPart("LobbyHead", "Widgets/ProfileBadge"), ViewPart("Profile", "Widgets/Medals")]
public sealed class AchievementFeature : Feature
{
    public override IEnumerable<object> Rows => [achievementsEntry_,
        new AtTable<AchievementNotificationPacket>(news => AchievementController.Instance.ProcessAchievementNotification(news)),
        new Hears<LeagueChangePacket>(change => AchievementController.Instance.OnLeagueChange(change.League))];

    public override void OnUnlockedByClips(string kind) => AchievementController.Instance.OnUnlockedByClips(kind);

    /// <summary>Adds what this device has counted to the achievements, before the answer to a receipt request is compared with them.</summary>
    public override void AddReceiptParams(Dictionary<string, string> form)
    {
        if (AchievementController.Instance.IsAchievementRunning()) AchievementController.Instance.AchievementData!.FlushDelta();
    }

    public override void AddLoginParams(Dictionary<string, string> form) => form["achievementConfigVersion"] = DuzuCache.AchievementConfigVersion.Value;

    public override void OnLogin(UserGetResponse answer)
    {
        AchievementController.Instance.LoadAchievementConfiguration(answer.user.Node["achievementConfig"]);
        AchievementController.Instance.SetAchievementData(AchievementAPIResponse.Read(answer.user.Node),
            [.. answer.user.Node["achievementNotifValues"].Select(value => value.Float)]);
    }

    public override void OnReceipt(ReceiptGetResponse receipt) => Follow(receipt);

    public override void OnTaskProgress(TaskProgress progress)
    {
        if (progress.Answer is { } answer) Follow(answer);
    }

    private static void Follow(SharedAnswer answer)
    {
        if (AchievementController.Instance.IsAchievementRunning())
            AchievementController.Instance.UpdateAchievementData(AchievementAPIResponse.Read(answer.Node));
    }

    public override void OnPurchase(PurchaseResult result) => Take(result);
    public override void OnThingBought(SharedAnswer answer) => Take(answer);

    /// <summary>Stores the achievements in the answer to a purchase: what was bought may count for them.</summary>
    private static void Take(SharedAnswer answer)
    {
        if (AchievementController.Instance.IsAchievementRunning())
            AchievementController.Instance.Take(AchievementAPIResponse.Read(answer.Node));
    }

    private static readonly LobbyEntry achievementsEntry_ = new()
    {
        Name = "achievements", Place = LobbyPlace.RewardHub, FeatureSprite = "Art/achievement-win", TitleText = "ACHIEVEMENTS_TOKEN",
        IsThere = () => AchievementController.Instance.IsAchievementRunning() && AchievementController.Instance.AchievementData!.GetClaimableTaskCount() > 0,
        // No badge: the one on the player's picture counts them.
        OnCardClick = () => AchievementProfile.Open(null, true),
    };
}
