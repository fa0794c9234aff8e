namespace Duzu;

// The catalogue: what servers sell besides coins and cash, some of it only for a while.
public sealed partial class StoreController
{
    /// <summary>The catalogue by package.</summary>
    internal Dictionary<string, NewStoreConfig> NewStoreConfigs { get; } = [];
    private readonly Dictionary<string, string> m_exclusiveInventoryItems = [];
    private Dictionary<string, Dictionary<string, ItemViewMeta>> ItemPackViewMeta_ = [];
    private Dictionary<string, long> storePackExpiryTime_ = [];
    internal List<string> StoreShowItems { get; private set; } = [];
    /// <summary>Whether the server has sent the list of packs that the player sees, be it an empty one.</summary>
    private bool hasShowItems_;
    internal CurrentSaleMeta? CurrentSaleMeta_ { get; private set; }
    /// <summary>The version of the catalogue that the server has named. The one on the disk follows later.</summary>
    private string catalogueVersion_ = "";
    private int showcount_;

    /// <summary>Adds a catalogue's packs; a later catalogue replaces packs of the same id.</summary>
    public void Take(NewStoreConfiguration catalogue)
    {
        foreach (var pack in catalogue.packs.Where(pack => pack.Pkg_Id.Length > 0)) NewStoreConfigs[pack.Pkg_Id] = pack;
        PaymentController.Instance.AddNewProduct(GetItemsPaymentConfig());
        OnCatalogueChanged();
    }

    /// <summary>Stores what a login tells of the catalogue; what it leaves out stays as it was.</summary>
    public void Take(StoreCatalogueLogin told)
    {
        if (told.storeItems == null) return;
        (StoreShowItems, hasShowItems_) = (told.storeItems, true);
        catalogueVersion_ = told.storeItemsConfig?.version ?? DuzuCache.NewStoreConfigVersion;
        if (told.timeLeftForStorePacks != null)
            storePackExpiryTime_ = told.timeLeftForStorePacks.ToDictionary(pack => pack.Key, pack => Utils.MillisecondsNow() + pack.Value);
        if (told.storeItemViewMeta != null) OnItemViewMetaReceived(told.storeItemViewMeta, told.currentSaleItem);
        if (told.storeItemsConfig?.config is { } catalogue) Take(catalogue);
        else OnCatalogueChanged();
    }

    private void OnCatalogueChanged()
    {
        SetExclusiveInventoryItems();
        CalculateShowCount(activateHighlight: true);
        EndOffers();
    }

    /// <summary>The catalogue's things that cost money, for the till.</summary>
    private TW.ConfigObj GetItemsPaymentConfig() => new()
    {
        packs = [.. NewStoreConfigs.Values.Where(pack => pack.Purchase_Type == ItemTypes.Money && pack.Price.Count > 0).Select(pack => new TW.ConfigItem
        {
            pkg_id = pack.Pkg_Id, price = pack.Price, description_text = NameOf(pack), image = CardOf(pack)?.Picture ?? "Art/gift",
            grantItems = new() { collectable = 1 },
        })],
    };

    public void OnItemViewMetaReceived(Dictionary<string, Dictionary<string, ItemViewMeta>>? itemViewMeta, CurrentSaleMeta? itemSaleMeta) =>
        (ItemPackViewMeta_, CurrentSaleMeta_) = (itemViewMeta ?? [], itemSaleMeta);
    public ItemViewMeta? GetItemViewMeta(string storeItemType, string pkgId) => ItemPackViewMeta_.GetValueOrDefault(storeItemType)?.GetValueOrDefault(pkgId);

    /// <summary>The thing that is on sale; null when there is none, or not any more.</summary>
    public NewStoreConfig? GetStoreConfigForItemInSale(out ItemViewMeta? viewMeta)
    {
        viewMeta = CurrentSaleMeta_ is { SaleId.Length: > 0 } sale ? GetItemViewMeta(sale.StoreItemType, sale.PkgId) : null;
        return viewMeta?.SaleMeta is { } meta && meta.EndTime > Utils.SecondsNow() ? NewStoreConfigs.GetValueOrDefault(CurrentSaleMeta_!.PkgId) : null;
    }

