using Vantor;

namespace Duzu;

/// <summary>The bundles of one feature, with a callback for each of those who wait for them.</summary>
public abstract class AssetBundleController<T> : AbstractController<T> where T : AssetBundleController<T>, new()
{
    private readonly Dictionary<string, Dictionary<object, Action>> callbacks_ = [];

    protected override void Initialize() => AssetController.Instance.m_OnAssetDownloaded += OnAssetDownloaded;

    public override void Reset()
    {
        AssetController.Instance.m_OnAssetDownloaded -= OnAssetDownloaded;
        base.Reset();
    }

    /// <summary>Called after every arrival of the bundle. A caller's first callback stays.</summary>
    protected void AddCallback(object caller, Action callback, AssetBundleDetails abd)
    {
        if (!callbacks_.TryGetValue(abd.name, out var callers)) callbacks_[abd.name] = callers = [];
        callers.TryAdd(caller, callback);
    }

    /// <summary>The loaded bundle; null after asking for it.</summary>
    protected Bundle? GetAssetBundle(AssetBundleDetails abd) => abd.version < 0 ? null : AssetBundleManager.getAssetBundle(abd, DownloadPriority.OWNED);
    protected void CheckAndDownload(AssetBundleDetails abd) => GetAssetBundle(abd);
    protected bool IsAssetDownloaded(AssetBundleDetails abd) => abd.version < 0 || AssetBundleManager.IsBundleInMemory(abd.name);

    private void OnAssetDownloaded(AssetBundleWrapper wrapper)
    {
        foreach (var callback in callbacks_.GetValueOrDefault(wrapper.BundleName)?.Values.ToArray() ?? []) Log.Guard(callback);
    }
}
