using Duzu;

namespace TW;

/// <summary>An event that may be sent to a feature's server some time later.</summary>
public interface IPushToServerEvents
{
    string serialize();
}

/// <summary>How a queue reaches its server.</summary>
public interface IPushToServerRequestHandler
{
    object CreateRequestBody(string data, string pid, string accessToken);
    /// <summary>Sends events; true when they needn't be sent again.</summary>
    Task<bool> SendAndReceiveResponse(object requestBody);
}

/// <summary>How a queue sends its events. Times are seconds.</summary>
public sealed class PTSConfig
{
    /// <summary>Names the queue's folder.</summary>
    public string featureName = "default";
    public IPushToServerRequestHandler pTSReqHandler = null!;
    public float dispatchTimeToDisk = 15, dispatchTimeToServer = 60;
    public long maxAgeOfOldSessionFiles = 864000;
    public int maxOldSessionFiles = 5;
}

/// <summary>A feature's events on their way to its server. Any thread may add.</summary>
public sealed class TWPushToServer : IDisposable
{
    private const float MinDispatchTimeToDisk = 3, MinDispatchTimeToServer = 30;
    private static readonly List<TWPushToServer> all_ = [];

    private readonly PTSConfig cfg_;
    private readonly BatchQueue events_;
    private readonly System.Threading.Timer dispatchTimerToDisk, dispatchTimer;

    public TWPushToServer(PTSConfig cfg)
    {
        cfg.dispatchTimeToDisk = Math.Max(cfg.dispatchTimeToDisk, MinDispatchTimeToDisk);
        cfg.dispatchTimeToServer = Math.Max(cfg.dispatchTimeToServer, MinDispatchTimeToServer);
        cfg_ = cfg;
        events_ = new(AppFolder.Inside(cfg.featureName + "PTSDir"), $"{Utils.SecondsNow()}_pts",
            text => cfg.pTSReqHandler.SendAndReceiveResponse(cfg.pTSReqHandler.CreateRequestBody(text, "", "")),
            cfg.maxOldSessionFiles, cfg.maxAgeOfOldSessionFiles);
        dispatchTimerToDisk = new(_ => OnTimerEventForSavingToDisk());
        dispatchTimer = new(_ => _ = TryFlushToServer());
        EnableTimers(true);
        lock (all_) all_.Add(this);
        Task.Run(TryFlushToServer);
    }

    public void AppendToQueue(IPushToServerEvents row) => events_.Add("|" + row.serialize());

    /// <summary>Stops the timers of all queues while the game is in the background. What waits is saved first: the game may end there at any time.</summary>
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
        events_.EndBatch();
        events_.Save();
    }

    internal Task TryFlushToServer() => events_.Send();

    public void Dispose()
    {
        lock (all_) all_.Remove(this);
        dispatchTimerToDisk.Dispose();
        dispatchTimer.Dispose();
    }
}
