/*
 * Quits at once when the back experiment is off; otherwise activates an extra scene, cleans up and
 * unloads the others first.
 */
namespace Duzu;

public sealed partial class SceneController
{
    public void QuitApplication()
    {
        if (!IsBackExpActive())
        {
            TWLogger.Log("QuitApplication: exp off");
            Application.Quit();
            return;
        }
        TWLogger.Log("QuitApplication: exp on");
        // The active QUIT scene marks a quit under way, so a second call does nothing.
        if (Stage.Scenes.Active.Name == QUIT) return;
        Stage.Scenes.Active = Stage.Scenes.Create(QUIT);
        Log.Watch(CleanQuit());
    }

    private async Task CleanQuit()
    {
        try
        {
            DownloadManager.NullableInstance?.Reset();
            ApplicationController.Instance.StopAllRoutines();
            ApplicationController.Instance.OnReload();
            StopAllRoutines();
            foreach (var scene in new[] { GAME_SCENE_NAME, LOBBY_SCENE_NAME, PopUpScene }) await UnloadIfLoadedAsync(scene);
        }
        catch (Exception exception) { TWLogger.LogException(exception); }
        // Stands after the catch, so a failed cleanup still ends the application.
        Application.Quit();
    }
}
