/*
 * Sells time without clips and decides when to offer it around a clip between games. The server's
 * sales state, kept by the base class, says which packs there are, how long the current one lasts
 * and how often to offer. Offer is awaited by its caller: it shows either the popup that trades
 * one clip for quiet, or a pack, and returns when that is over. The session and daily counts are
 * kept in fields, those for packs in DuzuCache. The static members at the end register the login
 * data, the store section and the explanation of the reward.
 */
namespace Duzu;

/// <summary>Who has paid for it collects what clips bring without watching them.</summary>
public sealed class NoAdsController : SaleController<NoAdsController, NoAdsConfig>
{
    protected override string Path => "/noAds";
    protected override IEnumerable<TW.ConfigItem> Products => Sales.packs.Select(pack => new TW.ConfigItem { pkg_id = pack.pkgId, price = [pack.price], image = "Art/no-ads", description_text = NameOf(pack) });
    protected override void Initialize()
    {
        base.Initialize();
        // While a pack runs, each change of the sales state turns the user's clips off. Nothing
        // here turns them on again.
        Changed += () => { if (IsOn && UserController.GetCurrentUser() is { } user) user.ShowAds = false; };
    }

    protected override IEnumerable<long> Changes => [Sales.timeLeft];

    /// <summary>The first that has an end.</summary>
    internal NoAdsPack? FirstPack => Sales.packs.Find(pack => pack is { days: > 0, isGreyed: false });

    /// <summary>What clips bring comes at once.</summary>
    public bool SkipsClips => IsOn && !Sales.areAdsOn;

    /// <summary>
    /// refusals_ counts the popups closed without agreeing to a clip and isn't reset with the day;
    /// offeredToday_ counts the showings on the day in day_.
    /// </summary>
    private int refusals_, offeredToday_;
    private long day_;

