/*
 * Builds product rows and store cards from the packs of the sale, and tells from the sale's
 * remaining time whether clips may be skipped. The login answer's "noAds" part reaches the
 * controller through Take. The store section asks the controller for its goods and seconds
 * whenever its lambdas run, so it shows what was last taken.
 */
namespace Duzu;

/// <summary>Who has paid for it collects what clips bring without watching them.</summary>
public sealed class NoAdsController : SaleController<NoAdsController, NoAdsConfig>
{
    protected override string Path => "/noAds";
    protected override IEnumerable<TW.ConfigItem> Products => Sales.packs.Select(pack => new TW.ConfigItem { pkg_id = pack.pkgId, price = [pack.price], image = "Art/no-ads", description_text = NameOf(pack) });
    protected override IEnumerable<long> Changes => [Sales.timeLeft];

    /// <summary>
    /// A negative timeLeft counts as on without an end. Otherwise it is on only while seconds
    /// remain, so 0 is off.
    /// </summary>
    public bool IsOn => Sales.timeLeft < 0 || CurrentPackSecondsLeft > 0;
    public long CurrentPackSecondsLeft => SecondsLeft(Sales.timeLeft);

    internal IEnumerable<StoreGoods> Goods => Sales.packs.Select(pack => new StoreGoods
    {
        Name = NameOf(pack), PackageId = pack.pkgId, Picture = "Art/no-ads", Price = BundleController.PriceOf(pack.pkgId, pack.price), IsOwned = pack.isGreyed, Buy = _ => PaymentController.Instance.Purchase(pack.pkgId, "noAdsPackCard"),
    });

    /// <summary>
    /// Negative days name the lifetime pack; 30 gives the subscription text with NUM = "30".
    /// </summary>
    private static string NameOf(NoAdsPack pack) =>
        pack.days < 0 ? LanguageManager.Instance.GetText("NO_ADS_LIFE_TIME") : LanguageManager.Instance.GetText("SUBSCRIPTION_DAYS", new Dictionary<string, string> { ["NUM"] = $"{pack.days}" });
}

public static partial class LoginSteps
{
    public static readonly bool NoAds = Told<NoAdsConfig>("noAds", config => NoAdsController.Instance.Take(config));
}

public static partial class StoreSections
{
    public static readonly StoreSection NoAds = new()
    {
        Name = "no_ads", Tab = StoreTab.Cash, Order = 3, Token = "STORE_NO_ADS", Rules = "NO_ADS_RULES", SecondsLeft = () => NoAdsController.Instance.CurrentPackSecondsLeft, Goods = () => NoAdsController.Instance.Goods,
    };
}

public static partial class RewardPreviewHandler
{
    public static readonly bool NoAds = Explain(TokkaraPassReward.RewardType.NO_ADS, "STORE_NO_ADS", "NO_ADS_RULES");
}
