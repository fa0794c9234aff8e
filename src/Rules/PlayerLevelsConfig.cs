using System.Globalization;

namespace Duzu;

public sealed record LevelInfo(int Level, long Xp);

/// <summary>The experience at which each level begins.</summary>
public sealed class PlayerLevelsConfig
{
    public int Version;
    public Dictionary<int, LevelInfo> LevelInfoMap = [];

    private static readonly Lazy<PlayerLevelsConfig> shipped_ = new(() =>
    {
        var levels = new PlayerLevelsConfig();
        levels.ParseLevelConfigJson(Resources.ReadText("Configurations/player_levels", ".json"));
        return levels;
    });

    /// <summary>The table that comes with the game.</summary>
    public static PlayerLevelsConfig Shipped => shipped_.Value;

    /// <summary>The level that a player with so much experience has. Levels are counted from 1; the first one missing ends the count.</summary>
    public int GetLevelForXp(long xp)
    {
        var level = 0;
        while (LevelInfoMap.TryGetValue(level + 1, out var next) && xp >= next.Xp) level++;
        return level;
    }

    public long GetMinXpForLevel(int level) => LevelInfoMap.TryGetValue(level, out var info) ? info.Xp : -1;

    public void ParseLevelConfigJson(string jsonStr)
    {
        var node = JSONNode.ParseOrNone(jsonStr);
        Version = node["version"].Int;
        foreach (var (key, entry) in node["player_levels"].Entries)
            if (int.TryParse(key, NumberStyles.None, CultureInfo.InvariantCulture, out var level) && level > 0)
                LevelInfoMap[level] = new(level, entry["xp"].Long);
    }
}
