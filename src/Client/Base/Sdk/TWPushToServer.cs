using System.Globalization;
using Duzu;

namespace TW;

/// <summary>Something that a feature's server may learn some time later.</summary>
public interface IPushToServerEvents
{
    string serialize();
}

/// <summary>How a queue reaches its server.</summary>
public interface IPushToServerRequestHandler
{
    object CreateRequestBody(string data, string pid, string accessToken);
    /// <summary>True when the events needn't be sent again.</summary>
    Task<bool> SendAndReceiveResponse(object requestBody);
}

/// <summary>Times are seconds.</summary>
public sealed class PTSConfig
{
    /// <summary>Names the queue's folder.</summary>
    public string featureName = "default";
    public IPushToServerRequestHandler pTSReqHandler = null!;
    public float dispatchTimeToDisk = 15, dispatchTimeToServer = 60;
    public long maxAgeOfOldSessionFiles = 864000;
    public int maxOldSessionFiles = 5;
}

/// <summary>
/// A feature's events on their way to its server. They wait in batches, which are saved and sent by fives, as those of
/// <see cref="StatsController"/>; what is left when the game ends goes at its next start. Any thread may add.
/// </summary>
public sealed class TWPushToServer : IDisposable
{
    private sealed class PTSQueue
    {
        public readonly List<IPushToServerEvents> cQueue = [];
        public string? filePath;
        public string serializeQueue() => string.Concat(cQueue.Select(row => "|" + row.serialize()));
    }

    private const float MinDispatchTimeToDisk = 3, MinDispatchTimeToServer = 30;
    private static readonly List<TWPushToServer> all_ = [];

    private readonly Lock lock_ = new();
    /// <summary>Held while files change; nobody who adds an event waits for it.</summary>
    private readonly Lock filesLock_ = new();
    private readonly SortedDictionary<int, PTSQueue> dictOfPTSQueues = new() { [0] = new() };
    private readonly PTSConfig cfg_;
    private readonly PTSFileHandler pTSFileHandler;
    private readonly System.Threading.Timer dispatchTimerToDisk, dispatchTimer;
    private readonly SemaphoreSlim sending_ = new(1);
    private int highestKeyofPTS;

    public TWPushToServer(PTSConfig cfg)
    {
        cfg.dispatchTimeToDisk = Math.Max(cfg.dispatchTimeToDisk, MinDispatchTimeToDisk);
        cfg.dispatchTimeToServer = Math.Max(cfg.dispatchTimeToServer, MinDispatchTimeToServer);
        cfg_ = cfg;
        pTSFileHandler = new(cfg);
        OldSessions = Task.Run(() => pTSFileHandler.SendOldSessions());
        dispatchTimerToDisk = new(_ => OnTimerEventForSavingToDisk());
        dispatchTimer = new(_ => _ = TryFlushToServer());
        EnableTimers(true);
        lock (all_) all_.Add(this);
    }

    internal Task OldSessions { get; }

    public void AppendToQueue(IPushToServerEvents row)
    {
        lock (lock_) dictOfPTSQueues[highestKeyofPTS].cQueue.Add(row);
    }

    /// <summary>The queues rest in the background, where the game may end at any time: all that waits is saved before.</summary>
    public static void EnableAllPTSTimers(bool isAppInForeground)
    {
        TWPushToServer[] all;
        lock (all_) all = [.. all_];
        foreach (var queue in all)
        {
            queue.EnableTimers(isAppInForeground);
            if (!isAppInForeground) queue.OnTimerEventForSavingToDisk();
        }
    }

    private void EnableTimers(bool enabled)
    {
        void Set(System.Threading.Timer timer, float seconds)
        {
            var period = enabled ? TimeSpan.FromSeconds(seconds) : Timeout.InfiniteTimeSpan;
            timer.Change(period, period);
        }
        Set(dispatchTimerToDisk, cfg_.dispatchTimeToDisk);
        Set(dispatchTimer, cfg_.dispatchTimeToServer);
    }

