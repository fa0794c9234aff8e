/*
 * Connects the daily tasks to client requests, logins, receipts, tables and finished games, while
 * the rules and the stored state stay in DailyChallenges. Progress arrives from tables during a
 * game, from the result at its end and from deeds that other features report, and these paths meet
 * in Count, which returns the tasks that moved. Reading can write too: the first call on a new day
 * deals tasks and saves them before it answers.
 */
using System.Globalization;

namespace Duzu.Backend.DailyChallenge;

/// <summary>Three tasks a day. Their stars lead to chests.</summary>
public sealed class DailyChallengeFeature(DailyChallenges challenges, GameServer games, Routers routers) : Feature
{
    private const string Clips = "duzu_daily_challenges";

    public override void Map(Routes routes)
    {
        routes.Change("/user/getDailyChallengeData", call => new DailyChallengeWithReceipt { dailyChallengeData = challenges.ChallengesOf(call.Pid) });
        routes.Change("/user/collectDailyChallengeTaskReward", call =>
        {
            var asked = call.Read<CollectDailyChallengeTask>();
            // Collect runs before Confirm, as its argument, so a refused claim throws before the
            // game is looked up.
            return Confirm(call, asked, challenges.Collect(call, asked));
        });
        routes.Change("/user/collectDailyChallengeMilestone", call =>
        {
            var asked = call.Read<CollectDailyChallengeMilestone>();
            return Confirm(call, asked, challenges.CollectTier(call, asked));
        });
        routes.Change("/user/assignNewDailyChallengeTask", call => new DailyChallengeNewTask { dailyChallengeNewTask = challenges.Renew(call) });
    }

    private GenericReceiptGetResponse Confirm(ApiCall call, CollectInGame asked, GenericReceiptGetResponse answer)
    {
        answer.gameDataHash = games.FindGame(call.Pid, asked);
        return answer;
    }

    public override void OnLogin(ApiCall call, JSONNode user) => user["dailyChallengeData"] = Records.ToNode(challenges.ChallengesOf(call.Pid));
    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["dailyChallengeData"] = Records.ToNode(challenges.ChallengesOf(call.Pid));

    public override void OnRefreshedRewards(ApiCall call, JSONNode answer)
    {
        var day = challenges.ChallengesOf(call.Pid);
        answer.AddPart(new DailyChallengeRefresh
        {
            dailyChallengeData = new()
            {
                milestone = new() { milestoneRewardId = day.milestone.milestoneRewardId, milestoneLevel = day.milestone.milestoneLevel },
                tasks = [.. day.tasks.Select(task => new DailyChallengeRefreshData.Task { taskRewardId = task.taskRewardId })],
            }
        });
    }

    public override void OnTaskProgress(string pid, TaskProgress progress) => progress.dailyChallenge = challenges.ProgressOf(pid);

    public override bool OnClip(ApiCall call, string placement, IReadOnlyDictionary<string, string> parameters)
    {
        if (placement != Clips) return false;
        // Watch throws when the place has no task, the task takes no clips or is full, or the
        // day's clips are used up, so true means that the clip has counted.
        challenges.Watch(call.Pid, int.Parse(parameters["bucketId"], CultureInfo.InvariantCulture));
        return true;
    }

    public override TableFeature? JoinTable(TableKind kind) => kind.IsTutorial ? null : new TableDeeds((pid, game, deeds) =>
        challenges.Count(pid, game, deeds) is { Count: > 0 } news
            ? [new TaskProgressNotificationPacket
            {
                // The value is what this deed added, not the total. Ids can serve as keys because
                // they join the task's number and its place: number 3 at place 1 gives 31.
                pid = pid, Progress = new() { dailyChallengeProgress = news.ToDictionary(task => task.task_id, task => task.added) },
            }]
            : []);

    /// <summary>
    /// A lost game passes Win with 0 times, which moves no task, while Play still counts 1. The
    /// returned news is dropped here.
    /// </summary>
    public override void OnGameFinished(GameResult result) =>
        challenges.Count(result.Pid, PlayedAt.Of(result), (QuestDeed.Play, 1), (QuestDeed.Win, result.Won ? 1 : 0));

    public override void OnDeed(string pid, QuestDeed deed)
    {
        // No game belongs to such a deed, so a task counts it if it takes the default PlayedAt.
        // The list is empty when nothing moved.
        foreach (var news in challenges.Count(pid, default, (deed, 1))) routers.Tell(pid, news);
    }
}
