/*
 * Connects the quests to the rest of the server: requests, logins, purchases, clips and games all
 * end in calls to WeeklyQuests, which holds the rules and the state. A request first changes the
 * state and is then answered with the quest as it stands afterwards. What players do comes in
 * through tables, finished games and single deeds, and goes to WeeklyQuests.Count.
 */
namespace Duzu.Backend.Quests;

/// <summary>Runs a quest each week: what players do fills its tasks, and tasks lead from milestone to milestone.</summary>
public sealed class QuestsFeature(WeeklyQuests quests, GameServer games, Routers routers) : Feature
{
    private const string Clips = "event_early_unlock";

    public override void Map(Routes routes)
    {
        routes.Change("/user/updateUnlockForEvent", call =>
        {
            quests.Begin(call.Pid);
            return Answer(call);
        });
        // The task's id has three parts, such as "51_3_5132": quest, milestone and task. If
        // nothing is there to collect, Collect throws and no answer is built.
        routes.Change("/user/collectQuestReward", call =>
        {
            var asked = call.Read<CollectQuestReward>();
            quests.Collect(call, asked);
            return Answer(call, asked);
        });
        routes.Change("/user/skipQuestTask", call =>
        {
            quests.SkipTask(call);
            return Answer(call);
        });
        // A milestone that has opened meanwhile costs nothing: OpenMilestone returns quietly, and
        // the answer shows it open.
        routes.Change("/user/skipEventMilestone", call =>
        {
            quests.OpenMilestone(call);
            return Answer(call);
        });
        routes.Change("/user/collectQuestEndReward", call =>
        {
            quests.CollectLeft(call);
            return Answer(call, call.Read<CollectQuestEndReward>());
        });
    }

    /// <summary>
    /// Only requests that collect something pass their body on, as it is what the game is looked up
    /// by; for others the hash stays null.
    /// </summary>
    private QuestAPIResponse Answer(ApiCall call, CollectInGame? collected = null)
    {
        var parts = JSONNode.Object();
        parts.AddPart(quests.QuestFor(call.Pid));
        return new() { Node = parts, gameDataHash = collected == null ? null : games.FindGame(call.Pid, collected) };
    }

    /// <summary>
    /// The client names the configuration it has, so the large document is left out when that is
    /// still the present one.
    /// </summary>
    public override void OnLogin(ApiCall call, JSONNode user) => user.AddPart(quests.QuestFor(call.Pid, call["tolviQuestConfigVersion"]));
    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt.AddPart(quests.QuestFor(call.Pid, call["tolviQuestConfigVersion"]));

    public override void OnRefreshedRewards(ApiCall call, JSONNode answer)
    {
        var now = quests.QuestFor(call.Pid);
        answer["quest"] = Records.ToNode(new QuestPart { newQuestRewards = now.newQuestRewards, premiumRewards = now.premiumRewards });
    }

    public override void OnPurchase(ApiCall call, string pack, JSONNode result)
    {
        // QuestFor fills in eventPass in each answer, so it can't be null here. Other packs may
        // hold a reward, such as QuestMilestoneReward, that has set "quest" itself.
        if (QuestPacks.EventOf(pack) != null) result["eventPassOwnedTier"] = quests.QuestFor(call.Pid).eventPass!.currentOwnedTier;
        else if (call.Granted["quest"] is { IsObject: true } quest)
        {
            var part = JSONNode.Object();
            (part["featurePurchaseResponse"] = JSONNode.Object())["weeklyEvents"] = quest.Copy();
            result.AddPart(part);
        }
    }

    /// <summary>
    /// The pack turns into a reward such as {"questPass": "51"}. Whether the pass can still be
    /// owned is decided when that is given, with cash instead if not.
    /// </summary>
    public override Reward? FindPack(string id) => QuestPacks.EventOf(id) is { } quest ? QuestPassReward.Promise(quest) : null;

    public override bool OnClip(ApiCall call, string placement, IReadOnlyDictionary<string, string> parameters)
    {
        // False leaves clips of other placements alone. For its own, Hurry throws during the pause
        // or while tasks are undone.
        if (placement != Clips) return false;
        quests.Hurry(call.Pid);
        return true;
    }

    public override TableFeature? JoinTable(TableKind kind) => kind.IsTutorial ? null : new TableDeeds((pid, game, deeds) =>
        [.. quests.Count(pid, game, deeds).Select(news => new QuestNotificationPacket { Pid = pid, TaskId = news.task_id, TaskProgress = news.progress })]);

    /// <summary>
    /// A lost game passes Win with 0 times, which Count skips.
    /// </summary>
    public override void OnGameFinished(GameResult result) =>
        quests.Count(result.Pid, PlayedAt.Of(result), (QuestDeed.Play, 1), (QuestDeed.Win, result.Won ? 1 : 0));

    public override void OnDeed(string pid, QuestDeed deed)
    {
        // No table is involved, so the game is left at its default; Takes doesn't look at it for
        // deeds outside games.
        foreach (var news in quests.Count(pid, default, (deed, 1))) routers.Tell(pid, news);
    }
}
