/*
 * Describes a tier: its borders and what its places bring. It is read from one of two JSON forms
 * that name the same things differently, and both hand their reward groups to ReadRewards. Group
 * names are looked up without regard to case, so "Promotion" finds "promotion".
 */
namespace Duzu;

/// <summary>One tier of the leagues.</summary>
public sealed class LeagueDef
{
    public string Name = "", Icon = "";
    /// <summary>The last rank that goes up, and the first that goes down.</summary>
    public int PromotionIndex, DemotionIndex;
    /// <summary>By rank, in coins.</summary>
    public List<long> Rewards = [], TopRewards = [];
    /// <summary>By outcome: "demotion", "stay" or "promotion"; and how many of them are shown.</summary>
    public Dictionary<string, List<JSONNode>> RewardsV2Map = new(StringComparer.OrdinalIgnoreCase);
    public Dictionary<string, int> RewardsV2MaxCapMap = new(StringComparer.OrdinalIgnoreCase);

    public bool HasRewardsV2 => RewardsV2Map.Count > 0;

    internal static LeagueDef FromLogin(JSONNode node)
    {
        var league = new LeagueDef();
        league.DeserializeUser(node);
        return league;
    }

    /// <summary>The form of a login.</summary>
    public void DeserializeUser(JSONNode node)
    {
        (Name, Icon, PromotionIndex, DemotionIndex) = (node["name"].Text, node["icon"].Text, node["promotionIndex"].Int, node["demotionIndex"].Int);
        (Rewards, TopRewards) = (Amounts(node["rewards"]), Amounts(node["topRewards"]));
        ReadRewards(node["rewardsV2"], node["rewardsV2MaxCap"]);
    }

    /// <summary>The form of the league service.</summary>
    public void Deserialize(JSONNode node)
    {
        (Name, Icon, PromotionIndex, DemotionIndex) = (node["NM"].Text, node["IC"].Text, node["PI"].Int, node["DI"].Int);
        (Rewards, TopRewards) = (Amounts(node["LRW"]), Amounts(node["TRW"]));
        // The long key is preferred and the short one is the fallback, chosen separately for
        // rewards and caps.
        ReadRewards(node.Has("rewardsV2") ? node["rewardsV2"] : node["LRW2"], node.Has("rewardsV2MaxCap") ? node["rewardsV2MaxCap"] : node["LRW2MC"]);
    }

    private static List<long> Amounts(JSONNode node) => [.. node.Select(amount => amount.Long)];

    private void ReadRewards(JSONNode groups, JSONNode caps)
    {
        // Empty entries are dropped, and a group with nothing left isn't entered.
        // GetRewardsForGroup therefore gives null for it, not an empty list, and HasRewardsV2
        // stays false if no group has anything.
        foreach (var (group, rewards) in groups.Entries)
            if (rewards.Entries.Select(reward => reward.Value).Where(reward => reward.Exists).ToList() is { Count: > 0 } list) RewardsV2Map[group] = list;
        // A cap that isn't a number is passed over, so it can't be mistaken for a cap of 0.
        foreach (var (group, cap) in caps.Entries)
            if (cap.Kind == JSONKind.Number) RewardsV2MaxCapMap[group] = cap.Int;
    }

    public List<JSONNode>? GetRewardsForGroup(string key) => RewardsV2Map.GetValueOrDefault(key);
    /// <summary>
    /// False means that no cap was told, which differs from a cap of 0.
    /// </summary>
    public bool TryGetRewardGroupMaxCap(string key, out int cap) => RewardsV2MaxCapMap.TryGetValue(key, out cap);
}
