namespace Duzu;

/// <summary>How the player and somebody else stand to each other.</summary>
public enum FriendRequestUIState { None, AlreadyFRiends, FriendRequestSent, SendFriendRequest, RequestRecieved }

/// <summary>Who the player knows, who would like to, and whom they don't want to meet, as the server has last told it.</summary>
public sealed class Friends
{
    private Dictionary<string, FriendInfo> friends_ = [], requests_ = [], blocked_ = [], known_ = [];
    private HashSet<string> sent_ = [];
    private readonly Dictionary<string, InviteStatus> invitations_ = [];

    public IReadOnlyCollection<FriendInfo> All => friends_.Values;
    public IReadOnlyCollection<FriendInfo> Requests => requests_.Values;
    public IReadOnlyCollection<FriendInfo> Blocked => blocked_.Values;
    /// <summary>By a linked account.</summary>
    public IReadOnlyCollection<FriendInfo> Known => known_.Values;
    public int Limit { get; private set; }
    /// <summary>False until the server has told them.</summary>
    public bool AreKnown { get; private set; }

    public void Take(FriendList list)
    {
        (friends_, requests_, blocked_, known_) = (ByPid(list.friends), ByPid(list.requests), ByPid(list.blocked), ByPid(list.known));
        (sent_, Limit, AreKnown) = ([.. list.sent], list.limit, true);

        static Dictionary<string, FriendInfo> ByPid(List<FriendInfo> people) => people.DistinctBy(person => person.pid).ToDictionary(person => person.pid);
    }

    public FriendInfo? Find(string pid) => friends_.GetValueOrDefault(pid);
    /// <summary>To the table where that friend waits for the player; null when they don't.</summary>
    public InviteStatus? InvitationOf(string pid) => invitations_.GetValueOrDefault(pid) is { } invite && (invite.ExpireTimeMS < 0 || invite.ExpireTimeMS > Utils.MillisecondsNow()) ? invite : null;
    public void Invite(InviteStatus invite) => invitations_[invite.friendPid] = invite;
    /// <summary>That friend waits no longer.</summary>
    public void EndInvitation(string pid) => invitations_.Remove(pid);
    public bool IsFriend(string pid) => friends_.ContainsKey(pid);
    public bool IsBlocked(string pid) => blocked_.ContainsKey(pid);

    /// <summary>The blocked player behind a social-network id; empty when there is none.</summary>
    public string GetBlockedPidForSnuid(string snuid) => snuid.Length == 0 ? "" : blocked_.Values.FirstOrDefault(person => person.id == snuid)?.pid ?? "";

    public FriendRequestUIState StateOf(string pid) =>
        friends_.ContainsKey(pid) ? FriendRequestUIState.AlreadyFRiends
        : requests_.ContainsKey(pid) ? FriendRequestUIState.RequestRecieved
        : sent_.Contains(pid) ? FriendRequestUIState.FriendRequestSent
        : FriendRequestUIState.SendFriendRequest;
}
