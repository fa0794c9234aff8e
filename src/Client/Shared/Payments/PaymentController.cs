using TW;

namespace Duzu;

/// <summary>Sells things for money: their prices, the way through the checkout, and the orders until the server has given them.</summary>
public sealed partial class PaymentController : AbstractController<PaymentController>
{
    protected override bool BelongsToDevice => true;

    private const string Dollars = "USD";

    /// <summary>The platform store's own price of a product, or empty. A desktop has no such store; one that is connected sets this.</summary>
    public Func<string, string>? GetLocalCurrency { get; set; }

    /// <summary>A price as the store writes it; empty when callers are to show their own, as they do for dollars.</summary>
    public string GetLocalCurrencyData(string pkg_id)
    {
        if (GetLocalCurrency == null || ExperimentController.Variant(ExperimentNames.DUZU_LOCAL_CURRENCIES) <= 1) return "";
        var price = GetLocalCurrency(pkg_id);
        StatsController.CountV2("purchase", 1, "local_currency", pkg_id, price);
        if (!price.Contains(Dollars)) return price;
        StatsController.CountV2("purchase", 1, "USD_price", pkg_id, price);
        return "";
    }

    /// <summary>All that is sold for money, by the store's ids; a platform store that is connected looks its prices up.</summary>
    public IReadOnlyDictionary<string, ConfigItem> Products => manager_.pkg_config;

    public void AddNewProduct(ConfigObj configObj) => manager_.AddNewProduct(configObj);
}
