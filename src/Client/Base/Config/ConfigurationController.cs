namespace Duzu;

/// <summary>
/// All configurations that the game ships with and the server can replace: typed records, each loaded from its newest file
/// or from the copy that ships, and JSON documents that belong to features. It lives as long as the process.
/// </summary>
public sealed partial class ConfigurationController : AbstractController<ConfigurationController>
{
    protected override bool BelongsToDevice => true;

    private static readonly Dictionary<ConfigType, Action> onConfigLoad_ = [];
    private readonly ITypedConfiguration[] typed_;
    private bool configPreloaded_;
    /// <summary>The number of configurations with products that are still being fetched.</summary>
    private int pendingPaymentConfigs_;

    public BaseConfiguration BaseConfiguration { get { Ensure(field); return field; } private set; } = null!;

    public ConfigurationController() => typed_ =
    [
        new TypedConfiguration<BaseConfiguration>(ConfigType.BASECONFIG, "baseconfiguration", "BaseConfiguration",
            PackedConfigurationVersions.BaseConfiguration, DuzuCache.CurrentBaseConfigurationVersion,
            (record, _) => { BaseConfiguration = record; OverrideServer(); }),
        .. FeatureList.Rows<Configurations>().SelectMany(rows => rows.Of(this)),
    ];

    private ITypedConfiguration? Find(ConfigType type) => Array.Find(typed_, config => config.Type == type);

    // A view of the gallery, or a test, asks before the game has started.
    private void Ensure(object? record)
    {
        if (record == null) PreloadConfigurations();
    }

    internal static T Packed<T>(string path) where T : class, new() => Records.Read<T>(Resources.ReadText("Configurations/" + path, ".json"));

    /// <summary>Leads a developer's game to the server that they have chosen, in place of the usual one.</summary>
    internal void OverrideServer()
    {
        if (ConstantsDuzu.DEVELOPMENT_MODE != "dev" || string.IsNullOrEmpty(DuzuCache.DevServerAddress)) return;
        var configuration = BaseConfiguration;
        configuration.StateServerAddress = configuration.StateServerAddressFallback = configuration.PaymentServerAddress =
            configuration.StatsServerAddress = configuration.SecureStatsServerAddress = DuzuCache.DevServerAddress;
    }

    public ServerConfigVersions ServerVersions { get; private set; } = new();

    protected override void Initialize() => Follow(PlayerSession.Ended, m_configsInMemory.Clear);

    /// <summary>Loads all that is needed before login, once in a process.</summary>
    public void PreloadConfigurations()
    {
        if (configPreloaded_) return;
        configPreloaded_ = true;
        TWLogger.Log("ConfigurationController: PreloadConfigurations");
        foreach (var config in typed_) LoadConfiguration(config.Type, true);
        foreach (var handler in FeatureList.Rows<ConfigurationHandler>()) handler.Preload();
        TellProducts();
        TWLogger.Log("ConfigurationController: PreloadConfigurations end");
    }

    public void LoadConfiguration(ConfigType type, string version) => LoadConfiguration(type, version, false);
    public void LoadConfiguration(ConfigType type, bool forced) => LoadConfiguration(type, "", forced);

    /// <param name="version">The version; empty for the one in use.</param>
    /// <param name="forced">Whether the version is loaded even when it is the one in use.</param>
    public void LoadConfiguration(ConfigType type, string? version, bool forced)
    {
        TWLogger.Log($"LoadConfiguration: Config {type}  version {version}  forced {forced}");
        var (config, current) = (Find(type), GetCurrentConfigVersion(type));
        var wanted = string.IsNullOrEmpty(version) ? current : version;
        if (!forced && wanted == current)
        {
            TWLogger.Log("LoadConfiguration: Config  is current version");
            return;
        }
        if (wanted.Length == 0)
        {
            TWLogger.LogException($"LoadConfiguration: Config Version is empty{type}");
            return;
        }
        // Without its file the version in use is forgotten, so that the next login fetches it again.
        if (string.IsNullOrEmpty(version) && IsPackedConfigUpdated(type)
            || config?.LoadConfigurationFromDownloadedFile(wanted) == false && (wanted == current || !config.IsLoaded))
            Log.Guard(() => config!.LoadConfigurationFromPackedFile());
        OnConfigLoad(type);
    }

