namespace Duzu;

public abstract partial class BaseSimulationRoom
{
    /// <summary>Lets a player in, and seats it when asked to. Once the game runs nobody is let in.</summary>
    public bool AddUser(LocalGamePlayer player, bool sit = true)
    {
        if (State.GameStateEnum != GameStateEnum.PRE_GAME_START || !State.AddPlayer(player)) return false;
        CountJoin(player);
        messenger_.BroadcastRoomJoinUpdate(this, player);
        if (sit) TrySitOnTable(player);
        messenger_.SendRoomJoinAck(this, player);
        return true;
    }

    public void TrySitOnTable(LocalGamePlayer player)
    {
        if (State.SeatedPlayers.Count < SeatMap.Seats)
        {
            if (player.Index < 0) player.SetIndex(GetAvailableIndex());
            State.SitOnTable(player);
            if (player.PawnPos.Count == 0) player.InitPawnPositions(GetInitialPositionForIndex(player.Index));
            UpdatePlayerProgressionState(player);
            if (IsTeamGame()) AddUserToTeam(player, player.TeamId.Length > 0 ? player.TeamId : GetTeamIdForNewUser(player.Index));
        }
        messenger_.BroadcastJoinTableUpdateMessage(this, player);
    }

    /// <summary>Any seat for the first player; then the one opposite, so that two sit face to face.</summary>
    protected virtual int GetAvailableIndex()
    {
        foreach (var first in State.SeatedPlayers)
            foreach (var step in (ReadOnlySpan<int>)[2, 3, 1])
                if (State.SeatedPlayers[(first.Index + step) % SeatMap.Seats] == null) return (first.Index + step) % SeatMap.Seats;
        return rnd_.Next(SeatMap.Seats);
    }

    /// <summary>The team for a new player: that of whoever sits opposite when it has room, else the last one that has, or a new one.</summary>
    private string GetTeamIdForNewUser(int seat)
    {
        var (opposite, open) = (State.SeatedPlayers[(seat + 2) % SeatMap.Seats]?.TeamId, State.TeamMap.Values.Where(team => team.TeamMembers.Count <= 1));
        return (open.FirstOrDefault(team => team.TeamId == opposite) ?? open.LastOrDefault())?.TeamId ?? $"Team_{State.TeamMap.Count}";
    }

    private void AddUserToTeam(LocalGamePlayer player, string teamId)
    {
        var isKnown = State.TeamMap.TryGetValue(teamId, out var team);
        if (!isKnown) State.TeamMap[teamId] = team = new(teamId, "");
        if (!team!.HasUser(player.Pid)) team.AddMemberToTeam(player.Pid);
        player.SetTeamId(teamId);
        CountTeam(player.Index, "au", teamId, player.Pid, isKnown ? "1" : "2");
    }

    public void RemoveUserFromTeam(LocalGamePlayer player)
    {
        if (!State.TeamMap.TryGetValue(player.TeamId, out var team)) return;
        team.RemoveMemberFromTeam(player.Pid);
        CountTeam(1, "rut", player.TeamId, player.Pid, "");
    }

    /// <summary>Whether it's the player's turn, or that of a finished partner, who would move the player's pawns.</summary>
    private bool HasTurn(LocalGamePlayer player) => State.GetCurrentActiveUser() is { } current && (current == player || PlaysFor(current, player));

    /// <summary>A player leaves the room, and the game goes on or ends without it.</summary>
    public bool RemoveUser(string pid)
    {
        if (GetPlayerById(pid) is not { } player) return false;
        if (player.Index < 0)
        {
            // It has left its seat before, and all have been told.
            State.RemovePlayer(pid);
            EndWithoutPeople();
            return true;
        }
        host_.Log?.Invoke($"Removing user from local server: {pid}");
        var hadTurn = HasTurn(player);
        if (IsActive()) GenerateAndAddPlayerEndMeta(player, -1);
        State.RemovePlayer(pid);
        if (hadTurn) MoveToNextUser();
        messenger_.BroadcastUserLeaveMessage(this, player, hadTurn ? State.CurrentIndex : -1);
        GoOnWithout(hadTurn);
        return true;
    }

    /// <summary>Somebody else takes over a player's seat as it stands.</summary>
    public void ReplaceUser(LocalGamePlayer player, string pid, string name)
    {
        var (seat, previous) = (player.Index, player.Pid);
        State.Players.Remove(previous);
        RemoveUserFromTeam(player);
        player.InitForLocalGame(pid, name);
        player.SetIndex(seat);
        State.Players[pid] = player;
        if (!IsTeamGame()) return;
        AddUserToTeam(player, player.TeamId);
        CountTeam(seat, "ru", player.TeamId, $"{previous[Math.Max(0, previous.Length - 3)..]}_{pid[Math.Max(0, pid.Length - 3)..]}", "");
    }

    /// <summary>A player gives up its seat; nobody is told that it stood up, only what follows from it.</summary>
    public void ProcessStandup(int seat)
    {
        if (State.SeatedPlayers[seat] is not { } player || State.SeatedPlayers.Count < 2) return;
        var hadTurn = HasTurn(player);
        if (IsActive()) GenerateAndAddPlayerEndMeta(player, -1);
        State.OnStandup(seat);
        if (hadTurn) MoveToNextUser();
        GoOnWithout(hadTurn);
    }

    public void ProcessClosePacket(ClosePacket message)
    {
        if (GetPlayerById(message.MP.UI) is not { } player) return;
        messenger_.SendCloseConnectionAck(this, player);
        ProcessStandup(player.Index);
    }

    /// <summary>After a seat became free during the game: ends it when it can't go on, else lets the next player play.</summary>
    private void GoOnWithout(bool turnPassed)
    {
        if (!IsActive()) return;
        if (HasGameEnded())
        {
            SetGameEndMetaData(null, -1, false, 0);
            State.GameStateEnum = GameStateEnum.GAME_END;
            CompleteKelsa();
        }
        else if (turnPassed)
        {
            State.GameStateEnum = GameStateEnum.WAITING_FOR_ROLL_ACTION;
            CompleteKelsa();
        }
    }

    private void EndWithoutPeople()
    {
        if (!State.AnyNonBotPlayerAvailable()) GoOnWithout(false);
    }
}
