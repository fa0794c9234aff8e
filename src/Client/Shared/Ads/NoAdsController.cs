namespace Duzu;

/// <summary>Times without clips between games: what is sold, what runs, and when it offers itself.</summary>
public sealed class NoAdsController : AbstractController<NoAdsController>
{
    private const string Enhancement = "nae";

    private NoAdsConfiguration _noAdsConfig = new();
    private NoAdsConfig _config = new();
    private long takenAt_;
    private int popupCountPerLogin, inVain_;
    private readonly PopupShowSession noAdsPackSurfacingPopupSession = new();

    protected override void Initialize()
    {
        Follow(AdsController.Instance.OnInterstitialAdClosed, OnInterstitialAdClosedInLobby);
        Follow(AdsController.Instance.OnInterstitialAdShowFailed, OnInterstitialAdClosedInLobby);
    }

    /// <summary>Offers time without clips to whoever has just seen one.</summary>
    private void OnInterstitialAdClosedInLobby(string placement)
    {
        if (!SceneController.Instance.IsInLobby()) return;
        AdsController.LogLoginAfterGame(true);
        if (placement != AdsController.InterstitalPlacements.DEFAULT_INTERSTITAL) return;
        if (TakePackOffer(PopupPlacement.AFTERINTERSTITIAL) is { } offer) PopupController.Instance.ShowPopup(offer);
    }

    /// <summary>The packs that are sold; who has time without clips for ever needs none.</summary>
    public IReadOnlyDictionary<string, noAdsPack> packsConfig => _config.hasLifeTimePack || ExperimentController.Variant(ExperimentNames.DUZU_NO_ADS) < 2 ? []
        : (_noAdsConfig.experiments.GetValueOrDefault($"{ExperimentController.Variant(ExperimentNames.DUZU_NO_ADS)}") ?? [])
            .Where(choice => _noAdsConfig.packs.GetValueOrDefault(choice.Key)?.prices.Count > 0)
            .ToDictionary(choice => choice.Key, choice => _noAdsConfig.packs[choice.Key]);

    private bool isGreyed(string key) => _noAdsConfig.experiments[$"{ExperimentController.Variant(ExperimentNames.DUZU_NO_ADS)}"][key].buyAbleAgain == false;

    public noAdsPack? getNoAdsPack(string pkgId) => _noAdsConfig.packs.Values.FirstOrDefault(pack => pack.pkgId == pkgId);
    /// <summary>The id of the first pack that doesn't last for ever; empty for none.</summary>
    internal string GetNonLifetimeNoAdsPackId() => packsConfig.Values.FirstOrDefault(pack => pack.duration >= 0)?.pkgId ?? "";

    /// <summary>Seconds for which the player still has no clips between games; 0 when there are clips, and for a pack that lasts for ever.</summary>
    public long getCurrentPackExpiry() =>
        _config.packs.FirstOrDefault() is { no_ads_timer: > 0 } pack ? Math.Max(0, pack.no_ads_timer - (Utils.MillisecondsNow() - takenAt_)) / 1000 : 0;
    /// <summary>Whether the offer of time without clips stands before the player.</summary>
    public static bool IsOffering =>
        PopupController.Instance.IsActive(POPUPS.NO_ADS_IAP_POPUP) || PopupController.Instance.IsActive(POPUPS.NO_ADS_ENHANCEMENT_POPUP);
    public bool IsOn => _config.hasLifeTimePack || getCurrentPackExpiry() > 0;
    /// <summary>Whether the player gets what clips bring without watching them.</summary>
    public bool SkipsClips => IsOn && _config.skipsClips;
    /// <summary>The token of the text that says what is sold.</summary>
    internal string Rules => _config.skipsClips ? "NO_ADS_RULES" : "NO_ADS_PROMO";

