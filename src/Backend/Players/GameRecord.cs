namespace Duzu.Backend.Players;

/// <summary>How a player has fared: games by rule and type, wins by type, and wins in a row.</summary>
public sealed class GameRecord
{
    public Dictionary<int, Dictionary<int, int>> rules = [];
    public Dictionary<int, int> won = [];
    public int streak, bestStreak;

    public void Add(GameResult result)
    {
        var (rule, type) = ((int)result.Rule, (int)result.Type);
        if (!rules.TryGetValue(rule, out var played)) rules[rule] = played = [];
        played[type] = played.GetValueOrDefault(type) + 1;
        if (result.Won) won[type] = won.GetValueOrDefault(type) + 1;
        streak = result.Won ? streak + 1 : 0;
        bestStreak = Math.Max(bestStreak, streak);
    }
}
