using SkiaSharp;
using Vantor;

namespace Duzu;

/// <summary>The texts of a season, which came later than this version of the game.</summary>
public sealed class TokkaraPassAssetConfig : LocalizeFeatureAsset;

// Each season has its own scene and texts. They are fetched when it's known, and until then it looks like any other.
public sealed partial class TokkaraPassController
{
    private const string AnyScene = "Art/season-scene";

    private TokkaraPassThemeData? theme_;
    private SKImage? scene_;

    public bool IsAssetDownloaded => scene_ != null;

    /// <summary>A season with a diamond pass may have looks of its own.</summary>
    private TokkaraPassThemeData? getTheme() => TokkaraPassData is { isDiamondFeatureActive: true, diamondTheme: { } diamond } ? diamond : TokkaraPassData?.theme;

    /// <summary>A text.</summary>
    public string SeasonTitle => getTheme() is { } theme && TWLanguageManager.Instance.ContainsToken(theme.themeName) ? theme.themeName : "SEASON_PASS";

    public void ShowScene(Picture place) => (place.Art, place.Image) = (scene_ == null ? AnyScene : "", scene_);

    private void LoadAssetBundleAssets()
    {
        if (getTheme() is not { version: > 0 } theme || theme_ is { } known && (known.assetBundleName, known.version) == (theme.assetBundleName, theme.version) && IsAssetDownloaded) return;
        (theme_, scene_) = (theme, null);
        // Whoever asks first says what it must be like.
        AssetBundleManager.getAssetBundle(theme.assetBundleName, AssetBundleType.TOKKARAPASS, theme.version, theme.crc, DownloadPriority.OWNED);
        var bundle = new AssetBundleDetails { name = theme.assetBundleName, type = AssetBundleType.TOKKARAPASS, version = (int)theme.version };
        AssetBundleRequestController.Instance.RequestAsset<TokkaraPassAssetConfig>(bundle, _ =>
        {
            // Another season may have begun meanwhile.
            if (theme != theme_) return;
            scene_ = AssetBundleManager.getAssetBundle(theme.assetBundleName)?.Picture("scene");
            Log.Tell(OnProgressPointsUpdate);
        }, initializeLocalization: true);
    }
}
