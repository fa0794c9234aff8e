namespace Duzu;

/// <summary>An event whose tasks online games fill: the tray at the table shows how they move on.</summary>
public sealed class InGameEvent
{
    /// <summary>The event's name in statistics: "quest".</summary>
    public required string Name { get; init; }
    /// <summary>The event's picture, "Art/quest-scroll"; <see cref="Header"/> stands beside it.</summary>
    public required Func<string> Picture { get; init; }
    public required Func<string> Header { get; init; }
    /// <summary>The colour behind its picture: teal, berry or plum.</summary>
    public string Colour { get; init; } = "teal";
    /// <summary>Whether the event's tasks are those of the day. For newcomers, the tray flies in with them from the safe cell that was explained.</summary>
    public bool IsDaily { get; init; }
    /// <summary>The event's rank in the tray: the highest comes first.</summary>
    public int Priority { get; init; }

    public required Func<bool> IsThere { get; init; }
    /// <summary>The tasks that are open now, the most important first.</summary>
    public required Func<IEnumerable<InGameEventTaskStatusData>> Tasks { get; init; }
    /// <summary>A picture of what flies from the player's seat into the tray when a task moves on.</summary>
    public Func<string>? Gain { get; init; }
    public required Action Open { get; init; }
}

/// <summary>The events that have tasks at the table. Features add theirs among their <see cref="Feature.Rows"/>.</summary>
public static partial class InGameEvents
{
    private static IReadOnlyList<InGameEvent> All =>
        field ??= [.. typeof(InGameEvents).GetFields().Select(row => row.GetValue(null)).OfType<InGameEvent>().Concat(FeatureList.Rows<InGameEvent>())
            .OrderByDescending(row => row.Priority)];

    public static IEnumerable<InGameEvent> Running => All.Where(row => row.IsThere());
}
