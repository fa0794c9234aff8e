/*
 * Lets offers follow the event, with its id as their season and the points of its steps as their
 * targets.
 */
namespace Duzu;

// What offers in the event's popup go by.
public sealed partial class MiniEventController : IMetaOfferProgressStateProvider
{
    public string GetMetaOfferSeasonId() => Data.eventId;

    public bool TryGetMetaOfferProgressState(out MetaOfferProgressState state)
    {
        state = new(Data.MilestoneProgression, schedule_.endTime, [.. Steps.Select(step => step.Point)]);
        // The state is filled in even when this is false, so callers must go by the result.
        return IsMiniEventRunning && IsMiniEventsUnlocked && state.MilestoneTargets.Count > 0;
    }
}

public sealed class MiniEventOffers : Feature
{
    public override IEnumerable<object> Rows => [new MetaOfferFeature("miniEvents", () => MiniEventController.Instance)];
}
