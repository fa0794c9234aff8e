/*
 * Keeps what the store offers: packs for money, gifts of coins and cash, and the pack to recommend
 * to a player who lacks funds. StoreFeature passes parts of the server's answers to the Take
 * methods, which turn waiting times into points in time. EndOffers then ends what is over, sets
 * one timer for the next end and tells OffersChanged. Coins, Cash and News are worked out from
 * this state whenever they are read, so they follow it without being refreshed.
 */
namespace Duzu;

/// <summary>What the server sells for money and gives away at this moment.</summary>
public sealed partial class StoreController : AbstractController<StoreController>
{
    private const long Milliseconds = 60_000;

    private StoreTagConfig storeTagConfig = new();
    /// <summary>
    /// The one pending call of EndOffers; it is killed before another is set, so that timers don't
    /// pile up.
    /// </summary>
    private Tween? ending_;

    public IapPackages ViewData { get; private set; } = new();
    /// <summary>The same for players at a table.</summary>
    public IapPackages GameIap { get; private set; } = new();
    public StoreRewardMeta storeRewardMeta { get; private set; } = new();
    public GameIapNudgeConfig gameIapNudgeConfig { get; private set; } = new();
    /// <summary>Sections that come before all others.</summary>
    public List<string> Priorities { get; private set; } = [];
    /// <summary>
    /// Below 0 until the extended login tells it; GeRecommendedPackForOOC then uses a plain
    /// multiple of the price.
    /// </summary>
    public double oocPackMultiplier_ { get; private set; } = -1;
    public long cashSpentForPurr_ { get; private set; }

    /// <summary>The smallest first.</summary>
    public List<MoneyPack> Coins => MoneyPack.Read(ViewData.coinsPacksInfo, storeTagConfig);
    /// <summary>
    /// Read anew each time. The packs wrap the server's own objects, so a pack that is already held
    /// also shows the lower amount once its offer ends.
    /// </summary>
    public List<MoneyPack> Cash => MoneyPack.Read(ViewData.gemsPacksInfo, storeTagConfig);
    public List<MoneyPack> PacksOf(string currency) => currency == ItemTypes.Cash ? Cash : Coins;
    public List<MoneyPack> CashAtTheTable => MoneyPack.Read(GameIap.gemsPacksInfo, storeTagConfig);

    /// <summary>What the player has looked at since the game began.</summary>
    internal HashSet<string> SeenSections { get; } = [];

    /// <summary>Some section has other goods than before.</summary>
    public event Action? OffersChanged;
    public void Tell() => Log.Tell(OffersChanged);

    /// <summary>In rupees, then in dollars; nothing for what isn't in the catalogue.</summary>
    internal static IReadOnlyList<double> PricesOf(string pack) =>
        (Array.Find(ConfigurationController.Instance.StoreConfiguration.PacksConfig, known => known.pkg_id == pack) ?? PaymentController.Instance.Products.GetValueOrDefault(pack))?.price ?? [];

    public void OnStoreTagConfigReceived(StoreTagConfig tags) => storeTagConfig = tags;

    /// <summary>Of a login, a receipt or a purchase; what it leaves out stays.</summary>
    public void Take(StoreLogin told)
    {
        if (told.storePriorityOrder != null) Priorities = told.storePriorityOrder;
        if (told.viewData == null && told.gameIap == null) return;
        (ViewData, GameIap) = (told.viewData ?? ViewData, told.gameIap ?? GameIap);
        // The server tells how many milliseconds are left, which only means something on arrival,
        // so it becomes a fixed end_time. Taking timer_delta out keeps a later answer, which may
        // leave these packs in place, from starting their time again.
        foreach (var offer in Discounts.SelectMany(pack => pack.discountInfo!.offerApplied.Values))
            if (offer.Remove("timer_delta", out var left) && long.TryParse(left, out var delta)) offer["end_time"] = $"{Utils.MillisecondsNow() + delta}";
        // Must follow the change of ViewData, since the products are read from it through Coins
        // and Cash.
        PaymentController.Instance.AddNewProduct(new() { packs = [.. StoreSections.Products] });
        EndOffers();
    }

    /// <summary>
    /// Unlike the gifts, which stay when they are left out, a missing nudge configuration is
    /// replaced by an empty one.
    /// </summary>
    public void Take(StoreExtended told)
    {
        (oocPackMultiplier_, cashSpentForPurr_, gameIapNudgeConfig) = (told.oocPackMultiplier, told.cash_spent_for_purr, told.gameIapNudgeConfig ?? new());
        if (told.storeRewardMeta != null) OnStoreRewardConfigReceived(told.storeRewardMeta);
    }

