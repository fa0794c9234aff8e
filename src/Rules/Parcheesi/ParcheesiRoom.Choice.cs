/*
 * Finds a move for a player and, where nobody has to decide, plays it. Choose takes the first
 * usable move among the seats that the player may play for, and GetPawnIdToMove settles which pawn
 * takes it. ChooseMove only describes the result as a packet, whereas PerformAutoMoveForUserNew
 * hands it to Play and goes on while CheckToPerformAutoMoveNew allows. What is legal is decided by
 * GetLanding, which answers Impossible for a forbidden move.
 */
namespace Duzu;

// What the room plays by itself: moves without a choice, and all of the computer's.
public sealed partial class ParcheesiRoom
{
    private static readonly int[] pawns_ = [.. Enumerable.Range(0, PawnPositions.Pawns)];

    /// <summary>
    /// The seat is the pawn owner's, but the index is looked up among the player's moves, since the
    /// player holds the dice even when moving another seat's pawn.
    /// </summary>
    public override PawnMoveActionPacket? ChooseMove(LocalGamePlayer player)
    {
        var (owner, pawn, move) = Choose(player);
        return owner == null ? null : new(owner.Index, pawn, player.GetMoveIndexFromValue(move.MoveCount, move.Priority));
    }

    private (LocalGamePlayer? Owner, int Pawn, LocalMoveObject Move) Choose(LocalGamePlayer player)
    {
        // Seats are tried in order and the first with a usable move wins, even if a later one
        // could capture. Equal moves keep their order, as the sort is stable.
        foreach (var owner in State.SeatedPlayers)
        {
            if (!PlaysFor(player, owner)) continue;
            foreach (var move in SortDiceRollsBySlightUsefulness(owner, player.GetHighestPriorityMoves()))
                if (GetPawnIdToMove(owner, move.MoveCount) is var pawn and >= 0) return (owner, pawn, move);
        }
        return default;
    }

    /// <summary>The values in the order in which the computer plays them: first what captures, then what brings a pawn home.</summary>
    private List<LocalMoveObject> SortDiceRollsBySlightUsefulness(LocalGamePlayer owner, List<LocalMoveObject> diceRolls) =>
        [.. diceRolls.OrderByDescending(move => pawns_.Any(pawn => CheckIfCapturePossibleWithMove(owner, pawn, move)) ? 2
            : pawns_.Any(pawn => CheckIfHomePossibleWithMove(owner, pawn, move)) ? 1
            : 0)];

    private bool CheckIfHomePossibleWithMove(LocalGamePlayer owner, int pawnId, LocalMoveObject move) =>
        GetLanding(owner, pawnId, move.MoveCount) is var cell && cell != Impossible && IsHomeProgression(cell);

    private bool CheckIfCapturePossibleWithMove(LocalGamePlayer owner, int pawnId, LocalMoveObject move)
    {
        var cell = GetLanding(owner, pawnId, move.MoveCount);
        // Only a cell of 0 or more can hold a rival to capture.
        if (cell < 0 || IsLocationASafeZoneCapture(cell)) return false;
        foreach (var other in State.SeatedPlayers)
            if (CanBeCapturedAt(owner, other, cell)) return true;
        return false;
    }

    private int GetPawnIdToMove(LocalGamePlayer player, int moveCount)
    {
        Span<int> landing = stackalloc int[PawnPositions.Pawns];
        var inBase = new List<int>();
        for (var pawn = 0; pawn < landing.Length; pawn++)
        {
            landing[pawn] = GetLanding(player, pawn, moveCount);
            // Only pawns that this move really brings out are collected.
            if (landing[pawn] != Impossible && player.IsPawnInactive(pawn)) inBase.Add(pawn);
        }
        // Leaving the base goes before any other move, and chance picks among those pawns.
        if (inBase.Count > 0) return inBase[rnd_.Next(inBase.Count)];
        // With every landing Impossible the answer is -1, which makes Choose try the next move.
        return landing.IndexOfAnyExcept(Impossible) < 0 ? -1 : ChoosePawn(player, landing);
    }

    /// <summary>Whether the room moves for the player: it does for computer players, and for a person when there is nothing to choose.</summary>
    private bool CheckToPerformAutoMoveNew(LocalGamePlayer player)
    {
        if (player.AutoPlay || player.IsABot) return true;
        var pawns = GeneratePawnHighlightMeta(player);
        // The map has one entry for each usable move length, so a usable 3 and a usable 4 already
        // are a choice.
        if (pawns.Count != 1) return false;
        var cells = pawns.Values.First().Select(pawn => (pawn.UserIndex, State.SeatedPlayers[pawn.UserIndex]!.PawnPos[pawn.PawnId])).Distinct().ToList();
        // Two pawns of one seat on the same cell count as one, as either gives the same result.
        // Several pawns in base are still left to the person.
        return cells is [var (_, cell)] && (cell != BoardPosition.InBase || pawns.Values.First().Count == 1);
    }

    private void PerformAutoMoveForUserNew(LocalGamePlayer player)
    {
        do
        {
            var (owner, pawn, move) = Choose(player);
            if (owner == null || !Play(player, owner, pawn, move)) return;
            // Choose sees only the highest priority, so an extra move that nobody can use would
            // hide the dice behind it.
            DiscardUselessMoves(player);
        }
        while (player.GetAllAvailableMoves().Count > 0 && CheckToPerformAutoMoveNew(player));
    }
}
