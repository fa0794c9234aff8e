/*
 * Lengthens the friend list for testing, and does nothing outside development mode. FoldFriends
 * appends copies whose pid carries a suffix and a number, which keeps them distinct; SourcePid
 * cuts that off again to reach the real player.
 */
namespace Duzu;

/// <summary>For developers, who seldom know a thousand players: shows each friend several times.</summary>
public static class DebugOverrides
{
    private const string ClonePidSuffix = "_dbg";

    public static bool IsEnabled => ConstantsDuzu.DEVELOPMENT_MODE == "dev";

    /// <summary>
    /// With a fold of 3, two friends become six: the originals, then copies 2 and 3 of both. A fold
    /// of 1 returns the list itself.
    /// </summary>
    public static IReadOnlyList<InvitableFriend> FoldFriends(IReadOnlyList<InvitableFriend> friends) => !IsEnabled || DuzuCache.DebugFriendListFold < 2 ? friends
        : [.. friends, .. from copy in Enumerable.Range(2, DuzuCache.DebugFriendListFold - 1) from friend in friends select Clone(friend, copy)];

    /// <summary>
    /// Copy 2 of "abc" gets the pid "abc_dbg2", which SourcePid turns back into "abc".
    /// </summary>
    private static InvitableFriend Clone(InvitableFriend friend, int copy) => new()
    {
        Pid = $"{friend.Pid}{ClonePidSuffix}{copy}", Name = $"#{copy} {friend.Name}", Snuid = friend.Snuid, SnAvatarId = friend.SnAvatarId, Level = friend.Level, LastActive = friend.LastActive, FriendType = friend.FriendType,
    };

    /// <summary>The player behind a copy.</summary>
    public static string SourcePid(string pid) => IsEnabled && pid.IndexOf(ClonePidSuffix, StringComparison.Ordinal) is >= 0 and var end ? pid[..end] : pid;
}

public static partial class DuzuCache
{
    public static int DebugFriendListFold { get => debugFriendListFold_.Value; set => debugFriendListFold_.Value = Math.Max(1, value); }
    private static readonly CacheValue<int> debugFriendListFold_ = Number("tw:t:debugFriendListFold", 1);
}
