namespace Duzu;

/// <summary>The pig of some levels of players.</summary>
public sealed class PiggyWalletConfig
{
    public int minLevel, maxLevel;
    /// <summary>The coins it begins with, and those it has room for.</summary>
    public long defaultVal, maxVal;
    /// <summary>What the hammer costs.</summary>
    public long cash;
    /// <summary>The package that breaks it where it's sold for money, with its price in rupees and in dollars.</summary>
    public string pkgId = "";
    public List<string> price = [];
}

/// <summary>Whether prizes feed the pig.</summary>
public sealed class PiggySetting
{
    public bool piggyEnabled;
    /// <summary>Where it was changed.</summary>
    public string piggySwitchSource = "";
}

public sealed class PiggySettingChangeResponse
{
    public bool piggy_turned_on;
}

/// <summary>Breaks the pig that the player sees, with its coins and its price: another device may have broken it already.</summary>
public sealed class BreakPiggy
{
    public long coins, cash;
}

/// <summary>What lay between the shards, and what the next pig begins with.</summary>
public sealed class BrokenPiggy
{
    public long coins, wallet;
}

public sealed partial class WinMeta
{
    /// <summary>What the game has put into the player's piggy bank, and the house beside it.</summary>
    [Key(PacketConstants.FID.PIGGY_USER_CONTRIBUTION)] public long? PiggyUserContribution;
    [Key(PacketConstants.FID.PIGGY_GAME_CONTRIBUTION)] public long? PiggyGameContribution;
    /// <summary>What the high bets of the pig's own kind have added.</summary>
    [Key(PacketConstants.FID.PIGGY_MANDATED_CONTRIBUTION)] public long? PiggyMandatedGameContribution;
}
