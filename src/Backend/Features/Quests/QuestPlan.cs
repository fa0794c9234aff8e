using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Quests;

/// <summary>The rules of all weeks, of Content/quests.json.</summary>
/// <param name="Begins">The start of the first quest. A new one begins every <paramref name="Days"/> days, and runs for <paramref name="Hours"/>
/// hours. It's announced when the one before has ended.</param>
/// <param name="HoursBetween">The hours between two milestones.</param>
/// <param name="Order">The quests' files; after the last one the first comes again.</param>
/// <param name="PassPrice">The price of the pass, in dollars.</param>
/// <param name="Starter">A newcomer's first quest; null when there is none.</param>
/// <param name="Paid">How cash lets a milestone open earlier, as clips do; null when it can't.</param>
/// <param name="PercentPerLevel">The percentage by which a quest's coins grow with each level of the player above <paramref name="UnlockLevel"/>.</param>
public sealed record QuestRules(DateTimeOffset Begins, double Days, double Hours, double HoursBetween, int UnlockLevel, SkipRules Skips, SoonerRules Clip,
    double PassPrice, string[] Order, StarterRules? Starter = null, SoonerRules? Paid = null, int PercentPerLevel = 0) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Skips.Cash.Length == 0 || Skips.Cash.Append(Skips.Milestone).Append(Paid?.Cash ?? 1).Any(cash => cash <= 0))
            throw new JsonException("Skips have a price");
        if (PassPrice <= 0) throw new JsonException("The pass has a price");
        if (Hours <= 0 || Days * 24 < Hours || HoursBetween < 0 || Order.Length == 0) throw new JsonException("A quest ends before the next one begins");
    }
}

/// <summary>The rules for skipping.</summary>
/// <param name="Tasks">How many tasks of a milestone can be skipped.</param>
/// <param name="Cash">The price of a task that has hardly begun; the last one is that of one that is nearly done.</param>
/// <param name="Milestone">The price of a milestone that isn't open yet.</param>
public sealed record SkipRules(int Tasks, int[] Cash, int Milestone);

/// <summary>What lets the next milestone open earlier.</summary>
/// <param name="Minutes">The minutes by which the milestone opens earlier.</param>
/// <param name="PauseMinutes">The minutes until a milestone can be brought forward in this way again.</param>
/// <param name="Cash">The price; nothing for a clip.</param>
public sealed record SoonerRules(int Minutes, int PauseMinutes, int Cash = 0);

/// <summary>A newcomer's first quest.</summary>
/// <param name="Quest">The name of the quest's file.</param>
/// <param name="Games">The number of games after which the quest begins.</param>
public sealed record StarterRules(string Quest, int Games, double Days);

/// <summary>One quest.</summary>
/// <param name="Name">The name of a text, as <paramref name="Story"/> is.</param>
/// <param name="Theme">A folder of Themes; empty for the look that clients have.</param>
public sealed record QuestPlan(string Name, string Story, string Theme, QuestStep[] Milestones) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Milestones.Length is 0 or > 9
            || Milestones.Any(milestone => milestone.Tasks.Length is 0 or > 8 || milestone.Tasks.Any(task => task.Count < (task.IsInGames ? 2 : 1))))
            throw new JsonException("Each milestone has tasks, and each task in games takes more than one deed");
    }

    /// <summary>The quest with the given percentage of its coins.</summary>
    public QuestPlan Worth(int percent) => this with
    {
        Milestones = [.. Milestones.Select(step => new QuestStep([.. step.Tasks.Select(task => task with { Reward = task.Reward.Worth(percent) })],
            step.Reward.Worth(percent), step.PassReward.Worth(percent)))],
    };

    /// <summary>Whether there is more for the owners of a pass.</summary>
    public bool HasPass => Milestones.Any(milestone => milestone.PassReward.ToNode().Count > 0);
}

/// <param name="PassReward">The reward for the owners of the pass, on top.</param>
public sealed record QuestStep(QuestTask[] Tasks, Reward Reward, Reward PassReward);

/// <param name="Rule">Only games by that rule count, at tables of that kind, for that bet or more.</param>
public sealed record QuestTask(
    [property: JsonConverter(typeof(JsonStringEnumConverter<QuestDeed>))] QuestDeed Deed, int Count, Reward Reward,
    [property: JsonConverter(typeof(JsonStringEnumConverter<RuleType>))] RuleType Rule = RuleType.NONE,
    [property: JsonConverter(typeof(JsonStringEnumConverter<GameType>))] GameType Type = GameType.NONE, long Bet = 0)
{
    public bool IsInGames => Deed < QuestDeed.Chest;
    public PlayedAt Where => new(Rule, Type, Bet);
    public bool Takes(PlayedAt game) => !IsInGames || game.Suits(Rule, Type, Bet);
}
