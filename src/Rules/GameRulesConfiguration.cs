namespace Duzu;

/// <summary>The rule table: a row for each variant that can be played.</summary>
public sealed class GameRulesConfiguration
{
    public string Version = "";
    public List<GameRule> RulesList = [];

    private Dictionary<RuleType, GameRule>? rules_;

    public IReadOnlyDictionary<RuleType, GameRule> Rules => rules_ ??= RulesList.ToDictionary(row => row.rule);

    /// <summary>The table that ships with the game. The device, the back end and the tests play by the same one.</summary>
    public static GameRulesConfiguration Packed => packed_.Value;
    private static readonly Lazy<GameRulesConfiguration> packed_ = new(() =>
    {
        var table = Records.Read<GameRulesConfiguration>(Resources.ReadText("Configurations/GameRulesConfiguration", ".json"));
        _ = table.Rules;
        return table;
    });
}
