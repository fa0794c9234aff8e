using System.Globalization;

namespace Duzu;

/// <summary>
/// The seasonal look of the loading screen and the lobby. The server names a theme at a login; it is fetched then and shown
/// from the next start of the loading scene on.
/// </summary>
public sealed class ThemeController : AbstractController<ThemeController>
{
    protected override bool BelongsToDevice => true;

    private string currentBundleName = "";
    private uint curBundleVersion;
    private Bundle? ThemeBundle;
    private readonly Dictionary<string, SceneObject?> views_ = [];

    /// <summary>Told when a theme is ready, and themed places take its look. At <see cref="OnRemoveTheme"/> they give it back.</summary>
    public News OnThemeReady { get; } = new();
    public News OnRemoveTheme { get; } = new();

    public bool ThemeEnabled => ThemeBundle != null;

    protected override void Initialize() => SoundManager.ThemeMusic = () => NullableInstance?.GetAudioBG();

    /// <summary>Loads the theme each time the loading scene starts, before it shows: the lobby never changes under the player's eyes.</summary>
    public void PreloadCurrentTheme()
    {
        resetForFreshLoad();
        LoadCurrentTheme();
    }

    private void resetForFreshLoad()
    {
        OnRemoveTheme.Tell();
        (ThemeBundle, currentBundleName, curBundleVersion) = (null, "", 0);
        views_.Clear();
    }

    private void LoadCurrentTheme()
    {
        if (DuzuCache.CurrentTheme.Split('_') is not [{ Length: > 0 } name, var version]
            || !uint.TryParse(version, NumberStyles.None, CultureInfo.InvariantCulture, out var number))
            return;
        if (DownloadManager.Bundles.Open(name, number) is not { } bundle) return;
        (ThemeBundle, currentBundleName, curBundleVersion) = (bundle, name, number);
        OnThemeReady.Tell();
    }

    internal void OnExtendedDataReceived(UserGetExtendedResponse answer)
    {
        if (answer.dataNode["themeData"].As(Records.Read<ThemeData>) is not { Enabled: true } theme)
        {
            DuzuCache.CurrentTheme = "";
            return;
        }
        if (theme.ThemeBundleName == currentBundleName && theme.ThemeVersion == curBundleVersion) return;
        DuzuCache.CurrentTheme = $"{theme.ThemeBundleName}_{theme.ThemeVersion}";
        AssetBundleManager.getAssetBundle(theme.ThemeBundleName, AssetBundleType.THEMEBUNDLE, theme.ThemeVersion, 0,
            DownloadPriority.SUPPORT, onlyDownload: true);
    }

    /// <summary>What the theme has for a place; null when it leaves that as it is.</summary>
    public ThemeAsset? GetAssetFromBundle(ThemeAssetType type, ThemeAssetId id) =>
        ThemeBundle?.Record<ThemeAsset>($"{currentBundleName}_{type}_{id}");

    public string? GetArt(ThemeAsset asset) => ThemeBundle?.ArtPath(asset.AssetSprite);
    public SkiaSharp.SKImage? GetPicture(ThemeAsset asset) => ThemeBundle?.Picture(asset.AssetSprite);

    /// <summary>The template of a themed view, for the object pool.</summary>
    public SceneObject? GetView(ThemeAsset asset)
    {
        var name = asset.AssetCanvasObject;
        if (!views_.TryGetValue(name, out var view)) views_[name] = view = ThemeBundle?.Text(name) is { } text ? Views.Read(text, name) : null;
        return view;
    }

    /// <summary>The recipe of the lobby's music.</summary>
    public string? GetAudioBG() => GetAssetFromBundle(ThemeAssetType.BGAudio, ThemeAssetId.BGAudio) is { } music ? ThemeBundle?.Text(music.audioName) : null;
}

public sealed class ThemeFeature : Feature
{
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => ThemeController.Instance.OnExtendedDataReceived(answer);
}
