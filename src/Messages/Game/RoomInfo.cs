namespace Duzu;

/// <summary>What a room pays and the time it gives.</summary>
public sealed class RoomInfo
{
    [Key("wa")] public long WinAmount;
    [Key("dr")] public long DiceRollTimer;
    [Key("pt")] public long PawnTimer;
    [Key("px")] public long PawnXp;
    [Key("hx")] public long HomeXp;
    [Key("bxm")] public long BoosterXpFactor;
    [Key("wx")] public List<long> WinXp = [];
}

/// <summary>How long a re-roll can be decided on; -1 where the room has no such rule.</summary>
public sealed class RerollConfig
{
    [Key("CT")] public long RerollTimer = -1;
    [Key("SRT")] public long SimulationRerollTimeOut = -1;
    /// <summary>Milliseconds into the turn from which re-rolls are no longer predicted; -1: never predicted.</summary>
    [Key("RST")] public long SimulateRerollThreshold = -1;
    /// <summary>Re-rolls are offered from variant 2 on.</summary>
    [Key("RV")] public int Variant = -1;
}
