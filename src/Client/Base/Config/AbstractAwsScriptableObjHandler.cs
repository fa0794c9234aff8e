namespace Duzu;

/// <summary>A configuration record that ships with the game; newer versions are fetched from the content server.</summary>
public abstract class AbstractAwsScriptableObjHandler<T>(ConfigurationHandlerConfig handlerConfig, Action? onLoad)
    : AbstractConfigurationHandler<T>(handlerConfig, onLoad)
    where T : class, new()
{
    protected override T? LoadFromFile(string path) =>
        Ready(new Bundle(HandlerConfig.ConfigName, File.ReadAllBytes(path)).Record<T>(HandlerConfig.AssetName), isPacked: false);

    private T? Ready(T? config, bool isPacked)
    {
        if (config != null) InitConfig(config, isPacked);
        return config;
    }

    /// <summary>Prepares a record that was read. When this throws, the present configuration stays in use.</summary>
    /// <param name="isPacked">Whether the record ships with the game.</param>
    protected virtual void InitConfig(T config, bool isPacked) => (config as IInitializableConfig)?.Init();

    public string GetAwsConfigPath(string version) => $"{ConstantsDuzu.AssetBundleBaseUrl}{ConstantsDuzu.PlatformPath}/configuration/"
        + $"{HandlerConfig.ServerName}/{ConfigurationController.Folder(version)}/{HandlerConfig.ServerName}";

    public bool LoadConfigurationFromPackedFile() => SetConfiguration(
        Ready(ConfigurationController.Packed<T>($"{HandlerConfig.PackedVersion}/{HandlerConfig.ConfigName}"), isPacked: true), HandlerConfig.PackedVersion);

    public override bool LoadConfigurationFromDownloadedFile(string? version) =>
        version == HandlerConfig.PackedVersion ? LoadConfigurationFromPackedFile() : base.LoadConfigurationFromDownloadedFile(version);

    /// <summary>
    /// Loads the version that was used last time, or else the one that ships with the game. <see cref="AbstractConfigurationHandler{T}.OnLoad"/> is
    /// called afterwards in any case.
    /// </summary>
    public void PreloadConfiguration()
    {
        var version = LastLoadedVersion();
        if (version == ConstantsDuzu.NO_CONFIG_VER || !LoadConfigurationFromDownloadedFile(version)) LoadConfigurationFromPackedFile();
        OnLoad?.Invoke();
    }

    /// <param name="onNewConfigLoad">Called when the version is there, also when it can't be read.</param>
    public void DownloadAndLoadAssetConfig(string version, Action? onNewConfigLoad = null)
    {
        if (version != HandlerConfig.PackedVersion)
        {
            DownloadConfig(PathOf(version), GetAwsConfigPath(version), _ =>
            {
                LoadConfigurationFromDownloadedFile(version);
                OnLoad?.Invoke();
                onNewConfigLoad?.Invoke();
            }, failed => Count(failed.ErrorMessage, version));
            return;
        }
        LoadConfigurationFromPackedFile();
        onNewConfigLoad?.Invoke();
    }

    public static void DownloadConfig(string destination, string downloadUrl, Action<DownloadRequest> onSuccess, Action<DownloadRequest> onFailure)
    {
        var request = DownloadManager.CreateDownloadRequest();
        (request.Url, request.FileDestination, request.Priority) = (downloadUrl, destination, DownloadPriority.CONFIG);
        (request.OnSuccess, request.OnFailure) = (onSuccess, onFailure);
        DownloadManager.Instance.Enqueue(request);
    }
}

/// <summary>A handler for records that prepare themselves, and whose version is remembered in the usual way.</summary>
public class BaseAbstractAwsScriptableObjHandler<T>(ConfigurationHandlerConfig handlerConfig, Action? onLoad)
    : AbstractAwsScriptableObjHandler<T>(handlerConfig, onLoad)
    where T : class, IInitializableConfig, new();

/// <summary>A handler for records whose features remember the version themselves, and ask for new ones when they need them.</summary>
public abstract class AbstractScriptableObjConfigurationHandler<T>(string configFileName, string packedFileVersion, Action? onLoad = null)
    : AbstractAwsScriptableObjHandler<T>(new(configFileName, packedFileVersion), onLoad)
    where T : class, new()
{
    public abstract override string LastLoadedVersion();
    public abstract override void UpdateCurrentLoadedVersion(string newVersion);
}
