using Duzu;
using Vantor.Common;
using Vantor.ExposedInterface;

namespace Vantor;

/// <summary>
/// The mailbox with friend requests, and with the news of who has accepted the player's own. Servers send only what has changed; the device keeps
/// all.
/// </summary>
public sealed class MailBoxController : AbstractFeatureController
{
    private const string LastOffsetKey = "mailbox_last_fetch_offset", LastSeenKey = "mailbox_last_seen_key", InboxStorageFileName = "inbox_messages";

    private readonly List<InboxItem> _messages = [];

    public static MailBoxController Instance => VantorController.Instance.GetFeatureHandler<MailBoxController>(FEATURE_URI.MailBox)!;

    /// <summary>Told when a message has come or gone.</summary>
    public News OnInboxDelta { get; } = new();

    private static ICacheHelper Cache => DuzuCacheReaderWriter.Instance;
    private static string StorageName => $"{InboxStorageFileName}_{VantorSharedData.Instance.Pid}";
    private static CachedField<string> CachedOffset => new($"{LastOffsetKey}_{VantorSharedData.Instance.Pid}", Cache);

    /// <summary>The place in the mailbox up to which the device knows it: the server sends what follows.</summary>
    public string Offset => CachedOffset.Get("");

    public override void InitializeSession()
    {
        _messages.Clear();
        _messages.AddRange(Records.Read<SerializableInboxList>(JSONNode.ParseOrNone(Cache.ReadStringFromFile(StorageName))).messages.Select(message =>
            message.Read()));
        // The server sends again what the device has lost.
        if (_messages.Count == 0) CachedOffset.Set("");
    }

    public void OnExtendedDeltaData(Mailbox told)
    {
        ApplyDelta(told.delete, told.msg);
        if (told.offset.Length > 0) CachedOffset.Set(told.offset);
    }

    internal void ApplyDelta(List<string> delete, params IEnumerable<InboxItem> add)
    {
        _messages.RemoveAll(message => delete.Contains(message.id));
        foreach (var message in add.Where(message => message.meta.pid.Length > 0))
        {
            _messages.RemoveAll(before => before.id == message.id);
            _messages.Add(message);
        }
        Cache.SaveStringToFile(StorageName, Records.Write(new SerializableInboxList { messages = [.. _messages.Select(StoredInboxItem.Of)] }));
        OnInboxDelta.Tell();
    }

    /// <summary>The messages of one kind, in the order in which they came.</summary>
    public IEnumerable<InboxItem> GetMessagesByType(int type) => _messages.Where(message => message.type == type);

    private static string SeenKey(int type) => $"{LastSeenKey}_{VantorSharedData.Instance.Pid}_{type}";

    /// <summary>When the newest message of a kind came that the player has seen, in milliseconds since 1970.</summary>
    public static long GetLastSeenTsForMsgType(int type) => Cache.GetLong(SeenKey(type), 0);

    /// <summary>Remembers that the player has seen all messages of a kind. False when there was nothing new.</summary>
    public bool MarkMsgsSeen(int type)
    {
        if (GetMessagesByType(type).MaxBy(message => message.lastUpdated) is not { } newest || newest.lastUpdated <= GetLastSeenTsForMsgType(type))
            return false;
        Cache.SaveLong(SeenKey(type), newest.lastUpdated);
        Engine.Log.Watch(Tell(newest));
        return true;
    }

    private async Task Tell(InboxItem newest)
    {
        var answer = await Server.Insist<MailboxActionResponse>("/user/mailbox/action", new MailboxAction { type = $"{newest.type}", id = newest.id });
        if (answer is { Success: true, Payload: { } told }) ApplyDelta(told.inboxDelta.delete);
    }
}
