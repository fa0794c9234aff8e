namespace Duzu;

/// <summary>Where the turns of a room stand.</summary>
public enum GameStateEnum
{
    IDLE = 0,
    PRE_GAME_START = 1,
    BOOT_COLLECTION = 2,
    WAITING_FOR_ROLL_ACTION = 3,
    WAITING_FOR_PAWN_MOVEMENT_ACTION = 4,
    PROCESSING_DICE_ROLL = 5,
    PROCESSING_PAWN_MOVEMENT = 6,
    GAME_END = 7,
    GAME_INACTIVE = 8,
    PROCESSING_SELF_DICE_ROLL = 9,
    WAITING_FOR_ROLL_TIMEOUT_PACKET = 10,
    REROLL_TIMEOUT = 11,
    PROCESSING_REROLL = 12,
}

/// <summary>Who is in a room, who sits where, whose turn it is, and the game clock. It knows no rules.</summary>
public sealed class LocalGameState(IRoomHost host)
{
    private long timerStartTime_;
    private long gameDuration_;

    public string InstanceId { get; private set; } = "";
    /// <summary>Everybody who came, by player id. Who leaves a seat stays here.</summary>
    public Dictionary<string, LocalGamePlayer> Players { get; } = [];
    public SeatMap SeatedPlayers { get; } = new();
    public Dictionary<string, Team> TeamMap { get; } = [];
    public GameStateEnum GameStateEnum { get; set; }
    /// <summary>The seat whose turn it is; -1 when it is nobody's.</summary>
    public int CurrentIndex { get; set; } = -1;

    public void Init(string instanceId)
    {
        InstanceId = instanceId;
        Players.Clear();
        SeatedPlayers.Clear();
        GameStateEnum = GameStateEnum.IDLE;
        timerStartTime_ = gameDuration_ = 0;
    }

    public bool AddPlayer(LocalGamePlayer player) => Players.TryAdd(player.Pid, player);

    public LocalGamePlayer? GetCurrentActiveUser() => SeatedPlayers[CurrentIndex];
    public LocalGamePlayer? GetUser(string pid) => Players.GetValueOrDefault(pid);

    /// <summary>Seats the player at its own index, away from where it sat before.</summary>
    public void SitOnTable(LocalGamePlayer player)
    {
        foreach (var seated in SeatedPlayers)
        {
            if (seated.Pid != player.Pid || seated.Index == player.Index) continue;
            SeatedPlayers.Free(seated.Index);
            break;
        }
        SeatedPlayers.Seat(player);
    }

    public void StartTimer(long duration)
    {
        gameDuration_ = duration;
        timerStartTime_ = host.MillisecondsNow;
    }

    /// <summary>Milliseconds that the game still has; -1 once the time is up, and without a clock.</summary>
    public long GetRemainingTimeForGame() => Math.Max(-1, timerStartTime_ + gameDuration_ - host.MillisecondsNow);

    public LocalGamePlayer? RemovePlayer(int seat)
    {
        if (SeatedPlayers[seat] is not { } player) return null;
        SeatedPlayers.Free(seat);
        player.OnLeave();
        return player;
    }

    /// <summary>Frees a player's seat. A player without one leaves the room.</summary>
    public LocalGamePlayer? RemovePlayer(string pid)
    {
        if (GetUser(pid) is not { } player) return null;
        if (SeatedPlayers[player.Index] == player) return RemovePlayer(player.Index);
        Players.Remove(pid);
        player.OnLeave();
        return player;
    }

    public void OnStandup(int seat)
    {
        if (SeatedPlayers[seat] is not { } player) return;
        SeatedPlayers.Free(seat);
        player.OnStandup();
        player.State = UserGameState.INACTIVE;
    }

    public void RemovedSeatedPlayers() => SeatedPlayers.Clear();

    public int GetNoOfActivePlayers()
    {
        var count = 0;
        foreach (var player in SeatedPlayers)
            if (player.IsActive()) count++;
        return count;
    }

    /// <summary>Whether a person still plays, or has finished and watches. Who left doesn't count.</summary>
    public bool AnyNonBotPlayerAvailable()
    {
        foreach (var player in SeatedPlayers)
            if (!player.IsABot) return true;
        foreach (var player in Players.Values)
            if (!player.IsABot && !player.IsPlayerLeave()) return true;
        return false;
    }
}
