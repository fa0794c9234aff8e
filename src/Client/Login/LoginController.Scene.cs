namespace Duzu;

/// <summary>How far a new player's first game has come.</summary>
public enum FirstLoginGameLoadState
{
    None = 0,
    GameLoadStart = 1,
    GameLoadFailed = 2,
}

// Where the player goes from the loading scene.
public sealed partial class LoginController
{
    /// <summary>Seconds that the first game may take to appear.</summary>
    private const float FirstGameTimeout = 20;

    private FirstLoginGameLoadState firstLoginGameLoadState;

    /// <summary>Starts a new player's first game, or says that it can't. The tutorial answers it.</summary>
    public static Func<UserModel, bool>? StartFirstGame { get; set; }

    /// <summary>
    /// Only from the loading scene: the player may have come further with the remembered record. Without a server there
    /// is still the lobby, with games against the computer.
    /// </summary>
    private void loadNextScene(UserGetResponse answer)
    {
        if (!SceneController.Instance.IsInLoading()) return;
        ShowNoInternet(false);
        if (answer.OfflineUser || !IsFirstGameDue || !TryFirstGame(UserController.GetCurrentUser()!)) LeaveLoadingScene();
    }

    /// <summary>The server has a game ready for a player who has never played.</summary>
    private static bool IsFirstGameDue =>
        !DuzuCache.FirstGameLoadDone && UserController.GetCurrentUser() is { } user && (user.HasFirstGameDataV2 || user.FirstGameData != null);

    private bool TryFirstGame(UserModel user)
    {
        if (UserController.Instance.ForceVcrLaunchPending || StartFirstGame?.Invoke(user) != true) return false;
        UpdateLoginProgressAction.Create(.9f).RunAction();
        firstLoginGameLoadState = FirstLoginGameLoadState.GameLoadStart;
        Schedule(onFirstGameJoinFailed, FirstGameTimeout);
        return true;
    }

    /// <summary>The game controller has given up joining.</summary>
    public void OnTryRoomJoinMaxRetryReached()
    {
        if (firstLoginGameLoadState == FirstLoginGameLoadState.GameLoadStart) onFirstGameJoinFailed();
    }

    /// <summary>The first game doesn't come: the lobby has others.</summary>
    private void onFirstGameJoinFailed()
    {
        Cancel(nameof(onFirstGameJoinFailed));
        firstLoginGameLoadState = FirstLoginGameLoadState.GameLoadFailed;
        LeaveLoadingScene();
    }

    private static void LeaveLoadingScene()
    {
        if (SceneController.Instance.IsInLoading()) SceneController.Instance.loadLobbyScene();
    }

    private static void ShowNoInternet(bool show) => ActionNoInternetOnLoading.Create(show).RunAction();

    public void OnLoadingSceneUnloaded()
    {
        Cancel(nameof(onFirstGameJoinFailed));
        ShowNoInternet(false);
        firstLoginGameLoadState = FirstLoginGameLoadState.None;
    }

    /// <summary>A logout wants the buttons.</summary>
    public void OnLoadingSceneLoaded()
    {
        if (!showLoginButton) return;
        showLoginButton = false;
        ShowLoginButtons();
    }
}
