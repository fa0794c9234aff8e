namespace Duzu;

/// <summary>What newcomers are offered for some days. The lobby, the store and the popups show it as any other bundle.</summary>
public sealed class StarterPackController : AbstractController<StarterPackController>, IBundleProvider
{
    private const string FeatureName = "starter";
    /// <summary>The names of currencies: in the contents of packs, and in the game.</summary>
    private static readonly Dictionary<string, string> money_ = new() { ["chips"] = "coins", ["cash"] = "cash", ["xp"] = "xp" };

    private readonly Dictionary<string, BundlePackData> packs_ = [];
    private readonly List<BundlePackMetaData> metas_ = [];

    public StarterPack? StarterPack { get; private set; }
    /// <summary>Whether the server lets the starter pack show itself.</summary>
    public bool canShowStarterPackPopup { get; private set; }

    protected override void Initialize()
    {
        BundleController.Instance.RegisterFeatureBundleProvider(FeatureName, this);
        Follow(InventoryController.Instance.OnInventoryUpdate, new OwnedMeanwhile(this,
            () => packs_.Values.SelectMany(pack => pack.Items).Select(TokkaraPassReward.Of),
            () => Log.Watch(UserController.Instance.AskForRewardsConfig())).LookSoon);
    }

    public void OnUserGet(StarterPackLogin told)
    {
        packs_.Clear();
        metas_.Clear();
        canShowStarterPackPopup = told.canShowStarterPackPopup;
        StarterPack = told.starterPack is { Pkg_Id.Length: > 0, Price.Length: > 1 } pack ? pack : null;
        var hasClock = ExperimentController.Variant(ExperimentNames.STARTER_PACK_CLOCK) != 3;
        if (StarterPack != null && (!hasClock || told.startPackTimeLeft > 0)) Offer(StarterPack, hasClock ? told.startPackTimeLeft : null);
        BundleController.Instance.InvalidateMergedBundleCaches();
        BundleController.Instance.FetchBundlePacks();
        BundleController.Instance.Tell();
    }

    /// <param name="seconds">How many seconds the pack stays on offer; null when it has no clock.</param>
    private void Offer(StarterPack pack, long? seconds)
    {
        var before = pack.CrossPrice.Length > 1 ? pack.CrossPrice : pack.Price;
        var bundle = new BundlePackData
        {
            BundleId = pack.Pkg_Id, PackageId = pack.Pkg_Id,
            TitleText = TWLanguageManager.Instance.ContainsToken(pack.product_name) ? pack.product_name : "STARTER_PACK",
            OfferText = seconds == null ? "" : "BUNDLE_ONCE",
            FinalPriceInr = pack.Price[0], FinalPriceDollar = pack.Price[1], ActualPriceInr = before[0], ActualPriceDollar = before[1],
            CountDownTimer = seconds != null, DailyCap = 1, CampaignCap = 1,
        };
        if (seconds is { } left)
            bundle.timeline.end = Utils.EpochUTC.AddMilliseconds(UserController.Instance.ServerNow).AddSeconds(left)
                .ToString("O", System.Globalization.CultureInfo.InvariantCulture);
        if (IapPack.PercentOff(pack.Price[1], before[1]) is > 0 and var percent)
            (bundle.DiscountTokenText, bundle.Discount_Qty) = (BundlePackData.PercentOff, $"{percent}");
        bundle.configItems_ = [.. pack.GrantItems.Select(item => money_.TryGetValue(item.Key, out var money)
            ? new BundleItem(money, null, JSONNode.ParseOrNone(item.Value).Int)
            : new(item.Key, new() { ["asset_id"] = item.Value }, 1))];
        if (pack.NoAds) bundle.configItems_.Add(new("noAdsPack", new() { ["days"] = (int)pack.NoAdsTimer }, 1));
        bundle.Items = [.. bundle.configItems_];
        packs_[pack.Pkg_Id] = bundle;
        metas_.Add(new() { PackageId = pack.Pkg_Id });
        SetBackground();
    }

