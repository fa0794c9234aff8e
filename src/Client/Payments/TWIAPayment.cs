using System.Text.Json;
using Duzu;
using Engine;

namespace TW;

/// <summary>How a purchase ended, by the numbers of stores.</summary>
public enum TWPaymentErrorCode { NoError = -1, UserCancelled = 4, PaymentDeclined = 5 }

/// <summary>
/// The platform's store. A desktop has none: a test store stands in for it, which moves no money. Its orders lie in a file of its
/// own, and come back until they are confirmed.
/// </summary>
/// <param name="onPaid">Told of an order, perhaps several times.</param>
public sealed class TWIAPayment(Action<PurchaseData> onPaid)
{
    private sealed class OrderFile { public List<PurchaseData> orders = []; }

    private static string Path => AppFolder.Inside("test-store.json");

    /// <param name="product">What is bought.</param>
    /// <param name="buyer">The player who gets it.</param>
    public async Task<TWPaymentErrorCode> BuyProduct(ConfigItem product, string buyer)
    {
        var choice = await TestCheckoutPopup.Ask(product);
        if (choice == TestCheckout.Leave) return TWPaymentErrorCode.UserCancelled;
        if (choice == TestCheckout.Refuse) return TWPaymentErrorCode.PaymentDeclined;
        var order = new PurchaseData { orderId = $"test-{Guid.NewGuid():N}", productId = product.pkg_id, developerPayload = buyer };
        try { Write([.. Read(), order]); }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Exception(exception);
            return TWPaymentErrorCode.PaymentDeclined;
        }
        if (choice == TestCheckout.Pay) onPaid(order);
        return TWPaymentErrorCode.NoError;
    }

    /// <summary>Tells of all orders that are paid and not confirmed.</summary>
    public void RefreshPendingPurchases()
    {
        foreach (var order in Read()) onPaid(order);
    }

    /// <summary>The player has what was paid for.</summary>
    public void ConfirmPurchase(string orderId) => Log.Guard(() => Write(Read().Where(order => order.orderId != orderId)));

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
