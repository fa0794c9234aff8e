namespace Duzu;

public sealed partial class GameController : IGameSession
{
    private const int MaxReinitializeRequests = 3;
    private const string NoPowerup = "-1";

    private int reinitializeRequests_;

    public News<Game> GameStarted { get; } = new();
    /// <summary>Told when the player comes back after a lost line, and the table has begun its next game meanwhile.</summary>
    public News<Game> GameStartMissed { get; } = new();
    /// <summary>Told when the game is over, even when the player doesn't watch any more.</summary>
    public News<GameEndPacket> GameEnded { get; } = new();
    /// <summary>Tells that there is no table for the match that the player was called to.</summary>
    public News TournamentMatchRefused { get; } = new();
    public News<int> LevelReached { get; } = new();

    bool IGameSession.IsInitialized => Game?.IsInitialized() ?? false;
    string IGameSession.InstanceId => Game?.InstanceId ?? "";
    float IGameSession.HeartBeatInterval => Game?.heartBeatInterval ?? 0;
    int IGameSession.OpponentMissedHeartBeat => Game?.opponentMissedHeartBeat ?? 0;
    int IGameSession.SelfMissedHeartBeat => Game?.selfMissedHeartBeat ?? 0;
    public static bool ShouldReconnect() => !FeatureList.Any(feature => !feature.ShouldReconnect());
    /// <summary>
    /// Whether a lost line is opened again: not while a feature or an offer must not be interrupted, nor while the player reads a result, for which no table is
    /// needed.
    /// </summary>
    bool IGameSession.ShouldReconnect() => ShouldReconnect() && !HasBlockedGameScene() && !NoAdsController.IsOffering && !ResultPopups.IsShown;

    bool IGameSession.IsUnwanted => Start.IsUnwanted;
    void IGameSession.OfferOfflineGame() => Run(ActionShowOnlineGamePopup.CreateOffline());

    public int LastServerPacketIndex { get; private set; } = -1;
    public bool IsReconnecting() => serverConnHandler_.IsReconnecting();

    private void Listen(GameConnectionHandler link)
    {
        link.OnOpenListener(OnOpen);
        link.OnMessageListener(OnMessage);
    }

    private void OnOpen(GameWsOpenEventArgs data)
    {
        // What must not be interrupted goes on without the match.
        if (data.FromReconnect && !ShouldReconnect()) return;
        CountOpening(data.FromReconnect);
        if (data.FromReconnect && Game is { } game)
        {
            var powerupId = simulation_.GetSimulatedDiceRollPacket()?.PowerupId ?? NoPowerup;
            SendPacket(new ReconnectPacket(Pid, game.InstanceId, game.RoomId, game.SessionKey, powerupId,
                FeatureData.DispatchFeaturePayload(typeof(ReconnectPacket))), -1);
            // Not the session key: it opens the seat to whoever knows it.
            SendFreezeStats("sent_reconnect_packet", $"{Pid}__{game.RoomId}_{game.InstanceId}_{powerupId}");
            return;
        }
        if (!Start.Values.OfflineGame && !GameStart.HasReceipt)
        {
            Start.FetchReceiptAndRetry();
            return;
        }
        CountDebug("join_packet", Start.Values.RoomId, $"{Start.Values.GameType}", $"{Start.Values.IsOpeningPrivateTable}", ConnectionTypeText);
        SendPacket(CreateJoin(), -1);
        StatusController.Instance.ResetMyStatusUpdateTimer();
    }

    private string ConnectionTypeText => serverConnHandler_.GetConnectionTypeString(serverConnHandler_.GetLastTriedServerAddress());

    private void CountOpening(bool fromReconnect)
    {
        var start = $"{Start.Values.RuleType}_{Start.Values.GameType}_{Start.Values.BetAmount}";
        if (fromReconnect) CountDebug("network", "ws_rejoin", start, ConnectionTypeText, count: serverConnHandler_.WsCreateTime);
        else CountDebug("wsCreateTime", start, ConnectionTypeText, count: serverConnHandler_.WsCreateTime);
    }

    private RoomJoinPacket CreateJoin()
    {
        var start = Start.Values;
        var user = UserController.GetCurrentUser();
        Pid = user?.Pid ?? "";
        var name = start.PlayerNames.FirstOrDefault() ?? user?.Name ?? "";
        // Who names a table may mean the one that they have left.
        var left = start is { RoomId: "", SkipRoomId: "" } ? Exit.LeftTable : start.SkipRoomId;
        var join = new RoomJoinPacket(Pid, name, user?.Receipt ?? "", (int)start.RuleType, (int)start.GameType, start.RoomId, left, start.BetAmount,
            (int)start.TeamPartnerType, ChestSlotStatus, AddOn, gamePrefServerPacket: RerollToggleController.Instance.GetCurrentGamePrefServerPacket(),
            flowId: (int)start.flowId, tournamentGameMetaInfo: start.TournamentMetaInfo,
            featurePayloadData: FeatureData.DispatchFeaturePayload(typeof(RoomJoinPacket)));
        if (start.IsOpeningPrivateTable) join.InitPrivateOptions(start.BetAmount, (int)start.RuleType, (int)start.PrivateGameType, start.ChallengePid);
        return join;
    }

