namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Whether opens aren't counted.</summary>
    public static bool blockOpenStats { get => blockOpenStats_.Value; set => blockOpenStats_.Value = value; }
    private static readonly CacheValue<bool> blockOpenStats_ = Flag("tw:t:blockOpenStats");

    /// <summary>Whether counters aren't counted.</summary>
    public static bool blockCountStats { get => blockCountStats_.Value; set => blockCountStats_.Value = value; }
    private static readonly CacheValue<bool> blockCountStats_ = Flag("tw:t:blockCountStats");

    /// <summary>Whether an event of the first day has been logged: each is, once per installation.</summary>
    public static bool IsDZeroStatEventTriggered(string eventName) => Store.GetStringFromCache(eventName + CacheKeys.DZERO_STATS) == eventName;
    public static void SetDZeroStatEventTriggered(string eventName) => Store.SaveStringToCache(eventName + CacheKeys.DZERO_STATS, eventName);
}
