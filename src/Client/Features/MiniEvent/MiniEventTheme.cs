namespace Duzu;

/// <summary>The names of a mini event, which came later than this version of the game.</summary>
public sealed class MiniEventAssetConfig : Vantor.LocalizeFeatureAsset
{
    /// <summary>Tokens of the event's name and story.</summary>
    public string titleToken = "", storyToken = "";
    /// <summary>The names of two pictures: what players gather, and where.</summary>
    public string MiniEventKeyIcon = "key", MainPopupBg = "scene";
}

/// <summary>What a mini event looks like: what the game brings along, until its own is there.</summary>
public sealed class MiniEventTheme() : EventAssets<MiniEventAssetConfig>(static config => [config.MiniEventKeyIcon, config.MainPopupBg])
{
    public string Title => Config?.titleToken ?? "MINI_EVENT_NAME";
    public string Story => Config?.storyToken ?? "";
    /// <summary>Pictures: what players gather, and where.</summary>
    public string Key => ArtOf(Config?.MiniEventKeyIcon ?? "") ?? "Art/mini-games";
    public string Scene => ArtOf(Config?.MainPopupBg ?? "") ?? "Art/backdrop-classic";

    public void Load(MiniEventThemeData theme, Action ready) =>
        Resolve(new() { name = theme.assetBundleName, version = (int)theme.version, type = AssetBundleType.MINIEVENT }, ready, theme.crc);
}
