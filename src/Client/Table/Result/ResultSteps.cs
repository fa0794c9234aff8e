using System.Collections;

namespace Duzu;

/// <summary>What a feature is told of a game whose result is shown.</summary>
public sealed class FinishedGame(WinMeta result, int myRank, ResultExtras? extras)
{
    public WinMeta Result => result;
    public int MyRank => myRank;
    /// <summary>Something fills the place below the result: what isn't urgent comes another time.</summary>
    public bool IsFull { get; set; }

    /// <summary>The place of what the game has brought, for a view that comes there in a way of its own; null when it has gone.</summary>
    public ResultExtras? Extras => extras.Exists() && extras.IsRunning ? extras : null;

    /// <summary>Lets something that the game has brought fall onto the result, where it stays.</summary>
    /// <param name="art">"Art/chest-gold".</param>
    /// <param name="text">A few letters below it: "+250".</param>
    public IEnumerator? Bring(string art, string text) => extras?.Bring(art, text);

    /// <summary>Puts a view below the places, where it stays as long as the result. Null when that has gone.</summary>
    public SceneObject? AddCard(string view)
    {
        var card = Extras?.AddCard(view);
        if (card != null) Cards++;
        return card;
    }

    /// <summary>So many stand there already.</summary>
    public int Cards { get; private set; }
    /// <summary>For a card that could also come another time: below many players there is room for one, else for two.</summary>
    public bool HasRoom => Cards < (result.RewardsMeta.Count > 2 ? 1 : 2);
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

    public static readonly bool OfFeatures = FeatureList.Join((feature, _) => Add(feature.Show, feature.ResultOrder));

    internal static bool Add(Func<FinishedGame, IEnumerator?> show, int order = 0) => (steps_ ??= new()).Add(show, order);
    internal static void Remove(Func<FinishedGame, IEnumerator?> show) => steps_?.Remove(show);

    /// <summary>The order must outlive the popup.</summary>
    public static void Run(WinMeta result, int myRank, ResultExtras? extras = null)
    {
        running_?.Stop();
        // They note what the player has before the receipt comes, which may be in a moment.
        if (steps_ != null) running_ = ApplicationController.Instance.StartRoutine(Show([.. steps_.Ask(new(result, myRank, extras))]));
    }

    private static IEnumerator Show(IEnumerator[] steps)
    {
        yield return Wait.Seconds(CardsFirst);
        foreach (var step in steps) yield return step;
    }
}
