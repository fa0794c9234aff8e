using System.Collections.Concurrent;
using System.Text.Json;
using Duzu.Backend.Inbox;
using Duzu.Backend.Tasks;

namespace Duzu.Backend.DailyChallenge;

public sealed class ChallengeState : SeasonState
{
    /// <summary>The number of the player's day, counted from 1; 0 before the first.</summary>
    [Lasts] public int day;
    public int season;
    [Lasts] public List<BucketState> buckets = [];
    public int stars, tier;
    [Lasts] public int clips;
    [Lasts] public bool hasReplaced;
    /// <summary>The percentage of the rewards' coins that the player gets, by their level as the day began.</summary>
    [Lasts] public int worth = 100;
}

public sealed class BucketState
{
    /// <summary>The number of the task among all that this place has had, counted from 1.</summary>
    public int number;
    /// <summary>The task's place in the list, for tasks that earlier versions have given.</summary>
    public int task;
    /// <summary>The whole task as it was written down: the list may have changed meanwhile.</summary>
    public string what = "";
    public int count;
    public bool isPaid;
}

/// <summary>Gives everybody tasks for the day, and the stars that they bring. What a player has begun stays until it's done.</summary>
[Service]
public sealed class DailyChallenges(PlayerStates states, PlayerStore players, Purses purses, Grants grants, Letters letters, TaskTexts texts,
    ContentFiles content, Database database)
{
    private readonly Content<ChallengePlan> plan_ = content.Open<ChallengePlan>("dailyChallenge");
    private readonly Rotation<ChallengePlan> seasons_ = new(content, database, "daily challenge", "dailyChallenge");
    private static readonly JsonSerializerOptions written_ = new(JsonSerializerDefaults.Web) { IgnoreReadOnlyProperties = true };
    /// <summary>The tasks that were read, by the text in which they are stored.</summary>
    private readonly ConcurrentDictionary<string, DailyTask> tasks_ = [];

    private ChallengePlan Plan => plan_.Always;
    /// <summary>The number of the day, which is 1 also before the first one, by a wrong clock.</summary>
    private int Today => Math.Max(1, (int)Math.Floor((ServerTime.Now - Plan.Begins).TotalDays) + 1);
    /// <summary>The season in which stars are gathered.</summary>
    private Turn<string> Season => seasons_.Last(Schedule, ServerTime.Now);
    private Schedule Schedule => new(Plan.Begins, 24 * Plan.ResetDays, Plan.ResetDays, [""]);

    private bool HasLevel(string pid) => players.Find(pid) is { } player && player.Level >= Plan.UnlockLevel;

    /// <summary>Gives the player today's tasks, unless they have them, and returns how they stand.</summary>
    private ChallengeState Enter(string pid)
    {
        var state = states.Read<ChallengeState>(pid);
        if (state.day == Today || !HasLevel(pid)) return state;
        if (Season.Number is var season && state.season != season)
        {
            // What is left pays what the player saw, whatever level they have by now.
            SendLeft(pid, state);
            if (!state.Turn(state.season, season)) state.season = season;
        }
        (state.day, state.hasReplaced, state.clips) = (Today, false, 0);
        state.worth = Reward.WorthFor(players.Find(pid));
        for (var i = 0; i < Plan.Buckets.Length; i++)
        {
            if (i == state.buckets.Count) state.buckets.Add(new() { isPaid = true });
            // Nobody loses what they have begun.
            if (state.buckets[i] is { isPaid: true } or { count: 0 } || TaskOf(state, i) == null) Deal(state, i, Today);
        }
        states.Save(state);
        return state;
    }

    /// <summary>Sends the player, by letter, the chests that they have earned and not opened.</summary>
    private void SendLeft(string pid, ChallengeState state)
    {
        for (; state.stars >= TierOf(state).Stars; state.tier++)
        {
            letters.Send(pid, $"daily challenge {state.season} {state.tier}",
                new("star", "DAILY_CHALLENGES_TOKEN", "DAILY_LEFT_LETTER") { Gift = TierOf(state).Reward });
            state.stars -= TierOf(state).Stars;
        }
    }

    private ChallengeTier TierOf(ChallengeState state)
    {
        var tiers = seasons_.Open(seasons_.Find(Schedule, state.season, ServerTime.Now)).Value.Tiers;
        var tier = tiers[Math.Min(state.tier, tiers.Length - 1)];
        return tier with { Reward = tier.Reward.Worth(state.worth) };
    }

    /// <summary>The task at a place; null when the plan has changed, and there is no such task any more.</summary>
    private DailyTask? TaskOf(ChallengeState state, int bucket)
    {
        var place = state.buckets[bucket];
        var task = place.what.Length > 0
            ? tasks_.GetOrAdd(place.what, static what => JsonSerializer.Deserialize<DailyTask>(what, JsonSerializerOptions.Web)!)
            : Plan.Buckets.ElementAtOrDefault(bucket)?.ElementAtOrDefault(place.task);
        return task == null ? null : task with { Reward = task.Reward.Worth(state.worth) };
    }

    /// <summary>Gives a place the next task of its list that differs from those at the other places, and from the one before.</summary>
    /// <param name="from">Where to begin in the list, which goes round.</param>
    private void Deal(ChallengeState state, int bucket, int from, bool isReplaced = false)
    {
        var (place, tasks) = (state.buckets[bucket], Plan.Buckets[bucket]);
        var known = Enumerable.Range(0, state.buckets.Count).Where(i => state.buckets[i].number > 0).Select(i => TaskOf(state, i)?.Deed).ToArray();
        var next = Enumerable.Range(from, tasks.Length).Select(i => i % tasks.Length)
            // What can be done only once a day may have been done before, by newcomers as by whoever exchanges a task.
            .First(i => !known.Contains(tasks[i].Deed) && (tasks[i].IsInGames || !isReplaced && place.number > 0));
        (place.number, place.what, place.count, place.isPaid) = (place.number + 1, JsonSerializer.Serialize(tasks[next], written_), 0, false);
    }

    /// <summary>Counts what a player has done, and returns the tasks that have come further.</summary>
    public IReadOnlyList<ChallengeNews> Count(string pid, PlayedAt game, params IReadOnlyList<(QuestDeed Deed, int Times)> deeds) =>
        deeds.All(deed => deed.Times == 0) ? [] : database.Change<IReadOnlyList<ChallengeNews>>(() =>
        {
            // An account can be deleted while its game goes on.
            if (players.Find(pid) == null) return [];
            var (state, news) = (Enter(pid), new List<ChallengeNews>());
            for (var i = 0; i < state.buckets.Count; i++)
                if (TaskOf(state, i) is { } task && task.Takes(game)
                    && Advance(state, i, deeds.Where(deed => deed.Deed == task.Deed).Sum(deed => deed.Times)) is { } told)
                    news.Add(told);
            if (news.Count > 0) states.Save(state);
            return news;
        });

    private ChallengeNews? Advance(ChallengeState state, int bucket, int times)
    {
        var place = state.buckets[bucket];
        times = Math.Min(times, TaskOf(state, bucket)!.Count - place.count);
        if (times <= 0) return null;
        place.count += times;
        return new() { bucket_id = bucket, task_id = IdOf(state, bucket), progress = place.count, added = times };
    }

    /// <summary>The id of a task, different from those of all other tasks that the player has ever had.</summary>
    private static int IdOf(ChallengeState state, int bucket) => 10 * state.buckets[bucket].number + bucket;

    public DailyChallengeTaskReward Collect(ApiCall call, CollectDailyChallengeTask asked)
    {
        var state = Enter(call.Pid);
        if (!IsThere(state, asked.bucket_id) || IdOf(state, asked.bucket_id) != asked.task_id) throw new ApiException(ReturnCode.Error, "DAILY_IS_OVER");
        var (place, task) = (state.buckets[asked.bucket_id], TaskOf(state, asked.bucket_id)!);
        if (place.isPaid || place.count < task.Count) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        place.isPaid = true;
        state.stars += task.Stars;
        states.Save(state);
        grants.Give(call, "daily challenge", task.Reward);
        return new() { dailyChallengeCollectedTask = new() { bucketId = asked.bucket_id, taskId = asked.task_id }, milestone = MilestoneOf(state) };
    }

    public MilestoneReward CollectTier(ApiCall call, CollectDailyChallengeMilestone asked)
    {
        var state = Enter(call.Pid);
        call.MustHaveSeen(asked.level, state.tier, "COLLECTED_ALREADY");
        var tier = TierOf(state);
        if (state.stars < tier.Stars) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        (state.stars, state.tier) = (state.stars - tier.Stars, state.tier + 1);
        states.Save(state);
        grants.Give(call, "daily challenge's chest", tier.Reward);
        return new() { milestone = MilestoneOf(state), dailyChallengeData = ChallengesOf(call.Pid) };
    }

    private bool IsThere(ChallengeState state, int bucket) => bucket >= 0 && bucket < state.buckets.Count && TaskOf(state, bucket) != null;

    /// <summary>Puts another task in the place of one that is still open, or of one that is done.</summary>
    public DailyChallengeData.Task Renew(ApiCall call)
    {
        var (pid, asked) = (call.Pid, call.Read<AssignNewDailyChallengeTask>());
        var (state, bucket, isReplaced) = (Enter(pid), asked.bucket_id, asked.refresh == "True");
        if (!IsThere(state, bucket) || state.buckets[bucket] is var place && place.isPaid == isReplaced)
            throw new ApiException(ReturnCode.Error, "DAILY_IS_OVER");
        var (price, isFree) = (Plan.Price, isReplaced && !state.hasReplaced);
        call.MustHaveSeen(asked.task, IdOf(state, bucket));
        call.MustHaveSeen(asked.price, isFree ? 0 : price.Amount);
        if (isReplaced && place.count >= TaskOf(state, bucket)!.Count) throw new ApiException(ReturnCode.Error, "DAILY_COLLECT_FIRST");
        if (isFree) state.hasReplaced = true;
        else purses.Spend(pid, "another daily challenge", coins: price.Type == "coins" ? price.Amount : 0, cash: price.Type == "cash" ? price.Amount : 0);
        // From the other end of the list: tomorrow's task stays new.
        Deal(state, bucket, Today + Plan.Buckets[bucket].Length / 2 + place.number, isReplaced: true);
        states.Save(state);
        return TaskDataOf(players.Find(pid)!, state, bucket);
    }

    public void Watch(string pid, int bucket)
    {
        var state = Enter(pid);
        if (!IsThere(state, bucket) || state.clips >= Plan.Clips || !TaskOf(state, bucket)!.Ads || Advance(state, bucket, 1) == null)
            throw new ApiException(ReturnCode.Error, "VIDEO_OVER_TEXT");
        state.clips++;
        states.Save(state);
    }

    public DailyChallengeData ChallengesOf(string pid)
    {
        var (state, plan) = (Enter(pid), Plan);
        if (state.buckets.Count == 0) return new() { unlockLevel = plan.UnlockLevel };
        var player = players.Find(pid)!;
        long Until(int day) => (long)(plan.Begins.AddDays(day) - ServerTime.Now).TotalMilliseconds;
        var rewards = Enumerable.Range(0, state.buckets.Count).Where(bucket => TaskOf(state, bucket) is { Money: null })
            .Select(bucket => (Id: TaskReward(state, bucket), TaskOf(state, bucket)!.Reward)).Append((Id: TierReward(state), TierOf(state).Reward));
        return new()
        {
            unlockLevel = plan.UnlockLevel, freeReplace = !state.hasReplaced, showInEventHub = true, showInGameScene = true,
            newCost = plan.Price.Amount, newType = plan.Price.Type,
            endTimeDiff = Until(Today), progressResetTimeDiff = (long)(Season.Until - ServerTime.Now).TotalMilliseconds,
            milestone = MilestoneOf(state), tasks = [.. state.buckets.Select((_, bucket) => TaskDataOf(player, state, bucket))],
            rewardDefinitions = rewards.ToDictionary(reward => reward.Id,
                reward => new DailyChallengeData.RewardDefinition { reward = reward.Reward.ToNode() }),
        };
    }

    private static string TaskReward(ChallengeState state, int bucket) => $"task_{IdOf(state, bucket)}";
    private static string TierReward(ChallengeState state) => $"tier_{state.tier}";

    private DailyChallengeData.Milestone MilestoneOf(ChallengeState state) => TierOf(state).Stars is var needed && state.stars >= needed
        ? new()
        {
            milestoneProgress = [state.stars, needed], collect = true, milestoneLevel = state.tier, milestoneRewardId = TierReward(state),
            collectibleMilestoneLevel = state.tier, collectibleMilestoneRewardId = TierReward(state),
        }
        : new() { milestoneProgress = [state.stars, needed], milestoneLevel = state.tier, milestoneRewardId = TierReward(state) };

    private DailyChallengeData.Task TaskDataOf(Player player, ChallengeState state, int bucket)
    {
        var place = state.buckets[bucket];
        if (TaskOf(state, bucket) is not { } task) return new();
        return new()
        {
            taskID = IdOf(state, bucket), taskName = texts.TextsFor(player, task.Deed, task.Count, task.Where), taskProgress = [place.count, task.Count],
            isCompleted = place.isPaid, taskMilestone = task.Stars,
            taskReward = task.Money?.Amount ?? 0, taskRewardType = task.Money?.Type ?? "", taskRewardId = task.Money == null ? TaskReward(state, bucket) : "",
            hasAds = task.Ads && state.clips < Plan.Clips, cta = task.Route, ctaToken = task.IsInGames ? "FOOTER_PLAY" : "GO", showInGameHud = task.IsInGames,
            taskIconKey = task.Deed.ToString().ToLowerInvariant(), minBetAmount = task.Bet,
        };
    }

    /// <summary>How far all tasks of the day are.</summary>
    public DailyChallengeProgression[] ProgressOf(string pid)
    {
        var state = Enter(pid);
        return
        [
            .. from bucket in Enumerable.Range(0, state.buckets.Count)
               where TaskOf(state, bucket) != null
               let place = state.buckets[bucket]
               select new DailyChallengeProgression
               {
                   bucketId = bucket, taskId = IdOf(state, bucket), progress = [place.count, TaskOf(state, bucket)!.Count],
                   isCompleted = place.isPaid,
               },
        ];
    }
}
