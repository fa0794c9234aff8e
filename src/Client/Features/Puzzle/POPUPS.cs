/*
 * Registers the puzzle's popups by path and keeps the numbers by which other code refers to them.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int
        PUZZLE_POPUP = Add("Popups/Lobby/Puzzle/PuzzlePopup"), PUZZLE_INFO_POPUP = Add("Popups/Lobby/Puzzle/PuzzleInfoPopup"),
        PUZZLE_PROMO_POPUP = Add("Popups/Lobby/Puzzle/PuzzleIntroPopup"),
        PUZZLE_COMPLETED_POPUP = Add("Popups/Lobby/Puzzle/PuzzleCompletedPopup");
}
