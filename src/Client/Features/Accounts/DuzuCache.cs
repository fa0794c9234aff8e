namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>When the player was last reminded of linking an account, in epoch milliseconds.</summary>
    public static long LoginAccountPromoLastShown { get => loginAccountPromoLastShown_.Value; set => loginAccountPromoLastShown_.Value = value; }
    private static readonly CacheValue<long> loginAccountPromoLastShown_ = Long(PerPlayer("tw:t:loginAccountPromoLastShown"));

    /// <summary>How the player has been told that their friends elsewhere must be asked for anew.</summary>
    internal static LinkedFacebookReconnectCacheState FriendSyncReminder { get => friendSyncReminder_.Value ?? new(); set => friendSyncReminder_.Value = value; }
    private static readonly CacheValue<LinkedFacebookReconnectCacheState?> friendSyncReminder_ = Record<LinkedFacebookReconnectCacheState>(PerPlayer("tw:t:linkedFacebookReconnectState_"));
}

internal sealed class LinkedFacebookReconnectCacheState
{
    public long lastShownSession, lastShownAtMs;
    public int shownCount;
}
