using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <param name="Art">Its picture.</param>
/// <param name="Token">Its name, a text.</param>
/// <param name="Show">Leads there.</param>
public sealed record RewardSource(string Art, string Token, Action Show);

/// <summary>
/// Where players can get what they lack. A feature that gives something for which players may look elsewhere adds that in its folder:
/// <code>public static readonly bool Season = Add((type, id) => ...);</code>
/// </summary>
public static partial class RewardSources
{
    // Made by the first Add, whichever file it stands in.
    private static List<Func<RewardType, string, RewardSource?>>? all_;

    private static bool Add(Func<RewardType, string, RewardSource?> find)
    {
        (all_ ??= []).Add(find);
        return true;
    }

    /// <summary>Null when nobody gives it now.</summary>
    public static RewardSource? Find(RewardType type, string id = "") => all_!.Select(find => find(type, id)).FirstOrDefault(source => source != null);
}
