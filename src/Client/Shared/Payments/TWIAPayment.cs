using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Duzu;

namespace TW;

/// <summary>How a purchase ended, with the numbers that stores use for it.</summary>
public enum TWPaymentErrorCode
{
    NoError = -1, PurchasingUnavailable = 0, ExistingPurchasePending = 1, ProductUnavailable = 2, UserCancelled = 4, PaymentDeclined = 5,
    /// <summary>The game ended during the purchase.</summary>
    Unknown = 7,
}

/// <summary>Told how each purchase ends, and of every order that is paid, perhaps several times.</summary>
/// <param name="pkg_id">The pack's id, without the store's prefix.</param>
/// <param name="receipt">The receipt of what is paid.</param>
/// <param name="cfgItem">The product; null when it isn't sold any more.</param>
/// <param name="failure">The reason why there is no receipt.</param>
public delegate void PurchaseCallback(string pkg_id, Receipt_Info? receipt, ConfigItem? cfgItem, TWPaymentErrorCode failure);

/// <summary>
/// The platform's store. A desktop has none: a test store stands in for it, which moves no money. Its orders lie in a file of its
/// own, and come back until they are confirmed.
/// </summary>
/// <param name="cache_handler">Keeps the step that is under way.</param>
/// <param name="configureObj">What is sold.</param>
/// <param name="Callback">Hears of the outcomes.</param>
public sealed class TWIAPayment(TWIAPCache cache_handler, IReadOnlyDictionary<string, ConfigItem> configureObj, PurchaseCallback Callback)
{
    private sealed class OrderFile { public List<PurchaseData> orders = []; }

    public const string Mode = "LocalStore";
    private const string Origin = "Origin";
    private const float PendingPurchasesRefreshDebounceSeconds = 2;

    private readonly string session_id = $"{Utils.MillisecondsNow()}";
    private double lastPendingPurchasesRefreshAt_ = double.NegativeInfinity;

    private static string Path => AppFolder.Inside("test-store.json");

    /// <summary>Where each product was bought last, by the store's ids, for statistics.</summary>
    public Dictionary<string, string> productIdItemSource { get; } = [];

