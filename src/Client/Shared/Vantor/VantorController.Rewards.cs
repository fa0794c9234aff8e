using Duzu;

namespace Vantor;

// What is granted to the library's features.
public sealed partial class VantorController
{
    /// <summary>Hands features what an answer or a game has changed in live events.</summary>
    /// <param name="node">Data by feature, as in a <see cref="FeaturePayload"/>.</param>
    public void OnActionResult(JSONNode node)
    {
        foreach (var (feature, data) in node.Entries)
            if (Features.GetFeatureControllerInternal(feature) is { } controller) Engine.Log.Guard(() => controller.HandleDataAndRefreshView(data));
    }

    /// <summary>Hands features what a game has done to the player's live events.</summary>
    /// <param name="node">Data by feature, then by event: an <see cref="EventDetail"/>, or what the feature itself tells.</param>
    /// <param name="isOver">The game has ended for all.</param>
    /// <returns>What the table shows of it, by feature.</returns>
    public Dictionary<string, ActionResultForUI> OnActionResultV2(JSONNode node, bool isOver)
    {
        var shown = new Dictionary<string, ActionResultForUI>();
        foreach (var (feature, data) in node.Entries)
            Engine.Log.Guard(() =>
            {
                if (Features.GetFeatureControllerInternal(feature)?.UpdateDataAndReturnAnimationData(data, isOver) is { } result) shown[feature] = result;
            });
        return shown;
    }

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

    /// <summary>Hands features their parts of a grant.</summary>
    /// <param name="featuresMap">Data by feature and by its id.</param>
    /// <param name="rewards">Gets what the features return.</param>
    public void ProcessRewardsMap(JSONNode featuresMap, List<VantorRewardData> rewards)
    {
        foreach (var (feature, parts) in featuresMap.Entries)
            foreach (var (id, data) in parts.Entries)
            {
                try
                {
                    if (Features.GetFeatureControllerInternal(feature)?.ProcessRewardResponse(id, data) is { } reward) rewards.Add(reward);
                }
                catch (Exception exception)
                {
                    Engine.Log.Exception(new InvalidDataException($"[VANTOR] ProcessRewardsMap error for {feature}/{id}: {exception.Message}", exception));
                }
            }
    }
}
