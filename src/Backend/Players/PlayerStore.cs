using System.Security.Cryptography;
using System.Text;
using Duzu.Backend.Store;
using Engine;
using Microsoft.Data.Sqlite;

namespace Duzu.Backend.Players;

public sealed record Player(string Pid, string Name, int Avatar, string Country, int Locale, long Coins, long Cash, long Xp,
    long GamesPlayed, long GamesWon, long Earnings, long Captures, long LoginCount, long CreatedAt, JSONNode State);

/// <summary>What a game changes for one player, beside the prize.</summary>
public sealed record GameResult(string Pid, RuleType Rule, GameType Type, long Prize, long Xp, bool Won, int Captures);

public sealed record LevelUp(string Pid, int Level, long Xp, long Coins);

/// <summary>Players and their purses. Coins move only here, and every movement is written down.</summary>
public sealed class PlayerStore
{
    private readonly Database database_;
    private readonly Tables tables_;

    public PlayerStore(Database database, Tables tables)
    {
        (database_, tables_) = (database, tables);
        database.Ensure("""
            CREATE TABLE IF NOT EXISTS players (
              pid TEXT PRIMARY KEY, token BLOB NOT NULL, name TEXT NOT NULL, avatar INTEGER NOT NULL, country TEXT NOT NULL, locale INTEGER NOT NULL,
              coins INTEGER NOT NULL CHECK (coins >= 0), cash INTEGER NOT NULL CHECK (cash >= 0), xp INTEGER NOT NULL,
              played INTEGER NOT NULL DEFAULT 0, won INTEGER NOT NULL DEFAULT 0, earnings INTEGER NOT NULL DEFAULT 0, captures INTEGER NOT NULL DEFAULT 0,
              logins INTEGER NOT NULL DEFAULT 0, created INTEGER NOT NULL, state TEXT NOT NULL DEFAULT '{}');
            CREATE TABLE IF NOT EXISTS ledger (
              id INTEGER PRIMARY KEY, pid TEXT NOT NULL, reason TEXT NOT NULL, coins INTEGER NOT NULL, cash INTEGER NOT NULL, xp INTEGER NOT NULL, at INTEGER NOT NULL);
            CREATE INDEX IF NOT EXISTS ledgerByPlayer ON ledger (pid);
            CREATE TABLE IF NOT EXISTS openBets (room TEXT NOT NULL, pid TEXT NOT NULL, coins INTEGER NOT NULL, PRIMARY KEY (room, pid));
            """);
    }

    /// <summary>Faces to choose from, numbered from 1.</summary>
    public const int Avatars = 16;

    private static long Now => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
    private static byte[] Hash(string token) => SHA256.HashData(Encoding.UTF8.GetBytes(token));

