using System.Globalization;

namespace Duzu;

/// <summary>What is sold together at this moment.</summary>
public sealed class BundleController : SaleController<BundleController, BundlePacks>
{
    private readonly HashSet<BundlePackData> ready_ = [];

    protected override void Initialize()
    {
        base.Initialize();
        Changed += ready_.Clear;
    }

    protected override string Path => "/bundles";
    protected override IEnumerable<TW.ConfigItem> Products => Sales.packs.Select(pack => Product(pack.id, pack.price, "Art/bundle", pack.title));
    protected override IEnumerable<long> Changes => Sales.packs.SelectMany(pack => new[] { pack.timeLeft, pack.nextIn });

    /// <summary>Those that players find there, as long as they last.</summary>
    public IEnumerable<BundlePackData> At(string place) => Sales.packs.Where(pack => pack.place == place && !pack.isOver && (pack.timeLeft == 0 || SecondsLeft(pack) > 0) && IsReady(pack));

    /// <summary>All of it can be seen: while pictures are on their way, other things would stand in their place.</summary>
    private bool IsReady(BundlePackData pack)
    {
        if (ready_.Contains(pack)) return true;
        var isReady = BundleItemCard.Read(pack.items.Concat(pack.options).Concat(pack.gifts)).TrueForAll(IsReady);
        if (isReady) ready_.Add(pack);
        return isReady;
    }

    private static bool IsReady(TokkaraPassReward reward) => reward.type != TokkaraPassReward.RewardType.trail && !reward.IsAssetReward
        || InventoryController.Instance.FindItem($"{reward.type}", InventoryController.GetSanitizedId($"{reward.type}", reward.GetId())) is { } item && !AssetBundleManager.IsOnItsWay(item.Picture);

    /// <summary>What was there a short while ago.</summary>
    public IEnumerable<BundlePackData> Gone(string place) => Sales.packs.Where(pack => pack.place == place && pack.isOver);

    public BundlePackData? Find(string id) => Sales.packs.Find(pack => pack.id == id);

    /// <summary>0 for what stays.</summary>
    public long SecondsLeft(BundlePackData pack) => SecondsLeft(pack.timeLeft);
    /// <summary>Until it can be bought again.</summary>
    public long SecondsUntilNext(BundlePackData pack) => SecondsLeft(pack.nextIn);

    /// <summary>"−35%" off what its parts cost, rounded in the player's favour; empty for hardly anything.</summary>
    public static string SavingOf(double price, double worth) => IapPack.PercentOff(price, worth) is > 0 and var percent ? $"−{percent}%" : "";

    /// <param name="id">What payments go by.</param>
    /// <param name="prices">In rupees, then in dollars.</param>
    public static string PriceOf(string id, IReadOnlyList<double> prices) => prices.Count > 1 && Utils.CurrencySymbol != "$" && PaymentController.Instance.GetLocalCurrencyData(id).Length == 0
        ? prices[0].ToString("₹0.##", CultureInfo.InvariantCulture) : PriceOf(id, prices[^1]);

    /// <summary>As the platform's store says it, where there is one.</summary>
    public static string PriceOf(string id, double dollars) =>
        PaymentController.Instance.GetLocalCurrencyData(id) is { Length: > 0 } local ? local : dollars.ToString("$0.##", CultureInfo.InvariantCulture);
}

public static partial class LoginSteps
{
    public static readonly bool Bundles = Told<BundlePacks>("bundles", bundles => BundleController.Instance.Take(bundles));
}

public static partial class RewardSteps
{
    /// <summary>What the player has now must not be offered once more.</summary>
    public static readonly bool OtherBundles = Granted.Add(rewards =>
    {
        if (rewards.HasThings) Log.Watch(BundleController.Instance.Refresh());
    });
}
