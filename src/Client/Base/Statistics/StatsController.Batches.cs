using Duzu;

namespace TW;

// Counters fill the newest batch. Batches share a file and an upload by fives, and only a group that is full goes out.
public sealed partial class StatsController
{
    internal const int BatchesInGroup = 5;

    private readonly Lock lock_ = new();
    /// <summary>Held while files change. Never taken to count: nobody who counts waits for the disk.</summary>
    private readonly Lock filesLock_ = new();
    private readonly SortedDictionary<int, CounterQueue> dictOfCounterQueues = [];
    private readonly List<string> openLines_ = [], failedOpenLines_ = [];
    private readonly HttpCounterStatsUtil counters_ = new();
    private readonly HttpOpenStatsUtil opens_ = new();
    private readonly StatsFileHandler files_;
    private CounterQueue immediate_;
    private int highestKeyofCQ;
    private readonly SemaphoreSlim sending_ = new(1);
    private long counterResumeTimestamp = -1;

    public bool IsCounterStatPaused()
    {
        lock (lock_)
        {
            if (counterResumeTimestamp >= 0 && Utils.SecondsNow() >= counterResumeTimestamp) counterResumeTimestamp = -1;
            return counterResumeTimestamp >= 0;
        }
    }

    internal async Task OnTimerEventForSavingToDisk()
    {
        AddNewQueueToListOfCounterQueues();
        TrySaveQueuesToDisk();
        lock (lock_) TakeBackOpens();
        await FlushOpens();
        await FlushImmediate();
    }

    internal async Task OnTimerEventToDipatchStatsToServer()
    {
        SendOldSessions();
        await OnlyOne(TryFlushToServer);
    }

    private void AddNewQueueToListOfCounterQueues()
    {
        lock (lock_) dictOfCounterQueues[++highestKeyofCQ] = new(pid);
    }

    private void TrySaveQueuesToDisk()
    {
        if (IsCounterStatPaused()) return;
        TellWithoutPid();
        lock (filesLock_)
        {
            KeyValuePair<int, CounterQueue>[] unsaved;
            lock (lock_) unsaved = [.. dictOfCounterQueues.Where(b => b.Key < highestKeyofCQ && b.Value is { FilePath: null, Pid.Length: > 0 })];
            foreach (var (key, batch) in unsaved) batch.FilePath = files_.FlushCounterStatsToDisk(batch.Text, Prefix(batch), key);
        }
    }

    /// <summary>What is counted while nobody is signed in waits for the next player; the rows of the one before go on their way.</summary>
    private void TellWithoutPid()
    {
        if (pid.Length == 0 && HeartBeatStat.Count > 2) TWLogger.error("Stats", "Not Flushing stats. Pid not present.");
    }

    private string Prefix(CounterQueue batch) => $"{batch.Pid},{os}";

    private async Task TryFlushToServer()
    {
        if (IsCounterStatPaused()) return;
        TellWithoutPid();
        (int Key, CounterQueue Batch)[] closed;
        lock (lock_)
            closed = [.. dictOfCounterQueues.Where(b => b.Key / BatchesInGroup < highestKeyofCQ / BatchesInGroup && b.Value.Pid.Length > 0).Select(b => (b.Key, b.Value))];
        foreach (var group in closed.GroupBy(b => (b.Key / BatchesInGroup, b.Batch.Pid)))
        {
            var body = string.Concat(group.Select(b => b.Batch.Text));
            // When the server is away the others wait as well. Group by group, they don't become too much for it meanwhile.
            if (body.Length > 0 && !await counters_.HttpPostCounterStatsAsync(Prefix(group.First().Batch) + body)) return;
            lock (filesLock_)
            {
                lock (lock_)
                    foreach (var (key, _) in group) dictOfCounterQueues.Remove(key);
                foreach (var path in group.Select(b => b.Batch.FilePath).OfType<string>().Distinct()) SafeFile.Delete(path);
            }
        }
    }

    /// <summary>Rows that don't wait for their batch to fill up. What isn't taken goes again with the next, or with the disk's timer.</summary>
    private Task FlushImmediate() => OnlyOne(async () =>
    {
        CounterQueue rows;
        lock (lock_) (rows, immediate_) = (immediate_, new(pid));
        if (rows.Text.Length == 0 || await counters_.HttpPostCounterStatsAsync(Prefix(rows) + rows.Text)) return;
        lock (lock_)
        {
            if (rows.Pid == immediate_.Pid)
            {
                immediate_ = rows.Followed(immediate_);
                return;
            }
            // Somebody else has signed in meanwhile. A group shares a file, which names one player.
            CloseGroup();
            KeepAsBatch(rows);
            CloseGroup();
        }
    });

    /// <summary>Among the others they are on disk soon, and wait for a whole group.</summary>
    private void KeepAsBatch(CounterQueue rows)
    {
        if (rows.Text.Length == 0) return;
        dictOfCounterQueues[++highestKeyofCQ] = rows;
        dictOfCounterQueues[++highestKeyofCQ] = new(pid);
    }

    private void CloseGroup()
    {
        highestKeyofCQ = (highestKeyofCQ / BatchesInGroup + 1) * BatchesInGroup;
        dictOfCounterQueues[highestKeyofCQ] = new(pid);
    }

    private Task FlushOpens() => OnlyOne(async () =>
    {
        string[] lines;
        lock (lock_)
        {
            lines = [.. openLines_];
            openLines_.Clear();
        }
        if (!await opens_.HttpPostOpenStats(GlobalVariables.STATS_SERVER_URL, string.Concat(lines)))
            lock (lock_) failedOpenLines_.AddRange(lines);
    });

    // Not with the next open, or an hour without a server would be one of endless attempts.
    private void TakeBackOpens()
    {
        openLines_.InsertRange(0, failedOpenLines_);
        failedOpenLines_.Clear();
    }

    private async Task OnlyOne(Func<Task> upload)
    {
        await sending_.WaitAsync();
        try { await upload(); }
        catch (Exception exception) { TWLogger.LogException(exception); }
        finally { sending_.Release(); }
    }

    /// <summary>Everything not sent yet, so that the next start can send it.</summary>
    public void SaveDiskQueueAndOpenStatsToDisk()
    {
        lock (lock_)
        {
            KeepAsBatch(immediate_);
            immediate_ = new(pid);
        }
        AddNewQueueToListOfCounterQueues();
        TrySaveQueuesToDisk();
        lock (lock_)
        {
            TakeBackOpens();
            if (openLines_.Count > 0 && files_.FlushOpenStatsToDisk(string.Concat(openLines_))) openLines_.Clear();
        }
    }
}
