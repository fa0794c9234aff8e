using Vantor;

namespace Duzu;

/// <summary>The event as its popup shows it: it stays so until the popup asks for another one.</summary>
public sealed class PuzzlePopupViewModel
{
    /// <summary>The pictures in the order in which they are played.</summary>
    public IReadOnlyList<PuzzleModel> puzzles = [];
    public PuzzleView.PuzzleGridParams? currentPuzzle;
    public JSONNode currentPuzzleRewards = JSONNode.None, finalRewards = JSONNode.None;
    /// <summary>How many tokens everybody begins with.</summary>
    public int freeToken;
    public int currentUserToken;
    public FtueStatus ftueStatus = FtueStatus.Completed;
    /// <summary>The id of the piece that the player lifts in the tutorial.</summary>
    public string ftuePieceId = "";

    public int CompletedCount => puzzles.Count(puzzle => puzzle.State == PuzzleState.Completed);
    public bool isAllPuzzlesCompleted => CompletedCount == puzzles.Count;

    /// <summary>The number of tokens to show: none until the tutorial has handed over the first ones.</summary>
    public int GetDisplayedTokenCount(FtueStatus currentFtueStatus) => currentFtueStatus == FtueStatus.NotStarted ? 0 : currentUserToken;
}
