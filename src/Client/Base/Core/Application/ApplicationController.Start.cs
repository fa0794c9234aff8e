/*
 * Prepares a session and does the work that goes on beside it. StartUp resets the clocks, loads
 * the cache and configurations, and then starts statistics, SDKs and controllers; an exception on
 * the way is logged and reported through ReportFailure. Because it can run several times in one
 * process, its timers are guarded by a flag. Settings are written by SaveNow, which the timer
 * reaches through a background task and OnQuit calls directly.
 */
namespace Duzu;

public sealed partial class ApplicationController
{
    private const float SaveInterval = 5, NotificationPermissionDelay = .1f;
    /// <summary>
    /// Set by the first StartUp and not cleared here, so that later ones don't schedule the two
    /// timers again.
    /// </summary>
    private bool applicationControlInstantiated;

    /// <summary>Prepares the session each time the loading scene is made: when the game starts, after a reload and after a logout.</summary>
    public void StartUp()
    {
        // An exception skips all the steps after it, yet doesn't reach the caller.
        try
        {
            appStartTime_ = Utils.SecondsNow();
            (isAppInForground_, isOverdue_) = (true, false);
            // One reading in milliseconds serves all three, unlike appStartTime_, which is in
            // seconds. TimeSinceResume divides by 1000, so 12,500 ms give 12.
            forgroundTime_ = lastFrame_ = lastBackgroundTime_ = Utils.MillisecondsNow();
            // Comes first because the steps below read DuzuCache: versions, the first-launch flag,
            // ids and the statistics switches.
            DuzuCache.Init();
            var configurations = ConfigurationController.Instance;
            configurations.PreloadConfigurations();
            if (!applicationControlInstantiated)
            {
                applicationControlInstantiated = true;
                Schedule(SaveSettings, SaveInterval, SaveInterval);
                Schedule(CountNotificationPermission, NotificationPermissionDelay);
            }
            StartStatistics();
            // Version "12" is counted as "dc2_12_nf" if it was packed with the game, otherwise as
            // "dc2_12_f".
            CountConfiguration("dc2", configurations.IsPackedConfigUpdated(ConfigType.DICECONFIG), DuzuCache.CurrentDiceConfigurationVersion.Value);
            CountConfiguration("fc2", configurations.IsPackedConfigUpdated(ConfigType.FRAMECONFIG), DuzuCache.CurrentFrameConfigurationVersion.Value);
            if (!DuzuCache.IsAppFirstLaunchAfterInstall) InitRemainingSDKsWhichWereNotLoadedInApplicationController();
            else
            {
                // Keeps the answer for this process, since the cached flag is cleared on the next
                // line.
                isFirstLaunch = true;
                DuzuCache.IsAppFirstLaunchAfterInstall = false;
            }
            // Only the access to Instance matters here; the values are dropped.
            _ = tokkara.OnDemandRender.FrameRateController.Instance;
            _ = NetworkController.Instance;
            DuzuDZeroStatsController.LogEvent("visit", "app_launch", $"{Application.MemorySize}", DZeroStatEvent.AppLaunch);
        }
        catch (Exception exception)
        {
            TWLogger.LogException(exception);
            DuzuDZeroStatsController.LogEvent("visit", "app_launch_exception", "", DZeroStatEvent.AppLaunchException);
            ReportFailure($"{exception.StackTrace}", "loading_exception1", "exception_debug1");
        }
    }

