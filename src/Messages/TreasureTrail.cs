namespace Duzu;

/// <summary>For some days bought cash leads along a trail of prizes.</summary>
public sealed class CashTreasureTrail
{
    /// <summary>Milliseconds until it ends; 0 when there is none.</summary>
    public long timeLeft;
    /// <summary>Cash that the player has bought meanwhile.</summary>
    public long totalPoints;
    public List<CashTreasureTrailTierData> tiers = [];
}

public sealed class CashTreasureTrailTierData
{
    /// <summary>From the beginning of the trail.</summary>
    public long tasksPointsRequired;
    public JSONNode reward = JSONNode.None;
}
