/*
 * Starts a library session for one fixed player, feeds documented mailbox data to the mailbox
 * controller, and reads the outcome back through the friend request handler. The singletons are
 * reset by Begin while the cache stays, so whatever survives a second Begin must have come from
 * the device. Cache entries meant to count from the start are written before Begin.
 */
using Vantor;

namespace Duzu.Tests;

/// <summary>Requests of others, as the library's mailbox brings and keeps them.</summary>
public sealed class MailBoxTests() : ClientWorld(Documents.Now)
{
    private static MailBoxController Mail => MailBoxController.Instance;
    private static FriendRequestHandler Asked => FriendRequestHandler.Instance;

    /// <summary>
    /// Calling this again in a test plays a restart: both singletons are dropped before the bridge
    /// and the session are set up anew. The player's id is part of the cache keys the tests write,
    /// so it has to match them.
    /// </summary>
    private static void Begin()
    {
        VantorSharedData.ResetInstance();
        VantorController.ResetInstance();
        VantorController.Instance.Init(new TKVantorBridge());
        VantorController.Instance.InitializeSession("70415523", 1234, "Meera");
    }

    private static void Take(JSONNode node) => Mail.OnExtendedDeltaData(Records.Read<Mailbox>(node));

    private static string Names(IEnumerable<InboxItem> messages) => string.Join(' ', messages.Select(message => message.meta.name));

    [Fact]
    public void Requests_come_in_pieces_stay_for_two_weeks_and_are_there_after_a_restart()
    {
        DuzuCacheReaderWriter.Instance.SaveStringToCache("mailbox_last_seen_key_70415523_50", "1798034400000");
        Begin();
        Take(Documents.Read("Vantor/extended.json")["vantor"]["mailbox"]);
        // Jonas has asked two weeks ago, to the millisecond.
        Assert.Equal(("Mira", 1, "off-20417"), (Names(Asked.GetFriendRequests()), Asked.GetNewFriendRequestCount(), Mail.Offset));
        // Nothing is taken in after this restart, so the three messages of types 50 and 55 and the
        // offset can only come from the cache.
        Begin();
        Assert.Equal(("Mira", 3, "off-20417"),
            (Names(Asked.GetFriendRequests()), Mail.GetMessagesByType(50).Concat(Mail.GetMessagesByType(55)).Count(), Mail.Offset));
        Take(Documents.Calls("Vantor", "/user/vantor/extendedDelta").Answers[0]["mailbox"]);
        Assert.Equal(("Mira H. Pavel", 2, 0, "off-20533"),
            (Names(Asked.GetFriendRequests()), Asked.GetNewFriendRequestCount(), Asked.GetFriendRequestAcceptedNotifs().Count(), Mail.Offset));
    }

    [Fact]
    public void What_the_device_has_lost_is_asked_for_anew()
    {
        Begin();
        Take(Documents.Read("Vantor/extended.json")["vantor"]["mailbox"]);
        // Cuts the player's stored inbox off in the middle of its JSON. The next start must
        // survive that, and an empty offset must go with the empty inbox.
        File.WriteAllText(AppFolder.Inside("inbox_messages_70415523"), "{\"messa");
        Begin();
        Assert.Equal(("", ""), (Names(Asked.GetFriendRequests()), Mail.Offset));
    }

    [Fact]
    public void Whoever_was_asked_is_not_asked_again_for_a_day()
    {
        Begin();
        Asked.MarkFriendRequestSent("50988431");
        Assert.Equal((FriendRequestState.FriendRequestSent, FriendRequestState.None),
            (Asked.GetFriendRequestStatus("50988431"), Asked.GetFriendRequestStatus("1")));
        // Ages the stored time by a day instead of moving the clock. An age of one day already
        // counts as over.
        DuzuCacheReaderWriter.Instance.SaveDateTime("vantor_sent_friend_req_time_70415523_50988431", Clock.UtcNow.AddDays(-1));
        Assert.Equal(FriendRequestState.None, Asked.GetFriendRequestStatus("50988431"));
    }
}