    /// <summary>Tells the server about a start that went wrong.</summary>
    internal static void ReportFailure(string mismatchType, string simulatedInfo, string recivedInfo, string extraInfo = "", string instance = "-1")
    {
        // Without consent nothing is sent, not even the report of a failed start.
        if (ConsentManagementController.HasDeclined) return;
        NetworkController.Instance.PostRequestAsync<EmptyResponse>(ConstantsDuzu.serverAddress + "/user/unity_logmismatch", new()
        {
            ["access_token"] = DuzuCache.AccessToken is { Length: > 0 } token ? token : "probe_vessel",
            ["pid"] = DuzuCache.Pid is { Length: > 0 } pid ? pid : "12345",
            ["duid"] = DuzuCache.Duid,
            ["client_version"] = $"{DuzuCache.ClientVersion}",
            ["mismatchType"] = mismatchType,
            ["installOS"] = Utils.GetInstallOs(),
            ["InstanceId"] = instance,
            ["simulatedInfo"] = simulatedInfo,
            ["recivedInfo"] = recivedInfo,
            ["extraInfo"] = extraInfo,
        });
    }

    /// <summary>Counts whether the version in use came with the game or was downloaded.</summary>
    private static void CountConfiguration(string name, bool isPacked, string version) =>
        TW.StatsController.OpenV2($"{name}_{version}{(isPacked ? "_nf" : "_f")}", 1);

    private static void StartStatistics()
    {
        // Settled before the first count below. With only blockOpenStats set, for example, the
        // option is BLOCK_OPEN, and count statistics stay allowed.
        TW.StatsController.option = (DuzuCache.blockOpenStats, DuzuCache.blockCountStats) switch
        {
            (true, true) => TW.StatsController.SEND_OPTION.BLOCK_ALL,
            (true, false) => TW.StatsController.SEND_OPTION.BLOCK_OPEN,
            (false, true) => TW.StatsController.SEND_OPTION.BLOCK_COUNT,
            _ => TW.StatsController.SEND_OPTION.ALLOW_ALL,
        };
        // Pid is empty until a player is known, and then no user id is set.
        if (DuzuCache.Pid != "") TWLogger.SetUserId(DuzuCache.Pid);
        var statistics = TW.TWSDK.InitTWStat(DuzuCache.Duid, DuzuCache.Pid);
        // Needs the base configuration, so StartUp preloads configurations before it calls this
        // method.
        statistics.SetServerUrl(ConfigurationController.Instance.BaseConfiguration.StatsServerAddress + "/stats/s");
        TW.TWSDK.Init();
        _ = _TWSDK.TWSDKController.Instance;
        TW.StatsController.SetLocaleV2(Utils.GetDeviceLocale());
        TW.StatsController.SetLanguageV2($"{DuzuCache.Language}");
        TW.StatsController.CountV2("app_open", 1, "others");
        TW.StatsController.OpenV2("open", 1, ignoreOptions: true);
        TW.StatsController.OpenV2("network", (int)Network.Reachability);
        TWLogger.SetCustomKey("session_id", statistics.GetSessoinId());
        DuzuDZeroStatsController.LogEvent("visit", "app_init", $"{Application.MemorySize}", DZeroStatEvent.AppInit);
    }

    // A desktop lets every program notify; the player's own switch is in the settings.
    private static void CountNotificationPermission() => TW.StatsController.CountV2("debug", 1, "notif_permission", "Granted", "user_load");

    /// <summary>
    /// Writes on a pool thread, so the timer's caller doesn't wait. The task isn't observed: an
    /// exception in SaveNow won't surface here.
    /// </summary>
    private static void SaveSettings() => Task.Run(SaveNow);

    private static void SaveNow()
    {
        Secrets.KeepKey();
        StoredSettings.Current.Flush();
    }

    protected override void Initialize() => Follow(Application.LowMemory, OnLowMemory);

    private static void OnLowMemory()
    {
        TWLogger.Log("ApplicationController Low memory alert ");
        TW.StatsController.CountV2("debug", 1, "mem_pressure");
    }

    protected override void OnQuit()
    {
        TWLogger.Log("Application quitting");
        // The next start shows the player by what is stored here, until the server has answered.
        if (SessionController.Instance.HasPlayer) UserController.Instance.UpdatePersistantUserInfo();
        // Called directly, not through SaveSettings, because a pool thread doesn't keep a quitting
        // process alive. It comes last so that the flush includes the user info stored just
        // before.
        SaveNow();
    }
}
