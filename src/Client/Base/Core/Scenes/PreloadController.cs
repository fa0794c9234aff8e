/*
 * Telling PreloadEvent runs CheckAndCacheNextScene, which chooses by SceneController's current
 * scene: loading caches the lobby, the lobby caches the game, and any other scene caches nothing.
 */
namespace Duzu;

public delegate void PreloadDelegate();

/// <summary>Reads the view of the next scene ahead, once the present scene stands still.</summary>
public sealed class PreloadController : AbstractController<PreloadController>
{
    protected override bool BelongsToDevice => true;

    public static NewsOf<PreloadDelegate> PreloadEvent { get; } = new();

    public bool PreloadingEnabled { get; private set; }

    protected override void OnStarted() => Follow(PreloadEvent, CheckAndCacheNextScene);

    public void EnablePreloading()
    {
        // Set before the event is told, so that listeners already find it true.
        PreloadingEnabled = true;
        PreloadEvent.Tell(static heard => heard());
    }

    /// <summary>
    /// Lowers the flag alone; the next scene reported stable raises it again.
    /// </summary>
    public void DisablePreloading() => PreloadingEnabled = false;
    public void OnLoadingSceneStable() => EnablePreloading();
    public void OnLobbySceneStable() => EnablePreloading();

    private static void CheckAndCacheNextScene()
    {
        var scenes = SceneController.Instance;
        if (scenes.IsInLoading()) scenes.CacheScene(SceneController.LOBBY_SCENE_NAME);
        else if (scenes.IsInLobby()) scenes.CacheScene(SceneController.GAME_SCENE_NAME);
    }
}
