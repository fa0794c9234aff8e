using Microsoft.Data.Sqlite;

namespace Duzu.Backend.Friends;

/// <summary>Knows who is whose friend, who has asked whom, and who has blocked whom.</summary>
[Service]
public sealed class Friendships(Database database, ContentFiles content)
{
    private sealed record Rules(int Limit, int RequestsPerDay);

    private readonly Content<Rules> rules_ = content.Open<Rules>("friends");

    /// <summary>The most friends that a player can have.</summary>
    public int Limit => rules_.Always.Limit;
    public int RequestsPerDay => rules_.Always.RequestsPerDay;

    /// <summary>Milliseconds after which a request ends that nobody answers. Whoever has asked can ask again after a day, whatever came of it.</summary>
    private const long RequestHolds = 14 * ServerTime.Day;

    // A request that is over keeps its row, so that clients hear of its end.
    private const string IsOpen = "isRefused = 0 AND at > $old", IsOver = "2";

    /// <summary>People whom the player has blocked, and who have blocked the player.</summary>
    private const string Apart = "(SELECT blocked FROM blocks WHERE pid = $pid UNION SELECT pid FROM blocks WHERE blocked = $pid)";

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    private bool Any(string sql, string pid, string other) => database.Query($"SELECT 1 {sql} LIMIT 1", _ => true, ("$pid", pid), ("$other", other)).Count > 0;
    private int Execute(string sql, string pid, string other) => database.Execute(sql, ("$pid", pid), ("$other", other));

    /// <summary>Whether one of the two has blocked the other. Nothing passes between them, whichever of them it comes from.</summary>
    public bool AreApart(string pid, string other) => Any("FROM blocks WHERE pid = $pid AND blocked = $other OR pid = $other AND blocked = $pid", pid, other);

    public bool HasBlocked(string pid, string other) => Any("FROM blocks WHERE pid = $pid AND blocked = $other", pid, other);

    /// <summary>The players who never meet this player in the game, because one of the two has blocked the other.</summary>
    public HashSet<string> ApartFrom(string pid) => [.. database.Query($"SELECT * FROM {Apart}", row => row.GetString(0), ("$pid", pid))];

    public bool AreFriends(string pid, string other) => Any("FROM friends WHERE pid = $pid AND friend = $other", pid, other) && !AreApart(pid, other);

    public List<string> FriendsOf(string pid) =>
        database.Query($"SELECT friend FROM friends WHERE pid = $pid AND friend NOT IN {Apart}", row => row.GetString(0), ("$pid", pid));

    public int CountFriends(string pid) =>
        database.Query($"SELECT count(*) FROM friends WHERE pid = $pid AND friend NOT IN {Apart}", row => row.GetInt32(0), ("$pid", pid))[0];

    // Lists

    /// <param name="rows">Selects "other", "isNew", "wins" and "losses".</param>
    private List<Person> Find(string rows, string pid, string other = "") => database.Query($"""
        SELECT players.pid, name, avatar, xp, {SeenAt}, isNew, wins, losses, coins,
            EXISTS (SELECT 1 FROM acquaintances WHERE pid = $pid AND acquaintances.other = players.pid) AS isKnown,
            (SELECT subject FROM identities WHERE identities.pid = players.pid
                AND provider IN (SELECT provider FROM identities WHERE pid = $pid AND toldFriendsAt > 0))
        FROM ({rows}) JOIN players ON players.pid = other LEFT JOIN lastSeen ON lastSeen.pid = other ORDER BY name, players.pid
        """, Read, ("$pid", pid), ("$other", other), ("$old", Now - RequestHolds));

    private const string SeenAt = "max(lastLogin * 1000, coalesce(lastSeen.at, 0))";

    /// <summary>When the player was last online, in milliseconds since 1970.</summary>
    public long LastSeen(string pid) =>
        database.Query($"SELECT {SeenAt} FROM players LEFT JOIN lastSeen ON lastSeen.pid = players.pid WHERE players.pid = $pid",
            row => row.GetInt64(0), ("$pid", pid))
            .FirstOrDefault();

    private static Person Read(SqliteDataReader row) => new()
    {
        pid = row.GetString(0), name = row.GetString(1), avatar = row.GetInt32(2), level = PlayerLevelsConfig.Shipped.GetLevelForXp(row.GetInt64(3)),
        lastActive = row.GetInt64(4), isNew = row.GetBoolean(5), wins = row.GetInt32(6), losses = row.GetInt32(7), coins = row.GetInt64(8),
        isKnown = row.GetBoolean(9), snuid = row.GetBoolean(9) && !row.IsDBNull(10) ? row.GetString(10) : "",
    };

