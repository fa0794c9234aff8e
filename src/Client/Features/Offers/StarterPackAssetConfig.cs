/*
 * Maps the id of a starter pack's looks to the bundle with its background, and keeps that map as a
 * versioned configuration. StarterPackController looks the background up when it makes an offer,
 * and again through the callback given to the base, so either may come first.
 */
namespace Duzu;

public sealed class StarterPackAsset
{
    public string assetPackId = "";
    /// <summary>The bundle with the background.</summary>
    public DlcAsset bgAsset = new();
}

/// <summary>The looks of starter packs.</summary>
public sealed class StarterPackAssetConfig
{
    public StarterPackAsset[] starterPackAssets = [];

    /// <summary>
    /// Null when no pack has the id; of several with the same id, the first counts.
    /// </summary>
    public DlcAsset? GetBgDlcAssetData(string assetPackId) => Array.Find(starterPackAssets, pack => pack.assetPackId == assetPackId)?.bgAsset;
}

public sealed class StarterPackAssetConfignHandler : AbstractScriptableObjConfigurationHandler<StarterPackAssetConfig>
{
    private static StarterPackAssetConfignHandler? instance_;

    private StarterPackAssetConfignHandler() : base("starterpackassetconfig", PackedConfigurationVersions.StarterPackAssetConfig,
        static () => StarterPackController.NullableInstance?.SetBackground())
    { }
    public static StarterPackAssetConfignHandler CreateSingleTon() => instance_ ??= new();

    public override string LastLoadedVersion() => DuzuCache.CurrentStarterPackAssetConfigVersion.Value;
    public override void UpdateCurrentLoadedVersion(string newVersion) => DuzuCache.CurrentStarterPackAssetConfigVersion.Value = newVersion;
}
