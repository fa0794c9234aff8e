namespace Duzu;

/// <summary>Somebody whom the player knows, or could.</summary>
public sealed class FriendInfo
{
    public string pid = "", first_name = "";
    /// <summary>In the social network; empty for who has no account there.</summary>
    public string id = "";
    public int snAvatarId, level;
    public long coins;
    /// <summary>In milliseconds.</summary>
    public long lastActive;
    /// <summary>Games in which either came in before the other, as the player sees it.</summary>
    public int wins, losses;
    /// <summary>The player hasn't seen yet that they asked, or said yes.</summary>
    public bool isNew;
    /// <summary>By a linked account, too.</summary>
    public bool isKnown;
}

/// <summary>All that there is to know of the people around a player.</summary>
public sealed class FriendList
{
    public List<FriendInfo> friends = [], requests = [], blocked = [];
    /// <summary>Whom the player knows by a linked account, and could befriend.</summary>
    public List<FriendInfo> known = [];
    /// <summary>Whom the player has asked, and who hasn't answered.</summary>
    public List<string> sent = [];
    /// <summary>The most friends a player can have.</summary>
    public int limit;
}

/// <summary>Whom a player knows: their part of a login, told again when it has changed.</summary>
public sealed class FriendLists
{
    /// <summary>The most friends a player can have.</summary>
    public int flimit;
    /// <summary>From 2 on, requests come into the inbox.</summary>
    public int frInbox;
    /// <summary>
    /// Friends in the game, and people from an account elsewhere. A key is the player's id, "_", a piece that nobody reads, "_", and the
    /// id elsewhere; a value is wins, ":", losses, "|", whether they're blocked, "_", and whether they're friends in the game, too.
    /// </summary>
    public Dictionary<string, string>? in_app_friend_list_obj, sn_friend_list_obj;
    /// <summary>Whom the player has asked lately.</summary>
    public List<string> sentFriendRequests = [];

    /// <summary>Null for who isn't told anything.</summary>
    public FriendList? Read() => in_app_friend_list_obj == null && sn_friend_list_obj == null ? null : new()
    {
        friends = [.. Read(in_app_friend_list_obj, _ => true), .. Read(sn_friend_list_obj, marks => marks == "0_1", isKnown: true)],
        blocked = [.. Read(sn_friend_list_obj, marks => marks.StartsWith('1'))], known = [.. Read(sn_friend_list_obj, marks => marks is "" or "0_0", isKnown: true)],
        sent = sentFriendRequests, limit = flimit,
    };

    private static IEnumerable<FriendInfo> Read(Dictionary<string, string>? list, Func<string, bool> isMeant, bool isKnown = false)
    {
        foreach (var (key, value) in list ?? [])
            if (key.Split('_', 3) is [{ Length: > 0 } pid, _, var id] && value.Split('|') is var parts && isMeant(parts.ElementAtOrDefault(1) ?? ""))
            {
                var score = parts[0].Split(':');
                yield return new() { pid = pid, id = id, isKnown = isKnown, wins = (int)Fields.Number(score[0]), losses = (int)Fields.Number(score.ElementAtOrDefault(1) ?? "") };
            }
    }

    public static FriendLists Of(FriendList people)
    {
        static Dictionary<string, string> Write(params IEnumerable<(FriendInfo Person, string Marks)> list) => list.ToDictionary(one => $"{one.Person.pid}_1_{one.Person.id}", one => $"{one.Person.wins}:{one.Person.losses}|{one.Marks}");
        return new()
        {
            flimit = people.limit, frInbox = 2, sentFriendRequests = people.sent, in_app_friend_list_obj = Write(people.friends.Where(friend => !friend.isKnown).Select(friend => (friend, "0_0"))),
            sn_friend_list_obj = Write([.. people.friends.Where(friend => friend.isKnown).Select(friend => (friend, "0_1")), .. people.known.Select(person => (person, "0_0")), .. people.blocked.Select(person => (person, "1_0"))]),
        };
    }
}

