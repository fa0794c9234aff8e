/*
 * Keeps the version of the achievement configuration in a cached text value, which the property
 * reads and writes.
 */
namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the achievement configuration.</summary>
    public static string AchievementConfigVersion { get => achievementConfigVersion_.Value; set => achievementConfigVersion_.Value = value; }
    private static readonly CacheValue<string> achievementConfigVersion_ = Of("AchievementConfiguration", Text("tw:t:achievementConfigVersion", when: When.Filled));
}
