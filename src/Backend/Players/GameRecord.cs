using Engine;

namespace Duzu.Backend.Players;

/// <summary>How a player has fared, kept in the player's state: games and wins by game type, and wins in a row.</summary>
public static class GameRecord
{
    private const string Key = "games";

    public static void Add(JSONNode state, GameResult result)
    {
        if (!state[Key].IsObject) state[Key] = JSONNode.Object();
        var record = state[Key];
        Count(record, "played", result.Type);
        if (result.Won) Count(record, "won", result.Type);
        record["streak"] = result.Won ? record["streak"].Int + 1 : 0;
        record["bestStreak"] = Math.Max(record["bestStreak"].Int, record["streak"].Int);
    }

    private static void Count(JSONNode record, string what, GameType type)
    {
        if (!record[what].IsObject) record[what] = JSONNode.Object();
        var key = ((int)type).ToString();
        record[what][key] = record[what][key].Int + 1;
    }

    public static JSONNode PlayedByType(Player player) => Map(player, "played");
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
