namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Whether the rules of the daily challenge have shown themselves: they do so once.</summary>
    public static bool dailyChallengeInfoShown { get => dailyChallengeInfoShown_.Value; set => dailyChallengeInfoShown_.Value = value; }
    /// <summary>Whether a red dot shows newcomers where the challenges are: it does until they have opened them.</summary>
    public static bool dailyChallengeRedDot { get => dailyChallengeRedDot_.Value; set => dailyChallengeRedDot_.Value = value; }
    /// <summary>What the tasks had reached when the last game began: "12:3 14:0". It's stored, as the program may end before the game.</summary>
    public static string challengesBeforeGame { get => challengesBeforeGame_.Value; set => challengesBeforeGame_.Value = value; }
    private static readonly CacheValue<string> challengesBeforeGame_ = Text(PerPlayer("tw:t:challengesBeforeGame"));
    private static readonly CacheValue<bool> dailyChallengeRedDot_ = Flag(PerPlayer("tw:t:dailyChallengeRedDot", wasShared: true));
    private static readonly CacheValue<bool> dailyChallengeInfoShown_ = Flag(PerPlayer("tw:t:dailyChallengeInfoShown"));
}