    /// <summary>The pack in which a thing is sold; null when it isn't sold alone for money now.</summary>
    public NewStoreConfig? SoldAlone(TokkaraPassReward.RewardType type, string id) =>
        NewStoreConfigs.GetValueOrDefault(GetExclusiveInventoryItemPackId($"{type}_{id.Split('_')[^1]}")) is { Purchase_Type: ItemTypes.Money } pack
            && canBuyBtnIntractable(pack) && !IsOver(pack)
            ? pack
            : null;

    /// <summary>The ends of sales, in milliseconds.</summary>
    private IEnumerable<long> SaleEnds =>
        storePackExpiryTime_.Values.Concat(from type in ItemPackViewMeta_.Values from item in type.Values let sale = item.SaleMeta where sale != null
            select sale.EndTime * 1000);

    /// <summary>Whether a pack can be bought: one that was sold only for a while can't when that is over.</summary>
    public bool canBuyBtnIntractable(NewStoreConfig pack) =>
        GetItemViewMeta(pack.Type, pack.Pkg_Id) is not { } meta || meta.SaleMeta is { } sale && sale.EndTime > Utils.SecondsNow();

    /// <summary>Lists the packs of things that only the store sells, by the things' names.</summary>
    private void SetExclusiveInventoryItems()
    {
        m_exclusiveInventoryItems.Clear();
        foreach (var pack in StoreShowItems.Select(id => NewStoreConfigs.GetValueOrDefault(id)).OfType<NewStoreConfig>()
            .Where(pack => pack.Type == ItemTypes.Exclusive))
            foreach (var (kind, id) in ThingsOf(pack)) m_exclusiveInventoryItems.TryAdd($"{kind}_{id}", pack.Pkg_Id);
    }

    /// <summary>The things in a pack by kind and id, also what is only lent.</summary>
    private static IEnumerable<(string Kind, string Id)> ThingsOf(NewStoreConfig pack) => pack.GrantItems.SelectMany(thing => thing.Key is "rent" or "rent_2"
        ? TokkaraPassReward.FromMap(Records.ToNode(new Dictionary<string, string> { [thing.Key] = thing.Value }))
            .Select(lent => ($"{lent.type}", lent.rentedAsset?.assetId ?? ""))
        : [(thing.Key, thing.Value)]);

    /// <summary>The id of the only pack that has a thing.</summary>
    /// <param name="viewName">The thing's name, such as "dice_7".</param>
    /// <returns>Empty for what can be had elsewhere, too.</returns>
    public string GetExclusiveInventoryItemPackId(string viewName) => m_exclusiveInventoryItems.GetValueOrDefault(viewName, "");

    /// <summary>Whether a pack is shown. Packs are hidden when the player owns something in them, or this version of the game doesn't know it.</summary>
    public static bool CheckToShowItems(Dictionary<string, string> grantItems) => !grantItems.Any(thing => InventoryController.Instance.IsInventoryIdOwned(
        thing.Key, thing.Value)
        || InventoryController.GetTypeFromString(thing.Key) is InventoryCardType.DICE or InventoryCardType.FRAME or InventoryCardType.EMOJIPACK
            && InventoryController.Instance.GetInventoryCardInfo(InventoryController.GetTypeFromString(thing.Key), thing.Value) == null);

    /// <summary>Has the lobby point to the store when it sells other packs than the last time.</summary>
    private void CalculateShowCount(bool activateHighlight)
    {
        showcount_ = StoreShowItems.Count(id => NewStoreConfigs.TryGetValue(id, out var pack) && CheckToShowItems(pack.GrantItems));
        var current = $"{StoreShowItems.Count}_{showcount_}_{catalogueVersion_}_show";
        if (StoreShowItems.Count == 0 || DuzuCache.StoredStoreItems == current) return;
        // What has just been sold out is no news.
        if (activateHighlight && StoreShowItems.Exists(id => !NewStoreConfigs.TryGetValue(id, out var pack) || canBuyBtnIntractable(pack)))
            DuzuCache.ShowStoreHighlight = true;
        DuzuCache.StoredStoreItems = current;
    }

    internal IEnumerable<NewStoreConfig> Shown(params string[] types) => StoreShowItems.Select(id => NewStoreConfigs.GetValueOrDefault(id))
        .OfType<NewStoreConfig>()
        .Where(pack => types.Contains(pack.Type) && pack.Price.Count > 0 && CheckToShowItems(pack.GrantItems) && !IsOver(pack));

