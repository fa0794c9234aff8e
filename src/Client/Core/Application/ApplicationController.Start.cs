/*
 * Prepares settings, login and statistics when the loading scene is made, and writes the stored
 * settings out at intervals and on quitting. StartUp can run many times in one process, so
 * applicationControlInstantiated separates what may happen once from what each session repeats.
 * StartStatistics then chooses which statistics are held back before it sends the opening events.
 */
namespace Duzu;

public sealed partial class ApplicationController
{
    private const float SaveInterval = 5;
    private bool applicationControlInstantiated;

    /// <summary>Every time the loading scene is made: when the game starts, after a reload and after a logout.</summary>
    public void StartUp()
    {
        try
        {
            appStartTime_ = Utils.SecondsNow();
            isAppInForground_ = true;
            forgroundTime_ = Utils.MillisecondsNow();
            // Comes before the reads of DuzuCache below: the blocking flags, the player's id and
            // the mark of a first launch.
            DuzuCache.Init();
            // A second pass through this block would subscribe OnLowMemory twice and add another
            // flush timer.
            if (!applicationControlInstantiated)
            {
                applicationControlInstantiated = true;
                Application.LowMemory += OnLowMemory;
                Schedule(StoredSettings.Current.Flush, SaveInterval, SaveInterval);
                LoginController.Instance.Setup();
            }
            StartStatistics();
            // The stored mark is cleared at once, while isFirstLaunch keeps the answer in memory.
            // A reload in the same run therefore doesn't enter here again, yet still finds
            // isFirstLaunch true.
            if (DuzuCache.IsAppFirstLaunchAfterInstall)
            {
                isFirstLaunch = true;
                DuzuCache.IsAppFirstLaunchAfterInstall = false;
            }
            _ = tokkara.OnDemandRender.FrameRateController.Instance;
        }
        catch (Exception exception) { TWLogger.LogException(exception); }
    }

    private static void StartStatistics()
    {
        // Set before Init and the first events, so that the player's choice covers them. With open
        // statistics blocked and counts not, the result is BLOCK_OPEN.
        TW.StatsController.option = (DuzuCache.blockOpenStats, DuzuCache.blockCountStats) switch
        {
            (true, true) => TW.StatsController.SEND_OPTION.BLOCK_ALL,
            (true, false) => TW.StatsController.SEND_OPTION.BLOCK_OPEN,
            (false, true) => TW.StatsController.SEND_OPTION.BLOCK_COUNT,
            _ => TW.StatsController.SEND_OPTION.ALLOW_ALL,
        };
        if (DuzuCache.Pid != "") TWLogger.SetUserId(DuzuCache.Pid);
        TW.TWSDK.Init();
        TW.StatsController.CountV2("app_open", 1, "others");
        TW.StatsController.OpenV2("open", 1, ignoreOptions: true);
        TW.StatsController.OpenV2("network", (int)Network.Reachability);
    }

    private static void OnLowMemory()
    {
        TWLogger.Log("ApplicationController Low memory alert ");
        TW.StatsController.CountV2("debug", 1, "mem_pressure");
    }

    protected override void OnQuit()
    {
        TWLogger.Log("Application quitting");
        // Catches what changed since the last timed flush, up to SaveInterval seconds ago.
        StoredSettings.Current.Flush();
    }

    protected override void OnDestroyed()
    {
        // Application.LowMemory outlives this controller. Removing a handler that was never added
        // does nothing, so this also holds when StartUp didn't run.
        Application.LowMemory -= OnLowMemory;
        base.OnDestroyed();
    }
}
