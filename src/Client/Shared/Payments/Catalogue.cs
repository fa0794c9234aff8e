namespace TW;

/// <summary>What a purchase grants.</summary>
public sealed class GrantItem
{
    public int collectable;
}

/// <summary>One product of the store's catalogue.</summary>
public sealed class ConfigItem
{
    /// <summary>The product's id, without the store's prefix.</summary>
    public string pkg_id = "";
    public string subscriptionName = "";
    public string background_image = "";
    public string product_link = "";
    public string description_text = "";
    public List<double> price = [];
    public string image = "";
    /// <summary>"consumable", "non-consumable" or "subscription".</summary>
    public string product_type = "";
    public GrantItem? grantItems;
    public string imageV2 = "";
    /// <summary>The name of a text of thanks, which shows with everything that the product brings. Without one the usual thanks show.</summary>
    public string thanks = "";
}

/// <summary>Products that belong together.</summary>
public sealed class ConfigObj
{
    public List<ConfigItem> packs = [];
}

/// <summary>The receipt of one purchase as the store gives it.</summary>
public sealed class Receipt_Info
{
    public string Store = "";
    public string iosJwtToken = "";
    public string TransactionID = "";
    /// <summary>The store's own receipt text.</summary>
    public string Payload = "";
}

/// <summary>The parts of a receipt's text: an order, and the store's signature.</summary>
public sealed class AndroidPayload
{
    public string json = "", signature = "", skuDetails = "";
    public bool isPurchaseHistorySupported = true;

    /// <summary>Reads a receipt. Receipts that an earlier version has stored hold the order alone.</summary>
    public static AndroidPayload Of(Receipt_Info receipt) =>
        Records.Read<AndroidPayload>(receipt.Payload) is { json.Length: > 0 } payload
            ? payload
            : new() { json = receipt.Payload, signature = receipt.TransactionID };
}
