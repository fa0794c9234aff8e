using static Duzu.PacketConstants;

namespace Duzu;

/// <summary>The link to the router, open while the player is signed in: over it the server speaks without being asked.</summary>
public sealed class RouterController : AbstractController<RouterController>, Vantor.ExposedInterface.IRouterController
{
    private const int MIN_SEQID_DISTANCE = 10_000, MAX_SEQID = 10_000_000;

    /// <summary>Seconds after a receipt was asked for until another one may be.</summary>
    private const int ReceiptPause = 60;

    private static bool isFirstJoin_ = true;
    private readonly RouterLine[] lines_ = [.. FeatureList.Rows<RouterLine>()];

    private readonly Dictionary<string, int> clientSeqIDMap_ = [], serviceSeqIDMap_ = [];
    private RouterConnectionHandler serverConnHandler_ = null!;
    private string defaultRouter_ = "";
    private List<string> fallBackRouters_ = [];
    private bool isConnected_, hasAnswered_, hasJoined_;
    private long renewedAt_;

    public bool IsConnected() => isConnected_;
    internal bool HasBackupRouters() => fallBackRouters_.Count > 0;
    internal string GetFallbackRouter(int count) => fallBackRouters_[count % fallBackRouters_.Count];

    protected override void Initialize()
    {
        serverConnHandler_ = new SceneObject("routerConnectionHandler").AddComponent<RouterConnectionHandler>();
        serverConnHandler_.Object.SurviveSceneChanges();
        serverConnHandler_.OnOpenListener = Join;
        serverConnHandler_.OnCloseListener = OnClose;
        serverConnHandler_.OnMessageListener = OnMessage;
    }

    /// <summary>Closes the line at once: a line that opens in this very frame would belong to the next player.</summary>
    public override void Reset()
    {
        serverConnHandler_.Object.DestroyNow();
        base.Reset();
    }

    protected override void OnDestroyed()
    {
        if (serverConnHandler_.Exists()) serverConnHandler_.Object.Destroy();
        base.OnDestroyed();
    }

    /// <summary>Notes where the router is, as the server says at login.</summary>
    internal void OnUserGetResponse(UserGetResponse data) => (defaultRouter_, fallBackRouters_) = (data.user.newDefaultRouter, data.user.fallback_routers);

    /// <summary>Connects to the router, now that the server has confirmed the player.</summary>
    internal void OnReady()
    {
        if (!isConnected_ && defaultRouter_.Length > 0) serverConnHandler_.ConnectToRouter(defaultRouter_);
    }

    private void Join()
    {
        hasAnswered_ = false;
        if (UserController.GetCurrentUser() is not { } player) return;
        if (player.Receipt.Length == 0)
        {
            // Nobody is let in without one. A new one is on its way, or asked for now.
            UserController.Instance.AddReceiptFetchListener(JoinWithReceipt);
            UserController.Instance.FetchPlayerReceipt(false);
            return;
        }
        serverConnHandler_.SendPacket(new WsRouterMessage<JoinRouterPacketParams>(ROUTER_SERVICE.ROUTER, ROUTER_URI.JOIN, 0, player.Pid, new()
        {
            DU = DuzuCache.Duid, AL = isFirstJoin_, SSQ = NumberOf(serviceSeqIDMap_), CSQ = NumberOf(clientSeqIDMap_),
        }) { AT = player.Receipt });
    }

    private void JoinWithReceipt(bool failed)
    {
        UserController.Instance.RemoveReceiptFetchListener(JoinWithReceipt);
        if (!failed && UserController.GetCurrentUser() is { Receipt.Length: > 0 }) Join();
    }

    private static SequenceMapping? NumberOf(Dictionary<string, int> numbers) =>
        numbers.TryGetValue(ROUTER_SERVICE.STATUS, out var number) ? new() { ST = number } : null;

    private void OnClose(string reason)
    {
        isConnected_ = false;
        // A receipt holds for some hours: after a night without a link the router wants another one. A gateway hangs up on any.
        if (hasAnswered_ || reason != "" || Math.Abs(Utils.SecondsNow() - renewedAt_) < ReceiptPause) return;
        renewedAt_ = Utils.SecondsNow();
        UserController.Instance.FetchPlayerReceipt(false);
    }

