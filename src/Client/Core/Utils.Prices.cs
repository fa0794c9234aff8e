namespace Duzu;

public static partial class Utils
{
    /// <summary>A price in the player's currency; configurations list rupees first, then dollars.</summary>
    public static string GetPriceText(IReadOnlyList<string> prices) =>
        prices.Count < 2 ? "" : CurrencySymbol == "$" && prices[1] != "" ? $"$ {prices[1]}" : prices[0] != "" ? $"₹ {prices[0]}" : "";
}
