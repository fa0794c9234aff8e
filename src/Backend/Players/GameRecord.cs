using Engine;

namespace Duzu.Backend.Players;

/// <summary>How a player has fared, kept in the player's state: games by rule and type, wins by type, and wins in a row.</summary>
public static class GameRecord
{
    private const string Key = "games";

    public static void Add(JSONNode state, GameResult result)
    {
        if (!state[Key].IsObject) state[Key] = JSONNode.Object();
        var record = state[Key];
        Count(Part(Part(record, "rules"), $"{(int)result.Rule}"), result.Type);
        if (result.Won) Count(Part(record, "won"), result.Type);
        record["streak"] = result.Won ? record["streak"].Int + 1 : 0;
        record["bestStreak"] = Math.Max(record["bestStreak"].Int, record["streak"].Int);
    }

    private static JSONNode Part(JSONNode record, string key)
    {
        if (!record[key].IsObject) record[key] = JSONNode.Object();
        return record[key];
    }

    private static void Count(JSONNode counts, GameType type)
    {
        var key = ((int)type).ToString();
        counts[key] = counts[key].Int + 1;
    }

    public static JSONNode PlayedByRule(Player player) => Map(player, "rules");
    public static JSONNode WonByType(Player player) => Map(player, "won");
    private static JSONNode Map(Player player, string what) => player.State[Key][what] is { IsObject: true } map ? map : JSONNode.Object();

    /// <summary>As other players see it.</summary>
    public static JSONNode Profile(Player player)
    {
        var profile = JSONNode.Object();
        profile["gamesPlayed"] = player.GamesPlayed;
        profile["gamesWon"] = player.GamesWon;
        profile["winStreak"] = player.State[Key]["streak"].Int;
        profile["maxWinStreak"] = player.State[Key]["bestStreak"].Int;
        return profile;
    }
}
