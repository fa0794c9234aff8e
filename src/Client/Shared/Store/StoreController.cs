namespace Duzu;

/// <summary>What the server sells for money and gives away at this moment.</summary>
public sealed partial class StoreController : AbstractController<StoreController>
{
    private StoreTagConfig StoreTagConfig = new();

    public IapPackages ViewData { get; private set; } = new();
    /// <summary>The packs for players at a table.</summary>
    public IapPackages GameIap { get; private set; } = new();
    public GameIapNudgeConfig gameIapNudgeConfig { get; private set; } = new();
    /// <summary>The sale of coins or cash that the server wants players to hear of; null when there is none.</summary>
    internal static EligibleOfferMeta? EligibleOfferMeta => UserController.GetCurrentUser()?.EligibleOfferMeta;
    /// <summary>Seconds until the sale of coins or cash ends; 0 when there is none.</summary>
    /// <param name="currency">"coins" or "cash".</param>
    internal static long SaleLeft(string currency) =>
        EligibleOfferMeta is { } offer && offer.offerPackType == "/store/" + currency ? Math.Max(0, Utils.GetTimeRemaining(offer.offerEndTime)) / 1000 : 0;
    /// <summary>Names of sections that come before all others, the first one on top.</summary>
    public List<string> storePriorityList { get; private set; } = [];

    /// <summary>The packs of coins, the smallest first.</summary>
    public List<MoneyPack> Coins => MoneyPack.Read(ViewData.coinsPacksInfo, ItemTypes.Coins, StoreTagConfig);
    public List<MoneyPack> Cash => MoneyPack.Read(ViewData.gemsPacksInfo, ItemTypes.Cash, StoreTagConfig);
    public List<MoneyPack> PacksOf(string currency) => currency == ItemTypes.Cash ? Cash : Coins;
    /// <summary>Whether cash is sold at tables. Coins are sold there only when cash isn't.</summary>
    internal bool CashPackAvailable() => GameIap.gemsPacksInfo.Count > 0;
    internal List<MoneyPack> GetPackItems() =>
        CashPackAvailable()
            ? MoneyPack.Read(GameIap.gemsPacksInfo, ItemTypes.Cash, StoreTagConfig)
            : MoneyPack.Read(GameIap.coinsPacksInfo, ItemTypes.Coins, StoreTagConfig);

    /// <summary>The pack whose sale adds the most percent; null when none is on sale.</summary>
    internal static MoneyPack? GetHighestOfferPackResponse(IEnumerable<MoneyPack> packItems) =>
        packItems.Where(pack => pack.isOnSale).MaxBy(pack => pack.salePercent);
    /// <summary>The goods that a section has at the moment.</summary>
    internal static StoreFeatureCardData[] GetActiveFeatureCards(StoreSection section) => LobbyEntries.Ask(() => section.GetCardsData().ToArray(), []);

    /// <summary>Whether bundles show their things in play, one after the other.</summary>
    internal static bool EligibleForStoreBundleAnim() => ExperimentController.Variant(ExperimentNames.DUZU_STORE_BUNDLE_ANIM) > 1;

    /// <summary>The names of the sections and bundles that were counted as seen, once until the program ends.</summary>
    internal static HashSet<string> statsent { get; } = [];

    /// <summary>Told when some section has other goods than before.</summary>
    public News OnStorePackDataRefresh { get; } = new();
    public void Tell() => OnStorePackDataRefresh.Tell();

    /// <summary>The price of a pack in rupees, then in dollars; empty when it isn't in the catalogue.</summary>
    internal static IReadOnlyList<double> PricesOf(string pack) =>
        (ConfigurationController.Instance.StoreConfiguration.GetPackInfo(pack) ?? PaymentController.Instance.Products.GetValueOrDefault(pack))?.price ?? [];

    public void OnStoreTagConfigReceived(StoreTagConfig tags) => StoreTagConfig = tags;

    /// <summary>Stores the store's part of a login, a receipt or a purchase; what it leaves out stays as it was.</summary>
    public void Take(StoreLogin told)
    {
        if (told.storePriorityOrder != null) storePriorityList = told.storePriorityOrder;
        if (told.viewData == null && told.gameIap == null) return;
        (ViewData, GameIap) = (told.viewData ?? ViewData, told.gameIap ?? GameIap);
        foreach (var (_, pack) in Discounted)
            foreach (var offer in pack.grantInfo.discountInfo!.offerApplied.Values)
                if (offer.Remove("timer_delta", out var left) && long.TryParse(left, out var delta)) offer["end_time"] = $"{Utils.MillisecondsNow() + delta}";
        EndOffers();
    }

    public void ExtendedUserDataReceived(StoreExtended told)
    {
        (oocPackMultiplier_, cashSpentForPurr_, gameIapNudgeConfig) = (told.oocPackMultiplier, told.cash_spent_for_purr, told.gameIapNudgeConfig ?? new());
        if (told.storeRewardMeta != null) OnStoreRewardConfigReceived(told.storeRewardMeta);
    }

    internal void OnStoreVisited()
    {
        StoreVisitCountInSession++;
        onShelf_.Clear();
        wasOwned_.Clear();
        wasSoldOut_.Clear();
        bought_.Clear();
    }

