namespace Duzu;

/// <summary>How the game and the router were reached last.</summary>
public static partial class DuzuCache
{
    /// <summary>The fallback game server is in use.</summary>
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

    /// <summary>Developer's game server address override.</summary>
    public static string DevServerAddress { get => devServerAddress_.Value; set => devServerAddress_.Value = value; }
    private static readonly CacheValue<string> devServerAddress_ = Text("tw:t:devServerAddress");
}
