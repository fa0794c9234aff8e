using Vantor;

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

    /// <summary>Servers tell how many milliseconds are left until each moment.</summary>
    public void ProcessTimestamps(JSONNode node)
    {
        var (times, now) = (node["time"], Clock.UtcNow);
        DateTime Read(string key, DateTime old) => times.Has(key) ? now.AddMilliseconds(Math.Clamp(times[key].Double, -Longest, Longest)) : old;
        (promotionTime, startTime, endTime) = (Read("promotion_time", promotionTime), Read("start_time", startTime), Read("end_time", endTime));
    }
}

/// <summary>Where an event stands in its life.</summary>
public enum EventScheduleState { NONE = 0, PROMOTION = 1, STARTED = 2, ENDED = 3 }

public static class EventSchedule
{
    public static EventScheduleState GetState(this IScheduleData schedule) =>
        Clock.UtcNow > schedule.endTime ? EventScheduleState.ENDED
        : Clock.UtcNow > schedule.startTime ? EventScheduleState.STARTED
        : Clock.UtcNow > schedule.promotionTime ? EventScheduleState.PROMOTION : EventScheduleState.NONE;

    /// <summary>Until the next state; 0 when there is none to wait for.</summary>
    public static long GetSecondsLeft(this IScheduleData schedule) => schedule.GetState() switch
    {
        EventScheduleState.PROMOTION => (long)(schedule.startTime - Clock.UtcNow).TotalSeconds,
        EventScheduleState.STARTED => (long)(schedule.endTime - Clock.UtcNow).TotalSeconds,
        _ => 0,
    };
}
