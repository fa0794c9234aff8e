/*
 * Gives offers in the event's popup the player's progress, the end time and the milestone targets,
 * read from the controller on each call.
 */
namespace Duzu;

// What offers in the event's popup go by.
public sealed partial class CollectionEventController : IMetaOfferProgressStateProvider
{
    public string GetMetaOfferSeasonId() => Model.eventId;

    public bool TryGetMetaOfferProgressState(out MetaOfferProgressState state)
    {
        var sum = 0;
        // The targets are running totals: steps of 10, 20 and 30 points become 10, 30 and 60.
        state = new(Progress.progress, Clock.UtcNow.AddSeconds(SecondsLeft), [.. (Config?.tiers ?? []).Select(tier => sum += tier.tasksPointsRequired)]);
        return canMakeProgress && state.MilestoneTargets.Count > 0;
    }
}

public sealed class CollectionEventOffers : Feature
{
    public override IEnumerable<object> Rows => [new MetaOfferFeature("collectionEvent", () => CollectionEventController.Instance)];
}
