using System.Collections;
using Duzu;
using static Duzu.PacketConstants;

namespace Vantor;

// The router's service "VTR".
public sealed partial class VantorController
{
    private const float LongestWait = 5;

    private List<string> m_eligibleFeatures = [];

    /// <summary>What all live events have in common of the player: the orbs, and who has brought them into the game.</summary>
    public VantorPlayerMeta PlayerMeta { get; private set; } = new();
    public News PlayerMetaChanged { get; } = new();
    /// <summary>Told when the player may have more orbs, or fewer.</summary>
    public News OnEconomyUpdate { get; } = new();

    /// <summary>Adds the orbs that an answer has given or, below 0, taken. The server's own number follows later.</summary>
    public void UpdateBlueOrbs(long count) => Update(PlayerMeta.Economy.blueOrbs, count);
    public void UpdateGoldOrbs(long count) => Update(PlayerMeta.Economy.goldOrbs, count);

    private void Update(Economy orbs, long count)
    {
        if (count == 0) return;
        orbs.free += count;
        OnEconomyUpdate.Tell();
    }

    /// <summary>Whether the server has sent the state of events. Until then only those that the device has kept are known.</summary>
    public bool HasServerAnswered => resolver.IsCompleted(GameEventState.VantorServiceConnectReceived);

    private bool IsAllTold =>
        HasServerAnswered && Features.All.All(feature => feature.IsTold || !IsUserEligibleForFeature(feature.FeatureUri));

    /// <summary>
    /// Opens something once the server has sent the state of all events, or after some seconds. Players who start the game by a link are in the lobby
    /// before that.
    /// </summary>
    public void WhenTold(Action open)
    {
        if (IsAllTold) open();
        else ApplicationController.Instance.StartRoutine(Wait());

        IEnumerator Wait()
        {
            var until = Clock.RealTime + LongestWait;
            yield return Engine.Wait.Until(() => IsAllTold || Clock.RealTime > until || NetworkController.Instance.IsUserOffline());
            if (SceneController.Instance.IsInLobby()) open();
        }
    }

    /// <summary>Whether the server has named the feature for this player.</summary>
    public bool IsUserEligibleForFeature(string featureUri) => m_eligibleFeatures.Contains(featureUri);

    /// <summary>Asks the server for the state of all live events, and of the player's orbs.</summary>
    public void SendVantorServiceConnect()
    {
        if (sessionInitialized) SendServiceConnect(FEATURE_URI.Vantor, new()
        {
            NV = VANTOR_CLIENT_VERSION, FURD = Features.BuildVantorZeroFeatureParams(ZeroPacketAggregatedServiceConnect.Features),
        });
    }

    public void SendVantorServiceConnectOnGameEnd()
    {
        foreach (var uri in GameEndServiceConnect.Features) SendFeatureServiceConnectForced(uri);
    }

    /// <summary>Asks the server for the state of one feature.</summary>
    public void SendFeatureServiceConnectForced(string featureUri)
    {
        if (IsUserEligibleForFeature(featureUri)) Features.HandleFeatureConnection(featureUri, JSONNode.None);
    }

    /// <summary>Asks the server for the state of features. What the client doesn't know is left out, as servers don't expect a null there.</summary>
    internal void SendServiceConnect(string featureUri, VANTORServiceConnectPacketParams known) =>
        Send(featureUri, ROUTER_URI.SERVICE_CONNECT, Records.ToNode(known));

    internal void Send<T>(string featureUri, string uri, T payload) =>
        VantorBridge?.RouterController.SendPacket(new VantorWsRouterMessage<T>(featureUri, uri, payload));

    /// <summary>Hands a message of the router to the library or to one of its features.</summary>
    /// <param name="message">The whole message.</param>
    public void OnRouterMessageReceived(JSONNode message)
    {
        var (uri, feature, payload) = (message[HEADER.URI].Text, message["FUR"].Text, message[HEADER.PAYLOAD]);
        if (feature == FEATURE_URI.Vantor)
        {
            if (uri == ROUTER_URI.SERVICE_CONNECT_ACK && payload.IsObject) HandleVantorServiceConnectAck(payload);
        }
        else Features.GetFeatureControllerInternal(feature)?.HandleFeatureMessage(uri, payload);
    }

    private void HandleVantorServiceConnectAck(JSONNode payload)
    {
        var told = Records.Read<VANTORServiceConnectAckPacketParams>(payload);
        if (told.Now > 0) DuzuCache.ServerSecondsAhead = told.Now - Utils.SecondsNow();
        m_eligibleFeatures = told.FURS;
        foreach (var uri in m_eligibleFeatures)
            Engine.Log.Guard(() => Features.HandleFeatureConnection(uri,
                ZeroPacketAggregatedServiceConnect.Features.Contains(uri) ? payload["FURD"][uri] : JSONNode.None));
        // What waits for the album's state goes on when there is no album. It isn't named then, or a number stands in its place.
        if (!IsUserEligibleForFeature(FEATURE_URI.Album) || payload["FURD"][FEATURE_URI.Album] is { Exists: true, IsObject: false })
            RegisterGameLifeCycleEvent(GameEventState.AlbumServiceConnected);
        PlayerMeta = told.CI;
        OnEconomyUpdate.Tell();
        RegisterGameLifeCycleEvent(GameEventState.VantorServiceConnectReceived);
        PlayerMetaChanged.Tell();
    }
}
