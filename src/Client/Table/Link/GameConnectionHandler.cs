namespace Duzu;

public sealed class GameWsOpenEventArgs(bool fromReconnect) : EventArgs
{
    /// <summary>Whether the match that was running goes on over the new line.</summary>
    public bool FromReconnect => fromReconnect;
}

/// <summary>The kind of address that was tried last.</summary>
public enum ConnectionType { WS_443, WS_80, WSS, WS_MAX, DOMAIN_WS, DOMAIN_WSS }

/// <summary>
/// Keeps the link to the game server: connects, notices silence, and reconnects without losing the match. A new line is opened beside the old one, and
/// whichever speaks first goes on.
/// </summary>
public sealed partial class GameConnectionHandler : Component
{
    private const int LocalSessions = 99999;

    private Connection? gameServerConn_;
    private Connection? oldServerConn_;
    private long wsCreateStartTime_;
    private bool userInitiatedDisconnect_;
    private bool offline_;
    private string lastTriedServerAddress_ = "";
    private Action<GameWsOpenEventArgs>? openListener_;
    private Action<string>? messageListener_, closeListener_;
    private IGameSession session_ = null!;

    public GameReconnectionHandler gameReconnectionHandler { get; private set; } = null!;

    /// <summary>Milliseconds that the present line took to open.</summary>
    public long WsCreateTime { get; private set; }
    /// <summary>The length of the last message.</summary>
    public long PacketSize { get; private set; }
    /// <summary>When the last message came, in seconds of <see cref="Utils.SteadyNow"/>, which is no time of day.</summary>
    public long LastPacketTime { get; private set; }

    /// <summary>Creates a handler, with its <see cref="GameReconnectionHandler"/>, on an object that outlives scenes.</summary>
    public static GameConnectionHandler Create(IGameSession session)
    {
        var handler = new SceneObject(nameof(GameConnectionHandler)).AddComponent<GameConnectionHandler>();
        handler.session_ = session;
        handler.gameReconnectionHandler = new(handler, session);
        handler.Object.SurviveSceneChanges();
        return handler;
    }

    /// <summary>Makes the line to an address.</summary>
    public Func<string, Connection> Dial { get; set; } = address =>
        address.Contains("wss") ? SharpConnection.Create(address) : DotNetConnection.Create(address);

    public void OnOpenListener(Action<GameWsOpenEventArgs> listener) => openListener_ = listener;
    public void OnMessageListener(Action<string> listener) => messageListener_ = listener;

    public bool IsSocketOpen() => gameServerConn_.Exists() && gameServerConn_.IsReadyState();
    public string GetAddressToCurrentConnection() => gameServerConn_?.URL ?? "";
    public string GetLastTriedServerAddress() => lastTriedServerAddress_;

    public void ConnectToGameServer(string address)
    {
        Count("game_start_error", "net_connect", address, Network.Reachability.ToString(), session_.IsInitialized.ToString());
        LogFirstDay("start7");
        offline_ = false;
        if (string.IsNullOrEmpty(address))
        {
            LogFirstDay("start8");
            ScheduleRetry(RETRY_JOIN_INTERVAL);
            return;
        }
        CloseConnection(ref gameServerConn_);
        lastTriedServerAddress_ = address;
        Count("game_start_error", "try_dot_net_ws", address);
        Attach(Dial(address));
        gameServerConn_!.ConnectWs();
        numHeartbeatsMissed_ = 0;
        userInitiatedDisconnect_ = false;
    }

    /// <summary>Connects to the server on this device.</summary>
    public void ConnectToOfflineServer()
    {
        CloseConnection(ref gameServerConn_);
        offline_ = true;
        Attach(OfflineConnection.Create($"localhost_{Random.Shared.Next(LocalSessions)}"));
        gameServerConn_!.ConnectWs();
    }

    private void Attach(Connection connection)
    {
        gameServerConn_ = connection;
        wsCreateStartTime_ = Utils.MillisecondsNow();
        connection.OnOpen(OnOpen);
        connection.OnMessage(OnMessage);
        connection.OnError(OnError);
        connection.OnClose(OnClose);
    }

    private void OnOpen(Connection connection)
    {
        if (connection != gameServerConn_)
        {
            if (IsSocketOpen()) return;
            // A slow line that was put aside for the next one is there first: it goes on.
            CloseConnection(ref gameServerConn_);
            (gameServerConn_, oldServerConn_, tryReconnect_) = (connection, null, true);
        }
        WsCreateTime = Utils.MillisecondsNow() - wsCreateStartTime_;
        openListener_?.Invoke(new(tryReconnect_));
        tryReconnect_ = reconnectInProgress_ = false;
        numHeartbeatsMissed_ = 0;
        WatchSilence();
        session_.Servers.ResetWssErrorStats();
        Count("game_start_error", "net_open", connection.URL);
        Follow(Network.Changed, OnNetworkChange);
    }