    /// <summary>How often the player has opened the store since signing in.</summary>
    public int StoreVisitCountInSession { get; private set; }

    /// <summary>News of the store for the lobby, besides what the <see cref="StoreLobbyFooterTooltip"/> tells.</summary>
    public LobbyNews? News => EligibleOfferMeta == null && DailyStoreRewardLobbyToolTip
        ? new($"store_gift {Utils.Today()}", "STORE_NEWS_GIFT") { Picture = "Art/gift" }
        : DuzuCache.ShowStoreHighlight && showcount_ > 0
            ? new($"store_new {DuzuCache.StoredStoreItems}", "STORE_NEWS_THINGS") { Args = new() { ["NUM"] = $"{showcount_}" } }
        : null;
}

public sealed class StoreFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        storeEntry_, coinSaleEntry_, cashSaleEntry_,
        StoreSections.Gift, StoreSections.CashGift, StoreSections.Coins, StoreSections.Cash, StoreSections.Epp, StoreSections.Exclusive, StoreSections.Items,
        StoreSections.Dice, StoreSections.Frames, StoreSections.Boards, StoreSections.Pawns, StoreSections.Trails, StoreSections.Emojis, StoreSections.Rentals,
        StoreSections.SoldOut,
        new ServerDocument("NewStoreConfiguration", "storeItemConfigVersion", "tw:t:NewStoreConfigVersion")
            {
                Document = "storeItemsConfig.config", Version = "storeItemsConfig.version",
                Take = catalogue => StoreController.Instance.Take(Records.Read<NewStoreConfiguration>(catalogue)),
            },
        new ServerDocument("StoreTagConfiguration", "storeTagConfigVersion", "tw:t:StoreTagConfigVersion")
            {
                Document = "storeTagsV2", Version = "storeTagsV2.version",
                Take = tags => StoreController.Instance.OnStoreTagConfigReceived(Records.Read<StoreTagConfig>(tags)),
            },
        new ServerDocument("OfferRoundingLogicConfiguration", "offerRoundingLogicConfigVersion", "tw:t:OfferRoundingLogicConfigVersion")
            {
                Document = "offerRoundingLogicConfig", Version = "offerRoundingLogicConfigVersion",
                Take = rules => OfferRoundingLogicController.Told = Records.Read<OfferRoundingLogicConfigData>(rules),
            },
    ];

    public override void OnLogin(UserGetResponse answer)
    {
        if (answer.OfflineUser) return;
        StoreController.Instance.Take(answer.user.Part<StoreLogin>());
        StoreController.Instance.Take(answer.user.Part<StoreCatalogueLogin>());
        // It opens at once, also the first time.
        Views.Prepare("Popups/Lobby/BuyPopup_New");
    }

    public override void OnExtendedLogin(UserGetExtendedResponse answer) => StoreController.Instance.ExtendedUserDataReceived(answer.Part<StoreExtended>());
    public override void OnReceipt(ReceiptGetResponse receipt)
    {
        StoreController.Instance.Take(receipt.Part<StoreLogin>());
        StoreController.Instance.Take(receipt.Part<StoreCatalogueLogin>());
    }

    public override void OnPurchase(PurchaseResult result)
    {
        StoreController.Instance.Take(result.Part<StoreLogin>());
        StoreController.Instance.Take(result.Part<StoreCatalogueLogin>());
    }

    private static readonly LobbyEntry coinSaleEntry_ = Sale(ItemTypes.Coins, "Art/coins-medium", "STORE_TAB_COINS", () => StoreController.Instance.Coins);
    private static readonly LobbyEntry cashSaleEntry_ = Sale(ItemTypes.Cash, "Art/cash-medium", "STORE_TAB_CASH", () => StoreController.Instance.Cash);

    private static LobbyEntry Sale(string currency, string picture, string token, Func<List<MoneyPack>> packs) => new()
    {
        Name = currency + "_sale", Place = LobbyPlace.Offer, FeatureSprite = picture, TitleText = token, Colour = "teal",
        IsThere = () => StoreController.GetHighestOfferPackResponse(packs()) != null,
        Note = () => $"+{StoreController.GetHighestOfferPackResponse(packs())?.salePercent}%",
        OnCardClick = ActionShowStore.Create(currency, source: "lobby_sale").RunAction,
    };

    private static readonly LobbyEntry storeEntry_ = new()
    {
        Name = "store", Place = LobbyPlace.Footer, KeptPlace = 1, FeatureSprite = "Art/shop", TitleText = "FOOTER_SHOP",
        Badge = () => StoreController.Instance.PresentCount, CanShowRedDot = () => DuzuCache.ShowStoreHighlight,
        Shines = () => DuzuCache.ShowStoreHighlight,
        Feature = DuzuFeature.STORE, News = () => StoreController.Instance.News, ToolTip = "Widgets/StoreLobbyFooterTooltip",
        OnCardClick = () => OpenFromLobby("footer"),
    };

    internal static void OpenFromLobby(string source)
    {
        TW.StatsController.CountV2("button", 1, "store", "items");
        ActionShowStore.Create(source: source).RunAction();
        PopupController.Instance.GetPopup(POPUPS.STORE_POPUP_NEW, true)?.GetComponent<BuyPopupnew>()?.HandleStoreBtnClickScrollConditions();
    }
}
