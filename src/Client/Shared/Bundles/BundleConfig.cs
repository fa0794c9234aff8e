namespace Duzu;

/// <summary>All bundles, and how each stands for the player.</summary>
public sealed class BundleConfig
{
    public Dictionary<string, BundlePackData> BundlePacks { get; } = [];
    /// <summary>Seconds until the store shows the next bundle.</summary>
    public float AutoScrollDelay { get; }
    public List<BundlePackMetaData> BundlePacksMeta { get; } = [];
    /// <summary>Bundles in other places than the store, by the place's name.</summary>
    public Dictionary<string, List<BundlePackMetaData>> FeatureBundleMeta { get; } = [];

    public BundleConfig(BundlesConfiguration document)
    {
        if (document.bundles.Count > 0) AutoScrollDelay = document.autoScrollDelay;
        foreach (var pack in document.bundles)
        {
            pack.Items = [.. pack.configItems_];
            if (pack.SelectableItems is { } selection) selection.Options = [.. selection.configOptions_];
            // Without a name of its own nobody could buy it.
            if (pack.PackageId.Length > 0) BundlePacks.TryAdd(pack.PackageId, pack);
        }
    }

    public void Reset()
    {
        BundlePacksMeta.Clear();
        FeatureBundleMeta.Clear();
    }
}

/// <summary>A feature that has bundles of its own for the store.</summary>
public interface IBundleProvider
{
    /// <summary>The feature's bundles by package id; null for none.</summary>
    IReadOnlyDictionary<string, BundlePackData>? GetFeatureBundlePacks();
    IReadOnlyList<BundlePackMetaData>? GetFeatureBundleMetaPacks();
    void OnBundlePurchased(string packageId);
}
