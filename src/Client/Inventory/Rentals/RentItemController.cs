namespace Duzu;

/// <summary>What is to be said to the player of borrowed things. The server repeats it; this device knows what has been seen.</summary>
public sealed class RentItemController : AbstractController<RentItemController>
{
    private const int MostExpiryPromos = 4;
    private const long Day = 86_400;

    private RentItemData news_ = new();

    /// <summary>Lent for nothing, and not shown yet; null when there is none.</summary>
    public Loan? FreeItem => news_.freeItem is { } loan && loan.until != DuzuCache.SeenFreeLoan && InventoryController.Instance.RentalSecondsLeft(loan.assetType, loan.assetId) > 0 ? loan : null;
    /// <summary>Has gone back, and the player doesn't know it.</summary>
    public Loan? Ended => news_.expiryMeta is { } loan && loan.until != DuzuCache.SeenLoanEnd ? loan : null;

    /// <summary>Whether it's time to say that things can be borrowed, or borrowed again.</summary>
    public bool ShouldPromote => DuzuCache.RentPromoShownAt + InventoryController.Instance.Rentals.popupGaps * Day < Utils.SecondsNow()
        && (news_.promoPopup == RentPopupType.promotion || IsRenewal && DuzuCache.RentalExpiryPromoCount < MostExpiryPromos) && Rentable.Any();
    public bool IsRenewal => news_.promoPopup == RentPopupType.expired;

    /// <summary>What the player could borrow, the finest first.</summary>
    public static IEnumerable<InventoryCardInfo> Rentable => from kind in InventoryController.Instance.Rentals.assets.Keys
                                                             from card in InventoryController.Instance.GetOrders(InventoryController.GetTypeFromString(kind))
                                                             where InventoryController.Instance.RentalPrice(card) != null && card.State != InventoryCardState.RENTED
                                                             orderby card.Item.Price.amount descending
                                                             select card;

    /// <summary>Of the borrowed things of a kind the one that stays longest; null when there is none.</summary>
    public static InventoryCardInfo? GetBestRentalAsset(InventoryCardType type)
    {
        long Left(InventoryCardInfo card) => InventoryController.Instance.RentalSecondsLeft(card.Kind, card.AssetId);
        return InventoryController.Instance.GetOrders(type).Where(card => !card.IsOwned && Left(card) > 0).MaxBy(Left);
    }

    public void OnUserLogin(RentItemData news) => news_ = news;

    public void OnPromoted()
    {
        DuzuCache.RentPromoShownAt = Utils.SecondsNow();
        if (IsRenewal) DuzuCache.RentalExpiryPromoCount++;
    }
}

public static partial class LoginSteps
{
    public static readonly bool Loans = Told<RentItemData>("rentItemData", news => RentItemController.Instance.OnUserLogin(news));
}

public static partial class DuzuCache
{
    /// <summary>The last loan that was shown to the player, by the time at which it ends; and the last end.</summary>
    public static long SeenFreeLoan { get => seenFreeLoan_.Value; set => seenFreeLoan_.Value = value; }
    private static readonly CacheValue<long> seenFreeLoan_ = Long(PerPlayer("tw:rentItemLobby:freeItem"));
    public static long SeenLoanEnd { get => seenLoanEnd_.Value; set => seenLoanEnd_.Value = value; }
    private static readonly CacheValue<long> seenLoanEnd_ = Long(PerPlayer("duzu:rent_item_expiry_details"));

    public static long RentPromoShownAt { get => rentPromoShownAt_.Value; set => rentPromoShownAt_.Value = value; }
    private static readonly CacheValue<long> rentPromoShownAt_ = Long(PerPlayer("tw:rentItemLobby:promoPopup"));
    /// <summary>How often the player was asked whether they miss something.</summary>
    public static int RentalExpiryPromoCount { get => rentalExpiryPromoCount_.Value; set => rentalExpiryPromoCount_.Value = value; }
    private static readonly CacheValue<int> rentalExpiryPromoCount_ = Number(PerPlayer("tw:t:rentalExpiryPromoCount"));

    /// <summary>The player knows how borrowed trails go on and off.</summary>
    public static bool trailToggleFtueSeen { get => trailToggleFtueSeen_.Value; set => trailToggleFtueSeen_.Value = value; }
    private static readonly CacheValue<bool> trailToggleFtueSeen_ = Flag(PerPlayer("tw:t:trailToggleFtueSeen"));
}
