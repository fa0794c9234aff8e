using System.Collections;
using TW;

namespace Duzu;

// What is paid waits on this device until the server has given it. The server gives each order once, however often it's asked.
public sealed partial class PaymentController
{
    private const float UntilNextTry = 10;

    private readonly TWIAPayment store_;
    private bool isValidating_;

    public PaymentController() => store_ = new(PaymentsCallback);

    protected override void OnStarted() => ApplicationController.OnApplicationResumed += ProcessPendingPayments;

    protected override void OnDestroyed()
    {
        ApplicationController.OnApplicationResumed -= ProcessPendingPayments;
        base.OnDestroyed();
    }

    /// <summary>A pack has been given, or won't be: true or false.</summary>
    public event Action<string, bool>? OnPackPurchaseComplete;

    /// <summary>A bundle of which the player has chosen a part.</summary>
    public void PurchaseCustomBundle(string pkgId, BundleSelectionContext selection, string source)
    {
        DuzuCache.PendingCustomBundleSelection = new() { PackageId = pkgId, Selection = selection };
        Purchase(pkgId, source);
    }

    /// <summary>Paid for, and on its way.</summary>
    public bool IsPaid(string pkgId) => DuzuCache.PendingPurchase.Exists(paid => paid.Pid == DuzuCache.Pid && paid.purchaseConfig?.pkg_id == pkgId);

    /// <summary>Leads to the store's checkout. What is paid there comes by itself.</summary>
    /// <param name="pkgId">One of the <see cref="Products"/>.</param>
    /// <param name="source">Where the player has seen it, for statistics.</param>
    public void Purchase(string pkgId, string source)
    {
        StatsController.CountV2("purchase", 1, "pack_click", pkgId, source);
        if (products_.TryGetValue(pkgId, out var product) && DuzuCache.Pid.Length > 0) Log.Watch(Buy(product));
        else Say("PURCHASE_UNAVAILABlE_MSG");
    }

    private async Task Buy(ConfigItem product)
    {
        var end = await store_.BuyProduct(product, DuzuCache.Pid);
        StatsController.CountV2("purchase", 1, end == TWPaymentErrorCode.NoError ? "completed" : "failed", product.pkg_id, $"{end}");
        if (end == TWPaymentErrorCode.PaymentDeclined) PaymentFeedback.ShowRefused(product);
        if (end != TWPaymentErrorCode.NoError) Log.Tell(OnPackPurchaseComplete, listener => listener(product.pkg_id, false));
    }

    /// <summary>Asks the store for orders that it hasn't told us of.</summary>
    public void ProcessPendingPayments()
    {
        store_.RefreshPendingPurchases();
        CheckAndRetryValidation();
    }

    private void PaymentsCallback(PurchaseData order)
    {
        var chosen = DuzuCache.PendingCustomBundleSelection is { } choice && choice.PackageId == order.productId ? choice.Selection : null;
        DuzuCache.CachePaymentResponse(new()
        {
            Pid = order.developerPayload, UniqueKey = order.orderId, purchaseConfig = products_.GetValueOrDefault(order.productId),
            ReceiptObj = new() { TransactionID = order.orderId, Payload = Records.Write(order) }, BundleSelection = chosen,
        });
        if (chosen != null) DuzuCache.PendingCustomBundleSelection = null;
        CheckAndRetryValidation();
    }

    private void CheckAndRetryValidation()
    {
        Cancel(nameof(CheckAndRetryValidation));
        if (!isValidating_) Log.Watch(ValidatePayments());
    }

    /// <summary>One after the other. Those of other players wait until they are signed in.</summary>
    private async Task ValidatePayments()
    {
        isValidating_ = true;
        try
        {
            var tried = new HashSet<string>();
            while (DuzuCache.PendingPurchase.Find(paid => paid.Pid == DuzuCache.Pid && tried.Add(paid.UniqueKey)) is { } paid)
                if (!await ValidatePayment(paid)) return;
        }
        finally { isValidating_ = false; }
    }

    /// <summary>False when nobody answers.</summary>
    private async Task<bool> ValidatePayment(PaymentWaitListObj paid)
    {
        var arrival = UserController.Instance.Purse.Expect();
        try
        {
            var answer = await Server.Call<FinishPurchaseResponse>($"/purchase/{paid.Pid}/finish", new FinishPurchase { dataString = Records.Read<PurchaseData>(paid.ReceiptObj!.Payload), bundle_selection = paid.BundleSelection ?? new() });
            if (answer.Success)
            {
                DuzuCache.RemovePaymentCache(paid.UniqueKey, "");
                store_.ConfirmPurchase(paid.UniqueKey);
                Log.Tell(OnPackPurchaseComplete, listener => listener(answer.Payload!.package_id, true));
                if (answer.Granted == null) return true;
                arrival.Complete();
                StartRoutine(Show(answer.Granted, arrival, paid.purchaseConfig));
                arrival = null;
                return true;
            }
            var isReached = answer.ErrorCode != NetworkController.RETURN_CODE_HOST_UNREACHABLE;
            StatsController.CountV2("purchase", 1, "order_processing", paid.UniqueKey, answer.ErrorMessage, $"{paid.RetryCount}");
            if (paid.RetryCount++ == 0) PaymentFeedback.ShowOnItsWay(paid);
            if (!isReached) Schedule(CheckAndRetryValidation, UntilNextTry);
            return isReached;
        }
        finally { arrival?.Dispose(); }
    }

    private static IEnumerator Show(DuzuRewards bought, Purse.Arrival arrival, ConfigItem? pack)
    {
        yield return Wait.Until(static () => SceneController.Instance.IsLobbyLoaded());
        (bought.title, bought.Source) = ("CONGRATULATIONS_TOKEN", pack?.pkg_id ?? "");
        if (pack is { thanks: { Length: > 0 } thanks }) bought.ShownBy = GrantedRewardsPopup.With(POPUPS.DUZU_REWARD_POPUP, () => new(bought.title, thanks));
        DuzuRewardController.Instance.TriggerRewardFlow(bought, arrival);
    }

    private static void Say(string token) => ActionShowGenericPopup.Create("STORE_TITLE", token, primaryButtonText: "PRIVACY_OKAY").RunAction();
}

public static partial class LoginSteps
{
    /// <summary>Also for a player whom only this device remembers: the server may answer later.</summary>
    public static readonly bool Payments = Login.Add(_ => PaymentController.Instance.ProcessPendingPayments());
}
