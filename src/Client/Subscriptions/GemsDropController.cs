/*
 * Keeps the state of the daily cash subscriptions and brings it up to date. Each new state passes
 * through Take, whether it comes from login, a refresh or a changed renewal. Take registers the
 * packs for payment, sets the timer for the next question and tells listeners and the store.
 * Refresh runs when that timer ends or when one of these packs has been bought. The store section
 * below builds its cards from Data whenever it is asked for goods.
 */
namespace Duzu;

/// <summary>Subscriptions with cash for every day. The server sends it as letters, and says when there is more.</summary>
public sealed class GemsDropController : AbstractController<GemsDropController>
{
    private const float UntilItHasChanged = 1;

    /// <summary>
    /// Milliseconds at which Data arrived. It must change together with Data, since the times in
    /// there count from that moment.
    /// </summary>
    private long takenAt_;
    private Tween? asking_;

    public GemsDropLoginData Data { get; private set; } = new();
    public event Action? Changed;

    protected override void Initialize() => PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;

    protected override void OnDestroyed()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
        base.OnDestroyed();
    }

    private void OnPurchase(string pack, bool isBought)
    {
        // Purchases of other packs are reported here too, and change nothing about subscriptions.
        if (isBought && Data.configs.Exists(known => known.pkgId == pack)) Log.Watch(Refresh());
    }

    public void Take(GemsDropLoginData data)
    {
        (Data, takenAt_) = (data, Utils.MillisecondsNow());
        PaymentController.Instance.AddNewProduct(new()
        {
            packs = [.. data.configs.Select(pack => new TW.ConfigItem
            {
                pkg_id = pack.pkgId, price = [pack.price], image = "Art/bag-cash", thanks = "SUBSCRIPTION_RUNS_NOTE",
                description_text = LanguageManager.Instance.GetText("SUBSCRIPTION_CHECKOUT", new Dictionary<string, string> { ["NUM"] = $"{pack.days}" }),
            })],
        });
        // At most one question is pending; without this, each new state would add another timer.
        asking_?.Kill();
        // With a nextIn of 5,000 it asks after 6 seconds: the extra one gives the server time to
        // have the change ready. At 0 or below no timer is set.
        if (data.nextIn > 0) asking_ = Tween.Call(data.nextIn / 1000f + UntilItHasChanged, () => Log.Watch(Refresh())).Target(this);
        Log.Tell(Changed);
        // Subscriptions are a section of the store, which redraws on its own event and not on
        // Changed.
        StoreController.Instance.Tell();
    }

    private async Task Refresh()
    {
        // A failed call leaves the old state in place.
        if (await Server.Call<GemsDropLoginData>("/subscriptions") is not { Success: true } answer) return;
        Take(answer.Payload!);
        // Comes after Take, so the new state already holds while the inbox loads.
        await InboxController.Instance.Fetch();
    }

    public async Task SetRenewal(GemsDropViewData pack, bool renews)
    {
        var answer = await Server.Call<GemsDropLoginData>("/subscriptions/renew", new RenewSubscription { pkgId = pack.pkgId, renews = renews });
        if (answer.Success) Take(answer.Payload!);
        else
        {
            Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
            // Nothing has changed, but listeners are told, so that they can go back to the state
            // that still holds.
            Log.Tell(Changed);
        }
    }

    /// <summary>
    /// Subtracts the time since Data arrived, stops at zero and drops the rest of a second: 10,500
    /// milliseconds left, read 3,000 later, give 7.
    /// </summary>
    public long SecondsLeft(GemsDropViewData pack) => Math.Max(0, pack.timeLeft - (Utils.MillisecondsNow() - takenAt_)) / 1000;
}

public static partial class LoginSteps
{
    public static readonly bool Subscriptions = Told<GemsDropLoginData>("subscriptions", told => GemsDropController.Instance.Take(told));
}

public static partial class StoreSections
{
    /// <summary>
    /// Shortest period first. The picture grows with it: 7 days get the medium one, 30 the bag, 60
    /// the large one. Buy and Show both open the popup, so no press on the card pays directly, and
    /// a running subscription can still be opened.
    /// </summary>
    public static readonly StoreSection Subscriptions = new()
    {
        Name = "subscriptions", Tab = StoreTab.Cash, Order = 1, Token = "DAILY_CASH_DROP",
        Goods = () => GemsDropController.Instance.Data.configs.OrderBy(pack => pack.days).Select(pack => new StoreGoods
        {
            Name = LanguageManager.Instance.GetText("SUBSCRIPTION_DAYS", new Dictionary<string, string> { ["NUM"] = $"{pack.days}" }),
            Picture = pack.days < 30 ? "Art/cash-medium" : pack.days < 60 ? "Art/bag-cash" : "Art/cash-large",
            IsOwned = pack.timeLeft > 0, Price = BundleController.PriceOf(pack.pkgId, pack.price),
            Buy = _ => GemsDropSubscriptionPopup.Show(pack.pkgId), Show = () => GemsDropSubscriptionPopup.Show(pack.pkgId),
        }),
    };
}
