namespace Duzu;

/// <summary>The bundles that are on sale at this moment.</summary>
public sealed partial class BundleController : AbstractController<BundleController>
{
    private readonly Dictionary<string, IBundleProvider> FeatureBundleProviders = [];
    private Dictionary<string, BundlePackData>? cachedBundlePacks_;
    private List<BundlePackMetaData>? cachedBundleMetaPacks_;
    private BundleConfig? bundleConfig_;
    private BundleMeta? told_;
    /// <summary>The day, by the server's clock, of the purchases that are counted.</summary>
    private DateTime countedOn_;
    private DateTime toldOn_;

    /// <summary>Told when other bundles are on sale, or pictures of them have come.</summary>
    public News Changed { get; } = new();

    public bool IsBundleConfigLoaded => bundleConfig_ != null;
    public float AutoScrollDelay => bundleConfig_?.AutoScrollDelay ?? 0;

    protected override void Initialize()
    {
        countedOn_ = Now.Date;
        // The server tells what begins within a day.
        _ = new Renewal(this, () => told_ != null && toldOn_ != Now.Date && SceneController.Instance.IsInLobby(),
            () => UserController.Instance.AskForRewardsConfig());
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);
        Follow(InventoryController.Instance.OnInventoryUpdate, Tell);
        // Only presents on top of a pack: its own things have others to take their place.
        Follow(InventoryController.Instance.OnInventoryUpdate, new OwnedMeanwhile(this,
            () => BundlePacks.Values.SelectMany(pack => pack.Rewards).SelectMany(TokkaraPassReward.DeserializeBulk),
            () => Log.Watch(UserController.Instance.AskForRewardsConfig())).LookSoon);
    }

    public void OnUserLogin(BundlesConfiguration document)
    {
        bundleConfig_ = new(document);
        Apply();
    }

    /// <summary>Stores what the server says of the bundles for this player, and applies it once the configuration is there, too.</summary>
    public void ParseBundleMetaData(BundleMeta? data)
    {
        if (data == null) return;
        (told_, countedOn_, toldOn_) = (data, Now.Date, Now.Date);
        Apply();
    }

    private void Apply()
    {
        if (bundleConfig_ is not { } config || told_ is not { } told) return;
        ResetBundleConfigState();
        config.BundlePacksMeta.AddRange((told.bundleMeta ?? []).Where(meta => tryApplyBundleMeta(meta, true)));
        foreach (var (feature, metas) in told.featureBundleMeta ?? [])
            config.FeatureBundleMeta[feature] = [.. metas.Where(meta => tryApplyBundleMeta(meta, feature != BundleMeta.OfferBundle))];
        InvalidateMergedBundleCaches();
        FetchBundlePacks();
        DownloadBundleAssets();
        Tell();
    }

    internal static Vantor.AssetBundleDetails BackgroundOf(BundlePackData pack) => new()
    {
        name = pack.AssetBundleName, type = AssetBundleType.SPECIALOFFER, version = pack.AssetBundleVersion,
    };

    /// <summary>Fetches the backgrounds, so that they are there when somebody looks.</summary>
    private void DownloadBundleAssets()
    {
        foreach (var pack in BundlePacks.Values.Where(pack => pack.AssetBundleName.Length > 0))
            AssetBundleRequestController.Instance.DownloadBundle(BackgroundOf(pack), () => { }, DownloadPriority.PREVIEW);
    }

    /// <summary>Fills a bundle with what the server has for this player. False when it's still open what the bundle holds.</summary>
    private bool tryApplyBundleMeta(BundlePackMetaData meta, bool mergeMetaRewardsIntoItems)
    {
        if (BundlePacks.GetValueOrDefault(meta.PackageId) is not { } pack) return true;
        pack.ApplyMeta(meta, mergeMetaRewardsIntoItems);
        return !pack.HasUnresolvedRewardRef;
    }

    private void ResetBundleConfigState()
    {
        bundleConfig_?.Reset();
        InvalidateMergedBundleCaches();
    }

    public void InvalidateMergedBundleCaches() => (cachedBundlePacks_, cachedBundleMetaPacks_) = (null, null);

    public void RegisterFeatureBundleProvider(string featureName, IBundleProvider provider)
    {
        if (FeatureBundleProviders.TryAdd(featureName, provider)) InvalidateMergedBundleCaches();
    }

    /// <summary>The bundle that a feature has put on the store's shelf; null for none.</summary>
    public BundlePackData? OfFeature(string featureName) =>
        FeatureBundleProviders.GetValueOrDefault(featureName)?.GetFeatureBundlePacks() is { } own
            ? At(BundleShelf.Place).FirstOrDefault(pack => own.ContainsKey(pack.PackageId))
            : null;

    /// <summary>All bundles by package id; of two with the same id the configured one comes before a feature's.</summary>
    public IReadOnlyDictionary<string, BundlePackData> BundlePacks
    {
        get
        {
            if (cachedBundlePacks_ != null) return cachedBundlePacks_;
            var packs = new Dictionary<string, BundlePackData>(bundleConfig_?.BundlePacks ?? []);
            foreach (var (id, pack) in FeatureBundleProviders.Values.SelectMany(provider => provider.GetFeatureBundlePacks()
                ?? new Dictionary<string, BundlePackData>()))
                packs.TryAdd(id, pack);
            return cachedBundlePacks_ = packs;
        }
    }

    /// <summary>What the server says of the store's bundles for this player.</summary>
    public IReadOnlyList<BundlePackMetaData> BundleMetaPacks =>
        cachedBundleMetaPacks_ ??= [.. (bundleConfig_?.BundlePacksMeta ?? [])
            .Concat(FeatureBundleProviders.Values.SelectMany(provider => provider.GetFeatureBundleMetaPacks() ?? [])).DistinctBy(meta => meta.PackageId)];

    /// <summary>What the server says of the bundles in another place for this player; null when there are none.</summary>
    public List<BundlePackMetaData>? GetMetaSpecificBundles(string featureName) => bundleConfig_?.FeatureBundleMeta.GetValueOrDefault(featureName);

    private IEnumerable<BundlePackMetaData> AllMetas => BundleMetaPacks.Concat(bundleConfig_?.FeatureBundleMeta.Values.SelectMany(metas => metas) ?? []);
    public BundlePackMetaData? GetBundlePackMetaDataForPackageId(string packageId) => AllMetas.FirstOrDefault(meta => meta.PackageId == packageId);
    public BundlePackData? Find(string packageId) => BundlePacks.GetValueOrDefault(packageId);
    /// <summary>The id of a pack's bundle; empty for an unknown one.</summary>
    public string GetBundleId(string packageId) => Find(packageId)?.BundleId ?? "";

    /// <summary>The bundle in the store that brings a thing; empty for none.</summary>
    public string GetPackIdForInventoryItem(TokkaraPassReward.RewardType type, string id) =>
        At(BundleShelf.Place).FirstOrDefault(pack => CanBuy(pack)
            && pack.Items.Shown().Exists(item => item.type == type && item.GetId().Split('_')[^1] == id.Split('_')[^1]))?.PackageId
            ?? "";

    /// <summary>Tells <see cref="PaymentController"/> of all bundles.</summary>
    public void FetchBundlePacks() => PaymentController.Instance.AddNewProduct(new()
    {
        packs = [.. BundlePacks.Values.Select(pack => ProductOf(pack.PackageId, pack.TitleText, PricesOf(pack)))],
    });

    /// <summary>The product of a bundle for <see cref="PaymentController"/>.</summary>
    internal static TW.ConfigItem ProductOf(string id, string title, IEnumerable<double> prices) => new()
    {
        pkg_id = id, price = [.. prices], image = "Art/bundle", description_text = LanguageManager.Instance.GetText(TitleOf(title)),
    };

    /// <summary>Bundles that players find in a place, as long as they last.</summary>
    /// <param name="place">"store", or a feature's name.</param>
    public IEnumerable<BundlePackData> At(string place) => from meta in MetasAt(place)
                                                           let pack = Find(meta.PackageId)
                                                           where pack != null && pack.IsAvailable(meta) && IsOn(pack) && !IsOwned(pack) && IsReady(pack)
                                                           select pack;

    private IEnumerable<BundlePackMetaData> MetasAt(string place) => place == BundleShelf.Place ? BundleMetaPacks
        : (GetMetaSpecificBundles(place) ?? []).Concat(FeatureBundleProviders.GetValueOrDefault(place)?.GetFeatureBundleMetaPacks() ?? []);

    internal static bool IsOn(BundlePackData pack) => Now is var now && !(pack.Begins > now) && !(pack.Ends < now);
    internal static DateTime Now => Utils.EpochUTC.AddMilliseconds(UserController.Instance.ServerNow);

    /// <summary>Whether the player owns every thing in the bundle that can be owned, so that only money would be left to buy.</summary>
    private static bool IsOwned(BundlePackData pack) =>
        pack.Items.Concat(pack.SelectableItems?.Options ?? []).Where(item => TokkaraPassReward.Of(item) is { IsAssetReward: true }).ToArray() is
        {
            Length: > 0
        } things
            && Array.TrueForAll(things, item => item.IsOwned());

    public static bool IsAnyItemInBundleOwned(BundlePackData pack) => pack.Items.Exists(item => TokkaraPassReward.Of(item).IsAssetReward && item.IsOwned());

    /// <summary>Whether the pictures of everything in the bundle have been loaded.</summary>
    private static bool IsReady(BundlePackData pack) =>
        pack.Items.Concat(pack.SelectableItems?.Options ?? []).Shown().Concat(pack.Rewards.SelectMany(TokkaraPassReward.DeserializeBulk))
            .All(RewardAssets.EnsureAssetAvailable);

    /// <summary>Whether the bundle can be bought now, and not only on another day.</summary>
    public bool CanBuy(BundlePackData pack) => SecondsUntilNext(pack) == 0;
    /// <summary>Seconds until the bundle can be bought again; 0 when it can be bought now.</summary>
    public long SecondsUntilNext(BundlePackData pack)
    {
        ForgetYesterday();
        return GetBundlePackMetaDataForPackageId(pack.PackageId) is { } meta && meta.DailyCount >= pack.DailyCap
            ? (long)(Now.Date.AddDays(1) - Now).TotalSeconds + 1
            : 0;
    }

    private void ForgetYesterday()
    {
        if (countedOn_ == Now.Date) return;
        countedOn_ = Now.Date;
        foreach (var meta in AllMetas) meta.DailyCount = 0;
    }

    /// <summary>Seconds until the bundle ends; 0 for one that stays.</summary>
    public long SecondsLeft(BundlePackData pack) => pack is { CountDownTimer: true, Ends: { } end } ? Math.Max(0, (long)(end - Now).TotalSeconds) : 0;

    private void OnPurchase(string packageId, bool isBought)
    {
        if (!isBought) return;
        OnBundlePurchase(packageId);
        // Some bundles are only for players who haven't paid yet.
        if (UserController.GetCurrentUser() is { IsPayer: false }) Log.Watch(UserController.Instance.AskForRewardsConfig());
    }

    /// <summary>Counts a purchase on this device, until the server tells its own count.</summary>
    public void OnBundlePurchase(string packageId)
    {
        if (Find(packageId) is not { } pack) return;
        if (GetBundlePackMetaDataForPackageId(packageId) is { } meta)
        {
            IncrementBundlePurchaseCount(meta);
            TW.StatsController.CountV2("purchase", 1, "bundle", $"{packageId}_{pack.BundleId}");
        }
        foreach (var provider in FeatureBundleProviders.Values) provider.OnBundlePurchased(packageId);
        Tell();
    }

    public static void IncrementBundlePurchaseCount(BundlePackMetaData meta)
    {
        meta.DailyCount++;
        meta.TotalCount++;
    }

    /// <summary>Tells listeners now, and when the next bundle begins or ends.</summary>
    internal void Tell()
    {
        Cancel(nameof(Tell));
        ForgetYesterday();
        var now = Now;
        var changes = BundlePacks.Values.SelectMany(pack => new[] { pack.Begins, pack.Ends }).OfType<DateTime>().Append(now.Date.AddDays(1))
            .Where(time => time > now).ToArray();
        Schedule(Tell, Clock.UtcNow.AddMilliseconds((changes.Min() - now).TotalMilliseconds + 1));
        Changed.Tell();
        StoreController.Instance.Tell();
    }

    /// <summary>What the bundle saves over the price of its parts, as "−35%"; empty for hardly anything.</summary>
    public static string SavingOf(BundlePackData pack) => pack.DiscountTokenText switch
    {
        BundlePackData.PercentOff => $"−{pack.Discount_Qty}%",
        { Length: > 0 } token when TWLanguageManager.Instance.ContainsToken(token) => LanguageManager.Instance.GetText(token,
            ("NUM", token == "FREE_COIN" && long.TryParse(pack.Discount_Qty, out var coins)
                    ? Utils.GetLocaleNumber(coins)
                    : pack.Discount_Qty), ("DICE", pack.Discount_Qty)),
        _ => "",
    };

    public static string TitleOf(BundlePackData pack) => TitleOf(pack.TitleText);
    private static string TitleOf(string text) => TWLanguageManager.Instance.KnownOr(text, "SPECIAL_OFFER_TOKEN");
    /// <summary>Why the bundle is offered, in the player's language; empty when there is no such text.</summary>
    public static string NoteOf(BundlePackData pack) =>
        TWLanguageManager.Instance.KnownOr(pack.OfferText, "") is { Length: > 0 } note ? LanguageManager.Instance.GetText(note) : "";
    public static string PriceOf(BundlePackData pack) => PriceOf(pack.PackageId, PricesOf(pack));
    public static double[] PricesOf(BundlePackData pack) => [pack.FinalPriceInr, pack.FinalPriceDollar];
    /// <summary>The price that is struck through; empty when it costs no less than usual.</summary>
    public static string PriceBefore(BundlePackData pack) =>
        pack.ActualPriceDollar > pack.FinalPriceDollar ? PriceOf("", [pack.ActualPriceInr, pack.ActualPriceDollar]) : "";

    /// <summary>The price as players read it.</summary>
    /// <param name="id">The package id.</param>
    /// <param name="prices">In rupees, then in dollars.</param>
    public static string PriceOf(string id, IReadOnlyList<double> prices) => prices.Count > 1 && Utils.CurrencySymbol != "$"
        && PaymentController.Instance.GetLocalCurrencyData(id).Length == 0
        ? Utils.GetPrice("₹", prices[0]) : PriceOf(id, prices[^1]);

    /// <summary>The price as the platform's store says it, where there is one.</summary>
    public static string PriceOf(string id, double dollars) =>
        PaymentController.Instance.GetLocalCurrencyData(id) is { Length: > 0 } local ? local : Utils.GetPrice("$", dollars);
}

