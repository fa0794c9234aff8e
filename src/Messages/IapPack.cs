namespace Duzu;

/// <summary>A pack that a feature sells for money beside the store.</summary>
public class IapPack
{
    /// <summary>The id that payments go by, and that of the pack whose price is struck through.</summary>
    public string pkgId = "", cutPkgId = "";
    public string offerPercent = "";
    /// <summary>How many points or tokens of an event the pack brings.</summary>
    public int progressCount;
    public int priceTier;
    /// <summary>The price in rupees, then in dollars.</summary>
    public double[] prices = [];
    /// <summary>The price without a discount, in rupees, then in dollars; null when there is none.</summary>
    public double[]? cutPrice;

    /// <summary>The least saving that players are told of, in percent: it means a third more for the same money.</summary>
    private const int LeastSaving = 25;

    /// <summary>The percentage that is saved, in steps of five that nobody can call too high; 0 for hardly anything.</summary>
    public static int PercentOff(double price, double worth) =>
        price > 0 && Round(worth) is > 0 and var before && (int)((1 - price / before) * 20) * 5 is >= LeastSaving and var percent ? percent : 0;

    /// <summary>The price to strike through: what its parts cost, as a round sum; the price itself when it saves hardly anything.</summary>
    public static double PriceBefore(double price, double worth) => PercentOff(price, worth) > 0 ? Round(worth) : price;

    private static double Round(double worth) => worth < 10 ? Math.Floor(worth * 2) / 2 : Math.Floor(worth);
}
