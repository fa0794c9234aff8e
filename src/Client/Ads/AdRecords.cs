/*
 * Reads from JSON the configuration of the ad rewards and a player's progress on them. Both
 * classes are filled by calling Deserialize on an existing object, and each carries a
 * configuration version number.
 */
namespace Duzu;

/// <summary>The ladder that a player climbs by watching ads.</summary>
public sealed class AdsMilestoneConfig
{
    public TokkaraPassReward? freeReward;
    public Dictionary<int, TokkaraPassReward> milestones = [];
    public List<int> goldenMilestone = [];
    public long enableFeatureTime, durationOfSeason;
    public int configVersionNumber, popupFrequency, freeToolTipFrequency;
    public bool canShowFreeToolTip, canShowPopup;

    public void Deserialize(JSONNode node)
    {
        static TokkaraPassReward Reward(JSONNode node)
        {
            var reward = new TokkaraPassReward();
            reward.Deserialize(node);
            return reward;
        }
        // Without this entry the reward keeps its earlier value, and the same goes for the
        // milestones below; the other fields are overwritten at every call.
        if (node["freeReward"].Exists) freeReward = Reward(node["freeReward"]);
        // Keys that aren't whole numbers are filtered out first, so that int.Parse can't fail: "5"
        // becomes milestone 5, and "x" is skipped.
        if (node.Has("milestones")) milestones = node["milestones"].Entries.Where(m => int.TryParse(m.Key, out _)).ToDictionary(m => int.Parse(m.Key), m => Reward(m.Value));
        goldenMilestone = [.. node["goldenMilestone"].Ints()];
        (enableFeatureTime, durationOfSeason, configVersionNumber) = (node["enableFeatureTime"].Long, node["durationOfSeason"].Long, node["version"].Int);
        (popupFrequency, freeToolTipFrequency) = (node["popupFrequency"].Int, node["freeToolTipFrequency"].Int);
        (canShowFreeToolTip, canShowPopup) = (node["canShowFreeToolTip"].Bool, node["canShowPopup"].Bool);
    }
}

/// <summary>Where a player stands on it.</summary>
public sealed class AdsMilestoneRewardInfoDto
{
    public int numberOfAdsWatched, configVersionNumber;
    public bool isFreeRewardCollected, isChestRewardCollected;
    /// <summary>Milliseconds.</summary>
    public long timeRemainingForNextFreeReward;

    /// <summary>
    /// Progress comes under short keys, unlike the configuration, and every field is overwritten.
    /// </summary>
    public void Deserialize(JSONNode node)
    {
        (numberOfAdsWatched, configVersionNumber) = (node["NOAW"].Int, node["CVN"].Int);
        (isFreeRewardCollected, isChestRewardCollected, timeRemainingForNextFreeReward) = (node["IFRC"].Bool, node["ICRC"].Bool, node["TR"].Long);
    }
}
