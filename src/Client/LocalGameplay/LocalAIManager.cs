namespace Duzu;

/// <summary>The computer players of a room. Each waits as long as a person needs to see the last move, then plays.</summary>
public sealed class LocalAIManager(BaseSimulationRoom room, IRoomHost host)
{
    private const int ThinkBeforeRoll = 1000;
    private const int ThinkBeforeMove = 500;

    private readonly HashSet<string> bots_ = [];
    private IDisposable? pending_;
    /// <summary>A board without a move to show takes this long to settle.</summary>
    private long timeToShowTurn_ = 600;

    public int BotCount => bots_.Count;
    /// <summary>How many there ever were.</summary>
    public int TotalBotsCreated { get; private set; }

    /// <summary>Seats one more.</summary>
    public bool AddBot()
    {
        var number = BotCount + 1;
        var bot = room.CreateNewPlayer(LocalGamePlayer.BotPrefix + number, $"Bot {number}");
        if (!room.AddUser(bot)) return false;
        bots_.Add(bot.Pid);
        TotalBotsCreated++;
        return true;
    }

    public void RemoveAllBots()
    {
        pending_?.Dispose();
        bots_.Clear();
    }

    /// <summary>Remembers how long the boards will show this turn.</summary>
    internal void OnTurnShown(TurnMetaData turn)
    {
        if (bots_.Count > 0) timeToShowTurn_ = room.GetTimeForPawnMovement(turn);
    }

    /// <summary>The room waits for that player; a computer player answers in a while.</summary>
    internal void OnInputAwaited(LocalGamePlayer player)
    {
        pending_?.Dispose();
        if (!bots_.Contains(player.Pid)) return;
        var moves = room.State.GameStateEnum == GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION;
        pending_ = host.After(moves ? ThinkBeforeMove : timeToShowTurn_ + ThinkBeforeRoll, () => room.PlayFor(player));
    }
}
