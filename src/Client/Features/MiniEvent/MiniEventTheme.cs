namespace Duzu;

/// <summary>The names of a mini event, which came later than this version of the game.</summary>
public sealed class MiniEventAssetConfig : Vantor.LocalizeFeatureAsset
{
    /// <summary>Texts.</summary>
    public string titleToken = "", storyToken = "";
    /// <summary>Pictures: what players gather, and where.</summary>
    public string MiniEventKeyIcon = "key", MainPopupBg = "scene";
}

/// <summary>What a mini event looks like: what the game brings along, until its own is there.</summary>
public sealed class MiniEventTheme
{
    private string bundle_ = "";
    private MiniEventAssetConfig? config_;
    private NonInventoryAB? resolver_;

    /// <summary>Its own look is there.</summary>
    public bool IsLoaded => config_ != null;
    public string Title => config_?.titleToken ?? "MINI_EVENT_NAME";
    public string Story => config_?.storyToken ?? "";
    /// <summary>Pictures: what players gather, and where.</summary>
    public string Key { get; private set; } = "Art/mini-games";
    public string Scene { get; private set; } = "Art/backdrop-classic";

    public void Load(MiniEventThemeData theme, Action ready)
    {
        var name = $"{theme.assetBundleName} {theme.version}";
        if (theme.assetBundleName.Length == 0 || name == bundle_ && config_ != null) return;
        // Another event may have begun meanwhile.
        resolver_?.Cleanup();
        (bundle_, config_, resolver_) = (name, null, new(AssetBundleType.MINIEVENT, theme.assetBundleName, theme.version, theme.crc));
        resolver_.Resolve(bundle =>
        {
            if (bundle.Record<MiniEventAssetConfig>() is not { } config) return;
            config.Initialize();
            (Key, Scene, config_) = (bundle.ArtPath(config.MiniEventKeyIcon) ?? Key, bundle.ArtPath(config.MainPopupBg) ?? Scene, config);
            ready();
        });
    }
}