    public void LoadNoAdsConfiguration(NoAdsConfiguration config)
    {
        _noAdsConfig = config;
        // A pack without an id is sold under its key.
        foreach (var (key, pack) in config.packs)
            if (pack.pkgId.Length == 0) pack.pkgId = key;
        FetchStoreProduct();
    }

    public void ParseNoAdsConfig(NoAdsConfig config)
    {
        (_config, takenAt_, popupCountPerLogin) = (config, Utils.MillisecondsNow(), 0);
        FetchStoreProduct();
    }

    private void FetchStoreProduct()
    {
        Cancel(nameof(RemovePacks));
        if (getCurrentPackExpiry() is > 0 and var left) Schedule(RemovePacks, Clock.UtcNow.AddSeconds(left + 1));
        PaymentController.Instance.AddNewProduct(new() { packs = [.. packsConfig.Values.Select(pack => new TW.ConfigItem
        {
            pkg_id = pack.pkgId, price = pack.prices, image = "Art/no-ads", description_text = NameOf(pack),
        })] });
        StoreController.Instance.Tell();
    }

    /// <summary>Takes away a pack whose time is over: the store can sell it again.</summary>
    private void RemovePacks()
    {
        _config.packs = [.. _config.packs.Skip(1)];
        FetchStoreProduct();
    }

    public void OnPurchase(string pkgId, NoAdsPurchase told)
    {
        if (UserController.GetCurrentUser() is { } user)
        {
            var showAds = told.showAds ?? user.ShowAds;
            TW.StatsController.CountV2("debug", 1, "showAds", "fp", $"{showAds}", $"{user.ShowAds}");
            user.ShowAds = showAds;
        }
        if (told.no_ads_data is { } now) ParseNoAdsConfig(now);
        else if (told.noAdsGranted != null && getNoAdsPack(pkgId) is { } pack) AddPack(pack);
    }

    /// <summary>Adds time that the player was given to what they have left. A purchase tells afterwards how long it is in all.</summary>
    /// <param name="hours">Below 0 for ever.</param>
    internal void OnGranted(int hours)
    {
        if (UserController.GetCurrentUser() is { } user) user.ShowAds = false;
        if (_config.hasLifeTimePack) return;
        AddPack(new()
        {
            pkgId = "no_ads", duration = hours < 0 ? noAdsPack.LifeTime : getCurrentPackExpiry() * 1000 + hours * (long)TIME_IN_MILLISECONDS.HOUR,
        });
        _config.reminderPopup = false;
    }

    private void AddPack(noAdsPack pack)
    {
        (_config.packs, _config.hasLifeTimePack, takenAt_) =
            ([new() { active_pack = pack.pkgId, no_ads_timer = pack.duration }], pack.duration < 0, Utils.MillisecondsNow());
        FetchStoreProduct();
    }

    /// <summary>
    /// Offers time without clips, before or after a clip between games: for watching one more, or else for money. Ends when the player has decided.
    /// </summary>
    public async Task Offer(PopupPlacement placement)
    {
        if (!await OfferClip(placement)) await AdsController.ShowToItsEnd(TakePackOffer(placement));
    }

    /// <summary>Offers time without clips for watching one clip, and nothing for money. Says whether it was offered.</summary>
    public async Task<bool> OfferClip(PopupPlacement placement)
    {
        if (!canShowNoAdsEnhPopup(placement)) return false;
        await showNoAdsEnhancementPopup();
        return true;
    }

    /// <summary>
    /// Forgets how often the player was offered to watch one clip for a time without clips: they have accepted it, and may get the offer again today.
    /// </summary>
    internal static void ForgetOffers()
    {
        var shown = DuzuCache.GetOfferPopupFreq(Enhancement);
        if (!shown.IsObject) return;
        shown["maxCount"] = 0;
        DuzuCache.SetOfferPopupFreq(shown, Enhancement);
    }

    /// <summary>The popup that offers packs at this moment, ready to be shown; null when none is due.</summary>
    internal SceneObject? TakePackOffer(PopupPlacement placement) => canShowNoAdsPackSurfacingPopup(placement) ? OpenNoAdsPackSurfacingPopup() : null;

