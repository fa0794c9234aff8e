/*
 * Turns what a room has settled into packets and passes them to BroadcastMessage or Send. The
 * answers to a roll and to a move take their common fields from Fill, while the end of the game
 * builds its own packet. Scores, highlights and timers are read from the room at the moment of the
 * call, so the room must have applied the step before it calls. Where a packet carries a finish,
 * OnRanked runs first.
 */
namespace Duzu;

public partial class LocalGameplayMessenger
{
    public virtual void BroadcastBootCollect(BaseSimulationRoom room) =>
        BroadcastMessage(room, new BootCollectPacket { InstanceId = room.InstanceId, CurrentIndex = room.State.CurrentIndex, TimerLeft = room.GameTimeLeft });

    public virtual void BroadcastDiceRollUpdate(BaseSimulationRoom room, in TurnReport turn)
    {
        // This has to precede Fill: GetWinMeta reads the rewards from RankVector as they stand, so
        // a reward entered later would be missing from Win.
        if (turn.WinnerRank > 0) OnRanked(room);
        BroadcastMessage(room, Fill(room, turn, new DiceRollAckPacket
        {
            Dice = DiceOf(turn.DiceRoll, turn.SecondDiceRoll), diceRollType = turn.DiceRollType, IsWasteTurn = turn.IsWasteTurn, PowerupId = turn.PowerupId,
            Movements = MovementsOf(room, turn.Turn),
        }));
    }

    /// <summary>Tells a player their roll, which they can still take back; the others see the one that stands.</summary>
    public void BroadcastSelfRollAck(BaseSimulationRoom room, in TurnReport turn) =>
        Send(room, turn.Player, new SelfRollAckPacket
        {
            Pid = turn.Player.Pid, Index = turn.Index, DiceRoll = turn.DiceRoll, PawnHighlight = HighlightsOf(room, turn),
        });

    public virtual void BroadcastPawnMoveAck(BaseSimulationRoom room, in TurnReport turn)
    {
        if (turn.WinnerRank > 0) OnRanked(room);
        // Here the progress and the captures lie directly in the packet, while the answer to a
        // roll carries them together as Movements.
        var moves = MovementsOf(room, turn.Turn);
        BroadcastMessage(room, Fill(room, turn, new PawnMoveAckPacket { InstanceId = room.InstanceId, Progress = moves.Progress, Captures = moves.Captures }));
    }

    public virtual void BroadcastGameEndPacket(BaseSimulationRoom room, GameEndMetaData end, Dictionary<string, PlayerScoreInfo> scores)
    {
        // No rank is tested here, unlike after a roll or a move: GetWinMeta below reads RankVector
        // in any case.
        OnRanked(room);
        // A game that ended without a pair of dice in DoubleRollValue sends its single RollValue
        // as a list of one. A negative rank is sent as 0.
        BroadcastMessage(room, new GameEndPacket
        {
            InstanceId = room.InstanceId, Pid = end.UserId, Index = end.Index, IsInDiceRoll = end.IsInDiceRoll, Dice = end.DoubleRollValue ?? [end.RollValue],
            diceRollType = end.DiceRollType,
            PowerupId = end.PowerupId, Movements = MovementsOf(room, end.LastTurnMeta),
            WinMeta = GetWinMeta(room, end.UserId, end.Index, Math.Max(0, room.GetPlayerRank(end.UserId))),
            SelfGameCompleted = end.SelfGameCompleted, PlayerScoreInfoMap = scores,
        });
    }

    /// <summary>Called when somebody has been ranked and nobody told yet. Servers fill in what the places win.</summary>
    protected virtual void OnRanked(BaseSimulationRoom room) { }

    /// <summary>Fills in what the answers to a roll and to a move have in common.</summary>
    private static T Fill<T>(BaseSimulationRoom room, in TurnReport turn, T packet) where T : TurnAckPacket
    {
        packet.Pid = turn.Player.Pid;
        packet.Index = turn.Index;
        packet.NextIndex = turn.NextIndex;
        packet.PawnHighlight = HighlightsOf(room, turn);
        packet.SelfGameCompleted = turn.Player.SelfGameCompleted;
        packet.PawnsCaptured = turn.Player.NumberOfPawnsKilled;
        packet.HouseUnlockStats = room.GetHomeLaneUnlockStatus();
        packet.PlayerScoreInfoMap = room.GetPlayerScoreInformation();
        // A WinnerRank of 0 means that this step ranked nobody; Win is then left as the packet was
        // created.
        packet.HasPlayerWinInfo = turn.WinnerRank > 0;
        if (turn.WinnerRank > 0) packet.Win = GetWinMeta(room, turn.Player.Pid, turn.Index, turn.WinnerRank);
        return packet;
    }

    /// <summary>
    /// A second value of 0 stands for no second die, as no die shows 0: 5 and 0 give [5], 5 and 3
    /// give [5, 3].
    /// </summary>
    private static int[] DiceOf(int first, int second) => second == 0 ? [first] : [first, second];

    /// <summary>
    /// When no move is awaited the map is empty rather than null.
    /// </summary>
    private static Dictionary<int, List<PawnIdentifier>> HighlightsOf(BaseSimulationRoom room, in TurnReport turn) =>
        turn.AwaitsMove ? room.GeneratePawnHighlightMeta(turn.Player) : [];

    /// <summary>
    /// ConvertAll builds new lists, so the packet doesn't hold the turn's own. Progress and
    /// Captures may be empty lists, but SelfCaptures is null when there are none.
    /// </summary>
    private static PawnMovements MovementsOf(BaseSimulationRoom room, TurnMetaData turn) => new()
    {
        Progress = turn.PawnProgressDetails.ConvertAll(room.CreatePawnProgressObject), Captures = turn.CapturedPieces.ConvertAll(room.CreateCapturedPawnObject),
        SelfCaptures = turn.SelfCapturedPieces.Count > 0 ? turn.SelfCapturedPieces.ConvertAll(room.CreateCapturedPawnObject) : null,
    };

    /// <summary>A player's finish, with the lines of all who have left play.</summary>
    protected static WinMeta GetWinMeta(BaseSimulationRoom room, string pid, int seat, int rank) => new()
    {
        UserId = pid, Index = seat, Rank = rank, Rewards = room.RankVector.Find(result => result.UserId == pid)?.Reward ?? 0,
        RewardsMeta = [.. room.RankVector],
    };
}
