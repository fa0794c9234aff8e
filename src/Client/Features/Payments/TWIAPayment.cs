using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Duzu;
using Engine;

namespace TW;

/// <summary>How a purchase ended, by the numbers of stores.</summary>
public enum TWPaymentErrorCode { NoError = -1, PurchasingUnavailable = 0, ExistingPurchasePending = 1, UserCancelled = 4, PaymentDeclined = 5 }

/// <summary>
/// The platform's store. A desktop has none: a test store stands in for it, which moves no money. Its orders lie in a file of its
/// own, and come back until they are confirmed.
/// </summary>
/// <param name="onPaid">Told of an order, perhaps several times.</param>
public sealed class TWIAPayment(Action<Receipt_Info> onPaid)
{
    private sealed class OrderFile { public List<PurchaseData> orders = []; }

    private const string Store = "LocalStore";
    private static string Path => AppFolder.Inside("test-store.json");

    /// <summary>By the store's ids: where each was bought last, for statistics.</summary>
    public Dictionary<string, string> productIdItemSource { get; } = [];

    /// <param name="product">What is bought.</param>
    /// <param name="buyer">The player who gets it.</param>
    /// <param name="source">Where they have seen it.</param>
    public async Task<TWPaymentErrorCode> BuyProduct(ConfigItem product, string buyer, string source)
    {
        var id = PurchaseData.StorePrefix + product.pkg_id;
        productIdItemSource[id] = source;
        Count("startPurchaseFlow", "initiate", source, id);
        // Nobody pays for the same thing again before they have it.
        if (Read().Exists(order => order.productId == id && order.developerPayload == buyer)) return TWPaymentErrorCode.ExistingPurchasePending;
        Count("native_popup_opened", "success", source, id);
        var choice = await TestCheckoutPopup.Ask(product);
        if (choice is TestCheckout.Leave or TestCheckout.Refuse)
        {
            var reason = choice == TestCheckout.Leave ? TWPaymentErrorCode.UserCancelled : TWPaymentErrorCode.PaymentDeclined;
            Count("startPurchaseFlow", "fail", "transaction_id_null", $"{reason}");
            return reason;
        }
        var order = new PurchaseData
        {
            orderId = $"test-{Guid.NewGuid():N}", packageName = "local.store", productId = id, purchaseTime = $"{Utils.MillisecondsNow()}", developerPayload = buyer, purchaseToken = $"{Guid.NewGuid():N}",
        };
        try { Write([.. Read(), order]); }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Exception(exception);
            return TWPaymentErrorCode.PurchasingUnavailable;
        }
        Count("finishPurchaseFlow", "success", "done", order.orderId);
        if (choice == TestCheckout.Pay) onPaid(ReceiptOf(order));
        return TWPaymentErrorCode.NoError;
    }

    /// <summary>Tells of all orders that are paid and not confirmed.</summary>
    public void RefreshPendingPurchases()
    {
        foreach (var order in Read()) onPaid(ReceiptOf(order));
    }

    /// <summary>The player has what was paid for.</summary>
    public void ConfirmPurchase(string orderId)
    {
        Count("ConfirmPurchase", orderId, "", "");
        Log.Guard(() => Write(Read().Where(order => order.orderId != orderId)));
    }

    private static void Count(string kingdom, string phylum, string classs, string family) => StatsController.CountV2("purchase", 1, kingdom, phylum, classs, family);

    private static Receipt_Info ReceiptOf(PurchaseData order)
    {
        var json = Records.Write(order);
        var signature = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(json)));
        return new() { Store = Store, TransactionID = order.orderId, Payload = Records.Write(new AndroidPayload { json = json, signature = signature }) };
    }

    private static List<PurchaseData> Read()
    {
        if (!File.Exists(Path)) return [];
        try { return Records.Read<OrderFile>(File.ReadAllText(Path)).orders; }
        catch (JsonException exception)
        {
            Log.Exception(new InvalidDataException("The test store's orders can't be read; they are in " + SafeFile.SetAside(Path), exception));
            return [];
        }
    }

    private static void Write(IEnumerable<PurchaseData> orders) => SafeFile.WriteAllText(Path, Records.Write(new OrderFile { orders = [.. orders] }));
}
