/*
 * Plans an event's local notifications from the rules in its configuration. A refresh goes through
 * all rules, an opening only through those that count from it. Both end in Schedule, which takes
 * the time from NextTrigger, the texts from the build function and permission from Reserve.
 * Openings and past reminders are cached for each player, and later calls reckon from them.
 */
using Duzu;
using Engine;

namespace Vantor;

/// <summary>A reminder, in texts.</summary>
public sealed record EventLNPayload(string TitleToken, string MessageToken, Dictionary<string, string>? MessageArgMap = null);

/// <summary>Reminds players who are away, as an event's configuration says. A reminder takes the place of the one before it.</summary>
/// <param name="feature">Whose.</param>
/// <param name="place">The lobby's entry to which a press leads.</param>
/// <param name="build">What is said, by <see cref="EventReminder"/>; null when there is nothing to say.</param>
public sealed class LnHelper(BaseEventController feature, string place, Func<string, EventLocalNotificationRule, EventLNPayload?> build)
{
    private static readonly Dictionary<string, string> names_ = new()
    {
        [EventReminder.Progress] = "event_progress", [EventReminder.End] = "event_end", [EventReminder.Open] = "tokens_sitting", [EventReminder.Left] = "puzzles_left",
    };

    private static DuzuCacheReaderWriter Kept => DuzuCacheReaderWriter.Instance;
    private static string Me => VantorController.Instance.Session?.PlayerId ?? "";

    private string OpenedKey(EventLocalNotificationRule rule) => $"VTR_LN_EVENT_OPEN_{feature.FeatureUri}_{feature.LiveEventId}_{rule.Id}_{Me}";
    private string CapKey(EventLocalNotificationRule rule) => $"VTR_LN_CAP_{feature.FeatureUri}_{rule.Id}_{Me}";

    public void OnRefreshView()
    {
        foreach (var rule in feature.Config.ClientMeta?.LocalNotifications ?? []) Schedule(rule);
    }

    public void OnEventOpened()
    {
        foreach (var rule in (feature.Config.ClientMeta?.LocalNotifications ?? []).Where(rule => rule.Type == EventReminder.AfterOpening))
        {
            // Saved before Schedule, because NextTrigger reads it back.
            Kept.SaveLong(OpenedKey(rule), VantorController.SecondsNow);
            Schedule(rule);
        }
    }

    private void Schedule(EventLocalNotificationRule rule)
    {
        if (!names_.TryGetValue(rule.Id, out var name)) return;
        var now = VantorController.SecondsNow;
        var time = feature.IsActive ? NextTrigger(rule, now) : null;
        var payload = time is { } at && at > now && at < feature.Info.Expiry ? build(rule.Id, rule) : null;
        // Reserve comes last because it writes the time down, so it must run only when there is
        // something to say. Without a reminder, empty texts and 0 go out under the same name.
        if (payload == null || !Reserve(rule, time!.Value, now)) _TWSDK.NotificationHelper.Remind($"{feature.FeatureUri}_{name}_reminder", "", "", 0);
        else _TWSDK.NotificationHelper.Remind($"{feature.FeatureUri}_{name}_reminder", payload.TitleToken, payload.MessageToken, (time.Value - now) * 1000, place, payload.MessageArgMap);
    }

    private long? NextTrigger(EventLocalNotificationRule rule, long now)
    {
        var start = feature.Info.Start;
        // Stands before the check of Interval, so 0 means the start itself. Once that is past,
        // Schedule turns it down.
        if (rule.Type == EventReminder.Once) return start + rule.Interval;
        if (rule.Interval < 1) return null;
        switch (rule.Type)
        {
            case EventReminder.Inactive: return now + rule.Interval;
            case EventReminder.AfterOpening:
                // Without an opening on record, or with one later than now, counting starts now.
                if (Kept.GetLong(OpenedKey(rule)) is not (> 0 and var opened) || opened > now) Kept.SaveLong(OpenedKey(rule), opened = now);
                return Next(opened);
            case EventReminder.Recurring when rule.LocalTime is >= 0 and <= 24:
                var first = start + rule.Offset;
                // Takes that hour of the same local day, even if it's earlier: 15:00 with
                // LocalTime 9 becomes 9:00. 0 leaves the time alone, 24 is the next midnight.
                if (rule.LocalTime > 0) first = new DateTimeOffset(DateTimeOffset.FromUnixTimeSeconds(first).LocalDateTime.Date.AddHours(rule.LocalTime)).ToUnixTimeSeconds();
                return now < first ? first : Next(first);
            default: return null;
        }

        // The first step after now, never now itself: from 100 by 60, at 220, gives 100 + 60 * 3 =
        // 280.
        long Next(long from) => from + rule.Interval * ((now - from) / rule.Interval + 1);
    }

    /// <summary>Counts those that have come, also for earlier events: not too many in a while.</summary>
    private bool Reserve(EventLocalNotificationRule rule, long time, long now)
    {
        if (rule.Caps is not { Count: > 0 } caps) return true;
        // Unreadable entries fall out, and so do times still ahead: a reminder planned anew before
        // it's due doesn't count against itself.
        var past = (Kept.GetStringListFromCache(CapKey(rule)) ?? []).Select(text => long.TryParse(text, out var at) ? at : long.MaxValue).Where(at => at <= now).ToList();
        // Every cap must agree, and one of another type refuses. With Count 2 and Interval 3600,
        // two in the last hour block a third.
        var isFree = caps.All(cap => cap is { Type: EventLocalNotificationCap.SlidingWindow, Interval: > 0 } && past.Count(at => at > now - cap.Interval) < cap.Count);
        var kept = past.Where(at => caps.Exists(cap => at > now - cap.Interval)).Concat(isFree ? [time] : []).Select(at => $"{at}").ToList();
        if (kept.Count > 0) Kept.SaveStringListToCache(CapKey(rule), kept);
        else Kept.SaveStringToCache(CapKey(rule), "");
        return isFree;
    }
}
