using Vantor;
using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>Pictures under pieces, which tokens from online games take away.</summary>
public sealed class PuzzleFeature : Feature
{
    private static PuzzleController Pictures => PuzzleController.Instance;

    public override IEnumerable<object> Rows =>
    [
        new VantorFeatureEntry<PuzzleController> { featureId = FEATURE_URI.PUZZLE, featureName = "puzzleMania", UITitle = "PUZZLE_TITLE" },
        new LobbyEntry
        {
            Name = "puzzle", Place = LobbyPlace.Event, Priority = 7, Colour = "teal", Picture = "Art/puzzle", Token = "PUZZLE_TITLE", Feature = DuzuFeature.PUZZLE_EVENT,
            IsThere = () => Pictures.IsFeatureActive, SecondsLeft = () => Pictures.SecondsLeft,
            Badge = () => Pictures.ReadyCount > 0 ? Pictures.ReadyCount : Pictures.CanRevealAnyPiece || Pictures.HasNewTokens ? 1 : 0,
            Progress = () => ((float)Pictures.Event.CompletedPages / Math.Max(1, Pictures.Event.pages.Length), Math.Min(Pictures.Event.CompletedPages + 1, Pictures.Event.pages.Length)),
            News = () => Pictures.CanRevealAnyPiece ? new($"puzzle_{Pictures.GetIdWithSeason()}", "PUZZLE_TAP_PIECE") : null, Open = () => Pictures.Open(),
        },
        Announcements.Of("puzzle_soon", () => PuzzleController.Instance, "Art/puzzle", "PUZZLE_TITLE", "PUZZLE_RULE_PIECES"),
    ];
}

public static partial class RewardSources
{
    /// <summary>A picture that isn't whole yet brings it, or all of them.</summary>
    public static readonly bool Puzzle = Add(DuzuFeature.PUZZLE_EVENT, (type, id) =>
        PuzzleController.Instance is { IsFeatureActive: true } controller
        && (!controller.Event.hasCollected && Holds(controller.Event.reward, type, id) || Array.Exists(controller.Event.pages, page => !page.hasCollected && Holds(page.reward, type, id)))
            ? new("Art/puzzle", "PUZZLE_TITLE", controller.Open) : null);
}
