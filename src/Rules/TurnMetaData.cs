namespace Duzu;

/// <summary>A pawn's way, by its ends. The cells between are worked out for those who must see them.</summary>
public readonly record struct PawnStep(int UserIndex, int PawnId, int From, int To, int MoveNo, bool IsCapture = false);

/// <summary>What a turn did.</summary>
public sealed class TurnMetaData
{
    public List<PawnStep> PawnProgressDetails { get; } = [];
    public List<PawnStep> CapturedPieces { get; } = [];
    /// <summary>Pawns that a rule sent back as a penalty.</summary>
    public List<PawnStep> SelfCapturedPieces { get; } = [];

    public void ResetTurnDetails()
    {
        SelfCapturedPieces.Clear();
        PawnProgressDetails.Clear();
        CapturedPieces.Clear();
    }

    public void CopyFrom(TurnMetaData turn)
    {
        ResetTurnDetails();
        PawnProgressDetails.AddRange(turn.PawnProgressDetails);
        CapturedPieces.AddRange(turn.CapturedPieces);
    }
}

/// <summary>The turn that ended the game.</summary>
public sealed class GameEndMetaData
{
    /// <summary>Whether the game ended on a roll rather than on a move.</summary>
    public bool IsInDiceRoll;
    public string UserId = "";
    /// <summary>The seat whose turn ended it; -1 when nobody's did.</summary>
    public int Index = -1;
    public int RollValue;
    /// <summary>Both values, in games with two dice.</summary>
    public int[]? DoubleRollValue;
    public bool SelfGameCompleted;
    public string PowerupId = "";
    public DiceRollType DiceRollType;
    public TurnMetaData LastTurnMeta { get; } = new();
}