    public void OnStoreRewardConfigReceived(StoreRewardMeta gifts)
    {
        storeRewardMeta = gifts;
        // The cooldown counts from now, so it is fixed as a point in time. With a cooldown of 0
        // the time has come when EndOffers reads the clock, and the gift can be claimed at once.
        foreach (var gift in new[] { gifts.coins, gifts.cash }) gift.NextClaimStartTime = Utils.MillisecondsNow() + gift.cooldownTime;
        EndOffers();
    }

    /// <summary>After a clip the server says nothing of the next one.</summary>
    internal void OnAdRewardSuccessFakingClient(string currency)
    {
        var (now, gift) = (Utils.MillisecondsNow(), currency == ItemTypes.Cash ? storeRewardMeta.cash : storeRewardMeta.coins);
        gift.claimStatus = false;
        // With an interval of 0 the gift takes the time of the coin gift. With 60 it waits for the
        // next full hour, not for sixty minutes: claimed at 14:20 it is back at 15:00, and claimed
        // at 15:00 sharp, at 16:00. Other intervals count in minutes from now.
        gift.NextClaimStartTime = storeRewardMeta.intervalInMin switch { 0 => storeRewardMeta.coins.NextClaimStartTime, 60 => (now / (60 * Milliseconds) + 1) * 60 * Milliseconds, var minutes => now + minutes * Milliseconds };
        EndOffers();
    }

    /// <summary>
    /// Evaluated at each use, so after offers have been ended it yields just the grants that still
    /// have a discount.
    /// </summary>
    private IEnumerable<GrantInfo> Discounts => new[] { ViewData.coinsPacksInfo, ViewData.gemsPacksInfo, GameIap.coinsPacksInfo, GameIap.gemsPacksInfo }.SelectMany(packs => packs).Select(pack => pack.grantInfo).Where(pack => pack.discountInfo != null).Distinct();

    /// <summary>What was only for a while ends without the server, and what had to be waited for is there.</summary>
    private void EndOffers()
    {
        var now = Utils.MillisecondsNow();
        foreach (var packs in new[] { ViewData.coinsPacksInfo, GameIap.coinsPacksInfo }) foreach (var pack in packs) EndOffers(pack.grantInfo, now, isCoins: true);
        foreach (var packs in new[] { ViewData.gemsPacksInfo, GameIap.gemsPacksInfo }) foreach (var pack in packs) EndOffers(pack.grantInfo, now, isCoins: false);
        // A gift that can be claimed already keeps its state, and one without a quantity is left
        // out, so neither sets the timer.
        var gifts = new[] { storeRewardMeta.coins, storeRewardMeta.cash }.Where(gift => !gift.claimStatus && gift.qty > 0).ToArray();
        foreach (var gift in gifts) gift.claimStatus = gift.NextClaimStartTime <= now;
        // Offers without a readable end give 0 and drop out here, as does all that is already
        // over.
        var ends = Discounts.SelectMany(pack => pack.discountInfo!.offerApplied.Values).Select(MoneyPack.EndOf).Concat(gifts.Select(gift => gift.NextClaimStartTime)).Where(end => end > now).ToArray();
        ending_?.Kill();
        // The tenth of a second makes sure that the end has passed when the timer fires: 5000 ms
        // ahead means a call after 5.1 seconds. That call sets the next timer, until nothing lies
        // ahead.
        if (ends.Length > 0) ending_ = Tween.Call((ends.Min() - now) / 1000f + .1f, EndOffers).Target(this);
        Tell();
    }

    /// <summary>
    /// Takes off each offer that is over and works out the amount anew from basePriceForDiscount,
    /// never from the amount on sale. With 10 and 25 percent on 20,000 coins, the end of the 25
    /// leaves 10 percent: 22,000, already a multiple of 500.
    /// </summary>
    private static void EndOffers(GrantInfo pack, long now, bool isCoins)
    {
        if (pack.discountInfo is not { } discount) return;
        // Copied to an array first, since the loop removes from the same dictionary. An offer
        // without an end stays.
        foreach (var (name, offer) in discount.offerApplied.Where(offer => MoneyPack.EndOf(offer.Value) is > 0 and var end && end <= now).ToArray())
        {
            discount.offerApplied.Remove(name);
            // An offer that names no percent goes without changing the amount.
            if (!int.TryParse(offer.GetValueOrDefault("offer_percent"), out var percent)) continue;
            discount.offerPercent -= percent;
            pack.basePrice = OfferRoundingLogicController.CalculateBasePriceAfterOfferRemoval(discount.offerPercent, pack.basePriceForDiscount, isCoins);
        }
        // Without discountInfo, MoneyPack reports no sale and its usual amount equals its amount.
        if (discount.offerApplied.Count == 0) pack.discountInfo = null;
    }