public sealed class BundleFeature : Feature
{
    private static BundleController Bundles => BundleController.Instance;

    public override void OnLogin(UserGetResponse answer)
    {
        if (!answer.OfflineUser) Bundles.ParseBundleMetaData(answer.user.Part<BundleLogin>().bundleConfig);
    }

    public override void OnRefreshedRewards(RefreshRewardsResponse answer)
    {
        var told = answer.Part<BundleLogin>().bundleConfig;
        if (told?.bundleConfig is { } document) Bundles.OnUserLogin(document);
        Bundles.ParseBundleMetaData(told);
    }

    public override void OnSettled(UserGetResponse answer) => DuzuCache.LoginSessionCountOffer++;

    public override void OnGranted(DuzuRewards rewards)
    {
        if (rewards.HasThings) Bundles.Tell();
    }

    public override IEnumerable<object> Rows =>
    [
        bundlesSection_,
        firstEntry_,
        new ServerDocument("BundlesConfiguration", "bundleConfigVersion", "tw:t:BundleConfigVersion")
        {
            Document = "bundleConfig.bundleConfig", Version = "bundleConfig.bundleConfig.bundleConfigVersion",
            Take = document => Bundles.OnUserLogin(Records.Read<BundlesConfiguration>(document)),
        },
    ];

    private static BundlePackData? First => Bundles.At("first").FirstOrDefault(Bundles.CanBuy);

    private static readonly LobbyEntry firstEntry_ = new()
    {
        Name = "first_pack", Place = LobbyPlace.Offer, FeatureSprite = "Art/gift-flower", TitleText = "BUNDLE_FIRST", Colour = "berry",
        IsThere = () => First != null,
        OnCardClick = () => { if (First is { } pack) BundleDovoredozPopup_v2.Show(pack); },
    };

    private static readonly StoreSection bundlesSection_ = new()
    {
        Name = BundleShelf.Section, Tab = StoreSectionType.Coins, Order = -2, View = "Widgets/BundleShelf", Height = 432, BroadView = "Widgets/BundleShelfTall",
        IsThere = () => BundleShelf.Packs.Any(), IsAtTheTable = true,
    };
}
