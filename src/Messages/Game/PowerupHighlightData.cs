namespace Duzu;

/// <summary>What a power-up would bring now.</summary>
public enum PowerUpNudge
{
    NONE = 0,
    POWER_UP_KILL = 1,
    POWER_UP_HOME = 2,
    POWER_UP_NEST = 3,
    POWER_UP_CONSECUTIVE_SIX = 4,
}

/// <summary>The power-up that the client should suggest, and how.</summary>
public sealed record PowerupHighlightData(string Id, PowerUpNudge Nudge, PowerupContextualFtueData? ContextualFtue, PowerupPawnNudgeData? PawnNudge);

/// <summary>A first lesson about power-ups in the situation that calls for one.</summary>
public sealed class PowerupContextualFtueData
{
    [Key("pf")] public bool IsFtue;
    [Key("to")] public bool WithTrayOpen;
    /// <summary>Seconds for which the die waits, so that the hint is seen first; 0 for none.</summary>
    [Key("hdd")] public int HideDiceDuration;
    /// <summary>The player's pawns that the power-up could move, the best one first.</summary>
    [Key("pp")] public List<int> PlayerPawnId = [];
    /// <summary>The opponent's pawns that the power-up could catch. The pawn nudge names their seat.</summary>
    [Key("op")] public List<int> OpponentPawnId = [];
}

/// <summary>A pawn that shows an emotion, to draw the eye to it.</summary>
public sealed class PowerupPawnNudgeData
{
    [Key("em")] public string Emotion = "";
    [Key("pidx")] public int PlayerIndex = -1;
    [Key("p")] public int PawnId = -1;

    public bool IsValid => Emotion is "sk" or "sc" or "hp" && PlayerIndex >= 0 && PawnId >= 0;
}
