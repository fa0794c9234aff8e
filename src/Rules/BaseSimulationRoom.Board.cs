namespace Duzu;

// Positions: -1 in the base, -2 at home, then the cells of the track, then each seat's home lane.
// A seat's own progress counts along its course: 1 is its start cell.
public abstract partial class BaseSimulationRoom
{
    // By position, from home (-2) on.
    private bool[] safe_ = [];
    private bool[] home_ = [];
    private bool[] safeFromCapture_ = [];

    public List<int> SafeIndexes { get; } = [];
    /// <summary>The start cell of each seat.</summary>
    public int[] StartIndexes { get; protected set; } = [];

    /// <summary>Cells of the track that all share.</summary>
    protected int circumference_;
    /// <summary>Cells of a home lane.</summary>
    protected int houseLengthForPawn_;
    /// <summary>Cells of the track that a pawn travels before its home lane.</summary>
    protected int nonHouseLengthForPawn_;

    protected virtual void CalculateBoardValues()
    {
        var quarter = 2 * rule_.QuadrantLength + 1;
        circumference_ = rule_.NumberOfHouses * quarter;
        houseLengthForPawn_ = rule_.HouseLength;
        nonHouseLengthForPawn_ = circumference_ - rule_.QuadrantStartIdx;
        StartIndexes = new int[rule_.NumberOfHouses];
        for (var i = 0; i < StartIndexes.Length; i++)
        {
            StartIndexes[i] = i * quarter + rule_.QuadrantStartIdx;
            if (RuleType == RuleType.RUSH) continue;
            foreach (var safe in rule_.QuadrantSafeIdx) SafeIndexes.Add((i + 1) * quarter - 1 - rule_.QuadrantStartIdx - safe);
        }
    }

    private void MarkCells()
    {
        home_ = new bool[2 + circumference_ + SeatMap.Seats * houseLengthForPawn_];
        safe_ = new bool[home_.Length];
        safe_.AsSpan(2 + circumference_).Fill(true);
        foreach (var cell in SafeIndexes) safe_[2 + cell] = true;
        safeFromCapture_ = CapturesOnStartCells ? [.. safe_] : safe_;
        foreach (var cell in StartIndexes) safe_[2 + cell] = true;
        if (rule_.HomePosition is [var home, ..])
            foreach (var cell in home) home_[2 + cell] = true;
    }

    /// <summary>Whether a cell is safe: nobody is captured on start cells, on listed safe cells and in home lanes.</summary>
    public bool IsLocationASafeZone(int position) => safe_[2 + position];

    /// <summary>Whether a pawn that comes out of its base captures a rival on its start cell.</summary>
    protected virtual bool CapturesOnStartCells => false;
    protected bool IsLocationASafeZoneCapture(int position) => safeFromCapture_[2 + position];

    public bool IsHomeProgression(int position) => home_[2 + position];

    public virtual List<int> GetInitialPositionForIndex(int seat) => rule_.StartPosition[seat];

    /// <summary>Where a captured pawn goes.</summary>
    protected abstract int GetInitialPositionForKill(LocalGamePlayer player, int pawnId);

    /// <summary>Cells of a seat's whole course; home is the step after the last.</summary>
    public abstract int GetTotalLengthForPawn();
    public abstract int GetLocalProgressForPawn(int seat, int position);
    public abstract int ConvertLocalToGlobalPosition(int seat, int progress);

    /// <summary>Steps from one cell to another on the way that the seat's pawns go; 0 when one roll can't take them.</summary>
    protected abstract int GetStepsOfOneRoll(int seat, int from, int to);

    /// <summary>The number of a cell in the game protocol, which numbers the cells of Rush in another way.</summary>
    public int GetChangePosition(int position) =>
        RuleType == RuleType.RUSH ? RushCells.ToServer.GetValueOrDefault(position, position) : position;

    public int ConvertToActualCellIndex(int serverCell) =>
        RuleType == RuleType.RUSH ? RushCells.ToBoard.GetValueOrDefault(serverCell, serverCell) : serverCell;

    /// <summary>Whether a seat's pawns may enter their home lane.</summary>
    public bool CanEnterHouse(int seat) => CanEnterHouse(State.SeatedPlayers[seat]!);
    protected bool CanEnterHouse(LocalGamePlayer player) => player.NumberOfPawnsKilled >= rule_.CaptureForHome;

    public Dictionary<int, bool> GetHomeLaneUnlockStatus()
    {
        var status = new Dictionary<int, bool>();
        for (var seat = 0; seat < SeatMap.Seats; seat++)
            if (State.SeatedPlayers[seat] is { } player) status[seat] = CanEnterHouse(player);
        return status;
    }

    /// <summary>Counts the player's pawns afresh, after any of them was moved.</summary>
    public void UpdatePlayerProgressionState(LocalGamePlayer player)
    {
        int active = 0, inBase = 0, completed = 0;
        for (var pawn = 0; pawn < PawnPositions.Pawns; pawn++)
        {
            if (!player.PawnPos.Contains(pawn)) continue;
            switch (GetPawnState(player.PawnPos[pawn]))
            {
                case PawnState.HOME_REACHED: completed++; break;
                case PawnState.INITIAL_STATE: inBase++; break;
                case PawnState.ACTIVE: active++; break;
            }
        }
        player.SetUserProgressionState(active, inBase, completed);
    }

    private PawnState GetPawnState(int position) =>
        IsHomeProgression(position) ? PawnState.HOME_REACHED
            : position == BoardPosition.InBase ? PawnState.INITIAL_STATE
            : position >= 0 ? PawnState.ACTIVE
            : PawnState.UNKNOWN;
}
