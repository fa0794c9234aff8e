namespace Duzu;

/// <summary>A localised message on its way from one feature to another.</summary>
public sealed record TWLanguageLocalisedMsg(string Token, IReadOnlyDictionary<string, string>? Args = null);

/// <summary>Methods of labels that show localised texts.</summary>
public static class LabelTexts
{
    private static TWLanguageSupport Support(Label label) => label.GetComponent<TWLanguageSupport>() ?? label.AddComponent<TWLanguageSupport>();

    /// <summary>Shows the text of a token, in whatever language is chosen.</summary>
    public static void UpdateTokenAndRefresh(this Label label, string token, IReadOnlyDictionary<string, string>? argsMap = null,
        bool forceSmartCheckForLatin = false, bool argsTreatment = true) =>
        Support(label).UpdateTokenAndRefresh(token, argsMap, forceSmartCheckForLatin, argsTreatment);

    public static void UpdateTokenAndRefresh(this Label label, string token, params (string Name, string Value)[] words) =>
        label.UpdateTokenAndRefresh(token, Texts.Named(words));

    /// <summary>Shows a text as it stands.</summary>
    public static void UpdateTextAndRefresh(this Label label, string text) => Support(label).UpdateTextAndRefresh(text);

    /// <summary>Replaces a part of the shown text, until the label gets its next text.</summary>
    public static void ReplaceRenderedText(this Label label, string old, string now) => label.Text = label.Text.Replace(old, now);

    public static void UpdateAlpha(this Label label, float alpha) => label.Color = label.Color.WithAlpha((byte)(alpha * 255));
}
