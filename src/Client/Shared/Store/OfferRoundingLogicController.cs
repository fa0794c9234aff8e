/*
 * Computes a pack's amount from its present grant and an offer's percentage, then rounds it by a
 * step that depends on its size. CalculateBasePriceAfterOfferRemoval picks the step from the
 * built-in ranges and those in Told, and Round applies the formula from Told.
 */
using System.Globalization;

namespace Duzu;

/// <summary>Works out what a pack holds once one of its offers has ended: a round amount, as the server will say it, too.</summary>
public static class OfferRoundingLogicController
{
    private static readonly OfferRoundingLogicConfigData usual_ = new()
    {
        cash = [new() { HigherValue = 999, RoundingValue = 10 }, new() { LowerValue = 1000, HigherValue = 99_999, RoundingValue = 50 }],
        coins =
        [
            new() { HigherValue = 99_999, RoundingValue = 500 },
            new() { LowerValue = 100_000, HigherValue = 999_999, RoundingValue = 1000 },
            new() { LowerValue = 1_000_000, HigherValue = 9_999_999, RoundingValue = 50_000 },
        ],
    };

    /// <summary>The server's formula for rounding, and its further ranges of amounts.</summary>
    public static OfferRoundingLogicConfigData Told { get; set; } = new();

    public static long CalculateBasePriceAfterOfferRemoval(int offerPercent, long currentGrant, bool isCoins)
    {
        if (offerPercent == 0) return currentGrant;
        // Adding 99 before the division rounds the share up: 25 percent of 1234 is 308.5, counts
        // as 309 and gives 1543.
        var amount = currentGrant + (currentGrant * offerPercent + 99) / 100;
        // Built-in ranges come first and win where Told overlaps them. An amount in no range stays
        // unrounded.
        var range = (isCoins ? usual_.coins.Concat(Told.coins) : usual_.cash.Concat(Told.cash))
            .FirstOrDefault(range => range.LowerValue <= amount && amount <= range.HigherValue);
        return range == null ? amount : Round(amount, range.RoundingValue, Told.expression);
    }

    public static long Round(long n, long roundUpTo, string expression)
    {
        if (roundUpTo <= 0 || n % roundUpTo == 0) return n;
        // "roundUpTo" has an "n" in it, so it must be replaced before "n" is.
        var formula = expression.Replace("roundUpTo", roundUpTo.ToString(CultureInfo.InvariantCulture)).Replace("n", n.ToString(CultureInfo.InvariantCulture));
        // The cast drops any fraction. A formula that can't be parsed is logged, and the amount
        // stays unrounded.
        try { return (long)new ExpressionParser().Evaluate(formula); }
        catch (ExpressionParser.ParseException exception)
        {
            TWLogger.LogException(new InvalidDataException("Amounts can't be rounded by " + expression, exception));
            return n;
        }
    }
}
