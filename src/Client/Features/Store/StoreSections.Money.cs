/*
 * Describes the store's sections for coins, cash and the two gifts, and turns packs into goods
 * that can be shown and bought. The sections hold functions rather than values, so each call asks
 * StoreController for its present state. Packs pairs each pack with a picture by its place in the
 * sorted list, and Goods adds price, badge and the purchase. Products gives the same packs to
 * PaymentController as catalogue items.
 */
namespace Duzu;

/// <summary>Coins and cash for money, and the gift of the day.</summary>
public static partial class StoreSections
{
    /// <summary>
    /// Must run from small to large, as the place of a pack in the list sorted by amount picks its
    /// picture.
    /// </summary>
    private static readonly string[] coinHeaps_ = ["coins-small", "coins-medium", "bag-coins", "coins-large", "coins-huge", "chest-open"];
    private static readonly string[] cashHeaps_ = ["cash", "cash-small", "cash-medium", "bag-cash", "cash-large", "chest-emerald-open"];

    /// <summary>
    /// Depends on the quantity alone, so the section also stays while the player waits for the next
    /// claim.
    /// </summary>
    public static readonly StoreSection Gift = new()
    {
        Name = "gift", Tab = StoreTab.Coins, Order = -1, View = "Widgets/DailyStoreRewardCard", Height = 176, BroadView = "Widgets/DailyStoreRewardSide", IsThere = () => StoreController.Instance.storeRewardMeta.coins.qty > 0,
    };

    public static readonly StoreSection CashGift = new()
    {
        Name = "cash_gift", Tab = StoreTab.Cash, Order = -1, View = "Widgets/DailyStoreRewardCash", Height = 176, IsThere = () => StoreController.Instance.storeRewardMeta.cash.qty > 0,
    };

    public static readonly StoreSection Coins = new()
    {
        Name = ItemTypes.Coins, Tab = StoreTab.Coins, Token = "STORE_TAB_COINS", Goods = () => Packs(ItemTypes.Coins, "store"),
        SecondsLeft = () => SaleLeft(StoreController.Instance.Coins), Note = () => NoteOn(StoreController.Instance.Coins), IsAtTheTable = true,
    };

    public static readonly StoreSection Cash = new()
    {
        Name = ItemTypes.Cash, Tab = StoreTab.Cash, Token = "STORE_TAB_CASH", Goods = () => Packs(ItemTypes.Cash, "store"),
        SecondsLeft = () => SaleLeft(StoreController.Instance.Cash), Note = () => NoteOn(StoreController.Instance.Cash), IsAtTheTable = true,
    };

    /// <summary>For the till.</summary>
    public static IEnumerable<TW.ConfigItem> Products => from packs in new[] { (StoreController.Instance.Coins, coinHeaps_, "coin"), (StoreController.Instance.Cash, cashHeaps_, "cash") }
                                                         from place in packs.Item1.Index()
                                                         select new TW.ConfigItem
                                                         {
                                                             pkg_id = place.Item.id, price = [.. place.Item.Prices], image = Heap(packs.Item2, place.Index),
                                                             description_text = $"<sprite name=\"{packs.Item3}\"> {Utils.GetLocaleNumber(place.Item.amount, compress: false)}",
                                                         };

    /// <summary>
    /// Packs beyond the last picture share it: with six pictures, the eighth pack, at place 7, gets
    /// the one at place 5.
    /// </summary>
    private static string Heap(string[] heaps, int place) => "Art/" + heaps[Math.Min(place, heaps.Length - 1)];

    /// <summary>
    /// The longest time left among the packs; the check is needed because Max throws on an empty
    /// list.
    /// </summary>
    private static long SaleLeft(List<MoneyPack> packs) => packs.Count > 0 ? packs.Max(pack => pack.SecondsLeft) : 0;

    /// <summary>
    /// Looks at the smallest pack alone, as the list is sorted by amount.
    /// </summary>
    private static string NoteOn(List<MoneyPack> packs) => packs is [{ isFirst: true }, ..] ? "FIRST_PURCHASE_STORE_TOKEN" : "";

    private static IEnumerable<StoreGoods> Packs(string currency, string source)
    {
        var heaps = currency == ItemTypes.Cash ? cashHeaps_ : coinHeaps_;
        return StoreController.Instance.PacksOf(currency).Select((pack, i) => Goods(pack, Heap(heaps, i), source));
    }

    /// <summary>The smallest pack that does, and one that lasts for a while.</summary>
    public static IEnumerable<StoreGoods> FittingPacks(string currency, long missing, long price, string source)
    {
        var packs = StoreController.Instance.PacksOf(currency);
        // Either search may find nothing, which OfType drops, and both may find the same pack.
        var fitting = new[] { packs.Find(pack => pack.amount >= missing), StoreController.Instance.GeRecommendedPackForOOC(price, currency) }.OfType<MoneyPack>().Select(pack => pack.id).ToArray();
        // Filters the complete list, so that each pack keeps the picture of its place in the
        // store, and a pack found twice is shown once.
        return Packs(currency, source).Where(pack => fitting.Contains(pack.PackageId));
    }

    /// <summary>
    /// On sale the badge is worked out from the real amounts, not from the promised percent: 1,250
    /// instead of 990 gives 260 * 100 / 990, so +26%, even if 25 was promised. Otherwise it shows
    /// the bonus over the plainest pack, and nothing when that is 0.
    /// </summary>
    private static StoreGoods Goods(MoneyPack pack, string heap, string source)
    {
        // Amounts on sale are round ones: often more than was promised.
        var more = pack.salePercent > 0 ? (pack.amount - pack.usualAmount) * 100 / pack.usualAmount : pack.bonus;
        return new()
        {
            Name = Utils.GetLocaleNumber(pack.amount, compress: false), PackageId = pack.id, Picture = heap, Price = BundleController.PriceOf(pack.id, pack.Prices),
            Usual = pack.salePercent > 0 ? Utils.GetLocaleNumber(pack.usualAmount, compress: false) : "", Badge = more > 0 ? $"+{more}%" : "", Tag = pack.tag,
            Buy = _ => PaymentController.Instance.Purchase(pack.id, source),
        };
    }
}