    private static SceneObject? OpenNoAdsPackSurfacingPopup() =>
        FeatureList.Rows<OfferInsteadOfNoAds>().Select(offer => offer.Open()).FirstOrDefault(popup => popup != null)
            ?? PopupController.Instance.CreateAndGetPopup(POPUPS.NO_ADS_IAP_POPUP);

    private static bool HasAds => UserController.GetCurrentUser() is { ShowAds: true };

    /// <summary>Whether it's time to offer a time without clips to players who watch one clip. Asking counts as offering.</summary>
    private bool canShowNoAdsEnhPopup(PopupPlacement placement) => HasAds && _config.noAdsEnhancementMeta is { } meta && placement == meta.popUpPlacement
        && popupCountPerLogin < meta.benefitPopUpSessionCount
        && AdsController.Instance.IsVideoAvailable(AdsController.RewardedPlacements.FORCED_ADS_REPLACEMENT)
        && isNoAdsEnhancementPopupAllowed(meta);

    private bool isNoAdsEnhancementPopupAllowed(NoAdsEnhancementMeta meta) =>
        PopupSurfacingHelper.isPopupAllowed(Utils.Today() * TIME_IN_SECONDS.DAY, new() { eachDay = 1, maxCount = meta.benefitPopUpDailyCount },
            OfferPopupSource.USER_LOGIN, ref inVain_, Enhancement);

