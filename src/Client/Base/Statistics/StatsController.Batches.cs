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
    private readonly List<string> m_stats_open_queue = [], failedOpenLines_ = [];
    private readonly HttpCounterStatsUtil httpCounterStatsUtil = new();
    private readonly HttpOpenStatsUtil httpOpenStatsUtil = new();
    private readonly StatsFileHandler statsFileHandler;
    private CounterQueue m_stats_immediate_counter_stat;
    private int highestKeyofCQ;
    private readonly SemaphoreSlim sending_ = new(1);

    internal async Task OnTimerEventForSavingToDisk()
    {
        AddNewQueueToListOfCounterQueues();
        TrySaveQueuesToDisk();
        lock (lock_) TakeBackOpens();
        await tryFlushingOpenStatsToServer();
        await tryFlushingImmediateCounterStatsToServer();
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
        TellWithoutPid();
        lock (filesLock_)
        {
            KeyValuePair<int, CounterQueue>[] unsaved;
            lock (lock_) unsaved = [.. dictOfCounterQueues.Where(b => b.Key < highestKeyofCQ && b.Value is { filePath: null, Pid.Length: > 0 })];
            foreach (var (key, batch) in unsaved)
                batch.filePath = statsFileHandler.FlushCounterStatsToDisk(batch.SerializeQueue(), GetStaticStatsPrefix(batch), key);
        }
    }

    /// <summary>What is counted while nobody is signed in waits for the next player; the rows of the one before go on their way.</summary>
    private void TellWithoutPid()
    {
        if (pid.Length == 0 && HeartBeatStat.Count > 2) TWLogger.error("Stats", "Not Flushing stats. Pid not present.");
    }

    private string GetStaticStatsPrefix(CounterQueue batch) => $"{batch.Pid},{os}";

    private async Task TryFlushToServer()
    {
        TellWithoutPid();
        (int Key, CounterQueue Batch)[] closed;
        lock (lock_)
            closed = [.. dictOfCounterQueues.Where(b => b.Key / BatchesInGroup < highestKeyofCQ / BatchesInGroup && b.Value.Pid.Length > 0)
                .Select(b => (b.Key, b.Value))];
        foreach (var group in closed.GroupBy(b => (b.Key / BatchesInGroup, b.Batch.Pid)))
        {
            var body = string.Concat(group.Select(b => b.Batch.SerializeQueue()));
            // When the server is away the others wait as well. Group by group, they don't become too much for it meanwhile.
            if (body.Length > 0 && !await httpCounterStatsUtil.HttpPostCounterStatsAsync(GetStaticStatsPrefix(group.First().Batch) + body)) return;
            lock (filesLock_)
            {
                lock (lock_)
                    foreach (var (key, _) in group) dictOfCounterQueues.Remove(key);
                foreach (var path in group.Select(b => b.Batch.filePath).OfType<string>().Distinct()) SafeFile.Delete(path);
            }
        }
    }

    /// <summary>Rows that don't wait for their batch to fill up. What isn't taken goes again with the next, or with the disk's timer.</summary>
    private Task tryFlushingImmediateCounterStatsToServer() => OnlyOne(async () =>
    {
        CounterQueue rows;
        lock (lock_) (rows, m_stats_immediate_counter_stat) = (m_stats_immediate_counter_stat, new(pid));
        if (rows.SerializeQueue().Length == 0 || await httpCounterStatsUtil.HttpPostCounterStatsAsync(GetStaticStatsPrefix(rows) + rows.SerializeQueue()))
            return;
        lock (lock_)
        {
            if (rows.Pid == m_stats_immediate_counter_stat.Pid)
            {
                m_stats_immediate_counter_stat = rows.Followed(m_stats_immediate_counter_stat);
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
        if (rows.SerializeQueue().Length == 0) return;
        dictOfCounterQueues[++highestKeyofCQ] = rows;
        dictOfCounterQueues[++highestKeyofCQ] = new(pid);
    }

    private void CloseGroup()
    {
        highestKeyofCQ = (highestKeyofCQ / BatchesInGroup + 1) * BatchesInGroup;
        dictOfCounterQueues[highestKeyofCQ] = new(pid);
    }

    private Task tryFlushingOpenStatsToServer() => OnlyOne(async () =>
    {
        string[] lines;
        lock (lock_)
        {
            lines = [.. m_stats_open_queue];
            m_stats_open_queue.Clear();
        }
        if (!await httpOpenStatsUtil.HttpPostOpenStats(GlobalVariables.STATS_SERVER_URL, string.Concat(lines)))
            lock (lock_) failedOpenLines_.AddRange(lines);
    });

    // Not with the next open, or an hour without a server would be one of endless attempts.
    private void TakeBackOpens()
    {
        m_stats_open_queue.InsertRange(0, failedOpenLines_);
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
            KeepAsBatch(m_stats_immediate_counter_stat);
            m_stats_immediate_counter_stat = new(pid);
        }
        AddNewQueueToListOfCounterQueues();
        TrySaveQueuesToDisk();
        lock (lock_)
        {
            TakeBackOpens();
            if (m_stats_open_queue.Count > 0 && statsFileHandler.FlushOpenStatsToDisk(string.Concat(m_stats_open_queue))) m_stats_open_queue.Clear();
        }
    }
}
