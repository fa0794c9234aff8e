/*
 * Names the versions of packed configurations as text; TypedConfiguration compares a stored
 * version with its packed one by string equality, so "52" matches "52", but "052" would count as a
 * different version.
 */
namespace Duzu;

/// <summary>Versions of the configurations that ship with the game.</summary>
public static class PackedConfigurationVersions
{
    public const string BaseConfiguration = "1";
    public const string StoreConfiguration = "9";
    public const string DiceConfiguration = "52";
    public const string FrameConfiguration = "44";
    public const string EmojiConfiguration = "5";
    public const string EmojiPackConfiguration = "5";
    public const string GiftConfiguration = "1";
    public const string BoardConfiguration = "1";
    public const string BoosterAssetConfig = "1";
    public const string FakeNameInGold = "1";
    public const string PawnSkin = "1";
    public const string StarterPackAssetConfig = "1";
    public const string TileTrail = "1";
}