    private async Task showNoAdsEnhancementPopup()
    {
        TW.StatsController.CountV2("popup", 1, "NoAdsEnhancementPopup", "true");
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.NO_ADS_ENHANCEMENT_POPUP)!;
        popup.GetComponent<NoAdsEnhancementPopup>()!.InitMsg(_config.noAdsEnhancementMeta!.popUpMessage);
        await AdsController.ShowToItsEnd(popup);
        if (!popup.GetComponent<NoAdsEnhancementPopup>()!.HasWatched) popupCountPerLogin++;
        else if (await Watch() && UserController.GetCurrentUser() is { } user) user.ShowAds = false;
    }

    private static Task<bool> Watch()
    {
        var end = new TaskCompletionSource<bool>();
        AdsController.Instance.ShowRewardedVideo(AdsController.RewardedPlacements.FORCED_ADS_REPLACEMENT, () => end.TrySetResult(true),
            () => end.TrySetResult(false));
        return end.Task;
    }

    private static PopupPlacement noAdsPopupPlacement => ExperimentController.Variant(ExperimentNames.DUZU_NO_ADS_PACK_SURFACING) switch
    {
        2 => PopupPlacement.BEFOREINTERSTITIAL,
        3 => PopupPlacement.AFTERINTERSTITIAL,
        _ => PopupPlacement.NONE,
    };

    /// <summary>
    /// Whether it's time to offer packs. The offer comes several times in a row, and is then skipped several times. Asking counts as offering.
    /// </summary>
    private bool canShowNoAdsPackSurfacingPopup(PopupPlacement placement)
    {
        if (!HasAds || !_config.isEligibleforNoAdsPacksurfacing || placement != noAdsPopupPlacement || GetNonLifetimeNoAdsPackId().Length == 0) return false;
        var frequency = _noAdsConfig.popupFrequencyNoAdsPack;
        var (all, row, pause) = (frequency.life_time_frequency, frequency.session_frequency, frequency.cool_down_frequency);
        static void SetShown(int count) => DuzuCache.NoAdsPackSurfacingWindowCount = count;
        static void SetPause(int count) => DuzuCache.NoAdsPackSurfacingCooldownCount = count;
        if (!PopupShowSession.CanPopupBeShownWithCooldown(all, row, pause, DuzuCache.NoAdsPackSurfacingLifetimeCount, DuzuCache.NoAdsPackSurfacingWindowCount,
            SetShown, DuzuCache.NoAdsPackSurfacingCooldownCount, SetPause))
        {
            TW.StatsController.CountV2("debug", 1, "noAds_iap", "no_show", $"{placement}", "in_cooldown",
                $"lft_{DuzuCache.NoAdsPackSurfacingLifetimeCount}_wnd_{DuzuCache.NoAdsPackSurfacingWindowCount}");
            return false;
        }
        noAdsPackSurfacingPopupSession.UpdateToCacheWithCooldown(DuzuCache.NoAdsPackSurfacingLifetimeCount,
            count => DuzuCache.NoAdsPackSurfacingLifetimeCount = count, row, pause, DuzuCache.NoAdsPackSurfacingWindowCount, SetShown, SetPause);
        return true;
    }

    /// <summary>Whether there is something to tell once in a login: that the time without clips ends, or that it can be bought.</summary>
    internal bool HasNews => (_config.reminderPopup && IsOn && !_config.hasLifeTimePack) || (_config.promoPopup && HasAds && ShouldShowNoAdsPack());

    internal SceneObject? CheckAndShowNoAdsPopup()
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.GENERIC_IMAGE_POPUP2, ensureUnused: true) is not { } popup) return null;
        var (message, isReminder) = (popup.GetComponent<GenericImagePopup2>()!, _config.reminderPopup);
        var kingdom = isReminder ? "no_ads_expiry_reminder" : "no_ads_release";
        TW.StatsController.CountV2("popup", 1, kingdom, "show");
        (_config.reminderPopup, _config.promoPopup) = (false, false);
        message.ButtonEnabler(true, false, true, true);
        message.InitializeImages("Tk_No_Ads_Icon", "", "");
        var days = getCurrentPackExpiry() / (float)TIME_IN_SECONDS.DAY;
        message.SetContentLocalised("STORE_NO_ADS", "");
        message.SetBodyText(isReminder ? "NO_ADS_EXPIRE" : "NO_ADS_PROMO",
            new Dictionary<string, string> { ["NUM"] = days > 1 ? $"{(int)days}" : Utils.GetWritten(FormattableString.Invariant($"{days:0.0}")) });
        message.SetButtonNameLocalised("", "", "STORE_NEWS_BUTTON");
        message.OnPrimaryClicked = () =>
        {
            TW.StatsController.CountV2("button", 1, kingdom + "_pop_up", "open_store");
            TW.StatsController.CountV2("debug", 1, "store", "no_ads_visible");
            ActionShowStore.Create("no_ads", source: kingdom).RunAction();
        };
        message.OnSecondaryClicked = () => TW.StatsController.CountV2("button", 1, kingdom + "_pop_up", "hide");
        return popup;
    }

    private bool ShouldShowNoAdsPack() => packsConfig.Count > 0;

    internal IEnumerable<StoreFeatureCardData> Goods => packsConfig.Select(pack => Sell(pack.Value) with
    {
        // Its price in whole dollars.
        CountedAs = (pack.Value.pkgId, (int)pack.Value.prices[^1]),
        IsOwned = isGreyed(pack.Key) && pack.Value.duration > 1 && getCurrentPackExpiry() > 0 || StoreController.Instance.IsBought(pack.Value.pkgId),
    });

    private async Task Buy(Button button, noAdsPack pack)
    {
        var time = new TokkaraPassReward { type = TokkaraPassReward.RewardType.NO_ADS, duration = pack.duration < 0 ? -1 : 24 * pack.Days };
        if (await StoreController.Instance.Buy(button, pack.pkgId, pack.purchaseType, (long)pack.prices[0], "no_ads_pack_purchase", [time]))
            OnPurchase(pack.pkgId, new() { showAds = false, noAdsGranted = new() });
    }

    private StoreFeatureCardData Sell(noAdsPack pack) => pack.purchaseType is ItemTypes.Coins or ItemTypes.Cash
        ? new()
        {
            title = NameOf(pack), Picture = "Art/no-ads", Currency = pack.purchaseType == ItemTypes.Cash ? "Art/cash" : "Art/coin",
            price = Utils.GetLocaleNumber((long)pack.prices[0]),
            OnCardClicked = button => Log.Watch(Buy(button, pack)),
        }
        : new()
        {
            title = NameOf(pack), pkgId = pack.pkgId, Picture = "Art/no-ads", price = BundleController.PriceOf(pack.pkgId, pack.prices),
            OnCardClicked = _ => PaymentController.Instance.Purchase(pack.pkgId, "noAdsPackCard"),
        };

    internal static string NameOf(noAdsPack pack) =>
        pack.duration < 0
            ? LanguageManager.Instance.GetText("NO_ADS_LIFE_TIME")
            : LanguageManager.Instance.GetText("SUBSCRIPTION_DAYS", ("NUM", $"{pack.Days}"));
}

