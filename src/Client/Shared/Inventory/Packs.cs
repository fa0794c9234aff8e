namespace Duzu;

public enum InventoryCardType { NONE, DICE, FRAME, EMOJIPACK, EMOJI, BOARD, BOOSTER, PAWN, TRAIL }

/// <summary>Packs in the order in which they're shown.</summary>
public sealed class OrderInfo
{
    public string Id = "";
    public string[] Orders = [];
}

/// <summary>A configuration whose packs the server can replace by others, a player at a time.</summary>
public abstract class PurchasePackOverrideConfiguration<T>
{
    [NonSerialized] public Dictionary<string, string[]> OrderList = [];

    protected abstract Dictionary<string, T> getPackDictionary();

    /// <param name="overrideMapping">From the pack that goes to the one that takes its place.</param>
    public void UpdateWithOverridenPack(IReadOnlyDictionary<string, string>? overrideMapping)
    {
        var packs = getPackDictionary();
        foreach (var (old, other) in overrideMapping ?? new Dictionary<string, string>())
        {
            if (!packs.ContainsKey(old) || !packs.TryGetValue(other, out var pack)) continue;
            packs[old] = pack;
            foreach (var order in OrderList.Values)
                if (Array.IndexOf(order, old) is >= 0 and var at) order[at] = other;
        }
    }
}

internal static class Lists
{
    /// <summary>The packs that are sold for money, as products of the store.</summary>
    public static TW.ConfigObj Products<T>(this IEnumerable<T> packs, Func<T, PurchaseInfo> price, Func<T, string?> name) => new()
    {
        packs = [.. packs.Where(pack => price(pack).purchaseWithNew == PurchaseType.MONEY).Select(pack => new TW.ConfigItem
        {
            pkg_id = price(pack).packageId, price = [.. price(pack).packagePrices.Select(Utils.ParseDouble)], description_text = name(pack) ?? "",
            grantItems = new() { collectable = 1 },
        })],
    };

    /// <summary>Things by their keys; of two with the same key the later one.</summary>
    public static Dictionary<string, T> Index<T>(this IEnumerable<T> items, Func<T, string> key)
    {
        var index = new Dictionary<string, T>();
        foreach (var item in items) index[key(item)] = item;
        return index;
    }

    /// <summary>
    /// The packs of the order with this name, and those that are put together from pieces. When there is no such order, those of the usual one.
    /// </summary>
    public static IEnumerable<string> Named(this Dictionary<string, string[]> orders, string name) =>
        name.Length > 0 && !orders.ContainsKey(name)
            ? orders.Usual()
            : (orders.GetValueOrDefault(name) ?? orders.Usual()).Union(orders.GetValueOrDefault("order_2_fragment_v1") ?? []);

    private static string[] Usual(this Dictionary<string, string[]> orders) =>
        orders.GetValueOrDefault("default") ?? orders.GetValueOrDefault("order_1") ?? orders.Values.FirstOrDefault() ?? [];

    public static Dictionary<string, string[]> Index(this IEnumerable<OrderInfo> orders)
    {
        var index = new Dictionary<string, string[]>();
        // Copies: packs are replaced in them.
        foreach (var order in orders) index[order.Id] = [.. order.Orders];
        return index;
    }
}
