namespace Duzu;

public enum QuestWalletType { NONE = 0, COINS = 1, CASH = 2 }

/// <summary>What it costs a player to skip tasks of an event, by milestone.</summary>
public sealed class DuzuSkipConfig(JSONNode node)
{
    private const string Remaining = "skipRemaining";

    public Dictionary<string, MilestoneSkipConfig> MilestoneSkipConfigs { get; } = Maps.Of(node, Milestone);

    private static MilestoneSkipConfig Milestone(JSONNode node) =>
        new(node[Remaining].Kind == JSONKind.Number ? node[Remaining].Int : 0, node.Entries.Where(task => task.Key != Remaining).ToDictionary(task => task.Key, task => Task(task.Value)));

    private static TaskSkipConfig Task(JSONNode node) =>
        new(!node.Has("type") ? QuestWalletType.NONE : node["type"].Text == "coins" ? QuestWalletType.COINS : QuestWalletType.CASH, node["skipArr"].Ints());
}

/// <param name="SkipRemaining">How many the player may still skip.</param>
public readonly record struct MilestoneSkipConfig(int SkipRemaining, Dictionary<string, TaskSkipConfig> TaskSkipConfig);

/// <param name="SkipValues">The price of the first, the second...</param>
public readonly record struct TaskSkipConfig(QuestWalletType MoneyType, int[] SkipValues);
