/*
 * Gives meta offers the open season's points, end time and tier targets, with PassOffers naming
 * the controller as their source.
 */
namespace Duzu;

// What offers in the season's popup go by.
public sealed partial class TokkaraPassController : IMetaOfferProgressStateProvider
{
    public string GetMetaOfferSeasonId() => TokkaraPassData?.eventId ?? "";

    public bool TryGetMetaOfferProgressState(out MetaOfferProgressState state)
    {
        state = default;
        if (!IsOpen || TokkaraPassData is not { } season) return false;
        var sum = 0;
        // Sums in tier order: steps of 10, 20 and 30 points become targets 10, 30 and 60.
        state = new(season.MilestoneProgress, season.endTime,
            [.. season.tiers.OrderBy(tier => tier.Key).Select(tier => sum += tier.Value.tasksPointsRequired)]);
        // Without tiers it's false, though state is filled.
        return state.MilestoneTargets.Count > 0;
    }
}

public sealed class PassOffers : Feature
{
    public override IEnumerable<object> Rows => [new MetaOfferFeature("tokkaraPass", () => TokkaraPassController.Instance)];
}
