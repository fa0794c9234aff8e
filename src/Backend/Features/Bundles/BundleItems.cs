using System.Text.Json;

namespace Duzu.Backend.Bundles;

/// <summary>Writes rewards in the form that bundles use.</summary>
internal static class BundleItems
{
    /// <summary>For each reward that moves a feature on, by the reward's key: the type and the feature that bundles name for it.</summary>
    private static readonly Dictionary<string, (string Type, string Feature)> progress_ = new()
    {
        ["seasonPoints"] = ("eventProgress", "tokkaraPass"), ["collectionTokens"] = ("eventProgress", "collectionEvent"),
        ["miniEventKeys"] = ("eventProgress", "miniEvents"), ["questMilestone"] = ("weeklyEventDayCompletion", "weeklyEvents"),
    };

    /// <summary>A thing as bundles tell of it, with what takes its place for whoever has it already.</summary>
    /// <param name="item">The thing, with what takes its place for whoever has it already.</param>
    public static BundleItem Of(Reward[] item)
    {
        var first = Of(item[0]);
        if (item.Length > 1) first.FallbackItems = [.. item.Skip(1).Select(Of)];
        return first;
    }

    /// <summary>A reward as bundles tell of it. It must be a single thing, as clients would show only one of several.</summary>
    private static BundleItem Of(Reward reward)
    {
        if (reward.ToNode().Entries.ToArray() is not [var (key, value)])
            throw new JsonException($"An item of a bundle is one thing, and not {reward.ToNode()}");
        var (kind, part) = value["reward"].Entries.ToArray() is [var only] ? only : default;
        return key switch
        {
            "coins" or "cash" or "xp" => new(key, null, value.Int),
            "assets" when part?["id"].Count == 1 && !value.Has("rent") => Thing(kind, "asset_id", part["id"][0].Text, 1),
            "chests" when part != null => Thing("chest", "chest_value", kind, part["count"].Int),
            "boosters" when part != null => Thing("booster", "booster_type", int.Parse(kind), part["quantity"].Int),
            "perk" when value["perks"][0].Int == PerksToGive.NoAds => Thing("noAdsPack", "days", value["days"], 1),
            _ when progress_.TryGetValue(key, out var of) => Thing(of.Type, "feature", of.Feature, Math.Max(1, value.Int)),
            _ when value.Kind == JSONKind.Number => Thing("eventProgress", "feature", key, value.Int),
            _ => throw new JsonException($"Bundles can't show {reward.ToNode()}"),
        };
    }

    private static BundleItem Thing(string type, string key, JSONNode value, int quantity) => new(type, new() { [key] = value }, quantity);
}
