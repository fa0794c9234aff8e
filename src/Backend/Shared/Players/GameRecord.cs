namespace Duzu.Backend.Players;

/// <summary>How a player has fared: games by rule and type, wins by size, and wins in a row.</summary>
public sealed class GameRecord
{
    public Dictionary<int, Dictionary<int, int>> rules = [];
    public Dictionary<int, int> won = [];
    public int streak, bestStreak;
    /// <summary>The games that the player didn't leave, by type; null as long as nobody has counted them apart.</summary>
    public Dictionary<int, int>? played;

    private Dictionary<int, int> CountAll() =>
        rules.Values.SelectMany(types => types).GroupBy(type => type.Key, type => type.Value).ToDictionary(type => type.Key, games => games.Sum());

    public int Played => (played ?? CountAll()).Values.Sum();
    public int WithFriends => (played ?? CountAll()).GetValueOrDefault((int)GameType.TYPE_PRIVATE);

    public void Add(GameResult result)
    {
        var (rule, type) = ((int)result.Rule, (int)result.Type);
        played ??= CountAll();
        if (result is { HasLeft: false, IsLesson: false }) played[type] = played.GetValueOrDefault(type) + 1;
        if (!rules.TryGetValue(rule, out var all)) rules[rule] = all = [];
        all[type] = all.GetValueOrDefault(type) + 1;
        if (result.Won) won[(int)result.Size] = won.GetValueOrDefault((int)result.Size) + 1;
        streak = result.Won ? streak + 1 : 0;
        bestStreak = Math.Max(bestStreak, streak);
    }
}