    private void OnMessage(Connection connection, string text)
    {
        if (connection == oldServerConn_ && connection != gameServerConn_)
        {
            // The old line has found its voice again before the new one opened: it goes on.
            if (!tryReconnect_ || IsSocketOpen()) return;
            CloseConnection(ref gameServerConn_);
            (gameServerConn_, oldServerConn_) = (oldServerConn_, null);
            tryReconnect_ = reconnectInProgress_ = false;
            WatchSilence();
            RefreshHeartBeatChecks();
            // While the player read of it, nobody could play: the board is needed as it stands.
            if (gameReconnectionHandler.currentUIState != ReconnectionUIState.NONE) SendPacket(new ReinitializePacket());
        }
        else if (connection != gameServerConn_)
        {
            connection.CloseWs();
            TWLogger.Log("GameConnectionHandler::OnMessage -- message on some old websocket connection");
            return;
        }
        numReconnects_ = numRetries_ = numRetriesBfrPortSwitch_ = numHeartbeatsMissed_ = 0;
        LastPacketTime = Utils.SteadyNow() / 1000;
        PacketSize = text.Length;
        if (!session_.IsOffline()) gameReconnectionHandler.OnPacketRecieved();
        messageListener_?.Invoke(text);
    }

    private void OnError(Connection connection, string error)
    {
        Count("game_start_error", "net_error", "", error, connection.URL, Utils.MillisecondsNow() - wsCreateStartTime_);
        LogFirstDay("start10");
    }

    private void OnClose(Connection connection, string reason)
    {
        TWLogger.Log("GameConnectionHandler::OnClose -- WebSocket Instance closed");
        var current = connection == gameServerConn_;
        Count("game_start_error", "net_onclose", reason, connection.URL, $"{current}_{userInitiatedDisconnect_}_{session_.IsInitialized}",
            Utils.MillisecondsNow() - wsCreateStartTime_);
        LogFirstDay("start9");
        connection.Close();
        if (connection == oldServerConn_) oldServerConn_ = null;
        if (!current) return;
        gameServerConn_ = null;
        if (userInitiatedDisconnect_) CancelAll();
        else
        {
            tryReconnect_ = false;
            if (session_.IsInitialized) closeListener_?.Invoke(reason);
            ScheduleRetry(RETRY_JOIN_DELAY);
            if (Network.Reachability != Reachability.NotReachable) ToggleServer();
        }
        userInitiatedDisconnect_ = false;
    }

    /// <summary>Sends a message. True only when it went out to a server: a game on this device gets it all the same, but the answer is false.</summary>
    public bool SendPacket(WsGameMessage message)
    {
        if (!SendPacket(message.ToText())) return false;
        gameReconnectionHandler.OnPlayerAction(message);
        return true;
    }

    public bool SendPacket(string text)
    {
        // The old line may be heard before the next one opens: what the player does until then goes there.
        var line = IsSocketOpen() ? gameServerConn_ : oldServerConn_;
        if (!line.Exists() || !line.IsReadyState()) return false;
        line.SendMessage(text);
        return !offline_;
    }

    /// <summary>Ends all attempts to reconnect: the player leaves the match, and the close that follows is no lost line.</summary>
    public void Disconnect()
    {
        userInitiatedDisconnect_ = true;
        tryReconnect_ = reconnectInProgress_ = false;
        CancelAll();
        gameReconnectionHandler.CleanupDelayedChecks();
    }

    public void Close()
    {
        CloseConnection(ref gameServerConn_);
        CloseConnection(ref oldServerConn_);
        CancelAll();
    }

    private static void CloseConnection(ref Connection? connection)
    {
        var closing = connection;
        connection = null;
        if (closing.Exists()) closing.CloseWs();
    }

    protected override void OnDestroyed() => Close();

    /// <summary>The kind of the address that was tried last, as its text tells it.</summary>
    public ConnectionType GetConnectionType() =>
        lastTriedServerAddress_ == "" ? ConnectionType.WS_MAX
        : lastTriedServerAddress_.Contains(":443") ? ConnectionType.WS_443
        : lastTriedServerAddress_.Contains(":80") ? ConnectionType.WS_80
        : lastTriedServerAddress_.Contains("wss:") ? ConnectionType.DOMAIN_WSS
        : ConnectionType.DOMAIN_WS;

    public string GetConnectionTypeString(string url) => GetConnectionType() switch
    {
        ConnectionType.WS_MAX when string.IsNullOrEmpty(url) => "",
        ConnectionType.WS_443 => "ws_443",
        ConnectionType.WS_80 => "ws_80",
        ConnectionType.DOMAIN_WSS => "wss",
        _ => "ws",
    };

    public void LogConnectionState() => Count("con_state", $"{userInitiatedDisconnect_}_{reconnectInProgress_}_{tryReconnect_}");

    private static void LogFirstDay(string step) => DuzuDZeroStatsController.LogEvent("visit", "first_game_scene_load", step);

    private static void Count(string kingdom, string phylum = "", string classs = "", string family = "", string genus = "", long count = 1) =>
        TW.StatsController.CountV2("debug", (int)count, kingdom, phylum, classs, family, genus);
}
