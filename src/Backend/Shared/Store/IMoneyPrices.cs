namespace Duzu.Backend.Store;

/// <summary>Knows what coins and cash cost where the shop sells most of them for a dollar.</summary>
public interface IMoneyPrices
{
    double Dollars(long coins, long cash);
    /// <summary>What a thing costs alone.</summary>
    PurchaseInfo PriceOf(Item item);
    /// <summary>The percentage by which somebody's first pack of coins is more.</summary>
    int MoreAtFirst { get; }
    /// <summary>The currency of which there is more now, "coins" or "cash", and for how long; null for neither.</summary>
    (string Currency, TimeSpan Left)? CurrentSale { get; }
}
