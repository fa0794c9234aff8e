using Duzu;

namespace Vantor;

/// <summary>What the live-ops library's features do with their part of a grant; null when there is nothing to show.</summary>
public delegate VantorRewardData? ProcessRewardResponse(string featureId, JSONNode data);

// What is granted to the library's features.
public sealed partial class VantorController
{
    private readonly Dictionary<string, (ProcessRewardResponse Read, Func<bool>? IsActive)> rewardReaders_ = [];

    /// <summary>A feature takes the grants that come under its address.</summary>
    /// <param name="featureUri">The address.</param>
    /// <param name="read">Takes them.</param>
    /// <param name="isActive">The player can have them now; without it, always.</param>
    public void RegisterRewards(string featureUri, ProcessRewardResponse read, Func<bool>? isActive = null) => rewardReaders_[featureUri] = (read, isActive);

    /// <summary>Players can have what it grants.</summary>
    public bool IsFeatureActive(string featureUri) => rewardReaders_.TryGetValue(featureUri, out var feature) && feature.IsActive?.Invoke() != false;

    /// <summary>Gives the library's part of a grant to its features, and returns what they want shown.</summary>
    public List<VantorRewardData>? OnRewardGrant(JSONNode rewardsNode)
    {
        if (!rewardsNode.Exists) return null;
        var grants = rewardsNode.Has("vtrRewards") ? rewardsNode["vtrRewards"]["payload"]["rewardsResponse"]["vantor"]
            : rewardsNode.Has("rewardsResponse") ? rewardsNode["rewardsResponse"]["vantor"] : rewardsNode["vantor"];
        var rewards = new List<VantorRewardData>();
        if (grants.IsArray)
            foreach (var grant in grants) ProcessRewardsMap(grant["payload"], rewards);
        return rewards;
    }

    /// <param name="featuresMap">Data by feature and by its id.</param>
    /// <param name="rewards">Gets what the features return.</param>
    public void ProcessRewardsMap(JSONNode featuresMap, List<VantorRewardData> rewards)
    {
        foreach (var (feature, parts) in featuresMap.Entries)
            foreach (var (id, data) in parts.Entries)
            {
                try
                {
                    if (rewardReaders_.GetValueOrDefault(feature).Read?.Invoke(id, data) is { } reward) rewards.Add(reward);
                }
                catch (Exception exception) { Engine.Log.Exception(new InvalidDataException($"[VANTOR] ProcessRewardsMap error for {feature}/{id}: {exception.Message}", exception)); }
            }
    }
}
