using Duzu;

namespace Vantor;

/// <summary>Where a friend request between the player and somebody else stands.</summary>
public enum FriendRequestState { None = 0, FriendRequestSent = 1, RequestRecieved = 2 }

/// <summary>Who would like to be the player's friend, and who has said yes: both come through the mailbox.</summary>
public sealed class FriendRequestHandler : AbstractFeatureController
{
    private const long FriendRequestExpiry = 14 * TIME_IN_SECONDS.DAY * 1000L;
    private const long FriendRequestCooldownSeconds = TIME_IN_SECONDS.DAY;

    public static FriendRequestHandler Instance => VantorController.Instance.GetFeatureHandler<FriendRequestHandler>(FEATURE_URI.FriendRequest)!;

    private static MailBoxController Mail => MailBoxController.Instance;
    private static string SentKey(string toPid) => $"vantor_sent_friend_req_time_{VantorSharedData.Instance.Pid}_{toPid}";

    private static IEnumerable<InboxItem> Of(int type) =>
        Mail.GetMessagesByType(type).Where(message => message.lastUpdated > UserController.Instance.ServerNow - FriendRequestExpiry);

    public IEnumerable<InboxItem> GetFriendRequests() => Of(MailboxEntryType.FriendRequest);
    public IEnumerable<InboxItem> GetFriendRequestAcceptedNotifs() => Of(MailboxEntryType.FriendRequestAccepted);
    public int GetNewFriendRequestCount() => GetFriendRequests().Count(IsNew);

    public static bool IsNew(InboxItem message) => message.lastUpdated > MailBoxController.GetLastSeenTsForMsgType(message.type);

    /// <summary>Remembers that the player has seen all requests. False when there was nothing new.</summary>
    public bool MarkFriendRequestsSeen() => Mail.MarkMsgsSeen(MailboxEntryType.FriendRequest);
    public bool MarkNotifsSeen() => Mail.MarkMsgsSeen(MailboxEntryType.FriendRequestAccepted);

    /// <summary>Remembers that the player has asked somebody, who isn't asked again for a day.</summary>
    public void MarkFriendRequestSent(string toPid) => DuzuCacheReaderWriter.Instance.SaveDateTime(SentKey(toPid), Engine.Clock.UtcNow);

    /// <summary>Forgets that players who are friends by now were asked: should the two part, either can ask again.</summary>
    public void ForgetSent(IEnumerable<string> friends)
    {
        foreach (var key in friends.Select(SentKey))
            if (DuzuCacheReaderWriter.Instance.GetDateTimeFromCache(key, default) != default) DuzuCacheReaderWriter.Instance.SaveDateTime(key, default);
    }

    public FriendRequestState GetFriendRequestStatus(string otherUser) => GetFriendRequests().Any(request => request.meta.pid == otherUser)
        ? FriendRequestState.RequestRecieved
        : Utils.IsPausing(DuzuCacheReaderWriter.Instance.GetDateTimeFromCache(SentKey(otherUser), default), FriendRequestCooldownSeconds)
            ? FriendRequestState.FriendRequestSent
        : FriendRequestState.None;

    /// <summary>Forgets somebody's request, which has been answered.</summary>
    internal void Forget(string pid) => Mail.ApplyDelta([.. from request in GetFriendRequests() where request.meta.pid == pid select request.id]);

    /// <summary>The message that answers somebody's request.</summary>
    public AnswerFriendRequest RequestAction(string pid, FriendRequestActions action, string source) => new()
    {
        source = source, friendReqId = GetFriendRequests().FirstOrDefault(request => request.meta.pid == pid)?.id ?? "", requestedPid = pid,
        action = $"{(int)action}",
    };
}