    /// <summary>For who lacks so much: it doesn't only do for once.</summary>
    public MoneyPack? GeRecommendedPackForOOC(long amount, string currencyType)
    {
        const int coinPrices = 10, cashPrices = 3, leastCash = 120;
        var packs = PacksOf(currencyType);
        // Coins aim at ten times the amount: who lacks 5,000 gets a pack of 50,000 or more. For
        // cash the server's threshold goes first, but never below what is missing. Next comes the
        // multiplier: with 2, 100 spent and a price of 50, the largest of 120, 50 and 200 counts.
        // Failing both, it is three times the price.
        var threshold = currencyType != ItemTypes.Cash ? amount * coinPrices
            : ViewData.oocCashPackThreshold is { } least ? Math.Max(least, NewInsufficientFundsPopup.Missing(currencyType, amount))
            : oocPackMultiplier_ >= 0 ? Math.Max(Math.Max(leastCash, amount), oocPackMultiplier_ * cashSpentForPurr_) : amount * cashPrices;
        // The packs are sorted by amount, so the first match is the smallest that does. If none
        // does, the largest is taken; without packs the result is null.
        return packs.Find(pack => pack.amount >= threshold) ?? packs.LastOrDefault();
    }

    /// <summary>The player has been there: none of it is new any more.</summary>
    internal void OnStoreVisited()
    {
        StoreVisitCountInSession++;
        DuzuCache.ShowStoreHighlight = false;
    }

    /// <summary>Since the player has signed in.</summary>
    public int StoreVisitCountInSession { get; private set; }

    /// <summary>Why a visit is worth it today.</summary>
    public LobbyNews? News
    {
        get
        {
            // A whole number of days, so the keys of gift and sale news differ from one day to the
            // next.
            var day = Utils.SecondsNow() / 86_400;
            if (canClaimDailyStoreReward) return new($"store_gift {day}", "STORE_NEWS_GIFT") { Picture = "Art/gift" };
            // The gift has gone first; among sales that still run, the highest percent wins. News
            // of new goods comes only when there is no such sale.
            var sale = Coins.Concat(Cash).Where(pack => pack.SecondsLeft > 0).MaxBy(pack => pack.salePercent);
            if (sale == null) return DuzuCache.ShowStoreHighlight && showcount_ > 0 ? new($"store_new {DuzuCache.StoredStoreItems}", "STORE_NEWS_THINGS") { Args = new() { ["NUM"] = $"{showcount_}" } } : null;
            return new($"store_sale {day}", "STORE_NEWS_SALE") { Args = new() { ["NUM"] = $"{sale.salePercent}" }, SecondsLeft = () => sale.SecondsLeft };
        }
    }

    /// <summary>Something waits, for a clip or for nothing.</summary>
    public bool canClaimDailyStoreReward => new[] { storeRewardMeta.coins, storeRewardMeta.cash }.Any(gift => gift is { claimStatus: true, qty: > 0 });
}

/// <summary>
/// Connects the store to the server's answers. Logins, receipts and purchases can each bring packs,
/// and as Take keeps what an answer leaves out, a receipt without packs doesn't empty the store.
/// </summary>
public sealed class StoreFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("NewStoreConfiguration", "storeItemConfigVersion", "tw:t:NewStoreConfigVersion")
            { Document = "storeItemsConfig.config", Version = "storeItemsConfig.version", Take = catalogue => StoreController.Instance.Take(Records.Read<NewStoreConfiguration>(catalogue)) },
        new ServerDocument("StoreTagConfiguration", "storeTagConfigVersion", "tw:t:StoreTagConfigVersion")
            { Document = "storeTagsV2", Version = "storeTagsV2.version", Take = tags => StoreController.Instance.OnStoreTagConfigReceived(Records.Read<StoreTagConfig>(tags)) },
        new ServerDocument("OfferRoundingLogicConfiguration", "offerRoundingLogicConfigVersion", "tw:t:OfferRoundingLogicConfigVersion")
            { Document = "offerRoundingLogicConfig", Version = "offerRoundingLogicConfigVersion", Take = rules => OfferRoundingLogicController.Told = Records.Read<OfferRoundingLogicConfigData>(rules) },
    ];

    public override void OnLogin(UserGetResponse answer)
    {
        // An offline user's answer is not taken, so the store keeps the state it has.
        if (answer.OfflineUser) return;
        StoreController.Instance.Take(answer.user.Part<StoreLogin>());
        StoreController.Instance.Take(answer.user.Part<StoreCatalogueLogin>());
        // It opens at once, also the first time.
        Views.Prepare("Popups/Lobby/BuyPopup_New");
    }

    public override void OnExtendedLogin(UserGetExtendedResponse answer) => StoreController.Instance.Take(answer.Part<StoreExtended>());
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
}