    public string GetCurrentConfigVersion(ConfigType type) => Find(type)?.LastLoadedVersion() ?? "";
    public bool IsPackedConfigUpdated(ConfigType type) => Find(type)?.IsPacked == true;

    public void SetServerConfigVersions(ServerConfigVersions versions) => ServerVersions = versions;

    /// <summary>Fetches what the server has in another version. Called after every login.</summary>
    public void CheckAndDownloadConfigurations(ServerConfigVersions versions)
    {
        pendingPaymentConfigs_ = 0;
        CheckAndDownloadConfiguration(ConfigType.BASECONFIG, versions.baseConfigurationVersion);
        CheckAndDownloadConfiguration(ConfigType.DICECONFIG, versions.diceConfigurationVersion);
        CheckAndDownloadConfiguration(ConfigType.BOARDCONFIG, versions.boardConfigurationVersion);
        CheckAndDownloadConfiguration(ConfigType.FRAMECONFIG, versions.frameConfigurationVersion);
        CheckAndDownloadConfiguration(ConfigType.EMOJICONFIG, versions.emojiConfigurationVersion);
        CheckAndDownloadConfiguration(ConfigType.EMOJIPACKCONFIG, versions.emojiPackConfigurationVersion);
        CheckAndDownloadConfiguration(ConfigType.STORECONFIG, versions.storeConfigurationVersion);
        CheckAndDownloadConfiguration(ConfigType.GIFTCONFIG, versions.giftConfigurationVersion);
        CheckAndDownloadConfiguration(ConfigType.BOOSTER_ASSETCONFIG, versions.boosterAssetConfigVersion);
        CheckAndDownloadConfiguration(ConfigType.FAKENAME_INGOLD_CONFIG, versions.fakeNameInGoldConfigVersion);
    }

    public void CheckAndDownloadConfiguration(ConfigType type, string? version)
    {
        if (!int.TryParse(version, out _) || Find(type) is not { } config || config.LastLoadedVersion() == version) return;
        if (config.HasProducts) pendingPaymentConfigs_++;
        var request = DownloadManager.CreateDownloadRequest();
        request.Url = config.GetAwsConfigPath(version);
        request.FileDestination = config.PathOf(version);
        request.Priority = type == ConfigType.BASECONFIG ? DownloadPriority.FIRSTGAME : DownloadPriority.CONFIG;
        request.OnSuccess = OnConfigDownloadSuccess;
        request.OnFailure = OnConfigDownloadFailure;
        request.SetConfigInfo(type, version);
        DownloadManager.Instance.Enqueue(request);
    }

    public void OnConfigDownloadSuccess(DownloadRequest request)
    {
        var (version, type) = request.ConfigDownloadInfo!;
        LoadConfiguration(type, version);
        if (Find(type)!.HasProducts) pendingPaymentConfigs_--;
        Find(type)!.Arrived?.Invoke();
    }

    public void OnConfigDownloadFailure(DownloadRequest request)
    {
        // The products of the others need wait no longer.
        if (Find(request.ConfigDownloadInfo!.Type)!.HasProducts && --pendingPaymentConfigs_ <= 0) TellProducts();
    }

    /// <summary>Calls back after every load of a configuration of this type.</summary>
    public void RegisterCallbackForConfigLoad(ConfigType type, Action callback) => onConfigLoad_[type] = onConfigLoad_.GetValueOrDefault(type) + callback;

    public void UnRegisterCallbackForConfigLoad(ConfigType type, Action callback)
    {
        if (onConfigLoad_.GetValueOrDefault(type) - callback is { } rest) onConfigLoad_[type] = rest;
        else onConfigLoad_.Remove(type);
    }

    public void OnConfigLoad(ConfigType type)
    {
        foreach (var row in FeatureList.Rows<OnConfiguration>()) row.Loaded(type);
        Log.Tell(onConfigLoad_.GetValueOrDefault(type));
    }

    /// <summary>Tells that no configuration with products is on its way any more.</summary>
    private static void TellProducts()
    {
        foreach (var row in FeatureList.Rows<OnProducts>()) row.Complete();
    }
}
