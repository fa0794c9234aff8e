using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <param name="Art">Its picture.</param>
/// <param name="Token">Its name, a text.</param>
/// <param name="Show">Leads there.</param>
public sealed record RewardSource(string Art, string Token, Action Show)
{
    /// <summary>What it costs there; empty when there is more to it.</summary>
    public string Price { get; init; } = "";
    /// <summary>Who gives it.</summary>
    public DuzuFeature Feature { get; init; }
}

/// <summary>Features that give things; when several give the same, the first of them has the say.</summary>
public enum DuzuFeature { STREAK_EVENT, COLLECTION_EVENT, CO_OP_EVENT, LADDER_SALE, STARTER_LADDER, STORE_BUNDLES, QUEST_EVENT, TOKKARA_PASS, ALBUM_EVENT, MINI_EVENT, PUZZLE_EVENT, STORE }

/// <summary>
/// Where players can get what they lack. A feature that gives something for which players may look elsewhere adds that in its folder:
/// <code>public static readonly bool Season = Add(DuzuFeature.TOKKARA_PASS, (type, id) => ...);</code>
/// </summary>
public static partial class RewardSources
{
    // Made by the first Add, whichever file it stands in.
    private static SortedDictionary<DuzuFeature, Func<RewardType, string, RewardSource?>>? all_;

    private static bool Add(DuzuFeature feature, Func<RewardType, string, RewardSource?> find) =>
        (all_ ??= []).TryAdd(feature, (type, id) => find(type, id) is { } source ? source with { Feature = feature } : null);

    /// <summary>Null when nobody gives it now.</summary>
    public static RewardSource? Find(RewardType type, string id = "") => all_!.Values.Select(find => find(type, id)).FirstOrDefault(source => source != null);
}
