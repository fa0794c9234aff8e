namespace Duzu;

/// <summary>Tells the player that coins or cash have come without a purchase, or what has become of a purchase.</summary>
public sealed class ActionShowPaymentValidatePopup : PopupAction
{
    private string packageId_ = "";
    private string? orderId_;
    private long coinsBought_, cashBought_;

    /// <param name="packageID">The pack that was bought; empty when coins or cash have come without a purchase.</param>
    /// <param name="coins">The coins that have come.</param>
    /// <param name="cash">The cash that has come.</param>
    /// <param name="orderId">The id of what is paid and hasn't come yet, empty when it isn't known; null when nothing was paid.</param>
    public static ActionShowPaymentValidatePopup Create(string packageID, long coins, long cash, string? orderId = null) =>
        new() { packageId_ = packageID, coinsBought_ = coins, cashBought_ = cash, orderId_ = orderId };

    public override void Start()
    {
        var currency = cashBought_ > 0 ? ItemTypes.Cash : ItemTypes.Coins;
        Count(1, "started", packageId_);
        Count(3, "started", packageId_, currency, $"{Math.Max(cashBought_, coinsBought_)}");
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.PAYMENT_FEEDBACK) is not { } popup) return;
        var (feedback, owned) = (popup.GetComponent<PaymentFeedback>()!, UserController.Instance.Purse.Owned);
        feedback.Init(new(packageId_, currency), ExperimentController.Variant(ExperimentNames.DUZU_REWATCH_ADS) > 1);
        feedback.OrderId = orderId_ ?? "";
        if (cashBought_ > 0) feedback.SetSuccessCashLayer(owned.Cash - cashBought_, owned.Cash);
        else if (coinsBought_ > 0) feedback.SetSuccessCoinLayer(owned.Coins - coinsBought_, owned.Coins);
        else if (orderId_ != null)
        {
            Count(1, "SetPaymentFailedLayer");
            feedback.SetPaymentFailedLayer(Product, Order?.State == PaymentState.Refused);
        }
        else
        {
            Count(1, "SetRetryPurchaseLayer");
            feedback.SetRetryPurchaseLayer(Product);
        }
        PopupController.Instance.ShowPopup(popup);
        Count(4, "started", packageId_);
    }

    private static void Count(int count, string phylum, string classs = "", string family = "", string genus = "") =>
        TW.StatsController.CountV2("debug", count, "ActionShowPaymentValidatePopup", phylum, classs, family, genus);

    private PaymentWaitListObj? Order => DuzuCache.PendingPurchase.Find(paid => paid.UniqueKey == orderId_);
    /// <summary>The product: an order knows best what it's for, as by now the pack may hold less, or be gone.</summary>
    private TW.ConfigItem Product =>
        Order?.purchaseConfig ?? PaymentController.Instance.Products.GetValueOrDefault(packageId_) ?? new();
}

/// <summary>Shows that somebody has given the player coins or cash. The same gift may be told more than once, and shows once.</summary>
public sealed class ActionShowCoinsCashUpdate : PopupAction
{
    private static readonly PerSession<HashSet<string>> shown_ = new(() => []);
    private GrantUpdateInfo info_ = new CoinsUpdateInfo("", 0, "", "");

    public static ActionShowCoinsCashUpdate Create(GrantUpdateInfo info) => new() { info_ = info };

    public override void Start()
    {
        var (coins, cash) = info_ switch { CoinsUpdateInfo given => (given.Coins, 0L), CashUpdateInfo given => (0L, given.Cash), _ => default };
        if (coins + cash > 0 && (info_.TransactionId.Length == 0 || shown_.Value.Add(info_.TransactionId)))
        {
            if (coins > 0) UserController.Instance.OnCoinsGrant(coins);
            else UserController.Instance.OnCashGrant(cash);
            ActionShowPaymentValidatePopup.Create("", coins, cash).RunAction();
        }
        // The server knows best what is there now.
        UserController.Instance.FetchPlayerReceipt(false);
    }
}