    /// <summary>
    /// The packs in the order in which the open store shows them. What has been bought stays there, covered, until the store opens anew: nothing moves up under
    /// a finger.
    /// </summary>
    private readonly List<string> onShelf_ = [];

    internal IEnumerable<NewStoreConfig> OnShelf(params string[] types)
    {
        var now = Shown(types).Select(pack => pack.Pkg_Id).ToArray();
        bool IsOfThese(string id) => types.Contains(NewStoreConfigs[id].Type);
        onShelf_.RemoveAll(id => IsOfThese(id) && !now.Contains(id) && !IsOwned(NewStoreConfigs[id]));
        onShelf_.AddRange(now.Except(onShelf_).ToArray());
        return onShelf_.Where(IsOfThese).Select(id => NewStoreConfigs[id]);
    }

    private readonly Dictionary<(InventoryCardType, string), bool> wasOwned_ = [];

    /// <summary>Whether the player owned a thing when the store opened: what is bought after that keeps its place, too.</summary>
    internal bool WasOwned(InventoryCardInfo card) =>
        wasOwned_.TryGetValue((card.type, card.assetId), out var was) ? was : wasOwned_[(card.type, card.assetId)] = card.IsOwned;

    private readonly Dictionary<string, bool> wasSoldOut_ = [];

    /// <summary>Whether a pack was sold out already when the store opened.</summary>
    internal bool WasSoldOut(NewStoreConfig pack) =>
        wasSoldOut_.TryGetValue(pack.Pkg_Id, out var was) ? was : wasSoldOut_[pack.Pkg_Id] = !IsOwned(pack) && !canBuyBtnIntractable(pack);

    internal static bool IsOwned(NewStoreConfig pack) => !CheckToShowItems(pack.GrantItems) || Instance.IsBought(pack.Pkg_Id);

    /// <summary>Counts which packs of the catalogue the player finds in the store.</summary>
    internal void CountShowItems()
    {
        if (!hasShowItems_)
        {
            TW.StatsController.CountV2("debug", 1, "buy_popup_new", "show_items", "null");
            return;
        }
        foreach (var id in StoreShowItems.Where(id => !NewStoreConfigs.ContainsKey(id)))
            TW.StatsController.CountV2("debug", 1, "buy_popup_new", "show_items", "absent", id);
        var starters = Shown(ItemTypes.Starter).ToArray();
        var starter = BundleController.Instance.At(ItemTypes.Starter).FirstOrDefault(BundleController.Instance.CanBuy);
        if (starter != null) foreach (var _ in starters) TW.StatsController.CountV2("debug", 1, "starter_pack_visible", "", "TRUE");
        foreach (var _ in Shown(ItemTypes.Promo)) TW.StatsController.CountV2("debug", 1, "promo_pack_visible", "", "TRUE");
        TW.StatsController.CountV2("debug", 1, "buy_popup_new", "show_starter",
            starters.Length == 0 ? "" : starter is { CountDownTimer: true } ? "timerRunning" : "timerNotRunning");
    }

    private bool IsOver(NewStoreConfig pack) => storePackExpiryTime_.TryGetValue(pack.Pkg_Id, out var end) && Utils.MillisecondsNow() > end;

    internal long SecondsLeft(NewStoreConfig pack) =>
        storePackExpiryTime_.TryGetValue(pack.Pkg_Id, out var end)
            ? Math.Max(0, Utils.GetTimeRemaining(end)) / 1000
            : Math.Max(0, (GetItemViewMeta(pack.Type, pack.Pkg_Id)?.SaleMeta?.EndTime ?? 0) - Utils.SecondsNow());

    /// <summary>The thing in a pack; null for coins, cash and what this version of the game doesn't know.</summary>
    internal static InventoryCardInfo? CardOf(NewStoreConfig pack) =>
        ThingsOf(pack).Select(thing => InventoryController.Instance.GetInventoryCardInfo(InventoryController.GetTypeFromString(thing.Kind), thing.Id))
            .FirstOrDefault(card => card != null);

    internal static string NameOf(NewStoreConfig pack) =>
        LanguageManager.Instance.GetText(CardOf(pack)?.Item.Title ?? TWLanguageManager.Instance.KnownOr(pack.ProductName, "SPECIAL_OFFER_TOKEN"));

