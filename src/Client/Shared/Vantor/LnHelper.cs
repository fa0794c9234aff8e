using Duzu;

namespace Vantor;

/// <summary>A reminder on the desktop, with its texts.</summary>
public sealed record EventLNPayload(string TitleToken, string MessageToken, Dictionary<string, string>? MessageArgMap = null)
{
    /// <summary>The reminder's name: it takes the place of an earlier one of the same name.</summary>
    public string NotificationName { get; init; } = "";
    public string EventId { get; init; } = "";
    /// <summary>Milliseconds until the reminder comes; 0 for never.</summary>
    public long TriggerMs { get; init; }
    /// <summary>The lobby's entry to which a press leads.</summary>
    public string Place { get; init; } = "";
}

/// <summary>Reminds players who are away, as an event's configuration says. A reminder takes the place of the one before it.</summary>
/// <param name="feature">The event that reminds.</param>
/// <param name="place">The lobby's entry to which a press leads.</param>
public abstract class LnHelper(BaseEventController feature, string place)
{
    private const string CapCacheKeyPrefix = "VTR_LN_CAP", EventOpenCacheKeyPrefix = "VTR_LN_EVENT_OPEN";

    private static readonly Dictionary<string, string> names_ = new()
    {
        [EventLNConstant.ReminderId.EventUpdateReminderId] = "_event_progress_reminder", [EventLNConstant.ReminderId.EndReminderId] = "_event_end_reminder",
        [EventLNConstant.ReminderId.EventOpenReminderId] = "_tokens_sitting_reminder",
        [EventLNConstant.ReminderId.EventProgressReminderId] = "_puzzles_left_reminder",
    };

    private static readonly Dictionary<string, string> kinds_ = new()
    {
        [EventLNConstant.ReminderId.EventUpdateReminderId] = "EVENT_UPDATE", [EventLNConstant.ReminderId.EndReminderId] = "EVENT_END",
        [EventLNConstant.ReminderId.EventOpenReminderId] = "EVENT_OPEN", [EventLNConstant.ReminderId.EventProgressReminderId] = "EVENT_PROGRESS",
    };

    // The reminders of each kind; null for none.
    protected virtual EventLNPayload? BuildEventUpdateReminderPayload(EventLocalNotificationRule rule) => BuildOwnPayload(rule);
    /// <summary>The reminder that an event's end comes closer; null for none.</summary>
    /// <param name="rule">The event's rule for the reminder.</param>
    /// <param name="hoursLeft">Hours until the event's end, when the reminder comes.</param>
    protected virtual EventLNPayload? BuildEndReminderPayload(EventLocalNotificationRule rule, long hoursLeft) => BuildOwnPayload(rule);
    protected virtual EventLNPayload? BuildEventOpenPayload(EventLocalNotificationRule rule) => BuildOwnPayload(rule);
    protected virtual EventLNPayload? BuildEventProgressPayload(EventLocalNotificationRule rule) => BuildOwnPayload(rule);

    /// <summary>Makes a reminder from texts that the event has brought, where its class has none; null without such texts.</summary>
    private EventLNPayload? BuildOwnPayload(EventLocalNotificationRule rule) =>
        TWLanguageManager.Instance.ContainsToken(BuildLnToken(kinds_[rule.Id], "DESC")) ? BuildBasePayload(rule) : null;

    private EventLNPayload? BuildLocalNotificationPayload(EventLocalNotificationRule rule, long hoursLeft) => rule.Id switch
    {
        EventLNConstant.ReminderId.EventUpdateReminderId => BuildEventUpdateReminderPayload(rule),
        EventLNConstant.ReminderId.EndReminderId => BuildEndReminderPayload(rule, hoursLeft),
        EventLNConstant.ReminderId.EventOpenReminderId => BuildEventOpenPayload(rule),
        _ => BuildEventProgressPayload(rule),
    };

    /// <summary>Makes a reminder from the event's own texts; null without them. Only the reminder of its end has texts for all events, too.</summary>
    /// <param name="number">Stands in the place of "%X%" in its texts.</param>
    protected EventLNPayload? BuildBasePayload(EventLocalNotificationRule rule, string number = "")
    {
        var message = Own("DESC") ?? (rule.Id == EventLNConstant.ReminderId.EndReminderId ? "REMIND_LAST_DAY" : null);
        return message == null ? null : new(Own("TITLE") ?? VantorEventTokens.EventToken(feature.FeatureUri), message, new() { ["X"] = number });

        string? Own(string part) => BuildLnToken(kinds_[rule.Id], part) is var own && TWLanguageManager.Instance.ContainsToken(own) ? own : null;
    }

    private string BuildLnToken(string kind, string part) => $"VTR_{feature.FeatureUri}_LN_{kind}_{part}";

    private static DuzuCacheReaderWriter Kept => DuzuCacheReaderWriter.Instance;
    private static string Me => VantorSharedData.Instance.Pid;

