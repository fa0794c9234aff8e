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

    private const int LeastSaving = 10;

    /// <summary>What is saved, in steps of five that nobody can call too high; 0 for hardly anything.</summary>
    public static int PercentOff(double price, double worth) =>
        price > 0 && worth > 0 && (int)((1 - price / worth) * 20) * 5 is >= LeastSaving and var percent ? percent : 0;
}
