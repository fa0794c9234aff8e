namespace Duzu;

public enum FriendTypeEnum { FbFriend, InGameFriend }

/// <summary>A friend, or somebody who could be one, as lists show them.</summary>
public sealed class InvitableFriend
{
    public string Pid { get; init; } = "";
    public string Name { get; set; } = "";
    /// <summary>The person's id in the social network; empty without an account there.</summary>
    public string Snuid { get; init; } = "";
    public FriendTypeEnum FriendType { get; init; } = FriendTypeEnum.InGameFriend;
    public int SnAvatarId { get; init; }
    /// <summary>The friend's level; 0 when it isn't known.</summary>
    public int Level { get; init; }
    public long Coins { get; set; }
    /// <summary>When the friend was last online, in epoch milliseconds; 0 when it isn't known.</summary>
    public long LastActive { get; set; }
    /// <summary>Whether the player hasn't yet seen this person's request, or that they have accepted the player's.</summary>
    public bool IsNew { get; init; }
    /// <summary>"gold", "diamond", or nothing for a plain name.</summary>
    public string NameLook { get; init; } = "";

    public PlayerStatus OnlineStatus => StatusController.Instance.StatusOf(Pid).status;
    public bool IsFbFriend() => FriendType == FriendTypeEnum.FbFriend;
    public bool IsInGameFriend() => FriendType == FriendTypeEnum.InGameFriend;
}

/// <summary>
/// The player's friends, people whom they know by a linked account, and those whom they have blocked. One answer tells who they are, another their names
/// and pictures: somebody may be a friend before their name is known.
/// </summary>
public sealed class Friends
{
    private readonly Dictionary<string, InvitableFriend> friends_ = [];
    private readonly List<string> fbFriendPids = [], inGameFriendPids = [];
    private readonly Dictionary<string, string> pidToSnuidMapping = [], snuidToPidMapping = [];
    private readonly HashSet<string> blockedFriendPids = [], portedFriendPids = [];
    private readonly Dictionary<string, InviteStatus> invitations_ = [];

    public static bool IsValidPid(string pid) =>
        !string.IsNullOrWhiteSpace(pid) && !pid.Equals("undefined", StringComparison.OrdinalIgnoreCase)
            && !pid.Equals("null", StringComparison.OrdinalIgnoreCase);
    public static bool IsSelfPid(string pid) => pid.Length > 0 && UserController.GetCurrentUser()?.Pid == pid;

    /// <summary>Forgets who the friends are, since the server tells it again. Their names stay known.</summary>
    internal void ForgetLists()
    {
        fbFriendPids.Clear();
        inGameFriendPids.Clear();
        blockedFriendPids.Clear();
        portedFriendPids.Clear();
    }

    public void AddFriend(InvitableFriend friend)
    {
        if (!IsSelfPid(friend.Pid)) friends_[friend.Pid] = friend;
    }

    public void AddFbFriendPid(string pid) => Add(fbFriendPids, pid);
    public void AddInGameFriendPid(string pid) => Add(inGameFriendPids, pid);

    private static void Add(List<string> pids, string pid)
    {
        if (IsValidPid(pid) && !IsSelfPid(pid) && !pids.Contains(pid)) pids.Add(pid);
    }

    public void AddPidToSnuidMapping(string pid, string snuid) => (pidToSnuidMapping[pid], snuidToPidMapping[snuid]) = (snuid, pid);
    public string GetPidForSnuid(string snuid) => snuidToPidMapping.GetValueOrDefault(snuid, "");
    public string GetSnuid(string pid) => pidToSnuidMapping.GetValueOrDefault(pid, "");

    public bool IsFbFriendForPid(string pid) => fbFriendPids.Contains(pid);
    public bool IsInGameFriendForPid(string pid) => inGameFriendPids.Contains(pid);

    public void MarkPortedFriend(string pid) => portedFriendPids.Add(pid);
    /// <summary>Whether the player knows somebody by a linked account only, not as a friend in the game.</summary>
    public bool IsUnportedFbFriend(string pid) => IsFbFriendForPid(pid) && !IsInGameFriendForPid(pid) && !portedFriendPids.Contains(pid);
    /// <summary>Whether people from a linked account count as friends only once the server has made them friends in the game.</summary>
    public bool RestrictToPortedFbFriends { private get; set; }
    public bool IsFriendVisible(string pid) => !IsBlocked(pid) && !(RestrictToPortedFbFriends && IsUnportedFbFriend(pid));
    public bool IsFriend(string pid) => (IsInGameFriendForPid(pid) || IsFbFriendForPid(pid)) && IsFriendVisible(pid);

