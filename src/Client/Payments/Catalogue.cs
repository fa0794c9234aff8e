using Engine;

namespace TW;

/// <summary>What a purchase grants.</summary>
public sealed class GrantItem
{
    public int collectable;
}

/// <summary>One product of the store's catalogue.</summary>
public sealed class ConfigItem
{
    /// <summary>Without the store's prefix.</summary>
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