    private string GetEventOpenCacheKey(EventLocalNotificationRule rule) =>
        $"{EventOpenCacheKeyPrefix}_{feature.FeatureUri}_{feature.GetLiveEventId()}_{rule.Id}_{Me}";
    private string GetCapCacheKey(EventLocalNotificationRule rule) => $"{CapCacheKeyPrefix}_{feature.FeatureUri}_{rule.Id}_{Me}";

    public void OnRefreshView()
    {
        foreach (var rule in feature.Config.ClientMeta?.LocalNotifications ?? []) ScheduleLocalNotification(rule);
    }

    public void OnEventOpened()
    {
        foreach (var rule in (feature.Config.ClientMeta?.LocalNotifications ?? []).Where(rule => rule.Type == EventLNConstant.RuleType.EVENT_OPEN))
        {
            Kept.SaveLong(GetEventOpenCacheKey(rule), VantorController.SecondsNow);
            ScheduleLocalNotification(rule);
        }
    }

    private void ScheduleLocalNotification(EventLocalNotificationRule rule)
    {
        if (!names_.TryGetValue(rule.Id, out var name)) return;
        var now = VantorController.SecondsNow;
        var time = feature.IsFeatureActive ? TryGetNextTriggerUnixTime(rule, now) : null;
        // At night a reminder waits for the morning. What is over by then isn't told.
        var left = time is { } at && at > now ? feature.Info.Expiry - now - _TWSDK.NotificationHelper.UntilPolite(at - now) / 1000 : 0;
        var payload = left > 0 ? BuildLocalNotificationPayload(rule, (long)Math.Round(left / 3600.0)) : null;
        if (payload == null || !TryReserveCappedTrigger(rule, time!.Value, now)) payload = new("", "");
        else payload = payload with { TriggerMs = (time.Value - now) * 1000 };
        VantorController.Instance.VantorBridge?.CleverTapController.QueueLN(payload with
        {
            NotificationName = feature.FeatureUri + name,
            EventId = feature.GetLiveEventId(),
            Place = place,
        });
    }

    private long? TryGetNextTriggerUnixTime(EventLocalNotificationRule rule, long now)
    {
        var start = feature.Info.Start;
        if (rule.Type == EventLNConstant.RuleType.ONCE) return start + rule.Interval;
        if (rule.Interval < 1) return null;
        switch (rule.Type)
        {
            case EventLNConstant.RuleType.USER_INACTIVE: return now + rule.Interval;
            case EventLNConstant.RuleType.EVENT_OPEN:
                if (Kept.GetLong(GetEventOpenCacheKey(rule)) is not (> 0 and var opened) || opened > now)
                    Kept.SaveLong(GetEventOpenCacheKey(rule), opened = now);
                return Next(opened);
            case EventLNConstant.RuleType.RECURRING when rule.LocalTime is >= 0 and <= 24:
                var first = start + rule.Offset;
                if (rule.LocalTime > 0)
                    first = new DateTimeOffset(DateTimeOffset.FromUnixTimeSeconds(first).LocalDateTime.Date.AddHours(rule.LocalTime)).ToUnixTimeSeconds();
                return now < first ? first : Next(first);
            default: return null;
        }

        long Next(long from) => from + rule.Interval * ((now - from) / rule.Interval + 1);
    }

    /// <summary>Counts a reminder, unless too many have come in a while, also for earlier events.</summary>
    private bool TryReserveCappedTrigger(EventLocalNotificationRule rule, long time, long now)
    {
        if (rule.Caps is not { Count: > 0 } caps) return true;
        var past = (Kept.GetStringListFromCache(GetCapCacheKey(rule)) ?? []).Select(text => long.TryParse(text, out var at) ? at : long.MaxValue)
            .Where(at => at <= now).ToList();
        var isFree = caps.TrueForAll(cap => IsCapSatisfied(cap, past, now));
        SaveCapTimes(GetCapCacheKey(rule), [.. past.Where(at => caps.Exists(cap => at > now - cap.Interval)), .. isFree ? [time] : Array.Empty<long>()]);
        return isFree;
    }

    /// <summary>Whether so many reminders are allowed. A limit that this version of the game doesn't know allows none.</summary>
    private static bool IsCapSatisfied(EventLocalNotificationCap cap, IEnumerable<long> triggeredTimes, long now) =>
        cap is { Type: EventLNConstant.CapType.SLIDING_WINDOW, Interval: > 0 } && triggeredTimes.Count(at => at > now - cap.Interval) < cap.Count;

    private static void SaveCapTimes(string cacheKey, List<long> triggerTimes)
    {
        // An empty list would leave the old one.
        if (triggerTimes.Count > 0) Kept.SaveStringListToCache(cacheKey, triggerTimes.ConvertAll(at => $"{at}"));
        else Kept.SaveStringToCache(cacheKey, "");
    }
}
