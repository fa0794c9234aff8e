namespace Duzu;

/// <summary>One row of the rule table: the board, dice, scores and timers of one variant. Copied by value.</summary>
public struct GameRule
{
    public RuleType rule;
    public string Name;
    public bool IsTiled;
    /// <summary>Whether two pawns of one seat on a cell let nobody pass.</summary>
    public bool PairCreatesBlock;
    public string TileImg;
    public string Bg;
    public string HudIcon;
    /// <summary>The values that bring a pawn out of its base.</summary>
    public List<int> StartingDice;
    public List<List<int>> StartingDiceCombo;
    /// <summary>The values that earn one more roll.</summary>
    public List<int> DoubleDice;
    public List<List<int>> DoubleDiceArr;
    public int NumberOfPawnsPerPlayer;
    /// <summary>A quarter of the track has twice this many cells, plus one.</summary>
    public int QuadrantLength;
    public int QuadrantStartIdx;
    public List<int> QuadrantSafeIdx;
    public int NumberOfHouses;
    public int HouseLength;
    /// <summary>Captures a player needs before its pawns may enter the home lane.</summary>
    public int CaptureForHome;
    public int PawnsCompleteForWin;
    public int KillScore;
    public int HomeScore;
    public int KillMoves;
    public int HomeMoves;
    // Milliseconds.
    public long DiceTimer;
    public long MoveTimer;
    public long CountdownTimer;
    public long GameTimer;
    /// <summary>Where a seat's pawns begin, by seat.</summary>
    public List<List<int>> StartPosition;
    /// <summary>The first list holds the positions that count as home.</summary>
    public List<List<int>> HomePosition;
    // The Dash board.
    public int LaneSize;
    public int LaneCount;
}
