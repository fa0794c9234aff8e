using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <param name="Art">The picture of what gives the thing.</param>
/// <param name="Token">The token of the name of what gives it.</param>
/// <param name="Show">Leads the player there.</param>
public sealed record RewardSource(string Art, string Token, Action Show)
{
    /// <summary>The price of the thing at this source; empty when it isn't simply bought.</summary>
    public string Price { get; init; } = "";
    /// <summary>Whether the thing is only lent.</summary>
    public bool IsLent { get; init; }
    /// <summary>The feature that gives the thing.</summary>
    public DuzuFeature Feature { get; init; }
}

/// <summary>Features that give things, and call for the player in the lobby. Servers name them, or say their numbers.</summary>
public enum DuzuFeature
{
    QUEST_EVENT = 5, STORE = 14, TOKKARA_PASS = 21, STORE_BUNDLES = 30, CO_OP_EVENT = 38, RACE_EVENT = 39, STARTER_LADDER = 40, LADDER_SALE = 41,
    COLLECTION_EVENT = 42, STREAK_EVENT = 43, ALBUM_EVENT = 44,
    MINI_EVENT = 101, PUZZLE_EVENT = 102, GIFTS = 103, DAILY_CHALLENGE = 104, LUCKY_CHEST = 105, FRIENDS = 106,
}

/// <summary>Tells the way to things that a feature gives, for players who look for them elsewhere: one of that feature's rows.</summary>
/// <param name="Feature">The feature that gives them.</param>
/// <param name="Find">Finds the way to a thing by its kind and id; null when the feature doesn't give it now.</param>
public sealed record GivesRewards(DuzuFeature Feature, Func<RewardType, string, RewardSource?> Find)
{
    /// <summary>Finds the way to a kind of thing that the feature doesn't give the player now: it tells them what they lack.</summary>
    public Func<RewardType, RewardSource?> FindClosed { get; init; } = static _ => null;
}

/// <summary>Where players can get what they lack.</summary>
public static class RewardSources
{
    /// <summary>The order of features: when several give the same, the first of them has the say.</summary>
    private static readonly DuzuFeature[] order_ =
    [
        DuzuFeature.STREAK_EVENT, DuzuFeature.COLLECTION_EVENT, DuzuFeature.CO_OP_EVENT, DuzuFeature.LADDER_SALE, DuzuFeature.STARTER_LADDER,
        DuzuFeature.STORE_BUNDLES, DuzuFeature.QUEST_EVENT, DuzuFeature.TOKKARA_PASS, DuzuFeature.ALBUM_EVENT, DuzuFeature.MINI_EVENT,
        DuzuFeature.PUZZLE_EVENT, DuzuFeature.STORE,
    ];
    private static readonly GivesRewards[] all_ = [.. FeatureList.Rows<GivesRewards>().OrderBy(row => Array.IndexOf(order_, row.Feature))];

    /// <summary>The way to a thing; null when nobody gives it now.</summary>
    public static RewardSource? Find(RewardType type, string id = "") =>
        all_.Select(row => row.Find(type, id) is { } source ? source with { Feature = row.Feature } : null).FirstOrDefault(source => source != null);

    /// <summary>The way to a thing, also where the feature isn't open to the player.</summary>
    public static RewardSource? FindAny(RewardType type) => Find(type) ?? all_.Select(row => row.FindClosed(type)).FirstOrDefault(source => source != null);

    public static bool IsGivenBy(DuzuFeature feature, RewardType type, string id) => all_.Any(row => row.Feature == feature && row.Find(type, id) != null);

    /// <summary>The source in statistics for a player who looked for a thing.</summary>
    internal static string FromItem(RewardType type, string id) => $"icv2_{type}_{id.Split('_')[^1]}";

    /// <summary>The way to a thing if it's among the rewards that a feature promises, to be kept or lent; else null.</summary>
    internal static RewardSource? Among(IEnumerable<TokkaraPassReward> rewards, RewardType type, string id, RewardSource source)
    {
        var same = rewards.Where(reward => reward.type == type && reward.GetId() == id).ToArray();
        return same.Length == 0 ? null : source with { IsLent = Array.TrueForAll(same, reward => reward.rentedAsset != null) };
    }

    /// <summary>The way to a thing if it's among rewards in the form that servers send; else null.</summary>
    /// <param name="rewards">The rewards, each as { "assets": { "reward": { "dice": { "id": ["7"] } }, "rent": { "frame": { "id": { "62": 604800000 } } } }
    /// }.</param>
    internal static RewardSource? Among(IEnumerable<JSONNode> rewards, RewardType type, string id, RewardSource source)
    {
        bool IsIt(string held) => held.Split('_')[^1] == id.Split('_')[^1];
        var isLent = false;
        foreach (var things in rewards.Select(reward => reward["assets"]))
        {
            if (things["reward"][$"{type}"]["id"].Any(held => IsIt(held.Text))) return source;
            isLent |= things["rent"][$"{type}"]["id"].Entries.Any(held => IsIt(held.Key));
        }
        return isLent ? source with { IsLent = true } : null;
    }
}
