namespace Duzu;

/// <summary>Rows of a feature: the configurations that are its own.</summary>
internal sealed record Configurations(Func<ConfigurationController, IEnumerable<TypedConfiguration>> Of);

/// <summary>One that keeps its version itself.</summary>
/// <param name="Preload">The one in use is read when the game starts.</param>
/// <param name="Update">The server has said which versions there are.</param>
public sealed record ConfigurationHandler(Action Preload, Action<ServerConfigVersions> Update)
{
    public static ConfigurationHandler Of<T>(Func<AbstractAwsScriptableObjHandler<T>> handler, Func<ServerConfigVersions, string> version)
        where T : class, new() => new(() => handler().PreloadConfiguration(), versions =>
        {
            var newer = version(versions);
            // What is no version is refused; the others are still fetched.
            if (newer.Length > 0 && newer != handler().LastLoadedVersion()) Log.Guard(() => handler().DownloadAndLoadAssetConfig(newer));
        });
}

public sealed record OnConfiguration(Action<ConfigType> Loaded);
/// <summary>Everything that is sold is known by now.</summary>
public sealed record OnProducts(Action Complete);

/// <summary>One kind of configuration record: its names, its versions, and its file.</summary>
internal abstract class TypedConfiguration(ConfigType type, string serverName, string name, string packedVersion,
    CacheValue<string> version)
{
    public ConfigType Type => type;
    public string ServerName => serverName;
    public string Name => name;
    public string PackedVersion => packedVersion;
    public abstract bool IsLoaded { get; }
    /// <summary>What logs call it.</summary>
    public string Label { get => field ?? Name; init; }
    /// <summary>The payments wait for it when it is being fetched.</summary>
    public bool HasProducts { get; init; }

    /// <summary>A newer one has been fetched.</summary>
    public Action? Arrived { get; init; }

    /// <summary>The version in use, also after a restart.</summary>
    public string CurrentVersion { get => version.Value; set => version.Value = value; }

    public string PathOf(string version) => ConfigurationController.PathOf(name, version);

    public abstract void LoadPacked();
    protected abstract bool Take(Bundle bundle);

    /// <summary>False when the file is missing or can't be read; then it is gone, so that it can be fetched again.</summary>
    public bool LoadFromDownloadedFile(string version)
    {
        var path = PathOf(version);
        TWLogger.Log($"ConfigurationController: Trying to load {Label} from downloaded assets: {path}");
        if (!File.Exists(path))
        {
            TWLogger.Log($"ConfigurationController: {Label}: file not found: {path}");
            if (type == ConfigType.BOARDCONFIG) TW.StatsController.CountV2("debug", 1, "config_debug", "file_not_found", name, version, packedVersion);
            return false;
        }
        try
        {
            if (!Take(new Bundle(name, File.ReadAllBytes(path)))) throw new InvalidDataException("Failed to load asset from bundle!");
        }
        catch (Exception exception)
        {
            TWLogger.LogException(new InvalidDataException($"ConfigurationController: {Label}: {version} {exception.Message}", exception));
            SafeFile.Delete(path);
            return false;
        }
        var old = CurrentVersion;
        if (old != version && old != packedVersion && old.Length > 0) SafeFile.Delete(PathOf(old));
        CurrentVersion = version;
        return true;
    }
}

/// <param name="take">Puts the record to use.</param>
internal sealed class TypedConfiguration<T>(ConfigType type, string serverName, string name, string packedVersion,
    CacheValue<string> version, Action<T, bool> take) : TypedConfiguration(type, serverName, name, packedVersion, version) where T : class, new()
{
    private bool isLoaded_;
    public override bool IsLoaded => isLoaded_;

    public override void LoadPacked()
    {
        try { Use(ConfigurationController.Packed<T>($"{PackedVersion}/{Name}"), true); }
        catch (Exception exception) { TWLogger.LogException(new InvalidDataException($"{Name} load failed for packed version {PackedVersion}", exception)); }
    }

    protected override bool Take(Bundle bundle)
    {
        if (bundle.Record<T>(Name + ".asset") is not { } record) return false;
        Use(record, false);
        return true;
    }

    private void Use(T record, bool packed)
    {
        take(record, packed);
        isLoaded_ = true;
    }
}
