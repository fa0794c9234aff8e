namespace Duzu;

/// <summary>A localised message on its way from one feature to another.</summary>
public sealed record TWLanguageLocalisedMsg(string Token, IReadOnlyDictionary<string, string>? Args = null);

/// <summary>Localised texts on labels. What has a token follows the language.</summary>
public static class TWLanguageSupport
{
    public static void SetLocaleKey(this Label label, string key, IReadOnlyDictionary<string, string>? argsMap = null) => label.UpdateTokenAndRefresh(key, argsMap);

    public static void UpdateTokenAndRefresh(this Label label, string token, IReadOnlyDictionary<string, string>? argsMap = null) =>
        (label.GetComponent<TokenText>() ?? label.AddComponent<TokenText>()).Set(token, argsMap);

    /// <summary>Shows a text as it stands.</summary>
    public static void UpdateTextAndRefresh(this Label label, string text)
    {
        label.GetComponent<TokenText>()?.Set("", null);
        label.RightToLeft = Texts.RunsLeft(text);
        label.Text = text;
    }

    /// <summary>Changes what shows now; the next change of the language shows the token's text again.</summary>
    public static void ReplaceRenderedText(this Label label, string oldValue, string newValue)
    {
        if (oldValue.Length > 0) label.Text = label.Text.Replace(oldValue, newValue, StringComparison.Ordinal);
    }

    public static void UpdateAlpha(this Label label, float alpha) => label.Color = label.Color.WithAlpha((byte)(alpha * 255));
}
