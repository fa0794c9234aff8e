namespace Duzu;

/// <summary>What the server sells for money and gives away at this moment.</summary>
public sealed class StoreOffers
{
    /// <summary>The smallest first.</summary>
    public List<MoneyPack> coins = [], cash = [];
    public StoreGift gift = new();
    public GameIapNudgeConfig gameIapNudge = new();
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
    /// <summary>What it holds when there is no sale, and by how many percent the sale adds to it.</summary>
    public long usualAmount, salePercent;
    /// <summary>Milliseconds until the sale ends.</summary>
    public long saleLeft;
    /// <summary>How many percent more it holds for the money than the smallest one does.</summary>
    public int bonus;
    /// <summary>A text that sets it apart from the others; most have none.</summary>
    public string tag = "";
}

/// <summary>What the store gives to everybody once a day.</summary>
public sealed class StoreGift
{
    public long coins, cash;
    public bool isTaken;
    /// <summary>Milliseconds until there is another one, and what is in it.</summary>
    public long nextIn, nextCoins, nextCash;
}
