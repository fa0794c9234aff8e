namespace Duzu;

/// <summary>Tells how long a quarter of each variant's track is, and where it starts.</summary>
public sealed class TempController : AbstractController<TempController>
{
    public DuzuRuleConfiguration GetRuleConfig(RuleType rule) =>
        GameRulesConfiguration.Packed.Rules.TryGetValue(rule, out var row)
            ? new() { QuadrantLength = row.QuadrantLength, QuadrantStartIdx = row.QuadrantStartIdx }
            : new();
}
