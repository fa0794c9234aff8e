using Vantor;

namespace Duzu;

/// <summary>
/// Hands out single assets of bundles, at once or when the bundle has come. Scene objects that use a bundle keep it
/// loaded until the last of them lets go.
/// </summary>
public sealed class AssetBundleRequestController : AbstractController<AssetBundleRequestController>, IAssetBundleRequestController
{
    protected override bool BelongsToDevice => true;

    private sealed record Waiting(uint Version, Action<Bundle> Ready, Action? GivenUp);

    private readonly Dictionary<string, List<Waiting>> m_callbacksByBundle = [];
    private readonly Dictionary<string, HashSet<SceneObject>> m_ownersByBundle = [];
    private readonly HashSet<string> m_localisationInitialised = [];

    protected override void Initialize() => Follow(AssetController.Instance.m_OnAssetDownloaded, OnAssetDownloaded);

    /// <summary>
    /// Hands over the bundle's first record of the class <typeparamref name="T"/>; when the version is less than 0, the game's own record of the
    /// bundle's name.
    /// </summary>
    /// <param name="initializeLocalization">Whether the game also takes the texts that the record brings, once while the bundle is loaded.</param>
    public void RequestAsset<T>(AssetBundleDetails details, Action<T> onAssetReady, bool initializeLocalization = false) where T : class, new()
    {
        if (details.version >= 0) EnsureBundle(details, DownloadPriority.OWNED, false, bundle => Take(bundle.Record<T>()));
        else if (Resources.Exists(details.name, ".json")) Take(Records.Read<T>(Resources.ReadText(details.name, ".json")));

        void Take(T? record)
        {
            if (initializeLocalization && record is IBringsTexts texts && m_localisationInitialised.Add(details.name)) texts.Initialize();
            Deliver(record, onAssetReady);
        }
    }

    /// <param name="owner">The component whose object uses the bundle until <see cref="ReleaseOwner(Component)"/>. Once that object is destroyed,
    /// nothing is handed over.</param>
    /// <param name="allowStaleVersion">Whether an older version will do while the one asked for is fetched.</param>
    public void RequestAsset<T>(AssetBundleDetails details, string assetName, Component? owner, Action<T> onAssetReady, bool allowStaleVersion = false)
        where T : class
    {
        if (assetName.Length == 0 || details.version < 0) return;
        var user = owner.OrNull()?.Object;
        if (user != null) RegisterOwner(user, details.name);
        EnsureBundle(details, DownloadPriority.OWNED, allowStaleVersion, bundle =>
        {
            if (user is not { IsDestroyed: true }) Deliver(bundle.Asset<T>(assetName), onAssetReady);
        });
    }

    private void RegisterOwner(SceneObject owner, string bundleName)
    {
        if (!m_ownersByBundle.TryGetValue(bundleName, out var owners)) m_ownersByBundle[bundleName] = owners = [];
        owners.Add(owner);
    }

    /// <param name="crc">The file's checksum; 0 when it isn't known.</param>
    /// <param name="givenUp">Called when the bundle can't be fetched. It may still come later.</param>
    public void DownloadBundle(AssetBundleDetails details, Action onBundleReady, DownloadPriority priority, uint crc = 0, Action? givenUp = null)
    {
        if (details.version < 0) onBundleReady();
        else EnsureBundle(details, priority, false, _ => onBundleReady(), crc, givenUp);
    }

    private static void Deliver<T>(T? asset, Action<T> onAssetReady) where T : class
    {
        if (asset != null) onAssetReady(asset);
    }

    /// <summary>Hands over a bundle now or when it has come.</summary>
    internal void EnsureBundle(AssetBundleDetails details, DownloadPriority priority, bool allowStaleVersion, Action<Bundle> ready, uint crc = 0,
        Action? givenUp = null)
    {
        var version = (uint)Math.Max(details.version, 0);
        var bundle = AssetBundleManager.getAssetBundle(details.name, details.type, version, crc, priority);
        if (bundle != null && (allowStaleVersion || AssetBundleManager.IsVersionDownloaded(details.name, version)))
        {
            ready(bundle);
            return;
        }
        if (!m_callbacksByBundle.TryGetValue(details.name, out var list)) m_callbacksByBundle[details.name] = list = [];
        list.Add(new(version, ready, givenUp));
    }

    private void OnAssetDownloaded(AssetBundleWrapper wrapper)
    {
        if (wrapper.GetAssetBundle() is { } bundle) DispatchCallbacks(wrapper.BundleName, wrapper.LoadedVersion, bundle);
        else if (m_callbacksByBundle.TryGetValue(wrapper.BundleName, out var list))
            foreach (var givenUp in list.Select(waiting => waiting.GivenUp).OfType<Action>().ToArray()) Log.Guard(givenUp);
    }

    private void DispatchCallbacks(string bundleName, uint version, Bundle bundle)
    {
        if (!m_callbacksByBundle.Remove(bundleName, out var list)) return;
        var later = list.FindAll(waiting => waiting.Version > version);
        if (later.Count > 0) m_callbacksByBundle[bundleName] = later;
        foreach (var waiting in list.Except(later)) Log.Guard(() => waiting.Ready(bundle));
    }

    public void ReleaseOwner(Component owner) => ReleaseOwner(owner.Object);

    public void ReleaseOwner(SceneObject owner)
    {
        foreach (var (name, owners) in m_ownersByBundle.ToArray())
        {
            if (!owners.Remove(owner) || owners.Count > 0) continue;
            m_ownersByBundle.Remove(name);
            UnloadBundleFromMemory(name);
        }
    }

    public void UnloadBundleFromMemory(string bundleName)
    {
        m_localisationInitialised.Remove(bundleName);
        AssetBundleManager.UnloadFromMemory(bundleName);
    }

    public void DeleteBundleFromDisk(string bundleName)
    {
        UnloadBundleFromMemory(bundleName);
        AssetBundleManager.DeleteFromDisk(bundleName);
    }

    public bool IsAssetAvailable(AssetBundleDetails details) =>
        details.version < 0 ? Resources.Exists(details.name, ".json") : AssetBundleManager.IsBundleInMemory(details.name);

    /// <summary>Whether the bundle is in memory or on the disk, so that nothing has to be fetched.</summary>
    public bool IsBundleDownloaded(AssetBundleDetails details) =>
        IsAssetAvailable(details) || AssetBundleManager.IsBundleOnDisk(details.name, (uint)Math.Max(details.version, 0));
}

/// <summary>A bundle's record that brings texts; <see cref="Initialize"/> adds them to the game's own.</summary>
public interface IBringsTexts
{
    void Initialize();
}
