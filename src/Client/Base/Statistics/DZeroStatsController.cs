using System.Globalization;
using Duzu;

namespace TW;

/// <summary>The steps of a new player, as events of the analytics and as counters.</summary>
public static class DZeroStatsController
{
    /// <param name="forceSend">Whether it's sent also after the first game has begun.</param>
    public static void LogEvent(string counter, string analyticsEventName, string family = "", string genus = "", bool forceSend = false)
    {
        if (DuzuDZeroStatsController.IsOldHand || DuzuCache.HasStartedAnyGame && !forceSend) return;
        var step = DuzuDZeroStatsController.Describe(counter, family, genus);
        TWLogger.LogAnalyticsEvent(analyticsEventName, "param", Records.WriteTyped(step));
        StatsController.CountV2(counter, int.Parse(step["count"], CultureInfo.InvariantCulture), "first_launch", step["phylum"], step["clazz"], family, genus);
    }
}
