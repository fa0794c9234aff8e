namespace Duzu;

/// <summary>The store's sections of coins and cash for money, and of the gift of the day.</summary>
public static partial class StoreSections
{
    private static readonly string[] coinHeaps_ = ["coins-small", "coins-medium", "bag-coins", "coins-large", "coins-huge", "chest-open"];
    private static readonly string[] cashHeaps_ = ["cash", "cash-small", "cash-medium", "bag-cash", "cash-large", "chest-emerald-open"];

    public static readonly StoreSection Gift = new()
    {
        Name = "gift", Tab = StoreSectionType.Coins, Order = -1, View = "Widgets/DailyStoreRewardCard", Height = 176,
        BroadView = "Widgets/DailyStoreRewardSide", IsThere = () => StoreController.Instance.storeRewardMeta.Coin.Qty > 0,
    };

    public static readonly StoreSection CashGift = new()
    {
        Name = "cash_gift", Tab = StoreSectionType.Cash, Order = -1, View = "Widgets/DailyStoreRewardCash", Height = 176,
        IsThere = () => StoreController.Instance.storeRewardMeta.Cash.Qty > 0,
    };

    public static readonly StoreSection Coins = new()
    {
        Name = ItemTypes.Coins, CardView = "Widgets/BuyPopupCardnew", Tab = StoreSectionType.Coins, Token = "STORE_TAB_COINS",
        GetCardsData = () => Packs(ItemTypes.Coins, "buyPopupCardNew"),
        Note = () => FirstPurchase(ItemTypes.Coins), SecondsLeft = () => SaleLeft(ItemTypes.Coins), IsAtTheTable = true,
    };

    public static readonly StoreSection Cash = new()
    {
        Name = ItemTypes.Cash, CardView = "Widgets/BuyPopupCardnew", Tab = StoreSectionType.Cash, Token = "STORE_TAB_CASH",
        GetCardsData = () => Packs(ItemTypes.Cash, "buyPopupCardNew"),
        Note = () => FirstPurchase(ItemTypes.Cash), SecondsLeft = () => SaleLeft(ItemTypes.Cash), IsAtTheTable = true,
    };

    /// <summary>The packs of coins and cash, as products for the checkout.</summary>
    public static IEnumerable<TW.ConfigItem> Products =>
        from packs in new[]
        {
            (StoreController.Instance.Coins, coinHeaps_, "coin"), (StoreController.Instance.Cash, cashHeaps_, "cash"),
        }
        from place in packs.Item1.Index()
        select new TW.ConfigItem
        {
            pkg_id = place.Item.id, price = [.. place.Item.Prices], image = Heap(packs.Item2, place.Index),
            description_text = $"<sprite name=\"{packs.Item3}\"> {Utils.GetLocaleNumber(place.Item.amount, compress: false)}",
        };

    private static string Heap(string[] heaps, int place) => "Art/" + heaps[Math.Min(place, heaps.Length - 1)];

    /// <summary>The section of small packs with something more in them, for players who haven't paid yet.</summary>
    public static readonly StoreSection Epp = new()
    {
        Name = EppName, CardView = "Widgets/BuyPopupCardnew", Tab = StoreSectionType.Coins, Token = "SPECIAL_OFFER_TOKEN", IsAtTheTable = true,
        Opened = () => TW.StatsController.CountV2("popup", 1, "epp_store", "show", "store"),
        GetCardsData = () =>
            from pack in EarlyPayerIapController.Instance.Offered(EppIapPack.Epp)
            let rewards = EarlyPayerIapController.Instance.FetchIAPrewards()[pack.pkgId]
            select new StoreFeatureCardData
            {
                title = string.Join(" + ", rewards.Select(BundleItemCard.Describe)).Replace(" <", "\u00a0<"), pkgId = pack.pkgId,
                Picture = BundleItemCard.Heap(rewards[0]) ?? RewardRendererHelper.GetRenderValues(rewards[0]).Art,
                price = BundleController.PriceOf(pack.pkgId, pack.prices), Badge = pack.offerPercent.Length > 0 ? $"+{pack.offerPercent}%" : "",
                OnCardClicked = _ => PaymentController.Instance.Purchase(pack.pkgId, "epp_store"),
            },
    };

