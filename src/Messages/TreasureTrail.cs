namespace Duzu;

/// <summary>For some days bought cash leads along a trail of prizes.</summary>
public sealed class TkCashTreasureTrailModel
{
    [Key("isFeatureActive")] public bool isCurrentCycleActive;
    /// <summary>How much cash the player has bought since the trail began.</summary>
    [Key("TotalPoints")] public long totalPointsCollected;
    /// <summary>Milliseconds until the trail ends.</summary>
    [Key("EndTime")] public long endTime;
    [Key("eventId")] public string eventID = "";
    /// <summary>All that the last prize brings, under "rewards".</summary>
    public JSONNode finalReward = JSONNode.None;
    /// <summary>The trail; comes only when the client has another version.</summary>
    public JSONNode Config = JSONNode.None;
}

/// <summary>The part of the extended login, and of receipts when a trail has begun since then.</summary>
public sealed class TrailLogin
{
    public TkCashTreasureTrailModel? cashTreasureTrailConfig;
}

/// <summary>The prizes, and what leads to them.</summary>
public sealed class TkCashTreasureTrailConfig
{
    public string version = "";
    [Key("rewards")] public Dictionary<string, JSONNode> Rewards_ = [];
    public Dictionary<string, CashTreasureTrailTierData> tiers = [];
}

public sealed class CashTreasureTrailTierData
{
    /// <summary>The cash that this prize takes, counted from the beginning of the trail; written as text.</summary>
    public string tasksPointsRequired = "0";
    public List<int> rewards = [];

    public long Points => long.TryParse(tasksPointsRequired, out var points) ? points : 0;
}

/// <summary>Says that cash came from the store. The server has counted it by itself.</summary>
public sealed class GrantTrailPoints
{
    public long points;
}

[Grants("rewards")]
public class CashTreasureTrailRewardResponse
{
    public bool pointsAdded;
    public long totalPoints;
}

/// <summary>The part of answers that bring cash from the store.</summary>
public sealed class TrailPurchase
{
    public CashTreasureTrailRewardResponse? cashTreasureTrailObj;
}

/// <summary>Says that a clip's cash was counted; it has the form of a message to a device.</summary>
[RouterMessage("PN", "DATA")]
public sealed class TrailNews
{
    [AsText] public TrailNewsPart param9 = new();
}

public sealed class TrailNewsPart
{
    [AsText] public TrailStep? cashTreasureTrail;
}

public sealed class TrailStep : CashTreasureTrailRewardResponse
{
    public JSONNode rewards = JSONNode.None;
}

/// <summary>
/// The prizes that a grant's cash has reached on the treasure trail. They stand apart in the grant, as players first see how far the cash leads.
/// </summary>
public static class TrailGrant
{
    public const string Key = "treasureTrail";

    /// <summary>Reads the prizes from the trail's part of an answer, as a grant; empty when there are none.</summary>
    public static JSONNode Read(JSONNode answer)
    {
        var grant = JSONNode.Object();
        if (answer["cashTreasureTrailObj"]["rewards"] is { Count: > 0 } prizes) grant[Key] = prizes;
        return grant;
    }
}

/// <summary>The store's gift, and what it has reached on the trail.</summary>
public sealed class StoreGiftGrant : IGrantForm
{
    public void Write(JSONNode place, JSONNode granted) => place["reward"] = granted;
    public IEnumerable<JSONNode> Read(JSONNode place) => [place["reward"], TrailGrant.Read(place)];
}
