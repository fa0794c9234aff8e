namespace Duzu;

/// <summary>Configurations that ship with the game and can be replaced by a newer file.</summary>
public enum ConfigType
{
    BASECONFIG, DICECONFIG, FRAMECONFIG, EMOJICONFIG, EMOJIPACKCONFIG, STORECONFIG, GIFTCONFIG, CHESTCONFIG, BOARDCONFIG,
    BOOSTER_ASSETCONFIG, FAKENAME_INGOLD_CONFIG, PAWN, TRAIL,
}

/// <summary>The versions that the server wants, as the login's answer gives them.</summary>
public sealed class ServerConfigVersions
{
    public string baseConfigurationVersion = "", diceConfigurationVersion = "", frameConfigurationVersion = "", storeConfigurationVersion = "",
        emojiConfigurationVersion = "", emojiPackConfigurationVersion = "", giftConfigurationVersion = "", chestConfigurationVersion = "",
        boardConfigurationVersion = "", boosterAssetConfigVersion = "", fakeNameInGoldConfigVersion = "", pawnConfigurationVersion = "",
        starterPackAssetConfigVersion = "", trailConfigurationVersion = "";
}
