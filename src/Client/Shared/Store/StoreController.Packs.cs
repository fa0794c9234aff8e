namespace Duzu;

// What packs of coins and cash are worth compared with each other, what they hold after an offer has ended, and which one would help.
public sealed partial class StoreController
{
    /// <summary>
    /// A player who lacks cash is shown a pack with at least this many times what they have spent on power-ups. Below 0 the price alone decides.
    /// </summary>
    public double oocPackMultiplier_ { get; private set; } = -1;
    public long cashSpentForPurr_ { get; private set; }

    /// <summary>Counts what was paid for a power-up.</summary>
    internal void AddPurrCashSpent(long amount) => cashSpentForPurr_ += Math.Max(0, amount);

    private List<PackResponse> PacksInfo(string itemType) => itemType == ItemTypes.Cash ? ViewData.gemsPacksInfo : ViewData.coinsPacksInfo;

    /// <summary>How much a pack holds for each unit of its price, without any sale; 0 without a price.</summary>
    private static double CalculatePackValueRatio(PackResponse pack) =>
        PricesOf(pack.pkgId) is [.., > 0 and var price] ? pack.grantInfo.UsualAmount / price : 0;

    /// <summary>The pack that holds the least for the money, without any sale: the others are compared with it.</summary>
    private PackResponse? GetReferencePack(string itemType) =>
        PacksInfo(itemType).Where(pack => CalculatePackValueRatio(pack) > 0).MinBy(CalculatePackValueRatio);

    private static double CalculateBonusPercentage(PackResponse pack, double referenceRatio) =>
        CalculatePackValueRatio(pack) is > 0 and var ratio && referenceRatio > 0 ? (ratio / referenceRatio - 1) * 100 : 0;

    /// <summary>How many percent more a pack holds for the money than the one that holds least for it, rounded down to steps of five.</summary>
    internal int GetExtraBonusPercentage(PackResponse targetPack, string itemType)
    {
        const int step = 5;
        const double rest = 1e-6;
        return GetReferencePack(itemType) is { } reference
            ? (int)Math.Floor(CalculateBonusPercentage(targetPack, CalculatePackValueRatio(reference)) / step + rest) * step
            : 0;
    }

    /// <summary>Whether packs say how much more they hold for the money: only when no pack holds less for it than a smaller one.</summary>
    internal bool IsFeaturePercentActive(string currencyType)
    {
        var percents = PacksInfo(currencyType).ConvertAll(pack => GetExtraBonusPercentage(pack, currencyType));
        return percents.Zip(percents.Skip(1)).All(two => two.Second >= two.First);
    }

    private IEnumerable<(string Currency, PackResponse Pack)> Discounted =>
        from packs in new[] { ViewData, GameIap }
        from pack in packs.coinsPacksInfo.Select(pack => (ItemTypes.Coins, pack)).Concat(packs.gemsPacksInfo.Select(pack => (ItemTypes.Cash, pack)))
        where pack.pack.grantInfo.discountInfo != null
        select pack;

    /// <summary>Ends the offers whose time is over, and makes the gifts ready whose time has come, without asking the server.</summary>
    private void EndOffers()
    {
        var now = Utils.MillisecondsNow();
        foreach (var (currency, pack) in Discounted.ToArray())
            foreach (var (offer, _) in pack.grantInfo.discountInfo?.offerApplied.Where(offer => MoneyPack.EndOf(offer.Value) is > 0 and var end && end <= now)
                .ToArray()
                ?? [])
                OnTimedOfferEnd(offer, currency, pack.pkgId);
        PaymentController.Instance.AddNewProduct(new() { packs = [.. StoreSections.Products] });
        foreach (var gift in Gifts) gift.ClaimStatus |= gift.Qty > 0 && gift.NextClaimStartTime <= now;
        var ends = Discounted.SelectMany(pack => pack.Pack.grantInfo.discountInfo!.offerApplied.Values).Select(MoneyPack.EndOf)
            .Concat(Gifts.Where(gift => gift is { ClaimStatus: false, Qty: > 0 }).Select(gift => gift.NextClaimStartTime)).Concat(SaleEnds)
            .Where(end => end > now).ToArray();
        Cancel(nameof(EndOffers));
        if (ends.Length > 0) Schedule(EndOffers, Utils.ConvertMsTimestampToDate(ends.Min() + 1));
        Tell();
    }

    /// <summary>Ends one offer of a pack, in the store and at the table.</summary>
    private void OnTimedOfferEnd(string offerType, string currencyType, string pkgId)
    {
        foreach (var packs in new[] { ViewData, GameIap })
            if (FindPackResponseById(currencyType == ItemTypes.Cash ? packs.gemsPacksInfo : packs.coinsPacksInfo, pkgId) is { } pack)
                CheckToRefeshtimerData(pack.grantInfo, currencyType, offerType);
    }

    private static PackResponse? FindPackResponseById(List<PackResponse> packItems, string pkgId) => packItems.Find(pack => pack.pkgId == pkgId);

    private static void CheckToRefeshtimerData(GrantInfo pack, string currencyType, string offerType)
    {
        if (pack.discountInfo is not { } discount || !discount.offerApplied.Remove(offerType, out var offer)) return;
        if (int.TryParse(offer.GetValueOrDefault("offer_percent"), out var percent))
        {
            discount.offerPercent -= percent;
            pack.basePrice = OfferRoundingLogicController.CalculateBasePriceAfterOfferRemoval(discount.offerPercent,
                pack.basePriceForDiscount > 0 ? pack.basePriceForDiscount : pack.UsualAmount, currencyType == ItemTypes.Coins);
        }
        if (discount.offerApplied.Count == 0) pack.discountInfo = null;
    }

    /// <summary>The pack to propose to a player who can't pay an amount: the smallest that is ample for it, or else the largest.</summary>
    public MoneyPack? GeRecommendedPackForOOC(long amount, string currencyType)
    {
        const int coinPrices = 10, cashPrices = 3, leastCash = 120;
        var packs = PacksOf(currencyType);
        var threshold = currencyType != ItemTypes.Cash ? amount * coinPrices
            : ViewData.oocCashPackThreshold is { } least ? Math.Max(least, NewInsufficientFundsPopup.Missing(currencyType, amount))
            : oocPackMultiplier_ >= 0 ? Math.Max(Math.Max(leastCash, amount), oocPackMultiplier_ * cashSpentForPurr_) : amount * cashPrices;
        return packs.Find(pack => pack.amount >= threshold) ?? packs.LastOrDefault();
    }
}
