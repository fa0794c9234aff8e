namespace Duzu;

/// <summary>Somebody in a list of friends, as servers tell it and devices keep it.</summary>
public sealed class FriendInfo
{
    public string pid = "", first_name = "";
    /// <summary>The id in the social network; empty for who has no account there.</summary>
    public string id = "";
    public long coins;
    public int snAvatarId;
    public string swapped_avatar = "";
    /// <summary>When the friend was last in the game, in milliseconds since 1970.</summary>
    public long lastActive;
}

public sealed class FriendData
{
    public List<FriendInfo> data = [];
}

/// <summary>Asks for the names, pictures and coins of friends.</summary>
public sealed class FindFriends
{
    /// <summary>The players' ids, with commas between them.</summary>
    public string pidlist = "";
}

public sealed class FriendListResponse
{
    public FriendData inAppFriend = new();
}

/// <summary>How many games the player has won and lost against others.</summary>
public sealed class FriendScoreBoardData
{
    /// <summary>The scores, as "7:3", by the key of a list of friends, or by the player's id.</summary>
    [Key("data")] public Dictionary<string, string> scoreboardValues = [];

    public readonly record struct Score(int Wins, int Losses)
    {
        public override string ToString() => $"{Wins}:{Losses}";

        public static Score Parse(string coords) =>
            coords.Split(':') is [var wins, var losses] ? new((int)Fields.Number(wins), (int)Fields.Number(losses)) : default;
    }
}

/// <summary>The scores' part of a login.</summary>
public sealed class ScoreBoardLogin
{
    public FriendScoreBoardData friendsScoreBoard = new();
    public FriendCoins leaderboard = new();
}

/// <summary>How many coins friends have.</summary>
public sealed class FriendCoins
{
    public sealed class Row
    {
        /// <summary>The row's id, which begins with the player: "60317752_w51".</summary>
        public string id = "";
        public long chips;
    }

    public Row[] data = [];

    /// <summary>The coins by player. When a player has several rows, the last one counts.</summary>
    public Dictionary<string, long> CoinValues => data.GroupBy(row => row.id.Split('_')[0]).ToDictionary(rows => rows.Key, rows => rows.Last().chips);
}

/// <summary>
/// What <see cref="FriendLists"/> say of a person: wins and losses, whether they are blocked, and whether they were ported: "7:3|0_1".
/// </summary>
/// <param name="ported">A friend from a linked account who has become one in the game.</param>
public readonly record struct FriendMapEntry(FriendScoreBoardData.Score coords, bool blocked = false, bool ported = false)
{
    public override string ToString() => $"{coords}|{(blocked ? 1 : 0)}_{(ported ? 1 : 0)}";

    public static FriendMapEntry Parse(string text)
    {
        var parts = text.Split('|');
        var marks = parts.ElementAtOrDefault(1)?.Split('_') ?? [];
        return new(FriendScoreBoardData.Score.Parse(parts[0]), marks.ElementAtOrDefault(0) == "1", marks.ElementAtOrDefault(1) == "1");
    }
}

/// <summary>What players can do who have linked no account.</summary>
public sealed class GuestFbParityConfig
{
    [Key("inAppFriends")] public bool EnableFriends;
}

/// <summary>The people whom a player knows: their part of a login, told again when it has changed.</summary>
public sealed class FriendLists
{
    /// <summary>The most friends a player can have.</summary>
    [Key("flimit")] public int friendsLimit;
    /// <summary>Whether friend requests come into the inbox: they do for a number above 1.</summary>
    [Key("frInbox")] public int friendRequestInboxUI;
    public GuestFbParityConfig guestParityConfig = new();
    /// <summary>
    /// Friends in the game, and people from an account elsewhere. A key is the player's id, "_", a piece that nobody reads, "_", and the
    /// id elsewhere; a value is a <see cref="FriendMapEntry"/>.
    /// </summary>
    public Dictionary<string, string>? in_app_friend_list_obj, sn_friend_list_obj;
    /// <summary>Whether friends from a linked account are only proposed to the player, until they are friends in the game, too.</summary>
    public bool proposesOthers;
    /// <summary>The keys of the same lists without their values, as some servers send them.</summary>
    public List<string>? in_app_friend_list, sn_friend_list;
    /// <summary>The players to whom the player has lately sent a friend request.</summary>
    public List<string> sentFriendRequests = [];

