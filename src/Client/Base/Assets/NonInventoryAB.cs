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
        AssetBundleRequestController.Instance.EnsureBundle(new() { name = name, type = type, version = (int)version }, DownloadPriority.OWNED, false,
            OnABLoad, crc);
    }

    private void OnABLoad(Bundle bundle)
    {
        if (OnResolve is not { } resolve) return;
        State = DependencyResolverState.Resolved;
        Cleanup();
        resolve(bundle);
    }

    /// <summary>Ends the request: something else is shown by now.</summary>
    public void Cleanup() => OnResolve = null;
}
