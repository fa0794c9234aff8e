/*
 * Keeps the keys to the lucky chest as rows of luckyKeys and opens the chest for a set number of
 * them. Rows come from the house at the first login of a day and from friends through Send, and
 * Open marks them as used. Tell builds the answers from the unused rows and LuckyState, so changes
 * must be saved before it runs.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Friends;
using Duzu.Backend.Players;
using Duzu.Backend.Presence;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Chests;

public sealed class LuckyState : PlayerState
{
    /// <summary>Since 1970: the last one on which it was opened, and on which the house gave keys.</summary>
    public long day, giftDay;
    /// <summary>
    /// Counts for the day in day alone; OpenedToday takes it as 0 on any other.
    /// </summary>
    public int opened;
}

/// <summary>The lucky chest: friends send each other the keys to it.</summary>
public sealed class LuckyChestFeature(Database database, PlayerStates states, PlayerStore players, Friendships friends, Routers routers, Grants grants, ContentFiles content) : Feature
{
    private sealed record Rules(int Needed, int OpensPerDay, int First, int Daily) : IJsonOnDeserialized
    {
        /// <summary>
        /// Zero is allowed for First and Daily, and the house then gives no keys.
        /// </summary>
        public void OnDeserialized()
        {
            if (Needed < 1 || OpensPerDay < 1 || First < 0 || Daily < 0) throw new JsonException("A lucky chest takes some keys, and opens some times a day");
        }
    }

    private readonly Content<Rules> rules_ = content.Open<Rules>("luckyChest");

    /// <summary>
    /// Whole days in UTC: second 86,399 is still day 0, second 86,400 is day 1.
    /// </summary>
    private static long Today => ServerTime.Now.ToUnixTimeSeconds() / 86_400;

    public override void Map(Routes routes)
    {
        routes.Read("/viral/keys", call => Tell(call.Pid));
        routes.Change("/viral/create/request", Send);
        routes.Change("/viral/claim", Open);
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var state = states.Read<LuckyState>(call.Pid);
        if (state.giftDay != Today)
        {
            // A giftDay of 0 means that no gift was noted yet, so First applies once and Daily
            // afterwards. A null sender marks a key from the house.
            for (var key = state.giftDay == 0 ? rules_.Always.First : rules_.Always.Daily; key > 0; key--) Give(call.Pid, null);
            state.giftDay = Today;
            states.Save(state);
        }
        user["luckyChest"] = Records.ToNode(Tell(call.Pid));
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["luckyChest"] = Records.ToNode(Tell(call.Pid));

    /// <summary>False when that friend has sent one today.</summary>
    private bool Give(string pid, string? sender) =>
        database.Execute("INSERT OR IGNORE INTO luckyKeys (pid, sender, day) VALUES ($pid, $sender, $day)", ("$pid", pid), ("$sender", sender), ("$day", Today)) > 0;

    private LuckyChest Send(ApiCall call)
    {
        var sender = call.Player;
        // Intersect drops strangers and repeated names, and a friend hears of a key only when a
        // row was really added.
        foreach (var friend in call.Read<SendLuckyKeys>().toList.Intersect(friends.FriendsOf(call.Pid)))
            if (Give(friend, call.Pid)) routers.Tell(friend, new LuckyKeyNews { pid = sender.Pid, name = sender.Name, avatar = sender.Avatar });
        return Tell(call.Pid);
    }

    private LuckyChest Open(ApiCall call)
    {
        var (state, rules) = (states.Read<LuckyState>(call.Pid), rules_.Always);
        if (OpenedToday(state) >= rules.OpensPerDay) throw new ApiException(ReturnCode.Error, "LUCKY_DAILY_LIMIT_CHEST_DONE");
        // Used keys of today stay: Tell still counts them in sentTo, and Give can still find that
        // the friend has sent one.
        database.Execute("DELETE FROM luckyKeys WHERE pid = $pid AND isUsed AND day < $day", ("$pid", call.Pid), ("$day", Today));
        var keys = KeysOf(call.Pid).Take(rules.Needed).ToArray();
        if (keys.Length < rules.Needed) throw new ApiException(ReturnCode.Error, "LUCKY_TOO_FEW_KEYS");
        // The oldest keys go first, as KeysOf sorts by id; none is marked unless there are enough.
        foreach (var (id, _) in keys) database.Execute("UPDATE luckyKeys SET isUsed = 1 WHERE id = $id", ("$id", id));
        (state.opened, state.day) = (OpenedToday(state) + 1, Today);
        states.Save(state);
        grants.Give(call, "lucky chest", ChestReward.Promise(ChestType.LUCKY));
        return Tell(call.Pid);
    }

    private static int OpenedToday(LuckyState state) => state.day == Today ? state.opened : 0;

    private LuckyChest Tell(string pid) => new()
    {
        needed = rules_.Always.Needed, opensLeft = Math.Max(0, rules_.Always.OpensPerDay - OpenedToday(states.Read<LuckyState>(pid))),
        keys = [.. KeysOf(pid).Select(key => Describe(key.Sender))],
        sentTo = database.Query("SELECT pid FROM luckyKeys WHERE sender = $pid AND day = $day", row => row.GetString(0), ("$pid", pid), ("$day", Today)),
    };

    /// <summary>Those that nobody has sent who has nothing to do with the player any more.</summary>
    private IEnumerable<(long Id, string Sender)> KeysOf(string pid)
    {
        // Filtered on reading, so such keys stay in the table but neither show in Tell nor help to
        // open the chest.
        var apart = friends.ApartFrom(pid);
        return database.Query("SELECT id, sender FROM luckyKeys WHERE pid = $pid AND NOT isUsed ORDER BY id", row => (row.GetInt64(0), row.IsDBNull(1) ? "" : row.GetString(1)), ("$pid", pid)).Where(key => !apart.Contains(key.Item2));
    }

    private LuckyKey Describe(string sender) => players.Find(sender) is { } friend ? new() { pid = friend.Pid, name = friend.Name, avatar = friend.Avatar } : new();
}
