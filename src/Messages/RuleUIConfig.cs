namespace Duzu;

public enum RuleUIState
{
    NONE = 0,
    /// <summary>Announced, not playable yet.</summary>
    PROMOTION = 1,
    /// <summary>Needs a newer client.</summary>
    UPDATE = 2,
    LIVE = 3,
}

/// <summary>How the server wants the button of one rule.</summary>
public sealed class RuleUIConfig
{
    private static readonly long LastSecond = (long)(DateTime.MaxValue - DateTime.UnixEpoch).TotalSeconds - 1;

    /// <summary>The level that unlocks the rule.</summary>
    [Key("uLvl")] public int lvl;
    /// <summary>How many games have to be played until the red dot goes.</summary>
    [Key("rdc")] public int redDotGame;
    [Key("st")] public RuleUIState state;
    /// <summary>When the rule opens and closes, in seconds since 1970.</summary>
    public long[]? tw;

    /// <summary>When the rule opens and closes; null when it always is open. A window without an end can't be kept.</summary>
    public DateTime[]? timeWindow
    {
        get => field ?? (tw is not [_, _, ..] ? null : [.. tw.Select(seconds => DateTime.UnixEpoch.AddSeconds(Math.Clamp(seconds, 0, LastSecond)))]);
        set;
    }
}
