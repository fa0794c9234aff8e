namespace Duzu;

/// <summary>
/// What of the items' art is here, and what is fetched next; <see cref="m_OnAssetDownloaded"/> tells when more can be shown.
/// </summary>
public sealed partial class AssetController : AbstractController<AssetController>
{
    protected override bool BelongsToDevice => true;

    private const string DiceKind = "dice";

    private static UserModel? User => UserController.GetCurrentUser();
    private static ConfigurationController Configurations => ConfigurationController.Instance;

    /// <summary>Told after every bundle that has come, and when one is given up.</summary>
    public News<AssetBundleWrapper> m_OnAssetDownloaded { get; } = new();

    /// <summary>Ids of a kind that the running quest pays with: they are fetched before the rest. The quest of the week sets it.</summary>
    public Func<string, IReadOnlyCollection<string>> ItemsForQuest { get; set; } = _ => [];

    internal void OnAssetDownloaded(AssetBundleWrapper bundleRef)
    {
        if (AssetBundleType.IsOfItem(bundleRef.Type) && bundleRef.GetAssetBundle() is { } art) Art.Pictures.Add(art);
        m_OnAssetDownloaded.Tell(bundleRef);
    }

    /// <summary>Removes the art of the quests before from the disk: one comes each week.</summary>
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
