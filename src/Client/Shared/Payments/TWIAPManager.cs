using System.Collections;
using System.Globalization;
using Duzu;

namespace TW;

/// <summary>All that is sold for money, and the store that sells it.</summary>
public sealed class TWIAPManager
{
    /// <summary>How many starts of the game try to tell of a purchase that was cut short, and how many seconds each waits for its product.</summary>
    private const int MostAttempts = 3, ProductTime = 30;
    /// <summary>The length of a record as the store writes it, and of one that has been tried again.</summary>
    private const int Fields = 8, RetriedFields = 9;

    private readonly TWIAPCache cache_handler = new(AppFolder.Inside("payment.txt"));
    private readonly PurchaseCallback callback_;

    /// <summary>The products by their ids without the store's prefix.</summary>
    public Dictionary<string, ConfigItem> pkg_config { get; } = [];
    public TWIAPayment purchaser { get; }

    public TWIAPManager(PurchaseCallback callback)
    {
        callback_ = callback;
        purchaser = new(cache_handler, pkg_config, callback);
    }

    /// <summary>Adds products. A configuration of the server that only knows the price leaves the name and the picture as they were.</summary>
    public void AddNewProduct(ConfigObj configObj)
    {
        StatsController.CountV2("debug", 1, "adding new product", $"{configObj.packs.Count}");
        foreach (var item in configObj.packs.Where(item => item.pkg_id.Length > 0))
        {
            if (item.product_type.Length == 0) item.product_type = "consumable";
            if (pkg_config.TryGetValue(item.pkg_id, out var known))
            {
                if (item.description_text.Length == 0) item.description_text = known.description_text;
                if (Duzu.Art.Pictures.Named(item.image) == null) item.image = known.image;
            }
            pkg_config[item.pkg_id] = item;
        }
    }

    /// <param name="product_id">What is bought.</param>
    /// <param name="buyer">The player who gets it.</param>
    /// <param name="source">Where they have seen it, for statistics.</param>
    /// <returns>False when the store hasn't said how it ended.</returns>
    public Task<bool> BuyProduct(string product_id, string buyer, string source)
    {
        StatsController.CountV2("purchase", 1, "initated", PurchaseData.StorePrefix + product_id, TWIAPayment.Mode);
        return purchaser.BuyProduct(product_id, buyer, source);
    }

    public void RefreshPendingPurchases() => purchaser.RefreshPendingPurchases();

    /// <summary>
    /// Tells of a purchase that was cut short when the game last ended, as soon as its product is known again. What was paid comes by the store's
    /// orders.
    /// </summary>
    public IEnumerator HandleAppInitCache()
    {
        if (cache_handler.CheckCache() is not { } record) yield break;
        var attempt = record.Length == RetriedFields
            ? (int.TryParse(record[^1], NumberStyles.None, CultureInfo.InvariantCulture, out var before) ? before : -1) + 1
            : 0;
        if (record.Length < Fields || attempt >= MostAttempts)
        {
            cache_handler.ClearCache();
            yield break;
        }
        record[2] += "retried";
        cache_handler.SaveCache([.. record[1..Fields], $"{attempt}"]);
        StatsController.GetInstance()?.Count("purchase", 1, record[2], record[3], record[5], record[6], record[7], dispatchImmediate: true);
        var (pack, until) = (PurchaseData.WithoutPrefix(record[1]), Clock.Time + ProductTime);
        yield return Wait.Until(() => pkg_config.ContainsKey(pack) || Clock.Time > until);
        if (!pkg_config.TryGetValue(pack, out var item)) yield break;
        callback_(pack, null, item, TWPaymentErrorCode.Unknown);
        cache_handler.ClearCache();
    }
}
