namespace Duzu;

/// <summary>A paid order, as the store has written it.</summary>
public sealed class PurchaseData
{
    /// <summary>The prefix of the store's own ids for what the game sells.</summary>
    public const string StorePrefix = "gplay_";

    public string orderId = "", packageName = "", productId = "";
    /// <summary>When the order was paid, in milliseconds since 1970.</summary>
    public string purchaseTime = "";
    public string purchaseState = "0";
    /// <summary>The id of the player who ordered. Nobody else gets what was bought.</summary>
    public string developerPayload = "";
    public string purchaseToken = "";

    public static string WithoutPrefix(string product) => product.StartsWith(StorePrefix, StringComparison.Ordinal) ? product[StorePrefix.Length..] : product;
}

/// <summary>Asks for what was bought with a paid order.</summary>
public sealed class FinishPurchase
{
    public string payment_method = "1", nv = "2", device_type = "1", currency = "INR", payload = "";
    /// <summary>The order, word for word: that is what was signed.</summary>
    public string dataString = "", signature = "";
    public string order_id = "", token = "", isSubscription = "false";
    /// <summary>The device's id.</summary>
    public string unique_id = "", ga_id = "";
    public string h = "";
    /// <summary>The contents that were chosen, where there was a choice.</summary>
    public BundleSelectionContext? bundle_selection;
}

/// <summary>The back end's answer to a paid order.</summary>
[Grants("result", Form = typeof(PurchasedGrant))]
public sealed class FinishPurchaseResponse : SharedAnswer
{
    public string error = "", returnCode = "0", signature = "", transactionId = "";
    /// <summary>What was bought.</summary>
    public string package_id = "";
    public PurchaseResult? result;

    public override void Deserialize(JSONNode node)
    {
        base.Deserialize(node);
        result?.Deserialize(node["result"]);
    }
}

/// <summary>What a purchase has changed. Features have their parts in it, as in a receipt.</summary>
public sealed class PurchaseResult : GenericReceiptGetResponse
{
    /// <summary>
    /// The kind of thing that was bought: "bundle", "voice_time", "noAdsPack", "tokkarapass", "eventpass"; empty for coins, cash, and what has its
    /// own part of the answer.
    /// </summary>
    public string rewardType = "";
    /// <summary>"item" for what the store sells beside coins and cash.</summary>
    public string? paymentType;
    public string? signature, transactionID, packId;
    /// <summary>Confirms the purchase to the game that the player is in, so that it counts there.</summary>
    public string hashCode = "";
}

public sealed class CustomBundleSelectedItem
{
    /// <summary>The item's kind and id: "dice", "7".</summary>
    public string Type = "", ItemId = "";
}

/// <summary>What the player has picked from a bundle, in the order of picking.</summary>
public sealed class BundleSelectionContext
{
    public List<CustomBundleSelectedItem> SelectedItems = [];
}
