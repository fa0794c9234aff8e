namespace Duzu.Backend.Vantor;

/// <summary>The services that live events need, and the ways to tell players of them.</summary>
[Service]
public sealed class LiveOps(PlayerStates states, PlayerStore players, Purses purses, Grants grants, Database database, ContentFiles content, Routers routers)
{
    public PlayerStates States => states;
    public PlayerStore Players => players;
    public Purses Purses => purses;
    public Grants Grants => grants;
    public Database Database => database;
    public ContentFiles Content => content;

    public static IReadOnlyDictionary<string, int> NoVersions { get; } = new Dictionary<string, int>();

    /// <summary>Tells a player who hasn't asked that something has changed. Whoever isn't there hears of it when they come.</summary>
    public void Tell(string pid, ILiveFeature feature, IReadOnlyDictionary<string, int>? known = null) =>
        Tell(pid, feature, PacketConstants.ROUTER_URI.SERVICE_CONNECT_ACK, () => Records.ToNode(feature.PayloadFor(pid, known ?? NoVersions)));

    /// <summary>Tells a change to a player who has asked for more than everybody is told.</summary>
    public void TellMore(string pid, ILiveFeature feature, IReadOnlyDictionary<string, int>? known = null) =>
        Tell(pid, feature, PacketConstants.ROUTER_URI.URI_FEATURE_GET_ACK, () => feature.Get(pid, known ?? NoVersions));

    private void Tell(string pid, ILiveFeature feature, string uri, Func<JSONNode> tell) => database.AfterChange(() =>
    {
        if (routers.IsPresent(pid)) Send(pid, () => new VantorWsRouterMessage<JSONNode>(feature.Uri, uri, tell()));
    });

    /// <summary>Sends a message with what is newest as it goes out.</summary>
    internal void Send<T>(string pid, Func<VantorWsRouterMessage<T>> tell) => database.Change(() => routers.Send(pid, tell()));
}