    public InvitableFriend? getFriendByPid(string pid) => friends_.GetValueOrDefault(pid);
    /// <summary>Friends whose names are known.</summary>
    public IReadOnlyList<InvitableFriend> GetAllFriends() => Of(inGameFriendPids.Union(fbFriendPids).Where(IsFriendVisible));
    public IReadOnlyList<InvitableFriend> getAllInGameFriends() => Of(inGameFriendPids.Where(pid => !IsBlocked(pid)));
    public IReadOnlyList<InvitableFriend> getAllFbFriends() => Of(fbFriendPids.Where(IsFriendVisible));
    /// <summary>People whom the player knows by a linked account, and could befriend.</summary>
    public IReadOnlyList<InvitableFriend> GetUnportedFbFriends() =>
        RestrictToPortedFbFriends ? Of(fbFriendPids.Where(pid => !IsBlocked(pid) && IsUnportedFbFriend(pid))) : [];

    private List<InvitableFriend> Of(IEnumerable<string> pids) => [.. pids.Select(getFriendByPid).OfType<InvitableFriend>()];

    /// <summary>The ids of all friends and all blocked players, also of those whose names aren't known yet.</summary>
    internal IEnumerable<string> AllPids => inGameFriendPids.Union(fbFriendPids).Union(blockedFriendPids);
    internal IReadOnlyList<string> getAllInGameFriendPidList() => inGameFriendPids;

    public int GetInAppFriendsCount() => inGameFriendPids.Union(fbFriendPids.Where(portedFriendPids.Contains)).Count();
    public int GetFbFriendsCount() => fbFriendPids.Count;
    public int GetVisibleFbFriendsCount() => fbFriendPids.Count(IsFriendVisible);
    public int GetTotalFriendsCount() => inGameFriendPids.Union(fbFriendPids).Count(IsFriendVisible);
    public int GetOnlineGameFriendCount() => CountOnline(getAllInGameFriends());
    public int GetOnlineFbFriendCount() => CountOnline(getAllFbFriends());
    private static int CountOnline(IReadOnlyList<InvitableFriend> friends) => friends.Count(friend => friend.OnlineStatus != PlayerStatus.STATUS_OFFLINE);

    /// <summary>Ends a friendship, though the name may still be known.</summary>
    public void RemoveActiveFriendPid(string pid)
    {
        fbFriendPids.Remove(pid);
        inGameFriendPids.Remove(pid);
    }

    public void AddBlockedFriend(string pid, string snuid = "")
    {
        if (!IsValidPid(pid)) return;
        blockedFriendPids.Add(pid);
        if (snuid.Length > 0) AddPidToSnuidMapping(pid, snuid);
    }

    public void RemoveBlockedFriend(string pid) => blockedFriendPids.Remove(pid);
    public bool IsBlocked(string pid) => blockedFriendPids.Contains(pid);
    public bool HasBlockedAnybody => blockedFriendPids.Count > 0;
    public IReadOnlyCollection<string> GetBlockedFriendPids() => blockedFriendPids;
    /// <summary>The blocked player behind a social-network id; empty when there is none.</summary>
    public string GetBlockedPidForSnuid(string snuid) => GetPidForSnuid(snuid) is var pid && IsBlocked(pid) ? pid : "";
    public IReadOnlyList<InvitableFriend> GetBlockedFriendsForDisplay() =>
        [.. blockedFriendPids.Select(pid => getFriendByPid(pid) ?? new() { Pid = pid, Snuid = GetSnuid(pid) })];

    /// <summary>The invitation to the table where a friend waits for the player; null when they don't.</summary>
    public InviteStatus? InvitationOf(string pid) =>
        invitations_.GetValueOrDefault(pid) is { } invite && (invite.ExpireTimeMS < 1 || invite.ExpireTimeMS > UserController.Instance.ServerNow)
            ? invite : null;
    /// <summary>Whether a friend waits for the player in a room.</summary>
    public bool IsInvitedTo(string roomId) => invitations_.Keys.Any(pid => InvitationOf(pid)?.roomId == roomId);
    public void Invite(InviteStatus invite) => invitations_[invite.friendPid] = invite;
    /// <summary>Ends an invitation: the friend waits no longer for an answer.</summary>
    public void EndInvitation(string pid) => invitations_.Remove(pid);
}
