using System.Collections.Concurrent;
using Duzu.Art;

namespace Duzu;

/// <summary>
/// The loaded bundles by name. A request answers with what is loaded now and fetches the version asked for when it isn't
/// there; <see cref="AssetController.OnAssetDownloaded"/> hears of its arrival. Version 0 is what ships with the game.
/// </summary>
public static partial class AssetBundleManager
{
    /// <summary>The bundles that were asked for, by name. Other threads read it, too: pictures are made ready beside the game.</summary>
    private static readonly ConcurrentDictionary<string, AssetBundleWrapper> dictAssetBundleRefs = [];

    public static Bundle? getAssetBundle(string assetBundleName) => Find(assetBundleName)?.GetAssetBundle();
    /// <summary>Whether this version of a bundle, or a newer one, is loaded.</summary>
    public static bool IsVersionDownloaded(string assetBundleName, uint version) => (Find(assetBundleName)?.LoadedVersion ?? 0) >= version;
    public static bool IsBundleInMemory(string assetBundleName) => Find(assetBundleName)?.IsLoadedInMemory ?? false;
    /// <summary>Whether a bundle was asked for, and there is no version of it yet.</summary>
    public static bool IsOnItsWay(string assetBundleName) => Find(assetBundleName) is { IsLoadedInMemory: false, HasFailed: false, MaxVersion: > 0 };
    public static bool IsBundleOnDisk(string assetBundleName, uint version) =>
        assetBundleName.Length > 0 && DownloadManager.Bundles.Has(assetBundleName, version);

    private static AssetBundleWrapper? Find(string name) => dictAssetBundleRefs.GetValueOrDefault(name);

    private static DownloadPriority getDefaultPriority(string type) => type switch
    {
        AssetBundleType.EVENT => DownloadPriority.OWNED,
        AssetBundleType.THEMEBUNDLE => DownloadPriority.SYNC,
        _ => DownloadPriority.NONE,
    };

    public static Bundle? getAssetBundle(string name, string type, uint version, uint crc, bool forceInstantDownload = false) =>
        getAssetBundle(name, type, version, crc, getDefaultPriority(type), false, forceInstantDownload);

    /// <param name="onlyDownload">Whether the bundle is only fetched, and not loaded.</param>
    public static Bundle? getAssetBundle(string name, string type, uint version, uint crc, DownloadPriority priority, bool onlyDownload = false,
        bool forceInstantDownload = false)
    {
        if (string.IsNullOrEmpty(name)) return null;
        if (Find(name) is { } wrapper) wrapper.AddNewVersion(version, crc);
        else dictAssetBundleRefs[name] = wrapper = new(name, type, version, crc);
        if (!wrapper.IsDownloaded()) startDownload(wrapper, priority, onlyDownload, forceInstantDownload);
        return wrapper.GetAssetBundle();
    }

    private static void startDownload(AssetBundleWrapper wrapper, DownloadPriority priority, bool onlyDownload, bool forceInstantDownload)
    {
        var wanted = wrapper.GetDownloadParams();
        if (IsAssetBundlePacked(wanted.BundleName, wanted.Version))
        {
            if (!onlyDownload) OpenPacked(wanted);
            return;
        }
        DownloadManager.Instance.Enqueue(Request(wanted, priority == DownloadPriority.SYNC ? DownloadPriority.OWNED : priority, onlyDownload),
            forceInstantDownload);
    }

    private static DownloadRequest Request(AssetBundleParams wanted, DownloadPriority priority, bool onlyDownload)
    {
        var request = DownloadManager.CreateDownloadRequest();
        (request.Priority, request.Retries, request.DownloadOnly) = (priority, 2, onlyDownload);
        request.SetAssetBundleInfo(wanted, OnComplete);
        request.OnFailure = _ => { if (Find(wanted.BundleName) is { } wrapper && wrapper.GiveUp()) AssetController.Instance.OnAssetDownloaded(wrapper); };
        return request;
    }

    /// <summary>Opens a bundle that ships with the game. Its pictures are among the game's own, so there is nothing to wait for.</summary>
    private static void OpenPacked(AssetBundleParams wanted)
    {
        if (Pictures.Named(wanted.BundleName) == null)
        {
            TWLogger.Log($"AssetBundleManager::loading streaming asset failed{wanted.BundleName}");
            return;
        }
        storeAssetBundle(wanted, new Bundle(wanted.BundleName, asset => Pictures.Named(asset) ?? Pictures.Named(wanted.BundleName)));
    }

    private static void OnComplete(DownloadRequest request, Bundle? bundle)
    {
        var arrived = request.AssetBundleInfo!;
        if (bundle != null) storeAssetBundle(arrived, bundle);
        // The queue takes two versions of a bundle for the same download: the newer may have been asked for meanwhile.
        if (Find(arrived.BundleName) is { } wrapper && wrapper.MaxVersion > arrived.Version)
            startDownload(wrapper, request.Priority, request.DownloadOnly, false);
    }

    private static void storeAssetBundle(AssetBundleParams stored, Bundle bundle)
    {
        // It may have been released while it was on its way.
        if (Find(stored.BundleName) is not { } wrapper)
        {
            bundle.Unload();
            return;
        }
        wrapper.AddBundle(stored.Version, stored.Crc, bundle);
        wrapper.ClearAssetBundle();
        AssetController.Instance.OnAssetDownloaded(wrapper);
    }

    public static void UnloadFromMemory(string assetBundleName)
    {
        if (dictAssetBundleRefs.TryRemove(assetBundleName, out var wrapper)) wrapper.UnloadFromMemory();
    }

    public static void DeleteFromDisk(string assetBundleName)
    {
        if (assetBundleName.Length == 0) return;
        try { DownloadManager.Bundles.Delete(assetBundleName); }
        catch (IOException exception) { TWLogger.LogException(exception); }
    }

    /// <summary>Forgets all bundles, as if the process had just started; for tests.</summary>
    internal static void Forget()
    {
        dictAssetBundleRefs.Clear();
        Pictures.Forget();
    }

    /// <summary>Whether this version of a bundle ships with the game.</summary>
    private static bool IsAssetBundlePacked(string bundleName, uint version) =>
        !string.IsNullOrEmpty(bundleName) && (version == 0 || PackedAssetBundles.GetValueOrDefault(bundleName.ToLowerInvariant()) == version);
    private static readonly Dictionary<string, uint> PackedAssetBundles = new() { ["emojigoofy"] = 4, ["brickodiceinventoryimg"] = 0, ["brickodice"] = 0 };
}
