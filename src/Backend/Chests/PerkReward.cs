/*
 * Turns a reward with the key "perk" into more time for one of two chest perks, kept as end times
 * in ChestsState. The check made when the JSON is read lets Give look at the first number alone.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;

namespace Duzu.Backend.Chests;

/// <summary>{ "perks": [4], "days": 28 }, as clients number them: 1 lets one more chest wait to unlock, 4 is one more place for chests.</summary>
public sealed record PerksToGive(int[] Perks, int Days) : IJsonOnDeserialized
{
    internal const int Queue = 1, Slot = 4;

    public void OnDeserialized()
    {
        if (Days < 1 || Perks is not [Queue or Slot]) throw new JsonException("One perk for some days: 1 or 4");
    }
}

[RewardKey("perk")]
public sealed class PerkReward(PlayerStates states) : RewardKind<PerksToGive>
{
    protected override void Give(Grant grant, PerksToGive value)
    {
        var state = states.Read<ChestsState>(grant.Pid);
        var now = DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
        // Time is added to what is left: with 10 days to go, 28 more end in 38; a lapsed perk
        // starts from now.
        long Longer(long until) => Math.Max(now, until) + value.Days * 86_400_000L;
        if (value.Perks[0] == PerksToGive.Slot) state.slotUntil = Longer(state.slotUntil);
        else state.queueUntil = Longer(state.queueUntil);
        states.Save(state);
        grant.Set("perk", value.Perks[0]);
    }
}
