using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Inventory;

/// <summary>
/// For each rarity, how many pieces to give, and for how many different things that the player lacks:
/// { "reward": { "skuByRarityNumber": { "RARE": 2 }, "grantedFragmentsByRarity": { "RARE": 6 } } }
/// </summary>
public sealed record FragmentsToGive(FragmentsToGive.Numbers Reward) : IJsonOnDeserialized
{
    public sealed record Numbers(Dictionary<string, int> SkuByRarityNumber, Dictionary<string, int> GrantedFragmentsByRarity);

    public void OnDeserialized()
    {
        if (!Reward.SkuByRarityNumber.Keys.ToHashSet().SetEquals(Reward.GrantedFragmentsByRarity.Keys))
            throw new JsonException("Fragments need both their numbers for each rarity");
        foreach (var (rarity, things) in Reward.SkuByRarityNumber)
            if (things < 1 || Reward.GrantedFragmentsByRarity[rarity] < things)
                throw new JsonException($"There are too few {rarity} fragments for {things} things");
    }
}

[RewardKey("fragments")]
public sealed class FragmentReward(Items items, Substitutes substitutes) : RewardKind<FragmentsToGive>
{
    protected override void Give(Grant grant, FragmentsToGive value)
    {
        foreach (var (rarity, things) in value.Reward.SkuByRarityNumber)
        {
            var left = value.Reward.GrantedFragmentsByRarity[rarity];
            var lacking = items.MissingFragments(grant.Pid, rarity).ToArray();
            Random.Shared.Shuffle(lacking);
            // An equal share; those that need most take what the others had no use for.
            var chosen = lacking.Take(things).OrderBy(thing => thing.Missing).ToArray();
            for (var i = 0; i < chosen.Length; i++)
            {
                var (item, missing) = chosen[i];
                var count = Math.Min(missing, (left + chosen.Length - i - 1) / (chosen.Length - i));
                items.AddFragments(grant.Pid, item, count);
                grant.Count(count, "fragments", rarity, $"{item.Kind}_{item.Id}");
                left -= count;
            }
            if (left > 0) grant.Give(substitutes.ForFragments(rarity, left));
        }
    }
}
