namespace Duzu;

/// <summary>What the player has not looked at yet: things they got, and those that a newer catalogue has brought. It's remembered on the device.</summary>
public sealed partial class InventoryController
{
    private const long NewTagTime = TIME_IN_SECONDS.DAY;

    private HashSet<string>? seen_;
    private Dictionary<string, long> NewItems => field ??= Maps.Of(JSONNode.Parse(DuzuCache.NewItems), time => time.Long);

    private HashSet<string> Seen => seen_ ??= [.. DuzuCache.SeenItems.Split(' ', StringSplitOptions.RemoveEmptyEntries)];

    private static string KeyOf(string kind, string id) => $"{kind}:{id}";
    // Who has looked at it in the shop hasn't got it yet.
    private static string KeyOf(InventoryCardInfo card) => (card.IsOwned ? "" : "~") + KeyOf(card.Kind, card.AssetId);

    /// <summary>Things are new for a day after a catalogue has brought them; those that came with the game never are, and to newcomers everything is.</summary>
    public void PrepareNewItemData(InventoryCardType type, IEnumerable<string> viewNames, bool isPackedConfiguration)
    {
        var (kind, now, changed) = (GetTypeString(type), Utils.SecondsNow(), false);
        foreach (var id in viewNames) changed |= NewItems.TryAdd(KeyOf(kind, id), isPackedConfiguration || ApplicationController.Instance.isFirstLaunch ? 0 : now + NewTagTime);
        if (changed) DuzuCache.NewItems = Records.Write(NewItems);
    }

    private bool IsNew(string kind, string id) => IsInventoryIdOwned(kind, id) ? FindItem(kind, id) is { Price.purchaseWithNew: not PurchaseType.NONE } && !Seen.Contains(KeyOf(kind, id))
        : NewItems.GetValueOrDefault(KeyOf(kind, id)) > Utils.SecondsNow() && !Seen.Contains("~" + KeyOf(kind, id));

    public void See(params IEnumerable<InventoryCardInfo> cards)
    {
        if (cards.Count(card => card.IsNew && Seen.Add(KeyOf(card))) == 0) return;
        DuzuCache.SeenItems = string.Join(' ', Seen);
        RearrangeOrders();
    }
}

public static partial class DuzuCache
{
    /// <summary>Things that the player has looked at since they were got, as "dice:7"; before that, as "~dice:7".</summary>
    public static string SeenItems { get => seenItems_.Value; set => seenItems_.Value = value; }
    private static readonly CacheValue<string> seenItems_ = Text(PerPlayer("tw:t:inventory_seen"));

    /// <summary>All things that this device knows, and until when each is new: seconds since 1970.</summary>
    public static string NewItems { get => newItems_.Value; set => newItems_.Value = value; }
    private static readonly CacheValue<string> newItems_ = Text("tw:t:new_items", "{}");
}
