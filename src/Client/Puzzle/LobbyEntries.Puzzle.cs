/*
 * Puts the puzzle event into the lobby and lists it among the places where a reward can be won.
 * Both ask PuzzleController anew whenever their functions run, so they follow its latest data.
 */
using static Duzu.TokkaraPassReward;

namespace Duzu;

public static partial class LobbyEntries
{
    private static PuzzleController Pictures => PuzzleController.Instance;

    /// <summary>
    /// Uncollected rewards come first in the badge: three ready give 3, even if a piece can be
    /// revealed too. With none ready, a revealable piece gives 1, otherwise 0.
    /// </summary>
    public static readonly LobbyEntry Puzzle = new()
    {
        Name = "puzzle", Place = LobbyPlace.Event, Priority = 7, Colour = "teal", Picture = "Art/puzzle", Token = "PUZZLE_TITLE", Feature = DuzuFeature.PUZZLE_EVENT,
        IsThere = () => Pictures.IsFeatureActiveAndEligible && !Pictures.Event.hasCollected, SecondsLeft = () => Pictures.SecondsLeft,
        Badge = () => Pictures.ReadyCount > 0 ? Pictures.ReadyCount : Pictures.CanRevealAnyPiece ? 1 : 0, Open = () => Pictures.ShowPuzzlePopup(),
    };
}

public static partial class RewardSources
{
    /// <summary>A picture that isn't whole yet brings it, or all of them.</summary>
    public static readonly bool Puzzle = Add(DuzuFeature.PUZZLE_EVENT, (type, id) =>
        PuzzleController.Instance is { IsFeatureActiveAndEligible: true } controller
        && (!controller.Event.hasCollected && Holds(controller.Event.reward, type, id) || Array.Exists(controller.Event.pages, page => !page.hasCollected && Holds(page.reward, type, id)))
            ? new("Art/puzzle", "PUZZLE_TITLE", controller.ShowPuzzlePopup) : null);
}
