using Duzu;

namespace TW;

public sealed partial class StatsController
{
    private readonly Lock lock_ = new();
    private readonly string folder_ = AppFolder.Inside("statsDir");
    private readonly BatchQueue counters_;
    private readonly Outbox immediateCounters_ = new(HttpCounterStatsUtil.HttpPostCounterStatsAsync),
        opens_ = new(HttpOpenStatsUtil.HttpPostOpenStats);
    private readonly SemaphoreSlim sendingOldOpens_ = new(1);

    /// <summary>What each upload of counters begins with.</summary>
    private string Head => $"{pid},{os}";

    internal async Task OnTimerEventForSavingToDisk()
    {
        SaveCounters();
        await opens_.Send();
        if (!await immediateCounters_.Send()) KeepImmediateCounters();
    }

    internal async Task OnTimerEventToDipatchStatsToServer()
    {
        await counters_.Send();
        await SendOldOpens();
    }

    private void SaveCounters()
    {
        lock (lock_)
        {
            // What is counted while nobody is signed in waits for the next player.
            if (pid.Length > 0) counters_.EndBatch(Head);
            else if (HeartBeatStat.Count > 2) TWLogger.error("Stats", "Not Flushing stats. Pid not present.");
        }
        counters_.Save();
    }

    /// <summary>Moves the counters that were to be sent at once into the batches, which are sent later.</summary>
    private void KeepImmediateCounters()
    {
        while (immediateCounters_.Take() is { Length: > 0 } rows) counters_.AddGroup(rows[0].Head, string.Concat(rows.Select(row => row.Text)));
        counters_.Save();
    }

    /// <summary>Saves everything not sent yet, so that the next start can send it.</summary>
    public void SaveDiskQueueAndOpenStatsToDisk()
    {
        SaveCounters();
        KeepImmediateCounters();
        if (opens_.Take() is { Length: > 0 } lines)
            Log.Guard(() =>
            {
                Directory.CreateDirectory(folder_);
                lock (lock_) File.AppendAllText(Path.Combine(folder_, "open"), string.Concat(lines.Select(line => line.Text)));
            });
    }

    /// <summary>Sends the opens that earlier sessions left, and those that were put away in the background.</summary>
    private async Task SendOldOpens()
    {
        // A call that is still sending sends them all.
        if (!await sendingOldOpens_.WaitAsync(0)) return;
        try
        {
            // Under another name, so that lines which come meanwhile don't go with them.
            var (file, sending) = (Path.Combine(folder_, "open"), Path.Combine(folder_, "open_sending"));
            lock (lock_)
                if (File.Exists(file) && !File.Exists(sending)) File.Move(file, sending);
            if (!Directory.Exists(folder_)) return;
            foreach (var path in Directory.GetFiles(folder_, "open_*"))
                if (await BatchQueue.SendFile(path, HttpOpenStatsUtil.HttpPostOpenStats)) SafeFile.Delete(path);
        }
        catch (Exception exception) { TWLogger.LogException(exception); }
        finally { sendingOldOpens_.Release(); }
    }
}
