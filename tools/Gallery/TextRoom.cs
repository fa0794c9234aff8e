using System.Numerics;
using Duzu;
using Engine;

namespace Gallery;

/// <summary>Finds texts that are cut off or have become tiny, in any language.</summary>
internal static class TextRoom
{
    private const float Readable = 32;

    /// <param name="views">The beginning of their paths.</param>
    public static IEnumerable<string> Faults(Vector2 window, string views)
    {
        foreach (var (stage, name, view) in EachView.Show(window, views))
            foreach (var language in LanguageTable.All)
            {
                LanguageManager.Instance.ChangeLanguage(language);
                stage.Advance(.5);
                if (!view.Exists()) break;
                foreach (var label in view.GetComponentsInChildren<Label>(false))
                    if (label.Text.Length > 0 && label.Standing is var (size, fits) && (!fits || size < Math.Min(Readable, label.FontSize)))
                        yield return $"{name} {language}: {size:0} of {label.FontSize:0}{(fits ? "" : ", cut")}: {label.Text}";
            }
    }
}
