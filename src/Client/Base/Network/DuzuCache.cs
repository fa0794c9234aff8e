namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Whether the fallback game server is in use.</summary>
    public static bool IsFallbackServerActive { get => isFallbackServerActive_.Value; set => isFallbackServerActive_.Value = value; }
    private static readonly CacheValue<bool> isFallbackServerActive_ = Flag("tw:t:isFallbackServerActive");

    /// <summary>Game WebSocket error count.</summary>
    public static int WsErrorCount { get => wsErrorCount_.Value; set => wsErrorCount_.Value = value; }
    private static readonly CacheValue<int> wsErrorCount_ = Number("tw:t:wsErrorCount", when: When.Changed);

    /// <summary>Game WebSocket error count on port 80.</summary>
    public static int Ws80ErrorCount { get => ws80ErrorCount_.Value; set => ws80ErrorCount_.Value = value; }
    private static readonly CacheValue<int> ws80ErrorCount_ = Number("tw:t:ws80ErrorCount", when: When.Changed);

    /// <summary>Game server domain error count.</summary>
    public static int DomainErrorCount { get => domainErrorCount_.Value; set => domainErrorCount_.Value = value; }
    private static readonly CacheValue<int> domainErrorCount_ = Number("tw:t:domainErrorCount", when: When.Changed);

    /// <summary>Whether the game's socket isn't to use port 443; remembers since when.</summary>
    public static bool IsSocketOver443Disabled
    {
        get => socketOver443Disabled_.Value;
        set
        {
            if (value) SocketOver443DisabledTime = LocalNow;
            socketOver443Disabled_.Value = value;
        }
    }
    private static readonly CacheValue<bool> socketOver443Disabled_ = Flag("tw:t:isSocketOver443Disabled");

    /// <summary>When port 443 was disabled, in local time.</summary>
    public static DateTime SocketOver443DisabledTime
    {
        get => Store.GetDateTimeFromCache(SocketTimeKey, LocalNow);
        set => Store.SaveDateTime(SocketTimeKey, value);
    }
    private const string SocketTimeKey = "tw:t:socketOver443DisabledTime";
}