    internal const string EppName = "epp";

    private static long SaleLeft(string currency) =>
        ExperimentController.Variant(ExperimentNames.DUZU_CURRENCY_SKU_SALE_TIMER) == 3 ? StoreController.SaleLeft(currency) : 0;

    /// <summary>The note at a section that has packs with more in them for a first purchase; empty for all others.</summary>
    private static string FirstPurchase(string currency) =>
        StoreController.Instance.PacksOf(currency).Exists(pack => pack.isFirst) ? "FIRST_PURCHASE_STORE_TOKEN" : "";

    private static IEnumerable<StoreFeatureCardData> Packs(string currency, string source)
    {
        var heaps = currency == ItemTypes.Cash ? cashHeaps_ : coinHeaps_;
        return StoreController.Instance.PacksOf(currency).Select((pack, i) => CashandCoins(pack, i, Heap(heaps, i), source));
    }

    /// <summary>The packs for a player who can't pay: the smallest that is enough, and one that is ample.</summary>
    public static IEnumerable<StoreFeatureCardData> FittingPacks(string currency, long missing, long price, string source)
    {
        var packs = StoreController.Instance.PacksOf(currency);
        var fitting = new[] { packs.Find(pack => pack.amount >= missing), StoreController.Instance.GeRecommendedPackForOOC(price, currency) }
            .OfType<MoneyPack>()
            .Select(pack => pack.id).ToArray();
        return Packs(currency, source).Where(pack => fitting.Contains(pack.pkgId));
    }

    private static StoreFeatureCardData CashandCoins(MoneyPack pack, int cardIndex, string heap, string source)
    {
        // Amounts on sale are round ones: often more than was promised.
        var isOffer = pack.salePercent > 0;
        var more = isOffer ? (pack.amount - pack.usualAmount) * 100 / Math.Max(1, pack.usualAmount) : pack.bonus;
        var mentions = ExperimentController.Variant(ExperimentNames.DUZU_DISCOUNT_MENTIONS);
        return new()
        {
            title = Utils.GetLocaleNumber(pack.amount, compress: false), pkgId = pack.id, cardIndex = cardIndex, Picture = heap,
            price = BundleController.PriceOf(pack.id, pack.Prices),
            Usual = isOffer && mentions == 2 && pack.usualAmount != pack.amount ? Utils.GetLocaleNumber(pack.usualAmount, compress: false) : "", Tag = pack.tag,
            Badge = more > 0 && (!isOffer || mentions == 3 || ExperimentController.Variant(ExperimentNames.DUZU_CURRENCY_SKU_NEW_UI) > 1) ? $"+{more}%" : "",
            OfferLeft = ExperimentController.Variant(ExperimentNames.DUZU_CURRENCY_SKU_SALE_TIMER) == 2 ? () => pack.SecondsLeft : null,
            OnCardClicked = _ => Buy(pack, source),
        };
    }

    /// <summary>Buys a pack. While the player's first purchase is on its way, no other pack is sold that holds more as a first one.</summary>
    internal static void Buy(MoneyPack pack, string source, bool needGratification = true)
    {
        var store = StoreController.Instance;
        var first = pack.isFirst ? store.Coins.Concat(store.Cash).FirstOrDefault(other => PaymentController.Instance.IsPaid(other.id)) : null;
        // What is paid for already isn't sold again: the player hears that it's on its way.
        PaymentController.Instance.Purchase((first ?? pack).id, source, needGratification || first != null && first != pack);
        if (first != null) PaymentController.Instance.OnPackPurchaseComplete.Tell(pack.id, false);
    }
}
