using Engine;

namespace Duzu;

/// <summary>For some days bought cash leads along a trail of prizes.</summary>
public sealed class TkCashTreasureTrailModel
{
    [Key("isFeatureActive")] public bool isCurrentCycleActive;
    /// <summary>Cash that the player has bought meanwhile.</summary>
    [Key("TotalPoints")] public long totalPointsCollected;
    /// <summary>Milliseconds that are left.</summary>
    [Key("EndTime")] public long endTime;
    [Key("eventId")] public string eventID = "";
    /// <summary>Comes only when the client has another version.</summary>
    public JSONNode Config = JSONNode.None;
}

/// <summary>The prizes, and what leads to them.</summary>
public sealed class TkCashTreasureTrailConfig
{
    public string version = "";
    public Dictionary<string, JSONNode> rewards = [];
    public Dictionary<string, CashTreasureTrailTierData> tiers = [];
}

public sealed class CashTreasureTrailTierData
{
    /// <summary>From the beginning of the trail; written as text.</summary>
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
public sealed class CashTreasureTrailRewardResponse
{
    public bool pointsAdded;
    public long totalPoints;
}
