/*
 * Holds the bundles that the server offers now and keeps them fresh. Take is the one way in:
 * login, receipts and Refresh all end there. It replaces the list, notes the time, makes the
 * products known to payments, sets a timer for the next change and tells the listeners. That
 * timer, a finished purchase and a grant of things call Refresh, which leads back to Take.
 */
using System.Globalization;

namespace Duzu;

/// <summary>What is sold together at this moment. The server decides it for each player, and says it again whenever it changes.</summary>
public sealed class BundleController : AbstractController<BundleController>
{
    /// <summary>
    /// Seconds to wait beyond the change itself, so that the server is asked after it and not just
    /// before.
    /// </summary>
    private const float UntilItHasChanged = 1;

    private List<BundlePackData> packs_ = [];
    /// <summary>
    /// The moment the list arrived. The packs keep the times they came with, and Left takes off
    /// what has passed since.
    /// </summary>
    private long takenAt_;
    private Tween? asking_;

    public event Action? PacksChanged;

    protected override void Initialize() => PaymentController.Instance.OnPackPurchaseComplete += OnPurchase;

    protected override void OnDestroyed()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchase;
        base.OnDestroyed();
    }

    private void OnPurchase(string pack, bool isBought)
    {
        if (isBought) Log.Watch(Refresh());
    }

    public void Take(BundlePacks offered)
    {
        (packs_, takenAt_) = (offered.packs, Utils.MillisecondsNow());
        PaymentController.Instance.AddNewProduct(new() { packs = [.. packs_.Select(Product)] });
        // The old timer belongs to the old list; left running, it would ask once more for nothing.
        asking_?.Kill();
        // Zeros are left out because they announce no change. With times of 0, 5000 and 8000 the
        // nearest is 5000, so the timer runs for 6 seconds.
        var changes = packs_.SelectMany(pack => new[] { pack.timeLeft, pack.nextIn }).Where(left => left > 0).ToArray();
        if (changes.Length > 0) asking_ = Tween.Call(changes.Min() / 1000f + UntilItHasChanged, () => Log.Watch(Refresh())).Target(this);
        Log.Tell(PacksChanged);
        StoreController.Instance.Tell();
    }

    public async Task Refresh()
    {
        // After a failed call the old packs stay, and no new timer is set here.
        if (await Server.Call<BundlePacks>("/bundles") is { Success: true } answer) Take(answer.Payload!);
    }

    /// <summary>Those that players find there, as long as they last.</summary>
    public IEnumerable<BundlePackData> At(string place) => packs_.Where(pack => pack.place == place && (pack.timeLeft == 0 || SecondsLeft(pack) > 0));

    public BundlePackData? Find(string id) => packs_.Find(pack => pack.id == id);

    /// <summary>0 for what stays.</summary>
    public long SecondsLeft(BundlePackData pack) => Left(pack.timeLeft);
    /// <summary>Until it can be bought again.</summary>
    public long SecondsUntilNext(BundlePackData pack) => Left(pack.nextIn);

    /// <summary>
    /// Works in milliseconds and drops the rest of a second: 10000 with 3500 gone leaves 6. It
    /// stops at 0 when the time is over.
    /// </summary>
    private long Left(long milliseconds) => Math.Max(0, milliseconds - (Utils.MillisecondsNow() - takenAt_)) / 1000;

    private static TW.ConfigItem Product(BundlePackData pack) =>
        new() { pkg_id = pack.id, price = [pack.price], image = "Art/bundle", description_text = LanguageManager.Instance.GetText(pack.title) };

    /// <summary>As the platform's store says it, where there is one.</summary>
    public static string PriceOf(string id, double dollars) =>
        PaymentController.Instance.GetLocalCurrencyData(id) is { Length: > 0 } local ? local : dollars.ToString("$0.##", CultureInfo.InvariantCulture);
}

public sealed partial class UserGetResponseData
{
    public BundlePacks bundles = new();
}

public partial class ReceiptGetResponse
{
    public BundlePacks? bundles;
}

public static partial class LoginSteps
{
    public static readonly bool Bundles = Login.Add(answer =>
    {
        if (!answer.OfflineUser) BundleController.Instance.Take(answer.user.bundles);
    });
    public static readonly bool BundlesNow = Receipt.Add(receipt =>
    {
        if (receipt.bundles is { } bundles) BundleController.Instance.Take(bundles);
    });
}

public static partial class RewardSteps
{
    /// <summary>What the player has now must not be offered once more.</summary>
    public static readonly bool OtherBundles = Granted.Add(rewards =>
    {
        if (rewards.HasThings) Log.Watch(BundleController.Instance.Refresh());
    });
}
