namespace Duzu;

public sealed partial class UserGetResponseData
{
    public StoreOffers store = new();
}

/// <summary>What the server sells and gives at this moment. When a sale ends or another gift is there, it's asked again.</summary>
public sealed class StoreController : AbstractController<StoreController>
{
    private const float UntilItHasChanged = 1;

    private long takenAt_;
    private Tween? asking_;

    public StoreOffers Offers { get; private set; } = new();
    public event Action? OffersChanged;
    /// <summary>What the player has looked at since the game began.</summary>
    internal HashSet<string> SeenSections { get; } = [];

    public void Take(StoreOffers offers)
    {
        (Offers, takenAt_) = (offers, Utils.MillisecondsNow());
        PaymentController.Instance.AddNewProduct(StoreSections.Products);
        asking_?.Kill();
        var changes = offers.coins.Concat(offers.cash).Where(pack => pack.saleLeft > 0).Select(pack => pack.saleLeft).Append(offers.gift.nextIn).Where(left => left > 0);
        if (changes.Any()) asking_ = Tween.Call(changes.Min() / 1000f + UntilItHasChanged, () => Log.Watch(Refresh())).Target(this);
        Tell();
    }

    /// <summary>Some section has other goods than before.</summary>
    public void Tell() => Log.Tell(OffersChanged);

    public async Task Refresh()
    {
        if (await Server.Call<StoreOffers>("/store/offers") is { Success: true } answer) Take(answer.Payload!);
    }

    /// <summary>Seconds that are left of what had so many milliseconds when the server told of it.</summary>
    public long SecondsLeft(long milliseconds) => Math.Max(0, milliseconds - (Utils.MillisecondsNow() - takenAt_)) / 1000;

    /// <summary>Why a visit is worth it today.</summary>
    public LobbyNews? News
    {
        get
        {
            var day = Utils.SecondsNow() / 86_400;
            if (HasGift) return new($"store_gift {day}", "STORE_NEWS_GIFT") { Picture = "Art/gift" };
            var sale = Offers.coins.Concat(Offers.cash).Where(pack => SecondsLeft(pack.saleLeft) > 0).MaxBy(pack => pack.salePercent);
            return sale == null ? null : new($"store_sale {day}", "STORE_NEWS_SALE") { Args = new() { ["NUM"] = $"{sale.salePercent}" }, SecondsLeft = () => SecondsLeft(sale.saleLeft) };
        }
    }

    public bool HasGift => Offers.gift is { isTaken: false, coins: > 0 } or { isTaken: false, cash: > 0 };
}

public static partial class LoginSteps
{
    public static readonly bool Store = Login.Add(answer =>
    {
        if (answer.OfflineUser) return;
        StoreController.Instance.Take(answer.user.store);
        // It opens at once, also the first time.
        Views.Prepare("Popups/Lobby/BuyPopup_New");
    });
}
