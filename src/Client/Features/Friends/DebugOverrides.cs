namespace Duzu;

/// <summary>For developers, who seldom know a thousand players: shows each friend several times.</summary>
public static class DebugOverrides
{
    private const string ClonePidSuffix = "_dbg";

    public static bool IsEnabled => ConstantsDuzu.DEVELOPMENT_MODE == "dev";

    public static void FoldFriends(FriendList list)
    {
        if (!IsEnabled || DuzuCache.DebugFriendListFold < 2) return;
        list.friends.AddRange([.. from copy in Enumerable.Range(2, DuzuCache.DebugFriendListFold - 1) from friend in list.friends select Clone(friend, copy)]);
    }

    private static FriendInfo Clone(FriendInfo friend, int copy) => new()
    {
        pid = $"{friend.pid}{ClonePidSuffix}{copy}", first_name = $"#{copy} {friend.first_name}", id = friend.id, snAvatarId = friend.snAvatarId, level = friend.level,
        lastActive = friend.lastActive, wins = friend.wins, losses = friend.losses, isKnown = friend.isKnown,
    };

    /// <summary>The player behind a copy.</summary>
    public static string SourcePid(string pid) => IsEnabled && pid.IndexOf(ClonePidSuffix, StringComparison.Ordinal) is >= 0 and var end ? pid[..end] : pid;
}

public static partial class DuzuCache
{
    public static int DebugFriendListFold { get => debugFriendListFold_.Value; set => debugFriendListFold_.Value = Math.Max(1, value); }
    private static readonly CacheValue<int> debugFriendListFold_ = Number("tw:t:debugFriendListFold", 1);
}
