/*
 * Opens the puzzle event's popups and sets off its confetti, all through static methods that
 * callers use without an instance. Popups that need data are created first, filled, and only then
 * shown.
 */
using Vantor;

namespace Duzu;

/// <summary>The event's popups, and how far its tutorial is.</summary>
public sealed class PuzzleViewManager(PuzzleCacheHelper cacheHelper) : BaseEventUiManager(cacheHelper)
{
    private const float ConfettiTime = 3;

    /// <summary>The event's popup; null while it doesn't show.</summary>
    public static PuzzlePopup? GetActivePuzzlePopup() => GetActivePopup<PuzzlePopup>(POPUPS.PUZZLE_POPUP);

    public static void ShowPuzzlePopup() => ActionShowPopup.Create(POPUPS.PUZZLE_POPUP).RunAction();

    public static void ShowPuzzleCompletedPopup(string puzzleAssetId, int displayNumber)
    {
        // If the popup can't be created, nothing is shown and the caller isn't told.
        if (CreateAndGetPopup<PuzzleCompletedPopup>(POPUPS.PUZZLE_COMPLETED_POPUP) is not { } popup) return;
        popup.Init(displayNumber, puzzleAssetId);
        ShowPopup(popup);
    }

    /// <param name="callback">Called when it's closed.</param>
    public static void ShowPuzzleInfoPopup(Action? callback = null)
    {
        if (CreateAndGetPopup<PuzzleInfoPopup>(POPUPS.PUZZLE_INFO_POPUP) is not { } popup) return;
        // Counted only once the popup exists, so a failed creation doesn't appear as a view; the
        // callback isn't called then either.
        PuzzleController.Count("popup", "show", "how_to_play");
        ShowPopup(popup, callback);
    }

    public static void ShowPuzzleCompletedUIConfetti() => ActionShowUIConfetti.Create(new()
    {
        Direction = ConfettiDirection.BOTTOM_UP, DestroyAfterSeconds = ConfettiTime, PlaySound = false,
    }).RunAction();
    /// <summary>
    /// Unlike the confetti for one picture, this sets no time of its own and leaves
    /// DestroyAfterSeconds at its default.
    /// </summary>
    public static void ShowAllPuzzleCompletedUIConfetti() => ActionShowUIConfetti.Create(new()
    {
        Direction = ConfettiDirection.CORNERS_SMALL, PlaySound = false,
    }).RunAction();
}
