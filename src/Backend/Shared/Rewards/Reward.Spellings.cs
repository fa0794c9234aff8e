/*
 * Turns rewards into the two forms that clients read. ToNode merges several rewards into one
 * nested object, while ToMap flattens a single reward into texts by key. Both keep repeated things
 * side by side instead of overwriting them.
 */
namespace Duzu.Backend.Rewards;

public sealed partial class Reward
{
    /// <summary>Several rewards in one object.</summary>
    public static JSONNode ToNode(IEnumerable<Reward> rewards)
    {
        // Nested objects are made anew, not taken from a reward, because later rewards are merged
        // into them.
        var all = JSONNode.Object();
        foreach (var reward in rewards) Add(all, reward.node_);
        return all;
    }

    /// <summary>
    /// Objects are merged key by key, lists joined and numbers summed; of other values the last one
    /// wins. Coins of 100 and 50 become 150, ids [7] and [8] become [7, 8].
    /// </summary>
    private static void Add(JSONNode all, JSONNode more)
    {
        foreach (var (key, value) in more.Entries)
            if (value.IsObject) Add(all[key].IsObject ? all[key] : all[key] = JSONNode.Object(), value);
            else if (value.IsArray) all[key] = JSONNode.Array(all[key].Concat(value));
            else all[key] = value.Kind == JSONKind.Number ? all[key].Long + value.Long : value;
    }

    /// <summary>The reward as quests and wheels write it: everything is text, and several stand one behind the other.</summary>
    public Dictionary<string, string> ToMap()
    {
        var map = new Dictionary<string, string>();
        // Dice 7 and 9 become "7;9" under "dice".
        void Add(string key, string text) => map[key] = map.TryGetValue(key, out var before) ? $"{before};{text}" : text;
        foreach (var (key, value) in node_.Entries)
            switch (key)
            {
                case "cash": Add("gems", value.Text); break;
                case "assets":
                    foreach (var (kind, id, _) in Things(value["reward"])) Add(kind, id);
                    // Here the id is the key and the time its value: dice 7 with time 60 becomes
                    // "dice_7_60".
                    foreach (var (kind, id, time) in Things(value["rent"])) Add("rent", $"{kind}_{id}_{time.Text}");
                    break;
                case "chests":
                    // A count is written as repetition: two chests of a type give its name twice,
                    // and zero gives no entry.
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

    /// <summary>The things in a reward: ids are a list, or have a time each.</summary>
    private static IEnumerable<(string Kind, string Id, JSONNode Value)> Things(JSONNode kinds) =>
        from kind in kinds.Entries
        from id in kind.Value["id"].IsArray ? kind.Value["id"].Select(id => KeyValuePair.Create(id.Text, id)) : kind.Value["id"].Entries
        select (kind.Key, id.Key, id.Value);
}
