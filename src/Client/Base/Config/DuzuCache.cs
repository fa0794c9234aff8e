namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the base configuration.</summary>
    internal static readonly CacheValue<string> CurrentBaseConfigurationVersion = Text("duzu:current_base_config_version",
        PackedConfigurationVersions.BaseConfiguration, When.Changed);

    /// <summary>Version of the store configuration.</summary>
    internal static readonly CacheValue<string> CurrentStoreConfigurationVersion = Text("duzu:current_store_config_version",
        PackedConfigurationVersions.StoreConfiguration, When.Changed);

    /// <summary>Version of the dice configuration.</summary>
    internal static readonly CacheValue<string> CurrentDiceConfigurationVersion = Text("duzu:current_dice_config_version",
        PackedConfigurationVersions.DiceConfiguration, When.Changed);

    /// <summary>Version of the frame configuration.</summary>
    internal static readonly CacheValue<string> CurrentFrameConfigurationVersion = Text("duzu:current_frame_config_version",
        PackedConfigurationVersions.FrameConfiguration, When.Changed);

    /// <summary>Version of the emoji configuration.</summary>
    internal static readonly CacheValue<string> CurrentEmojiConfigurationVersion = Text("duzu:current_emoji_config_version",
        PackedConfigurationVersions.EmojiConfiguration, When.Changed);

    /// <summary>Version of the emoji-pack configuration.</summary>
    internal static readonly CacheValue<string> CurrentEmojiPackConfigurationVersion = Text("duzu:current_emoji_pack_config_version",
        PackedConfigurationVersions.EmojiPackConfiguration, When.Changed);

    /// <summary>Version of the gift configuration.</summary>
    internal static readonly CacheValue<string> CurrentGiftConfigurationVersion = Text("duzu:current_gift_config_version",
        PackedConfigurationVersions.GiftConfiguration, When.Changed);

    /// <summary>Version of the board configuration.</summary>
    internal static readonly CacheValue<string> CurrentBoardConfigurationVersion = Text("duzu:current_board_config_version",
        PackedConfigurationVersions.BoardConfiguration, When.Changed);

    /// <summary>Version of the booster asset configuration.</summary>
    internal static readonly CacheValue<string> CurrentBoosterAssetConfigVersion = Text("duzu:current_booster_config_version",
        PackedConfigurationVersions.BoosterAssetConfig, When.Changed);

    /// <summary>Version of the fake gold-name configuration.</summary>
    internal static readonly CacheValue<string> CurrentFakeNameInGoldConfigVersion = Text("duzu:current_fakename_ingold_config_version",
        PackedConfigurationVersions.FakeNameInGold, When.Changed);

    /// <summary>Version of the pawn-skin configuration.</summary>
    internal static readonly CacheValue<string> CurrentPawnConfigurationVersion = Text("duzu:current_pawn_configuration_version",
        PackedConfigurationVersions.PawnSkin, When.Changed);

    /// <summary>Developer's game server address override.</summary>
    public static string DevServerAddress { get => devServerAddress_.Value; set => devServerAddress_.Value = value; }
    private static readonly CacheValue<string> devServerAddress_ = Text("tw:t:devServerAddress");
}
