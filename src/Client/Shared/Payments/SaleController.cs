namespace Duzu;

/// <summary>
/// What is sold for money for a while. The server says what there is for the player; it's asked again when some of it ends, and when
/// something was bought.
/// </summary>
/// <typeparam name="T">The controller itself.</typeparam>
/// <typeparam name="TSales">What the server answers.</typeparam>
public abstract class SaleController<T, TSales> : AbstractController<T> where T : SaleController<T, TSales>, new() where TSales : class, new()
{
    private const float UntilItHasChanged = 1;

    private long takenAt_;
    private Tween? asking_;

    public News Changed { get; } = new();

    protected TSales Sales { get; private set; } = new();
    protected abstract string Path { get; }
    protected abstract IEnumerable<TW.ConfigItem> Products { get; }
    /// <summary>Milliseconds until something of it ends or begins; 0 for what stays.</summary>
    protected abstract IEnumerable<long> Changes { get; }

    protected override void Initialize() => Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchase);

    private void OnPurchase(string pack, bool isBought)
    {
        if (isBought) Log.Watch(Refresh());
    }

    public void Take(TSales sales)
    {
        (Sales, takenAt_) = (sales, Utils.MillisecondsNow());
        PaymentController.Instance.AddNewProduct(new() { packs = [.. Products] });
        asking_?.Kill();
        var changes = Changes.Where(left => left > 0).ToArray();
        if (changes.Length > 0) asking_ = Tween.Call(changes.Min() / 1000f + UntilItHasChanged, () => Log.Watch(Refresh())).Target(this);
        Changed.Tell();
        StoreController.Instance.Tell();
    }

    public async Task Refresh()
    {
        if (await Server.Call<TSales>(Path) is { Success: true } answer) Take(answer.Payload!);
    }

    /// <summary>Seconds that are left of what had so many milliseconds when the server told of it.</summary>
    public long SecondsLeft(long milliseconds) => Math.Max(0, milliseconds - (Utils.MillisecondsNow() - takenAt_)) / 1000;

    protected static TW.ConfigItem Product(string id, double price, string picture, string title) =>
        new() { pkg_id = id, price = [price], image = picture, description_text = LanguageManager.Instance.GetText(title) };
}
