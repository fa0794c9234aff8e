namespace Duzu.Backend.Store;

/// <summary>Knows what things cost in dollars. Coins and cash are reckoned as in the shop's largest packs, which hold the most for the money.</summary>
public interface IMoneyPrices
{
    double Dollars(long coins, long cash);
    /// <summary>What a thing costs alone.</summary>
    PurchaseInfo PriceOf(Item item);
    /// <summary>How many percent more there is in a player's first pack of coins.</summary>
    int MoreAtFirst { get; }
    /// <summary>The currency of which packs hold more now, "coins" or "cash", and for how long; null for neither.</summary>
    (string Currency, TimeSpan Left)? CurrentSale { get; }
}
