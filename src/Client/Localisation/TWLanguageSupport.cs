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
        label.RightToLeft = Texts.RightToLeft;
        label.Text = text;
    }

    public static void UpdateAlpha(this Label label, float alpha) => label.Color = label.Color.WithAlpha((byte)(alpha * 255));
}
