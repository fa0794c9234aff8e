namespace Duzu;

/// <summary>The ladder that clips lead up: each brings the reward of its step, the last one a chest.</summary>
public sealed class AdsMilestoneConfig
{
    /// <summary>The place at which clips are asked for that lead up the ladder.</summary>
    public const string Placement = "ads_milestone_rw";

    [Key("version")] public int configVersionNumber;
    /// <summary>A reward without a clip, once in each ladder.</summary>
    public JSONNode? freeReward;
    /// <summary>The rewards by the number of the clip, as text.</summary>
    public Dictionary<string, JSONNode> milestones = [];
    /// <summary>The steps that look precious.</summary>
    public List<int> goldenMilestone = [];
    /// <summary>Milliseconds.</summary>
    public long enableFeatureTime, durationOfSeason;
    /// <summary>Days between two times that the ladder shows itself, or tells of the free reward.</summary>
    public int popupFrequency, freeToolTipFrequency;
    public bool canShowFreeToolTip, canShowPopup;
    /// <summary>Whoever comes back to a ladder they have begun sees its next clip at once.</summary>
    public bool startsNextClip = true;

    public int totalRewardCount => milestones.Keys.Select(key => int.TryParse(key, out var number) ? number : 0).DefaultIfEmpty().Max();
    public JSONNode? getMilestoneReward(int number) => milestones.GetValueOrDefault($"{number}");
}

/// <summary>Where a player stands on it.</summary>
public sealed class AdsMilestoneRewardInfoDto
{
    [Key("NOAW")] public int numberOfAdsWatched;
    [Key("IFRC")] public bool isFreeRewardCollected;
    [Key("CVN")] public int configVersionNumber;
    [Key("ICRC")] public bool isChestRewardCollected;
    /// <summary>Milliseconds until the next ladder.</summary>
    [Key("TR")] public long timeRemainingForNextFreeReward;
}

/// <summary>The ladder's part of an extended login.</summary>
public sealed class AdsMilestoneLogin
{
    public AdsMilestoneConfig? adsMilestoneConfig;
    public AdsMilestoneRewardInfoDto? adsMilestoneInfo;
}

[Grants("rewardsGrant")]
public sealed class AdsMileStoneRewardResponse;

/// <summary>The server has counted a clip; it has the form of a message to a device.</summary>
[RouterMessage("PN", "DATA")]
public sealed class AdsMilestoneNews
{
    public string typenew = "19", param1 = "coins;server||0|0";
    [AsText] public AdsMilestoneRewardInfoDto param9 = new();

    /// <summary>The message tells of other clips, too, and then has another kind of them.</summary>
    public bool IsOfLadder => param1.Split('|') is [_, _, "0", ..];
}
