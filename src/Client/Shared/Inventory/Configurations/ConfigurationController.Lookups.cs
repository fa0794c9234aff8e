namespace Duzu;

// Records that only ship with the game, and what other features look up.
public sealed partial class ConfigurationController
{
    private Dictionary<string, Dictionary<string, string>>? overrideConfig_;
    public PlayerLevelsConfig LevelConfiguration => PlayerLevelsConfig.Shipped;
    public PowerupsConfiguration PowerupsConfiguration => field ??= Packed<PowerupsConfiguration>("PowerupsConfiguration");
    public ViralConfiguration ViralConfiguration => field ??= Packed<ViralConfiguration>($"{PackedConfigurationVersions.BaseConfiguration}/ViralConfiguration");
    public LuckyChestConfig LuckyChestConfiguration =>
        field ??= Packed<LuckyChestConfig>($"{PackedConfigurationVersions.BaseConfiguration}/LuckyChestConfiguration");
    public AvatarConfiguration AvatarConfiguration =>
        field ??= Packed<AvatarConfiguration>($"{PackedConfigurationVersions.BaseConfiguration}/AvatarConfiguration");

    public bool isLatestConfigAvailable(ConfigType type) => type switch
    {
        ConfigType.PAWN => Pawn.LastLoadedVersion() == ServerVersions.pawnConfigurationVersion,
        ConfigType.DICECONFIG => DuzuCache.CurrentDiceConfigurationVersion.Value == ServerVersions.diceConfigurationVersion,
        _ => false,
    };

    internal void TakeOverrides(JSONNode packs)
    {
        SetOverrideConfig(Maps.Of(packs, Maps.Texts));
        // From what was loaded: the last login may have replaced packs, for this player or for another.
        DiceConfiguration.Initialize();
        FrameConfiguration.Initialize();
        UpdateWithOverrideConfig("dice");
        UpdateWithOverrideConfig("frame");
    }

    /// <summary>Sets which packs are replaced for this player: by kind, from the id of the old pack to that of the new one.</summary>
    public void SetOverrideConfig(Dictionary<string, Dictionary<string, string>>? overrideConfig) => overrideConfig_ = overrideConfig;

    public void UpdateWithOverrideConfig(string assetType)
    {
        if (overrideConfig_?.GetValueOrDefault(assetType) is not { } packs) return;
        if (assetType == "dice") DiceConfiguration.UpdateWithOverridenPack(packs);
        if (assetType == "frame") FrameConfiguration.UpdateWithOverridenPack(packs);
    }
}