    /// <summary>Around a clip between games: a time without them for money, or for one more clip. Ends when the player has decided.</summary>
    public async Task Offer(PopupPlacement placement)
    {
        if (UserController.GetCurrentUser() is not { ShowAds: true } user) return;
        var offers = Sales.offers;
        // Days are whole multiples of 86,400 seconds: 172,799 is still day 1, 172,800 is day 2. A
        // new day clears only the daily count.
        if (Utils.SecondsNow() / 86_400 is var today && today != day_) (day_, offeredToday_) = (today, 0);
        // The trade for one clip comes first. Only when its placement or one of its limits rules
        // it out is a pack considered, so one call never shows both.
        if (placement == offers.popUpPlacement && refusals_ < offers.benefitPopUpSessionCount && offeredToday_ < offers.benefitPopUpDailyCount)
        {
            // Counted before the wait, so the showing counts whatever the player decides.
            offeredToday_++;
            var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.NO_ADS_ENHANCEMENT_POPUP)!;
            await Interstitials.ShowToItsEnd(popup);
            // Agreeing to the clip but breaking it off is no refusal, yet clips between games stay
            // on.
            if (!popup.GetComponent<NoAdsEnhancementPopup>()!.HasWatched) refusals_++;
            else if (await Watch()) user.ShowAds = false;
        }
        else if (placement == PopupPlacement.BEFOREINTERSTITIAL && FirstPack != null && MayOfferPack())
            await Interstitials.ShowToItsEnd(FeatureList.Rows<OfferInsteadOfNoAds>().Select(offer => offer.Open()).FirstOrDefault(popup => popup != null) ?? PopupController.Instance.CreateAndGetPopup(POPUPS.NO_ADS_IAP_POPUP));
    }

    private static Task<bool> Watch()
    {
        var (end, isWatched) = (new TaskCompletionSource<bool>(), false);
        // Closing may be told before the reward, so it waits a tenth of a second before it settles
        // the result. Whichever call comes first wins, and TrySetResult ignores the later one.
        AdsController.Instance.ShowRewardedVideo(AdsController.RewardedPlacements.FORCED_ADS_REPLACEMENT, () => end.TrySetResult(isWatched = true), () => Tween.Call(.1f, () => end.TrySetResult(isWatched)));
        return end.Task;
    }

    private readonly PopupShowSession noAdsPackSurfacingPopupSession = new();

    /// <summary>Counts it, too: so many in a row, then as many are passed over.</summary>
    private bool MayOfferPack()
    {
        // Must be asked last, after the other conditions, because a yes is also counted as a
        // showing.
        var (all, row, pause) = (Sales.offers.life_time_frequency, Sales.offers.session_frequency, Sales.offers.cool_down_frequency);
        static void SetShown(int count) => DuzuCache.NoAdsOffersInRow = count;
        static void SetPause(int count) => DuzuCache.NoAdsOfferPause = count;
        // The setters are handed over because the check itself may move the row and the pause on,
        // even when the answer is no.
        if (!PopupShowSession.CanPopupBeShownWithCooldown(all, row, pause, DuzuCache.NoAdsOffers, DuzuCache.NoAdsOffersInRow, SetShown, DuzuCache.NoAdsOfferPause, SetPause)) return false;
        noAdsPackSurfacingPopupSession.UpdateToCacheWithCooldown(DuzuCache.NoAdsOffers, count => DuzuCache.NoAdsOffers = count, row, pause, DuzuCache.NoAdsOffersInRow, SetShown, SetPause);
        return true;
    }

    /// <summary>
    /// A negative time left means without end, and 0 means none. So -1 is on, though there are no
    /// seconds to count down.
    /// </summary>
    public bool IsOn => Sales.timeLeft < 0 || CurrentPackSecondsLeft > 0;
    public long CurrentPackSecondsLeft => SecondsLeft(Sales.timeLeft);

    internal IEnumerable<StoreGoods> Goods => Sales.packs.Select(pack => new StoreGoods
    {
        Name = NameOf(pack), PackageId = pack.pkgId, Picture = "Art/no-ads", Price = BundleController.PriceOf(pack.pkgId, pack.price), IsOwned = pack.isGreyed, Buy = _ => PaymentController.Instance.Purchase(pack.pkgId, "noAdsPackCard"),
    });

    /// <summary>
    /// Negative days name the lifetime pack; other values go into the text as they are, so 30 fills
    /// NUM with 30.
    /// </summary>
    internal static string NameOf(NoAdsPack pack) =>
        pack.days < 0 ? LanguageManager.Instance.GetText("NO_ADS_LIFE_TIME") : LanguageManager.Instance.GetText("SUBSCRIPTION_DAYS", new Dictionary<string, string> { ["NUM"] = $"{pack.days}" });
}

/// <summary>What takes the place of the offer of such a time, ready to be shown; null when there is nothing. A row of another feature's.</summary>
public sealed record OfferInsteadOfNoAds
{
    /// <summary>
    /// Offer asks the rows one by one and stops at the first that gives a popup, so later rows
    /// create none. If no row does, the usual pack popup is shown.
    /// </summary>
    public required Func<SceneObject?> Open { get; init; }
}

public static partial class LoginSteps
{
    /// <summary>
    /// The value of these fields doesn't matter; their initializers do the registering.
    /// </summary>
    public static readonly bool NoAds = Told<NoAdsConfig>("noAds", config => NoAdsController.Instance.Take(config));
    public static readonly bool NoAdsBetweenGames = Extended.Add(answer => Interstitials.Instance.InterstitialAdConfig = answer.Part<InterstitialLogin>().intrstlConfig);
}

public static partial class StoreSections
{
    /// <summary>
    /// Time and goods are functions, so the controller is asked when the store needs them and not
    /// while this field is set up.
    /// </summary>
    public static readonly StoreSection NoAds = new()
    {
        Name = "no_ads", Tab = StoreTab.Cash, Order = 3, Token = "STORE_NO_ADS", Rules = "NO_ADS_RULES", SecondsLeft = () => NoAdsController.Instance.CurrentPackSecondsLeft, Goods = () => NoAdsController.Instance.Goods,
    };
}

public static partial class RewardPreviewHandler
{
    public static readonly bool NoAds = Explain(TokkaraPassReward.RewardType.NO_ADS, "STORE_NO_ADS", "NO_ADS_RULES");
}