    private void OnMessage(string text)
    {
        var message = JSONNode.ParseOrNone(text);
        var (service, uri, number, payload) =
            (message[HEADER.ROUTER_HEADER].Text, message[HEADER.URI].Text, message[HEADER.SEQUENCE_ID].Int, message[HEADER.PAYLOAD]);
        switch (service, uri)
        {
            case (ROUTER_SERVICE.ROUTER, ROUTER_URI.JOIN_ACK):
                OnJoined(Records.Read<RouterJoinAckPacket>(payload));
                break;
            case (ROUTER_SERVICE.ROUTER, ROUTER_URI.REJECT_CONNECTION):
                OnConnectionRejectPacket();
                break;
            case (_, ROUTER_URI.SERVICE_CONNECT_ACK or ROUTER_URI.RECONNECT_ACK):
                serviceSeqIDMap_[service] = number;
                if (service == ROUTER_SERVICE.STATUS) StatusController.Instance.onStatusGetAck();
                break;
            case (ROUTER_SERVICE.STATUS, ROUTER_URI.STATUS_UPDATE):
                // With 0 the server begins to count anew.
                if (number != 0 && number != serviceSeqIDMap_.GetValueOrDefault(service) + 1)
                {
                    // One before it was lost.
                    StatusController.Instance.OnReconnect();
                    return;
                }
                serviceSeqIDMap_[service] = number;
                break;
        }
        foreach (var line in lines_) if (line.Service == service) line.Take(message);
        RouterMessages.Tell(service, uri, payload);
    }

    private void OnJoined(RouterJoinAckPacket answer)
    {
        isConnected_ = hasAnswered_ = true;
        isFirstJoin_ = false;
        Server.EndSilence();
        serverConnHandler_.OnRouterJoined();
        foreach (var service in answer.RouterServices) clientSeqIDMap_[service] = serviceSeqIDMap_[service] = 0;
        StatusController.Instance.OnReconnect();
        // Nobody could tell what was given while the line was away. The first one follows a login, which has told everything.
        if (hasJoined_) GrantsFeature.AskAgain();
        hasJoined_ = true;
        foreach (var line in lines_) line.Joined?.Invoke();
    }

    private void OnConnectionRejectPacket()
    {
        isConnected_ = false;
        serverConnHandler_.OnKicked();
        foreach (var line in lines_) line.Rejected?.Invoke();
    }

    /// <summary>Sends a message; it's lost while there is no link.</summary>
    /// <param name="managed">Whether the service counts this message.</param>
    public void SendMessage<T>(string routerHeader, string payloadURI, T payload, bool managed) =>
        serverConnHandler_.SendPacket(new WsRouterMessage<T>(routerHeader, payloadURI, managed ? NextNumber(routerHeader, payloadURI) : 0,
            UserController.GetCurrentUser()?.Pid ?? "", payload));

    /// <summary>Numbers a message in a service's own form, and sends it. It's lost while there is no link.</summary>
    public void SendPacket<T>(WsRouterMessage<T> msg)
    {
        (msg.PID, msg.SQ) = (UserController.GetCurrentUser()?.Pid ?? "", clientSeqIDMap_[msg.HD] = clientSeqIDMap_.GetValueOrDefault(msg.HD) + 1);
        serverConnHandler_.SendPacket(msg);
    }

    private int NextNumber(string service, string uri)
    {
        var number = clientSeqIDMap_.GetValueOrDefault(service);
        return clientSeqIDMap_[service] = uri == ROUTER_URI.SERVICE_CONNECT ? getRandomSeqId(number) : number + 1;
    }

    /// <summary>A first number for messages, far from the one before, so that nobody takes the new connection for the old one.</summary>
    private static int getRandomSeqId(int current) => current <= 10 * MIN_SEQID_DISTANCE
        ? Random.Shared.Next(current + MIN_SEQID_DISTANCE, MAX_SEQID) : Random.Shared.Next(0, current - MIN_SEQID_DISTANCE);
}

public sealed class RouterFeature : Feature
{
    public override void OnSettled(UserGetResponse answer)
    {
        if (answer.OfflineUser) return;
        RouterController.Instance.OnUserGetResponse(answer);
        RouterController.Instance.OnReady();
    }
}
