using Engine;

namespace Duzu;

/// <summary>The puzzles of an event, and what the player has uncovered of them. Times are milliseconds from now: clients' clocks may be wrong.</summary>
public sealed class PuzzleInfo
{
    /// <summary>Empty when none runs.</summary>
    public string id = "";
    /// <summary>What has its pictures and texts.</summary>
    public string bundle = "";
    public uint version, crc;
    /// <summary>Until it ends or, when none runs, until the next one.</summary>
    public long changesIn;
    /// <summary>It's for who has played so many.</summary>
    public int games;
    public int tokens;
    /// <summary>In the order in which they are played.</summary>
    public PuzzlePage[] pages = [];
    /// <summary>For all of them together.</summary>
    public JSONNode reward = JSONNode.None;
    public bool hasCollected;
    /// <summary>What earlier events had ready for the player.</summary>
    public JSONNode[] left = [];

    public int CompletedPages => pages.Count(page => page.IsCompleted);
    public bool IsCompleted => pages.Length > 0 && pages.All(page => page.IsCompleted);
    /// <summary>The puzzle in play; null when all are done.</summary>
    public PuzzlePage? Current => Array.Find(pages, page => !page.IsCompleted);
}

/// <summary>One picture under its pieces, which are counted row by row from the upper left.</summary>
public sealed class PuzzlePage
{
    public string id = "";
    public int rows, columns;
    /// <summary>Tokens for each piece.</summary>
    public int[] costs = [];
    public bool[] revealed = [];
    public JSONNode reward = JSONNode.None;
    public bool hasCollected;

    public bool IsCompleted => revealed.Length > 0 && revealed.All(open => open);

    public bool HasRevealablePiece(int tokens) => costs.Where((cost, i) => !revealed[i] && cost <= tokens).Any();
}

public sealed class PuzzleAnswer
{
    public PuzzleInfo puzzle = new();
}

/// <summary>Takes a piece off a picture.</summary>
public sealed class UnlockPuzzleCard
{
    /// <summary>The event that the player sees, and the puzzle.</summary>
    public string fid = "", page = "";
    public int piece;
}

/// <summary>Collects what a puzzle brings or, without one, all of them.</summary>
public sealed class CollectPuzzle
{
    public string fid = "", page = "";
}

/// <summary>A friend has finished a puzzle.</summary>
[RouterMessage("PZ", "PAGE")]
public sealed class PuzzleNews
{
    public string pid = "", fid = "", page = "";
}
