namespace Duzu;

/// <summary>
/// Holds turns that a faltering line brings all at once. They are seen one after the other, faster than usual, in place of cutting each other short.
/// </summary>
public sealed class TurnBacklog : Component
{
    private const float Haste = 1.6f;

    /// <summary>How many seconds the board may be behind: whoever is further behind sees only how each turn ends.</summary>
    public double LongestLag { get; set; } = 4;

    private readonly Queue<(InGamePacket Packet, double Since, Action<InGamePacket> Handle)> waiting_ = new();

    /// <summary>Whether the board still shows earlier turns. Rooms on the device wait for it by themselves.</summary>
    private static bool IsBoardBusy =>
        !GameController.Instance.IsOffline() && SceneController.Instance.IsInGame() && ActionController.Instance.IsShowing<BoardAction>();

    public void Take(InGamePacket packet, Action<InGamePacket> handle)
    {
        // The whole state holds what came before it.
        if (packet is RoomJoinAckPacket or ReinitializeAckPacket)
        {
            Pass(_ => true);
            Clock.Scale = 1;
        }
        var waits = packet switch
        {
            // An answer to the player's own move may have been seen already, and brings the next die.
            TurnAckPacket turn => waiting_.Count > 0 || turn.Index != GameController.Instance.MyIndex && IsBoardBusy,
            // Another game clears the board, where the last move is still to be seen.
            RematchAckPacket or RematchRequestAckPacket or RematchDeclineAckPacket => waiting_.Count > 0 || IsBoardBusy,
            GameEndPacket or RoomUpdatePacket or RoomJoinUpdatePacket or BootCollectPacket or AutoplayPacket or TaskNotificationPacket
                or TaskProgressNotificationPacket or PostChaalEndPacket or VantorActionResultPacket or WinMetaExtraDataPacket => waiting_.Count > 0,
            _ => false,
        };
        if (waits) waiting_.Enqueue((packet, Clock.RealTime, handle));
        else handle(packet);
    }

    public void Clear()
    {
        waiting_.Clear();
        Clock.Scale = 1;
    }

    protected override void OnFrame()
    {
        if (waiting_.Count == 0) return;
        Pass(lag => lag > LongestLag || !IsBoardBusy);
        Clock.Scale = waiting_.Count > 0 ? Haste : 1;
    }

    private void Pass(Func<double, bool> isDue)
    {
        while (waiting_.TryPeek(out var next) && Clock.RealTime - next.Since is var lag && isDue(lag))
        {
            waiting_.Dequeue();
            if (next.Packet is TurnAckPacket { Timer: > 0 } turn) turn.Timer = Math.Max(0, turn.Timer - (long)(lag * 1000));
            next.Handle(next.Packet);
        }
    }
}
