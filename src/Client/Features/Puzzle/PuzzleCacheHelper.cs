/*
 * Remembers which whole pictures the player has seen, and so which still get a red dot. The page
 * ids are kept as one string in the cache, under a key from the base class. TakeOver moves an
 * older PuzzleSeen record into this form and then clears it.
 */
using Vantor;

namespace Duzu;

/// <summary>What the player has seen of an event's pictures.</summary>
public sealed class PuzzleCacheHelper(Func<string> getEventId) : BaseCacheHelper(FEATURE_NAME.PUZZLE, getEventId)
{
    private const string PuzzleSeenKeyPrefix = "PageSeen";
    /// <summary>
    /// A page id must not contain this character: "a-b" would be read back as "a" and "b", and its
    /// red dot would stay.
    /// </summary>
    private const char SeenPageIdSeparator = '-';

    private string[] GetSeenPageIds() =>
        CacheHelper.GetStringFromCache(GetCacheKey(PuzzleSeenKeyPrefix)).Split(SeenPageIdSeparator, StringSplitOptions.RemoveEmptyEntries);

    public bool ShouldShowCompletedPuzzleRedDot(string pageId) => !GetSeenPageIds().Contains(pageId);

    public bool HasAnyUnseenCompletedPuzzle(IEnumerable<PuzzleModel> puzzles) =>
        puzzles.Any(puzzle => puzzle.State == PuzzleState.Completed && ShouldShowCompletedPuzzleRedDot(puzzle.PageId));

    public void MarkPuzzleSeen(string pageId)
    {
        // Checking first keeps an id from being stored twice, which also makes it harmless to mark
        // the same page again.
        if (ShouldShowCompletedPuzzleRedDot(pageId))
            CacheHelper.SaveStringToCache(GetCacheKey(PuzzleSeenKeyPrefix), string.Join(SeenPageIdSeparator, [.. GetSeenPageIds(), pageId]));
    }

    /// <summary>Takes over what earlier versions stored about the pictures that the player has seen.</summary>
    internal void TakeOver()
    {
        // A record of another event is left as it is, since its pages don't belong under this
        // event's key.
        if (DuzuCache.PuzzleSeen is not { } before || before.puzzle != getEventId_()) return;
        foreach (var page in before.pages) MarkPuzzleSeen(page);
        if (before.intro) MarkIntroSeen();
        // Cleared last: if the takeover breaks off before, it can be repeated without doubling any
        // page.
        DuzuCache.PuzzleSeen = null;
    }

    private readonly Func<string> getEventId_ = getEventId;
}

/// <summary>What the player has seen, as earlier versions kept it.</summary>
public sealed class PuzzleSeen
{
    public string puzzle = "";
    public bool intro;
    public List<string> pages = [];
}

public static partial class DuzuCache
{
    internal static PuzzleSeen? PuzzleSeen { get => puzzleSeen_.Value; set => puzzleSeen_.Value = value; }
    private static readonly CacheValue<PuzzleSeen?> puzzleSeen_ = Record<PuzzleSeen>(PerPlayer("tw:t:puzzle_seen"));
}