    /// <summary>
    /// A new guest, and the token that proves who they are; only its hash is kept. The name is as long as waiting tables show whole,
    /// and clients know by its first word that the player hasn't chosen it.
    /// </summary>
    public (Player Player, string Token) Create(string country, int locale)
    {
        var token = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(24));
        var first = tables_.NewPlayer;
        while (true)
        {
            var pid = RandomNumberGenerator.GetInt32(100_000_000, int.MaxValue).ToString();
            var made = database_.Execute("""
                INSERT OR IGNORE INTO players (pid, token, name, avatar, country, locale, coins, cash, xp, created)
                VALUES ($pid, $token, $name, $avatar, $country, $locale, $coins, $cash, $xp, $now)
                """, ("$pid", pid), ("$token", Hash(token)), ("$name", "Guest" + pid[^3..]), ("$avatar", RandomNumberGenerator.GetInt32(Avatars) + 1),
                ("$country", country), ("$locale", locale), ("$coins", first["coins"].Long), ("$cash", first["cash"].Long), ("$xp", first["xp"].Long), ("$now", Now));
            if (made == 0) continue;
            // Their first purse is present enough for one day.
            ChangeState(pid, state => state[LastBonus] = Today);
            return (Find(pid)!, token);
        }
    }

    /// <summary>The player goes, with purse and ledger.</summary>
    public void Delete(string pid) => database_.Change(() =>
    {
        foreach (var table in new[] { "players", "ledger", "openBets" }) database_.Execute($"DELETE FROM {table} WHERE pid = $pid", ("$pid", pid));
    });

    public Player? Find(string pid) => database_.Query("SELECT * FROM players WHERE pid = $pid", Read, ("$pid", pid)).FirstOrDefault();

    private static Player Read(SqliteDataReader row)
    {
        long Long(string name) => row.GetInt64(row.GetOrdinal(name));
        string Text(string name) => row.GetString(row.GetOrdinal(name));
        return new(Text("pid"), Text("name"), (int)Long("avatar"), Text("country"), (int)Long("locale"), Long("coins"), Long("cash"), Long("xp"),
            Long("played"), Long("won"), Long("earnings"), Long("captures"), Long("logins"), Long("created"), JSONNode.ParseOrNone(Text("state")));
    }

    public Player? Authenticate(string pid, string token)
    {
        var known = database_.Query("SELECT token FROM players WHERE pid = $pid", row => (byte[])row["token"], ("$pid", pid)).FirstOrDefault();
        return known != null && CryptographicOperations.FixedTimeEquals(known, Hash(token)) ? Find(pid) : null;
    }

    public void CountLogin(string pid, int locale) =>
        database_.Execute("UPDATE players SET logins = logins + 1, locale = $locale WHERE pid = $pid", ("$pid", pid), ("$locale", locale));

    public void SetProfile(string pid, string name, int avatar, string country) =>
        database_.Execute("UPDATE players SET name = $name, avatar = $avatar, country = $country WHERE pid = $pid",
            ("$pid", pid), ("$name", name), ("$avatar", avatar), ("$country", country));

    /// <summary>Changes what features keep for a player under keys of their own.</summary>
    public void ChangeState(string pid, Action<JSONNode> change) => database_.Change(() =>
    {
        var state = Find(pid)?.State is { IsObject: true } known ? known : JSONNode.Object();
        change(state);
        database_.Execute("UPDATE players SET state = $state WHERE pid = $pid", ("$pid", pid), ("$state", state.ToString()));
    });

    private const string LastBonus = "lastBonus";
    private static long Today => Now / 86_400_000;

    /// <summary>Whether something that is given once a day is still to be had.</summary>
    public static bool HasDailyGrant(Player player) => player.State[LastBonus].Long < Today;

    public bool GrantDaily(string pid, long coins) => database_.Change(() =>
    {
        if (Find(pid) is not { } player || !HasDailyGrant(player)) return false;
        ChangeState(pid, state => state[LastBonus] = Today);
        return Move(pid, "daily bonus", coins, 0, 0);
    });

    /// <summary>Adds to a purse, or takes from it. False, and nothing changed, when it holds too little.</summary>
    public bool Grant(string pid, string reason, long coins = 0, long cash = 0, long xp = 0) => database_.Change(() => Move(pid, reason, coins, cash, xp));

    private bool Move(string pid, string reason, long coins, long cash, long xp)
    {
        var changed = database_.Execute("""
            UPDATE players SET coins = coins + $coins, cash = cash + $cash, xp = xp + $xp
            WHERE pid = $pid AND coins + $coins >= 0 AND cash + $cash >= 0
            """, ("$pid", pid), ("$coins", coins), ("$cash", cash), ("$xp", xp));
        if (changed == 0) return false;
        database_.Execute("INSERT INTO ledger (pid, reason, coins, cash, xp, at) VALUES ($pid, $reason, $coins, $cash, $xp, $now)",
            ("$pid", pid), ("$reason", reason), ("$coins", coins), ("$cash", cash), ("$xp", xp), ("$now", Now));
        return true;
    }

    /// <summary>
    /// Takes the bet of everyone at a table, or of nobody. Gives those who can't pay; empty when the game may start.
    /// </summary>
    public IReadOnlyList<string> TakeBets(string room, IReadOnlyCollection<string> pids, long bet) => database_.Change<IReadOnlyList<string>>(() =>
    {
        var poor = pids.Where(pid => Find(pid) is not { } player || player.Coins < bet).ToArray();
        if (poor.Length > 0) return poor;
        foreach (var pid in pids)
        {
            Move(pid, "bet " + room, -bet, 0, 0);
            database_.Execute("INSERT INTO openBets (room, pid, coins) VALUES ($room, $pid, $coins)", ("$room", room), ("$pid", pid), ("$coins", bet));
        }
        return [];
    });

    /// <summary>
    /// Settles with players whose game is over: each one's bet is spent, and the prize, experience and profile change with
    /// it in one step. Who has been settled with already gets nothing more.
    /// </summary>
    /// <param name="stillPlaying">
    /// Seats that play on. What has been won by then comes out of their open bets: should the game break off later, they
    /// share what is left, and no coin is made.
    /// </param>
    public IReadOnlyList<LevelUp> Finish(string room, IReadOnlyCollection<GameResult> results, int stillPlaying = 0, long levelUpCoins = 0) =>
        database_.Change<IReadOnlyList<LevelUp>>(() =>
        {
            var levelUps = new List<LevelUp>();
            foreach (var result in results)
            {
                if (TakeOpenBet(room, result.Pid) is not { } bet) continue;
                if (stillPlaying > 0) Reduce(room, result.Prize - bet, stillPlaying);
                var before = PlayerLevelsConfig.Shipped.GetLevelForXp(Find(result.Pid)!.Xp);
                Move(result.Pid, "game " + room, result.Prize, 0, result.Xp);
                database_.Execute("""
                    UPDATE players SET played = played + 1, won = won + $won, earnings = earnings + $prize, captures = captures + $captures WHERE pid = $pid
                    """, ("$pid", result.Pid), ("$won", result.Won ? 1 : 0), ("$prize", result.Prize), ("$captures", result.Captures));
                ChangeState(result.Pid, state => GameRecord.Add(state, result));
                var xp = Find(result.Pid)!.Xp;
                var level = PlayerLevelsConfig.Shipped.GetLevelForXp(xp);
                if (level <= before) continue;
                var coins = levelUpCoins * (level - before);
                if (coins > 0) Move(result.Pid, "level " + level, coins, 0, 0);
                levelUps.Add(new(result.Pid, level, xp, coins));
            }
            return levelUps;
        });

    private long? TakeOpenBet(string room, string pid)
    {
        var bet = database_.Query("DELETE FROM openBets WHERE room = $room AND pid = $pid RETURNING coins", row => row.GetInt64(0), ("$room", room), ("$pid", pid));
        return bet.Count == 0 ? null : bet[0];
    }

    /// <summary>Takes each seat's share of the coins from the bets that are still open; computer players have none.</summary>
    private void Reduce(string room, long coins, int seats)
    {
        var pids = database_.Query("SELECT pid FROM openBets WHERE room = $room ORDER BY pid", row => row.GetString(0), ("$room", room));
        for (var seat = 0; seat < pids.Count && coins > 0; seat++)
            database_.Execute("UPDATE openBets SET coins = MAX(0, coins - $share) WHERE room = $room AND pid = $pid",
                ("$room", room), ("$pid", pids[seat]), ("$share", coins * (seat + 1) / seats - coins * seat / seats));
    }

    /// <summary>Gives back the bets of games that never ended: a table that broke up, or all of them after a crash.</summary>
    public void ReturnOpenBets(string? room = null) => database_.Change(() =>
    {
        var bets = database_.Query("SELECT room, pid, coins FROM openBets WHERE $room IS NULL OR room = $room",
            row => (Room: row.GetString(0), Pid: row.GetString(1), Coins: row.GetInt64(2)), ("$room", room));
        foreach (var bet in bets) Move(bet.Pid, "returned " + bet.Room, bet.Coins, 0, 0);
        database_.Execute("DELETE FROM openBets WHERE $room IS NULL OR room = $room", ("$room", room));
    });
}
