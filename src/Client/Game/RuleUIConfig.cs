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
    public int lvl;
    /// <summary>The red dot shows until that many games were played.</summary>
    public int redDotGame;
    /// <summary>When the rule opens and closes; null when it always is open.</summary>
    public DateTime[]? timeWindow;
    public RuleUIState state;

    public static RuleUIConfig From(JSONNode node) => new()
    {
        lvl = node["uLvl"].Int,
        redDotGame = node["rdc"].Int,
        state = (RuleUIState)node["st"].Int,
        // A window without an end can't be kept.
        timeWindow = node["tw"].Count < 2 ? null : [.. node["tw"].Select(seconds => DateTime.UnixEpoch.AddSeconds(Math.Clamp(seconds.Long, 0, LastSecond)))],
    };
}
