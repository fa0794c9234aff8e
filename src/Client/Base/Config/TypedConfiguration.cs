namespace Duzu;

/// <summary>Rows of a feature: the configurations that are its own.</summary>
internal sealed record Configurations(Func<ConfigurationController, IEnumerable<ITypedConfiguration>> Of);

/// <summary>A configuration that keeps its version itself.</summary>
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
/// <summary>A callback for when everything that is sold is known.</summary>
public sealed record OnProducts(Action Complete);

/// <summary>One kind of configuration record, whatever is in it.</summary>
internal interface ITypedConfiguration
{
    ConfigType Type { get; }
    bool IsPacked { get; }
    bool IsLoaded { get; }
    /// <summary>Whether the payments wait for it when it is being fetched.</summary>
    bool HasProducts { get; }
    /// <summary>Called when a newer one has been fetched.</summary>
    Action? Arrived { get; }

    string LastLoadedVersion();
    bool LoadConfigurationFromPackedFile();
    bool LoadConfigurationFromDownloadedFile(string? version);
    string PathOf(string version);
    string GetAwsConfigPath(string version);
}

/// <param name="take">Puts the record to use, and hears whether it ships with the game.</param>
internal sealed class TypedConfiguration<T>(ConfigType type, string serverName, string name, string packedVersion, CacheValue<string> version,
    Action<T, bool> take)
    : AbstractAwsScriptableObjHandler<T>(new(name, packedVersion) { ServerName = serverName, AssetName = name + ".asset" }, null), ITypedConfiguration
    where T : class, new()
{
    public ConfigType Type => type;
    public bool IsPacked => version.Value == packedVersion;
    public bool IsLoaded => Config != null;
    public bool HasProducts { get; init; }
    public Action? Arrived { get; init; }

    public override string LastLoadedVersion() => version.Value;
    public override void UpdateCurrentLoadedVersion(string newVersion) => version.Value = newVersion;
    protected override void InitConfig(T config, bool isPacked) => take(config, isPacked);
    /// <summary>Loads the downloaded file, also of the version that ships: a server may have another one of it.</summary>
    public override bool LoadConfigurationFromDownloadedFile(string? version) => LoadFile(version);

    protected override void CountMissing(string version)
    {
        if (type == ConfigType.BOARDCONFIG) TW.StatsController.CountV2("debug", 1, "config_debug", "file_not_found", name, version, packedVersion);
    }
}
