namespace Duzu;

/// <summary>The pig of some levels of players.</summary>
public sealed class PiggyWalletConfig
{
    public int minLevel, maxLevel;
    /// <summary>The coins it begins with, and those it has room for.</summary>
    public long defaultVal, maxVal;
    /// <summary>The pack that breaks it, with its price in rupees and in dollars.</summary>
    public string pkgId = "";
    public List<string> price = [];
}

/// <summary>Whether prizes feed the pig.</summary>
[Choice]
public sealed class PiggySetting
{
    public bool piggyEnabled;
    /// <summary>Where it was changed.</summary>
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

/// <summary>What a purchase has broken: the next pig, and the coins that were in the last one.</summary>
public sealed class PiggyPurchase
{
    /// <summary>The coins that were in it; 0 when something else was bought.</summary>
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
    /// <summary>How many were broken, and how many can be.</summary>
    public int piggy_break_count, max_piggy_break_count = 2;
    /// <summary>Milliseconds until a new one comes, whatever is in it; 0 when it stays.</summary>
    public long piggy_reset_timer;
    /// <summary>The moment since which it's full, in milliseconds; 0 while it isn't.</summary>
    public long piggy_time_full;
    /// <summary>The level of the pig while that time runs.</summary>
    public int piggy_timer_level;
    /// <summary>Whether the player sees a money box in its place.</summary>
    public bool isZuzaredEligible;
    public string piggy_wallet_config_version = "";
    public List<PiggyWalletConfig>? piggy_wallet_config;
}

public sealed partial class WinMeta
{
    /// <summary>What the game has put into the player's piggy bank, and the house beside it.</summary>
    [Key(PacketConstants.FID.PIGGY_USER_CONTRIBUTION)] public long? PiggyUserContribution;
    [Key(PacketConstants.FID.PIGGY_GAME_CONTRIBUTION)] public long? PiggyGameContribution;
    /// <summary>What the high bets of the pig's own kind have added.</summary>
    [Key(PacketConstants.FID.PIGGY_MANDATED_CONTRIBUTION)] public long? PiggyMandatedGameContribution;
}
