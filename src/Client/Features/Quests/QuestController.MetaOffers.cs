/*
 * Gives offers the quest's id as their season, the wording for a number of days, and the current
 * milestone's progress, read from event_ at each call.
 */
namespace Duzu;

// What offers in the quest's popup go by.
public sealed partial class QuestController : IMetaOfferDayStateProvider
{
    private const string FinishADayToken = "FINISH_A_DAY_TOKEN", FinishDaysToken = "FINISH_DAYS_TOKEN";

    public string GetMetaOfferSeasonId() => event_.Id;
    public bool HasCompletedAllDays => event_.GetFinalMilestoneData() is { HasCompletedAllTasks: true };

    public MetaOfferPurchaseDescription GetMetaOfferPurchaseDescription(int amount) =>
        amount == 1 ? new(FinishADayToken) : new(FinishDaysToken, new() { ["NUM"] = $"{amount}" });

    /// <summary>
    /// Returns false, with a default context, unless the player has begun the quest and a milestone
    /// is current.
    /// </summary>
    public bool TryBuildWeeklyEventTriggerContext(out WeeklyEventTriggerContext context)
    {
        context = default;
        if (!Is(QuestEventState.EVENT_STARTED) || event_.GetCurrentMilestone() is not { } milestone) return false;
        context = new(milestone.Id, milestone.GetNumberOfCompletedTasks(), milestone.TasksData.Count, Clock.UtcNow.AddMilliseconds(event_.GetEndTimeLeft()));
        return true;
    }
}

public sealed class QuestOffers : Feature
{
    /// <summary>
    /// Passes a lookup, so the controller is fetched when the feature calls it, not when the row is
    /// built.
    /// </summary>
    public override IEnumerable<object> Rows => [new MetaOfferFeature("weeklyEvents", () => QuestController.Instance)];
}