    internal static int AddOn => (int)(FeatureList.Any(feature => feature.WantsVoices) ? InGameCommunicationAddOn.AUDIO_CHAT : InGameCommunicationAddOn.NONE);

    internal static string ChestSlotStatus => string.Concat(FeatureList.All.Select(feature => feature.ChestSlotStatus));

    public void SendPacket(WsGameMessage message, int userIdx)
    {
        var link = IsOffline() && Game?.GetPlayerByIndex(userIdx) is { } player ? local_.LineOf(player.Pid) : null;
        (link ?? serverConnHandler_).SendPacket(message);
        simulation_.ClientSendMessage(message);
    }

    /// <summary>Tells the table that the player leaves.</summary>
    internal void CloseWSConnection(GameExitType exitType, string surveyOptionId)
    {
        if (Game is not { } game) return;
        // In a game on this device, only the line of a player who still has a seat is heard.
        var speaker = game.IsOfflineGame ? game.SeatedPlayers.FirstOrDefault(player => player.Pid == Pid) ?? game.SeatedPlayers.FirstOrDefault() : null;
        SendPacket(new ClosePacket(speaker?.Pid ?? Pid, "", game.RoomId, (int)exitType, surveyOptionId), speaker?.Index ?? -1);
    }

    /// <summary>For developers: sets the next roll of the seat whose turn it is. Only games on this device follow.</summary>
    public void OnDebugDiceSelected(int diceValue, bool isReroll)
    {
        if (Game is { } game) SendPacket(new DebugDicePacket(diceValue, isReroll), game.CurrentIndex);
    }

    /// <summary>Sends a message. False when there is no line to the table's server, or when it's silent and another one is being opened.</summary>
    public bool TrySendPacket(WsGameMessage message) => serverConnHandler_.IsSocketOpen() && serverConnHandler_.SendPacket(message);

    private void OnMessage(string msgData)
    {
        if (GameInMessagesFactory.Decode(msgData, out var parameters) is { } packet) backlog_.Take(packet, packet => Follow(packet, parameters!));
    }

    private static readonly Lazy<ITableRow[]> rows_ = new(() => [.. FeatureList.Rows<ITableRow>()]);

    /// <summary>The seat whose turn a message brings; -1 when it leaves the turn where it is.</summary>
    private static int FindTurn(InGamePacket packet) => packet switch
    {
        TurnAckPacket turn => turn.NextIndex,
        SelfRollAckPacket again => again.Index,
        UserLeavePacket leave => leave.NextIndex,
        GameStatePacket state => state.CurrentIndex,
        _ => -1,
    };

    private void Follow(InGamePacket packet, JSONNode parameters)
    {
        if (packet is not InGameFeatureAckPacket) FeatureData.DispatchGameEventServerResponse(parameters, packet.GetType());
        CountPacket(packet);
        // News of a seat comes wrapped in a message about the room.
        var news = packet is RoomUpdatePacket { HackyPacket: { } inside } ? inside : packet;
        LastServerPacketIndex = FindTurn(news) is >= 0 and var seat ? seat : LastServerPacketIndex;
        // The answer to leaving ends the match: features, which still ask about it, hear the answer first.
        var isLast = news is CloseConnectionAckPacket;
        if (isLast) TellFeatures(news);
        try
        {
            if (!simulation_.OnServerMessage(packet)) ProcessMessage(packet);
        }
        catch (Exception exception)
        {
            TWLogger.LogException(exception);
            Recover();
        }
        if (!isLast) TellFeatures(news);
    }

    private static void TellFeatures(InGamePacket news)
    {
        foreach (var row in rows_.Value) Log.Guard(() => row.Hear(news));
    }

    /// <summary>Sets up the board anew after a message that couldn't be followed, from what is known, or from what the server knows.</summary>
    private void Recover()
    {
        if (Game is not { } game) return;
        if (game.IsOfflineGame)
        {
            ActionController.Instance.StopAllActions(true);
            currentRule!.Initialize(false);
        }
        else if (reinitializeRequests_++ < MaxReinitializeRequests) SendReinitializeRequest();
    }

    public void SendReinitializeRequest() => SendPacket(new ReinitializePacket(), -1);
}
