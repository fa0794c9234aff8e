namespace Duzu;

public sealed partial class TokkaraPassReward
{
    /// <summary>
    /// Reads the spelling of quests and wheels: everything is text, several stand one behind the other with ";", and what has parts is JSON within it: "rent"
    /// is {"dice": "27", "expiry": 172800000}, or "frame_28_86400000", or several of these.
    /// </summary>
    public static List<TokkaraPassReward> FromMap(JSONNode map) =>
        [.. map.Entries.SelectMany(entry => FromText(entry.Key, TextOf(entry.Value))).Where(reward => reward.type != RewardType.none)];

    private static string TextOf(JSONNode value) => value.IsObject || value.IsArray ? value.ToString() : value.Text;

    /// <summary>
    /// One thing with its kind beside it: {"type": "cash", "quantity": 5}, {"type": "chests", "rewardId": "GOLD"}, {"type": "asset",
    /// "rewardId": "dice", "assetId": "7"}.
    /// </summary>
    public static TokkaraPassReward FromFlat(JSONNode node) => MergeRewards(node["type"].Text switch
    {
        "asset" => FromText(node["rewardId"].Text, node["assetId"].Text),
        "chest" or "chests" => FromText("chest", node["rewardId"].Text),
        "chips" => FromText("coins", node["quantity"].Text),
        var kind => FromText(kind, TextOf(node["quantity"])),
    }).FirstOrDefault() ?? new(RewardType.none, 0);

    private static IEnumerable<TokkaraPassReward> FromText(string key, string value)
    {
        var (all, node) = (value.Split(';', StringSplitOptions.RemoveEmptyEntries), JSONNode.ParseOrNone(value));
        return key switch
        {
            "gems" => [new(RewardType.cash, node.Int)],
            "coins" or "cash" or "xp" => [Read(With(key, node))],
            "chest" => all.Select(name => new TokkaraPassReward(RewardType.chest,
                Array.Find(chestTiers_, tier => name.Contains(tier, StringComparison.OrdinalIgnoreCase)) ?? "", 1))
                .Where(chest => chest.chestName.Length > 0),
            "fragment" => from kind in node.Entries from item in kind.Value.Entries select Pieces($"{kind.Key}_{item.Key}", item.Value.Int),
            "albumCardPack" => all.Select(id => new TokkaraPassReward(RewardType.albumCardPack, id, 1)),
            "booster" => all.SelectMany(Boosters),
            "rent" or "rent_2" => all.SelectMany(Rented),
            _ when Enum.TryParse<RewardType>(key, out var kind) && itemKinds_.Contains(kind) => all.Select(id => new TokkaraPassReward(kind, id, 1)),
            _ => DeserializeBulk(With(key, node)),
        };
    }

    /// <summary>Reads boosters: "3", "3_60", or {"3": 60}: the type, and how long it runs.</summary>
    private static IEnumerable<TokkaraPassReward> Boosters(string text)
    {
        var told = JSONNode.ParseOrNone(text) is { IsObject: true } node
            ? node.Entries.Select(one => (Type: one.Key, Time: one.Value.Text))
            : [(text.Split('_')[0], text.Split('_').ElementAtOrDefault(1) ?? "")];
        return from one in told
               let kind = int.TryParse(one.Type, out var type) ? BoosterKind.Of((BoosterType)type) : null
               where kind != null
               select new TokkaraPassReward(kind.Reward, "", 1) { keyVal = one.Time };
    }

    private static IEnumerable<TokkaraPassReward> Rented(string text)
    {
        if (JSONNode.ParseOrNone(text) is { IsObject: true } node)
            return from item in node.Entries where item.Key != "expiry" select Rented(item.Key, item.Value.Text, node["expiry"].Text);
        // Ids may have a "_", too.
        return text.Split('_') is [var kind, .. { Length: > 0 } id, var time] ? [Rented(kind, string.Join('_', id), time)] : [];
    }

    private static TokkaraPassReward Rented(string kind, string id, string time) =>
        Enum.TryParse<RewardType>(kind, out var type)
            ? new() { type = type, rentedAsset = new() { assetId = id, rentDur = long.TryParse(time, out var left) ? left : 0 } }
            : new(RewardType.none, 0);
}
