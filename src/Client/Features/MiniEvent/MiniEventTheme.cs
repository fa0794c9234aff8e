namespace Duzu;

/// <summary>What a mini event's own bundle says about its texts and pictures.</summary>
public sealed class MiniEventAssetConfig : Vantor.LocalizeFeatureAsset
{
    /// <summary>Tokens of the event's name and story.</summary>
    public string titleToken = "", storyToken = "";
    /// <summary>The names of two pictures: what players gather, and where.</summary>
    public string MiniEventKeyIcon = "key", MainPopupBg = "scene";
}

/// <summary>A mini event's texts and pictures: those that come with the game, until the event's own bundle is loaded.</summary>
public sealed class MiniEventTheme() : EventAssets<MiniEventAssetConfig>(static config => [config.MiniEventKeyIcon, config.MainPopupBg])
{
    public string Title => Config?.titleToken ?? "MINI_EVENT_NAME";
    public string Story => Config?.storyToken ?? "";
    /// <summary>The picture of what players gather.</summary>
    public string Key => ArtOf(Config?.MiniEventKeyIcon ?? "") ?? "Art/mini-games";
    /// <summary>The picture behind the event's popups.</summary>
    public string Scene => ArtOf(Config?.MainPopupBg ?? "") ?? "Art/backdrop-classic";

    public void Load(MiniEventThemeData theme, Action ready) =>
        Resolve(new() { name = theme.assetBundleName, version = (int)theme.version, type = AssetBundleType.MINIEVENT }, ready, theme.crc);
}
