namespace Vantor;

/// <summary>The moments of a live event, in UTC.</summary>
public interface IStateScheduleData
{
    DateTime promotionTime { get; }
    DateTime startTime { get; }
    DateTime endTime { get; }
}

public class StateEventData : IStateScheduleData
{
    public string eventId = "";
    public virtual DateTime promotionTime { get; set; }
    public virtual DateTime startTime { get; set; }
    public virtual DateTime endTime { get; set; }
}

/// <summary>When an event of the live-ops library runs, as its features pass it on.</summary>
public class StateModel : StateEventData;
