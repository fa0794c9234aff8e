namespace Duzu;

/// <summary>What has become of an order, as far as its buyer knows. Each state is told once, and not again after a restart.</summary>
public enum PaymentState
{
    Paid,
    /// <summary>The order takes longer, and is on its way.</summary>
    Late,
    /// <summary>The server refuses to give what was paid for. It's asked again at each login, and when the player wants it.</summary>
    Refused,
    /// <summary>The server has given what was paid for, and the player is about to see it.</summary>
    Given,
}

/// <summary>A paid purchase that the server has not confirmed yet.</summary>
public sealed class PaymentWaitListObj
{
    public TW.Receipt_Info? ReceiptObj;
    /// <summary>The buyer's player id.</summary>
    public string Pid = "";
    /// <summary>The store's signature.</summary>
    public string UniqueKey = "";
    public int RetryCount;
    public TW.ConfigItem? purchaseConfig;
    public int version = 2;
    public bool isSubscription;
    public BundleSelectionContext? BundleSelection;
    public string? CustomBundleId;
    public PaymentState State;
}

public sealed class PaymentWaitListObjListWrapper
{
    public List<PaymentWaitListObj> PaymentWaitListObj = [];
}

/// <summary>A choice that waits for its payment.</summary>
public sealed class PendingCustomBundleSelection
{
    public string PackageId = "";
    public string BundleId = "";
    public BundleSelectionContext? Selection;
}

/// <summary>What a player has bought of one bundle.</summary>
public sealed class CustomBundlePurchaseState
{
    public string Pid = "";
    public string BundleId = "";
    public List<string> PurchasedItems = [];
}
