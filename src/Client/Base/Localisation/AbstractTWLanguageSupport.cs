namespace Vantor;

/// <summary>What the live-ops library knows of a localised label.</summary>
public abstract class AbstractTWLanguageSupport : TokenText
{
    public abstract void UpdateTokenAndRefresh(string token, IReadOnlyDictionary<string, string>? argsMap, bool forceSmartCheckForLatin, bool argsTreatment);
    public abstract void UpdateTextAndRefresh(string text);
    public abstract string GetText();
}
