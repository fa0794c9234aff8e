namespace Duzu.Backend.Bundles;

/// <summary>Rewards as bundles speak of them.</summary>
internal static class BundleItems
{
    /// <summary>What moves a feature on, by the reward's key.</summary>
    private static readonly Dictionary<string, (string Type, string Feature)> progress_ = new()
    {
        ["seasonPoints"] = ("eventProgress", "tokkaraPass"), ["collectionTokens"] = ("eventProgress", "collectionEvent"),
        ["miniEventKeys"] = ("eventProgress", "miniEvents"), ["questMilestone"] = ("weeklyEventDayCompletion", "weeklyEvents"),
    };

    /// <param name="item">With what takes its place for whoever has it already.</param>
    public static BundleItem Of(Reward[] item)
    {
        var first = Of(item[0]);
        if (item.Length > 1) first.FallbackItems = [.. item.Skip(1).Select(Of)];
        return first;
    }

    private static BundleItem Of(Reward reward)
    {
        var (key, value) = reward.ToNode().Entries.First();
        var (kind, part) = value["reward"].Entries.FirstOrDefault();
        return key switch
        {
            "coins" or "cash" or "xp" => new(key, null, value.Int),
            "assets" => Thing(kind, "asset_id", part["id"][0].Text, 1),
            "chests" => Thing("chest", "chest_value", kind, part["count"].Int),
            "boosters" => Thing("booster", "booster_type", int.Parse(kind), part["quantity"].Int),
            "perk" => Thing("noAdsPack", "days", value["days"], 1),
            _ when progress_.TryGetValue(key, out var of) => Thing(of.Type, "feature", of.Feature, Math.Max(1, value.Int)),
            _ when value.Int > 0 => Thing("eventProgress", "feature", key, value.Int),
            _ => throw new InvalidDataException($"Bundles don't know {key}"),
        };
    }

    private static BundleItem Thing(string type, string key, JSONNode value, int quantity) => new(type, new() { [key] = value }, quantity);
}
