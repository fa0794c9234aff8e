using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>Tells a room's people what happens, in the game protocol. Servers add what only they know.</summary>
/// <param name="send">Takes a player id and the text for it.</param>
public partial class LocalGameplayMessenger(Action<string, string> send) : IRoomMessenger
{
    public virtual void SendRoomJoinAck(BaseSimulationRoom room, LocalGamePlayer player) => SendWholeState(room, player, "RA");

    /// <summary>All there is to know of the room: for who joins, comes back or has lost track.</summary>
    protected void SendWholeState(BaseSimulationRoom room, LocalGamePlayer player, string id)
    {
        var mp = Start(room);
        mp[INSTANCE_ID] = room.InstanceId;
        mp[USER_ID] = player.Pid;
        mp[SESSION_KEY] = "0";
        mp[ROOM_STATE] = (int)room.RoomState;
        mp[RULE_TYPE] = (int)room.RuleType;
        mp[GAME_TYPE] = (int)room.GameType;
        mp[INDEX] = room.State.CurrentIndex;
        mp[GAME_TIMER] = room.GameTimeLeft;
        mp[SAFE_LOCATIONS] = room.SafeIndexes.Concat(room.StartIndexes).Select(room.GetChangePosition).ToArray();
        mp[ROOM_INFO] = Records.ToNode(room.RoomInfo);
        mp[PLAYER_INFO] = GetPlayerInfoMapJSONFromSeatedPlayer(room);
        AddScores(mp, room.GetPlayerScoreInformation());
        AddTeams(mp, room);
        Send(room, player, id, mp);
    }

    public virtual void BroadcastRoomJoinUpdate(BaseSimulationRoom room, LocalGamePlayer player)
    {
        var mp = Start(room);
        mp[USER_ID] = player.Pid;
        mp[FIRST_NAME] = player.Name;
        Broadcast(room, "RE", mp, except: player);
    }

    public virtual void BroadcastJoinTableUpdateMessage(BaseSimulationRoom room, LocalGamePlayer player) =>
        Broadcast(room, "RU", GetJoinTable(room, player), except: player);

    /// <summary>Says that the player has taken its seat.</summary>
    protected static JSONNode GetJoinTable(BaseSimulationRoom room, LocalGamePlayer player)
    {
        var mp = Start(room);
        mp[PACKET_TYPE] = 8;
        mp[USER_ID] = player.Pid;
        mp[INDEX] = player.Index;
        mp[USER_PAWN_PROGRESS] = GetPawns(room, player);
        AddTeams(mp, room);
        return mp;
    }

    public void BroadcastUserLeaveMessage(BaseSimulationRoom room, LocalGamePlayer player, int nextIndex)
    {
        var mp = Start(room);
        mp[PACKET_TYPE] = 9;
        mp[USER_ID] = player.Pid;
        mp[NEXT_INDEX] = nextIndex;
        AddScores(mp, room.GetPlayerScoreInformation());
        Broadcast(room, "RU", mp);
    }

    /// <summary>Games on the device change no balance: -1 says so.</summary>
    public void SendCloseConnectionAck(BaseSimulationRoom room, LocalGamePlayer player)
    {
        var mp = JSONNode.Object();
        mp[CASH_IN_HAND] = -1;
        mp[GEMS] = -1;
        Send(room, player, "CK", mp);
    }

    public void SendMoveQueryResponse(BaseSimulationRoom room, LocalGamePlayer player, Dictionary<int, List<CellIdentifier>> cells)
    {
        var mp = Start(room);
        mp[INDEX] = player.Index;
        var moves = mp[MOVE_POS] = JSONNode.Object();
        foreach (var (value, landings) in cells)
            moves[value.ToString()] = JSONNode.Array(landings.Select(cell => Pair("userIdx", cell.UserIndex, "cellId", cell.CellId)));
        Send(room, player, "MQR", mp);
    }

    /// <summary>Each player's record under its player id.</summary>
    private static JSONNode GetPlayerInfoMapJSONFromSeatedPlayer(BaseSimulationRoom room)
    {
        var players = JSONNode.Object();
        foreach (var player in room.State.SeatedPlayers)
        {
            var node = players[player.Pid] = GetPlayerInfo(room, player);
            node["powerupCount"] = 100;
            node["powerupPrice"] = 0;
        }
        return players;
    }

    protected static JSONNode GetPlayerInfo(BaseSimulationRoom room, LocalGamePlayer player)
    {
        var node = JSONNode.Object();
        node["pid"] = player.Pid;
        node["name"] = player.Name;
        node["index"] = player.Index;
        node["state"] = player.State;
        node["pawns"] = GetPawns(room, player);
        node["teamId"] = player.TeamId;
        node["gameCompleted"] = player.SelfGameCompleted;
        node["canEnterHouse"] = player.Index >= 0 && room.CanEnterHouse(player.Index);
        node["rank"] = player.Rank;
        node["gameScore"] = room.GetScore(player);
        return node;
    }

    private static JSONNode GetPawns(BaseSimulationRoom room, LocalGamePlayer player)
    {
        var pawns = JSONNode.Object();
        foreach (var (pawn, position) in player.PawnPos) pawns[pawn.ToString()] = room.GetChangePosition(position);
        return pawns;
    }

    private static void AddTeams(JSONNode mp, BaseSimulationRoom room)
    {
        if (!room.IsTeamGame()) return;
        var teams = mp[TEAM_INFO] = JSONNode.Array();
        foreach (var team in room.State.TeamMap.Values)
        {
            var node = JSONNode.Object();
            node["teamId"] = team.TeamId;
            node["teamName"] = team.TeamName;
            node["teamMembers"] = team.TeamMembers.ToArray();
            teams.Add(node);
        }
    }

    protected static JSONNode Start(BaseSimulationRoom room)
    {
        var mp = JSONNode.Object();
        mp[ROOM_ID] = room.RoomId;
        return mp;
    }

    protected static JSONNode Pair(string first, int firstValue, string second, int secondValue)
    {
        var node = JSONNode.Object();
        node[first] = firstValue;
        node[second] = secondValue;
        return node;
    }

    /// <summary>The last word on a message before it goes to a player. Servers add timers and the next dice here.</summary>
    protected virtual void Complete(BaseSimulationRoom room, LocalGamePlayer player, string id, JSONNode mp) { }

    /// <summary>Who hears what all are told.</summary>
    protected virtual IEnumerable<LocalGamePlayer> GetListeners(BaseSimulationRoom room) => room.State.Players.Values;

    protected void Broadcast(BaseSimulationRoom room, string id, JSONNode mp, LocalGamePlayer? except = null)
    {
        foreach (var player in GetListeners(room).ToArray())
            if (player != except) Send(room, player, id, mp);
    }

    protected void Send(BaseSimulationRoom room, LocalGamePlayer player, string id, JSONNode mp)
    {
        if (player.IsABot) return;
        Complete(room, player, id, mp);
        var message = JSONNode.Object();
        message[PacketConstants.HEADER.MESSAGE_ID] = id;
        message[PacketConstants.HEADER.MESSAGE_PARAMS] = mp;
        send(player.Pid, message.ToString());
    }
}
