namespace Duzu;

/// <summary>A feature's row with the configurations that are its own.</summary>
internal sealed record Configurations(Func<ConfigurationController, IEnumerable<ITypedConfiguration>> Of);

/// <summary>A configuration that keeps its version itself.</summary>
/// <param name="Preload">Reads the version in use, when the game starts.</param>
/// <param name="Update">Fetches another version, when the server has said which there are.</param>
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
/// <summary>A feature's row: called when all configurations with products have arrived.</summary>
public sealed record OnProducts(Action Complete);

/// <summary>One kind of configuration record, whatever is in it.</summary>
internal interface ITypedConfiguration
{
    ConfigType Type { get; }
    bool IsPacked { get; }
    bool IsLoaded { get; }
    /// <summary>Whether payments wait while this configuration is being fetched.</summary>
    bool HasProducts { get; }
    /// <summary>Called when another version has been fetched.</summary>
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
    /// <summary>Loads the downloaded file, even of the version that ships with the game: the server's file of that version may differ.</summary>
    public override bool LoadConfigurationFromDownloadedFile(string? version) => LoadFile(version);

    protected override void CountMissing(string version)
    {
        if (type == ConfigType.BOARDCONFIG) TW.StatsController.CountV2("debug", 1, "config_debug", "file_not_found", name, version, packedVersion);
    }
}
