using System.Collections;

namespace Duzu;

public delegate void SceneChanged(Scene scene);

/// <summary>
/// Switches between the three main scenes. The popup scene stays loaded beside them; the old main scene goes
/// only when the new one is there.
/// </summary>
public sealed partial class SceneController : AbstractController<SceneController>
{
    protected override bool BelongsToDevice => true;

    public const string LOADING_SCENE_NAME = "LoadingScene";
    public const string LOBBY_SCENE_NAME = "LobbyScene";
    public const string GAME_SCENE_NAME = "Game";
    public const string QUIT = "quit";

    /// <summary>Seconds in which the loading bar runs to its end, before the lobby is loaded.</summary>
    internal const float BarFillTime = .15f;

    private static readonly HashSet<string> scenesLoadedTillNow = [];

    private readonly Dictionary<string, List<Action>> queuedActions_ = [];
    private string currentScene = "";
    private string lastScene_ = "";
    private string loadedScene_ = "";
    private bool isSceneLoaded_;
    private SceneOperation? asyncPopup_;
    private Routine? switch_;

    public readonly string PopUpScene = "popupSceneLight";

    /// <summary>The main scene that is there or being switched to; empty after <see cref="UnloadCurrentScene"/>.</summary>
    public string CurrentSceneName => currentScene;
    /// <summary>Epoch milliseconds at which the last switch of scenes began.</summary>
    public long ShowStartMs { get; private set; }
    /// <summary>The <see cref="Clock.Frame"/> in which the last switch of scenes began.</summary>
    internal long OpenedAt { get; private set; }

    public NewsOf<SceneChanged> OnLobbySceneLoaded { get; } = new();
    public NewsOf<SceneChanged> OnPopupSceneLoaded { get; } = new();
    public NewsOf<SceneChanged> OnGameSceneLoaded { get; } = new();

    protected override void OnCreated()
    {
        currentScene = LOADING_SCENE_NAME;
        base.OnCreated();
        if (IsDestroyed) return;
        Follow(Stage.Scenes.SceneLoaded, OnSceneLoaded);
        Follow(OnPopupSceneLoaded, scene => Stage.Scenes.Active = scene);
        AddComponent<SceneMonitor>();
    }

    protected override void OnStarted() => StartRoutine(LoadPopupScene());

    private IEnumerator LoadPopupScene()
    {
        yield return Wait.EndOfFrame;
        TWLogger.Log($"SceneController :: loading popup scene: {PopUpScene}");
        asyncPopup_ = Stage.Scenes.LoadAsync(PopUpScene);
    }

    public void loadLoadingScene(bool force = false) => LoadScene(LOADING_SCENE_NAME, force);
    public void loadGameScene(bool force = false) => LoadScene(GAME_SCENE_NAME, force);

    public void loadLobbyScene(bool force = false)
    {
        LoadScene(LOBBY_SCENE_NAME, force);
        FeatureList.Tell(feature => feature.OnLoading(.1f));
    }

    private void LoadScene(string sceneName, bool force)
    {
        if (currentScene == sceneName)
        {
            if (!force) return;
            Count("scene_load", sceneName, "scene_good");
        }
        if (currentScene == "") Count("scene_load", sceneName, "scene_empty");
        TWLogger.Log($"SceneController::LoadScene called {sceneName}");
        lastScene_ = currentScene;
        (ShowStartMs, OpenedAt) = (Utils.MillisecondsNow(), Clock.Frame);
        currentScene = sceneName;
        isSceneLoaded_ = false;
        Count("scene_load", sceneName, "load_scene", lastScene_);
        if (asyncPopup_ == null) LogStackTrace("scene_load_0", sceneName);
        switch_ = StartRoutine(Switch(sceneName, lastScene_, switch_));
    }

    private IEnumerator Switch(string sceneName, string lastScene, Routine? before)
    {
        while (asyncPopup_ == null) yield return null;
        var scenes = Stage.Scenes;
        // The loading scene goes on moving until its bar is full.
        var fade = lastScene == LOADING_SCENE_NAME ? null : SceneFade.Hold(Stage);
        PopupController.Instance.HandleAllPopupDestroy();
        if (scenes.Find(sceneName) is { IsLoaded: true })
        {
            Event("async_dupl");
            string Name(int i) => i < scenes.Loaded.Count ? scenes.Loaded[i].Name : "";
            TW.StatsController.CountV2("debug", scenes.Loaded.Count, "scene_load_new", Name(0), "scene_count", Name(1), Name(2));
        }
        Event("async_start");
        yield return before;
        if (lastScene == LOADING_SCENE_NAME && sceneName == LOBBY_SCENE_NAME)
        {
            FeatureList.Tell(feature => feature.OnLoading(.9f));
            // The lobby would be there before the bar is seen to fill.
            yield return Wait.RealSeconds(BarFillTime);
            yield return null;
        }
        fade ??= SceneFade.Hold(Stage);
        yield return scenes.LoadAsync(sceneName);
        fade?.Begin();
        if (lastScene != "" && scenes.Find(lastScene) != null)
        {
            PopupController.Instance.HandleAllPopupDestroy();
            var unload = scenes.UnloadAsync(lastScene);
            if (unload == null)
            {
                Event("async_error");
                TWLogger.LogException($"unLoadSceneAsync_ is NULL--- sceneName:{sceneName}, lastScene:{lastScene}");
            }
            yield return unload;
        }
        Event("async_end");

        void Event(string genus) => TW.StatsController.CountV2("debug", 0, "scene_load_new", sceneName, "load_scene", lastScene, genus);
    }

