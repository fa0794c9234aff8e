/*
 * Works out what a pack holds once an offer on it has ended, while others may still run.
 * StoreController hands over the percent that is left, which is added to the plain amount. The sum
 * picks a range, and Round applies that range's step with the formula in Told, which a server
 * document replaces.
 */
using System.Globalization;

namespace Duzu;

/// <summary>What a pack holds once one of its offers has ended: a round amount, as the server will say it, too.</summary>
public static class OfferRoundingLogicController
{
    private static readonly OfferRoundingLogicConfigData usual_ = new()
    {
        cash = [new() { higherValue = 999, roundingValue = 10 }, new() { lowerValue = 1000, higherValue = 99_999, roundingValue = 50 }],
        coins = [new() { higherValue = 99_999, roundingValue = 500 }, new() { lowerValue = 100_000, higherValue = 999_999, roundingValue = 1000 }, new() { lowerValue = 1_000_000, higherValue = 9_999_999, roundingValue = 50_000 }],
    };

    /// <summary>Further ranges of the server, and its formula.</summary>
    public static OfferRoundingLogicConfigData Told { get; set; } = new();

    public static long CalculateBasePriceAfterOfferRemoval(int offerPercent, long currentGrant, bool isCoins)
    {
        if (offerPercent == 0) return currentGrant;
        // The added part is rounded up in whole numbers: 333 with 10 percent gives 333 + (3330 +
        // 99) / 100 = 367.
        var amount = currentGrant + (currentGrant * offerPercent + 99) / 100;
        // Both ends belong to a range and the first match wins, so the usual ranges go before
        // those of Told. An amount in no range stays as it is.
        var range = (isCoins ? usual_.coins.Concat(Told.coins) : usual_.cash.Concat(Told.cash)).FirstOrDefault(range => range.lowerValue <= amount && amount <= range.higherValue);
        return range == null ? amount : Round(amount, range.roundingValue, Told.expression);
    }

    public static long Round(long n, long roundUpTo, string expression)
    {
        if (roundUpTo <= 0 || n % roundUpTo == 0) return n;
        // The longer name must go first, because it holds an n itself.
        var formula = expression.Replace("roundUpTo", roundUpTo.ToString(CultureInfo.InvariantCulture)).Replace("n", n.ToString(CultureInfo.InvariantCulture));
        try { return (long)new ExpressionParser().Evaluate(formula); }
        catch (ExpressionParser.ParseException exception)
        {
            TWLogger.LogException(new InvalidDataException("Amounts can't be rounded by " + expression, exception));
            return n;
        }
    }
}
