/*
 * Keeps the versions of two offer configurations in the cache, each as a property over its own
 * CacheValue.
 */
namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the starter-pack asset configuration.</summary>
    public static string CurrentStarterPackAssetConfigVersion { get => currentStarterPackAssetConfigVersion_.Value; set => currentStarterPackAssetConfigVersion_.Value = value; }
    /// <summary>
    /// Starts from the version that is packed with the client.
    /// </summary>
    private static readonly CacheValue<string> currentStarterPackAssetConfigVersion_ = Text("duzu:current_starterpack_asset_config_version", PackedConfigurationVersions.StarterPackAssetConfig, When.Changed);

    /// <summary>Version of the starter-ladder pack configuration.</summary>
    public static string SLPackConfigVersion { get => sLPackConfigVersion_.Value; set => sLPackConfigVersion_.Value = value; }
    /// <summary>
    /// Has no packed version. "SLPackConfig" is also the name under which
    /// StarterLadderPackController loads and saves the configuration.
    /// </summary>
    private static readonly CacheValue<string> sLPackConfigVersion_ = Of("SLPackConfig", Text("tw:t:SLPackConfigVersion", when: When.Filled));
}
