namespace Duzu;

/// <summary>Knows what the player is still to be told of borrowed things. The server repeats its news; this device remembers what has been seen.</summary>
public sealed partial class RentItemController : AbstractController<RentItemController>
{
    private const int MAX_RENTAL_EXPIRY_PROMO_COUNT = 3;
    private const long Day = TIME_IN_SECONDS.DAY, RepeatedFor = 36 * 3600;

    private RentPopupType PromoPopup;

    public static bool EligibleForRentPacks => ExperimentController.Variant(ExperimentNames.DUZU_INVENTORY_ON_RENT_LTV) > 1;
    private static bool EligibleForRentExpiryPopup =>
        EligibleForRentPacks || ExperimentController.Variant(ExperimentNames.DUZU_PAWN_RENT) > 1;

    /// <summary>The thing that is lent for nothing, and not shown yet: "dice_16".</summary>
    public static string FreeItem =>
        DuzuCache.RentFreeItem is var item && InventoryController.Instance.FindCard(item) is { } card && Instance.AssetInRentPeriod(card.Kind, card.assetId)
            ? item
            : "";

    /// <summary>The ended loan of which the player is still to be told; null without one, or when they have the thing again.</summary>
    public ExpiryMeta? Ended =>
        PromoPopup < RentPopupType.promotion && EligibleForRentExpiryPopup
            && ReadDetails() is var (loan, shown) && shown < loan.promoSurfaceCount && !InventoryController.Instance.IsHeld(loan.assetType, loan.assetId)
            ? loan
            : null;

    /// <summary>
    /// Reads the ended loan, stored as "frame_19_0_3_Store": the thing, how often its end was shown and may be shown, and where the loan came from. Ids may
    /// have a "_", too.
    /// </summary>
    private static (ExpiryMeta Loan, long Shown)? ReadDetails() =>
        DuzuCache.RentItemExpiryDetails.Split('_') is [var kind, _, .., var shown, var most, var source] parts && parts.Length >= 5
            && long.TryParse(shown, out var times) && long.TryParse(most, out var limit)
            ? (new() { assetType = kind, assetId = string.Join('_', parts[1..^3]), promoSurfaceCount = limit, rentItemExpirySource = source }, times) : null;

    private static void WriteDetails(ExpiryMeta loan, long shown) =>
        DuzuCache.RentItemExpiryDetails = $"{loan.assetType}_{loan.assetId}_{shown}_{loan.promoSurfaceCount}_{loan.rentItemExpirySource}";

    /// <summary>Whether it's time to say that things can be borrowed, or borrowed again.</summary>
    public bool ShouldPromote => EligibleForRentPacks && DuzuCache.RentPromoShownAt + Instance.getUserRentConfig().popupGaps * Day < Utils.SecondsNow()
        && (PromoPopup == RentPopupType.promotion || IsRenewal && !ExpiryPromoLimitPassed) && Rentable.Any();
    public bool IsRenewal => PromoPopup == RentPopupType.expired;

    /// <summary>What the player could borrow, the finest first.</summary>
    public static IEnumerable<InventoryCardInfo> Rentable =>
        from kind in Instance.getUserRentConfig().assets.Keys
        from card in InventoryController.Instance.GetOrders(InventoryController.GetTypeFromString(kind))
        where Instance.ShouldShowRentItem(card.Kind, card.assetId)
        orderby card.Item.purchaseInfo.amount descending
        select card;

    /// <summary>The borrowed thing of a kind that stays longest; null when there is none.</summary>
    public static InventoryCardInfo? GetBestRentalAssetDurationAndID(InventoryCardType type)
    {
        static long Left(InventoryCardInfo card) => Instance.SecondsLeft(card.Kind, card.assetId);
        return InventoryController.Instance.GetOrders(type).Where(card => !card.IsOwned && Left(card) > 0).MaxBy(Left);
    }

    public void OnUserLogin(RentItemData news)
    {
        PromoPopup = news.promoPopup;
        if (news.freeItem.Length > 0 && IsNews(news.freeItem)) DuzuCache.RentFreeItem = news.freeItem;
        if (news.expiryMeta is { assetId.Length: > 0, assetType.Length: > 0 } loan && IsNews(EndOf(loan.assetType, loan.assetId))) WriteDetails(loan, 0);
    }

    private static string EndOf(string assetType, string assetId) => $"end of {assetType}_{assetId}";
    private static bool IsNews(string what) => DuzuCache.RentNewsSeen.GetValueOrDefault(what) + RepeatedFor < Utils.SecondsNow();

