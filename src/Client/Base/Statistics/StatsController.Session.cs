/*
 * Holds who is counted and in which session, and drives the saving and sending of the counters.
 * The constructor names the session, builds the batch queue on that name and starts two timers:
 * one saves rows to disk and sends the immediate ones, the other sends full groups and what
 * earlier sessions left. setPid closes the current group, because a group carries the one head it
 * began with. The pid and the batches change together under lock_, which the saving timer takes
 * too.
 */
using Duzu;

namespace TW;

public sealed partial class StatsController
{
    private static string Locale = "", Language = "";

    private string pid, duid;
    private string os = "", osVersion = "", model = "", language = "", locale = "", networkState = "", carrier = "", country = "", city = "", isp = "",
        clientVersion = "", sessionId = "";
    private readonly System.Threading.Timer dispatchTimerToDisk, dispatchTimer;
    private readonly TimeSpan diskPeriod_, serverPeriod_;

    private StatsController(string pid, string duid, string gameId, float dispatchTimeToDisk, float dispatchTimeToServer)
    {
        (this.pid, this.duid, this.gameId) = (pid, duid, gameId);
        // The queue reads the part before the first underscore as the session's time, to tell the
        // age of files. Dropping two digits turns 1712345678 into 12345678, which fits its range
        // of 100,000,000 seconds.
        SetSessoinId($"{Utils.SecondsNow().ToString()[2..]}_{Random.Shared.Next(10000, 99999)}");
        if (Locale.Length > 0) SetLocale(Locale);
        if (Language.Length > 0) SetLanguage(Language);
        DoOnDestroy = SaveDiskQueueAndOpenStatsToDisk;
        // Needs sessionId, which is fixed in the file names from here on. Without settings, the
        // limits are 5 old sessions and 864000 seconds, which is ten days.
        counters_ = new(folder_, sessionId + "_counter", HttpCounterStatsUtil.HttpPostCounterStatsAsync, (int)Setting("MaxOldSessionCount", 5),
            Setting("MaxAgeForOldSessionFiles", 864000));
        diskPeriod_ = TimeSpan.FromSeconds(Math.Max(3, dispatchTimeToDisk));
        serverPeriod_ = TimeSpan.FromSeconds(Math.Max(30, dispatchTimeToServer));
        // Created without a due time, so neither timer fires until EnableStatsTimers sets the
        // periods, when all that the callbacks use is there.
        dispatchTimerToDisk = new(_ => _ = OnTimerEventForSavingToDisk());
        dispatchTimer = new(_ => _ = OnTimerEventToDipatchStatsToServer());
        EnableStatsTimers(true);
    }

    public string gameId { get; }

    private static long Setting(string entry, long otherwise) =>
        long.TryParse(ConfigFile.getInstance().Value("TW_Stats", entry, ""), out var value) ? value : otherwise;

    /// <summary>Counts for another player from now on: the rows of the one before go out under their own id, and soon.</summary>
    public void setPid(string pid)
    {
        TWLogger.SetUserId(pid);
        lock (lock_)
        {
            if (this.pid == pid) return;
            // What was counted while nobody was signed in belongs to whoever is next.
            if (this.pid.Length == 0) this.pid = pid;
            // With batch 7 open, the rows join group 1 and EndGroup jumps to batch 10. Group 1 is
            // then full and can be sent, and the next player's rows begin group 2 with a new head.
            counters_.EndBatch(Head);
            counters_.EndGroup();
            this.pid = pid;
        }
        Task.Run(counters_.Send);
    }

    public static void SetLocaleV2(string locale)
    {
        // Before there is a controller the value waits in the static field, from which the
        // constructor takes it.
        if (m_controller is { } controller) controller.SetLocale(locale);
        else Locale = GlobalVariables.Sanitize(locale);
    }

    public static void SetLanguageV2(string language)
    {
        if (m_controller is { } controller) controller.SetLanguage(language);
        else Language = GlobalVariables.Sanitize(language);
    }

    public void SetLocale(string value) => locale = GlobalVariables.Sanitize(value);
    public void SetLanguage(string value) => language = GlobalVariables.Sanitize(value);
    public void SetModel(string value) => model = GlobalVariables.Sanitize(value);
    public void SetOsVersion(string value) => osVersion = GlobalVariables.Sanitize(value);
    /// <summary>
    /// Part of Head, so a change shows only in groups begun afterwards.
    /// </summary>
    public void SetOs(string value) => os = GlobalVariables.Sanitize(value);
    public void SetClientVersion(string value) => clientVersion = value;
    public void SetCountry(string value) => country = value;

    public void SetServerUrl(string value)
    {
        GlobalVariables.STATS_SERVER_URL = value;
        Task.Run(OnTimerEventToDipatchStatsToServer);
    }

    public void SetSessoinId(string value)
    {
        sessionId = value;
        TWLogger.SetCustomKey("sessionId", value);
    }

    public string GetSessoinId() => sessionId;
    public string GetCountry() => country;
    public string GetCity() => city;
    public string GetIsp() => isp;
    public string GetClientVersion() => clientVersion;

    /// <summary>Lets the timers rest while the game is in the background.</summary>
    public void EnableStatsTimers(bool isAppInForeground)
    {
        // An infinite due time stops a timer without disposing it. Coming back to the foreground
        // starts a whole period anew.
        var never = Timeout.InfiniteTimeSpan;
        dispatchTimerToDisk.Change(isAppInForeground ? diskPeriod_ : never, isAppInForeground ? diskPeriod_ : never);
        dispatchTimer.Change(isAppInForeground ? serverPeriod_ : never, isAppInForeground ? serverPeriod_ : never);
    }

    /// <summary>What is done when the game ends or goes to the background; rows are saved unless told otherwise.</summary>
    private Action? DoOnDestroy;
    public void OnAppKillOrBackgroundCallback() => DoOnDestroy?.Invoke();

    public void ReleaseReference()
    {
        // Cleared only if it's still this one, so that a late release doesn't drop a successor.
        // Rows aren't saved here; that is left to OnAppKillOrBackgroundCallback.
        lock (cacheLock_)
            if (m_controller == this) m_controller = null;
        dispatchTimerToDisk.Dispose();
        dispatchTimer.Dispose();
    }
}
