/*
 * Holds the mailbox messages in a list where each id stands once. Take merges what the server
 * sends, and GetMessagesByType leaves out what is older than Expiry. What has been seen is one
 * time per player and type in the cache: IsNew compares with it, MarkMsgsSeen moves it forward and
 * tells the server, whose answer may delete further messages.
 */
namespace Duzu;

/// <summary>What the server has told of other players who want something, or have agreed to it.</summary>
public sealed class MailBoxController : AbstractController<MailBoxController>
{
    private const string LastSeenKey = "mailbox_last_seen_key";
    /// <summary>Requests end by themselves.</summary>
    private const long Expiry = 14 * 86_400_000L;

    private readonly List<InboxItem> messages_ = [];

    public string Offset { get; private set; } = "";

    internal void Take(Mailbox mail)
    {
        // The offset moves only after the messages are in; if Apply threw, the old one would
        // stand.
        Apply(mail.delete, mail.msg);
        Offset = mail.offset;
    }

    internal void Apply(List<string> delete, params IEnumerable<InboxItem> add)
    {
        // Deletions go first, so an id that is in both lists ends up present.
        messages_.RemoveAll(message => delete.Contains(message.id));
        foreach (var message in add.Where(message => message.meta.pid.Length > 0))
        {
            // A message told again replaces the earlier one and moves to the end.
            messages_.RemoveAll(before => before.id == message.id);
            messages_.Add(message);
        }
    }

    /// <summary>In the order in which they came.</summary>
    public IEnumerable<InboxItem> GetMessagesByType(int type) => messages_.Where(message => message.type == type && message.lastUpdated > Utils.MillisecondsNow() - Expiry);

    public bool IsNew(InboxItem message) => message.lastUpdated > DuzuCacheReaderWriter.Instance.GetLong(SeenKey(message.type), 0);

    private static string SeenKey(int type) => $"{LastSeenKey}_{DuzuCache.Pid}_{type}";

    /// <summary>False when there is nothing new.</summary>
    public bool MarkMsgsSeen(int type)
    {
        if (GetMessagesByType(type).MaxBy(message => message.lastUpdated) is not { } newest || !IsNew(newest)) return false;
        // Saved before the server is told, so the message stays seen here even if the call fails.
        DuzuCacheReaderWriter.Instance.SaveLong(SeenKey(type), newest.lastUpdated);
        Log.Watch(Tell(newest));
        return true;
    }

    private async Task Tell(InboxItem newest)
    {
        var answer = await Server.Call<MailboxActionResponse>("/user/mailbox/action", new MailboxAction { type = $"{newest.type}", id = newest.id });
        if (answer is { Success: true, Payload: { } told }) Apply(told.inboxDelta.delete);
    }
}
