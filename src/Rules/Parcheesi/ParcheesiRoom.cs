/*
 * Runs a turn with two dice, from the roll to the handover. Roll stores both dice as moves of the
 * player and ProcessPawnMove plays one that the player names; either may go on with automatic
 * moves. Both finish in EndStep, which decides whether the player moves on, rolls again or hands
 * over, and gives the outcome to Settle. A move counts as spent once its Available is false, and
 * the turn lasts while available moves remain.
 */
namespace Duzu;

/// <summary>
/// Parcheesi: two dice, each for a pawn of its own; two pawns on a cell let nobody pass; a capture and a pawn at home earn
/// long extra moves, which come first. After a double the player rolls again; the third in a row costs a pawn its way.
/// </summary>
public sealed partial class ParcheesiRoom(IRoomMessenger messenger, IRoomHost host, Random random) : LocalRoom(messenger, host, random)
{
    /// <summary>
    /// The third double makes the count 3, which is above 2: the roll is wasted and earns no
    /// further one.
    /// </summary>
    private const int DoublesForgiven = 2;

    protected override bool CapturesOnStartCells => true;

    public bool ShouldGetOneMoreRoll(int first, int second) => Lists(GetGameRule().DoubleDiceArr, first, second);
    /// <summary>Whether both values together bring a pawn out.</summary>
    public bool IsDiceSeqEligibleToActivatePawn(int first, int second) => Lists(GetGameRule().StartingDiceCombo, first, second);
    /// <summary>
    /// The order matters: a listed pair of 1 and 4 matches a 1 followed by a 4, not the reverse.
    /// Without a list nothing matches.
    /// </summary>
    private static bool Lists(List<List<int>>? pairs, int first, int second) => pairs?.Exists(pair => pair[0] == first && pair[1] == second) == true;

    internal override void Roll(LocalGamePlayer player, string powerupId)
    {
        var (first, second) = GetDiceRollValueParcheesi();
        if (player.DebugDiceValue >= 1) first = player.DebugDiceValue;
        if (player.DebugSecondDiceValue >= 1) second = player.DebugSecondDiceValue;
        player.ResetDebugValue();
        // EndStep needs the dice again after later moves, when the moves made from them may be
        // spent.
        player.PrevDoubleDiceRoll = (first, second);
        player.AddDiceRollToCurrTurn(first);
        // Both dice must be in before the checks below, because together they may bring out a pawn
        // that neither could alone.
        player.AddDiceRollToCurrTurn(second);
        // The counter named for sixes counts the pairs in DoubleDiceArr here.
        if (ShouldGetOneMoreRoll(first, second)) player.IncrementSixRolled();
        else player.ResetSixCount();

        var waste = player.SixRolledCount > DoublesForgiven;
        if (waste) CaptureHighestProgressionPawn(player);
        else waste = IsWasteTurn_Parcheesi(player, currentPriorityOnly: false);
        // After a third double the dice might still be playable, so they are struck off before
        // EndStep looks for moves.
        if (waste) Discard(player);
        else
        {
            player.IncrementActiveDiceRollsCount();
            if (CheckToPerformAutoMoveNew(player)) PerformAutoMoveForUserNew(player);
        }
        EndStep(player, isRoll: true, waste);
    }

    /// <summary>
    /// Next(6) gives 0 to 5, so each die shows 1 to 6.
    /// </summary>
    private (int First, int Second) GetDiceRollValueParcheesi() => (rnd_.Next(6) + 1, rnd_.Next(6) + 1);

    internal override void ProcessPawnMove(LocalGamePlayer player, int movingSeat, int pawnId, int moveIndex)
    {
        // An empty seat, an unknown index, a spent move or a refusal by Play skips the move, but
        // EndStep still runs.
        if (State.SeatedPlayers[movingSeat] is { } owner && GetMoveObjFromIndex(player, moveIndex) is { Available: true } move
            && Play(player, owner, pawnId, move))
        {
            if (!IsWasteTurn_Parcheesi(player, currentPriorityOnly: false) && CheckToPerformAutoMoveNew(player)) PerformAutoMoveForUserNew(player);
        }
        EndStep(player, isRoll: false, isWasteTurn: false);
    }

