namespace Duzu;

/// <summary>What a room pays and the time it gives.</summary>
public sealed class RoomInfo
{
    public long WinAmount;
    public long DiceRollTimer;
    public long PawnTimer;
    public long PawnXp;
    public long HomeXp;
    public long BoosterXpFactor;
    public List<long> WinXp = [];

    public void Deserialize(JSONNode node)
    {
        node.Read("wa", ref WinAmount);
        node.Read("dr", ref DiceRollTimer);
        node.Read("pt", ref PawnTimer);
        node.Read("px", ref PawnXp);
        node.Read("hx", ref HomeXp);
        node.Read("bxm", ref BoosterXpFactor);
        WinXp.AddRange(node.Pick("wx", nameof(WinXp)).Select(xp => xp.Long));
    }

    public static RoomInfo? From(JSONNode node)
    {
        if (!node.IsObject) return null;
        var info = new RoomInfo();
        info.Deserialize(node);
        return info;
    }
}

/// <summary>How long a re-roll can be decided on; -1 where the room has no such rule.</summary>
public sealed class RerollConfig
{
    public long RerollTimer = -1;
    public long SimulationRerollTimeOut = -1;
    /// <summary>Milliseconds into the turn from which re-rolls are no longer predicted; -1: never predicted.</summary>
    public long SimulateRerollThreshold = -1;
    /// <summary>Re-rolls are offered from variant 2 on.</summary>
    public int Variant = -1;

    public static RerollConfig From(JSONNode node)
    {
        var config = new RerollConfig();
        node.Read("CT", ref config.RerollTimer);
        node.Read("SRT", ref config.SimulationRerollTimeOut);
        node.Read("RST", ref config.SimulateRerollThreshold);
        node.Read("RV", ref config.Variant);
        return config;
    }
}
