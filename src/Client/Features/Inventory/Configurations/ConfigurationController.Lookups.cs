namespace Duzu;

// Records that only ship with the game, and what other features look up.
public sealed partial class ConfigurationController
{
    private static readonly Dictionary<string, uint> PackedAssetBundles = new() { ["emojigoofy"] = 4, ["brickodiceinventoryimg"] = 0, ["brickodice"] = 0 };

    private Dictionary<string, Dictionary<string, string>>? overrideConfig_;
    public PlayerLevelsConfig LevelConfiguration => PlayerLevelsConfig.Shipped;
    public PowerupsConfiguration PowerupsConfiguration => field ??= Packed<PowerupsConfiguration>("PowerupsConfiguration");
    public ViralConfiguration ViralConfiguration => field ??= Packed<ViralConfiguration>($"{PackedConfigurationVersions.BaseConfiguration}/ViralConfiguration");
    public LuckyChestConfig LuckyChestConfiguration => field ??= Packed<LuckyChestConfig>($"{PackedConfigurationVersions.BaseConfiguration}/LuckyChestConfiguration");
    public AvatarConfiguration AvatarConfiguration => field ??= Packed<AvatarConfiguration>($"{PackedConfigurationVersions.BaseConfiguration}/AvatarConfiguration");

    internal static T Packed<T>(string path) where T : class, new() => Records.Read<T>(Resources.ReadText("Configurations/" + path, ".json"));

    /// <summary>Developers can send a debug build to another server.</summary>
    private void OverrideServer()
    {
        if (ConstantsDuzu.DEVELOPMENT_MODE != "dev" || string.IsNullOrEmpty(DuzuCache.DevServerAddress)) return;
        var configuration = BaseConfiguration;
        configuration.StateServerAddress = configuration.StateServerAddressFallback = configuration.PaymentServerAddress =
            configuration.StatsServerAddress = configuration.SecureStatsServerAddress = DuzuCache.DevServerAddress;
    }

    /// <summary>Packs that another one takes the place of for this player, by kind and id.</summary>
    public void SetOverrideConfig(Dictionary<string, Dictionary<string, string>>? overrideConfig) => overrideConfig_ = overrideConfig;

    public void UpdateWithOverrideConfig(string assetType)
    {
        if (overrideConfig_?.GetValueOrDefault(assetType) is not { } packs) return;
        if (assetType == "dice") DiceConfiguration.UpdateWithOverridenPack(packs);
        if (assetType == "frame") FrameConfiguration.UpdateWithOverridenPack(packs);
    }

    /// <summary>Whether that version of a bundle ships with the game.</summary>
    public bool IsAssetBundlePacked(string bundleName, uint version) =>
        !string.IsNullOrEmpty(bundleName) && (version == 0 || PackedAssetBundles.GetValueOrDefault(bundleName.ToLowerInvariant()) == version);
}
