namespace Duzu;

/// <summary>The moments of a live event, in UTC: from when it is announced, runs, and is over.</summary>
public interface IScheduleData
{
    DateTime promotionTime { get; }
    DateTime startTime { get; }
    DateTime endTime { get; }
}

/// <summary>When an event runs. Features derive theirs from it.</summary>
public class ScheduleEventData : IScheduleData
{
    // Thirty years in milliseconds: beyond that no event is meant.
    private const double Longest = 1e12;

    public string eventId = "";
    public virtual DateTime promotionTime { get; set; }
    public virtual DateTime startTime { get; set; }
    public virtual DateTime endTime { get; set; }

    public virtual void Deserialize(JSONNode node)
    {
        eventId = node["EID"].Text;
        ProcessTimestamps(node);
    }

    /// <summary>Reads the moments: servers tell how many milliseconds are left until each.</summary>
    public void ProcessTimestamps(JSONNode node)
    {
        var (times, now) = (node["time"], Clock.UtcNow);
        DateTime Read(string key, DateTime old) => times.Has(key) ? now.AddMilliseconds(Math.Clamp(times[key].Double, -Longest, Longest)) : old;
        (promotionTime, startTime, endTime) = (Read("promotion_time", promotionTime), Read("start_time", startTime), Read("end_time", endTime));
    }
}

/// <summary>Where an event stands in its life.</summary>
public enum EventScheduleState { NONE = 0, PROMOTION = 1, STARTED = 2, ENDED = 3 }

/// <param name="EndTimeForCurrentState">In UTC; null when the state has no end.</param>
public readonly record struct EventScheduleModel(EventScheduleState State, DateTime? EndTimeForCurrentState);

public static class EventSchedule
{
    public static EventScheduleModel GetModel(this IScheduleData schedule) =>
        Clock.UtcNow > schedule.endTime ? new(EventScheduleState.ENDED, null)
        : Clock.UtcNow > schedule.startTime ? new(EventScheduleState.STARTED, schedule.endTime)
        : Clock.UtcNow > schedule.promotionTime ? new(EventScheduleState.PROMOTION, schedule.startTime) : new(EventScheduleState.NONE, null);

    public static EventScheduleState GetState(this IScheduleData schedule) => schedule.GetModel().State;

    /// <summary>Seconds until the next state; 0 when there is none to wait for.</summary>
    public static long GetSecondsLeft(this IScheduleData schedule) => (long)((schedule.GetModel().EndTimeForCurrentState - Clock.UtcNow)?.TotalSeconds ?? 0);
}