    private const string Friends = $"""
        SELECT mine.friend AS other, mine.isNew, mine.wins, theirs.wins AS losses FROM friends AS mine
        JOIN friends AS theirs ON theirs.pid = mine.friend AND theirs.friend = mine.pid WHERE mine.pid = $pid AND mine.friend NOT IN {Apart}
        """;

    public People ListOf(string pid) => new()
    {
        friends = Find(Friends, pid),
        requests = Find("SELECT sender AS other, isNew, 0 AS wins, 0 AS losses FROM friendRequests WHERE receiver = $pid AND " + IsOpen, pid),
        blocked = Find("SELECT blocked AS other, 0 AS isNew, 0 AS wins, 0 AS losses FROM blocks WHERE pid = $pid", pid),
        known = Find($"""
            SELECT other, 0 AS isNew, 0 AS wins, 0 AS losses FROM acquaintances WHERE pid = $pid AND other NOT IN {Apart}
                AND other NOT IN (SELECT friend FROM friends WHERE pid = $pid)
            AND other NOT IN (SELECT sender FROM friendRequests WHERE receiver = $pid AND {IsOpen})
            AND other NOT IN (SELECT receiver FROM friendRequests WHERE sender = $pid AND {IsOpen})
            """, pid),
        // Who was refused doesn't have to know.
        sent = database.Query("SELECT receiver FROM friendRequests WHERE sender = $pid AND isRefused < 2 AND at > $since", row => row.GetString(0),
            ("$pid", pid), ("$since", Now - ServerTime.Day)),
        limit = Limit,
    };

    public Person? FindFriend(string pid, string friend) => Find(Friends + " AND mine.friend = $other", pid, friend).FirstOrDefault();

    /// <summary>The player's mail about friends: who asks, who has said yes, and what is over.</summary>
    /// <param name="pid">The player.</param>
    /// <param name="offset">The ids that their game was told last.</param>
    public Mailbox MailOf(string pid, string offset)
    {
        var (list, now) = (ListOf(pid), Now);
        var asked = database.Query("SELECT sender, at, isRefused > 0 OR at <= $old FROM friendRequests WHERE receiver = $pid",
            row => (Pid: row.GetString(0), At: row.GetInt64(1), IsOver: row.GetBoolean(2)), ("$pid", pid), ("$old", now - RequestHolds))
            .ToDictionary(one => one.Pid);
        InboxItem[] mail = [.. from person in list.requests select Write(person, MailboxEntryType.FriendRequest, asked[person.pid].At),
            .. from friend in list.friends where friend.isNew select Write(friend, MailboxEntryType.FriendRequestAccepted, now)];
        // The list is never empty, as an empty one is taken for a first question.
        string[] ids = ["0", .. mail.Select(message => message.id)];
        return new()
        {
            offset = string.Join(',', ids), msg = [.. mail],
            delete = [.. (from one in asked.Values where one.IsOver select IdOf(MailboxEntryType.FriendRequest, one.Pid))
                .Union(offset.Split(',', StringSplitOptions.RemoveEmptyEntries)).Except(ids)],
        };
    }

    internal static string IdOf(int type, string pid) => $"{type}-{pid}";

    private static InboxItem Write(Person person, int type, long at) => new()
    {
        id = IdOf(type, person.pid), type = type, createdAt = at, lastUpdated = at,
        meta = { pid = person.pid, name = person.name, snavt = $"{person.avatar}", lvl = $"{person.level}" },
    };

    // Changes, each within the caller's

    public bool HasAsked(string sender, string receiver) =>
        Any("FROM friendRequests WHERE sender = $pid AND receiver = $other AND isRefused = 0", sender, receiver);

    /// <param name="since">Milliseconds since 1970.</param>
    public bool WasAskedSince(string pid, long since) =>
        database.Query("SELECT 1 FROM friendRequests WHERE receiver = $pid AND at >= $since LIMIT 1", _ => true, ("$pid", pid), ("$since", since)).Count > 0;

    public int CountAskedToday(string pid) =>
        database.Query("SELECT count(*) FROM friendRequests WHERE sender = $pid AND at > $since", row => row.GetInt32(0), ("$pid", pid),
            ("$since", Now - ServerTime.Day))[0];

    /// <summary>Asks somebody to be the sender's friend.</summary>
    /// <returns>False when the receiver hears nothing new.</returns>
    public bool Ask(string sender, string receiver)
    {
        database.Execute("DELETE FROM friendRequests WHERE receiver = $receiver AND at <= $old", ("$receiver", receiver), ("$old", Now - RequestHolds));
        return Note(sender, receiver);
    }

