namespace Duzu;

/// <summary>The games that count, and the points that a win brings: by rule, by kind of table, and by the lowest bet for them.</summary>
public sealed class StreakGameConfigs
{
    [Key("streakPointsConfig")] public Dictionary<int, Dictionary<int, Dictionary<string, int>>> StreakPointsConfig = [];

    public int GetStreakPointsForRuleGameAndBet(RuleType rule, GameType type, long bet)
    {
        var (points, highest) = (0, long.MinValue);
        foreach (var (tier, worth) in StreakPointsConfig.GetValueOrDefault((int)rule)?.GetValueOrDefault((int)type) ?? [])
            if (long.TryParse(tier, out var from) && from <= bet && from > highest) (points, highest) = (worth, from);
        return points;
    }

    public bool IsGameRuleEligible(RuleType rule, GameType type) => StreakPointsConfig.GetValueOrDefault((int)rule)?.ContainsKey((int)type) == true;

    public IEnumerable<RuleType> GetEligibleRules() => StreakPointsConfig.Keys.Select(rule => (RuleType)rule);

    /// <summary>The rule for somebody who only wants to play for the streak.</summary>
    public RuleType GetDefaultRuleType() => GetEligibleRules().FirstOrDefault(RuleType.CLASSIC);
    public GameType GetDefaultGameType() =>
        (GameType)(StreakPointsConfig.GetValueOrDefault((int)GetDefaultRuleType())?.Keys.FirstOrDefault((int)GameType.TYPE_1v1) ?? (int)GameType.TYPE_1v1);
}
