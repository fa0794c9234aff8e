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
    /// <summary>A text that is said with all that it brings; without it, that's shown card by card.</summary>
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

/// <summary>The text of a receipt: an order, and who vouches for it.</summary>
public sealed class AndroidPayload
{
    public string json = "", signature = "", skuDetails = "";
    public bool isPurchaseHistorySupported = true;

    /// <summary>Reads a receipt; those that wait since an earlier version are the order alone.</summary>
    public static AndroidPayload Of(Receipt_Info receipt) =>
        Records.Read<AndroidPayload>(receipt.Payload) is { json.Length: > 0 } payload
            ? payload
            : new() { json = receipt.Payload, signature = receipt.TransactionID };
}
