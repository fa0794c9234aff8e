namespace Duzu;

/// <summary>How often, and when, a player was reminded to sign in at the social provider again, over all logins.</summary>
internal sealed class LinkedFacebookReconnectCacheState
{
    public int sessionCount, lastShownSession, shownCount;
    public long lastShownAtMs;
}

public static partial class DuzuCache
{
    internal static LinkedFacebookReconnectCacheState LinkedFacebookReconnectState
    {
        get => linkedFacebookReconnectState_.Value ?? new();
        set => linkedFacebookReconnectState_.Value = value;
    }
    private static readonly CacheValue<LinkedFacebookReconnectCacheState?> linkedFacebookReconnectState_ =
        Record<LinkedFacebookReconnectCacheState>(PerPlayer("tw:t:linkedFacebookReconnectState_"));
}
