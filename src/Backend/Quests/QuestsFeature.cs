/*
 * Connects the weekly quest to the server's routes, logins, receipts, tables and finished games.
 * The routes let WeeklyQuests do the change first and then answer with Tell, so the client gets
 * the quest as it stands afterwards.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Engine;

namespace Duzu.Backend.Quests;

/// <summary>A quest each week: games fill its tasks, and tasks lead from milestone to milestone.</summary>
public sealed class QuestsFeature(WeeklyQuests quests, GameServer games) : Feature
{
    public override void Map(Routes routes)
    {
        routes.Change("/user/quest", Tell);
        routes.Change("/user/updateUnlockForEvent", call =>
        {
            quests.Begin(call.Pid, call.Read<BeginQuest>().event_id);
            return Tell(call);
        });
        routes.Change("/user/collectQuestReward", call =>
        {
            var asked = call.Read<CollectQuestReward>();
            quests.Collect(call, asked);
            // Told after Collect, so the answer shows the rewards as collected.
            return new QuestAnswer { quest = quests.Tell(call.Pid), gameDataHash = games.FindGame(call.Pid, asked) };
        });
        routes.Change("/user/skipQuestTask", call =>
        {
            quests.SkipTask(call.Pid, call.Read<SkipInQuest>());
            return Tell(call);
        });
        routes.Change("/user/skipEventMilestone", call =>
        {
            quests.OpenMilestone(call.Pid, call.Read<SkipInQuest>());
            return Tell(call);
        });
        routes.Change("/user/collectQuestEndReward", call =>
        {
            quests.CollectLeft(call);
            return Tell(call);
        });
    }

    private QuestAnswer Tell(ApiCall call) => new() { quest = quests.Tell(call.Pid) };

    public override void OnLogin(ApiCall call, JSONNode user) => user["quest"] = Records.ToNode(quests.Tell(call.Pid));
    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["quest"] = Records.ToNode(quests.Tell(call.Pid));

    /// <summary>
    /// Null stands for a goal of another kind as well as for a milestone with nothing left to do.
    /// </summary>
    public override int? MissingFor(string pid, string goal) => goal == "quest" ? quests.TasksLeft(pid) : null;

    /// <summary>
    /// The pass is sold as a reward: giving it leads through QuestPassReward to OwnPass.
    /// </summary>
    public override Reward? FindPack(string id) => id == QuestPacks.Pass ? QuestPassReward.Promise : null;

    public override TableFeature? JoinTable(TableKind kind) => kind.IsTutorial ? null : new TableDeeds(kind, QuestTaskNews.Key, quests.Count);

    /// <summary>
    /// Each finished game counts as played. A lost one passes 0 wins, which moves no task.
    /// </summary>
    public override void OnGameFinished(GameResult result) =>
        quests.Count(result.Pid, new(result.Rule, result.Type, result.Bet), (QuestDeed.Play, 1), (QuestDeed.Win, result.Won ? 1 : 0));
}
