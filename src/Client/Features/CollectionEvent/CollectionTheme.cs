using Vantor;

namespace Duzu;

/// <summary>A theme that came later than this version of the game: its texts, and what its pictures are called in its bundle.</summary>
public sealed class CollectionEventAssetConfig : LocalizeFeatureAsset
{
    public string CollectableSprite = "token", BannerImage = "scene";
}

/// <summary>The look and the texts of an event. What doesn't ship with the game is fetched; until it's here, moonflowers take its place.</summary>
public sealed class CollectionTheme : EventAssets<CollectionEventAssetConfig>
{
    private readonly string name_;

    public string Token => ArtOf(Config?.CollectableSprite ?? "") ?? "Art/collection-moonflower";
    public string Scene => ArtOf(Config?.BannerImage ?? "") ?? "Art/collection-scene-moonflower";

    public CollectionTheme(TokkaraPassThemeData theme, Action ready) : base(static config => [config.CollectableSprite, config.BannerImage])
    {
        name_ = theme.themeName;
        Resolve(new() { name = theme.assetBundleName, version = (int)theme.version, type = AssetBundleType.COLLECTIONEVENT }, ready, theme.crc);
    }

    /// <summary>The token of one of the theme's texts: "TITLE", "NEWS", or "HINT" for the table.</summary>
    public string TextOf(string part) => $"COLLECTION_{(AssetBundleLoaded ? name_ : "moonflower")}_{part}".ToUpperInvariant();
}
