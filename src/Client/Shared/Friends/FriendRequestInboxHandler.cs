namespace Duzu;

/// <summary>A friend request in the inbox. Its card goes by itself once the request is answered.</summary>
public sealed class FriendRequestListInboxViewData : IInboxFeatureData
{
    public required InvitableFriend Data { get; set; }
    public bool Delete { get; set; }
    /// <summary>Whether the player has answered: whatever comes of it, its card says so.</summary>
    public bool IsBusy { get; set; }
    public bool IsDeleted => Delete || IsBusy;
}

/// <summary>The inbox's part with those who would like to be the player's friend.</summary>
public sealed class FriendRequestInboxHandler : IInboxFeature
{
    private static FriendRequestService friendRequestService => FriendRequestService.Instance;
    private readonly Dictionary<string, FriendRequestListInboxViewData> known_ = [];

    public string Heading => "FRIEND_REQUESTS_HEADING";
    public bool InboxDataInitialized() => friendRequestService.IsInitialized();

    public List<InboxListItem> GetInboxData()
    {
        if (!friendRequestService.CanRecieveFriendRequestInInbox()) return [];
        var requests = friendRequestService.GetFriendRequests();
        foreach (var pid in known_.Keys.Except(requests.Select(sender => sender.Pid)).ToArray()) known_.Remove(pid);
        return [.. requests.Select(FromRequestData).Where(data => !data.IsDeleted)
            .Select(data => new InboxListItem(InboxDataType.FriendRequest, data.Data.Pid, data))];
    }

    private FriendRequestListInboxViewData FromRequestData(InvitableFriend sender)
    {
        if (!known_.TryGetValue(sender.Pid, out var data)) return known_[sender.Pid] = new() { Data = sender };
        data.Data = sender;
        return data;
    }

    public int GetNotifCount() => friendRequestService.CanRecieveFriendRequestInInbox() ? friendRequestService.GetNewFriendRequestCount() : 0;
    public void OnTabView() => FriendRequestService.Library.MarkFriendRequestsSeen();
    public void RegisterUpdateCallback(Action onFeatureDataUpdate) => friendRequestService.OnFriendRequestsUpdate.Add(onFeatureDataUpdate);
}

/// <summary>
/// The inbox's part with those who have said yes to the player. The server forgets it once it was seen; here it stays until the game is closed.
/// </summary>
public sealed class FriendAcceptInboxNotifInboxHandler : IInboxFeature
{
    private readonly HashSet<string> accepted_ = [];

    private static FriendRequestService friendRequestService => FriendRequestService.Instance;

    public string Heading => "NEW_FRIENDS_HEADING";
    public bool InboxDataInitialized() => friendRequestService.IsInitialized();

    public List<InboxListItem> GetInboxData()
    {
        accepted_.UnionWith(FriendRequestService.Library.GetFriendRequestAcceptedNotifs().Select(message => message.meta.pid));
        return [.. FriendController.People.getAllInGameFriends().Where(friend => accepted_.Contains(friend.Pid))
            .Select(friend => new InboxListItem(InboxDataType.FriendRequestAcceptedNotif, friend.Pid, friend))];
    }

    public int GetNotifCount() =>
        FriendRequestService.Library.GetFriendRequestAcceptedNotifs()
            .Count(message => Vantor.FriendRequestHandler.IsNew(message) && FriendController.People.IsFriend(message.meta.pid));
    public void OnTabView() => FriendRequestService.Library.MarkNotifsSeen();
    public void RegisterUpdateCallback(Action onFeatureDataUpdate) => friendRequestService.OnFriendRequestsUpdate.Add(onFeatureDataUpdate);
}
