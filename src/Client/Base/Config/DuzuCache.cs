/*
 * Keeps one version text per configuration under a key of its own, with the version that ships in
 * the package given beside it, and the address of a developer's server. The controller hands the
 * base entry to its typed configuration and compares the last loaded version with the server's
 * after login.
 */
namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>
    /// The login check compares versions as text and fetches on any difference, not just a higher
    /// number: with 12 loaded, a server's 11 is downloaded too.
    /// </summary>
    internal static readonly CacheValue<string> CurrentBaseConfigurationVersion = Text("duzu:current_base_config_version",
        PackedConfigurationVersions.BaseConfiguration, When.Changed);

    internal static readonly CacheValue<string> CurrentStoreConfigurationVersion = Text("duzu:current_store_config_version",
        PackedConfigurationVersions.StoreConfiguration, When.Changed);

    internal static readonly CacheValue<string> CurrentDiceConfigurationVersion = Text("duzu:current_dice_config_version",
        PackedConfigurationVersions.DiceConfiguration, When.Changed);

    internal static readonly CacheValue<string> CurrentFrameConfigurationVersion = Text("duzu:current_frame_config_version",
        PackedConfigurationVersions.FrameConfiguration, When.Changed);

    internal static readonly CacheValue<string> CurrentEmojiConfigurationVersion = Text("duzu:current_emoji_config_version",
        PackedConfigurationVersions.EmojiConfiguration, When.Changed);

    internal static readonly CacheValue<string> CurrentEmojiPackConfigurationVersion = Text("duzu:current_emoji_pack_config_version",
        PackedConfigurationVersions.EmojiPackConfiguration, When.Changed);

    internal static readonly CacheValue<string> CurrentGiftConfigurationVersion = Text("duzu:current_gift_config_version",
        PackedConfigurationVersions.GiftConfiguration, When.Changed);

    internal static readonly CacheValue<string> CurrentBoardConfigurationVersion = Text("duzu:current_board_config_version",
        PackedConfigurationVersions.BoardConfiguration, When.Changed);

    /// <summary>
    /// The key leaves out the "asset" of the field's name, so it can't be derived from that name.
    /// </summary>
    internal static readonly CacheValue<string> CurrentBoosterAssetConfigVersion = Text("duzu:current_booster_config_version",
        PackedConfigurationVersions.BoosterAssetConfig, When.Changed);

    internal static readonly CacheValue<string> CurrentFakeNameInGoldConfigVersion = Text("duzu:current_fakename_ingold_config_version",
        PackedConfigurationVersions.FakeNameInGold, When.Changed);

    /// <summary>
    /// This key ends in "configuration_version", where the others end in "config_version".
    /// </summary>
    internal static readonly CacheValue<string> CurrentPawnConfigurationVersion = Text("duzu:current_pawn_configuration_version",
        PackedConfigurationVersions.PawnSkin, When.Changed);

    /// <summary>The address of the server that a developer's game uses in place of the usual one; empty for the usual one.</summary>
    public static string DevServerAddress { get => devServerAddress_.Value; set => devServerAddress_.Value = value; }
    /// <summary>
    /// Changing this alone redirects nothing: OverrideServer copies it over five addresses of the
    /// base configuration, after that record loads and only in "dev" mode.
    /// </summary>
    private static readonly CacheValue<string> devServerAddress_ = Text("tw:t:devServerAddress");
}
