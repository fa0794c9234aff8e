using System.Text.RegularExpressions;

namespace Duzu;

/// <summary>The names of tasks, as servers send them: with a place for the picture of a coin, and numbers that stay readable in every script.</summary>
public static partial class TaskNameFormatter
{
    private const string CoinIconToken = "{coinIcon}", BetAmountToken = "{betAmount}", CoinSpriteTag = "<sprite name=\"coin\">";
    /// <summary>"{coinIcon}" as the converter for old Hindi fonts writes it.</summary>
    private const string HindiCoinIconToken = "¿coinIconÀ";
    private const string LatinTextFormat = "<font=\"Latin/LATIN\"><material=\"Latin/Materials/LATIN_DEFAULT_SDF\">{0}</material></font>",
        LatinCoinBetFormat = "<font=\"Latin/LATIN\"><material=\"Latin/Materials/LATIN_DEFAULT_SDF\"><sprite name=\"coin\">{0}</material></font>";

    private static readonly string[] ProtectedLiterals = ["2v2"];

    /// <summary>A coin, and right behind it an amount such as 5K+ or 5,000+.</summary>
    [GeneratedRegex(@"(\{coinIcon\}|¿coinIconÀ)([0-9]+(?:[.,\u00a0][0-9]+)*[KkMm]?\+)")] private static partial Regex CoinBetTokenRegex { get; }
    /// <summary>A number that stands alone: no amount, and not that of "2v2".</summary>
    [GeneratedRegex("(?<![A-Za-z0-9,])([0-9]+(?:,[0-9]+)*)(?!v[0-9])(?![A-Za-z0-9.+]|,[0-9])")] private static partial Regex TaskCountRegex { get; }

    /// <summary>Chooses between a name in English and in the player's language, by the language that the game speaks.</summary>
    public static string Choose(IReadOnlyList<string> names) => names.Count == 0 ? "" : names[Math.Min(GetLanguageIndex(), names.Count - 1)];

    private static int GetLanguageIndex() =>
        LanguageManager.Instance.CurrentLanguage is var language && language != Languages.ENGLISH && UserController.GetCurrentUser()?.Locale == (int)language
            ? 1
            : 0;

    /// <param name="text">The label that shows the name.</param>
    /// <param name="token">The name of the text.</param>
    /// <param name="arguments">What is put into it.</param>
    /// <param name="minBetAmount">The least bet, if there is one.</param>
    public static void UpdateLocalizedTextAndRefresh(Label text, string token, IReadOnlyDictionary<string, string> arguments, long minBetAmount) =>
        UpdateTextAndRefresh(text, GetLocalizedName(token, arguments, minBetAmount));

    /// <summary>The name in the player's language, still with the place for the coin.</summary>
    public static string GetLocalizedName(string token, IReadOnlyDictionary<string, string> arguments, long minBetAmount)
    {
        var name = LanguageManager.Instance.GetText(token, arguments);
        return minBetAmount > 0
            ? name.Replace(BetAmountToken, Utils.GetLocaleNumber(minBetAmount, compressToK: true, maxDecimalPoints: 1, spaceForCompression: false) + "+")
            : name;
    }

    public static void UpdateTextAndRefresh(Label text, string taskName)
    {
        if (LanguageManager.Instance.CurrentLanguage == Languages.ARABIC) text.UpdateTextAndRefresh(taskName.Replace(CoinIconToken, CoinSpriteTag));
        else
        {
            text.UpdateTextAndRefresh(taskName);
            ReplaceCoinBetAmount(text);
            text.ReplaceRenderedText(CoinIconToken, CoinSpriteTag);
            text.ReplaceRenderedText(HindiCoinIconToken, CoinSpriteTag);
        }
        ProtectLiteralTokens(text);
        ProtectFirstTaskCount(text, taskName);
    }

    private static void ReplaceCoinBetAmount(Label text) =>
        text.Text = CoinBetTokenRegex.Replace(text.Text, static bet => string.Format(null, LatinCoinBetFormat, "\u202f" + bet.Groups[2].Value));

    private static void ProtectLiteralTokens(Label text)
    {
        foreach (var literal in ProtectedLiterals) text.ReplaceRenderedText(literal, string.Format(null, LatinTextFormat, literal));
    }

    /// <summary>Shows the first number in a task's name in the Latin font, so that it stays readable beside letters of another script.</summary>
    private static void ProtectFirstTaskCount(Label text, string taskName)
    {
        if (LanguageManager.Instance.CurrentLanguage is not (Languages.HINDI or Languages.BANGLA or Languages.ARABIC)
            || TaskCountRegex.Match(taskName) is not { Success: true } count)
            return;
        // Numbers within a tag stay as they are.
        var shown = new Regex(@"(?<![=<\/A-Za-z0-9.])(" + count.Groups[1].Value + ")(?!v[0-9])(?![0-9.+]|,[0-9])");
        text.Text = shown.Replace(text.Text, number => string.Format(null, LatinTextFormat, number.Value), 1);
    }
}
