using System.Collections;

namespace Duzu;

/// <summary>What a finished game brings besides its prize, in the order in which the player sees it.</summary>
public enum ResultStep { CollectionBonus, EventCards, Chest, EventMultipliers, PiggyBank }

/// <summary>
/// Features show theirs one after the other. A feature adds itself in a file "ResultSteps.*.cs" of its own folder; its step gives
/// a routine that ends when it has been seen, or null when this game brought nothing.
/// </summary>
public static partial class ResultSteps
{
    private const float CardsFirst = .05f;

    // Made by the first Add, whichever file it stands in.
    private static Dictionary<ResultStep, Func<WinMeta, int, IEnumerator?>>? steps_;
    private static Routine? running_;

    private static bool Add(ResultStep step, Func<WinMeta, int, IEnumerator?> show) => (steps_ ??= []).TryAdd(step, show);

    /// <summary>On a controller: what is hidden ends its routines, and the order must outlive the popup.</summary>
    public static void Run(WinMeta result, int myRank)
    {
        running_?.Stop();
        if (steps_ != null) running_ = ApplicationController.Instance.StartRoutine(Show(steps_, result, myRank));
    }

    /// <summary>A chest and the piggy bank are the winner's, and only when no event cards take their place.</summary>
    internal static IEnumerator Show(IReadOnlyDictionary<ResultStep, Func<WinMeta, int, IEnumerator?>> steps, WinMeta result, int myRank)
    {
        yield return Wait.Seconds(CardsFirst);
        if (Begin(ResultStep.CollectionBonus) is { } bonus) yield return bonus;
        var cards = Begin(ResultStep.EventCards);
        if (cards != null) yield return cards;
        var hasRoom = cards == null && myRank == 1;
        if (hasRoom && Begin(ResultStep.Chest) is { } chest) yield return chest;
        if (Begin(ResultStep.EventMultipliers) is { } multipliers) yield return multipliers;
        if (hasRoom && Begin(ResultStep.PiggyBank) is { } piggy) yield return piggy;

        // One feature that fails doesn't keep the others back.
        IEnumerator? Begin(ResultStep step)
        {
            IEnumerator? routine = null;
            Log.Guard(() => routine = steps.GetValueOrDefault(step)?.Invoke(result, myRank));
            return routine;
        }
    }
}
