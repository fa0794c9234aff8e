namespace Duzu;

public enum DependencyResolverState { None, QueuedForResolve, Resolved }

/// <summary>The look of something that the server has announced: a bundle that is handed over once, now or when it has come.</summary>
public sealed class NonInventoryAB(string type, string name, uint version, uint crc)
{
    private Action<Bundle>? OnResolve;

    public DependencyResolverState State { get; private set; }

    public void Resolve(Action<Bundle> resolve)
    {
        if (State != DependencyResolverState.None || name.Length == 0) return;
        (State, OnResolve) = (DependencyResolverState.QueuedForResolve, resolve);
        AssetBundleManager.getAssetBundle(name, type, version, crc, DownloadPriority.OWNED);
        CheckAndResolve();
        if (OnResolve != null) AssetController.Instance.m_OnAssetDownloaded += OnABLoad;
    }

    private void OnABLoad(AssetBundleWrapper wrapper)
    {
        if (wrapper.BundleName == name) CheckAndResolve();
    }

    private void CheckAndResolve()
    {
        if (OnResolve is not { } resolve || !AssetBundleManager.IsVersionDownloaded(name, version) || AssetBundleManager.getAssetBundle(name) is not { } bundle) return;
        State = DependencyResolverState.Resolved;
        Cleanup();
        resolve(bundle);
    }

    /// <summary>Something else is shown by now: whoever asked hears nothing.</summary>
    public void Cleanup()
    {
        OnResolve = null;
        if (AssetController.NullableInstance is { } assets) assets.m_OnAssetDownloaded -= OnABLoad;
    }
}