/// <summary>What waits for a player from others: all of it, or what is new since the offset.</summary>
public sealed class Mailbox
{
    public string offset = "";
    public List<InboxItem> msg = [];
    /// <summary>By id.</summary>
    public List<string> delete = [];
}

public sealed class InboxItem
{
    /// <summary>Somebody asks to be a friend, and somebody has said yes.</summary>
    public const int FriendRequest = 50, FriendRequestAccepted = 55;

    public string id = "";
    public long createdAt, lastUpdated;
    public int type;
    public Sender meta = new();

    public sealed class Sender
    {
        public string pid = "", name = "", snuid = "", picUrlId = "", snavt = "", lvl = "";
        public int nr;
    }
}

/// <summary>The mailbox as the device keeps it.</summary>
public sealed class SerializableInboxList
{
    public List<StoredInboxItem> messages = [];
}

public sealed class StoredInboxItem
{
    public string id = "";
    public long createdAt, lastUpdated;
    public int type;
    [AsText] public InboxItem.Sender metaRawSerialized = new();

    public static StoredInboxItem Of(InboxItem message) => new() { id = message.id, createdAt = message.createdAt, lastUpdated = message.lastUpdated, type = message.type, metaRawSerialized = message.meta };
    public InboxItem Read() => new() { id = id, createdAt = createdAt, lastUpdated = lastUpdated, type = type, meta = metaRawSerialized };
}

/// <summary>The mailbox's part in the extended login.</summary>
public sealed class MailboxLogin
{
    public Library vantor = new();

    public sealed class Library { public Mailbox? mailbox; }
}

/// <summary>The same after games, and when something has changed. The player's <see cref="FriendLists"/> may stand beside it.</summary>
public sealed class ExtendedDelta : SharedAnswer
{
    public Mailbox? mailbox;
}

public sealed class MailboxDelta
{
    public List<string> delete = [];
}

/// <summary>The player has seen messages of that type, up to this one.</summary>
public sealed class MailboxAction
{
    public const int MarkSeen = 1;

    public string type = "", id = "", action = $"{MarkSeen}";
}

public sealed class MailboxActionResponse
{
    public bool success;
    public MailboxDelta inboxDelta = new();
}

/// <summary>Something about the player's people has changed: it's time to ask for them.</summary>
[RouterMessage("FR", "NEW")]
public sealed class FriendNews;

public sealed class SendFriendRequest
{
    /// <summary>Where the two have met: "friends_" or "game_", and which.</summary>
    public string toPid = "", source = "";
}

public enum FriendRequestActions { Accept = 1, Reject = 2 }

public sealed class AnswerFriendRequest
{
    /// <summary>Where it was answered: "FriendSection".</summary>
    public string source = "";
    public string friendReqId = "", requestedPid = "", action = "";
}

public sealed class FriendRequestActionResult
{
    /// <summary>The player, or the other, has as many friends as one can have.</summary>
    public const int LimitOfSelf = 1, LimitOfOther = 2;

    public bool success;
    public int error;
    public Data data = new();

    public sealed class Data
    {
        public MailboxDelta inboxDelta = new();
        public string pid = "";
        public Meta? featureMeta;
    }

    public sealed class Meta
    {
        public int failureCode;
        public Sender senderMeta = new();
        public TaskNews? questNotifData;
    }

    public sealed class Sender
    {
        public string pid = "", name = "", snuid = "";
        public int snavt;
        public long coin;
    }

    public sealed class TaskNews
    {
        public string taskId = "";
        public int value;
    }
}

public sealed class LeaveFriends
{
    /// <summary>With commas between them.</summary>
    public string friendspid = "";
    public string ownpid = "";
}

public sealed class BlockPlayer
{
    public const string Block = "4";

    public string action = Block, friend_pid = "";
}

public sealed class UnblockPlayer
{
    public string friendPid = "", friendSnuid = "";
}

public sealed class UnblockResponse
{
    public bool unblocked;
}