    internal void OnTimerEventForSavingToDisk()
    {
        lock (lock_) dictOfPTSQueues[++highestKeyofPTS] = new();
        lock (filesLock_)
        {
            KeyValuePair<int, PTSQueue>[] unsaved;
            lock (lock_) unsaved = [.. dictOfPTSQueues.Where(batch => batch.Key < highestKeyofPTS && batch.Value.filePath == null)];
            foreach (var (key, batch) in unsaved) batch.filePath = pTSFileHandler.FlushToDisk(batch.serializeQueue(), key);
        }
    }

    internal async Task TryFlushToServer()
    {
        if (!await sending_.WaitAsync(0)) return;
        try
        {
            KeyValuePair<int, PTSQueue>[] closed;
            lock (lock_) closed = [.. dictOfPTSQueues.Where(batch =>
                batch.Key / StatsController.BatchesInGroup < highestKeyofPTS / StatsController.BatchesInGroup)];
            var body = string.Concat(closed.Select(batch => batch.Value.serializeQueue()));
            if (body.Length > 0 && !await pTSFileHandler.HttpPostAsync(body)) return;
            lock (filesLock_)
            {
                lock (lock_) foreach (var (key, _) in closed) dictOfPTSQueues.Remove(key);
                foreach (var path in closed.Select(batch => batch.Value.filePath).OfType<string>().Distinct()) SafeFile.Delete(path);
            }
        }
        catch (Exception exception) { TWLogger.LogException(exception); }
        finally { sending_.Release(); }
    }

    public void Dispose()
    {
        lock (all_) all_.Remove(this);
        dispatchTimerToDisk.Dispose();
        dispatchTimer.Dispose();
    }
}

/// <summary>The batches on disk: a file for each five of a session.</summary>
internal sealed class PTSFileHandler(PTSConfig cfg)
{
    private const string Part = "pts";
    private readonly string fileDirPath = AppFolder.Inside(cfg.featureName + "PTSDir");
    private readonly long session_id = Utils.SecondsNow();

    /// <summary>Where the batch was saved; null when that failed.</summary>
    public string? FlushToDisk(string serializedPTSEvent, int listIndex)
    {
        var path = Path.Combine(fileDirPath, string.Create(CultureInfo.InvariantCulture, $"{session_id}_{Part}_{listIndex / StatsController.BatchesInGroup}"));
        if (serializedPTSEvent.Length == 0) return path;
        try
        {
            Directory.CreateDirectory(fileDirPath);
            File.AppendAllText(path, serializedPTSEvent);
            return path;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            TWLogger.error("PTS", exception);
            return null;
        }
    }

    public async Task<bool> HttpPostAsync(string serializedPTSEvent)
    {
        try { return await cfg.pTSReqHandler.SendAndReceiveResponse(cfg.pTSReqHandler.CreateRequestBody(serializedPTSEvent, "", "")); }
        catch (Exception exception)
        {
            TWLogger.error("PTS", exception);
            return false;
        }
    }

    /// <summary>The newest are sent; older ones, and those that are out of date, are dropped.</summary>
    public async Task SendOldSessions()
    {
        if (!Directory.Exists(fileDirPath)) return;
        var sessions = Directory.GetFiles(fileDirPath).Select(path => (Path: path, Parts: Path.GetFileName(path).Split('_')))
            .Where(file => file.Parts is [_, Part, _] && long.TryParse(file.Parts[0], CultureInfo.InvariantCulture, out var time) && time != session_id)
            .GroupBy(file => long.Parse(file.Parts[0], CultureInfo.InvariantCulture), file => file.Path).OrderByDescending(session => session.Key).ToArray();
        for (var i = 0; i < sessions.Length; i++)
            foreach (var path in sessions[i])
                if (i > cfg.maxOldSessionFiles || session_id - sessions[i].Key > cfg.maxAgeOfOldSessionFiles) SafeFile.Delete(path);
                else await UploadData(path);
    }

    private async Task UploadData(string path)
    {
        try
        {
            var text = await File.ReadAllTextAsync(path);
            if (text.Length == 0 || await HttpPostAsync(text)) SafeFile.Delete(path);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException) { TWLogger.error("PTS", exception); }
    }
}
