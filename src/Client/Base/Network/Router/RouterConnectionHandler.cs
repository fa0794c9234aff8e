namespace Duzu;

/// <summary>
/// Keeps the one link to the router alive: connects again when it is lost, goes to other routers when one stays silent, and
/// holds an old line open until a new one speaks.
/// </summary>
public sealed class RouterConnectionHandler : Component
{
    private const float HEARTBEAT_CHECK_TIMER = 7, JOIN_ACK_TIMEOUT_SECONDS = 10, ReconnectInterval = 2;
    private const int MAX_MISSED_HEARTBEATS = 3, MAX_CONNECT_TRY_FOR_PORT_SWITCH = 3, MAX_CONNECT_TRY_FOR_FALLBACK = 4;
    private const int SecurePort = 443, PlainPort = 80;

    private TCPConnection? currentConnection_, oldConnection_;
    private string currentURL_ = "";
    private int numHeartbeatMissed_, reconnectCount_;
    private long connectionCreateStartTime_;
    /// <summary>Whether the link is being restored: from a failure, or a silence, to the next join.</summary>
    private bool reconnecting_;
    private bool kicked_;

    public Action OnOpenListener { private get; set; } = () => { };
    public Action<string> OnMessageListener { private get; set; } = _ => { };
    /// <summary>Called when the link is lost; the next one is already on its way.</summary>
    public Action<string> OnCloseListener { private get; set; } = _ => { };

    private static ushort DefaultPort => (ushort)(DuzuCache.IsSocketOver443DisabledRouter ? PlainPort : SecurePort);

    public void ConnectToRouter(string url)
    {
        if (kicked_) return;
        currentURL_ = reconnectCount_ >= MAX_CONNECT_TRY_FOR_FALLBACK && RouterController.Instance.HasBackupRouters()
            ? RouterController.Instance.GetFallbackRouter(reconnectCount_)
            : url;
        // Whoever connects ends the player's game on another device.
        if (SessionController.Instance.OfflineLoad || Network.Reachability == Reachability.NotReachable || Stage.IsAlone)
        {
            ScheduleReconnect();
            return;
        }
        Close(ref currentConnection_);
        var address = currentURL_.Split(':');
        var port = address.Length == 1 ? DefaultPort : ushort.TryParse(address[1], out var named) ? named : SecurePort;
        connectionCreateStartTime_ = Utils.MillisecondsNow();
        currentConnection_ = TCPConnection.Create(address[0], port);
        currentConnection_.OnOpen(OnOpen);
        currentConnection_.OnMessage(OnMessage);
        currentConnection_.OnError(OnError);
        currentConnection_.OnClose(OnClose);
        currentConnection_.ConnectWs();
        numHeartbeatMissed_ = 0;
        Cancel(nameof(Reconnect));
    }

    private void Reconnect() => ConnectToRouter(currentURL_);

    private void ScheduleReconnect()
    {
        Cancel(nameof(Reconnect));
        if (!kicked_) Schedule(Reconnect, ReconnectInterval, ReconnectInterval);
    }

    private void OnOpen(Connection connection)
    {
        if (connection != currentConnection_) return;
        Restart(CheckHeartbeat, HEARTBEAT_CHECK_TIMER, HEARTBEAT_CHECK_TIMER);
        Restart(CheckJoinAck, JOIN_ACK_TIMEOUT_SECONDS);
        numHeartbeatMissed_ = 0;
        Count("socket_create_time", currentURL_, count: Utils.MillisecondsNow() - connectionCreateStartTime_);
        OnOpenListener();
        Close(ref oldConnection_);
    }

    private void Restart(Action call, float delay, float interval = 0)
    {
        Cancel(call.Method.Name);
        Schedule(call, delay, interval);
    }

    /// <summary>Notes that the router has let the player in, and forgets the failures before.</summary>
    public void OnRouterJoined()
    {
        Cancel(nameof(CheckJoinAck));
        numHeartbeatMissed_ = reconnectCount_ = 0;
        reconnecting_ = false;
    }

    private void CheckJoinAck()
    {
        if (currentConnection_ == null) return;
        Close(ref currentConnection_);
        ProcessConnectionFailure("join_ack_timeout");
    }

    private void OnError(Connection connection, string error) => Lose(connection, error, error);
    private void OnClose(Connection connection, string reason) => Lose(connection, "close", reason);

    private void Lose(Connection connection, string how, string reason)
    {
        var isCurrent = connection == currentConnection_;
        Count("error", isCurrent ? "current" : "old", how);
        TogglePort();
        connection.Close();
        if (!isCurrent)
        {
            oldConnection_ = null;
            return;
        }
        currentConnection_ = null;
        ProcessConnectionFailure(reason);
    }

    private void ProcessConnectionFailure(string reason)
    {
        Cancel(nameof(CheckJoinAck));
        reconnecting_ = true;
        reconnectCount_++;
        ScheduleReconnect();
        OnCloseListener(reason);
    }

    /// <summary>After some failures, switches between the ports 443 and 80, if the configuration says that 443 may be closed.</summary>
    private void TogglePort()
    {
        if (!ConfigurationController.Instance.BaseConfiguration.DisableSocket443 || reconnectCount_ < MAX_CONNECT_TRY_FOR_PORT_SWITCH) return;
        TW.StatsController.CountV2("debug", 1, "router_toggle_port_error", $"{DefaultPort}");
        DuzuCache.IsSocketOver443DisabledRouter = !DuzuCache.IsSocketOver443DisabledRouter;
    }

    private void OnMessage(Connection connection, string text)
    {
        if (connection == oldConnection_)
        {
            // The old line speaks again before the new one has opened: it goes on.
            Close(ref currentConnection_);
            (currentConnection_, oldConnection_) = (oldConnection_, null);
            reconnecting_ = false;
            Count("old_connection", "recovered");
        }
        numHeartbeatMissed_ = 0;
        if (text == RouterText.HEART_BEAT) SendHeartBeat();
        else OnMessageListener(text);
    }

    private void SendHeartBeat() => currentConnection_?.SendMessage(RouterText.HEART_BEAT);

    /// <summary>Counts the checks since the last message. After three the router counts as silent, and a new line is opened beside the old one.</summary>
    private void CheckHeartbeat()
    {
        if (++numHeartbeatMissed_ < MAX_MISSED_HEARTBEATS || reconnecting_) return;
        Close(ref oldConnection_);
        (oldConnection_, currentConnection_) = (currentConnection_, null);
        reconnecting_ = true;
        Reconnect();
    }

    public void SendPacket(object message) => currentConnection_?.SendMessage(RouterText.Of(message));

    /// <summary>Ends the link: the router wants nothing more of this player.</summary>
    public void OnKicked()
    {
        kicked_ = true;
        CancelAll();
        Close(ref currentConnection_);
    }

    private static void Close(ref TCPConnection? connection)
    {
        connection?.Close();
        connection = null;
    }

    protected override void OnDestroyed()
    {
        Close(ref currentConnection_);
        Close(ref oldConnection_);
    }

    private void Count(string phylum, string classs, string family = "", long count = 1) =>
        TW.StatsController.CountV2("debug", (int)count, "network", phylum, classs, family,
            currentConnection_?.ConnectAddress is { Length: > 0 } address ? $"{address}:{DefaultPort}" : "");
}
