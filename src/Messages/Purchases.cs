namespace Duzu;

/// <summary>A paid order, as the store has written it.</summary>
public sealed class PurchaseData
{
    public string orderId = "", productId = "";
    /// <summary>The player who ordered it. Nobody else gets it.</summary>
    public string developerPayload = "";
}

/// <summary>Asks for what an order is owed.</summary>
public sealed class FinishPurchase
{
    public PurchaseData dataString = new();
    /// <summary>Where there was a choice.</summary>
    public BundleSelectionContext bundle_selection = new();
}

public sealed class FinishPurchaseResponse
{
    public string package_id = "";
}

public sealed class CustomBundleSelectedItem
{
    /// <summary>"dice", "7".</summary>
    public string Type = "", ItemId = "";
}

/// <summary>What the player picked from a bundle, in that order.</summary>
public sealed class BundleSelectionContext
{
    public List<CustomBundleSelectedItem> SelectedItems = [];
}
