namespace Duzu;

/// <summary>Tells a room's people what happens, in the game protocol. Servers add what only they know.</summary>
/// <param name="send">Sends a text to the player with this id.</param>
public partial class LocalGameplayMessenger(Action<string, string> send) : IRoomMessenger
{
    /// <summary>The number of power-ups at the device, where nobody runs out of them.</summary>
    private const int Plenty = 100;

    public virtual void SendRoomJoinAck(BaseSimulationRoom room, LocalGamePlayer player)
    {
        var packet = Describe(room, new RoomJoinAckPacket(), player);
        foreach (var seated in packet.PlayerInfoMap!.Values) seated.powerupCount = Plenty;
        Send(room, player, packet);
    }

    /// <summary>Fills in all there is to know of the room, for who joins or comes back.</summary>
    protected static T Describe<T>(BaseSimulationRoom room, T packet, LocalGamePlayer player) where T : RoomJoinAckPacket
    {
        Describe(room, packet);
        packet.UserId = player.Pid;
        packet.SessionKey = "0";
        packet.State = (int)room.RoomState;
        packet.GameRuleType = (int)room.RuleType;
        packet.GameType = (int)room.GameType;
        packet.SafeLocations = [.. room.SafeIndexes.Concat(room.StartIndexes).Select(room.GetChangePosition)];
        packet.RoomInfo = room.RoomInfo;
        packet.PlayerScoreInfoMap = room.GetPlayerScoreInformation();
        packet.Teams = TeamsOf(room);
        return packet;
    }

    protected static void Describe(BaseSimulationRoom room, GameStatePacket packet)
    {
        packet.InstanceId = room.InstanceId;
        packet.CurrentIndex = room.State.CurrentIndex;
        packet.TimerLeft = room.GameTimeLeft;
        packet.PlayerInfoMap = [];
        foreach (var player in room.State.SeatedPlayers) packet.PlayerInfoMap[player.Pid] = Describe(room, player);
    }

    protected static PlayerInfo Describe(BaseSimulationRoom room, LocalGamePlayer player) => new()
    {
        pid = player.Pid, name = player.Name, index = player.Index, state = player.State, pawnIndexes = PawnsOf(room, player), TeamId = player.TeamId,
        SelfGameCompleted = player.SelfGameCompleted,
        CanEnterHouse = player.Index >= 0 && room.CanEnterHouse(player.Index), rank = player.Rank, gameScore = room.GetScore(player),
    };

    private static Dictionary<int, int> PawnsOf(BaseSimulationRoom room, LocalGamePlayer player) =>
        player.PawnPos.ToDictionary(pawn => pawn.Key, pawn => room.GetChangePosition(pawn.Value));
    private static List<Team> TeamsOf(BaseSimulationRoom room) => room.IsTeamGame() ? [.. room.State.TeamMap.Values] : [];

    public virtual void BroadcastRoomJoinUpdate(BaseSimulationRoom room, LocalGamePlayer player) =>
        BroadcastMessage(room, new RoomJoinUpdatePacket { Pid = player.Pid, Name = player.Name }, except: player);

    public virtual void BroadcastJoinTableUpdateMessage(BaseSimulationRoom room, LocalGamePlayer player) =>
        BroadcastMessage(room, GetJoinTable(room, player), except: player);

    /// <summary>Says that the player has taken its seat.</summary>
    protected static JoinTablePacket GetJoinTable(BaseSimulationRoom room, LocalGamePlayer player) =>
        new() { UserId = player.Pid, Index = player.Index, PawnIndexes = PawnsOf(room, player), Teams = TeamsOf(room) };

    public void BroadcastUserLeaveMessage(BaseSimulationRoom room, LocalGamePlayer player, int nextIndex) =>
        BroadcastMessage(room, new UserLeavePacket { Pid = player.Pid, NextIndex = nextIndex, PlayerScoreInfoMap = room.GetPlayerScoreInformation() });

    /// <summary>Answers a player who leaves a game on the device, which changes no balance.</summary>
    public void SendCloseConnectionAck(BaseSimulationRoom room, LocalGamePlayer player) => Send(room, player, new CloseConnectionAckPacket());

    public void SendMoveQueryResponse(BaseSimulationRoom room, LocalGamePlayer player, Dictionary<int, List<CellIdentifier>> cells) =>
        Send(room, player, new MoveQueryResponsePacket { Index = player.Index, MovePosMap = cells });

    /// <summary>Called last with a message before it goes to a player. Servers add timers and the next dice here.</summary>
    protected virtual void Complete(BaseSimulationRoom room, LocalGamePlayer player, InGamePacket packet) { }

    /// <summary>The players who hear what all are told.</summary>
    protected virtual IEnumerable<LocalGamePlayer> GetListeners(BaseSimulationRoom room) => room.State.Players.Values;

    protected void BroadcastMessage(BaseSimulationRoom room, InGamePacket packet, LocalGamePlayer? except = null)
    {
        foreach (var player in GetListeners(room).ToArray())
            if (player != except) Send(room, player, packet);
    }

    protected void Send(BaseSimulationRoom room, LocalGamePlayer player, InGamePacket packet)
    {
        if (player.IsABot) return;
        if (packet is RoomPacket about) about.RoomId = room.RoomId;
        Complete(room, player, packet);
        send(player.Pid, GameInMessagesFactory.Encode(packet));
    }
}
