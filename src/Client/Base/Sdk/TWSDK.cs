/*
 * Keeps one component alive across scenes as the link between the process and the main thread.
 * Init creates it, then sets up logging and starts the engagement queue; Instance throws until
 * that has happened. Statistics start separately in InitTWStat, which needs the player's ids.
 * EnqueueOnMainThread fills a shared queue that OnFrame empties in order, while OnPaused and
 * OnQuit save what was counted and switch the sending timers.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Runtime.InteropServices;
using Duzu;

namespace TW;

/// <summary>
/// The in-house SDK: brings work of other threads to the main thread, a bounded part of it each frame, and starts logging,
/// reporting and statistics.
/// </summary>
public sealed partial class TWSDK : Component
{
    private const int MostInFrame = 101, ManyWaiting = 60;
    private static readonly ConcurrentQueue<Action?> _executionQueue = new();
    private static TWSDK? _instance;

    /// <summary>The SDK, after <see cref="Init"/>.</summary>
    public static TWSDK Instance => _instance.OrNull() ?? throw new TWException("Please Initialize TWSDK");
    public static StatsController? StatsInstance => StatsController.GetInstance();

    public static void Init()
    {
        // Makes repeated calls harmless, so getters such as LNInstance can call Init each time.
        if (_instance.Exists()) return;
        _instance = new SceneObject(nameof(TWSDK)).AddComponent<TWSDK>();
        _instance.Object.SurviveSceneChanges();
        if (StoredSettings.Current.GetInt("TW_First_Launch") == 0) StoredSettings.Current.SetInt("TW_First_Launch", 1);
        try
        {
            var config = ConfigFile.getInstance();
            config.Value("TWSDK", "game_id");
            // A level that isn't a whole number makes Parse throw, and callers get a TWException
            // with the cause inside.
            TWLogger.Init(int.Parse(config.Value("TWLogger", "level"), CultureInfo.InvariantCulture));
        }
        catch (Exception exception) { throw new TWException("Exception at TWSDKDelegate Init", exception); }
        TWLogger.InitReporting();
        // Sends what earlier sessions left, also when nothing new comes.
        TWUserEngagmentMgr.GetInstance();
    }

    /// <summary>Starts the statistics once; more calls give the same controller.</summary>
    public static StatsController InitTWStat(string duid, string pid)
    {
        if (StatsInstance is { } running) return running;
        var config = ConfigFile.getInstance();
        // Reads an interval with a fallback: an entry of "abc" can't be parsed, so FlushToDisk
        // would stay at 15 seconds.
        float Seconds(string entry, float otherwise) =>
            float.TryParse(config.Value("TW_Stats", entry, $"{otherwise}"), CultureInfo.InvariantCulture, out var seconds) ? seconds : otherwise;
        var statistics = StatsController.GetSharedController(pid, duid, config.Value("TWSDK", "game_id"), Seconds("FlushToDisk", 15),
            Seconds("FlushStatsToServer", 60));
        statistics.SetClientVersion(GetAppVersion().ToString(CultureInfo.InvariantCulture));
        statistics.SetOsVersion(RuntimeInformation.OSDescription);
        statistics.SetModel($"{RuntimeInformation.OSArchitecture}");
        statistics.SetOs(Duzu.Utils.GetInstallOs());
        statistics.SetCountry(CountriesConfiguration.Shipped.GetCountryById(Duzu.Utils.GetDeviceCountryCode()).name);
        // The stored flag is 0 until the first start has been counted, so newAppOpen is counted
        // once for as long as these settings last.
        if (StoredSettings.Current.GetInt("firstOpen") == 0)
        {
            statistics.Open("newAppOpen", 1);
            StoredSettings.Current.SetInt("firstOpen", 1);
        }
        return statistics;
    }

    /// <summary>Saves what was counted: the game ends or goes to the background.</summary>
    public static void HandleAppkillAndBackgroundEvents() => StatsInstance?.OnAppKillOrBackgroundCallback();

    protected override void OnPaused(bool paused)
    {
        // Only going to the background saves; coming back just restarts the timers, each with a
        // full period for the push queues.
        if (paused) HandleAppkillAndBackgroundEvents();
        StatsInstance?.EnableStatsTimers(!paused);
        TWPushToServer.EnableAllPTSTimers(!paused);
    }

    /// <summary>
    /// Stops the timers before the last save of the statistics. The push queues need no save of
    /// their own here, because EnableAllPTSTimers(false) also writes them to disk.
    /// </summary>
    protected override void OnQuit()
    {
        TWLogger.info("Base", "TWSDK closed");
        StatsInstance?.EnableStatsTimers(false);
        TWPushToServer.EnableAllPTSTimers(false);
        HandleAppkillAndBackgroundEvents();
    }

    /// <summary>Runs an action on the main thread; any thread may ask for it.</summary>
    public void EnqueueOnMainThread(Action? action)
    {
        _executionQueue.Enqueue(action);
        // Counts after adding, so the warning starts with 61 actions waiting and repeats for each
        // one added above that. The action stays queued either way.
        if (_executionQueue.Count > ManyWaiting) Warn("HighMessages");
    }

    protected override void OnFrame()
    {
        for (var i = 0; i < MostInFrame; i++)
        {
            // An empty queue ends the work of this frame, so the lines after the loop are reached
            // only when 101 actions were taken. What is left waits for the next frame. An action
            // queued by another one can still run in the same frame, within that limit.
            if (!_executionQueue.TryDequeue(out var action)) return;
            Log.Tell(action);
        }
        TWLogger.error("Base", "The main-thread dispatcher overflowed");
        Warn("Overflow");
    }

    /// <summary>
    /// Sends the queue's present length as the counter's value, which shows how far the work has
    /// piled up.
    /// </summary>
    private static void Warn(string what) => StatsController.CountV2("debug", _executionQueue.Count, "TWSDK.warn.EnqueueOnMainThread." + what);

    /// <summary>
    /// The version must be a plain number: "1.25" gives 1.25 in whatever language the machine runs,
    /// while "1.2.3" can't be parsed and throws.
    /// </summary>
    public static double GetAppVersion()
    {
        try { return double.Parse(ConfigFile.getInstance().Value("TWSDK", "AppVersion"), CultureInfo.InvariantCulture); }
        catch (Exception exception) { throw new TWException("Exception occured in getting the app version: ", exception); }
    }

    /// <summary>
    /// Escapes what would split an address: "a&amp;b" becomes "a%26b", so a subject can't run into
    /// the body of the mail.
    /// </summary>
    public static string cleanUrlString(string text) => Uri.EscapeDataString(text);

    public static void OpenGmailWithContact(string email, string subject, string body) =>
        OpenURLWithOptions.Open($"mailto:{email}?subject={cleanUrlString(subject)}&body={cleanUrlString(body)}");

    /// <summary>The pairs of "a=1&amp;b=2"; what isn't a pair is reported and passed over. Null for an empty text.</summary>
    public Dictionary<string, string>? ParseURIString(string? text)
    {
        if (string.IsNullOrEmpty(text)) return null;
        var pairs = new Dictionary<string, string>();
        foreach (var part in text.Split('&'))
        {
            // Exactly one equals sign is needed: "a=" gives an empty value, but "a" has one piece
            // and "a=b=c" three, so both are skipped. For a repeated key the last value wins, and
            // values stay escaped as they came.
            if (part.Split('=') is [var key, var value]) pairs[key] = value;
            else TWLogger.error("Base", $"Error parsing string, incorrect key value count {part.Split('=').Length}, with parameter \"{part}\"");
        }
        return pairs;
    }
}
