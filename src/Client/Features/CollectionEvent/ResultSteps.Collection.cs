/*
 * Adds a step to the results of a finished game that shows its tokens; offline, or without a
 * Result, the step is null.
 */
using System.Collections;

namespace Duzu;

public static partial class ResultSteps
{
    /// <summary>Tokens of the game, and how many they have become.</summary>
    public static readonly bool Collection = Add(game => CollectionEventGameScenePlugin.Instance.Result is { } result && !GameController.Instance.IsOffline() ? ShowTokens(game, result) : null, order: 3);

    private static IEnumerator ShowTokens(FinishedGame game, CollectionResult result)
    {
        // With multiplier 1 and no bonus, or when AddCard gives no card, only the total appears,
        // such as +12.
        if ((result.Multiplier > 1 || result.MostCollectedBonus > 0) && game.AddCard("Widgets/CollectionResultCard") is { } card) yield return card.GetComponent<CollectionPointsModifierUi>()!.PlayAnimation(result);
        else yield return game.Bring(CollectionEventController.Instance.TokenArt, $"+{result.Total}");
    }
}
