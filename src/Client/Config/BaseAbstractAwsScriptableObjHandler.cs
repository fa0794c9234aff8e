/*
 * Loads a configuration record from the packed copy, from a file downloaded earlier or from the
 * content server. PreloadConfiguration chooses between the first two, while
 * DownloadAndLoadAssetConfig fetches a given version and then loads it from its file. Records from
 * either source pass through Ready first.
 */
namespace Duzu;

/// <summary>A configuration record that ships with the game; newer versions are fetched from the content server.</summary>
public class BaseAbstractAwsScriptableObjHandler<T>(ConfigurationHandlerConfig handlerConfig, Action? onLoad) : AbstractConfigurationHandler<T>(handlerConfig, onLoad)
    where T : class, IInitializableConfig, new()
{
    protected override T? LoadFromFile(string path) => Ready(new Bundle(HandlerConfig.ConfigName, File.ReadAllBytes(path)).Record<T>(HandlerConfig.ConfigName));

    /// <summary>
    /// Init runs before the record is handed on, so users don't meet one that isn't set up. A
    /// missing record stays null.
    /// </summary>
    private static T? Ready(T? config)
    {
        config?.Init();
        return config;
    }

    public bool LoadConfigurationFromPackedFile() =>
        SetConfiguration(Ready(ConfigurationController.Packed<T>($"{HandlerConfig.PackedVersion}/{HandlerConfig.ConfigName}")), HandlerConfig.PackedVersion);

    /// <summary>
    /// The packed version is read from the game's own resources, not from a download, so it is
    /// redirected here.
    /// </summary>
    public override bool LoadConfigurationFromDownloadedFile(string? version) =>
        version == HandlerConfig.PackedVersion ? LoadConfigurationFromPackedFile() : base.LoadConfigurationFromDownloadedFile(version);

    /// <summary>The version of last time, or else the one that ships.</summary>
    public void PreloadConfiguration()
    {
        var version = LastLoadedVersion();
        // The packed copy serves both when no version is remembered and when the remembered one
        // fails to load.
        if (version == ConstantsDuzu.NO_CONFIG_VER || !LoadConfigurationFromDownloadedFile(version)) LoadConfigurationFromPackedFile();
    }

    public void DownloadAndLoadAssetConfig(string version)
    {
        // The version that ships needs no download.
        if (version == HandlerConfig.PackedVersion)
        {
            LoadConfigurationFromPackedFile();
            return;
        }
        var request = DownloadManager.CreateDownloadRequest();
        var name = HandlerConfig.ConfigName;
        request.Url = $"{ConstantsDuzu.AssetBundleBaseUrl}{ConstantsDuzu.PlatformPath}/configuration/{name}/{version}/{name}";
        request.FileDestination = PathOf(version);
        request.Priority = DownloadPriority.CONFIG;
        request.OnSuccess = _ => LoadConfigurationFromDownloadedFile(version);
        // A failure is only counted; no other version is loaded in its place.
        request.OnFailure = failed => Count(failed.ErrorMessage, version);
        DownloadManager.Instance.Enqueue(request);
    }
}
