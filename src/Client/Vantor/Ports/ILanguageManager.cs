using Duzu;

namespace Vantor.ExposedInterface;

/// <summary>How the live-ops library gets its texts into the game's languages.</summary>
public interface ILanguageManager
{
    /// <param name="language">The name of a language; any other adds nothing.</param>
    void AddLocalizationForLanguage(IEnumerable<LocalizationInfo> localization, string language);
    string GetText(string key, bool skipProcess);
}
