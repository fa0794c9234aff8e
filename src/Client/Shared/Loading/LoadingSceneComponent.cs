/*
 * Starts the application and the login when the loading scene opens, and again on each return to
 * it. OnCreated notes the time and starts the application; OnStarted then prepares the theme,
 * starts the features, hands over to LoginController and fills in the texts. Static flags outlive
 * the scene and tell the first load from later ones. OnDisabled tells LoginController that the
 * scene is going. Loading actions reach the no-internet dialog through LoadingComponentHolder.
 */
namespace Duzu;

/// <summary>The first scene, and the one shown again after every reload and logout.</summary>
public sealed class LoadingSceneComponent : SceneComponent
{
    private const int LobbyAnimations = 3;
    private static readonly ThemeAssetId[] lobbyAnimations_ = [ThemeAssetId.LobbyGameButtonAnim1, ThemeAssetId.LobbyGameButtonAnim2];
    /// <summary>
    /// FirstLoadOfSession stays true until OnStarted has got past the login steps once. Setup and
    /// the app_load figure depend on it.
    /// </summary>
    private static bool FirstLoadOfSession = true, themeLaunchPreloadDone;

    [Bound] private Label BuildVersionLabel = null!;
    [Bound] private Label WinnerNameLabel = null!;
    [Bound] private SceneObject HeartImage1 = null!;
    [Bound] private SceneObject HeartImage2 = null!;
    [Bound] private SceneObject NoInternetDialog = null!;

    public long StartMs { get; private set; }

    /// <summary>Prepares the look of the first scene, once in a process.</summary>
    public static void OnBeforeLoadingSceneLoad()
    {
        TWLogger.Log("LoadingSceneComponent::OnBeforeLoadingSceneLoad--");
        ThemeController.Instance.PreloadCurrentTheme();
        themeLaunchPreloadDone = true;
    }

    protected override void OnCreated()
    {
        Application.StayAwake(true);
        // Taken before StartUp, so that the app_load time includes the application's own start.
        StartMs = Utils.MillisecondsNow();
        ApplicationController.Instance.StartUp();
        Follow(Stage.Scenes.SceneLoaded, OnSceneLoaded);
    }

    private void OnSceneLoaded(Scene scene)
    {
        // The event tells of other scenes too; only this component's own scene is logged.
        if (scene != Object.Scene) return;
        TWLogger.Log($"App start:: loading scene loaded {Stage.Scenes.Loaded.Count - 1}");
    }

    protected override void OnStarted()
    {
        try
        {
            if (FirstLoadOfSession) LoginController.Setup();
            PreloadTheme();
            // A remembered player signs in within the next call, and features hear of it.
            StartFeatures();
            // Comes after Setup, the theme and the features. OnLoadingSceneUnloaded is its
            // counterpart in OnDisabled.
            LoginController.Instance.OnLoadingSceneLoad();
            // The texts must be ready before the boxes are refreshed on the next line.
            TWLanguageManager.Instance.ProcessLanguage.WaitForProcessing();
            TWLanguageManager.Instance.updateAllTextBoxes();
            SceneController.Instance.RunQueuedActions(SceneController.Instance.CurrentSceneName);
            if (FirstLoadOfSession) TW.StatsController.CountV2("debug", (int)(Utils.MillisecondsNow() - StartMs), "app_load");
            FirstLoadOfSession = false;
            var configurations = ConfigurationController.Instance;
            var build = $"{DuzuCache.ClientVersion}.b{configurations.BaseConfiguration.version}.g0.x{configurations.LevelConfiguration.Version}";
            BuildVersionLabel.UpdateTokenAndRefresh("PROFILE_POPUP_BUILD_VERSION_TEXT", ("BUILD", build));
            ShowWinner(DuzuCache.PacWinnerName);
            ReportOldDeviceId();
        }
        catch (Exception exception)
        {
            // A failure in any step above skips the steps after it. It is logged and reported, and
            // the scene stays up.
            TWLogger.LogException(exception);
            ApplicationController.ReportFailure($"{exception.StackTrace}||{exception.Message}", "loading_exception", "exception_debug");
        }
    }

    private static void PreloadTheme()
    {
        // Has to come before the pools are filled below, or the new lobby animations would be
        // cleared with the old.
        ObjectPool.Instance.ClearPools();
        // A preload made by OnBeforeLoadingSceneLoad serves one start only. The flag is then
        // cleared, so the next return to this scene preloads the theme itself, which may have
        // changed.
        if (!themeLaunchPreloadDone) ThemeController.Instance.PreloadCurrentTheme();
        themeLaunchPreloadDone = false;
        TWLogger.Log("SceneController::PrepoolLobbyThemeGo--");
        // Puts three copies of each animation in the pool; one whose asset or view is missing from
        // the theme is passed over.
        foreach (var id in lobbyAnimations_)
            if (ThemeController.Instance.GetAssetFromBundle(ThemeAssetType.CanvasObject, id) is { } asset
                && ThemeController.Instance.GetView(asset) is { } view)
                ObjectPool.Instance.PrePool(view, LobbyAnimations);
    }

    /// <summary>Starts the live-ops library. The login goes on even if that fails.</summary>
    private static void StartFeatures()
    {
        try
        {
            TWLDeps.AppInit();
            TWLDeps.InitSession();
        }
        catch (Exception exception) when (Utils.IsDiskfullException(exception))
        {
            // A full disk is counted with its error code instead of being logged as an exception.
            TW.StatsController.CountV2("debug", 1, "disk_full", nameof(LoadingSceneComponent), $"{exception.HResult}");
        }
        catch (Exception exception) { TWLogger.LogException(exception); }
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        LoginController.Instance.OnLoadingSceneUnloaded();
    }

    /// <summary>Asks whether to leave the game, unless a login is running: that leads on by itself.</summary>
    protected override bool OnKeyBack()
    {
        if (!GetComponent<LoadingComponentHolder>()!.GetLoginButtonHolderComponent().IsLoading) PopupController.Instance.ShowPopup(POPUPS.EXIT_CONFIRMATION);
        // The key counts as handled even while a login runs and no question is asked.
        return true;
    }

    private void ShowWinner(string name)
    {
        // An empty name hides the whole parent, not just the label.
        WinnerNameLabel.Object.Parent!.SetActive(name != "");
        if (name == "") return;
        WinnerNameLabel.Text = name;
        // Text lower than two font sizes must be a single line. At size 30 the limit is 60: one
        // line of about 36 passes, two of about 72 don't. The first heart goes with one line, the
        // second with more.
        var oneLine = WinnerNameLabel.PreferredHeight(WinnerNameLabel.Frame.Width) < 2 * WinnerNameLabel.FontSize;
        HeartImage1.SetActive(oneLine);
        HeartImage2.SetActive(!oneLine);
    }

    private static void ReportOldDeviceId()
    {
        if (ApplicationController.UniqueDeviceIdForStats == "") return;
        TW.StatsController.CountV2("userinfo", 1, "duid_mismatch", DuzuCache.Duid, ApplicationController.UniqueDeviceIdForStats);
        // Emptied after reporting, so that a reload of the scene doesn't count the same mismatch
        // again.
        ApplicationController.UniqueDeviceIdForStats = "";
    }

    public void ShowNoInternet() => NoInternetDialog.SetActive(true);
    public void HideNoInternet() => NoInternetDialog.SetActive(false);
}
