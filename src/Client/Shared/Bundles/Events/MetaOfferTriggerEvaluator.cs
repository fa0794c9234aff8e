/*
 * Decides whether an event's offer is due by testing the configured conditions against the
 * player's state. ShouldShow turns away missing configs and finished events, then tries the
 * conditions until one holds. IsConditionSatisfied picks the state by the condition's type, either
 * the day's tasks from the event's provider or the progress towards milestones, and passes it to
 * the matching IsSatisfied. Comparisons with a missing limit are false, so a missing maximum fails
 * a condition, while minimums are written as a negated "less than" and pass when missing.
 */
namespace Duzu;

/// <summary>Whether this is the moment for an offer in an event.</summary>
public static class MetaOfferTriggerEvaluator
{
    private const string ConditionTypeCurrentMilestone = "current_milestone", ConditionTypeMilestoneReached = "milestone_reached",
        ConditionTypeProgressRemaining = "progress_remaining", ConditionTypeTimeRemaining = "time_remaining",
        ConditionTypeCurrentDay = "current_day", ConditionTypeRemainingTasksInDay = "remaining_tasks_in_day",
        ConditionTypeEventTimeRemaining = "event_time_remaining";

    /// <summary>The player's progress towards one of the milestones.</summary>
    private readonly record struct MetaOfferTriggerContext(int CurrentMilestone, int CurrentProgress, int TargetProgress)
    {
        /// <summary>
        /// With milestone 3 as the current one, 2 are reached.
        /// </summary>
        public int HighestReachedMilestone => CurrentMilestone - 1;
        public int RemainingProgress => TargetProgress - CurrentProgress;
        /// <summary>
        /// A target below 1 gives 0 instead of a division by zero; 30 of 120 gives 25.
        /// </summary>
        public float ProgressPercent => TargetProgress < 1 ? 0 : CurrentProgress * 100f / TargetProgress;
    }

    /// <summary>Whether to offer something now: one condition is enough, but whoever has reached all milestones needs no help.</summary>
    public static bool ShouldShow(string feature, MetaOffersDocument.FeatureConfig? config) =>
        config != null && !IsFeatureCompleted(feature) && config.offer_trigger_conditions.Exists(condition => IsConditionSatisfied(feature, condition));

    /// <summary>
    /// Only the last target is compared, so the list has to rise towards its end. An empty list
    /// matches nothing and counts as unfinished.
    /// </summary>
    private static bool IsFeatureCompleted(string feature) =>
        MetaOffersController.ProviderOf(feature) is IMetaOfferDayStateProvider { HasCompletedAllDays: true }
            || MetaOffersController.TryGetFeatureProgressState(feature, out var state) && state.MilestoneTargets is [.., var last]
                && state.CurrentProgress >= last;

    /// <summary>
    /// Fractions are cut off, so the last 0.9 seconds already count as 0, which callers treat as
    /// over.
    /// </summary>
    private static long SecondsTo(DateTime end) => (long)(end - Clock.UtcNow).TotalSeconds;

    /// <summary>
    /// Unknown types also take the milestone branch, where the switch answers false.
    /// </summary>
    public static bool IsConditionSatisfied(string feature, MetaOffersDocument.Condition condition) => condition.type switch
    {
        ConditionTypeCurrentDay or ConditionTypeRemainingTasksInDay or ConditionTypeEventTimeRemaining =>
            MetaOffersController.ProviderOf(feature) is IMetaOfferDayStateProvider provider
                && provider.TryBuildWeeklyEventTriggerContext(out var day) && IsSatisfied(condition, day),
        _ => MetaOffersController.TryGetFeatureProgressState(feature, out var state) && IsSatisfied(condition, state),
    };

    internal static bool IsSatisfied(MetaOffersDocument.Condition condition, MetaOfferProgressState state)
    {
        // A missing target becomes 0, which is refused below, so the first three types fail
        // without one; only the remaining time can do without.
        var isThere = TryBuildTriggerContext(state, condition.targetMilestone ?? 0, out var way);
        switch (condition.type)
        {
            case ConditionTypeCurrentMilestone: return isThere && way.CurrentMilestone == condition.targetMilestone;
            case ConditionTypeMilestoneReached: return isThere && way.HighestReachedMilestone >= condition.targetMilestone;
            case ConditionTypeProgressRemaining: return isThere && way.RemainingProgress > 0 && way.RemainingProgress <= condition.maxProgressRemaining;
            case ConditionTypeTimeRemaining:
                // The negated comparison also refuses a condition that has no maximum time.
                // Without a target milestone, a minimum percentage can't be measured, so setting
                // one fails the condition.
                if (SecondsTo(state.EndTimeUtc) is var left && (left <= 0 || !(left <= condition.maxEventTimeRemainingSec))) return false;
                // A part of the way counts only where it leads somewhere.
                return condition.targetMilestone is > 0
                    ? isThere && way.RemainingProgress > 0 && !(way.ProgressPercent < condition.minProgressPercent)
                    : condition.minProgressPercent == null;
            default: return false;
        }
    }

    private static bool IsSatisfied(MetaOffersDocument.Condition condition, WeeklyEventTriggerContext day)
    {
        var (isDay, left) = (condition.targetDay == day.CurrentDay, day.TotalTasks - day.CompletedTasks);
        // The last arm is the event's remaining time: the day matters there only if a positive one
        // is set. For tasks, 5 in total with 3 completed leave 2, which passes a maximum of 2 but
        // not of 1.
        return condition.type switch
        {
            ConditionTypeCurrentDay => isDay,
            ConditionTypeRemainingTasksInDay => isDay && left > 0 && left <= condition.maxRemainingTasks,
            _ => SecondsTo(day.EndTimeUtc) is > 0 and var time && time <= condition.maxEventTimeRemainingSec && (isDay || condition.targetDay is not > 0)
                && !(day.CompletedTasks < condition.minCompletedTasks),
        };
    }

    private static bool TryBuildTriggerContext(MetaOfferProgressState state, int targetMilestone, out MetaOfferTriggerContext context)
    {
        context = default;
        // Milestones count from 1, so target 2 reads index 1. On false the context holds only
        // zeros, so callers check the result before using it.
        if (targetMilestone < 1 || targetMilestone > state.MilestoneTargets.Count) return false;
        // Negative progress counts as 0, which keeps the remainder from exceeding the target.
        context = new(MetaOffersController.GetCurrentMilestone(state), Math.Max(0, state.CurrentProgress), state.MilestoneTargets[targetMilestone - 1]);
        return true;
    }
}
