using System.Globalization;

namespace Duzu;

/// <summary>A pack of coins or cash that is sold for money, with what the server and the catalogue say of it.</summary>
public sealed class MoneyPack
{
    private readonly PackResponse told_;

    private MoneyPack(PackResponse told, string currency, IReadOnlyList<double> prices, StoreTagConfig.Tags tags)
    {
        (told_, this.currency, Prices) = (told, currency, prices);
        // Small packs for newcomers mostly stay, and after a sale they only hold less.
        tag = SecondsLeft > 0 && salePercent == 0 && StarterLadderPackController.Instance.IsStarterOrLadderPack(id) ? "STORE_LIMITED"
            : ExperimentController.Variant(ExperimentNames.DUZU_STORE_TAGS) <= 1 ? ""
            : tags.MostBought.Contains(id) ? "STORE_MOST_BOUGHT"
            : tags.BestValue.Contains(id) ? "STORE_BEST_VALUE"
            : "";
    }

    /// <summary>"coins" or "cash".</summary>
    public string currency { get; }

    public string id => told_.pkgId;
    /// <summary>The price in rupees, then in dollars.</summary>
    public IReadOnlyList<double> Prices { get; }
    public long amount => told_.grantInfo.basePrice;
    /// <summary>The amount that the pack holds on other days and for other players. <see cref="salePercent"/> is by how much it's more now.</summary>
    public long usualAmount => told_.grantInfo.UsualAmount;
    public int salePercent => told_.grantInfo.discountInfo?.offerPercent ?? 0;
    /// <summary>Whether the offer is only for the player's first pack.</summary>
    public bool isFirst => told_.grantInfo.discountInfo?.offerApplied.ContainsKey(DiscountInfo.First) == true;
    /// <summary>Whether there is a sale for everybody, not only for a first purchase; some have no end of their own.</summary>
    public bool isOnSale => salePercent > 0 && told_.grantInfo.discountInfo!.offerApplied is var offers
        && (offers.Count == 0 || offers.Keys.Any(offer => offer != DiscountInfo.First));
    /// <summary>How many percent more the pack holds for the money than the one that holds least for it; 0 where that isn't said.</summary>
    public int bonus => told_.grantInfo.discountInfo == null
        && ExperimentController.Variant(currency == ItemTypes.Cash
            ? ExperimentNames.DUZU_STORE_REWARDS_OPTIMISATION
            : ExperimentNames.DUZU_STORE_COIN_OPTIMISATION) > 1
        && StoreController.Instance.IsFeaturePercentActive(currency) ? StoreController.Instance.GetExtraBonusPercentage(told_, currency) : 0;
    /// <summary>The token of the pack's tag, such as "best value"; empty for most packs.</summary>
    public string tag { get; }

    /// <summary>Seconds until the sale ends; 0 when there is none.</summary>
    public long SecondsLeft =>
        told_.grantInfo.discountInfo?.offerApplied.GetValueOrDefault(DiscountInfo.FeatureForCashAndCoinSaleTimer) is { } sale
            ? Math.Max(0, EndOf(sale) - Utils.MillisecondsNow()) / 1000
            : 0;

    internal static long EndOf(Dictionary<string, string> offer) =>
        long.TryParse(offer.GetValueOrDefault("end_time"), CultureInfo.InvariantCulture, out var end) ? end : 0;

    /// <summary>Reads packs, the smallest first. Those without a price are left out.</summary>
    internal static List<MoneyPack> Read(List<PackResponse> packs, string currency, StoreTagConfig storeTagConfig) =>
        [.. packs.Select(pack => new MoneyPack(pack, currency, StoreController.PricesOf(pack.pkgId), storeTagConfig.data))
            .Where(pack => pack.Prices.Count > 0).OrderBy(pack => pack.amount)];
}
