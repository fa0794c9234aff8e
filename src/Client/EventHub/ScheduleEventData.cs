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

public static class StateModelExtensions
{
    /// <summary>An event of the live-ops library among the game's own.</summary>
    public static ScheduleEventData? ToScheduleEventData(this StateModel? stateModel) => stateModel == null ? null : new()
    {
        eventId = stateModel.eventId, promotionTime = stateModel.promotionTime, startTime = stateModel.startTime, endTime = stateModel.endTime,
    };
}
