namespace Duzu;

/// <summary>A quest event as the player stands in it: their progress on the tasks of each milestone that is open to them.</summary>
public sealed class DuzuEvent(JSONNode eventData, string id)
{
    public string Id => id;
    public IReadOnlyDictionary<int, EventMilestone> Milestones { get; } =
        eventData.Entries.Where(m => int.TryParse(m.Key, out _)).ToDictionary(m => int.Parse(m.Key), m => new EventMilestone(m.Value, m.Key));

    /// <summary>By event.</summary>
    public static Dictionary<string, DuzuEvent> Map(JSONNode node) => node.Entries.ToDictionary(e => e.Key, e => new DuzuEvent(e.Value, e.Key));

    public EventMilestone? GetMilestoneData(int number) => Milestones.GetValueOrDefault(number);
    /// <summary>The last one that has opened.</summary>
    public EventMilestone? GetCurrentMilestone() => Milestones.Values.MaxBy(milestone => milestone.Id);

    /// <summary>Progress made in games since may not be in a new answer yet: it never goes down.</summary>
    public void PreserveLiveProgress(DuzuEvent? live)
    {
        if (live?.Id != Id) return;
        foreach (var (number, milestone) in Milestones)
            foreach (var task in milestone.TasksData.Values)
                if (live.GetMilestoneData(number)?.GetTask(task.GetId()) is { } before) task.SetProgress(Math.Max(task.GetProgress(), before.GetProgress()));
    }
}

public sealed class EventMilestone(JSONNode progress, string id)
{
    public int Id { get; } = int.Parse(id, System.Globalization.CultureInfo.InvariantCulture);
    public IReadOnlyDictionary<string, EventTask> TasksData { get; } = progress.Entries.ToDictionary(t => t.Key, t => new EventTask(t.Key, t.Value));

    public EventTask? GetTask(string taskId) => TasksData.GetValueOrDefault(taskId);
    /// <summary>For the statistics: every task with its progress.</summary>
    public string GetProgressString() => string.Concat(TasksData.Values.Select(task => $"{task.GetId()}_{task.GetProgress()}_"));
}

public sealed class EventTask
{
    private readonly string id_;
    private int progress_;

    /// <summary>Whether games show it, where the server decides that for this player alone.</summary>
    public bool? showInGameHud_ { get; }

    public EventTask(string id, JSONNode progress)
    {
        id_ = id;
        progress_ = (!progress.IsObject ? progress : progress.Has("progress") ? progress["progress"] : progress["taskProgress"]).Int;
        if (progress.Has("showInGameHud")) showInGameHud_ = progress["showInGameHud"].Bool;
    }

    public string GetId() => id_;
    public int GetProgress() => progress_;
    public int SetProgress(int progress) => progress_ = progress;
}
