using Vantor;

namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>For each achievement, the number of stars that the player has been told of.</summary>
    public static StringIntDictionary GetAchievementNotifSeen() => achievementNotifSeen_.Value is { Count: > 0 } seen ? seen
        // Earlier versions have stored a plain map.
        : new(Node(achievementsTold_.Text).Entries.Where(star => star.Value.Kind == JSONKind.Number).ToDictionary(star => star.Key, star => star.Value.Int));
    public static void UpdateAchievementNotifSeen(string taskId, int badge) =>
        achievementNotifSeen_.Value = new(GetAchievementNotifSeen()) { [taskId] = badge };
    private static readonly CacheKey achievementsTold_ = PerPlayer("tw:t:AchievementNotifShown", wasShared: true);
    private static readonly CacheValue<StringIntDictionary?> achievementNotifSeen_ = Record<StringIntDictionary>(achievementsTold_);

    /// <summary>The number of achievements with a reward to collect when the player last looked at them.</summary>
    public static int ShowAchievementShimmer { get => showAchievementShimmer_.Value; set => showAchievementShimmer_.Value = value; }
    private static readonly CacheValue<int> showAchievementShimmer_ = Number(PerPlayer("tw:t:showAchievementShimmer_", wasShared: true), when: When.Changed);

    /// <summary>Version of the achievement configuration.</summary>
    internal static readonly CacheValue<string> AchievementConfigVersion = Of("AchievementConfiguration",
        Text("tw:t:achievementConfigVersion", when: When.Filled));
}
