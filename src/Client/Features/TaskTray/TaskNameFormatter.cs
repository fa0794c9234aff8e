namespace Duzu;

/// <summary>The names of tasks, as servers send them: with a place for the picture of a coin.</summary>
public static class TaskNameFormatter
{
    private const string CoinIconToken = "{coinIcon}", BetAmountToken = "{betAmount}", CoinSpriteTag = "<sprite name=\"coin\">\u00a0";

    /// <summary>Of a name in English and in the player's language the one that the game speaks.</summary>
    public static string Choose(IReadOnlyList<string> names) => names.Count == 0 ? "" : names[Math.Min(GetLanguageIndex(), names.Count - 1)];

    private static int GetLanguageIndex() => LanguageManager.Instance.CurrentLanguage is var language && language != Languages.ENGLISH && UserController.GetCurrentUser()?.Locale == (int)language ? 1 : 0;

    public static void UpdateTextAndRefresh(Label text, string taskName) => text.UpdateTextAndRefresh(taskName.Replace(CoinIconToken, CoinSpriteTag));

    /// <param name="text">Where it's shown.</param>
    /// <param name="token">Of the name.</param>
    /// <param name="arguments">What is put into it.</param>
    /// <param name="minBetAmount">The least bet, if there is one.</param>
    public static void UpdateLocalizedTextAndRefresh(Label text, string token, IReadOnlyDictionary<string, string> arguments, long minBetAmount)
    {
        var name = LanguageManager.Instance.GetText(token, arguments);
        UpdateTextAndRefresh(text, minBetAmount > 0 ? name.Replace(BetAmountToken, Utils.GetLocaleNumber(minBetAmount) + "+") : name);
    }
}
