namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the lucky charm configuration.</summary>
    internal static readonly CacheValue<string> LuckyCharmConfigVersion = Of("LuckyCharmConfiguration", Text("tw:t:LuckyCharmConfigVersion"));
}