    /// <summary>Sets the background: the looks may come after the offer.</summary>
    internal void SetBackground()
    {
        if (StarterPack != null && packs_.TryGetValue(StarterPack.Pkg_Id, out var bundle)
            && StarterPackAssetConfignHandler.CreateSingleTon().Config?.GetBgDlcAssetData(StarterPack.assetPackId) is { } background)
            (bundle.AssetBundleName, bundle.AssetBundleVersion) = (background.bundleName, (int)background.version);
    }

    public IReadOnlyDictionary<string, BundlePackData> GetFeatureBundlePacks() => packs_;
    public IReadOnlyList<BundlePackMetaData> GetFeatureBundleMetaPacks() => metas_;
    public void OnBundlePurchased(string packageId) { }

    /// <summary>The pack; null when it has ended, was bought, or its pictures are still on their way.</summary>
    public BundlePackData? Pack => BundleController.Instance.At(FeatureName).FirstOrDefault(BundleController.Instance.CanBuy);
}

/// <summary>Shows the pack by itself, once in a day.</summary>
public sealed class StarterPackLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.STARTERPACK_POPUP;
    public int GetPriority() => 297;
    public bool Sells => true;
    public bool CanShow() =>
        StarterPackController.Instance is { canShowStarterPackPopup: true, Pack: not null } && Utils.SecondsNow() >= DuzuCache.StarterPackPopupSchedule;

    public void GetPopUp(Action<SceneObject?> onLoaded) => onLoaded(StarterPackPromoPopup.Create());

    public void OnShowComplete(bool shown)
    {
        if (shown) DuzuCache.StarterPackPopupSchedule = Utils.SecondsNow() + TIME_IN_SECONDS.DAY;
    }
}

public sealed class StarterPackFeature : Feature
{
    public override IEnumerable<object> Rows =>
        [starterEntry_, ConfigurationHandler.Of(StarterPackAssetConfignHandler.CreateSingleTon, versions => versions.starterPackAssetConfigVersion)];

    private static readonly LobbyEntry starterEntry_ = new()
    {
        Name = "starter_pack", Place = LobbyPlace.Offer, FeatureSprite = "Art/starter-pack", TitleText = "STARTER_PACK", Colour = "berry",
        IsThere = () => StarterPackController.Instance.Pack != null && !IsMiniEventOn,
        SecondsLeft = () => StarterPackController.Instance.Pack is { } pack ? BundleController.Instance.SecondsLeft(pack) : 0, OnCardClick = onClicked,
    };

    /// <summary>
    /// Whether the lobby has an entry for a mini event: announced, running or finished. Meanwhile the starter pack and the newcomers' ladder have no tile,
    /// but the popup still sells the pack, and the store the ladder.
    /// </summary>
    internal static bool IsMiniEventOn => LobbyEntries.All.Any(entry => (entry.Name is "mini_event" or "mini_event_soon") && LobbyEntries.Ask(entry.IsThere));

    public override void OnLobbyLoaded()
    {
        if (StarterPackController.Instance.Pack != null) TW.StatsController.CountV2("debug", 1, "starterpack_visible", $"{true}");
    }

    private static void onClicked()
    {
        TW.StatsController.CountV2("button", 1, "starter_pack_lobby");
        ActionShowStarterPackPromo.Create().RunAction();
    }

    public override void OnLogin(UserGetResponse answer)
    {
        if (!answer.OfflineUser) StarterPackController.Instance.OnUserGet(answer.user.Part<StarterPackLogin>());
    }

    /// <summary>Updates the starter pack, if the answer tells of it: not every server's does.</summary>
    public override void OnRefreshedRewards(RefreshRewardsResponse answer)
    {
        if (answer.Node.Has(nameof(StarterPackLogin.canShowStarterPackPopup))) StarterPackController.Instance.OnUserGet(answer.Part<StarterPackLogin>());
    }
}

public static partial class ExperimentNames
{
    /// <summary>The experiment with the starter pack's clock: with 3 it has none, and stays as long as the server tells of it.</summary>
    public const string STARTER_PACK_CLOCK = "duzu_starter_pack_v3";
}
