namespace Duzu;

/// <summary>How far a player has come within their level.</summary>
public readonly record struct LevelProgress(int Level, long Gained, long Needed)
{
    public static LevelProgress Of(long xp)
    {
        var levels = PlayerLevelsConfig.Shipped;
        var level = levels.GetLevelForXp(xp);
        var from = Math.Max(0, levels.GetMinXpForLevel(level));
        // The last level has no next one: it is full.
        return levels.GetMinXpForLevel(level + 1) is var next and > 0 ? new(level, xp - from, next - from) : new(level, 1, 1);
    }

    /// <summary>Whether the player has the last level.</summary>
    public bool IsHighest => Gained >= Needed;

    public float Part => Math.Clamp((float)Gained / Math.Max(1, Needed), 0, 1);

    /// <summary>Writes "620 / 1,000 XP", or that there is nothing more to reach.</summary>
    public void ShowOn(Label label)
    {
        if (IsHighest) label.UpdateTokenAndRefresh("CC_MAX_LEVEL_TOKEN");
        else label.UpdateTokenAndRefresh("XP_PLAYER_POPUP", Args);
    }

    /// <summary>For texts that say "620 / 1,000".</summary>
    private Dictionary<string, string> Args => new() { ["START"] = Utils.GetLocaleNumber(Gained), ["ENDS"] = Utils.GetLocaleNumber(Needed) };
}
