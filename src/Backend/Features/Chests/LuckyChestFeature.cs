using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Chests;

public sealed class LuckyState : PlayerState
{
    /// <summary>The days, since 1970, on which the chest was last opened, and on which the house last gave keys.</summary>
    public long day, giftDay;
    public int opened;
    /// <summary>The chest's locks: 1 for an open one, otherwise 0.</summary>
    public int[] cards = [0, 0, 0];
}

/// <summary>The lucky chest: friends send each other the keys to it. Each opens a lock, and the last one the chest.</summary>
public sealed class LuckyChestFeature(Database database, PlayerStates states, PlayerStore players, Friendships friends, Routers routers, Grants grants,
    ContentFiles content) : Feature
{
    /// <param name="Name">The chest's name, as the client's configuration describes it.</param>
    /// <param name="Coins">The least and the most coins.</param>
    /// <param name="Cash">The least and the most cash.</param>
    private sealed record Rules(string Name, int[] Coins, int[] Cash, int OpensPerDay, int First, int Daily) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (OpensPerDay < 1 || First < 0 || Daily < 0) throw new JsonException("A lucky chest opens some times a day");
            if (new[] { Coins, Cash }.Any(range => range is not [>= 0, _] || range[1] < range[0]))
                throw new JsonException("A lucky chest has from so many coins and cash to so many");
        }
    }

    private const string Key = "4_", Prefix = "pid_";
    /// <summary>
    /// The most keys that an answer lists. Each answer lists them anew, and somebody who never opens the chest would have thousands after a year. The others
    /// come as these are used.
    /// </summary>
    private const int MostTold = 100;

    private readonly Content<Rules> rules_ = content.Open<Rules>("luckyChest");

    public override void Map(Routes routes)
    {
        routes.Change("/viral/create/request", Send);
        routes.Change("/viral/claim", Use);
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        user["chest_name"] = rules_.Always.Name;
        AddChest(call.Pid, user);
    }

    /// <summary>Tells of the chest with each receipt: whoever has the game open at midnight learns by it of the new day.</summary>
    public override void OnReceipt(ApiCall call, JSONNode receipt) => AddChest(call.Pid, receipt);

    private void AddChest(string pid, JSONNode answer)
    {
        var (state, rules) = (states.Read<LuckyState>(pid), rules_.Always);
        if (state.giftDay != ServerTime.Today && database.CanWrite)
        {
            for (var key = state.giftDay == 0 ? rules.First : rules.Daily; key > 0; key--) Give(pid, null);
            state.giftDay = ServerTime.Today;
            states.Save(state);
        }
        answer["inbox_virals"] = JSONNode.Array(KeysOf(pid).Select(key => (JSONNode)Describe(key.Id, key.Sender, key.Day)));
        answer.AddPart(new LuckyChestLogin
        {
            luckyCards = state.cards, luckyUserMeta = Limits(state),
            guestParityConfig = new() { enableGuestLuckyKeys = true }
        });
    }

    private static string Describe(long id, Player? friend, long day) =>
        $"{(friend == null ? LuckyHouse.SenderOf(id) : Prefix + friend.Pid)}|{Key}{id}|{day * ServerTime.Day / 1000}|1|{friend?.Name.Replace('|', ' ')}";

    /// <summary>Gives a player a friend's key. False when that friend has sent one today.</summary>
    private bool Give(string pid, string? sender) =>
        database.Execute("INSERT OR IGNORE INTO luckyKeys (pid, sender, day) VALUES ($pid, $sender, $day)", ("$pid", pid), ("$sender", sender),
            ("$day", ServerTime.Today)) > 0;

    private ViralCreateResponse Send(ApiCall call)
    {
        var sender = call.Player;
        foreach (var friend in call.Read<CreateViral>().toList.Split(',')
            .Select(id => id.StartsWith(Prefix, StringComparison.Ordinal) ? id[Prefix.Length..] : id).Intersect(friends.FriendsOf(call.Pid)))
            if (Give(friend, call.Pid))
                routers.Tell(friend, new LuckyKeyNews { pid = sender.Pid, name = sender.Name, avatar = sender.Avatar });
        return new();
    }

    /// <summary>Opens locks with keys. A key does nothing when it's gone, when no lock is left for it, or when it's named twice.</summary>
    private ProcessViralResponse Use(ApiCall call)
    {
        var (state, rules, asked) = (states.Read<LuckyState>(call.Pid), rules_.Always, call.Read<ProcessViral>());
        database.Execute("DELETE FROM luckyKeys WHERE pid = $pid AND isUsed AND day < $day", ("$pid", call.Pid), ("$day", ServerTime.Today));
        var (mine, locks, used) = (KeysOf(call.Pid).Select(key => key.Id).ToHashSet(), asked.card_offset.Split(','), new List<string>());
        foreach (var (i, vid) in asked.vid.Split(',').Index())
        {
            if (OpenedToday(state) >= rules.OpensPerDay || !state.cards.Contains(0) || !vid.StartsWith(Key, StringComparison.Ordinal)
                || !long.TryParse(vid[Key.Length..], NumberStyles.None, CultureInfo.InvariantCulture, out var id) || !mine.Remove(id))
                continue;
            database.Execute("UPDATE luckyKeys SET isUsed = 1 WHERE id = $id", ("$id", id));
            var place = int.TryParse(locks.ElementAtOrDefault(i), out var wanted) && state.cards.ElementAtOrDefault(wanted - 1) == 0 && wanted >= 1
                && wanted <= state.cards.Length
                ? wanted - 1
                : Array.IndexOf(state.cards, 0);
            state.cards[place] = 1;
            used.Add(vid);
        }
        var keysUsed = state.cards.Sum();
        if (used.Count > 0 && !state.cards.Contains(0))
        {
            (state.opened, state.day, state.cards) = (OpenedToday(state) + 1, ServerTime.Today, [0, 0, 0]);
            static int Between(int[] range) => Random.Shared.Next(range[0], range[1] + 1);
            grants.Give(call, "lucky chest", Reward.Of(coins: Between(rules.Coins), cash: Between(rules.Cash)));
        }
        if (used.Count > 0) states.Save(state);
        return new()
        {
            vid = used.Count > 0 ? string.Join(',', used) : null, luckyCards = state.cards, chestName = rules.Name, keysUsed = keysUsed,
            luckyUserMeta = Limits(state),
        };
    }

    private static int OpenedToday(LuckyState state) => state.day == ServerTime.Today ? state.opened : 0;
    private LuckyUserMeta Limits(LuckyState state) => new()
    {
        maxOpenPerDay = rules_.Always.OpensPerDay, dayOpenProgress = OpenedToday(state), showFbLoginPopup = true,
    };

    /// <summary>The player's keys, without those of friends when one of the two has blocked the other.</summary>
    private IEnumerable<(long Id, Player? Sender, long Day)> KeysOf(string pid)
    {
        var apart = friends.ApartFrom(pid);
        return database.Query("SELECT id, sender, day FROM luckyKeys WHERE pid = $pid AND NOT isUsed ORDER BY id",
            row => (row.GetInt64(0), row.IsDBNull(1) ? "" : row.GetString(1), row.GetInt64(2)), ("$pid", pid))
            .Where(key => !apart.Contains(key.Item2)).Take(MostTold).Select(key => (key.Item1, players.Find(key.Item2), key.Item3));
    }
}
