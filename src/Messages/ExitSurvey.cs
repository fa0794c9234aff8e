namespace Duzu;

/// <summary>The survey's part of the extended login.</summary>
public sealed class GameExitSurveyAnswer
{
    public bool featureActive;
    /// <summary>The survey, only for devices that have another version.</summary>
    public GameExitSurveyConfigData? data;
}

/// <summary>What new players are asked when they leave a game.</summary>
public sealed class GameExitSurveyConfigData
{
    /// <summary>The two situations: before and after the player's first roll.</summary>
    public const string WithoutDiceRoll = "withoutDiceRoll", AfterDiceRoll = "afterDiceRoll";
    private const string English = "en";

    public string version = "";
    /// <summary>The ids of the options in each situation, in their order. Nobody is asked when there are none.</summary>
    public Dictionary<string, List<string>> optionIds = [];
    /// <summary>The tokens of the options.</summary>
    public Dictionary<string, string> options = [];
    /// <summary>The options' texts, by language and token.</summary>
    public Dictionary<string, Dictionary<string, string>> localizations = [];

    public bool IsValid => version.Length > 0 && localizations.TryGetValue(English, out var texts)
        && new[] { WithoutDiceRoll, AfterDiceRoll }.All(situation => optionIds.TryGetValue(situation, out var ids) && ids.Distinct().Count() == ids.Count
            && ids.All(id => HasText(id, texts)));

    private bool HasText(string id, Dictionary<string, string> texts) =>
        id.Length > 0 && options.GetValueOrDefault(id) is { Length: > 0 } token && !string.IsNullOrWhiteSpace(texts.GetValueOrDefault(token));
}
