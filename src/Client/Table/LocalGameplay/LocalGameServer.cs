namespace Duzu;

/// <summary>
/// The game server on the device: games against the computer and for several people at one screen. It speaks the
/// protocol of the live servers, so the rest of the client plays on it as on them.
/// </summary>
public sealed class LocalGameServer
{
    /// <summary>A line to the server, with its player and their room.</summary>
    private sealed class Session(Action<string> deliver)
    {
        public Action<string> Deliver => deliver;
        public string Pid = "";
        public BaseSimulationRoom? Room;
    }

    private static LocalGameServer? instance_;
    private static DeviceRoomHost? device_;
    private readonly IRoomHost host_;
    private readonly Func<Random> random_;
    private readonly Dictionary<object, Session> sessions_ = [];
    private readonly Dictionary<string, BaseSimulationRoom> roomIdToRoomMap_ = [];

    /// <summary>The device's own server; it ends with the stage that runs it.</summary>
    public static LocalGameServer Instance
    {
        get
        {
            if (instance_ != null && device_.Exists()) return instance_;
            device_ = DeviceRoomHost.Create();
            return instance_ = new(device_, () => new Random());
        }
    }

    public LocalGameServer(IRoomHost host, Func<Random> random)
    {
        host_ = host;
        random_ = random;
    }

    public int RoomCount => roomIdToRoomMap_.Count;

    /// <param name="connection">The object that the messages will come with.</param>
    /// <param name="deliver">Takes what the server says on this line.</param>
    public void OnConnectionCreated(object connection, Action<string> deliver) => sessions_[connection] = new(deliver);

    public void OnClientMessage(object connection, string text)
    {
        if (!sessions_.TryGetValue(connection, out var session) || LocalServerInMessageFactory.Decode(text) is not { } message) return;
        if (message is ClosePacket) LogBreakOff(session.Pid);
        if (message is RoomJoinPacket join) ProcessRoomJoin(session, join.MP);
        else if (session.Room is not { } room)
            host_.Log?.Invoke($"LocalGameMessenger::room is null {message.GetType().Name} sessionId is {connection}  {session.Pid}");
        else if (message is ClosePacket close) room.ProcessClosePacket(close);
        else if (message is PlayerKickPacket kick) ProcessPlayerKick(room, kick.MP.PI);
        else if (message is PowerupHelpQueryPacket query) room.ProcessPowerupHelpQueryPacket(query);
        else room.ProcessMessage(session.Pid, message);
    }

    /// <summary>Takes somebody out of a room. Who has finished watches on: others may hear of the game on that player's line.</summary>
    private void ProcessPlayerKick(BaseSimulationRoom room, string pid)
    {
        if (room.GetPlayerById(pid) is { Index: >= 0 }) RemoveUserFromServer(room, pid);
    }

    private void ProcessRoomJoin(Session session, RoomJoinPacketParams join)
    {
        var room = join.RI != "" ? roomIdToRoomMap_.GetValueOrDefault(join.RI)
            : GameRulesConfiguration.Packed.Rules.ContainsKey((RuleType)join.MID) ? CreateNewRoom((RuleType)join.MID, (GameType)join.GID) : null;
        if (room == null)
        {
            host_.Log?.Invoke($"LocalGameServer::add error pid {join.UI}");
            return;
        }
        AddUserToRoom(session, room, room.CreateNewPlayer(join.UI, join.FN));
    }

    private void AddUserToRoom(Session session, BaseSimulationRoom room, LocalGamePlayer player)
    {
        // Set first: the room answers while it lets the player in.
        (session.Pid, session.Room) = (player.Pid, room);
        var joined = room.AddUser(player);
        if (!joined) session.Room = null;
        host_.Log?.Invoke($"LocalGameServer::add {(joined ? "success" : "fail")} pid {player.Pid}");
    }

    private BaseSimulationRoom CreateNewRoom(RuleType ruleType, GameType gameType)
    {
        BaseSimulationRoom room = null!;
        var messenger = new LocalGameplayMessenger((pid, text) => SendMessage(room, pid, text));
        room = BaseSimulationRoom.For(ruleType, messenger, host_, random_());
        room.TakesOrderedDice = true;
        room.Initialize(ruleType, gameType);
        roomIdToRoomMap_[room.RoomId] = room;
        host_.Log?.Invoke($"LocalGameServer::add room {room.RoomId}");
        return room;
    }

    /// <summary>Closes a line, whose player leaves.</summary>
    public void CloseConnection(object connection)
    {
        if (!sessions_.TryGetValue(connection, out var session)) return;
        LogBreakOff(session.Pid);
        sessions_.Remove(connection);
        if (session.Room is { } room) RemoveUserFromServer(room, session.Pid);
    }

    /// <summary>Logs the state of a game that a player breaks off, for reports of errors.</summary>
    private void LogBreakOff(string pid)
    {
        if (FindRoom(pid) is { } room && room.IsActive() && room.GetPlayerById(pid) is { Index: >= 0 })
            host_.Log?.Invoke($"LocalGameServer::game broken off roomId {room.RoomId}{GetMyState(pid)}");
    }

    private void RemoveUserFromServer(BaseSimulationRoom room, string pid)
    {
        if (room.GetPlayerById(pid) == null) return;
        host_.Log?.Invoke($"LocalGameServer::remove pid {pid}");
        // Who is sent away hears of it like the others.
        room.RemoveUser(pid);
        foreach (var session in sessions_.Values)
            if (session.Pid == pid && session.Room == room) session.Room = null;
        if (!room.IsActive() || sessions_.Values.All(session => session.Room != room)) RemoveRoomFromServer(room);
    }

    /// <summary>Forgets a room. Who is still connected to it keeps it, and is answered when saying goodbye.</summary>
    private void RemoveRoomFromServer(BaseSimulationRoom room)
    {
        host_.Log?.Invoke($"LocalGameServer::destroy room 1 roomId {room.RoomId}");
        room.DestroyRoom();
        roomIdToRoomMap_.Remove(room.RoomId);
    }

    /// <summary>Whether the player is spared another six, which would lose them the turn.</summary>
    public bool IsSparedSixes(string pid) => FindRoom(pid)?.GetPlayerById(pid)?.IsSparedSixes == true;

    /// <summary>What the rooms know about a player's game, for reports of errors.</summary>
    public string GetDebugState(string pid) => FindRoom(pid)?.GetDebugState() ?? NoRoom;
    /// <summary>What the rooms know about the player's own seat, for reports of errors.</summary>
    public string GetMyState(string pid) => FindRoom(pid)?.GetMyState(pid) ?? NoRoom;
    private BaseSimulationRoom? FindRoom(string pid) => sessions_.Values.FirstOrDefault(session => session.Pid == pid)?.Room;
    private string NoRoom => $" no pid found in pidToRoomIdMap_ id mapping {sessions_.Values.Count(session => session.Room != null)}";

    /// <summary>Sends a player what a room says, unless they have begun another game.</summary>
    private void SendMessage(BaseSimulationRoom room, string pid, string text)
    {
        foreach (var session in sessions_.Values)
            if (session.Pid == pid && session.Room == room) session.Deliver(text);
    }
}
