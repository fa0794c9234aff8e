namespace Duzu;

/// <summary>The quarter of each variant's track, for who lays out or measures it.</summary>
public sealed class TempController : AbstractController<TempController>
{
    public DuzuRuleConfiguration GetRuleConfig(RuleType rule) =>
        GameRulesConfiguration.Packed.Rules.TryGetValue(rule, out var row)
            ? new() { QuadrantLength = row.QuadrantLength, QuadrantStartIdx = row.QuadrantStartIdx }
            : new();
}
