using System.Collections.Concurrent;

namespace Duzu.Backend.Store;

/// <summary>
/// Content that players buy, turn or collect from: whatever becomes of its file, each of them gets and pays what they were told last. It's
/// written down, so that it holds after a new start, too.
/// </summary>
public sealed class ToldContent<T>(ContentFiles content, Database database, string name) where T : class
{
    /// <summary>How many versions are kept for each player: what was paid for may be asked for after another login.</summary>
    private const int Kept = 4;

    private readonly Content<T> content_ = content.Open<T>(name);
    private readonly ConcurrentDictionary<string, T?> earlier_ = [];

    /// <summary>What holds now, for content that is the same for everybody.</summary>
    public T Always => content_.Always;

    /// <summary>What holds now, and from now on for the player, who is told all of it.</summary>
    public T Tell(string pid)
    {
        var now = content_.Written;
        // A clock that was ahead may have written it down for later: who pays now is to get it, too.
        if (database.CanWrite && new[] { DateTimeOffset.MaxValue, ServerTime.Now }.Any(at => VersionOf(pid, at) != now.Version))
            database.Change(() =>
            {
                database.Execute("INSERT OR IGNORE INTO toldContents (version, text) VALUES ($version, $text)", ("$version", now.Version), ("$text", now.Text));
                database.Execute("INSERT INTO told (pid, name, version, at) VALUES ($pid, $name, $version, $at)", ("$pid", pid), ("$name", name),
                    ("$version", now.Version), ("$at", ServerTime.Now.ToUnixTimeMilliseconds()));
                database.Execute("DELETE FROM told WHERE pid = $pid AND name = $name AND id NOT IN "
                    + "(SELECT id FROM told WHERE pid = $pid AND name = $name ORDER BY id DESC LIMIT $kept)", ("$pid", pid), ("$name", name), ("$kept", Kept));
            });
        return now.Value;
    }

    /// <summary>What the player was told last, or last before a moment; what holds now for a player who hasn't been told anything.</summary>
    public T For(string pid, DateTimeOffset? at = null) => VersionOf(pid, at ?? DateTimeOffset.MaxValue) is { } version ? Recall(version) ?? Always : Always;

    private T? Recall(string version) => content_.Written is var now && version == now.Version ? now.Value : earlier_.GetOrAdd(version, Read);

    /// <summary>What somebody has paid for, as it was then; what isn't sold any more is theirs all the same.</summary>
    public TPack? Find<TPack>(Order order, Func<T, TPack?> find) where TPack : class => find(For(order.Pid, order.PaidAt)) ?? find(Always);

    private string? VersionOf(string pid, DateTimeOffset at) =>
        database.Query("SELECT version FROM told WHERE pid = $pid AND name = $name ORDER BY at > $at, iif(at > $at, id, -id) LIMIT 1", row => row.GetString(0),
            ("$pid", pid), ("$name", name), ("$at", at.ToUnixTimeMilliseconds())).FirstOrDefault();

    /// <summary>Reads an earlier version; null for what this version of the back end can't read any more.</summary>
    private T? Read(string version)
    {
        var text = database.Query("SELECT text FROM toldContents WHERE version = $version", row => row.GetString(0), ("$version", version));
        try { return text is [var known] ? ContentReader.Read<T>(known)[0].Value : null; }
        catch (InvalidDataException) { return null; }
    }
}
