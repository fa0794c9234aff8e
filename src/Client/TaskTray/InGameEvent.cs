namespace Duzu;

/// <summary>An event whose tasks online games fill: the tray at the table shows how they move on, and the menu there leads to it.</summary>
public sealed class InGameEvent
{
    /// <summary>"quest", as statistics call it.</summary>
    public required string Name { get; init; }
    /// <summary>"Art/quest-scroll", and the event's name.</summary>
    public required Func<string> Picture { get; init; }
    public required Func<string> Token { get; init; }
    /// <summary>Behind its picture: teal, berry or plum.</summary>
    public string Colour { get; init; } = "teal";
    /// <summary>The highest comes first.</summary>
    public int Priority { get; init; }

    public required Func<bool> IsThere { get; init; }
    /// <summary>Rewards that can be collected.</summary>
    public required Func<int> ReadyCount { get; init; }
    /// <summary>Those that are open now, each with a name that no other one has.</summary>
    public required Func<IEnumerable<(string Id, EventTask Task)>> Tasks { get; init; }
    /// <summary>Points that a task brings for the event, and their picture.</summary>
    public Func<EventTask, (string Art, int Count)>? Points { get; init; }
    /// <summary>A picture and a text that take the place of what a task asks.</summary>
    public Func<(string Art, string Token)>? Face { get; init; }
    /// <summary>A picture of what flies from the player's seat into the tray when a task moves on.</summary>
    public Func<string>? Gain { get; init; }
    public required Action Open { get; init; }

    internal IEnumerable<(string Art, string Amount)> RewardsOf(EventTask task)
    {
        if (Points?.Invoke(task) is { } points) yield return (points.Art, $"{points.Count}");
        foreach (var reward in TokkaraPassReward.DeserializeBulk(task.reward).Take(1))
            if (RewardRendererHelper.GetRenderValues(reward) is var look) yield return (look.Art, look.Text);
    }

    /// <summary>From the table.</summary>
    internal void Press(string from)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "events", Name, from, "gamescene");
        if (!GameController.Instance.IsReconnecting()) Open();
    }
}

/// <summary>
/// Every feature adds its own in its folder, in a part of this class:
/// <code>public static readonly InGameEvent Quest = new() { Name = "quest", ... };</code>
/// </summary>
public static partial class InGameEvents
{
    private static IReadOnlyList<InGameEvent> All => field ??= [.. typeof(InGameEvents).GetFields().Select(row => row.GetValue(null)).OfType<InGameEvent>().Concat(FeatureList.Rows<InGameEvent>()).OrderByDescending(row => row.Priority)];

    public static IEnumerable<InGameEvent> Running => All.Where(row => row.IsThere());
}
