using System.Numerics;
using Duzu;
using Engine;

namespace Gallery;

/// <summary>Finds panels that don't fit into the window, things that don't fit into their panel, and whatever lies on something else.</summary>
public static class PanelRoom
{
    private const float Near = 2;

    /// <summary>Two of them are long, one runs from the right.</summary>
    public static readonly Languages[] Languages = [Duzu.Languages.ENGLISH, Duzu.Languages.GERMAN, Duzu.Languages.FRENCH, Duzu.Languages.ARABIC];

    /// <param name="views">The beginning of their paths.</param>
    public static IEnumerable<string> Faults(Vector2 window, string views, params Languages[] languages)
    {
        foreach (var (stage, name, view) in EachView.Show(window, views))
        {
            // Much comes one after the other.
            stage.Advance(5);
            foreach (var language in languages)
            {
                LanguageManager.Instance.ChangeLanguage(language);
                stage.Advance(.5);
                if (!view.Exists()) break;
                foreach (var fault in view.GetComponentsInChildren<FoldingColumn>(false).SelectMany(panel => Faults(panel.Object)).Concat(Clashes.In(view)))
                    yield return $"{name} {language}: {fault}";
            }
        }
    }

    private static IEnumerable<string> Faults(SceneObject panel)
    {
        // Some widgets are nothing but a panel.
        var (room, box) = ((panel.Parent ?? panel).Frame.WorldBounds, panel.Frame.WorldBounds);
        var unit = box.Height / panel.Frame.Height;
        foreach (var item in panel.Children.Where(c => c.ActiveSelf).Prepend(panel))
        {
            var place = item.Frame.WorldBounds;
            if ((place.Top - room.Top) / unit is var above and > Near) yield return $"{item.Name} stands {above:0} above the window";
            if ((room.Y - place.Y) / unit is var below and > Near) yield return $"{item.Name} stands {below:0} below the window";
            if (!item.Frame.IsFree && (box.Y - place.Y) / unit is var outside and > Near) yield return $"{item.Name} reaches {outside:0} out of the panel";
        }
    }
}
