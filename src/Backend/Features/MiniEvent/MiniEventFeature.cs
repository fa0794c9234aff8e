/*
 * Passes requests, logins, clips and games on to MiniEvents, which keeps each player's state, and
 * puts what it returns into the answers. Keys come in through deeds, games and clips; rewards go
 * out when the player collects them. OnGameStarts clears the count of keys for a game, and
 * OnGameFinished shows it in the result.
 */
namespace Duzu.Backend.MiniEvent;

/// <summary>A short event now and then, with a theme of its own.</summary>
public sealed class MiniEventFeature(MiniEvents events) : Feature
{
    private const string BoostClips = "mini_event_boost", KeyClips = "mini_events_bonus_ads";

    public override void Map(Routes routes)
    {
        routes.Change("/user/getMiniEvents", Answer);
        routes.Change("/user/unlockMiniEvents", call =>
        {
            events.Unlock(call.Pid);
            return Answer(call);
        });
        routes.Change("/user/collectMiniEventsMilestoneReward", call =>
        {
            events.Collect(call);
            return Answer(call);
        });
        // Coins and cash are paid first; a call that finds neither gives the other things that are
        // left.
        routes.Change("/user/collectMiniEventsUncollectedReward", events.CollectLeft);
        routes.Change("/user/buyMiniEventsBooster", call => new MiniEventsBoostResponse { boosterData = events.BuyBoost(call) });
    }

    private MiniEventsWithReceipt Answer(ApiCall call) => new() { miniEventsData = events.EventOf(call.Pid) };

    private void AddEvent(string pid, JSONNode answer)
    {
        answer["miniEventsData"] = Records.ToNode(events.EventOf(pid));
        if (events.LeftOf(pid) is { } left) answer["miniEventsUncollectedRewards"] = Records.ToNode(left);
    }

    public override void OnLogin(ApiCall call, JSONNode user) => AddEvent(call.Pid, user);
    public override void OnReceipt(ApiCall call, JSONNode receipt) => AddEvent(call.Pid, receipt);
    public override void OnTaskProgress(string pid, TaskProgress progress) => progress.miniEvents = events.ProgressOf(pid);

    public override void OnRefreshedRewards(ApiCall call, JSONNode answer)
    {
        // Ids join the event's number and the step: with four rewards in event 3, rewards holds
        // 3_0 to 3_2 and finalReward 3_3.
        var told = events.EventOf(call.Pid);
        answer.AddPart(new MiniEventRefresh
        {
            miniEventsData = new()
            {
                rewards = [.. told.Rewards.Select(reward => new MiniEventRefresh.RewardName { rewardId = reward.rewardId })],
                finalReward = new() { rewardId = told.FinalReward!.rewardId },
            }
        });
    }

    public override bool OnClip(ApiCall call, string placement, IReadOnlyDictionary<string, string> parameters)
    {
        if (placement is not (BoostClips or KeyClips)) return false;
        events.Watch(call.Pid, forKeys: placement == KeyClips);
        return true;
    }

    public override TableFeature? JoinTable(TableKind kind) => kind.IsTutorial ? null : new TableDeeds(events.Count);

    public override void OnGameStarts(string pid, Perks perks) => events.BeginGame(pid);

    public override void OnGameFinished(GameResult result)
    {
        // Count must come before End: it adds to keysInGame, which End writes into the result and
        // sets back to 0. A lost game passes Win 0 times, so it brings nothing for that deed.
        events.Count(result.Pid, PlayedAt.Of(result), (QuestDeed.Play, 1), (QuestDeed.Win, result.Won ? 1 : 0));
        events.End(result);
    }

    /// <summary>
    /// With a default game, the keys stay out of keysInGame, and so out of a game's result.
    /// </summary>
    public override void OnDeed(string pid, QuestDeed deed) => events.Count(pid, default, (deed, 1));
}
