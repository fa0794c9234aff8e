using System.Globalization;

namespace Duzu;

/// <summary>Coins or cash for money, as players see them: what the server says of a pack, and what the catalogue does.</summary>
public sealed class MoneyPack
{
    private readonly PackResponse told_;

    private MoneyPack(PackResponse told, IReadOnlyList<double> prices) => (told_, Prices) = (told, prices);

    public string id => told_.pkgId;
    /// <summary>In rupees, then in dollars.</summary>
    public IReadOnlyList<double> Prices { get; }
    public long amount => told_.grantInfo.basePrice;
    /// <summary>What it holds on other days and for others, and by how many percent it's more now.</summary>
    public long usualAmount => told_.grantInfo.discountInfo?.crossPrice ?? amount;
    public int salePercent => told_.grantInfo.discountInfo?.offerPercent ?? 0;
    /// <summary>It's only that much as the player's first one.</summary>
    public bool isFirst => told_.grantInfo.discountInfo?.offerApplied.ContainsKey(DiscountInfo.First) == true;
    /// <summary>How many percent more it holds for the money than the plainest one does.</summary>
    public int bonus { get; private init; }
    /// <summary>A text that sets it apart from the others; most have none.</summary>
    public string tag { get; private init; } = "";

    /// <summary>Until the sale ends; 0 when there is none.</summary>
    public long SecondsLeft => told_.grantInfo.discountInfo?.offerApplied.GetValueOrDefault(DiscountInfo.Sale) is { } sale ? Math.Max(0, EndOf(sale) - Utils.MillisecondsNow()) / 1000 : 0;

    internal static long EndOf(Dictionary<string, string> offer) => long.TryParse(offer.GetValueOrDefault("end_time"), CultureInfo.InvariantCulture, out var end) ? end : 0;

    /// <summary>Without a price nothing can be sold.</summary>
    internal static List<MoneyPack> Read(List<PackResponse> packs, StoreTagConfig tags)
    {
        var known = packs.Select(pack => (Pack: pack, Prices: StoreController.PricesOf(pack.pkgId))).Where(pack => pack.Prices.Count > 0).ToArray();
        if (known.Length == 0) return [];
        static double Value((PackResponse Pack, IReadOnlyList<double> Prices) pack) => pack.Pack.grantInfo.basePriceForDiscount / pack.Prices[^1];
        var plainest = known.Min(Value);
        return [.. known.Select(pack => new MoneyPack(pack.Pack, pack.Prices)
        {
            bonus = plainest > 0 ? (int)Math.Floor((Value(pack) / plainest - 1) * 100 + 1e-6) : 0,
            tag = tags.data.most_bought.Contains(pack.Pack.pkgId) ? "STORE_MOST_BOUGHT" : tags.data.best_value.Contains(pack.Pack.pkgId) ? "STORE_BEST_VALUE" : "",
        }).OrderBy(pack => pack.amount)];
    }
}
