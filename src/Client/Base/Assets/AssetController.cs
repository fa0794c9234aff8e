namespace Duzu;

/// <summary>Knows which art of the items is on this device, and fetches the rest; <see cref="m_OnAssetDownloaded"/> tells when more can be shown.</summary>
public sealed partial class AssetController : AbstractController<AssetController>
{
    protected override bool BelongsToDevice => true;

    private const string DiceKind = "dice";

    private static UserModel? User => UserController.GetCurrentUser();
    private static ConfigurationController Configurations => ConfigurationController.Instance;

    /// <summary>Told after every bundle that has come, and when one is given up.</summary>
    public News<AssetBundleWrapper> m_OnAssetDownloaded { get; } = new();

    /// <summary>
    /// Returns the ids of those items of a kind that are rewards of the running quest: their art is fetched first. The quest's feature sets this.
    /// </summary>
    public Func<string, IReadOnlyCollection<string>> ItemsForQuest { get; set; } = _ => [];

    internal void OnAssetDownloaded(AssetBundleWrapper bundleRef)
    {
        if (AssetBundleType.IsOfItem(bundleRef.Type) && bundleRef.GetAssetBundle() is { } art) Art.Pictures.Add(art);
        m_OnAssetDownloaded.Tell(bundleRef);
    }

    /// <summary>Deletes the previous quest's art from the disk: a new quest comes each week.</summary>
    public void DeletePreviousQuests(string currentBundleName)
    {
        var key = "questAssetStored" + DuzuCache.Pid;
        var stored = DuzuCacheReaderWriter.Instance.GetStringFromCache(key);
        if (stored == currentBundleName) return;
        if (stored.Length > 0)
        {
            TW.StatsController.CountV2("debug", 1, "asset_delete", stored);
            AssetBundleManager.DeleteFromDisk(stored);
        }
        DuzuCacheReaderWriter.Instance.SaveStringToCache(key, currentBundleName);
    }

    public Bundle? GetAssetBundle(string bundleName) => AssetBundleManager.getAssetBundle(bundleName);
}
