using SkiaSharp;
using Vantor;

namespace Duzu;

/// <summary>What a ladder's own bundle says: the ladder's name.</summary>
public sealed class LadderSaleAssetConfig : LocalizeFeatureAsset
{
    /// <summary>The token of the ladder's name.</summary>
    public string title = "";
}

/// <summary>A ladder's own name and pictures, from a bundle that may be newer than this version of the game.</summary>
public sealed record LadderTheme(string Title, SKImage? Scene, SKImage? Rail)
{
    private const string Type = "laddersale";

    /// <param name="onLoaded">Called once the ladder's own look is loaded, at once if it is already; never for a ladder with the usual look.</param>
    public static void Load(LadderSaleAbstract ladder, Action<LadderTheme> onLoaded)
    {
        if (ladder.ladderSaleConfigData.theme is not { bundle.Length: > 0 } theme) return;
        AssetBundleRequestController.Instance.RequestAsset<LadderSaleAssetConfig>(new() { name = theme.bundle, type = Type, version = theme.version }, config =>
        {
            var bundle = AssetBundleManager.getAssetBundle(theme.bundle);
            onLoaded(new(config.title, bundle?.Picture("scene"), bundle?.Picture("rail")));
        }, initializeLocalization: true);
    }
}
