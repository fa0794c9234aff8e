namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the base configuration.</summary>
    public static string CurrentBaseConfigurationVersion
    {
        get => currentBaseConfigurationVersion_.Value;
        set => currentBaseConfigurationVersion_.Value = value;
    }
    private static readonly CacheValue<string> currentBaseConfigurationVersion_ = Text("duzu:current_base_config_version",
        PackedConfigurationVersions.BaseConfiguration, When.Changed);

    /// <summary>Version of the store configuration.</summary>
    public static string CurrentStoreConfigurationVersion
    {
        get => currentStoreConfigurationVersion_.Value;
        set => currentStoreConfigurationVersion_.Value = value;
    }
    private static readonly CacheValue<string> currentStoreConfigurationVersion_ = Text("duzu:current_store_config_version",
        PackedConfigurationVersions.StoreConfiguration, When.Changed);

    /// <summary>Version of the dice configuration.</summary>
    public static string CurrentDiceConfigurationVersion
    {
        get => currentDiceConfigurationVersion_.Value;
        set => currentDiceConfigurationVersion_.Value = value;
    }
    private static readonly CacheValue<string> currentDiceConfigurationVersion_ = Text("duzu:current_dice_config_version",
        PackedConfigurationVersions.DiceConfiguration, When.Changed);

    /// <summary>Version of the frame configuration.</summary>
    public static string CurrentFrameConfigurationVersion
    {
        get => currentFrameConfigurationVersion_.Value;
        set => currentFrameConfigurationVersion_.Value = value;
    }
    private static readonly CacheValue<string> currentFrameConfigurationVersion_ = Text("duzu:current_frame_config_version",
        PackedConfigurationVersions.FrameConfiguration, When.Changed);

    /// <summary>Version of the emoji configuration.</summary>
    public static string CurrentEmojiConfigurationVersion
    {
        get => currentEmojiConfigurationVersion_.Value;
        set => currentEmojiConfigurationVersion_.Value = value;
    }
    private static readonly CacheValue<string> currentEmojiConfigurationVersion_ = Text("duzu:current_emoji_config_version",
        PackedConfigurationVersions.EmojiConfiguration, When.Changed);

    /// <summary>Version of the emoji-pack configuration.</summary>
    public static string CurrentEmojiPackConfigurationVersion
    {
        get => currentEmojiPackConfigurationVersion_.Value;
        set => currentEmojiPackConfigurationVersion_.Value = value;
    }
    private static readonly CacheValue<string> currentEmojiPackConfigurationVersion_ = Text("duzu:current_emoji_pack_config_version",
        PackedConfigurationVersions.EmojiPackConfiguration, When.Changed);

    /// <summary>Version of the gift configuration.</summary>
    public static string CurrentGiftConfigurationVersion
    {
        get => currentGiftConfigurationVersion_.Value;
        set => currentGiftConfigurationVersion_.Value = value;
    }
    private static readonly CacheValue<string> currentGiftConfigurationVersion_ = Text("duzu:current_gift_config_version",
        PackedConfigurationVersions.GiftConfiguration, When.Changed);

    /// <summary>Version of the board configuration.</summary>
    public static string CurrentBoardConfigurationVersion
    {
        get => currentBoardConfigurationVersion_.Value;
        set => currentBoardConfigurationVersion_.Value = value;
    }
    private static readonly CacheValue<string> currentBoardConfigurationVersion_ = Text("duzu:current_board_config_version",
        PackedConfigurationVersions.BoardConfiguration, When.Changed);

    /// <summary>Version of the booster asset configuration.</summary>
    public static string CurrentBoosterAssetConfigVersion
    {
        get => currentBoosterAssetConfigVersion_.Value;
        set => currentBoosterAssetConfigVersion_.Value = value;
    }
    private static readonly CacheValue<string> currentBoosterAssetConfigVersion_ = Text("duzu:current_booster_config_version",
        PackedConfigurationVersions.BoosterAssetConfig, When.Changed);

    /// <summary>Version of the fake gold-name configuration.</summary>
    public static string CurrentFakeNameInGoldConfigVersion
    {
        get => currentFakeNameInGoldConfigVersion_.Value;
        set => currentFakeNameInGoldConfigVersion_.Value = value;
    }
    private static readonly CacheValue<string> currentFakeNameInGoldConfigVersion_ = Text("duzu:current_fakename_ingold_config_version",
        PackedConfigurationVersions.FakeNameInGold, When.Changed);

    /// <summary>Version of the pawn-skin configuration.</summary>
    public static string CurrentPawnConfigurationVersion
    {
        get => currentPawnConfigurationVersion_.Value;
        set => currentPawnConfigurationVersion_.Value = value;
    }
    private static readonly CacheValue<string> currentPawnConfigurationVersion_ = Text("duzu:current_pawn_configuration_version",
        PackedConfigurationVersions.PawnSkin, When.Changed);

    /// <summary>Developer's game server address override.</summary>
    public static string DevServerAddress { get => devServerAddress_.Value; set => devServerAddress_.Value = value; }
    private static readonly CacheValue<string> devServerAddress_ = Text("tw:t:devServerAddress");
}
