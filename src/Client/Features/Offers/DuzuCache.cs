namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the starter-pack asset configuration.</summary>
    public static string CurrentStarterPackAssetConfigVersion { get => currentStarterPackAssetConfigVersion_.Value; set => currentStarterPackAssetConfigVersion_.Value = value; }
    private static readonly CacheValue<string> currentStarterPackAssetConfigVersion_ = Text("duzu:current_starterpack_asset_config_version", PackedConfigurationVersions.StarterPackAssetConfig, When.Changed);
}
