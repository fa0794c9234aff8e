namespace Duzu;

/// <summary>The piggy bank for players of certain levels.</summary>
public sealed class PiggyWalletConfig
{
    public int minLevel, maxLevel;
    /// <summary>The coins with which the pig begins, and the most that it holds.</summary>
    public long defaultVal, maxVal;
    /// <summary>The pack that breaks the pig, with its price in rupees and in dollars.</summary>
    public string pkgId = "";
    public List<string> price = [];
}

/// <summary>Whether prizes feed the pig.</summary>
[Choice]
public sealed class PiggySetting
{
    public bool piggyEnabled;
    /// <summary>Where in the game the player changed the setting.</summary>
    public string piggySwitchSource = "";
}

public sealed class PiggySettingChangeResponse : ReceiptGetResponse
{
    /// <summary>When a new pig comes, and since when this one is full, as a login tells it.</summary>
    public long piggy_reset_timer, piggy_time_full;
    public int piggy_timer_level;
    public bool piggy_turned_on;
}

/// <summary>The pig's part of a receipt; as in a login.</summary>
public sealed class PiggyReceipt
{
    public long? piggy_reset_timer, piggy_time_full;
    public int? piggy_timer_level, piggy_break_count;
}

/// <summary>The answer when a purchase has broken the pig: the coins that were in it, and the next pig.</summary>
public sealed class PiggyPurchase
{
    /// <summary>The coins in the next pig; 0 when something else was bought.</summary>
    public long piggyWallet;
    public long piggyAmountAdded;
    public int piggyBreakCount;
    /// <summary>When a new pig comes, and since when this one is full, as a login tells it.</summary>
    public long piggy_reset_timer, piggy_time_full;
    public int piggy_timer_level;
}

/// <summary>The pig's part of a login.</summary>
public sealed class PiggyLogin
{
    public long piggy_wallet;
    public bool piggy_turned_on = true;
    /// <summary>How many pigs the player has broken today, and how many they can break in a day.</summary>
    public int piggy_break_count, max_piggy_break_count = 2;
    /// <summary>Milliseconds until a new pig comes, whatever is in this one; 0 when it stays.</summary>
    public long piggy_reset_timer;
    /// <summary>Since when the pig has been full, in milliseconds since 1970; 0 while it isn't.</summary>
    public long piggy_time_full;
    /// <summary>The player's level, which decides which pig the times are for.</summary>
    public int piggy_timer_level;
    /// <summary>Whether the player sees a money box in place of a pig.</summary>
    public bool isZuzaredEligible;
    public string piggy_wallet_config_version = "";
    public List<PiggyWalletConfig>? piggy_wallet_config;
}

public sealed partial class WinMeta
{
    /// <summary>The coins that a win has put into the piggy bank: the usual share of the prize, and what a high bet has added to that.</summary>
    [Key(PacketConstants.FID.PIGGY_USER_CONTRIBUTION)] public long? PiggyUserContribution;
    [Key(PacketConstants.FID.PIGGY_GAME_CONTRIBUTION)] public long? PiggyGameContribution;
    /// <summary>All coins that a game with a high bet has put into the piggy bank; 0 for a lower bet.</summary>
    [Key(PacketConstants.FID.PIGGY_MANDATED_CONTRIBUTION)] public long? PiggyMandatedGameContribution;
}
