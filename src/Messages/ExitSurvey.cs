namespace Duzu;

/// <summary>What new players are asked when they leave a game.</summary>
public sealed class GameExitSurveyConfigData
{
    /// <summary>Before and after the player's first throw.</summary>
    public const string WithoutDiceRoll = "withoutDiceRoll", AfterDiceRoll = "afterDiceRoll";

    public string version = "";
    /// <summary>The options of each situation, as they stand.</summary>
    public Dictionary<string, List<string>> optionIds = [];
    /// <summary>The texts of the options.</summary>
    public Dictionary<string, string> options = [];

    public bool IsValid => version.Length > 0 && new[] { WithoutDiceRoll, AfterDiceRoll }.All(situation => optionIds.GetValueOrDefault(situation) is { Count: > 0 } ids
        && ids.Distinct().Count() == ids.Count && ids.All(id => id.Length > 0 && options.GetValueOrDefault(id) is { Length: > 0 }));
}
