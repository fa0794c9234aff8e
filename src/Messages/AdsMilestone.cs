namespace Duzu;

/// <summary>The ladder that clips lead up: each brings the reward of its step, the last one a chest.</summary>
public sealed class AdsMilestoneConfig
{
    /// <summary>The place whose clips lead up the ladder.</summary>
    public const string Placement = "ads_milestone_rw";

    [Key("version")] public int configVersionNumber;
    /// <summary>A reward without a clip, once in each ladder.</summary>
    public JSONNode? freeReward;
    /// <summary>The rewards by the number of the clip, as text.</summary>
    public Dictionary<string, JSONNode> milestones = [];
    /// <summary>The numbers of the steps that are shown in gold.</summary>
    public List<int> goldenMilestone = [];
    /// <summary>When the ladder began, in milliseconds since 1970, and how many milliseconds it lasts.</summary>
    public long enableFeatureTime, durationOfSeason;
    /// <summary>The fewest days between two appearances of the ladder's popup, and between two hints at the free reward.</summary>
    public int popupFrequency, freeToolTipFrequency;
    public bool canShowFreeToolTip, canShowPopup;
    /// <summary>Whether the next clip starts at once when a player comes back to a ladder that they have begun.</summary>
    public bool startsNextClip = true;

    public int totalRewardCount => milestones.Keys.Select(key => int.TryParse(key, out var number) ? number : 0).DefaultIfEmpty().Max();
    public JSONNode? getMilestoneReward(int number) => milestones.GetValueOrDefault($"{number}");
}

/// <summary>Where a player stands on the ladder of clips.</summary>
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

/// <summary>Says that the server has counted a clip, in the form of a push message.</summary>
[RouterMessage("PN", "DATA")]
public sealed class AdsMilestoneNews
{
    public string typenew = "19", param1 = "coins;server||0|0";
    [AsText] public AdsMilestoneRewardInfoDto param9 = new();

    /// <summary>Whether the clip counts for the ladder: the same message tells of other clips, too.</summary>
    public bool IsOfLadder => param1.Split('|') is [_, _, "0", ..];
}