    private static void See(string what) =>
        DuzuCache.RentNewsSeen = DuzuCache.RentNewsSeen.Where(seen => !IsNews(seen.Key)).Append(new(what, Utils.SecondsNow())).ToDictionary();

    public static void ResetFreeItem()
    {
        See(DuzuCache.RentFreeItem);
        DuzuCache.RentFreeItem = "";
    }

    public static void OnEndShown(ExpiryMeta loan)
    {
        See(EndOf(loan.assetType, loan.assetId));
        if (ReadDetails() is not var (_, shown)) return;
        WriteDetails(loan, shown + 1);
        TW.StatsController.CountV2("popup", (int)shown + 1, "ltv_rental_renewal", loan.assetType, loan.assetId);
    }

    /// <summary>Forgets an ended loan: the player has followed its news.</summary>
    public static void OnEndUsed() => DuzuCache.RentItemExpiryDetails = "";

    public void OnPromoted()
    {
        DuzuCache.RentPromoShownAt = Utils.SecondsNow();
        if (IsRenewal) IncrementExpiryPromoShowCount();
        ResetPromo();
    }

    private static bool ExpiryPromoLimitPassed => DuzuCache.RentalExpiryPromoCount > MAX_RENTAL_EXPIRY_PROMO_COUNT;
    private static void IncrementExpiryPromoShowCount() => DuzuCache.RentalExpiryPromoCount++;
    private void ResetPromo() => PromoPopup = RentPopupType.none;
}

public sealed class RentalsFeature : Feature
{
    /// <summary>Stores what the player is to be told of loans. Only a login says it; receipts tell only what is borrowed.</summary>
    public override void OnLogin(UserGetResponse answer)
    {
        if (!answer.OfflineUser) RentItemController.Instance.OnUserLogin(Records.Read<RentItemData>(answer.user.Node["rentItemData"]));
    }

    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("RentalConfiguration", "rentConfigVersion", "tw:t:RentItemConfigVersion")
            {
                Document = "rentConfig", Version = "rentConfigVersion",
                Take = config => RentItemController.Instance.LoadRentConfigAction(Records.Read<RentItemConfig>(config)),
            },
    ];
}

public static partial class DuzuCache
{
    /// <summary>The thing that was lent for nothing and is still to be shown: "dice_16".</summary>
    public static string RentFreeItem { get => rentFreeItem_.Value; set => rentFreeItem_.Value = value; }
    private static readonly CacheValue<string> rentFreeItem_ = Text(PerPlayer("tw:rentItemLobby:freeItem", wasShared: true));
    public static string RentItemExpiryDetails { get => rentItemExpiryDetails_.Value; set => rentItemExpiryDetails_.Value = value; }
    private static readonly CacheValue<string> rentItemExpiryDetails_ = Text(PerPlayer("duzu:rent_item_expiry_details", wasShared: true));
    /// <summary>What the player has been told of loans, and when.</summary>
    public static Dictionary<string, long> RentNewsSeen
    {
        get => Maps.Of(JSONNode.Parse(rentNewsSeen_.Value), time => time.Long);
        set => rentNewsSeen_.Value = Records.Write(value);
    }
    private static readonly CacheValue<string> rentNewsSeen_ = Text(PerPlayer("tw:t:rentNewsSeen"), "{}");

    public static long RentPromoShownAt { get => rentPromoShownAt_.Value; set => rentPromoShownAt_.Value = value; }
    private static readonly CacheValue<long> rentPromoShownAt_ = Long(PerPlayer("tw:t:rentPromoShownAt"));
    /// <summary>How often the player was offered, after a loan had ended, to borrow something again.</summary>
    public static int RentalExpiryPromoCount { get => rentalExpiryPromoCount_.Value; set => rentalExpiryPromoCount_.Value = value; }
    private static readonly CacheValue<int> rentalExpiryPromoCount_ = Number(PerPlayer("tw:t:rentalExpiryPromoCount"));

    /// <summary>Whether the player knows how borrowed trails go on and off.</summary>
    public static bool trailToggleFtueSeen { get => trailToggleFtueSeen_.Value; set => trailToggleFtueSeen_.Value = value; }
    private static readonly CacheValue<bool> trailToggleFtueSeen_ = Flag(PerPlayer("tw:t:trailToggleFtueSeen"));
}
