namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Whether the router's link isn't to use port 443.</summary>
    public static bool IsSocketOver443DisabledRouter { get => socketOver443DisabledRouter_.Value; set => socketOver443DisabledRouter_.Value = value; }
    private static readonly CacheValue<bool> socketOver443DisabledRouter_ = Flag("tw:t:isSocketOver443DisabledRouter");
}
