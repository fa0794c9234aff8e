/*
 * Connects the collection event to the server, while CollectionEvents does the work and keeps the
 * players' progress. API routes, login, clips and purchases go straight to it, and leaderboard
 * messages reach it through the listener that the constructor registers. Games take a longer way:
 * JoinTable hands out a TableCollection, and OnGameFinished looks up the player's one to finish
 * it.
 */
using System.Collections.Concurrent;
using static Duzu.PacketConstants;

namespace Duzu.Backend.CollectionEvent;

/// <summary>An event for some days: tokens lie on the boards of online games.</summary>
public sealed class CollectionEventFeature : Feature
{
    private readonly CollectionEvents events_;
    /// <summary>
    /// Keyed by player id and shared with the TableCollection objects from JoinTable; this class
    /// itself only looks entries up.
    /// </summary>
    private readonly ConcurrentDictionary<string, TableCollection> tables_ = [];

    public CollectionEventFeature(CollectionEvents events, Routers routers)
    {
        events_ = events;
        routers.Listen(ROUTER_SERVICE.GLOBAL_LEADERBOARD, (pid, uri, message) =>
        {
            if (uri == ROUTER_URI.SERVICE_CONNECT) events_.Connect(pid, Records.Read<GlobalLeaderboardServiceConnectPacketParams>(message[HEADER.PAYLOAD]));
            else if (uri == ROUTER_URI.GLOBAL_LEADERBOARD.FETCH) events_.TellPlayers(pid);
        });
    }

    public override void Map(Routes routes)
    {
        routes.Change("/user/collectible/claim", events_.Collect);
        routes.Change("/user/collectible/claimfree", events_.CollectFree);
        routes.Change("/user/collectible/claimuncollected", events_.CollectLeft);
        // Join checks the steps reached, so a call that comes too early puts nobody into a group,
        // and the answer is the same.
        routes.Change("/user/collectible/unlockLeaderboard", call =>
        {
            events_.Unlock(call);
            return new DummyPayload();
        });
        routes.Change(ClaimGlobalReward.Path, events_.CollectResult);
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer) =>
        answer["CE"] = Records.ToNode(events_.EventFor(call.Pid, call["collection_version"]));

    /// <summary>
    /// True means that the placement belongs to the event, even if Add brought nothing because the
    /// player takes no part.
    /// </summary>
    public override bool OnClip(ApiCall call, string placement, IReadOnlyDictionary<string, string> parameters)
    {
        if (placement != CollectionEvents.Placement) return false;
        events_.Add(call.Pid, events_.Rules.Clip);
        return true;
    }

    /// <summary>
    /// Null leaves other packs alone; an empty list means that the tokens were added. Without an
    /// event, 50 tokens become 50 * 20 = 1000 coins.
    /// </summary>
    public override IReadOnlyList<Reward>? Sell(Order order) => events_.Sell(order);

    public override void OnPurchase(ApiCall call, string pack, JSONNode result)
    {
        // After the event it has brought coins in place of tokens.
        if (events_.FindPack(new(call.Pid, pack, [], ServerTime.Now)) != null && events_.PointsOf(call.Pid) is > 0 and var points)
            result["CE"] = Records.ToNode(new CollectionPurchase { Progress = points });
    }

    public override TableFeature? JoinTable(TableKind kind) => new TableCollection(events_, tables_);

    public override void OnGameFinished(GameResult result)
    {
        // Whoever has left may play elsewhere by now.
        if (!result.HasLeft && tables_.TryGetValue(result.Pid, out var table)) table.Finish(result);
    }
}
