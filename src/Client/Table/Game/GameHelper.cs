namespace Duzu;

public static class GameHelper
{
    /// <summary>The name of a way to play in statistics: "classic", "bolt_2v2".</summary>
    public static string GetModeName(RuleType ruleType, GameType gameType) =>
        ruleType.ToString().ToLowerInvariant() + (gameType == GameType.TYPE_2v2 ? "_2v2" : "");
}
