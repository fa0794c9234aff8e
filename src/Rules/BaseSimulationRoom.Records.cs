namespace Duzu;

// What players are told: pawns that can move, the way of each that moved, the cells that a value would reach.
public abstract partial class BaseSimulationRoom
{
    /// <summary>The pawns that the player can move with the value it rolled, under that value.</summary>
    public virtual Dictionary<int, List<PawnIdentifier>> GeneratePawnHighlightMeta(LocalGamePlayer player)
    {
        var value = player.PrevDiceRollValue;
        var pawns = new List<PawnIdentifier>();
        foreach (var owner in State.SeatedPlayers)
        {
            if (!PlaysFor(player, owner)) continue;
            for (var pawn = 0; pawn < PawnPositions.Pawns; pawn++)
                if (IsValidMove(owner.Index, pawn, value)) pawns.Add(new(owner.Index, pawn));
        }
        CountHighlights(player, value);
        return new() { [value] = pawns };
    }

    /// <summary>Every position from the step's start to its end, both included. A captured pawn walks back.</summary>
    public virtual List<int> GenerateMovementArray(in PawnStep step) =>
        step.IsCapture ? GenerateWayBack(step) : GenerateWay(step.UserIndex, step.From, step.To);

    private List<int> GenerateWay(int seat, int from, int to)
    {
        var way = new List<int>(8);
        if (from == BoardPosition.InBase)
        {
            way.Add(from);
            from = StartIndexes[seat];
        }
        var progress = GetLocalProgressForPawn(seat, from);
        var end = to == BoardPosition.Home ? GetTotalLengthForPawn() : GetLocalProgressForPawn(seat, to);
        if (end < progress)
        {
            // A pawn kept out of its lane goes round.
            for (; progress < circumference_; progress++) way.Add(ConvertToTrack(seat, progress));
            progress = 0;
        }
        for (; progress <= end; progress++) way.Add(ConvertLocalToGlobalPosition(seat, progress));
        if (to == BoardPosition.Home) way.Add(to);
        return way;
    }

    private int ConvertToTrack(int seat, int progress) => (progress + StartIndexes[seat] - 1) % circumference_;

    private List<int> GenerateWayBack(in PawnStep step)
    {
        var start = step.To == BoardPosition.InBase ? StartIndexes[step.UserIndex] : step.To;
        var way = GenerateWay(step.UserIndex, start, step.From);
        way.Reverse();
        if (step.To == BoardPosition.InBase) way.Add(step.To);
        return way;
    }

    /// <summary>The record of a move, in the cells of the game protocol.</summary>
    public PawnProgressInfo CreatePawnProgressObject(PawnStep step) =>
        new(step.UserIndex, step.PawnId, -1, GetChangePosition(step.To), GetWireCells(step), 0, step.MoveNo);
    public CaptureMetaInfo CreateCapturedPawnObject(PawnStep step) =>
        new(step.UserIndex, step.PawnId, GetChangePosition(step.To), GetWireCells(step), 0, step.MoveNo);

    private List<int> GetWireCells(in PawnStep step)
    {
        var cells = GenerateMovementArray(step);
        for (var i = 0; i < cells.Count; i++) cells[i] = GetChangePosition(cells[i]);
        return cells;
    }

    /// <summary>The answer for a pawn that a value can't move.</summary>
    public const int NoCell = -999;

    /// <summary>Where the player's pawns would land with each value; moves nothing.</summary>
    /// <param name="seat">Who asks.</param>
    /// <param name="values">The values of the die.</param>
    /// <param name="pawns">The only pawns of the player's own that are asked for; null for all that it plays.</param>
    public Dictionary<int, List<CellIdentifier>> ProcessMoveQueryPacket(int seat, IEnumerable<int> values, IReadOnlyCollection<int>? pawns = null)
    {
        var cells = new Dictionary<int, List<CellIdentifier>>();
        if (State.SeatedPlayers[seat] is not { } player) return cells;
        foreach (var value in values)
        {
            if (!cells.TryAdd(value, [])) continue;
            foreach (var owner in State.SeatedPlayers)
            {
                if (!PlaysFor(player, owner) || pawns != null && owner != player) continue;
                foreach (var (pawn, position) in owner.PawnPos)
                {
                    if (pawns?.Contains(pawn) == false) continue;
                    var cell = GetPawnPosAfterMoveNew(owner.Index, position, value);
                    cells[value].Add(new(owner.Index, cell == Impossible ? NoCell : GetChangePosition(cell)));
                }
            }
        }
        return cells;
    }

    public void ProcessPowerupHelpQueryPacket(PowerupHelpQueryPacket message)
    {
        if (State.SeatedPlayers[message.MP.IN] is { } player)
            messenger_.SendMoveQueryResponse(this, player, ProcessMoveQueryPacket(player.Index, [1, 2, 3, 4, 5, 6]));
    }
}