    /// <param name="product_id">What is bought.</param>
    /// <param name="buyer">The player who gets it.</param>
    /// <param name="source">Where they have seen it.</param>
    /// <returns>False when nobody was told how it ended.</returns>
    public async Task<bool> BuyProduct(string product_id, string buyer, string source)
    {
        var id = PurchaseData.StorePrefix + product_id;
        sendStats("startPurchaseFlow", "initiate", source, id);
        if (buyer.Length == 0 || !configureObj.TryGetValue(product_id, out var product))
        {
            sendStats("startPurchaseFlow", "fail", (buyer.Length == 0 ? "gplay_service_unavailable_" : "package_id_mismatch_") + source, id);
            End(product_id, null, buyer.Length == 0 ? TWPaymentErrorCode.PurchasingUnavailable : TWPaymentErrorCode.ProductUnavailable, "initiateFailed");
            return true;
        }
        productIdItemSource[id] = source;
        // Nobody pays for the same thing again before they have it.
        if (Read().Exists(order => order.productId == id && order.developerPayload == buyer))
        {
            OnPurchaseFailed(product, TWPaymentErrorCode.ExistingPurchasePending);
            return true;
        }
        sendStats("native_popup_opened", "success", source, id);
        var choice = await TestCheckoutPopup.Ask(product);
        if (choice is TestCheckout.Leave or TestCheckout.Refuse)
        {
            OnPurchaseFailed(product, choice == TestCheckout.Leave ? TWPaymentErrorCode.UserCancelled : TWPaymentErrorCode.PaymentDeclined);
            return true;
        }
        // The product or its price has changed since the checkout opened: nobody pays for that.
        if (configureObj[product_id] is var now && (now.description_text != product.description_text || !now.price.SequenceEqual(product.price)))
        {
            OnPurchaseFailed(product, TWPaymentErrorCode.ProductUnavailable);
            return true;
        }
        var order = new PurchaseData
        {
            orderId = $"test-{Guid.NewGuid():N}", packageName = "local.store", productId = id, purchaseTime = $"{UserController.Instance.ServerNow}",
            developerPayload = buyer, purchaseToken = $"{Guid.NewGuid():N}",
        };
        try { Write([.. Read(), order]); }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Exception(exception);
            OnPurchaseFailed(product, TWPaymentErrorCode.PurchasingUnavailable);
            return true;
        }
        if (choice == TestCheckout.Interrupt) return false;
        OnPurchasePending(order);
        return true;
    }

    /// <summary>Tells of all orders that are paid and not confirmed.</summary>
    public void RefreshPendingPurchases()
    {
        if (Clock.Time - lastPendingPurchasesRefreshAt_ < PendingPurchasesRefreshDebounceSeconds) return;
        lastPendingPurchasesRefreshAt_ = Clock.Time;
        foreach (var order in Read()) OnPurchasePending(order);
    }

    /// <summary>Confirms an order: the player has what was paid for.</summary>
    public void ConfirmPurchase(string orderId)
    {
        Log.Guard(() =>
        {
            var orders = Read();
            var product = orders.Find(order => order.orderId == orderId)?.productId ?? "";
            sendStats("ConfirmPurchase", product, "", "");
            Write(orders.Where(order => order.orderId != orderId));
            sendStats("PurchaseConfirmed", product, "null", "");
        });
    }

    private void OnPurchasePending(PurchaseData order)
    {
        sendStats("handleResult", "start", order.productId, order.orderId);
        sendStats("startPurchaseFlow", "success", "got_response", "");
        var (receipt, pack) = (ReceiptOf(order), PurchaseData.WithoutPrefix(order.productId));
        cache_handler.SaveCache(order.productId, "completed", order.orderId, receipt.Payload, Mode, Origin, $"{(int)TWPaymentErrorCode.NoError}");
        sendStats("finishPurchaseFlow", "success", "done", order.orderId);
        Callback(pack, receipt, configureObj.GetValueOrDefault(pack), TWPaymentErrorCode.NoError);
        cache_handler.ClearCache();
    }

    private void OnPurchaseFailed(ConfigItem product, TWPaymentErrorCode reason)
    {
        sendStats("startPurchaseFlow", "fail", "transaction_id_null", $"{reason}");
        End(product.pkg_id, product, reason, "purchaseFailed");
    }

    private void End(string pack, ConfigItem? product, TWPaymentErrorCode reason, string step)
    {
        cache_handler.SaveCache(PurchaseData.StorePrefix + pack, step, "", "", Mode, Origin, $"{(int)reason}");
        Callback(pack, null, product, reason);
        cache_handler.ClearCache();
    }

    private void sendStats(string kingdom, string phylum, string classs, string family) =>
        StatsController.GetInstance()?.Count("purchase", 1, kingdom, phylum, classs, family, session_id, dispatchImmediate: true);

    private static Receipt_Info ReceiptOf(PurchaseData order)
    {
        var json = Records.Write(order);
        var signature = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(json)));
        return new() { Store = Mode, TransactionID = order.orderId, Payload = Records.Write(new AndroidPayload { json = json, signature = signature }) };
    }

    private static List<PurchaseData> Read()
    {
        if (SafeFile.ReadAllText(Path) is not { } text) return [];
        try { return Records.Read<OrderFile>(text).orders; }
        catch (JsonException exception)
        {
            Log.Exception(new InvalidDataException("The test store's orders can't be read; they are in " + SafeFile.SetAside(Path), exception));
            return [];
        }
    }

    private static void Write(IEnumerable<PurchaseData> orders) => SafeFile.WriteAllText(Path, Records.Write(new OrderFile { orders = [.. orders] }));
}
