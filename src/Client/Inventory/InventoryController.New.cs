namespace Duzu;

/// <summary>What the player has got and not looked at yet. It's remembered on the device.</summary>
public sealed partial class InventoryController
{
    private HashSet<string>? seen_;

    private HashSet<string> Seen => seen_ ??= [.. DuzuCache.SeenItems.Split(' ', StringSplitOptions.RemoveEmptyEntries)];

    private static string KeyOf(string kind, string id) => $"{kind}:{id}";

    private bool IsNew(string kind, string id) => IsInventoryIdOwned(kind, id) && FindItem(kind, id) is { Price.purchaseWithNew: not PurchaseType.NONE } && !Seen.Contains(KeyOf(kind, id));

    public void See(params IEnumerable<InventoryCardInfo> cards)
    {
        if (cards.Count(card => card.IsNew && Seen.Add(KeyOf(card.Kind, card.AssetId))) == 0) return;
        DuzuCache.SeenItems = string.Join(' ', Seen);
        RearrangeOrders();
    }

    /// <summary>New things of a kind, and what can be put together or made better.</summary>
    public int CountNews(InventoryCardType type) => GetOrders(type).Count(card => card.IsNew || card.CanUpgrade || card.State == InventoryCardState.FRAGMENTS_COMPLETE);
}

public static partial class DuzuCache
{
    /// <summary>Things that the player has looked at since they were got, as "dice:7".</summary>
    public static string SeenItems { get => seenItems_.Value; set => seenItems_.Value = value; }
    private static readonly CacheValue<string> seenItems_ = Text(PerPlayer("tw:t:inventory_seen"));
}
