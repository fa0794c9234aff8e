namespace Duzu;

/// <summary>
/// The computer players of a room, and the people for whom the computer plays. It waits as long as a person needs to see
/// the last move, then plays.
/// </summary>
public sealed class LocalAIManager(BaseSimulationRoom room, IRoomHost host)
{
    private const int ThinkBeforeRoll = 1000;
    private const int ThinkBeforeMove = 500;

    private readonly HashSet<string> bots_ = [];
    private readonly HashSet<string> absent_ = [];
    private IDisposable? pending_;
    /// <summary>How many milliseconds boards need to show the last turn; 600 when nothing has moved.</summary>
    private long timeToShowTurn_ = 600;

    public int BotCount => bots_.Count;
    /// <summary>How many computer players there ever were.</summary>
    public int TotalBotsCreated { get; private set; }

    /// <summary>Seats one more computer player.</summary>
    public bool AddBot(string? name = null)
    {
        // Its own join counts as one of a game against the computer.
        var number = ++TotalBotsCreated;
        var bot = room.CreateNewPlayer(LocalGamePlayer.BotPrefix + number, name ?? $"{PlayerNames.Computer} {number}");
        if (room.AddUser(bot)) return bots_.Add(bot.Pid);
        TotalBotsCreated--;
        return false;
    }

    /// <summary>Puts a computer player in the place of a person who has left in the middle of the game.</summary>
    public void TakeSeat(LocalGamePlayer player, string name)
    {
        var bot = LocalGamePlayer.BotPrefix + ++TotalBotsCreated;
        room.ReplaceUser(player, bot, name);
        bots_.Add(bot);
        player.AutoPlay = false;
        if (room.State.GetCurrentActiveUser() == player) OnInputAwaited(player);
    }

    /// <summary>Plays for a person who doesn't, or gives the seat back.</summary>
    public void SetAutoPlay(LocalGamePlayer player, bool on)
    {
        player.AutoPlay = on;
        if (on) absent_.Add(player.Pid);
        else absent_.Remove(player.Pid);
        if (room.State.GetCurrentActiveUser() == player) OnInputAwaited(player);
    }

    public void RemoveAllBots()
    {
        pending_?.Dispose();
        bots_.Clear();
        absent_.Clear();
    }

    /// <summary>Remembers how long the boards will show this turn.</summary>
    internal void OnTurnShown(TurnMetaData turn)
    {
        if (bots_.Count + absent_.Count > 0) timeToShowTurn_ = room.GetTimeForPawnMovement(turn);
    }

    private long GetDiceRollDelay() => timeToShowTurn_ + ThinkBeforeRoll;

    /// <summary>The room waits for that player; a computer player answers in a while.</summary>
    internal void OnInputAwaited(LocalGamePlayer player)
    {
        pending_?.Dispose();
        if (!bots_.Contains(player.Pid) && !absent_.Contains(player.Pid)) return;
        // The roll of who sat here before stands.
        if (room.State.GameStateEnum == GameStateEnum.WAITING_FOR_ROLL_TIMEOUT_PACKET) return;
        var moves = room.State.GameStateEnum == GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION;
        pending_ = host.After(moves ? ThinkBeforeMove : GetDiceRollDelay(), () => room.PlayFor(player));
    }
}
