/*
 * Pads friend lists with copies in development mode; otherwise lists and ids pass through
 * unchanged. FoldFriends gives each copy an id with a suffix, and SourcePid cuts that suffix off
 * to get back to the real player.
 */
namespace Duzu;

/// <summary>Shows each friend several times, for developers, who seldom know a thousand players.</summary>
public static class DebugOverrides
{
    private const string FriendListFoldKey = "tw:t:debugFriendListFold", ClonePidSuffix = "_dbg";

    public static bool IsEnabled => ConstantsDuzu.DEVELOPMENT_MODE == "dev";

    /// <summary>How often each friend is shown.</summary>
    public static int FriendListFold
    {
        get => DuzuCacheReaderWriter.Instance.GetIntFromCache(FriendListFoldKey, 1);
        set => DuzuCacheReaderWriter.Instance.SaveIntToCache(FriendListFoldKey, Math.Max(1, value));
    }

    /// <summary>
    /// With a fold of 3 and two friends, the range yields copies 2 and 3, so six entries result:
    /// both originals, then both as copy 2, then both as copy 3.
    /// </summary>
    public static IReadOnlyList<InvitableFriend> FoldFriends(IReadOnlyList<InvitableFriend> friends) => !IsEnabled || FriendListFold < 2 ? friends
        : [.. friends, .. from copy in Enumerable.Range(2, FriendListFold - 1) from friend in friends select Clone(friend, copy)];

    private static InvitableFriend Clone(InvitableFriend friend, int copy) => new()
    {
        Pid = $"{friend.Pid}{ClonePidSuffix}{copy}", Name = $"#{copy} {friend.Name}", Snuid = friend.Snuid, SnAvatarId = friend.SnAvatarId,
        Level = friend.Level, LastActive = friend.LastActive, FriendType = friend.FriendType,
    };

    /// <summary>The player behind a copy.</summary>
    public static string SourcePid(string pid) => IsEnabled && pid.IndexOf(ClonePidSuffix, StringComparison.Ordinal) is >= 0 and var end ? pid[..end] : pid;
}
