using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Duzu.Backend.Players;

/// <summary>Keeps who the players are. What they own moves through the <see cref="Purses"/>.</summary>
[Service]
public sealed class PlayerStore(Database database, ContentFiles content)
{
    private sealed record FirstPurse(long Coins, long Cash, long Xp);

    private readonly Content<FirstPurse> first_ = content.Open<FirstPurse>("newPlayer");

    /// <summary>The number of faces to choose from, which begin with 1.</summary>
    public const int Avatars = 16;

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();
    private static string NewToken() => Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(24));
    private static byte[] Hash(string token) => SHA256.HashData(Encoding.UTF8.GetBytes(token));

    /// <summary>
    /// A new guest, and the token that proves who they are; only its hash is kept. The name is as long as waiting tables show whole,
    /// and clients know by its first word that the player hasn't chosen it.
    /// </summary>
    public (Player Player, string Token) Create(string country, int locale) => database.Change(() =>
    {
        var token = NewToken();
        var first = first_.Always;
        while (true)
        {
            var pid = RandomNumberGenerator.GetInt32(100_000_000, int.MaxValue).ToString();
            var made = database.Execute("""
                INSERT OR IGNORE INTO players (pid, token, name, avatar, country, locale, coins, cash, xp, created)
                VALUES ($pid, $token, $name, $avatar, $country, $locale, $coins, $cash, $xp, $now)
                """, ("$pid", pid), ("$token", Hash(token)), ("$name", PlayerNames.Guest + pid[^3..]), ("$avatar", RandomNumberGenerator.GetInt32(Avatars) + 1),
                ("$country", country), ("$locale", locale), ("$coins", first.Coins), ("$cash", first.Cash), ("$xp", first.Xp), ("$now", Now));
            if (made > 0) return (Find(pid)!, token);
        }
    });

    /// <summary>The players whose accounts are to be deleted by now.</summary>
    public List<string> FindLeaving() =>
        database.Query("SELECT pid FROM players WHERE deletionAt > 0 AND deletionAt <= $now", row => row.GetString(0), ("$now", Now));

    /// <summary>Deletes a player, with everything that belongs to them.</summary>
    public void Delete(string pid) => database.Change(() => database.Execute("DELETE FROM players WHERE pid = $pid", ("$pid", pid)));

    public Player? Find(string pid) => database.Query("""
        SELECT pid, name, avatar, country, locale, coins, cash, xp, played, won, earnings, captures, logins, created, lastLogin, deletionAt, games
        FROM players WHERE pid = $pid
        """, Read, ("$pid", pid)).FirstOrDefault();

    /// <summary>The coins of each player, without those who don't exist any more.</summary>
    public Dictionary<string, long> CoinsOf(IReadOnlyCollection<string> pids) => database.Query(
        "SELECT pid, coins FROM players WHERE pid IN (SELECT value FROM json_each($pids))",
        row => (Pid: row.GetString(0), Coins: row.GetInt64(1)), ("$pids", JsonSerializer.Serialize(pids))).ToDictionary(row => row.Pid, row => row.Coins);

    private static Player Read(SqliteDataReader row) => new(row.GetString(0), row.GetString(1), row.GetInt32(2), row.GetString(3), row.GetInt32(4),
        row.GetInt64(5), row.GetInt64(6), row.GetInt64(7),
        row.GetInt64(8), row.GetInt64(9), row.GetInt64(10), row.GetInt64(11), row.GetInt64(12), row.GetInt64(13), row.GetInt64(14), row.GetInt64(15),
        Records.Read<GameRecord>(row.GetString(16)));

    /// <summary>Whether the token is that player's.</summary>
    public bool Knows(string pid, string token)
    {
        var hash = Hash(token);
        return database.Query("SELECT token FROM players WHERE pid = $pid UNION ALL SELECT token FROM sessions WHERE pid = $pid",
            row => (byte[])row["token"], ("$pid", pid))
            .Exists(known => CryptographicOperations.FixedTimeEquals(known, hash));
    }

    /// <summary>Makes a token for another device.</summary>
    public string SignIn(string pid) => database.Change(() =>
    {
        var token = NewToken();
        database.Execute("INSERT INTO sessions (token, pid) VALUES ($token, $pid)", ("$token", Hash(token)), ("$pid", pid));
        return token;
    });

    /// <summary>Ends a token.</summary>
    public void SignOut(string pid, string token) => database.Change(() =>
    {
        database.Execute("DELETE FROM sessions WHERE token = $token AND pid = $pid", ("$token", Hash(token)), ("$pid", pid));
        database.Execute("UPDATE players SET token = $none WHERE token = $token AND pid = $pid", ("$token", Hash(token)), ("$pid", pid),
            ("$none", Hash(NewToken())));
    });

    public void CountLogin(string pid) =>
        database.Execute("UPDATE players SET logins = logins + 1, lastLogin = $now WHERE pid = $pid", ("$pid", pid), ("$now", Now / 1000));

    public void SetLanguage(string pid, int locale) =>
        database.Execute("UPDATE players SET locale = $locale WHERE pid = $pid", ("$pid", pid), ("$locale", locale));

    public void SetProfile(string pid, string name, int avatar, string country) =>
        database.Execute("UPDATE players SET name = $name, avatar = $avatar, country = $country WHERE pid = $pid",
            ("$pid", pid), ("$name", name), ("$avatar", avatar), ("$country", country));

    public void SetGames(string pid, GameRecord games) =>
        database.Execute("UPDATE players SET games = $games WHERE pid = $pid", ("$pid", pid), ("$games", Records.Write(games)));

    /// <summary>Plans the deletion of an account.</summary>
    /// <param name="at">When the account is deleted, in milliseconds since 1970; 0 keeps it.</param>
    public void PlanDeletion(string pid, long at) => database.Execute("UPDATE players SET deletionAt = $at WHERE pid = $pid", ("$pid", pid), ("$at", at));
}
