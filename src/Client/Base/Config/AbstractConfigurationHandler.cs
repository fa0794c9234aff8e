namespace Duzu;

/// <summary>A configuration that prepares itself after it was read.</summary>
public interface IInitializableConfig
{
    void Init();
}

public sealed record ConfigurationHandlerConfig(string ConfigName, string PackedVersion = "")
{
    /// <summary>What the content server calls the configuration.</summary>
    public string ServerName { get => field ?? ConfigName; init; }
    /// <summary>What the record is called in its bundle.</summary>
    public string AssetName { get => field ?? ConfigName; init; }
}

/// <summary>
/// Owns one versioned configuration of a feature, and remembers which version it loaded last, so that the next start
/// loads the same. What can't be loaded leaves the present one in place.
/// </summary>
public abstract class AbstractConfigurationHandler<T>(ConfigurationHandlerConfig handlerConfig, Action? onLoad) where T : class
{
    protected ConfigurationHandlerConfig HandlerConfig => handlerConfig;
    protected Action? OnLoad => onLoad;

    /// <summary>The configuration; null until one was loaded.</summary>
    public T? Config { get; private set; }

    public virtual string LastLoadedVersion() => DuzuCacheReaderWriter.Instance.GetStringFromCacheCached(VersionKey, ConstantsDuzu.NO_CONFIG_VER);
    public virtual void UpdateCurrentLoadedVersion(string newVersion) => DuzuCacheReaderWriter.Instance.SaveStringToCacheCached(VersionKey, newVersion);
    private string VersionKey => CacheKeys.CONFIG_VERSION_PREFIX + handlerConfig.ConfigName;

    public string GetConfigurationPath(string version) => $"{handlerConfig.ConfigName}/{ConfigurationController.Folder(version)}/{handlerConfig.ConfigName}";
    /// <summary>The path of the configuration's file below the data folder.</summary>
    public string GetLocalConfigurationPath(string version) => "Configurations/" + GetConfigurationPath(version);
    public string PathOf(string version) => DownloadManager.GeneratePath(GetLocalConfigurationPath(version));

    /// <summary>Reads the file; throws when it can't.</summary>
    protected abstract T? LoadFromFile(string path);

    public virtual bool LoadConfigurationFromDownloadedFile(string? version) => LoadFile(version);

    /// <summary>
    /// Loads a version from its file; false when that is missing or can't be read. A file that can't be read is deleted, so that it's fetched again.
    /// </summary>
    protected bool LoadFile(string? version)
    {
        if (string.IsNullOrEmpty(version)) return false;
        var (path, config) = ("", default(T));
        try
        {
            path = PathOf(version);
            if (!File.Exists(path))
            {
                TWLogger.Log($"Configuration Controller: load config file not found {handlerConfig.ConfigName} {path}");
                CountMissing(version);
                return false;
            }
            config = LoadFromFile(path);
            if (SetConfiguration(config, version)) return true;
        }
        catch (Exception exception)
        {
            Count(exception.Message, version);
            TWLogger.LogException(new InvalidDataException($"Configuration Controller: file error: {handlerConfig.ConfigName} {version} {exception.Message}",
                exception));
        }
        if (config == null && path.Length > 0) SafeFile.Delete(path);
        return false;
    }

    protected virtual void CountMissing(string version) => Count("pathNotFound", version);

    protected bool SetConfiguration(T? config, string version)
    {
        if (config == null) return false;
        Config = config;
        var old = LastLoadedVersion();
        UpdateCurrentLoadedVersion(version);
        if (old != version && old.Length > 0) SafeFile.Delete(PathOf(old));
        onLoad?.Invoke();
        return true;
    }

    protected void Count(string what, string version, string step = "") =>
        TW.StatsController.CountV2("debug", 1, "config_debug", what, handlerConfig.ConfigName, version, LastLoadedVersion() + step);
}