    /// <summary>Whether the answer has any list of friends.</summary>
    public bool Exist => (in_app_friend_list_obj ?? sn_friend_list_obj) != null || (in_app_friend_list ?? sn_friend_list) != null;

    /// <summary>The two ids in a key: the player's, and the one in the account elsewhere. Null for a text that is no key.</summary>
    public static (string Pid, string Snuid)? TrySplitFriendKey(string key) => key.Split('_', 3) is [{ Length: > 0 } pid, _, var snuid] ? (pid, snuid) : null;
}

/// <summary>The messages from others that wait for a player: all of them, or those that have come since the offset.</summary>
public sealed class Mailbox
{
    public string offset = "";
    public List<InboxItem> msg = [];
    /// <summary>The ids of the messages that are gone.</summary>
    public List<string> delete = [];
}

/// <summary>What a letter tells: somebody asks to be a friend, or has said yes.</summary>
public static class MailboxEntryType
{
    public const int FriendRequest = 50, FriendRequestAccepted = 55;
}

public sealed class InboxItem
{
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

    public static StoredInboxItem Of(InboxItem message) => new()
    {
        id = message.id, createdAt = message.createdAt, lastUpdated = message.lastUpdated, type = message.type,
        metaRawSerialized = message.meta,
    };
    public InboxItem Read() => new() { id = id, createdAt = createdAt, lastUpdated = lastUpdated, type = type, meta = metaRawSerialized };
}

/// <summary>The mailbox's part in the extended login.</summary>
public sealed class MailboxLogin
{
    public Library vantor = new();

    public sealed class Library { public Mailbox? mailbox; }
}

/// <summary>The player's mailbox after games, and when something has changed. The player's <see cref="FriendLists"/> may stand beside it.</summary>
public sealed class ExtendedDelta : SharedAnswer
{
    public Mailbox? mailbox;
}

public sealed class MailboxDelta
{
    public List<string> delete = [];
}

/// <summary>Says that the player has seen the messages of one type, up to the one with this id.</summary>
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

/// <summary>Says that the player has a new friend request, or that a friendship has changed: the client then asks for the lists of friends.</summary>
[RouterMessage("FR", "NEW")]
public sealed class FriendNews;

[Choice]
public sealed class SendFriendRequest
{
    /// <summary>The player who is asked, and where the two have met: "friends_", or "league_" or "game_" with the id of that league or game.</summary>
    public string toPid = "", source = "";
}

public enum FriendRequestActions { Accept = 1, Reject = 2 }

[Choice]
public sealed class AnswerFriendRequest
{
    /// <summary>Where in the game the player has answered the request: "FriendSection".</summary>
    public string source = "";
    public string friendReqId = "", requestedPid = "", action = "";
}

public sealed class FriendRequestActionResult
{
    /// <summary>The errors when the player's list of friends is full, or the other's.</summary>
    public const int FRIEND_LIMIT_REACHED_FOR_SELF = 1, FRIEND_LIMIT_REACHED_FOR_OTHER = 2;

    public bool success;
    public int error;
    public Data data = new();

    /// <summary>
    /// Whether the friend request was sent or answered. Some servers call it a success, too, when there is no room for another friend.
    /// </summary>
    public bool IsDone => success && data.featureMeta is not { failureCode: not 0 };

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

[Choice]
public sealed class LeaveFriends
{
    /// <summary>The friends' ids, with commas between them.</summary>
    public string friendspid = "";
    public string ownpid = "";
}

[Choice]
public sealed class BlockPlayer
{
    public const string Block = "4";

    public string action = Block, friend_pid = "";
}

[Choice]
public sealed class UnblockPlayer
{
    public string friendPid = "", friendSnuid = "";
}

public sealed class UnblockResponse
{
    public bool unblocked;
}
