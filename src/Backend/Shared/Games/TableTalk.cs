namespace Duzu.Backend.Games;

/// <summary>Knows who may write at tables, and who hears whom.</summary>
[Service]
public sealed class TableTalk(Database database, PlayerStore players, Friendships friends, ContentFiles content)
{
    /// <summary>Bans, of Content/chatBans.json: until when a player may not write, by their id. Ready-made lines and emojis stay.</summary>
    private sealed record Bans(Dictionary<string, DateTimeOffset> Players);

    private readonly Content<Bans> bans_ = content.Open<Bans>("chatBans");

    /// <summary>When a player may write again; null for whoever may.</summary>
    public DateTimeOffset? BannedUntil(string pid) => bans_.Always.Players.TryGetValue(pid, out var until) && until > ServerTime.Now ? until : null;

    public void Mute(string pid, string other, bool on) => database.Change(() =>
    {
        if (players.Find(pid) == null || players.Find(other) == null) return;
        database.Execute(on ? "INSERT OR IGNORE INTO mutes (pid, muted) VALUES ($pid, $other)" : "DELETE FROM mutes WHERE pid = $pid AND muted = $other",
            ("$pid", pid), ("$other", other));
    });

    public List<string> MutedBy(string pid) => database.Query("SELECT muted FROM mutes WHERE pid = $pid", row => row.GetString(0), ("$pid", pid));

    /// <summary>The players who hear and get nothing of this one: one of the two has blocked the other, or they have muted the player.</summary>
    public HashSet<string> DeafTo(string pid) =>
        [.. friends.ApartFrom(pid), .. database.Query("SELECT pid FROM mutes WHERE muted = $pid", row => row.GetString(0), ("$pid", pid))];
}
