namespace Duzu;

/// <summary>A paid purchase that the server has not confirmed yet.</summary>
public sealed class PaymentWaitListObj
{
    public TW.Receipt_Info? ReceiptObj;
    /// <summary>The buyer.</summary>
    public string Pid = "";
    /// <summary>The store's signature.</summary>
    public string UniqueKey = "";
    public int RetryCount;
    public TW.ConfigItem? purchaseConfig;
    public int version = 2;
    public bool isSubscription;
    public BundleSelectionContext? BundleSelection;
    public string? CustomBundleId;
    /// <summary>The server has given it, and the player is about to see it.</summary>
    [NonSerialized] public bool IsGiven;
    /// <summary>The server doesn't give it for now. It's asked again when the player or the next login wants it.</summary>
    [NonSerialized] public bool IsRefused;
    /// <summary>The player knows that it's on its way.</summary>
    [NonSerialized] public bool IsTold;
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
