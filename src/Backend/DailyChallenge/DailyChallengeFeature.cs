/*
 * Links the daily challenges to client calls, logins, receipts and games, and leaves their rules
 * and storage to DailyChallenges. Calls change the state first and then answer with the whole of
 * it, told afresh. Progress ends in challenges.Count, which TableDeeds is handed for its table,
 * while OnGameFinished and OnDeed call it themselves.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Duzu.Backend.Presence;
using Engine;

namespace Duzu.Backend.DailyChallenge;

/// <summary>Three tasks a day. Their stars lead to chests.</summary>
public sealed class DailyChallengeFeature(DailyChallenges challenges, GameServer games, Routers routers) : Feature
{
    public override void Map(Routes routes)
    {
        routes.Change("/user/getDailyChallengeData", Tell);
        routes.Change("/user/collectDailyChallengeTaskReward", Collect);
        routes.Change("/user/collectDailyChallengeMilestone", Collect);
        routes.Change("/user/assignNewDailyChallengeTask", call =>
        {
            challenges.Renew(call.Pid, call.Read<NewChallenge>());
            return Tell(call);
        });
        routes.Change("/user/watchedForDailyChallenge", call =>
        {
            challenges.Watch(call.Pid, call.Read<NewChallenge>());
            return Tell(call);
        });
    }

    private DailyChallengeAnswer Tell(ApiCall call) => new() { dailyChallengeData = challenges.Tell(call.Pid) };

    /// <summary>
    /// Serves tasks and chests alike, as challenges.Collect tells them apart by the task's number.
    /// Tell comes after it, so that the answer already has the new stars and tier.
    /// </summary>
    private DailyChallengeAnswer Collect(ApiCall call)
    {
        var asked = call.Read<CollectChallenge>();
        challenges.Collect(call, asked);
        return new() { dailyChallengeData = challenges.Tell(call.Pid), gameDataHash = games.FindGame(call.Pid, asked) };
    }

    public override void OnLogin(ApiCall call, JSONNode user) => user["dailyChallengeData"] = Records.ToNode(challenges.Tell(call.Pid));
    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["dailyChallengeData"] = Records.ToNode(challenges.Tell(call.Pid));

    public override TableFeature? JoinTable(TableKind kind) => kind.IsTutorial ? null : new TableDeeds(kind, ChallengeNews.Key, challenges.Count);

    /// <summary>
    /// A lost game passes Win with 0 times, which adds nothing, while Play counts all the same.
    /// </summary>
    public override void OnGameFinished(GameResult result) =>
        challenges.Count(result.Pid, new(result.Rule, result.Type, result.Bet), (QuestDeed.Play, 1), (QuestDeed.Win, result.Won ? 1 : 0));

    public override void OnDeed(string pid, QuestDeed deed)
    {
        foreach (var news in challenges.Count(pid, default, (deed, 1))) routers.Tell(pid, news);
    }
}
