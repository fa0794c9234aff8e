namespace Duzu;

// What happens when the server can't be heard.
public sealed partial class GameConnectionHandler
{
    private const int MAX_JOIN_RETRIES = 3;
    private const int NUM_MISSED_HEARTBEATS = 3;
    private const int MAX_RECONNECT_RETRIES = 5;
    private const float FirstHeartbeat = 1;
    private const float HEARTBEAT_INTERVAL = 7;
    /// <summary>Seconds between tries, while no address is known and after a lost line.</summary>
    private const float RETRY_JOIN_INTERVAL = 10, RETRY_JOIN_DELAY = 3;
    /// <summary>Seconds of silence after which the player is asked whether the game should go on trying to reconnect.</summary>
    private const long RECONNECT_LAYER_THRESHOLD = 30;

    private int numReconnects_;
    private int numRetries_;
    private int numRetriesBfrPortSwitch_;
    private int numHeartbeatsMissed_;
    /// <summary>Whether a new line is being opened beside the old one.</summary>
    private bool tryReconnect_;
    private bool reconnectInProgress_;

    /// <summary>Whether the player is being asked if the game should go on trying.</summary>
    public bool WaitForReconnectPrompt { get; private set; }

    public bool IsReconnecting() => reconnectInProgress_;

    /// <summary>Whether reconnecting has been tried long enough to ask the player.</summary>
    public bool HasGivenUp(int attempts) => attempts > MAX_RECONNECT_RETRIES && Utils.SteadyNow() / 1000 - LastPacketTime > RECONNECT_LAYER_THRESHOLD;

    private void ScheduleRetry(float seconds)
    {
        if (!session_.IsInitialized) Start(RetryJoin, seconds);
        else if (!WaitForReconnectPrompt) Start(Reconnect, seconds);
        else Count("reconnectionRetry", "noMethodCall", $"{true}_{WaitForReconnectPrompt}");
    }

    private void Start(Action call, float seconds)
    {
        // Each try ends the one before, which takes as long when the game runs fast.
        if (!IsScheduled(call.Method.Name)) Schedule(call, seconds, seconds * Clock.Pace);
    }

    private bool EndUnwanted()
    {
        if (!session_.IsUnwanted) return false;
        session_.Disconnect(false, GameExitType.GAME_INTERNAL, "");
        return true;
    }

    private static int RetryLimit => Math.Max(MAX_JOIN_RETRIES, UserController.GetCurrentUser()?.CurrentLiveServerAddresses.Count ?? 0);

    private void RetryJoin()
    {
        if (Stage.IsAlone || EndUnwanted()) return;
        // A first game that begins by itself has its own time; whoever has chosen one waits for an answer.
        if (numRetries_ < RetryLimit || SceneController.Instance.IsInLoading() && !StartScreen.IsShown)
        {
            numRetries_++;
            numRetriesBfrPortSwitch_++;
            var address = session_.Servers.GetCurrentLiveServerAddressForGame(numRetries_);
            ConnectToGameServer(address.Length > 0 ? address : session_.Servers.GetLiveServerAddressForGame(0));
            return;
        }
        numRetries_ = 0;
        Cancel(nameof(RetryJoin));
        session_.Servers.IncrementWsErrorForStats();
        gameReconnectionHandler.ShowJoinFailed();
    }

    public void Reconnect()
    {
        // The player may sit at this table on another device. It's asked again soon.
        if (Stage.IsAlone || EndUnwanted()) return;
        TWLogger.Log("GameConnectionHandler::Reconnect Enter reconnect mode");
        numReconnects_++;
        reconnectInProgress_ = true;
        userInitiatedDisconnect_ = false;
        gameReconnectionHandler.OnReconnectTrigger(numReconnects_);
        if (ExperimentController.Variant("duzu_ws_library_timeout") > 1) Cancel(nameof(Heartbeat));
        // Who can't be asked now is asked at one of the next tries.
        if (HasGivenUp(numReconnects_) && WaitForReconnectPrompt)
        {
            numReconnects_ = 0;
            Cancel(nameof(Reconnect));
            return;
        }
        tryReconnect_ = true;
        CloseConnection(ref oldServerConn_);
        (oldServerConn_, gameServerConn_) = (gameServerConn_, null);
        ConnectToGameServer(session_.Servers.GetCurrentLiveServerAddressForGame(numReconnects_ - 1));
    }

