using Vantor;

namespace Duzu;

/// <summary>Pictures under pieces, which tokens from online games take away.</summary>
public sealed class PuzzleFeature : Feature
{
    private static readonly string EventToken = VantorEventTokens.EventToken(FEATURE_URI.PUZZLE);
    private static PuzzleController Pictures => PuzzleController.Instance;
    /// <summary>The number of the picture that is being put together; when all are whole, of the last.</summary>
    private static int Current => Math.Min(Pictures.GetCompletedPuzzle() + 1, Pictures.GetTotalChildFeature());

    public override IEnumerable<object> Rows =>
    [
        new VantorFeatureEntry<PuzzleController> { featureId = FEATURE_URI.PUZZLE, featureName = FEATURE_NAME.PUZZLE, UITitle = EventToken },
        new EventHubUI
        {
            Name = "puzzle", Place = LobbyPlace.Event, Priority = 7, Colour = "teal", FeatureSprite = "Art/puzzle", TitleText = EventToken,
            Feature = DuzuFeature.PUZZLE_EVENT,
            Face = () => Pictures.Assets.ArtOf("PuzzleLobbyCard") ?? "Art/puzzle", IsThere = () => Pictures.IsFeatureActiveAndEligibleForUIRendering(),
            SecondsLeft = () => Pictures.SecondsLeft,
            Badge = () => Pictures.PendingRewardCount, CanShowRedDot = () => Pictures.CanShowRedDot,
            GetCardProgress = () => new(Pictures.GetCompletedPuzzle(), Pictures.GetTotalChildFeature())
            {
                Next = Current, rewardAvaliable = Pictures.PendingRewardCount > 0,
                progressionTextToken = "PUZZLE_NUM_TOKEN", progressionTextArgs = new() { ["num"] = $"{Current}" },
            },
            CanConsume = () => Pictures.CanRevealAnyPiece(),
            News = () => Pictures.CanRevealAnyPiece() && !Pictures.HasPendingRewards() ? new($"puzzle_{Pictures.GetIdWithSeason()}", "PUZZLE_TAP_PIECE") : null,
            OnCardClick = () => Pictures.OnLobbyCardClick(),
        },
        Announcements.Of("puzzle_soon", () => PuzzleController.Instance, "Art/puzzle", EventToken,
            VantorEventTokens.PromoDescToken(FEATURE_URI.PUZZLE)),
        // Items can be won with the pictures that aren't whole yet, and with all of them together.
        new GivesRewards(DuzuFeature.PUZZLE_EVENT, (type, id) =>
            PuzzleController.Instance is { IsFeatureActive: true } controller
                ? RewardSources.Among(controller.GetLiveEventsRewardJson(), type, id,
                    new("Art/puzzle", VantorEventTokens.EventToken(FEATURE_URI.PUZZLE), controller.Open))
                : null),
    ];
}

/// <summary>Shows a new event by itself, once.</summary>
public sealed class PuzzleLobbyAutoShow() : DynamicLobbyAutoShow(POPUPS.PUZZLE_PROMO_POPUP, 10_402, static () => PuzzleController.Instance.ViewManager);
