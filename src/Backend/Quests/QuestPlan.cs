using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Games;
using Duzu.Backend.Rewards;

namespace Duzu.Backend.Quests;

/// <summary>What holds for every week: Content/quests.json.</summary>
/// <param name="Begins">The first one; each has so many days of its own, and runs for so many hours of them. Before that it's announced.</param>
/// <param name="HoursBetween">Two milestones.</param>
/// <param name="Order">The quests' files; after the last one the first comes again.</param>
/// <param name="PassPrice">In dollars.</param>
public sealed record QuestRules(DateTimeOffset Begins, double Days, double Hours, double HoursBetween, int UnlockLevel, SkipRules Skips, double PassPrice, string[] Order) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Skips.Cash.Length == 0) throw new JsonException("Skips have a price");
        if (Hours <= 0 || Days * 24 < Hours || HoursBetween < 0 || Order.Length == 0) throw new JsonException("A quest ends before the next one begins");
    }
}

/// <param name="Tasks">So many of a milestone.</param>
/// <param name="Cash">For one that has hardly begun; the last price is that of one that is nearly done.</param>
/// <param name="Milestone">For one that isn't open yet.</param>
public sealed record SkipRules(int Tasks, int[] Cash, int Milestone)
{
    public int PriceOf(int done, int count) => Cash[Math.Min(done * Cash.Length / count, Cash.Length - 1)];
}

/// <summary>One quest.</summary>
/// <param name="Name">A text, and so is the story.</param>
/// <param name="Theme">A picture.</param>
public sealed record QuestPlan(string Name, string Story, string Theme, QuestStep[] Milestones) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Milestones.Length == 0 || Milestones.Any(milestone => milestone.Tasks.Length == 0 || milestone.Tasks.Any(task => task.Count < 2))) throw new JsonException("Each milestone has tasks, and each task takes more than one deed");
    }
}

/// <param name="PassReward">For the owners of the pass, on top.</param>
public sealed record QuestStep(QuestTask[] Tasks, Reward Reward, Reward PassReward);

/// <param name="Rule">Only games by that rule count, at tables of that kind, for that bet or more.</param>
public sealed record QuestTask(
    [property: JsonConverter(typeof(JsonStringEnumConverter<QuestDeed>))] QuestDeed Deed, int Count, Reward Reward,
    [property: JsonConverter(typeof(JsonStringEnumConverter<RuleType>))] RuleType Rule = RuleType.NONE,
    [property: JsonConverter(typeof(JsonStringEnumConverter<GameType>))] GameType Type = GameType.NONE, long Bet = 0)
{
    public bool Takes(PlayedAt game) => game.Suits(Rule, Type, Bet);
}