    private void OnSceneLoaded(Scene scene)
    {
        if (scene.Name == PopUpScene) OnPopupSceneLoaded.Tell(heard => heard(scene));
        else
        {
            PopupController.Instance.ClearQueuedPopUpsNotShown();
            loadedScene_ = currentScene;
            if (scene.Name == LOBBY_SCENE_NAME) OnLobbySceneLoaded.Tell(heard => heard(scene));
            if (scene.Name == GAME_SCENE_NAME) OnGameSceneLoaded.Tell(heard => heard(scene));
        }
        var first = scenesLoadedTillNow.Add(scene.Name);
        if (first) TW.StatsController.OpenV2(scene.Name, 1);
        // The first scenes come without a switch.
        var took = ShowStartMs == 0 ? 0 : Utils.MillisecondsNow() - ShowStartMs;
        TW.StatsController.CountV2("visit", (int)took, "scene_load", scene.Name, lastScene_, first.ToString());
    }

    /// <summary>
    /// Hides the scenes of a session that ends and stops their routines: they would ask for controllers, and so make those of the next player. The last
    /// picture stays in sight until the loading scene comes.
    /// </summary>
    internal void Silence()
    {
        PopupController.Instance.HandleAllPopupDestroy();
        foreach (var root in Stage.Scenes.Loaded.Where(scene => scene.Name is LOBBY_SCENE_NAME or GAME_SCENE_NAME).SelectMany(scene => scene.Roots).ToArray())
        {
            foreach (var part in root.GetComponentsInChildren<Component>(true))
            {
                part.CancelAll();
                part.StopAllRoutines();
            }
            root.SetActive(false);
        }
    }

    /// <summary>Unloads the main scene and loads no other: a popup fills the screen.</summary>
    public void UnloadCurrentScene() => Log.Watch(UnloadCurrent());

    private async Task UnloadCurrent()
    {
        var scene = currentScene;
        try { await UnloadIfLoadedAsync(scene); }
        catch (Exception exception) { TWLogger.LogException(exception); }
        // A switch may have begun meanwhile.
        if (currentScene == scene) currentScene = "";
    }

    public Task UnloadIfLoadedAsync(string sceneName)
    {
        if (sceneName == "" || !IsSceneLoaded(sceneName) || Stage.Scenes.UnloadAsync(sceneName) is not { } unload) return Task.CompletedTask;
        var done = new TaskCompletionSource();
        unload.Completed += done.SetResult;
        return done.Task;
    }

    public bool IsInLoading() => currentScene == LOADING_SCENE_NAME;
    public bool IsInLobby() => currentScene == LOBBY_SCENE_NAME;
    public bool isLobbyScene() => IsInLobby();
    public bool IsInGame() => currentScene == GAME_SCENE_NAME;
    public bool isGameScene() => IsInGame();
    /// <summary>Whether the lobby is there, its main component has started, and what opens now stays open.</summary>
    public bool IsLobbyLoaded() => IsInLobby() && isSceneLoaded_ && !IsSwitching;
    public bool isCurrentSceneLoaded() => currentScene == loadedScene_;
    /// <summary>Whether a switch of scenes is still under way: the previous scene has yet to go, and the popups open now go with it.</summary>
    public bool IsSwitching => switch_ is { IsDone: false };
    public bool IsLastScene(string name) => lastScene_ == name;
    public bool IsPopupSceneLoaded() => asyncPopup_ is { IsDone: true };
    public bool IsLoadingLoaded() => IsSceneLoaded(LOADING_SCENE_NAME);
    public bool IsSceneLoaded(string name) => Stage.Scenes.Loaded.Any(s => s.Name == name && s.IsLoaded);
    public bool IsBackExpActive() => ExperimentController.Variant(ExperimentNames.DUZU_BACK_BUTTON_OPT) > 1;

    public void MarkSceneLoaded() => isSceneLoaded_ = true;

    /// <summary>Calls back when the scene's main component starts.</summary>
    public void QueueActionOnSceneLoad(string sceneName, Action callback)
    {
        if (!queuedActions_.TryGetValue(sceneName, out var actions)) queuedActions_[sceneName] = actions = [];
        actions.Add(callback);
    }

    public void RunQueuedActions(string sceneName)
    {
        if (!queuedActions_.Remove(sceneName, out var actions)) return;
        foreach (var action in actions) Log.Guard(action);
    }

    public void DeleteQueuedActions(string sceneName) => queuedActions_.Remove(sceneName);

    /// <summary>Reads a scene while the present one stands still: the switch only has to build it.</summary>
    public void CacheScene(string sceneName) => Views.Prepare("Scenes/" + sceneName);
}
