/*
 * Keeps the version of the link configuration in the cache, where login and LinkConfigController
 * read it.
 */
namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the link configuration.</summary>
    public static int LinkConfigVersion { get => linkConfigVersion_.Value; set => linkConfigVersion_.Value = value; }
    private static readonly CacheValue<int> linkConfigVersion_ = Of("LinkConfiguration", Number("tw:t:LinkConfigVersion"));
}
