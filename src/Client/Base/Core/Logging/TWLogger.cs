namespace Duzu;

/// <summary>
/// The one way the client logs, from any thread. Everything also goes to "client.log", from the first line on;
/// crash reports and analytics begin with <see cref="InitReporting"/>.
/// </summary>
public static class TWLogger
{
    public enum Level { Debug, Info, Warn, Error, Fatal }

    /// <summary>One value of an analytics event: a text or a number.</summary>
    public sealed record Parameter(string Name, object Value);

    private static readonly Lock lock_ = new();
    private static readonly Queue<Action> callHistory = new();
    private static readonly CrashReports reporter_ = new();
    private static LogBase? context;
    private static bool crashCollectionEnabled;
    private static volatile bool isReporterInitialised;
    private static volatile bool isCrashLogEnabled = true;

    internal static LogFile File { get; } = new("client.log");
    public static Level LogLevel { get; private set; }

    public static void Log(string message)
    {
        File.Write(message);
        if (isReporterInitialised && isCrashLogEnabled) reporter_.Log(message);
    }

    public static void LogException(Exception exception, bool allowscreenshot = false, IDictionary<string, string>? otherData = null)
    {
        if (Engine.Log.Note(exception)) Record(exception);
    }

    /// <summary>Writes an exception to the log and, where crashes are collected, to the crash reports.</summary>
    internal static void Record(Exception exception)
    {
        File.Write($"EXCEPTION {exception}");
        if (isReporterInitialised && reporter_.CollectsCrashes) reporter_.Record(exception);
    }

    public static void LogException(string message, bool allowscreenshot = false, IDictionary<string, string>? otherData = null)
    {
        if (!Engine.Log.Note(new InvalidOperationException(message))) return;
        File.Write($"EXCEPTION {message}");
        if (isReporterInitialised && crashCollectionEnabled) reporter_.Record(new Exception(message));
    }

    public static void SetUserId(string pid) => Report(() => reporter_.UserId = pid);
    public static void SetCustomKey(string key, string value, bool permanent = false) => Report(() => reporter_.SetKey(key, value));

    public static void SetCrashLogsEnabled(bool enabled)
    {
        SetCustomKey("logs_enabled", enabled ? "true" : "false");
        isCrashLogEnabled = enabled;
    }

    public static void InitCrashCollection(bool enabled)
    {
        if (enabled == crashCollectionEnabled || !isReporterInitialised) return;
        crashCollectionEnabled = reporter_.CollectsCrashes = enabled;
    }

    /// <summary>Starts the reporter; what was asked of it before then follows in the same order.</summary>
    public static void InitReporting()
    {
        lock (lock_)
        {
            isReporterInitialised = true;
            InitCrashCollection(true);
            Log("Reporting is initialised");
            FlushQueue();
        }
    }

    public static void FlushQueue()
    {
        lock (lock_)
        {
            info("Logger", $"Flushing the queue of size : {callHistory.Count}");
            while (callHistory.TryDequeue(out var call)) call();
            info("Logger", "All queue action completed");
        }
    }

    /// <summary>Reports an event for analytics, but only of players who have agreed to that.</summary>
    public static void LogAnalyticsEvent(string name, params Parameter[] parameters)
    {
        if (DuzuCache.CmpConsentAcceptStatusCode != ConsentGrantStatus.Accepted) return;
        Report(() =>
        {
            reporter_.Event(name, parameters);
            // The server learns what is done, not by whom.
            TW.TWUserEngagmentMgr.GetInstance()
                .SendEvent(name, parameters.Where(p => p.Name is not ("pid" or "userid")).ToDictionary(p => p.Name, p => p.Value));
        });
    }
    public static void LogAnalyticsEvent(string name, string parameterName, string value) => LogAnalyticsEvent(name, new Parameter(parameterName, value));
    public static void LogAnalyticsEvent(string name, string parameterName, int value) => LogAnalyticsEvent(name, new Parameter(parameterName, value));

    private static void Report(Action call)
    {
        lock (lock_)
        {
            if (!isReporterInitialised)
            {
                info("Logger", "The reporter is not initialised yet; the action is queued");
                callHistory.Enqueue(call);
                return;
            }
        }
        call();
    }

    public static void Init(int level)
    {
        context = new FileLogger();
        LogLevel = (Level)level;
    }
    public static void info(string module, object? message, params object[] args) => context?._Info(module, message);
    public static void warn(string module, object? message, params object[] args) => context?._Warn(module, message);
    public static void error(string module, object? message, params object[] args) => context?._Error(module, message);
    public static void fatal(string module, object? message, params object[] args) => context?._Fatal(module, message);

    /// <summary>Forgets the reporter, as if the process had just started; for tests.</summary>
    internal static void Forget()
    {
        context = null;
        isReporterInitialised = crashCollectionEnabled = reporter_.CollectsCrashes = false;
        isCrashLogEnabled = true;
        callHistory.Clear();
        TW.TWUserEngagmentMgr.Forget();
        File.Close();
        reporter_.Close();
    }
}
