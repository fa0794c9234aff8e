using SkiaSharp;
using Vantor;

namespace Duzu;

/// <summary>The texts of a season that is newer than this version of the game.</summary>
public sealed class TokkaraPassAssetConfig : LocalizeFeatureAsset;

// Each season has its own scene and texts. They are fetched when it's known, and until then it looks like any other.
public sealed partial class TokkaraPassController
{
    private const string AnyScene = "Art/season-scene", AnyMilestone = "Art/season-milestone-";
    /// <summary>The number of pictures that show what a pass would have brought by now: one below tier 20, one below tier 30, and one from there on.</summary>
    private const int Milestones = 3;

    private TokkaraPassThemeData? theme_;
    private SKImage? scene_;
    private SKImage?[] milestoneAssets_ = new SKImage?[Milestones];

    public bool IsAssetDownloaded => scene_ != null;

    /// <summary>The season's look; one with a diamond pass may have its own.</summary>
    private TokkaraPassThemeData? getTheme() =>
        TokkaraPassData is { isDiamondFeatureActive: true, diamondTheme: { } diamond } ? diamond : TokkaraPassData?.theme;

    /// <summary>The name of the text with the season's name.</summary>
    public string SeasonTitle => getTheme() is { } theme && TWLanguageManager.Instance.ContainsToken(theme.themeName) ? theme.themeName : "SEASON_PASS";

    public void ShowScene(Picture place) => (place.Art, place.Image) = (scene_ == null ? AnyScene : "", scene_);

    /// <param name="stage">The number of the picture, from 0 on.</param>
    internal void ShowMilestone(Picture place, int stage) =>
        (place.Art, place.Image) = (milestoneAssets_[stage] == null ? $"{AnyMilestone}{stage}" : "", milestoneAssets_[stage]);

    private void LoadAssetBundleAssets()
    {
        if (getTheme() is not { version: > 0 } theme) return;
        if (theme_ is { } known && (known.assetBundleName, known.version) == (theme.assetBundleName, theme.version) && IsAssetDownloaded)
        {
            // It may have failed the last time.
            FetchNext();
            return;
        }
        (theme_, scene_, milestoneAssets_) = (theme, null, new SKImage?[Milestones]);
        // The first request for a version of a bundle says which checksum it must have.
        AssetBundleManager.getAssetBundle(theme.assetBundleName, AssetBundleType.TOKKARAPASS, theme.version, theme.crc, DownloadPriority.OWNED);
        var bundle = new AssetBundleDetails { name = theme.assetBundleName, type = AssetBundleType.TOKKARAPASS, version = (int)theme.version };
        AssetBundleRequestController.Instance.RequestAsset<TokkaraPassAssetConfig>(bundle, _ =>
        {
            // Another season may have begun meanwhile.
            if (theme != theme_) return;
            var bundle = AssetBundleManager.getAssetBundle(theme.assetBundleName);
            scene_ = bundle?.Picture("scene");
            milestoneAssets_ = [.. Enumerable.Range(0, Milestones).Select(stage => bundle?.Picture($"milestone-{stage}"))];
            OnProgressPointsUpdate.Tell();
            FetchNext();
        }, initializeLocalization: true);
    }

    /// <summary>The season after this one, when the server has told of it already.</summary>
    private KeyValuePair<string, TokkaraPassEvent>? FindNext() =>
        tokkaraPassConfig_?.data is { } seasons && seasons.TryGetValue(TokkaraPassData!.eventId, out var now)
            && seasons.Where(season => season.Value.start_time > now.start_time).OrderBy(season => season.Value.start_time).ToArray() is [var next, ..]
            ? next : null;

    private TokkaraPassThemeData? ThemeOf(TokkaraPassVariant? season) =>
        TokkaraPassData!.isDiamondFeatureActive ? season?.diamondTheme ?? season?.theme : season?.theme;

    /// <summary>The name in a season's look. Servers name a text, which may still have to come with that look, or say it in plain words.</summary>
    private static string NameOf(TokkaraPassThemeData? theme) =>
        LanguageManager.Instance.GetText(theme is { themeName.Length: > 0 }
            ? TWLanguageManager.Instance.KnownOr(theme.themeName, "SEASON_PASS")
            : "SEASON_PASS");

    /// <summary>Fetches the next season's look, so that it's there when that begins.</summary>
    private void FetchNext()
    {
        if (ThemeOf(VariantOf(FindNext()?.Key ?? "")) is { version: > 0 } theme
            && !AssetBundleManager.IsBundleOnDisk(theme.assetBundleName, theme.version))
            AssetBundleManager.getAssetBundle(theme.assetBundleName, AssetBundleType.TOKKARAPASS, theme.version, theme.crc,
                DownloadPriority.ON_DEMAND, onlyDownload: true);
    }
}
