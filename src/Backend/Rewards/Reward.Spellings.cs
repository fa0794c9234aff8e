/*
 * Writes one reward's JSON in the shapes that different readers expect. ToItems splits it until
 * each thing stands alone, ToNode goes the other way and merges several rewards, and ToMap
 * flattens it to text. They share small builders that nest nodes and walk ids, whether these are
 * lent or given for good.
 */
using Engine;

namespace Duzu.Backend.Rewards;

public sealed partial class Reward
{
    /// <summary>Each thing alone, as passes, bundles and events promise them: [{ "coins": 100 }, { "assets": { "reward": { "dice": { "id": ["7"] } } } }].</summary>
    public JSONNode ToItems() => JSONNode.Array(node_.Entries.SelectMany(part => part.Key switch
    {
        "assets" => [.. Each("assets", Of(part.Value["reward"], thing => Node("id", JSONNode.Array([thing.Value])))), .. Each("rentAssets", Of(part.Value["rent"], Lent))],
        "chests" or "boosters" => Each(part.Key, part.Value["reward"].Entries),
        "fragments" => part.Value["reward"]["grantedFragmentsByRarity"].Entries.Select(rarity => Node(part.Key, Node("reward", Pieces(part.Value["reward"], rarity.Key)))),
        "vantor" => part.Value.Select(pack => Node(part.Key, JSONNode.Array([pack]))),
        _ => [Node(part.Key, part.Value)],
    }));

    /// <summary>Several in one object.</summary>
    public static JSONNode ToNode(IEnumerable<Reward> rewards)
    {
        // Merging starts from an empty object, so the rewards' own objects aren't written to.
        var all = JSONNode.Object();
        foreach (var reward in rewards) Add(all, reward.node_);
        return all;
    }

    /// <summary>
    /// Objects are merged key by key, lists are joined, numbers are added up, and of other values
    /// the last one stays. Coins of 100 and 50 become 150, and "dice" ids ["7"] and ["8"] become
    /// ["7","8"]. A key that is new in the sum has to read as zero or as an empty list.
    /// </summary>
    private static void Add(JSONNode all, JSONNode more)
    {
        foreach (var (key, value) in more.Entries)
            if (value.IsObject) Add(all[key].IsObject ? all[key] : all[key] = JSONNode.Object(), value);
            else if (value.IsArray) all[key] = JSONNode.Array(all[key].Concat(value));
            else all[key] = value.Kind == JSONKind.Number ? all[key].Long + value.Long : value;
    }

    /// <summary>As quests and wheels write it: everything is text, and several stand one behind the other.</summary>
    public Dictionary<string, string> ToMap()
    {
        var map = new Dictionary<string, string>();
        // A key that is already there keeps its text and gets the new one behind a semicolon, so
        // ids 7 and 8 of "dice" give "7;8".
        void Add(string key, string text) => map[key] = map.TryGetValue(key, out var before) ? $"{before};{text}" : text;
        foreach (var (key, value) in node_.Entries)
            switch (key)
            {
                case "cash": Add("gems", value.Text); break;
                case "assets":
                    foreach (var (kind, id, _) in Things(value["reward"])) Add(kind, id);
                    // Things that are lent share the key "rent", so kind and time go into the
                    // text: dice 7 for 60 becomes "dice_7_60".
                    foreach (var (kind, id, time) in Things(value["rent"])) Add("rent", $"{kind}_{id}_{time.Text}");
                    break;
                case "chests":
                    // A number is written by repetition: a type with a count of 2 appears twice,
                    // and one with 0 not at all.
                    foreach (var (type, number) in value["reward"].Entries)
                        for (var i = 0; i < number["count"].Int; i++) Add("chest", type);
                    break;
                case "boosters":
                    foreach (var (type, number) in value["reward"].Entries)
                        for (var i = 0; i < number["quantity"].Int; i++) Add("booster", type);
                    break;
                // Also what only this back end promises.
                default: Add(key, value.IsObject || value.IsArray ? value.ToString() : value.Text); break;
            }
        return map;
    }

    private static JSONNode Node(string key, JSONNode value)
    {
        var node = JSONNode.Object();
        node[key] = value;
        return node;
    }

    private static IEnumerable<JSONNode> Each(string key, IEnumerable<KeyValuePair<string, JSONNode>> parts) => parts.Select(part => Node(key, Node("reward", Node(part.Key, part.Value))));

    /// <summary>Ids are a list, or have a time each.</summary>
    private static IEnumerable<(string Kind, string Id, JSONNode Value)> Things(JSONNode kinds) =>
        from kind in kinds.Entries from id in kind.Value["id"].IsArray ? kind.Value["id"].Select(id => KeyValuePair.Create(id.Text, id)) : kind.Value["id"].Entries select (kind.Key, id.Key, id.Value);

    /// <summary>
    /// Makes a pair for each id, not for each kind, so that a kind with two ids ends up as two
    /// items.
    /// </summary>
    private static IEnumerable<KeyValuePair<string, JSONNode>> Of(JSONNode kinds, Func<KeyValuePair<string, JSONNode>, JSONNode> write) =>
        Things(kinds).Select(thing => KeyValuePair.Create(thing.Kind, write(KeyValuePair.Create(thing.Id, thing.Value))));

    private static JSONNode Lent(KeyValuePair<string, JSONNode> thing)
    {
        var node = Node("id", JSONNode.Array([(JSONNode)thing.Key]));
        node["rentDur"] = thing.Value;
        return node;
    }

    /// <summary>
    /// Turns the grouping round: takes from each key only its count for this rarity, so ToItems can
    /// make one item per rarity.
    /// </summary>
    private static JSONNode Pieces(JSONNode all, string rarity)
    {
        var node = JSONNode.Object();
        foreach (var (key, counts) in all.Entries) node[key] = Node(rarity, counts[rarity]);
        return node;
    }
}
