namespace Duzu;

// What is counted of a match, mostly to find out why one hangs.
public sealed partial class GameController
{
    private const float BotStuckTime = 5;

    /// <summary>The number of moves that arrived in the last second of a Rush game, or after it.</summary>
    private int numOfDelayedPackets_;

    /// <summary>The server's number of the last roll that arrived; <see cref="PawnPacketCounter"/> is that of the last move.</summary>
    public int DicePacketCounter { get; private set; }
    public int PawnPacketCounter { get; private set; }
    /// <summary>The number of rolls that this match has handled; <see cref="PawnProcessCounter"/> counts its moves.</summary>
    public int DiceProcessCounter { get; private set; }
    public int PawnProcessCounter { get; private set; }

    internal static void CountDebug(string kingdom, string phylum = "", string classs = "", string family = "", string genus = "", long count = 1) =>
        TW.StatsController.CountV2("debug", (int)count, kingdom, phylum, classs, family, genus);

    private void CountJoin()
    {
        void Count(string kingdom) => CountDebug(kingdom, $"{RuleType}", $"{Start.Values.GameType}", count: Start.Age);
        Count("join_ack_time");
        if (RouterController.NullableInstance?.IsConnected() != true) Count("router_game_disconnected");
    }

    private void resetOnRoomJoin()
    {
        Start.End();
        Exit.OnJoin();
        quittingGame = false;
        reinitializeRequests_ =
            numOfDelayedPackets_ = DicePacketCounter = PawnPacketCounter = DiceProcessCounter = PawnProcessCounter = 0;
    }

    private void CountPacket(InGamePacket packet)
    {
        if (packet is DiceRollAckPacket roll) DicePacketCounter = roll.Counter;
        if (packet is PawnMoveAckPacket move) PawnPacketCounter = move.Counter;
        TW.StatsController.CountV2("gameplay", 1, "packet", packet.GetType().Name, $"{(packet as TurnAckPacket)?.Index ?? -1}", "", getCurrentGameInstanceId());
    }

    private void CountDelay(TurnAckPacket packet)
    {
        if (packet.PawnProgressArray.Count > 0 && Game!.GetSecondsRemaining() < 1) numOfDelayedPackets_++;
    }

    private void CountDelays()
    {
        if (IsRush()) TW.StatsController.CountV2("gameplay", numOfDelayedPackets_, "delayed_packets", genus: getCurrentGameInstanceId());
        numOfDelayedPackets_ = 0;
    }

    /// <summary>Counts what the player does, while an experiment looks for games that freeze.</summary>
    public void SendFreezeStats(string kingdom, string message)
    {
        if (ExperimentController.Variant(ExperimentNames.DUZU_GAME_FREEZE_STATS) == 2)
            CountDebug(kingdom, $"{RuleType}", message, getCurrentGameInstanceId());
    }

    /// <summary>Counts who sits where they sat (i), in another's place (r), or on a seat that was free (a).</summary>
    private void CountReplaced(ReinitializeAckPacket packet)
    {
        if (ExperimentController.Variant(ExperimentNames.DUZU_STATS_FREEZE) != 2) return;
        var (seats, pids) = ("", "");
        foreach (var record in packet.PlayerInfoMap?.Values ?? Enumerable.Empty<PlayerInfo>())
        {
            var change = Game!.GetPlayerByIndex(record.index) is not { } seated ? "a_" : seated.Pid == record.pid ? "i_" : "r_";
            seats += record.index + change;
            pids += Utils.EndSubstring(record.pid, 3) + change;
        }
        CountDebug("reinit", packet.ReplaceInfo?.PrevPid ?? "nul", seats, pids, packet.ReplaceInfo?.NewPid ?? "nul");
    }

    /// <summary>Reports a computer player on this device that does nothing: none ever thinks that long.</summary>
    private void WatchBots()
    {
        StopWatchingBots();
        if (IsComputerMode() && !IsMyTurn()) Schedule(BotStuckStat, BotStuckTime);
    }

    internal void StopWatchingBots() => Cancel(nameof(BotStuckStat));

    private void BotStuckStat()
    {
        if (Game is { } game) CountDebug("bot_stuck", $"{RuleType}", $"{game.GetSeatedPlayers()}", game.InstanceId, count: Start.Values.NoOfPlayers);
    }
}
