/*
 * Turns a chest reward into opened chests: the counts are checked as the JSON is read, then each
 * chest is opened and added to the grant. ChestsFeature hands out won and bought chests through
 * Promise.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Chests;

/// <summary>Chests as a reward: { "reward": { "GOLD": { "count": 1 } } }</summary>
public sealed record ChestsToGive(Dictionary<ChestType, ChestsToGive.Number> Reward) : IJsonOnDeserialized
{
    public sealed record Number(int Count);

    public void OnDeserialized()
    {
        // The limit holds per type, so 10 GOLD beside 10 of another type pass, while a count of 0
        // or an empty reward fails.
        if (Reward.Count == 0 || Reward.Values.Any(number => number.Count is < 1 or > 10)) throw new JsonException("One to ten chests can be given at a time");
    }
}

/// <summary>Gives chests that open at once.</summary>
[RewardKey("chests")]
public sealed class ChestReward(ChestKinds chests) : RewardKind<ChestsToGive>
{
    internal static Reward Promise(ChestType type) => Reward.Parse($$"""{ "chests": { "reward": { "{{type}}": { "count": 1 } } } }""");

    protected override void Give(Grant grant, ChestsToGive value)
    {
        // A count of 3 repeats the type three times, so each chest is opened by its own call.
        foreach (var type in value.Reward.SelectMany(number => Enumerable.Repeat(number.Key, number.Value.Count)))
            grant.Add(chests.Open(grant.Pid, type), "chests");
    }
}
