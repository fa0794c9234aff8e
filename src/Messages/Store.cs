namespace Duzu;

/// <summary>What the server sells for money and gives away at this moment.</summary>
public sealed class StoreOffers
{
    /// <summary>The smallest first.</summary>
    public List<MoneyPack> coins = [], cash = [];
    public StoreRewardMeta gifts = new();
    public GameIapNudgeConfig gameIapNudge = new();
    /// <summary>Who lacks cash is shown a pack with at least so much; 0 when the price alone decides.</summary>
    public long oocCashPackThreshold;
    /// <summary>Sections that come before all others.</summary>
    public List<string> storePriorityList = [];
}

/// <summary>When players at a table who can't pay a power-up are told of a pack of cash.</summary>
public sealed class GameIapNudgeConfig
{
    /// <summary>So often in a game, and only after so many own turns each time.</summary>
    public int maxCount, roundOffset;
}

/// <summary>Coins or cash that are sold for money.</summary>
public sealed class MoneyPack
{
    public string id = "";
    /// <summary>In dollars.</summary>
    public double price;
    public long amount;
    /// <summary>What it holds on other days and for others, and by how many percent it's more now.</summary>
    public long usualAmount, salePercent;
    /// <summary>Milliseconds until the sale ends; 0 when there is none.</summary>
    public long saleLeft;
    /// <summary>It's only that much as the player's first one.</summary>
    public bool isFirst;
    /// <summary>How many percent more it holds for the money than the smallest one does.</summary>
    public int bonus;
    /// <summary>A text that sets it apart from the others; most have none.</summary>
    public string tag = "";
}

/// <summary>What the store gives to everybody, again and again.</summary>
public sealed class StoreRewardMeta
{
    public StoreReward coins = new(), cash = new();
}

public sealed class StoreReward
{
    /// <summary>0 when there is none.</summary>
    public long qty;
    /// <summary>It can be had now.</summary>
    public bool claimStatus;
    /// <summary>For watching a clip.</summary>
    public bool isForClip;
    /// <summary>Milliseconds until the next one, and what will be in it.</summary>
    public long cooldownTime, nextQty;
}

public sealed class ClaimStoreReward
{
    /// <summary>"coins" or "cash".</summary>
    public string assetType = "coins";
}
