namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the lucky charm configuration.</summary>
    public static string LuckyCharmConfigVersion { get => luckyCharmConfigVersion_.Value; set => luckyCharmConfigVersion_.Value = value; }
    private static readonly CacheValue<string> luckyCharmConfigVersion_ = Of("LuckyCharmConfiguration", Text("tw:t:LuckyCharmConfigVersion"));
}
