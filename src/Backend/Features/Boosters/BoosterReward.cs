using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Boosters;

/// <summary>Boosters in content, by kind: { "reward": { "0": { "quantity": 2 } } }.</summary>
public sealed record BoostersToGive(Dictionary<int, BoostersToGive.Some> Reward) : IJsonOnDeserialized
{
    public sealed record Some(int Quantity);

    public void OnDeserialized()
    {
        if (Reward.Count == 0 || Reward.Any(kind => !BoosterStock.CanHold((BoosterType)kind.Key) || kind.Value.Quantity < 1))
            throw new JsonException("There is no such booster");
    }
}

/// <summary>Gives boosters. Whoever has many can't buy more of them, but what was promised comes all the same.</summary>
[RewardKey("boosters")]
public sealed class BoosterReward(PlayerStates states, BoosterStock stock) : RewardKind<BoostersToGive>
{
    protected override void Give(Grant grant, BoostersToGive value)
    {
        var (state, told) = (stock.Read(grant.Pid), JSONNode.Object());
        foreach (var (type, some) in value.Reward)
        {
            // It may have been taken out of the game since it was promised: it's kept, and the rest comes all the same.
            if (stock.EffectOf(type) is not { } effect)
            {
                state.bought[type] = state.bought.GetValueOrDefault(type) + some.Quantity;
                continue;
            }
            state.Add(type, effect, some.Quantity);
            told[$"{type}"] = stock.DataOf(state, type);
            grant.Count(some.Quantity, "boosters", "grantedBoosters", $"{type}", "count");
            grant.Set($"boosters.grantedBoosters.{type}.durationInHours", effect.minutes / 60.0);
        }
        states.Save(state);
        grant.Add(told, "boosters", "userBoosterData");
    }
}