    private bool Note(string sender, string receiver) => database.Execute("""
        INSERT INTO friendRequests (receiver, sender, at) VALUES ($receiver, $sender, $now)
        ON CONFLICT DO UPDATE SET at = $now, isNew = 1, isRefused = 0 WHERE isRefused = 2 OR at <= $since
        """, ("$receiver", receiver), ("$sender", sender), ("$now", Now), ("$since", Now - ServerTime.Day)) > 0;

    public void Refuse(string receiver, string sender) =>
        Execute("UPDATE friendRequests SET isRefused = 1 WHERE receiver = $pid AND sender = $other", receiver, sender);

    /// <summary>Lets two players who know each other at a provider see that the other plays, too.</summary>
    public void Introduce(string pid, string other) =>
        Execute("INSERT OR IGNORE INTO acquaintances (pid, other) VALUES ($pid, $other), ($other, $pid)", pid, other);

    /// <summary>The players whom this one knows at a provider, and who are neither friends, nor blocked, nor former friends.</summary>
    public List<string> KnownBy(string pid) => database.Query($"""
        SELECT other FROM acquaintances WHERE pid = $pid AND NOT hasParted AND other NOT IN {Apart}
            AND other NOT IN (SELECT friend FROM friends WHERE pid = $pid)
        """, row => row.GetString(0), ("$pid", pid));

    /// <summary>Makes two players friends.</summary>
    /// <param name="accepted">The player whose request it was, and who will be glad to hear.</param>
    public void Befriend(string pid, string accepted)
    {
        Execute("INSERT OR IGNORE INTO friends (pid, friend, isNew) VALUES ($pid, $other, 0), ($other, $pid, 1)", pid, accepted);
        Forget(pid, accepted);
    }

    private void Forget(string pid, string other) =>
        Execute($"UPDATE friendRequests SET isRefused = {IsOver} WHERE receiver = $pid AND sender = $other OR receiver = $other AND sender = $pid", pid, other);

    /// <summary>Ends a friendship. Accounts elsewhere don't make the two friends again by themselves.</summary>
    public void Part(string pid, string friend)
    {
        Execute("DELETE FROM friends WHERE pid = $pid AND friend = $other OR pid = $other AND friend = $pid", pid, friend);
        Execute("UPDATE acquaintances SET hasParted = 1 WHERE pid = $pid AND other = $other OR pid = $other AND other = $pid", pid, friend);
    }

    /// <summary>Blocks a player. A friendship is only hidden by it, and is there again when the block is taken back.</summary>
    public void Block(string pid, string other)
    {
        Execute("INSERT OR IGNORE INTO blocks (pid, blocked) VALUES ($pid, $other)", pid, other);
        Forget(pid, other);
    }

    public void Unblock(string pid, string other) => Execute("DELETE FROM blocks WHERE pid = $pid AND blocked = $other", pid, other);

    public void MarkSeen(string pid)
    {
        database.Execute("UPDATE friends SET isNew = 0 WHERE pid = $pid AND isNew", ("$pid", pid));
        database.Execute("UPDATE friendRequests SET isNew = 0 WHERE receiver = $pid AND isNew", ("$pid", pid));
    }

    /// <summary>The number of games against each other after which two could be friends.</summary>
    public const int MeetingsToNudge = 2;

    /// <summary>Counts a game of the two against each other.</summary>
    /// <returns>True after the second game, when the two could be friends and neither has asked the other.</returns>
    public bool Meet(string pid, string other)
    {
        // One of the two may have deleted their account during the game.
        var games = database.Query("""
            INSERT INTO met (pid, other, games) SELECT MIN(pid), MAX(pid), 1 FROM players WHERE pid IN ($pid, $other) HAVING COUNT(*) = 2
            ON CONFLICT DO UPDATE SET games = games + 1 RETURNING games
            """, row => row.GetInt32(0), ("$pid", pid), ("$other", other)).FirstOrDefault();
        return games == MeetingsToNudge && !AreApart(pid, other) && !Any("FROM friends WHERE pid = $pid AND friend = $other", pid, other)
            && !Any("FROM friendRequests WHERE isRefused < 2 AND (sender = $pid AND receiver = $other OR sender = $other AND receiver = $pid)", pid, other);
    }

    public void CountWin(string pid, string friend) => Execute("UPDATE friends SET wins = wins + 1 WHERE pid = $pid AND friend = $other", pid, friend);
}
