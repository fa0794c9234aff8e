/*
 * Connects the collection event with routes, logins, receipts and tables, while CollectionEvents
 * keeps the players' progress. Tables that may have tokens get a TableCollection and share
 * tables_, where a table enters a player it describes itself to and takes them out when they
 * leave. A finished game finds its table through that map.
 */
using System.Collections.Concurrent;
using Duzu.Backend.Api;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.CollectionEvent;

/// <summary>An event for some days: tokens lie on the boards of online games. Not where friends meet, who could play into each other's hands.</summary>
public sealed class CollectionEventFeature(CollectionEvents events) : Feature
{
    private readonly ConcurrentDictionary<string, TableCollection> tables_ = [];

    public override void Map(Routes routes)
    {
        // Nothing to change here, but Tell itself can close an old event or enter the player in a
        // new one.
        Change(routes, "/user/collectible", static _ => { });
        Change(routes, "/user/collectible/claim", events.Collect);
        Change(routes, "/user/collectible/claimfree", events.CollectFree);
        Change(routes, "/user/collectible/claimuncollected", events.CollectLeft);
        Change(routes, "/user/collectible/claimresult", events.CollectResult);
    }

    /// <summary>
    /// The answer is told after the change, so it shows the new state.
    /// </summary>
    private void Change(Routes routes, string path, Action<ApiCall> change) => routes.Change(path, call =>
    {
        change(call);
        return new CollectionAnswer { collection = events.Tell(call.Pid) };
    });

    public override void OnLogin(ApiCall call, JSONNode user) => user["collectionEvent"] = Records.ToNode(events.Tell(call.Pid));
    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["collectionEvent"] = Records.ToNode(events.Tell(call.Pid));

    public override TableFeature? JoinTable(TableKind kind) => kind.HasCode || !events.IsOpen ? null : new TableCollection(events, kind, tables_);

    public override void OnGameFinished(GameResult result)
    {
        // Whoever has left may play elsewhere by now.
        if (!result.HasLeft && tables_.TryGetValue(result.Pid, out var table)) table.Finish(result.Pid, result.Win);
    }
}