    /// <summary>Buys a pack: for coins or cash after a question, for money by the checkout.</summary>
    internal async Task onPurchaseConfirmed(NewStoreConfig pack, Button button)
    {
        if (pack.Purchase_Type is not (ItemTypes.Coins or ItemTypes.Cash))
        {
            PaymentController.Instance.Purchase(pack.Pkg_Id, pack.Type is ItemTypes.Starter or ItemTypes.Promo ? "buyPopupCardNew_starter" : "ItemCard");
            return;
        }
        var contents = pack.GrantItems.ToDictionary(thing => thing.Key == ItemTypes.Chips ? ItemTypes.Coins : thing.Key, thing => thing.Value);
        await Buy(button, pack.Pkg_Id, pack.Purchase_Type, (long)pack.Price[0], "store_item_purchase", TokkaraPassReward.FromMap(Records.ToNode(contents)));
    }

    /// <param name="currency">"coins" or "cash".</param>
    /// <param name="source">What the player wants, for statistics when they can't pay.</param>
    /// <param name="contents">What is in the pack, which is shown afterwards.</param>
    /// <returns>Whether the player has it now.</returns>
    internal async Task<bool> Buy(Button button, string pack, string currency, long price, string source, List<TokkaraPassReward> contents)
    {
        if (!await PurchaseConfirmation.Ask(currency, price, source) || !await InventoryController.Instance.BuyPack(button, pack, contents)) return false;
        bought_.Add(pack);
        CalculateShowCount(activateHighlight: false);
        Tell();
        return true;
    }

    private readonly HashSet<string> bought_ = [];

    /// <summary>Whether a pack was bought for coins or cash since the store opened. Its card stays covered until the store opens anew.</summary>
    internal bool IsBought(string pack) => bought_.Contains(pack);
}

public static partial class StoreSections
{
    /// <summary>The section of things that only the store sells, and only for a while.</summary>
    public static readonly StoreSection Exclusive = Legendary(order: -1, isSoldOut: false);
    /// <summary>The section of things whose sale has ended a short while ago, behind all others.</summary>
    public static readonly StoreSection SoldOut = Legendary(order: 8, isSoldOut: true);

    private static StoreSection Legendary(int order, bool isSoldOut) => new()
    {
        Name = ItemTypes.Exclusive, Tab = StoreSectionType.Looks, Token = "PROMO_LEGENDARY", Order = order, IsAtTheTable = !isSoldOut,
        CardView = "Widgets/ExclusiveItemCard",
        GetCardsData = () => StoreController.Instance.OnShelf(ItemTypes.Exclusive)
            .Where(pack => StoreController.Instance.WasSoldOut(pack) == isSoldOut).Select(Sell),
    };

    public static readonly StoreSection Items = new()
    {
        Name = "items", CardView = "Widgets/BuyPopupCardnew", Tab = StoreSectionType.Looks, Token = "STORE_TAB_LOOKS",
        // The starter pack is among the bundles, as long as it's offered.
        GetCardsData = () => StoreController.Instance.OnShelf(ItemTypes.Promo, ItemTypes.Item).Select(Sell),
    };

    private static StoreFeatureCardData Sell(NewStoreConfig pack)
    {
        var (card, isMoney, isOwned) = (StoreController.CardOf(pack), pack.Purchase_Type == ItemTypes.Money, StoreController.IsOwned(pack));
        var isSoldOut = !isOwned && !StoreController.Instance.canBuyBtnIntractable(pack);
        return new()
        {
            title = StoreController.NameOf(pack), pkgId = isMoney ? pack.Pkg_Id : "", Kind = card?.Kind ?? "", Picture = card?.Picture ?? "Art/gift",
            Rarity = card?.rarity ?? "",
            Currency = isMoney ? "" : pack.Purchase_Type == ItemTypes.Cash ? "Art/cash" : "Art/coin",
            price = isMoney ? BundleController.PriceOf(pack.Pkg_Id, pack.Price) : Utils.GetLocaleNumber((long)pack.Price[0]),
            IsOwned = isOwned, IsSoldOut = isSoldOut, Tag = isSoldOut ? "STORE_SOLD_OUT" : "", Pack = pack, Thing = card,
            OfferLeft = isOwned || pack.Type == ItemTypes.Item ? null : () => StoreController.Instance.SecondsLeft(pack),
            OnCardClicked = button => Log.Watch(StoreController.Instance.onPurchaseConfirmed(pack, button)),
        };
    }
}
