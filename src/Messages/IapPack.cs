namespace Duzu;

/// <summary>A pack that a feature sells for money beside the store.</summary>
public class IapPack
{
    /// <summary>What payments go by; and the pack whose price is struck through.</summary>
    public string pkgId = "", cutPkgId = "";
    public string offerPercent = "";
    /// <summary>What it brings for an event.</summary>
    public int progressCount;
    public int priceTier;
    /// <summary>In rupees, then in dollars.</summary>
    public double[] prices = [];
    /// <summary>The same without a discount; null when there is none.</summary>
    public double[]? cutPrice;

    /// <summary>That is a third more for the same money.</summary>
    private const int LeastSaving = 25;

    /// <summary>What is saved, in steps of five that nobody can call too high; 0 for hardly anything.</summary>
    public static int PercentOff(double price, double worth) =>
        price > 0 && Round(worth) is > 0 and var before && (int)((1 - price / before) * 20) * 5 is >= LeastSaving and var percent ? percent : 0;

    /// <summary>What its parts cost, as a round sum to strike through; the price itself when it saves hardly anything.</summary>
    public static double PriceBefore(double price, double worth) => PercentOff(price, worth) > 0 ? Round(worth) : price;

    private static double Round(double worth) => worth < 10 ? Math.Floor(worth * 2) / 2 : Math.Floor(worth);
}
