namespace Duzu;

/// <summary>What the server sells and gives at this moment.</summary>
public sealed class StoreController : SaleController<StoreController, StoreOffers>
{
    protected override string Path => "/store/offers";
    protected override IEnumerable<TW.ConfigItem> Products => StoreSections.Products;
    protected override IEnumerable<long> Changes => Offers.coins.Concat(Offers.cash).Select(pack => pack.saleLeft).Append(Offers.gifts.coins.cooldownTime).Append(Offers.gifts.cash.cooldownTime);

    public StoreOffers Offers => Sales;
    /// <summary>What the player has looked at since the game began.</summary>
    internal HashSet<string> SeenSections { get; } = [];

    /// <summary>Some section has other goods than before.</summary>
    public event Action? OffersChanged;
    public void Tell() => Log.Tell(OffersChanged);

    /// <summary>Things that the player could have and doesn't: "dice:7". Precious ones come and go.</summary>
    private static IEnumerable<string> Things =>
        from kind in new[] { InventoryCardType.DICE, InventoryCardType.FRAME, InventoryCardType.BOARD, InventoryCardType.PAWN, InventoryCardType.TRAIL, InventoryCardType.EMOJIPACK }
        from card in InventoryController.Instance.GetOrders(kind)
        where card.State == InventoryCardState.PURCHASE_MONEY
        select $"{card.Kind}:{card.AssetId}";

    private static string[] NewThings => [.. Things.Concat(BundleController.Instance.At("legendary").Select(pack => pack.id)).Except(DuzuCache.KnownStoreItems.Split(' '))];

    /// <summary>The player has been there: none of it is new any more.</summary>
    internal void OnStoreVisited()
    {
        if (NewThings is { Length: > 0 } things) DuzuCache.KnownStoreItems += string.Join("", things.Select(thing => " " + thing));
    }

    /// <summary>Why a visit is worth it today.</summary>
    public LobbyNews? News
    {
        get
        {
            var day = Utils.SecondsNow() / 86_400;
            if (HasGift) return new($"store_gift {day}", "STORE_NEWS_GIFT") { Picture = "Art/gift" };
            var sale = Offers.coins.Concat(Offers.cash).Where(pack => SecondsLeft(pack.saleLeft) > 0).MaxBy(pack => pack.salePercent);
            if (sale == null) return NewThings is { Length: > 0 } things ? new($"store_new {things.Length} {things[^1]}", "STORE_NEWS_THINGS") { Args = new() { ["NUM"] = $"{things.Length}" } } : null;
            return new($"store_sale {day}", "STORE_NEWS_SALE") { Args = new() { ["NUM"] = $"{sale.salePercent}" }, SecondsLeft = () => SecondsLeft(sale.saleLeft) };
        }
    }

    /// <summary>Free ones; clips aren't.</summary>
    public bool HasGift => new[] { Offers.gifts.coins, Offers.gifts.cash }.Any(gift => gift is { claimStatus: true, qty: > 0, isForClip: false });
}

public static partial class LoginSteps
{
    public static readonly bool Store = Told<StoreOffers>("store", store =>
    {
        StoreController.Instance.Take(store);
        // It opens at once, also the first time.
        Views.Prepare("Popups/Lobby/BuyPopup_New");
    });
}
