namespace Duzu;

/// <summary>The client begins here, in the window that the program opened.</summary>
public static class Startup
{
    /// <summary>The window opens where it was. What the first scenes need is read meanwhile, and while the player signs in.</summary>
    /// <exception cref="FileHeldException">The player is there, but can't be read.</exception>
    public static void Prepare()
    {
        _ = DuzuCache.IsAccountLocked;
        Application.WindowPlace = DuzuCache.WindowPlace;
        Application.WindowPlaced.Add(static place => DuzuCache.WindowPlace = place);
        Views.Prepare("Scenes/" + SceneController.LOADING_SCENE_NAME);
        Views.Prepare("Scenes/" + SceneController.LOBBY_SCENE_NAME);
    }

    /// <summary>There is no window yet, and no language that the player has chosen.</summary>
    public static void Tell(FileHeldException held)
    {
        Log.Print(held.Message);
        Application.ShowMessage("Duzu",
            Texts.Fill(TokenTable.Read().Find("FILE_IS_HELD", LanguageSelection.Guess)!, ("WHERE", held.Path)));
    }

    public static void Run(Stage stage)
    {
        Clock.FollowsDevice = true;
        TimeLogger.Instance.OnAppLaunch();
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        Log.Message += TWLogger.Log;
        Log.Failure += TWLogger.Record;
        AppDomain.CurrentDomain.UnhandledException += (_, crash) =>
        {
            Utils.SendGameSceneSuspectExtraCrashLog();
            if (crash.ExceptionObject is Exception exception) TWLogger.LogException(exception);
            StoredSettings.Current.Flush();
        };
        TaskScheduler.UnobservedTaskException += (_, failure) => TWLogger.LogException(failure.Exception);

        // Settings and the language are needed by the first scene's texts.
        DuzuCache.Init();
        _ = TWLanguageManager.Instance;
        _ = SceneController.Instance;
        _ = ActionController.Instance;
        _ = SoundManager.Instance;
        LoadingSceneComponent.OnBeforeLoadingSceneLoad();
        stage.Scenes.LoadAsync(SceneController.LOADING_SCENE_NAME);
        ApplicationController.Instance.setAppLaunchURI(Application.LaunchLink);
        Application.LinkOpened.Add(ApplicationController.Instance.setAppLaunchURI);
        HelperTools.Setup();
        DirectPlay.Follow(Environment.GetCommandLineArgs());
    }
}
