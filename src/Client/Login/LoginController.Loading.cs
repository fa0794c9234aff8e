namespace Duzu;

public sealed partial class LoginController
{
    /// <summary>Once in a process.</summary>
    public void Setup() { }

    /// <summary>The loading scene starts.</summary>
    public void OnLoadingSceneLoad()
    {
        HideLoginButtonAction.Create(true).RunAction();
        Schedule(() => SceneController.Instance.loadLobbyScene(), 2);
    }

    public void OnLoadingSceneLoaded() { }
    public void OnLoadingSceneUnloaded() { }

    /// <summary>Begins the session anew.</summary>
    public void ReloadGame()
    {
        SceneController.Instance.loadLoadingScene(false);
        ApplicationController.Instance.OnReload();
    }
}
