/*
 * Keeps paid orders in one list that is read from the stored text on first use and written back
 * whole after changes. PaymentController adds an order when the store reports it, moves it through
 * its states while the server is asked, and removes it once the player sees what it brought. What
 * was picked from a bundle before paying is stored apart, under a key of its own.
 */
using System.Text.Json;

namespace Duzu;

/// <summary>Purchases that are paid but not granted yet; they outlive a crash.</summary>
public static partial class DuzuCache
{
    private const string PendingKey = "duzu:pending_purchases";
    /// <summary>
    /// The list, with the settings and the session it was read for. When either changes, the getter
    /// reads anew, and orders taken from the earlier list are no longer in it.
    /// </summary>
    private static (StoredSettings? Of, PlayerSession? In, PaymentWaitListObjListWrapper Purchases) pending_;

    public static List<PaymentWaitListObj> PendingPurchase
    {
        get
        {
            if (pending_.Of != StoredSettings.Current || pending_.In != PlayerSession.Current)
                pending_ = (StoredSettings.Current, PlayerSession.Current, ReadPendingPurchases());
            return pending_.Purchases.PaymentWaitListObj;
        }
    }

    /// <summary>
    /// Returns an empty list when nothing is stored or the text can't be parsed. The next save
    /// overwrites PendingKey, so damaged text is first copied to another key.
    /// </summary>
    private static PaymentWaitListObjListWrapper ReadPendingPurchases()
    {
        var text = Store.GetStringFromCache(PendingKey);
        try
        {
            var purchases = text == "" ? new() : Records.Read<PaymentWaitListObjListWrapper>(text);
            // The session ended before the player saw what these orders have brought: the server is asked again, and says the same.
            foreach (var given in purchases.PaymentWaitListObj.Where(paid => paid.State == PaymentState.Given)) given.State = PaymentState.Paid;
            return purchases;
        }
        catch (JsonException exception)
        {
            // The player has paid for what is in the text: it's kept.
            Store.SaveStringToCache(PendingKey + ":damaged", text);
            TWLogger.LogException(new InvalidDataException("Pending purchases can't be read; they are kept", exception));
            return new();
        }
    }

    /// <summary>
    /// Writes the list as it stands in pending_, so it must have been read through PendingPurchase
    /// before.
    /// </summary>
    private static void SavePendingPurchases()
    {
        Store.SaveRecord(PendingKey, pending_.Purchases);
        StoredSettings.Current.Flush();
    }

    /// <summary>Adds a purchase, or brings the one of the same key up to date.</summary>
    public static void CachePaymentResponse(PaymentWaitListObj waitObj)
    {
        var known = PendingPurchase.Find(p => p.UniqueKey == waitObj.UniqueKey);
        if (known == null)
        {
            PendingPurchase.Add(waitObj);
            TWLogger.Log($"Payments::CachePaymentResponse {PendingPurchase.Count}");
            SavePendingPurchases();
            return;
        }
        known.RetryCount = waitObj.RetryCount;
        // An empty choice, or one by another player, leaves the stored choice alone.
        if (waitObj.Pid != known.Pid || waitObj.BundleSelection?.SelectedItems is not { Count: > 0 }) return;
        known.BundleSelection = waitObj.BundleSelection;
        known.CustomBundleId = waitObj.CustomBundleId;
        SavePendingPurchases();
    }

    /// <summary>
    /// Only the list is saved, so the order has to be one of its objects, not a copy.
    /// </summary>
    public static void SetPaymentState(PaymentWaitListObj paid, PaymentState state)
    {
        paid.State = state;
        SavePendingPurchases();
    }

    /// <summary>
    /// Returns null when no such order waits; PurchaseCustomBundle then goes on to the checkout.
    /// </summary>
    public static PaymentWaitListObj? UpdatePendingCustomBundleSelection(string? pid, string? packageId, string? bundleId, BundleSelectionContext? selection)
    {
        if (string.IsNullOrEmpty(pid) || string.IsNullOrEmpty(packageId) || selection?.SelectedItems is { Count: 0 }) return null;
        var purchase = PendingPurchase.Find(p => p.Pid == pid && p.purchaseConfig?.pkg_id == packageId);
        if (purchase == null) return null;
        purchase.BundleSelection = selection;
        purchase.CustomBundleId = bundleId;
        SavePendingPurchases();
        return purchase;
    }

    /// <summary>
    /// Either id may be the key: a receipt that holds the order alone uses its TransactionID as
    /// signature.
    /// </summary>
    public static PaymentWaitListObj? GetCachedPayemntObj(string uniqueKey, string transactionId) =>
        PendingPurchase.Find(p => p.UniqueKey == uniqueKey || p.UniqueKey == transactionId);

    public static PaymentWaitListObj? RemovePaymentCache(string uniqueKey, string transactionId)
    {
        if (GetCachedPayemntObj(uniqueKey, transactionId) is not { } purchase) return null;
        PendingPurchase.Remove(purchase);
        TWLogger.Log($"Payments::RemovePaymentCache {PendingPurchase.Count}");
        SavePendingPurchases();
        return purchase;
    }

    /// <summary>What was picked from a bundle that isn't paid yet.</summary>
    public static PendingCustomBundleSelection? PendingCustomBundleSelection { get => bundleSelection_.Value; set => bundleSelection_.Value = value; }
    /// <summary>
    /// OnPaid copies this into the order of the same pack, then clears it.
    /// </summary>
    private static readonly CacheValue<PendingCustomBundleSelection?> bundleSelection_ =
        Record<PendingCustomBundleSelection>("duzu:pending_custom_bundle_selection");
}