    /// <summary>
    /// Spent moves keep their places: with only dice 3 and 5 at this priority, the 5 stays at index
    /// 1 after the 3 is played. An index outside the list gives null.
    /// </summary>
    private static LocalMoveObject? GetMoveObjFromIndex(LocalGamePlayer player, int moveIndex) =>
        moveIndex < 0 ? null : player.GetAllMovesOfPriority(player.GetHighestAvailablePriority(), true).ElementAtOrDefault(moveIndex);

    private void EndStep(LocalGamePlayer player, bool isRoll, bool isWasteTurn)
    {
        // This comes before the count, or an unusable move would keep the turn open.
        DiscardUselessMoves(player);
        var movesLeft = player.GetAllAvailableMoves().Count > 0;
        var (first, second) = player.PrevDoubleDiceRoll;
        if (!movesLeft)
        {
            player.ResetCurrentTurnDetails();
            // A 3 and 5 uses up the queued turn; a listed double keeps it for another roll, unless
            // it is the third in a row.
            if (!ShouldGetOneMoreRoll(first, second) || player.SixRolledCount > DoublesForgiven) player.DecrementQueuedTurnsCount();
        }
        var won = CanEndGame(player);
        var handOver = won || player.QueuedTurnsCount == 0;
        var rollsAgain = !movesLeft && !handOver;
        if (rollsAgain) CountTurn(player);
        // NextIndex is the player's own seat only when a roll left nothing to play but earned
        // another; -1 means that no seat is named.
        Settle(new()
        {
            Player = player, Index = player.Index, NextIndex = handOver ? GetNextIndex() : rollsAgain && isRoll ? player.Index : -1,
            AwaitsMove = movesLeft && !handOver,
            DiceRoll = first, SecondDiceRoll = second, IsWasteTurn = isWasteTurn, PowerupId = "", Turn = TurnMetaData,
        }, isRoll, won, handOver);
    }

    /// <summary>Drops the moves that nobody can use, so that what comes after them can be played.</summary>
    private void DiscardUselessMoves(LocalGamePlayer player)
    {
        // Each pass strikes off the whole top priority, so the loop ends when a usable move or
        // none is left.
        while (player.GetHighestAvailablePriority() is var priority and not MovePriority.OTHER && IsWasteTurn_Parcheesi(player, currentPriorityOnly: true))
            player.DiscardAllMovesOfPriority(priority);
    }

    private static void Discard(LocalGamePlayer player)
    {
        // The list is new but its moves are the player's own, so the change reaches them.
        foreach (var move in player.GetAllAvailableMoves()) move.Available = false;
    }

    /// <summary>Sends back the pawn that has come farthest, of those that aren't safe.</summary>
    private void CaptureHighestProgressionPawn(LocalGamePlayer player)
    {
        var farthest = -1;
        for (var pawn = 0; pawn < PawnPositions.Pawns; pawn++)
        {
            var cell = player.PawnPos[pawn];
            // A negative position is not on the track, so there is nothing to send back.
            if (cell < 0 || IsLocationASafeZone(cell)) continue;
            // On a tie the lower pawn id stays chosen.
            if (farthest < 0 || GetLengthRemainingToTravelForPawn(player, pawn) < GetLengthRemainingToTravelForPawn(player, farthest)) farthest = pawn;
        }
        if (farthest >= 0) CapturePawn(player, farthest, TurnMetaData.SelfCapturedPieces);
    }

    /// <summary>
    /// Home lies one step beyond the total length: with a length of 71, a pawn at progress 60 has
    /// 12 to go. It holds only for pawns on the board, since negative positions pass through
    /// unconverted.
    /// </summary>
    private int GetLengthRemainingToTravelForPawn(LocalGamePlayer player, int pawnId) =>
        GetTotalLengthForPawn() + 1 - GetLocalProgressForPawn(player.Index, player.PawnPos[pawnId]);
}
