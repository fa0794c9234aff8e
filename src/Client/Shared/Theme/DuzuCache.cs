namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The name of the lobby's present theme.</summary>
    public static string CurrentTheme { get => currentTheme_.Value; set => currentTheme_.Value = value; }
    private static readonly CacheValue<string> currentTheme_ = Text("duzu:theme", when: When.Changed);
}