/// <summary>
/// A row with which a feature shows an offer of its own in place of the one for time without clips. <see cref="Open"/> returns its popup, ready to be
/// shown; null when there is no offer.
/// </summary>
public sealed record OfferInsteadOfNoAds
{
    public required Func<SceneObject?> Open { get; init; }
}

public sealed class NoAdsFeature : Feature
{
    private static NoAdsController NoAds => NoAdsController.Instance;

    public override void OnExtendedLogin(UserGetExtendedResponse answer) =>
        AdsController.Instance.OnInterstitialConfigReceived(answer.Part<InterstitialLogin>().intrstlConfig);
    public override void OnPurchase(PurchaseResult result) => NoAds.OnPurchase(result.packId ?? "", result.Part<NoAdsPurchase>());

    public override void OnGranted(DuzuRewards rewards)
    {
        foreach (var time in rewards.perks.Where(perk => perk.type == TokkaraPassReward.RewardType.NO_ADS)) NoAds.OnGranted(time.duration);
    }

    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("NoAdsConfiguration", "noAdsConfigVersion", "tw:t:NoAdsConfigVersion")
        {
            Document = "noAdsConfig", Version = "noAdsVersion",
            Take = config => NoAds.LoadNoAdsConfiguration(Records.Read<NoAdsConfiguration>(config)),
        },
        new Told<NoAdsConfig>("no_ads_data", config => NoAds.ParseNoAdsConfig(config)),
        new AtTable<RoomJoinAckPacket>(packet =>
        {
            if (packet.showInterstitialAds == true) AdsController.Instance.ShowInterstitial(AdsController.InterstitalPlacements.VOICE_CHAT_INTERSTITAL);
        }),
        new StoreSection
        {
            Name = "no_ads", Tab = StoreSectionType.Cash, Order = 3, Token = "STORE_NO_ADS", Rules = () => NoAds.Rules,
            SecondsLeft = () => NoAds.getCurrentPackExpiry(), GetCardsData = () => NoAds.Goods,
        },
        new RewardPreview(TokkaraPassReward.RewardType.NO_ADS, reward => RewardPreviewHandler.Tell(reward, "STORE_NO_ADS", NoAds.Rules)),
    ];
}

public sealed class NoAdsAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.GENERIC_IMAGE_POPUP2;
    public int GetPriority() => 291;
    public bool Sells => true;
    public bool CanShow() => NoAdsController.Instance.HasNews;
    public void GetPopUp(Action<SceneObject?> onLoaded) => onLoaded(NoAdsController.Instance.CheckAndShowNoAdsPopup());
}

public static partial class ExperimentNames
{
    /// <summary>The experiment that says which packs without clips are sold.</summary>
    public const string DUZU_NO_ADS = "duzu_no_ads_v1";
    /// <summary>The experiment with packs that offer themselves: 2 before, 3 after a clip between games.</summary>
    public const string DUZU_NO_ADS_PACK_SURFACING = "duzu_no_ads_pack_surfacing";
}
