using Vantor;

namespace Duzu;

/// <summary>A theme that came later than this version of the game: its texts, and what its pictures are called in its bundle.</summary>
public sealed class CollectionEventAssetConfig : LocalizeFeatureAsset
{
    public string CollectableSprite = "token", BannerImage = "scene";
}

/// <summary>What an event looks like and is called. What doesn't ship with the game is fetched; until it's here, moonflowers take its place.</summary>
public sealed class CollectionTheme
{
    private string name_ = "moonflower";

    public string Token { get; private set; } = "Art/collection-moonflower";
    public string Scene { get; private set; } = "Art/collection-scene-moonflower";

    public CollectionTheme(TokkaraPassThemeData theme, Action ready) =>
        new NonInventoryAB(AssetBundleType.COLLECTIONEVENT, theme.assetBundleName, theme.version, theme.crc).Resolve(bundle =>
        {
            if (bundle.Record<CollectionEventAssetConfig>() is not { } config) return;
            config.Initialize();
            (name_, Token, Scene) = (theme.themeName, bundle.ArtPath(config.CollectableSprite) ?? Token, bundle.ArtPath(config.BannerImage) ?? Scene);
            ready();
        });

    /// <summary>Its "TITLE", its "NEWS", the "HINT" at the table.</summary>
    public string TextOf(string part) => $"COLLECTION_{name_}_{part}".ToUpperInvariant();
}
