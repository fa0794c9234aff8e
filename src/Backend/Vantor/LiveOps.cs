using Duzu.Backend.Players;
using Duzu.Backend.Presence;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;

namespace Duzu.Backend.Vantor;

/// <summary>What live events are made of, and the way to those who are in them.</summary>
[Service]
public sealed class LiveOps(PlayerStates states, PlayerStore players, Purses purses, Grants grants, Database database, ContentFiles content, Routers routers)
{
    public PlayerStates States => states;
    public PlayerStore Players => players;
    public Purses Purses => purses;
    public Grants Grants => grants;
    public Database Database => database;
    public ContentFiles Content => content;

    private static readonly Dictionary<string, int> noVersions_ = [];

    /// <summary>Something has changed for a player who hasn't asked. Whoever isn't there hears of it when they come.</summary>
    public void Tell(string pid, ILiveFeature feature) => Tell(pid, feature, PacketConstants.ROUTER_URI.SERVICE_CONNECT_ACK, noVersions_);

    internal void Tell(string pid, ILiveFeature feature, string uri, IReadOnlyDictionary<string, int> known) => database.AfterChange(() =>
    {
        if (routers.IsPresent(pid)) Send(pid, () => new VantorRouterMessage<FeaturePayload>(feature.Uri, uri, feature.Tell(pid, known)));
    });

    /// <summary>Whatever is said last is the newest.</summary>
    internal void Send<T>(string pid, Func<VantorRouterMessage<T>> tell) => database.Change(() => routers.Send(pid, tell()));
}
