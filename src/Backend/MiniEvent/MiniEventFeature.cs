/*
 * Connects MiniEvents to the client's requests, to logins and receipts, and to what players do at
 * tables and elsewhere. Most requests change the state through MiniEvents and then answer with the
 * whole of it, so the client needn't work out the result itself.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Duzu.Backend.Presence;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.MiniEvent;

/// <summary>A short event now and then, with a theme of its own.</summary>
public sealed class MiniEventFeature(MiniEvents events, Routers routers, GameServer games) : Feature
{
    public override void Map(Routes routes)
    {
        routes.MapBundles(MiniEvents.Bundles);
        // Even asking is a change: events.Tell saves a fresh state when another event has replaced
        // the player's last one.
        routes.Change("/user/getMiniEvents", Tell);
        routes.Change("/user/unlockMiniEvents", call =>
        {
            events.Unlock(call.Pid, call.Read<MiniEventRequest>());
            return Tell(call);
        });
        routes.Change("/user/collectMiniEventsMilestoneReward", call =>
        {
            // Read once, as the same request names both the reward and the game to look up.
            var asked = call.Read<MiniEventRequest>();
            events.Collect(call, asked);
            return new MiniEventAnswer { miniEventsData = events.Tell(call.Pid), gameDataHash = games.FindGame(call.Pid, asked) };
        });
        routes.Change("/user/collectMiniEventsUncollectedReward", call =>
        {
            events.CollectLeft(call);
            return Tell(call);
        });
        routes.Change("/user/buyMiniEventsBooster", call =>
        {
            events.BuyBoost(call.Pid, call.Read<MiniEventBonus>());
            return Tell(call);
        });
        routes.Change("/user/watchedForMiniEvents", call =>
        {
            events.Watch(call.Pid, call.Read<MiniEventBonus>());
            return Tell(call);
        });
    }

    private MiniEventAnswer Tell(ApiCall call) => new() { miniEventsData = events.Tell(call.Pid) };

    public override void OnLogin(ApiCall call, JSONNode user) => user["miniEventsData"] = Records.ToNode(events.Tell(call.Pid));
    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["miniEventsData"] = Records.ToNode(events.Tell(call.Pid));

    /// <summary>
    /// Null for goals of other features, and also when no further reward can be reached.
    /// </summary>
    public override int? MissingFor(string pid, string goal) => goal == "miniEvent" ? events.KeysLeft(pid) : null;

    public override TableFeature? JoinTable(TableKind kind) => kind.IsTutorial ? null : new TableDeeds(kind, MiniEventProgression.Key, events.Count);

    /// <summary>
    /// A lost game passes Win with 0 times, which Count ignores. The progress that Count returns
    /// isn't sent from here.
    /// </summary>
    public override void OnGameFinished(GameResult result) =>
        events.Count(result.Pid, new(result.Rule, result.Type, result.Bet), (QuestDeed.Play, 1), (QuestDeed.Win, result.Won ? 1 : 0));

    public override void OnDeed(string pid, QuestDeed deed)
    {
        // No game belongs to such a deed, so the tasks are matched against a default PlayedAt. The
        // player hears of progress through the router.
        foreach (var news in events.Count(pid, default, (deed, 1))) routers.Tell(pid, news);
    }
}
