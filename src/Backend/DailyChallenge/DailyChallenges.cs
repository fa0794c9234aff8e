/*
 * Keeps each player's tasks, stars and chests, and measures them against a plan from the content.
 * No timer turns the day: Read does it when a state is first asked for on a new day, so the public
 * methods go through Read before they look at anything. Count moves tasks on, Collect turns full
 * tasks into stars and stars into chests, Renew swaps a task, and Watch takes a clip as one step.
 * A refusal throws before the method's own save. Count opens its own database change; the others
 * open none themselves.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Games;
using Duzu.Backend.Inbox;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.DailyChallenge;

public sealed class ChallengeState : PlayerState
{
    /// <summary>Counted from 1; 0 before the player's first.</summary>
    public int day, season;
    /// <summary>
    /// The bucket at an index draws its tasks from Plan.Buckets at the same index, so saved states
    /// depend on the order of the plan.
    /// </summary>
    public List<BucketState> buckets = [];
    /// <summary>
    /// Stars not yet spent on chests; the chests passed this season, which is also the index of the
    /// next one; and the clips watched today.
    /// </summary>
    public int stars, tier, clips;
    public bool hasReplaced;
}

public sealed class BucketState
{
    /// <summary>Another one for each task that has stood here.</summary>
    public int number;
    /// <summary>Its place in the list.</summary>
    public int task;
    public int count;
    /// <summary>
    /// Also true for a bucket just added, which makes Read deal a task to it at once.
    /// </summary>
    public bool isPaid;
}

/// <summary>Everybody's tasks of the day, and the stars that they bring. What a player has begun stays until it's done.</summary>
[Service]
public sealed class DailyChallenges(PlayerStates states, PlayerStore players, Purses purses, Grants grants, Letters letters, ContentFiles content, Database database)
{
    private readonly Content<ChallengePlan> plan_ = content.Open<ChallengePlan>("dailyChallenge");

    private ChallengePlan Plan => plan_.Always;
    /// <summary>
    /// Day 1 begins at Plan.Begins: a day and a half later, 1.5 is floored to 1 and gives day 2.
    /// </summary>
    private int Today => (int)Math.Floor((ServerTime.Now - Plan.Begins).TotalDays) + 1;
    /// <summary>
    /// With 7 ResetDays, days 1 to 7 are season 1, and day 8 gives 7 / 7 + 1 = 2.
    /// </summary>
    private int Season => (Today - 1) / Plan.ResetDays + 1;

    private bool HasLevel(string pid) => players.Find(pid) is { } player && PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp) >= Plan.UnlockLevel;

    /// <summary>
    /// Below the unlock level the state comes back untouched, so a new player has no buckets. On a
    /// new day, tasks that are paid, not begun or gone from the plan are dealt anew; one at 2 of 5
    /// stays, and so does a full one not yet collected.
    /// </summary>
    private ChallengeState Read(string pid)
    {
        var state = states.Read<ChallengeState>(pid);
        if (state.day == Today || !HasLevel(pid)) return state;
        (state.day, state.hasReplaced, state.clips) = (Today, false, 0);
        for (var i = 0; i < Plan.Buckets.Length; i++)
        {
            if (i == state.buckets.Count) state.buckets.Add(new() { isPaid = true });
            // Nobody loses what they have begun.
            if (state.buckets[i] is { isPaid: true } or { count: 0 } || TaskOf(state, i) == null) Deal(state, i, Today);
        }
        // SendLeft must run before the reset, because it needs the old season, stars and tier.
        if (state.season != Season)
        {
            SendLeft(pid, state);
            (state.season, state.stars, state.tier) = (Season, 0, 0);
        }
        states.Save(state);
        return state;
    }

    /// <summary>Chests that nobody has opened come as letters.</summary>
    private void SendLeft(string pid, ChallengeState state)
    {
        // With tiers of 10 and 20 stars, 35 stars send both chests and leave 5. The last tier
        // repeats from there, and 5 doesn't reach its 20. Each tier must ask for at least one
        // star, or the loop wouldn't end.
        for (; state.stars >= TierOf(state).Stars; state.tier++)
        {
            letters.Send(pid, $"daily challenge {state.season} {state.tier}", new("star", "DAILY_CHALLENGES_TOKEN", "DAILY_LEFT_LETTER") { Gift = TierOf(state).Reward });
            state.stars -= TierOf(state).Stars;
        }
    }

    private ChallengeTier TierOf(ChallengeState state) => Plan.Tiers[Math.Min(state.tier, Plan.Tiers.Length - 1)];

    /// <summary>Null when the plan has changed, and there is no such task any more.</summary>
    private DailyTask? TaskOf(ChallengeState state, int bucket) => Plan.Buckets[bucket].ElementAtOrDefault(state.buckets[bucket].task);

    /// <summary>Puts the next task of the list there that differs from the others and from the one before.</summary>
    /// <param name="from">Where to begin in the list, which goes round.</param>
    private void Deal(ChallengeState state, int bucket, int from, bool isReplaced = false)
    {
        var (place, tasks) = (state.buckets[bucket], Plan.Buckets[bucket]);
        // Includes the deed that stands in this bucket now, so the next task differs from it too.
        // Buckets never dealt to have number 0 and are left out.
        var known = Enumerable.Range(0, state.buckets.Count).Where(i => state.buckets[i].number > 0).Select(i => TaskOf(state, i)?.Deed).ToArray();
        // From 6 in a list of 4, the order is 2, 3, 0, 1. First throws when nothing fits, so each
        // list needs a deed that no bucket holds, and for replacements one played in games.
        var next = Enumerable.Range(from, tasks.Length).Select(i => i % tasks.Length)
            // What is there once a day may have been done today.
            .First(i => !known.Contains(tasks[i].Deed) && (tasks[i].IsInGames || !isReplaced));
        (place.number, place.task, place.count, place.isPaid) = (place.number + 1, next, 0, false);
    }

    /// <summary>Counts what a player has done. Gives the tasks that have come further.</summary>
    public IReadOnlyList<ChallengeNews> Count(string pid, PlayedAt game, params IReadOnlyList<(QuestDeed Deed, int Times)> deeds) => deeds.All(deed => deed.Times == 0) ? [] : database.Change<IReadOnlyList<ChallengeNews>>(() =>
    {
        // An account can be deleted while its game goes on.
        if (players.Find(pid) == null) return [];
        // Read may turn the day first, so that the first deed of a new day counts for that day's
        // tasks.
        var (state, news) = (Read(pid), new List<ChallengeNews>());
        for (var i = 0; i < state.buckets.Count; i++)
            if (TaskOf(state, i) is { } task && task.Takes(game) && Advance(state, i, deeds.Where(deed => deed.Deed == task.Deed).Sum(deed => deed.Times)) is { } told) news.Add(told);
        if (news.Count > 0) states.Save(state);
        return news;
    });

    /// <summary>
    /// Stops at what the task asks for: 3 more on 4 of 5 add only 1, and a full task gives null.
    /// The task must still be in the plan, and the caller saves.
    /// </summary>
    private ChallengeNews? Advance(ChallengeState state, int bucket, int times)
    {
        var place = state.buckets[bucket];
        times = Math.Min(times, TaskOf(state, bucket)!.Count - place.count);
        if (times <= 0) return null;
        place.count += times;
        return new() { bucket_id = bucket, task_id = place.number, progress = place.count };
    }

    /// <summary>
    /// A task_id of 0 means a chest, which is unambiguous because Deal numbers tasks from 1.
    /// </summary>
    public void Collect(ApiCall call, CollectChallenge asked)
    {
        var state = Read(call.Pid);
        if (asked.task_id == 0) CollectTier(call, state, asked.tier);
        else CollectTask(call, state, asked);
        states.Save(state);
    }

    private void CollectTask(ApiCall call, ChallengeState state, CollectChallenge asked)
    {
        var place = Find(state, asked.bucket_id, asked.task_id);
        var task = TaskOf(state, asked.bucket_id)!;
        if (place.isPaid || place.count < task.Count) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        place.isPaid = true;
        state.stars += task.Stars;
        grants.Give(call, "daily challenge", task.Reward);
    }

    /// <summary>
    /// The client counts chests from 1. Once chest 1 is taken, tier is 1 and only 2 is accepted, so
    /// asking twice pays once.
    /// </summary>
    private void CollectTier(ApiCall call, ChallengeState state, int asked)
    {
        var tier = TierOf(state);
        if (asked != state.tier + 1 || state.stars < tier.Stars) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        (state.stars, state.tier) = (state.stars - tier.Stars, state.tier + 1);
        grants.Give(call, "daily challenge's chest", tier.Reward);
    }

    /// <summary>
    /// The number must be that of the task standing there now, so a call about one replaced
    /// meanwhile is refused, as is an index out of range. Callers may then rely on TaskOf not being
    /// null.
    /// </summary>
    private BucketState Find(ChallengeState state, int bucket, int number) =>
        state.buckets.ElementAtOrDefault(bucket) is { } place && place.number == number && TaskOf(state, bucket) != null ? place : throw new ApiException(ReturnCode.Error, "DAILY_IS_OVER");

    /// <summary>
    /// A full task must be collected first. The day's first swap of an unfinished task is free;
    /// later ones, and a new task in place of a paid one, cost the plan's price.
    /// </summary>
    public void Renew(string pid, NewChallenge asked)
    {
        var state = Read(pid);
        var place = Find(state, asked.bucket_id, asked.task_id);
        if (!place.isPaid && place.count >= TaskOf(state, asked.bucket_id)!.Count) throw new ApiException(ReturnCode.Error, "DAILY_COLLECT_FIRST");
        var isFree = !place.isPaid && !state.hasReplaced;
        if (isFree) state.hasReplaced = true;
        else
        {
            var price = Plan.Price;
            // The cost that the client sent is the most the player pays: a price of 20 against 10
            // is refused.
            if (price.Amount > asked.cost) throw new ApiException(ReturnCode.Error, "DAILY_IS_OVER");
            purses.Spend(pid, "another daily challenge", coins: price.Type == "coins" ? price.Amount : 0, cash: price.Type == "cash" ? price.Amount : 0);
        }
        // From the other end of the list: tomorrow's task stays new.
        Deal(state, asked.bucket_id, Today + Plan.Buckets[asked.bucket_id].Length / 2 + place.number, isReplaced: true);
        states.Save(state);
    }

    public void Watch(string pid, NewChallenge asked)
    {
        var state = Read(pid);
        Find(state, asked.bucket_id, asked.task_id);
        // Advance has to come last, as it changes the count; the limit of clips and the task's Ads
        // are checked before it.
        if (state.clips >= Plan.Clips || !TaskOf(state, asked.bucket_id)!.Ads || Advance(state, asked.bucket_id, 1) == null) throw new ApiException(ReturnCode.Error, "VIDEO_OVER_TEXT");
        state.clips++;
        states.Save(state);
    }

    public DailyChallengeData Tell(string pid)
    {
        var (state, plan) = (Read(pid), Plan);
        if (state.buckets.Count == 0) return new() { levelToUnlock = plan.UnlockLevel };
        // A day ends where the next begins: day 1 at Begins plus 1 day, season 2 of 7 days at
        // Begins plus 14.
        long Until(int day) => (long)(plan.Begins.AddDays(day) - ServerTime.Now).TotalMilliseconds;
        // A task gone from the plan still gets an empty entry, so that places in the list stay
        // equal to bucket_id.
        return new()
        {
            levelToUnlock = plan.UnlockLevel, freeReplace = !state.hasReplaced, newCost = plan.Price.Amount, newType = plan.Price.Type, clips = Math.Max(0, plan.Clips - state.clips),
            endTimeDiff = Until(Today), progressResetTimeDiff = Until(Season * plan.ResetDays),
            milestone = new() { tier = state.tier + 1, stars = state.stars, needed = TierOf(state).Stars, reward = TierOf(state).Reward.ToNode() },
            tasks = [.. state.buckets.Select((place, i) => TaskOf(state, i) is not { } task ? new() : new ChallengeTask
            {
                taskID = place.number, deed = task.Deed, quantity = task.Count, progress = place.count, hasCollected = place.isPaid, mode = task.Rule, playerNum = task.Type, minBet = task.Bet,
                reward = task.Reward.ToNode(), stars = task.Stars, hasAds = task.Ads, cta = task.Route,
            })],
        };
    }
}
