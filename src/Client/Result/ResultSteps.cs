using System.Collections;

namespace Duzu;

/// <summary>What a feature is told of a game whose result is shown.</summary>
public sealed class FinishedGame(WinMeta result, int myRank)
{
    public WinMeta Result => result;
    public int MyRank => myRank;
    /// <summary>Something fills the place below the result: what isn't urgent comes another time.</summary>
    public bool IsFull { get; set; }
}

/// <summary>
/// What a finished game brings besides its prize: features show theirs one after the other. A feature adds itself in its own folder,
/// with a routine that ends when it has been seen, or null when this game brought nothing:
/// <code>public static readonly bool Chest = Add(game => game.MyRank == 1 ? ShowChest(game.Result) : null, order: 30);</code>
/// </summary>
public static partial class ResultSteps
{
    private const float CardsFirst = .05f;

    // Made by the first Add, whichever file it stands in.
    private static ShowSteps<FinishedGame>? steps_;
    private static Routine? running_;

    internal static bool Add(Func<FinishedGame, IEnumerator?> show, int order = 0) => (steps_ ??= new()).Add(show, order);
    internal static void Remove(Func<FinishedGame, IEnumerator?> show) => steps_?.Remove(show);

    /// <summary>The order must outlive the popup.</summary>
    public static void Run(WinMeta result, int myRank)
    {
        running_?.Stop();
        if (steps_ != null) running_ = ApplicationController.Instance.StartRoutine(Show(steps_, new(result, myRank)));
    }

    private static IEnumerator Show(ShowSteps<FinishedGame> steps, FinishedGame game)
    {
        yield return Wait.Seconds(CardsFirst);
        yield return steps.Run(game);
    }
}
