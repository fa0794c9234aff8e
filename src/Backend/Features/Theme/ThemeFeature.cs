/*
 * Puts themeData into the answer of an extended login: an empty object while the content holds no
 * season, otherwise one marked enabled with the season's name and version.
 */
namespace Duzu.Backend.Theme;

/// <summary>Names the theme of the season, when there is one.</summary>
public sealed class ThemeFeature(ContentFiles content) : Feature
{
    private sealed record Season(string Name, uint Version);

    private readonly Content<Season> theme_ = content.Open<Season>("theme");

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        var theme = answer["themeData"] = JSONNode.Object();
        if (theme_.Now is { } season) (theme["Enabled"], theme["ThemeBundleName"], theme["ThemeVersion"]) = (true, season.Name, season.Version);
    }
}
