namespace Duzu;

/// <summary>The people who share this device in a match, and their lines to the server on it.</summary>
/// <param name="match">The match that all of them play.</param>
/// <param name="hear">Takes what their lines say.</param>
public sealed class LocalPlayers(GameController match, Action<string> hear)
{
    /// <summary>By player id, the lines of all people but the first. Each person has one, as if they sat at a device of their own.</summary>
    private readonly Dictionary<string, GameConnectionHandler> lines_ = [];
    private bool startGameSent_;

    /// <summary>A player's own line; null for the first one, who has the match's.</summary>
    internal GameConnectionHandler? LineOf(string pid) => lines_.GetValueOrDefault(pid);

    /// <summary>Seats the people at this device one by one, then starts the game.</summary>
    internal void AddNextPlayerOrStartForOfflineGame()
    {
        ChooseFaces();
        var start = match.Start.Values;
        var known = match.Game!.GetCurrentPlayerCount();
        if (known < start.NoOfPlayers)
            AddOfflinePlayer($"Local_player_{known + 1}", start.NamesInOrderOfJoining.ElementAtOrDefault(known) ?? $"Player {known + 1}");
        else if (!startGameSent_)
        {
            startGameSent_ = true;
            match.SendGameStart(false);
        }
    }

    /// <summary>Gives a face to guests and computer players, for whom none was told. No two players look alike.</summary>
    private void ChooseFaces()
    {
        var players = match.Game!.PlayersList;
        foreach (var player in players.Where(player => player.SnAvt == 0))
        {
            var face = Portrait.NumberOf(player.Pid, 0);
            while (players.Exists(other => other.SnAvt == face)) face = Portrait.NumberOf("", face + 1);
            player.SnAvt = face;
        }
    }

    private void AddOfflinePlayer(string pid, string name)
    {
        if (lines_.ContainsKey(pid)) return;
        var start = match.Start.Values;
        var line = lines_[pid] = GameConnectionHandler.Create(match);
        // Everybody is told the same: the game follows one line, that of the first who is still there.
        line.OnMessageListener(text => { if (match.Game?.PlayersList.Find(player => !player.IsPlayerLeave())?.Pid == pid) hear(text); });
        line.ConnectToOfflineServer();
        line.SendPacket(new RoomJoinPacket(pid, name, "receipt", (int)start.RuleType, (int)start.GameType, match.Game!.RoomId));
    }

    internal void OfflineLeaveTable(string pid)
    {
        if (lines_.Remove(pid, out var left)) Close(left);
    }

    internal void CloseOfflinePlayers()
    {
        foreach (var line in lines_.Values) Close(line);
        lines_.Clear();
    }

    /// <summary>Closes the lines, for another match.</summary>
    internal void Reset()
    {
        CloseOfflinePlayers();
        startGameSent_ = false;
    }

    private static void Close(GameConnectionHandler line)
    {
        line.Disconnect();
        line.Close();
        line.Object.Destroy();
    }
}
