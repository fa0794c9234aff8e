using System.Text;
using Duzu;

namespace TW;

/// <summary>
/// Keeps rows until a server has taken them, even when the game ends in between. Five batches make a group, which has a file and is sent when it's full;
/// what earlier sessions left is sent, too. Any thread may call, and adding doesn't wait for the disk.
/// </summary>
/// <param name="name">The beginning of the session's file names: first the session's time, last the kind of rows.</param>
internal sealed class BatchQueue(string folder, string name, Func<string, Task<bool>> post, int maxOldSessions, long maxAge)
{
    internal const int BatchesInGroup = 5;
    /// <summary>Seconds after which the time in a file's name starts over: it may lack its first two digits.</summary>
    private const long TimeRange = 100_000_000;

    private sealed class Group
    {
        public readonly StringBuilder Text = new();
        public int Saved;
    }

    private readonly Lock lock_ = new();
    /// <summary>Held while files change, and taken before the lock of the rows.</summary>
    private readonly Lock filesLock_ = new();
    private readonly SemaphoreSlim sending_ = new(1);
    private readonly StringBuilder rows_ = new();
    private readonly SortedDictionary<int, Group> groups_ = [];
    private int batch_;

    public void Add(string row)
    {
        lock (lock_) rows_.Append(row);
    }

    /// <summary>Makes a batch of what was added since the last time.</summary>
    /// <param name="head">Begins a group, and is the same in all of it.</param>
    public void EndBatch(string head = "")
    {
        lock (lock_)
        {
            if (rows_.Length > 0) Append(head, $"{rows_}");
            rows_.Clear();
            batch_++;
        }
    }

    /// <summary>Ends the group: batches so far don't wait for more.</summary>
    public void EndGroup()
    {
        lock (lock_) batch_ = (batch_ / BatchesInGroup + 1) * BatchesInGroup;
    }

    /// <summary>Adds rows as a group of their own.</summary>
    public void AddGroup(string head, string rows)
    {
        lock (lock_)
        {
            EndGroup();
            Append(head, rows);
            EndGroup();
        }
    }

    private void Append(string head, string rows)
    {
        var number = batch_ / BatchesInGroup;
        if (!groups_.TryGetValue(number, out var group)) (groups_[number] = group = new()).Text.Append(head);
        group.Text.Append(rows);
    }

    public void Save()
    {
        lock (filesLock_)
        {
            (int Number, Group Group, string Text)[] unsaved;
            lock (lock_)
                unsaved = [.. groups_.Where(g => g.Value.Saved < g.Value.Text.Length).Select(g => (g.Key, g.Value, $"{g.Value.Text}"[g.Value.Saved..]))];
            foreach (var (number, group, text) in unsaved)
                try
                {
                    Directory.CreateDirectory(folder);
                    File.AppendAllText(PathOf(number), text);
                    group.Saved += text.Length;
                }
                catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { TWLogger.LogException(exception); }
        }
    }

    private string PathOf(int group) => Path.Combine(folder, $"{name}_{group}");

    /// <summary>Sends the groups that are full, then what earlier sessions left.</summary>
    public async Task Send()
    {
        await sending_.WaitAsync();
        try
        {
            (int Number, string Text)[] full;
            lock (lock_) full = [.. groups_.Where(group => group.Key < batch_ / BatchesInGroup).Select(group => (group.Key, $"{group.Value.Text}"))];
            foreach (var (number, text) in full)
            {
                // When the server is away the others wait as well. One by one, they don't become too much for it meanwhile.
                if (!await post(text)) return;
                lock (filesLock_)
                {
                    lock (lock_) groups_.Remove(number);
                    SafeFile.Delete(PathOf(number));
                }
            }
            await SendOldSessions();
        }
        catch (Exception exception) { TWLogger.LogException(exception); }
        finally { sending_.Release(); }
    }

    /// <summary>
    /// Sends what earlier sessions left, the newest first. What is old, or followed by many others, is dropped when the server doesn't take it now.
    /// </summary>
    private async Task SendOldSessions()
    {
        if (!Directory.Exists(folder)) return;
        var now = TimeIn(name);
        var sessions = Directory.GetFiles(folder, $"*_{name.Split('_')[^1]}_*")
            .Where(path => !Path.GetFileName(path).StartsWith(name + "_", StringComparison.Ordinal))
            .GroupBy(path => (now - TimeIn(Path.GetFileName(path)) + TimeRange) % TimeRange).OrderBy(session => session.Key).ToArray();
        for (var i = 0; i < sessions.Length; i++)
            foreach (var path in sessions[i])
                if (await SendFile(path, post) || i > maxOldSessions || sessions[i].Key > maxAge) SafeFile.Delete(path);
    }

    private static long TimeIn(string name) => long.TryParse(name.Split('_')[0], out var time) ? time % TimeRange : 0;

    /// <summary>Sends a file; true when nothing in it waits any more.</summary>
    public static async Task<bool> SendFile(string path, Func<string, Task<bool>> post)
    {
        try { return await File.ReadAllTextAsync(path) is not { Length: > 0 } text || await post(text); }
        catch (Exception exception)
        {
            TWLogger.LogException(exception);
            return false;
        }
    }
}
