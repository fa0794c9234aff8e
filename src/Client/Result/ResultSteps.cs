using System.Collections;

namespace Duzu;

/// <summary>What a finished game brings besides its prize, in the order in which the player sees it.</summary>
public enum ResultStep { CollectionBonus, EventCards, Chest, EventMultipliers, PiggyBank }

/// <summary>
/// Features show theirs one after the other. A feature adds itself in a file "ResultSteps.*.cs" of its own folder; its step is
/// a routine that ends when it has been seen.
/// </summary>
public static partial class ResultSteps
{
    // Made by the first Add, whichever file it stands in.
    private static SortedList<ResultStep, Func<WinMeta, int, IEnumerator>>? steps_;
    private static Routine? running_;

    private static bool Add(ResultStep step, Func<WinMeta, int, IEnumerator> show) => (steps_ ??= []).TryAdd(step, show);

    /// <summary>On a controller: what is hidden ends its routines, and the order must outlive the popup.</summary>
    public static void Run(WinMeta result, int myRank)
    {
        running_?.Stop();
        running_ = ApplicationController.Instance.StartRoutine(Show(result, myRank));
    }

    private static IEnumerator Show(WinMeta result, int myRank)
    {
        foreach (var step in steps_?.Values.ToArray() ?? []) yield return step(result, myRank);
    }
}
