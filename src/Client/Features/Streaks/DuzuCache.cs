namespace Duzu;

public static partial class DuzuCache
{
    private const int StreakRulesKept = 10;
    private const string StreakVersionsKey = "tw:t:igsConfigVersions", StreakRulesKey = "tw:t:igsConfigValue:";

    /// <summary>Whether the player has been told that there are streaks.</summary>
    public static bool StreakInfoShown { get => streakInfoShown_.Value; set => streakInfoShown_.Value = value; }
    private static readonly CacheValue<bool> streakInfoShown_ = Flag(PerPlayer("tw:t:inGameStreakInfoShown", wasShared: true));

    /// <summary>The rules of streaks that need not be sent again, the latest used last.</summary>
    public static List<string> StreakVersions => [.. (Store.GetStringListFromCache(StreakVersionsKey) ?? []).Where(version => StreakRules(version).Length > 0)];

    public static string StreakRules(string version) => Store.GetStringFromCache(StreakRulesKey + version);

    /// <param name="version">The version of the rules that are used.</param>
    /// <param name="rules">Null when they are known.</param>
    public static void KeepStreakRules(string version, string? rules)
    {
        var versions = StreakVersions;
        versions.Remove(version);
        versions.Add(version);
        for (; versions.Count > StreakRulesKept; versions.RemoveAt(0)) StoredSettings.Current.Delete(StreakRulesKey + versions[0]);
        if (rules != null) Store.SaveStringToCache(StreakRulesKey + version, rules);
        Store.SaveStringListToCache(StreakVersionsKey, versions);
    }
}
