using Duzu;

namespace Vantor;

/// <summary>The programme by which players bring their friends.</summary>
public static class REFERRAL
{
    /// <summary>A made-up friend, with whom newcomers try the programme.</summary>
    public const string GRANDMA_PID = "botreferral";
    /// <summary>The parts of the programme.</summary>
    public const string Tasks = "task", Store = "store";
    /// <summary>What the player says to friends whose tasks wait.</summary>
    public const string Nudge = "Nudged to complete referee tasks";
}

/// <summary>What the programme pays with. Blue orbs buy everyday things, golden ones what is rare.</summary>
public static class VANTOR_ECONOMY
{
    public const string BLUE_ORBS = "blueOrbs", GOLD_ORBS = "goldOrbs";
}

/// <summary>Asks how the player's friends are getting on.</summary>
public sealed class ReferralDetailPayload
{
    /// <summary>How many friends the client knows.</summary>
    public int FC;
}

/// <summary>Whom the player has brought, by the programme's id.</summary>
public sealed class ReferralDetailsPayload
{
    public Dictionary<string, FeatureDetails> PE = [];
}

public sealed class FeatureDetails
{
    [Key("clientMeta")] public Dictionary<string, PlayerInfo> ClientMeta = [];
    /// <summary>The friends; who has come last is first.</summary>
    [Key("order")] public List<string> FriendJoinOrder = [];
    /// <summary>Friends who have done something that the player can collect for.</summary>
    [Key("completed")] public List<string> CompletedOrder = [];
    [Key("progress")] public Dictionary<string, FriendProgress> FriendProgress = [];
}

public sealed class FriendProgress
{
    [Key("task")] public PlayerTaskInfo Tasks = new();
}

/// <summary>How far somebody's tasks are.</summary>
public sealed class PlayerTaskInfo
{
    /// <summary>The tasks, also those that are done, until they have been collected.</summary>
    [Key("inprogress")] public Dictionary<string, EventFeatureInfo> InProgressTasks = [];
    /// <summary>For how many tasks the reward was collected.</summary>
    [Key("completed")] public int Completed;

    /// <param name="isGrandma">Whether the friend is the made-up one, whose collected tasks stay among those in progress.</param>
    public int GetTotalTasks(bool isGrandma) => InProgressTasks.Count + (isGrandma ? 0 : Completed);
}

/// <summary>A player as live events show them.</summary>
public sealed class PlayerInfo
{
    [Key("PID")] public string Pid = "";
    [Key("AV", "avatarId")] public string Avatar = "";
    [Key("NM", "name")] public string Name = "";
    [Key("SU", "snuid")] public string Snuid = "";
    [Key("SI", "snid")] public int Snid;
    [Key("ILU")] public long LastUpdated;
    [Key("PP")] public PlayerPoints Points = new();
    [Key("LN")] public string Lname = "";
    [Key("FL", "country")] public string Flag = "GLO";
}

public sealed class PlayerPoints
{
    [Key("PO")] public long Points;
    [Key("RK")] public long Rank;
}

/// <summary>What can be had for orbs.</summary>
public sealed class StoreConfig : EventConfig
{
    [Key("data")] public Dictionary<string, StoreItemConfig> Items = [];
    /// <summary>The names of the goods, in the order in which they stand.</summary>
    [Key("order")] public List<string> Order = [];
    /// <summary>The players who have bought something lately, the last one first.</summary>
    [Key("winners")] public List<ReferralWinner> Winners = [];
}

/// <summary>A player's picture, without their name, and what they have bought.</summary>
public sealed class ReferralWinner
{
    public int SnAvatarId;
    /// <summary>The id of the pack.</summary>
    public string Purchased = "";
}

public sealed class StoreItemConfig
{
    [Key("featureMeta")] public StoreItemMeta Meta = new();
    /// <summary>The rewards by their id.</summary>
    [Key("allRewards")] public JSONNode AllRewards = JSONNode.None;
    [Key("clientMeta")] public StoreItemLook? Look;
}

public sealed class StoreItemMeta
{
    [Key("grant")] public Grant Grant = new();
    [Key("cost")] public Cost Cost = new();
}

/// <summary>The look of the great prize, with which the whole programme attracts players.</summary>
public sealed class StoreItemLook
{
    [Key("isPremium")] public bool IsPremium;
    /// <summary>The name of the prize's picture.</summary>
    [Key("premiumRewardName")] public string PremiumRewardToken = "";
    /// <summary>The token of the prize's name.</summary>
    [Key("rewardTextName")] public string RewardTextName = "";
}

public sealed class Grant
{
    [Key("rewardId")] public int RewardId;
    /// <summary>An offer with more for the same price; null for none.</summary>
    [Key("offer")] public Offer? Offer;
}

public sealed class Offer
{
    [Key("rewardId")] public int RewardId;
}

public class EconomyOrbs
{
    [Key("blueOrbs")] public int BlueOrbs;
    [Key("goldOrbs")] public int GoldOrbs;

    public string PurchaseType => BlueOrbs != 0 ? VANTOR_ECONOMY.BLUE_ORBS : VANTOR_ECONOMY.GOLD_ORBS;
    public int Amount => BlueOrbs != 0 ? BlueOrbs : GoldOrbs;
}

public sealed class Cost : EconomyOrbs
{
    /// <summary>The reduced price; null without a discount. With one, the usual price is struck out.</summary>
    [Key("discount")] public EconomyOrbs? Discount;

    public EconomyOrbs Now => Discount ?? this;
}

/// <summary>Buys something for orbs.</summary>
public sealed class OnPurchase
{
    public string fid = "", fname = REFERRAL.Store, featureUri = FEATURE_URI.Referral, HD = FEATURE_URI.Vantor, tracking = "[]", pkgId = "";
    /// <summary>The price that the player saw, and the orbs that they had.</summary>
    [Seen] public long? price, orbs;
}

/// <summary>What the programme has given.</summary>
[Grants("data.rewardsResponse", Other = "data")]
public sealed class GenericRewardGrantResponse
{
    /// <summary>A <see cref="ReferralRewardResponsePayload"/>.</summary>
    public JSONNode data = JSONNode.None;

    public bool IsGiven => data["ST"].Bool;
    /// <summary>The reward; some servers write it directly into <see cref="data"/>.</summary>
    public JSONNode Reward => data.Has("rewardsResponse") ? data["rewardsResponse"] : data;
}

public sealed class ReferralRewardResponsePayload
{
    /// <summary>Whether there was something to give.</summary>
    public bool ST;
    public string featureId = "", pid = "";
    /// <summary>The rewards; for a friend's task it's a single flat one: { "type": "blueOrbs", "rewardId": "blueOrbs", "quantity": 40 }.</summary>
    public JSONNode rewardsResponse = JSONNode.None;
}

/// <summary>What goes with <see cref="REFERRAL.Nudge"/>, for each friend.</summary>
public sealed class ReferralNudge
{
    public string RefereeName = "", PlayerName = "";
}
