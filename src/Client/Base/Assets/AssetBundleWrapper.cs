namespace Duzu;

/// <summary>One bundle: the versions heard of, and those that are loaded.</summary>
public sealed class AssetBundleWrapper(string bundleName, string type, uint version, uint crc)
{
    private readonly SortedDictionary<uint, (uint Crc, Bundle? Bundle)> versionDict_ = new() { [version] = (crc, null) };
    private uint loadedBundleVersion_;

    /// <summary>The version of the bundle stored last.</summary>
    public uint LoadedVersion => loadedBundleVersion_;

    /// <summary>Whether the bundle couldn't be fetched: nobody waits for it any more.</summary>
    public bool HasFailed { get; private set; }

    /// <returns>False when the bundle was given up before, or one of its versions is loaded.</returns>
    internal bool GiveUp()
    {
        if (HasFailed || IsLoadedInMemory) return false;
        return HasFailed = true;
    }

    public string BundleName => bundleName;
    public string Type => type;
    /// <summary>The newest version heard of, which is the one wanted.</summary>
    public uint MaxVersion { get; private set; } = version;

    public void AddNewVersion(uint version, uint crc)
    {
        if (version <= MaxVersion) return;
        MaxVersion = version;
        versionDict_[version] = (crc, null);
    }

    public void AddBundle(uint version, uint crc, Bundle bundle)
    {
        if (IsDownloaded()) return;
        versionDict_[version] = (crc, bundle);
        loadedBundleVersion_ = version;
    }

    /// <summary>The bundle stored last, or else the newest that is loaded.</summary>
    public Bundle? GetAssetBundle() =>
        Loaded(loadedBundleVersion_) ?? versionDict_.Values.Reverse().Select(v => v.Bundle).FirstOrDefault(b => b is { IsLoaded: true });

    private Bundle? Loaded(uint version) => versionDict_.TryGetValue(version, out var entry) && entry.Bundle is { IsLoaded: true } bundle ? bundle : null;

    public bool IsDownloaded() => IsVersionLoaded(MaxVersion);
    public bool IsVersionLoaded(uint version) => Loaded(version) != null;
    public bool IsLoadedInMemory => versionDict_.Values.Any(v => v.Bundle is { IsLoaded: true });
    public AssetBundleParams GetDownloadParams() => new(bundleName, MaxVersion, type, versionDict_[MaxVersion].Crc);

    /// <summary>Unloads all versions but the newest and the one stored last.</summary>
    public void ClearAssetBundle()
    {
        foreach (var old in versionDict_.Keys.Where(v => v != MaxVersion && v != loadedBundleVersion_).ToArray())
        {
            versionDict_[old].Bundle?.Unload();
            versionDict_.Remove(old);
        }
    }

    public void UnloadFromMemory()
    {
        foreach (var (_, bundle) in versionDict_.Values) bundle?.Unload();
        versionDict_.Clear();
        loadedBundleVersion_ = 0;
    }
}
