namespace Duzu.Backend.Store;

/// <summary>What coins and cash cost where the shop sells most of them for a dollar.</summary>
public interface IMoneyPrices
{
    double Dollars(long coins, long cash);
}