    public void ReconnectWithStats(string source)
    {
        if (tryReconnect_ || userInitiatedDisconnect_) return;
        // How many checks have found silence, by the match's measure and by the usual one.
        Count("reconnect", source, IsMeasured ? $"{numHeartbeatsMissed_}_0" : $"0_{numHeartbeatsMissed_}", genus: session_.InstanceId);
        Reconnect();
    }

    /// <summary>Stops all attempts to join or to reconnect: the player is at the table.</summary>
    public void StopTryReconnect()
    {
        Cancel(nameof(Reconnect));
        Cancel(nameof(RetryJoin));
        gameReconnectionHandler.CleanupDelayedChecks();
    }

    /// <summary>Whether the match itself says how often the link is checked for silence, and how much of it is allowed.</summary>
    private bool IsMeasured => session_.HeartBeatInterval > 0;

    private void WatchSilence()
    {
        if (!IsScheduled(nameof(Heartbeat))) Schedule(Heartbeat, FirstHeartbeat, HEARTBEAT_INTERVAL);
    }

    /// <summary>From now on checks the link for silence as often as the match says, if it does.</summary>
    public void RefreshHeartBeatChecks()
    {
        if (!IsMeasured) return;
        Cancel(nameof(Heartbeat));
        Schedule(Heartbeat, FirstHeartbeat, session_.HeartBeatInterval / 1000);
        session_.Servers.ResetWssErrorStats();
        tryReconnect_ = reconnectInProgress_ = false;
    }

    /// <summary>Checks the link for silence, and reconnects after several checks without a message between them.</summary>
    private void Heartbeat()
    {
        if (offline_ || ++numHeartbeatsMissed_ < MissedHeartbeatLimit || tryReconnect_) return;
        Count("reconnect", "Heartbeat", IsMeasured ? $"v2__{session_.LastServerPacketIndex}_{session_.MyIndex}__{MissedHeartbeatLimit}" : "",
            count: numHeartbeatsMissed_);
        Reconnect();
    }

    private int MissedHeartbeatLimit
    {
        get
        {
            if (!IsMeasured) return NUM_MISSED_HEARTBEATS;
            var own = session_.LastServerPacketIndex == session_.MyIndex;
            var limit = own ? session_.SelfMissedHeartBeat : session_.OpponentMissedHeartBeat;
            // A match without limits would reconnect at every check.
            return limit < 1 ? NUM_MISSED_HEARTBEATS : limit;
        }
    }

    private void OnNetworkChange(Reachability reachability)
    {
        var reason = session_.IsOffline() ? "offline game" : SceneController.Instance.IsInGame() ? "" : "not in gamescene";
        TWLogger.Log($"GameConnectionHandler::OnNetworkChange returning connectivity : {reachability} reason: {reason} "
            + $"reconnecting: {reconnectInProgress_} open: {IsSocketOpen()}");
        // A line that isn't open is left to its close.
        if (reason != "" || reachability == Reachability.NotReachable || reconnectInProgress_ || !IsSocketOpen()) return;
        Count("reconnect", "network");
        Reconnect();
    }

    /// <summary>Lets the next joins go another way after enough failed ones: away from the fallback server, or by the other port.</summary>
    private void ToggleServer()
    {
        if (numRetriesBfrPortSwitch_ < RetryLimit) return;
        if (DuzuCache.IsFallbackServerActive && !session_.Servers.HasWssAddress)
        {
            if (session_.IsInitialized) return;
            DuzuCache.IsFallbackServerActive = false;
            Count("toogle_fallback_server_off");
        }
        else if (ConfigurationController.Instance.BaseConfiguration.DisableSocket443)
        {
            var disabled = DuzuCache.IsSocketOver443Disabled;
            DuzuCache.IsSocketOver443Disabled = !disabled;
            Count("toggle_port_error", disabled ? "80" : "443");
        }
        else return;
        numRetriesBfrPortSwitch_ = 0;
    }

    public void OnReconnectPopupShow() => WaitForReconnectPrompt = true;
    public void ResetWaitForReconnectPrompt() => WaitForReconnectPrompt = false;

    public void ReconnectFromPrompt()
    {
        WaitForReconnectPrompt = false;
        Count("reconnect", "ReconnectFromPrompt");
        Reconnect();
    }
}
