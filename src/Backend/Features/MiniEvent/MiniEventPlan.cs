using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.MiniEvent;

/// <summary>What holds for every mini event: Content/miniEvents.json.</summary>
/// <param name="Begins">The start of the first event. A new one begins every <paramref name="EveryDays"/> days, and runs for <paramref name="Hours"/>
/// hours.</param>
/// <param name="AnnouncedHours">How many hours before an event begins players hear of it.</param>
/// <param name="Order">The events' files; after the last one the first comes again.</param>
public sealed record MiniEventRules(DateTimeOffset Begins, double Hours, double EveryDays, double AnnouncedHours, int UnlockLevel, BoostRules Boost,
    BonusRules Bonus, string[] Order) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Hours <= 0 || EveryDays * 24 < Hours + AnnouncedHours || Order.Length == 0)
            throw new JsonException("An event ends before the next one is announced");
    }
}

/// <param name="Factor">The factor for keys that games bring while a boost lasts.</param>
/// <param name="Clips">How many boosts are for a clip.</param>
/// <param name="Cash">The price of the first boost after those for clips, of the second and so on; then there are no more.</param>
public sealed record BoostRules(int Factor, int Minutes, int Clips, int[] Cash);

/// <summary>Clips that bring keys at once, in each event.</summary>
public sealed record BonusRules(int Clips, int Keys);

/// <summary>One mini event.</summary>
/// <param name="Theme">The event's folder in Themes.</param>
/// <param name="Version">A number that rises with each change in the event's folder.</param>
/// <param name="Rewards">The rewards; the last one is the chest.</param>
public sealed record MiniEventPlan(string Theme, uint Version, MiniEventTask[] Tasks, MiniEventStep[] Rewards) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (Tasks.Length == 0 || Tasks.Any(task => task.Count < 1 || task.Keys < 1)) throw new JsonException("Tasks take something and bring keys");
        if (Rewards.Length == 0 || Rewards.Select(step => step.Keys).Prepend(0).Zip(Rewards).Any(pair => pair.First >= pair.Second.Keys))
            throw new JsonException("Each reward is farther than the one before");
    }
}

/// <param name="Keys">The keys for each time that the task is done.</param>
/// <param name="Rule">Only games by that rule count, at tables of that kind, for that bet or more.</param>
public sealed record MiniEventTask(
    [property: JsonConverter(typeof(JsonStringEnumConverter<QuestDeed>))] QuestDeed Deed, int Count, int Keys,
    [property: JsonConverter(typeof(JsonStringEnumConverter<RuleType>))] RuleType Rule = RuleType.NONE,
    [property: JsonConverter(typeof(JsonStringEnumConverter<GameType>))] GameType Type = GameType.NONE, long Bet = 0)
{
    public bool Takes(PlayedAt game) => game.Suits(Rule, Type, Bet);
}

public sealed record MiniEventStep(int Keys, Reward Reward);
