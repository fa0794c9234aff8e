namespace Duzu;

public static partial class Utils
{
    /// <summary>The store's own price of a pack, or else the configured one in the player's currency.</summary>
    /// <param name="packageId">The pack's id in the platform's store.</param>
    /// <param name="prices">The price in rupees, then in dollars.</param>
    public static string GetPriceText(string packageId, IReadOnlyList<string> prices) =>
        PaymentController.Instance.GetLocalCurrencyData(packageId) is { Length: > 0 } local ? local
            : prices.Count < 2 ? "" : CurrencySymbol == "$" && prices[1] != "" ? GetPrice("$", ParseDouble(prices[1]))
            : prices[0] != "" ? GetPrice("₹", ParseDouble(prices[0])) : "";

    /// <param name="info">The pass.</param>
    /// <param name="priceString">What it costs.</param>
    /// <param name="cutPriceString">What it cost before the discount, to be struck through; empty without one.</param>
    /// <param name="offerPercent">The discount.</param>
    public static void GetPriceInfoForPack(TokkaraPassPriceInfo info, out string priceString, out string cutPriceString, out string offerPercent)
    {
        var (symbol, amount) = CurrencySymbol == "$" ? ("$", info.amount[1]) : ("₹", info.amount[0]);
        offerPercent = $"{info.offerPercent}%";
        priceString = GetPrice(symbol, amount);
        cutPriceString = info.offerPercent is > 0 and < 100 ? GetPrice(symbol, 100d / (100 - info.offerPercent) * amount) : "";
        if (PaymentController.Instance.GetLocalCurrencyData(info.pkgId) is { Length: > 0 } price) priceString = price;
        if (PaymentController.Instance.GetLocalCurrencyData(info.discountPkgId) is { Length: > 0 } before) cutPriceString = before;
    }
}
