using SkiaSharp;

namespace Duzu;

// Where the player goes from the loading scene.
public sealed partial class LoginController
{
    /// <summary>Seconds that the first game may take to appear.</summary>
    private const float FirstGameTimeout = 20;

    /// <summary>Whether the player came in without a network, or without a server that knows them, and none has answered since.</summary>
    private bool beganOffline_;

    /// <summary>Whether the player waits for the game to begin. Whoever chooses their first game is treated as others are in the lobby.</summary>
    private static bool IsLoading => SceneController.Instance.IsInLoading() && !StartScreen.IsShown;

    /// <summary>Whether a new player's first game is being joined.</summary>
    private bool isFirstGameStarting;

    /// <summary>
    /// Leads on to the lobby or the first game, but only from the loading scene: the player may have come further with the remembered record. Without a server
    /// there is still the lobby, with games against the computer.
    /// </summary>
    private void loadNextScene(UserGetResponse answer)
    {
        FetchCmpConsent();
        if (!SceneController.Instance.IsInLoading())
        {
            // Who began without a connection, and has only looked round the lobby since, begins as others do.
            if (beganOffline_ && !answer.OfflineUser && IsFirstGameDue && SceneController.Instance.IsInLobby()
                && UserController.GetCurrentUser()!.GamesPLayed == 0)
                ReloadGame();
            if (!answer.OfflineUser) beganOffline_ = false;
            return;
        }
        ShowNoInternet(false);
        if (answer.OfflineUser || !IsFirstGameDue || UserController.Instance.ForceVcrLaunchPending) LeaveLoadingScene();
        else LoadSceneSignal();
    }

    /// <summary>Asks for consent. Whoever has answered can change it in the settings, whatever the server wants by now.</summary>
    private static void FetchCmpConsent()
    {
        if (DuzuCache.CmpConsentAcceptStatusCode != ConsentGrantStatus.None
            || ExperimentController.Variant(ExperimentNames.DUZU_CURATED_ADS_CONSENT) > 1)
            ConsentManagementController.Instance.FetchConsent();
    }

    /// <summary>Starts the first game. Players who are too young to play with strangers come into the lobby instead.</summary>
    private void LoadSceneSignal() => AgeSignalsController.Instance.AwaitAgeSignalsDecision(isKeptOut =>
    {
        if (isKeptOut) LeaveLoadingScene();
        else StartFtueGame(UserController.GetCurrentUser()!);
    });

    /// <summary>Whether the server has a game ready for a player who has never played.</summary>
    private static bool IsFirstGameDue =>
        !DuzuCache.FirstGameLoadDone && UserController.GetCurrentUser() is { } user && (user.HasFirstGameDataV2 || user.FirstGameData != null);

    private void StartFtueGame(UserModel user)
    {
        UpdateLoginProgressAction.Create(.9f).RunAction();
        if (ExperimentController.Variant(ExperimentNames.DUZU_FTUE_V3_START_SCREEN) > 1 && StartScreen.Current is { } screen)
        {
            // A later login must not bring it before what has opened above it.
            if (!StartScreen.IsShown) ActionShowPopup.Create(screen.Popup).RunAction();
            // Whose friend waits no more hears it here: the lobby comes only after a game.
            UserController.Instance.CheckAndInitiatePrivateJoin();
            return;
        }
        isFirstGameStarting = true;
        Schedule(onFirstGameJoinFailed, FirstGameTimeout);
        var game = user.HasFirstGameDataV2 ? user.FirstGameDataV2[0] : user.FirstGameData!;
        var rooms = UserController.Instance.RoomSwitcher!;
        Follow(rooms.TryRoomJoinMaxRetryReached, onFirstGameJoinFailed);
        rooms.TryRoomJoin(game.GameRule, game.GameType, game.BetAmount, new SKColor(0, 255, 0), RoomJoinFlow.Ftue);
    }

    /// <summary>Goes to the lobby, as the first game doesn't come: the lobby has others.</summary>
    private void onFirstGameJoinFailed()
    {
        if (!isFirstGameStarting) return;
        ForgetFirstGame();
        UserController.Instance.RoomSwitcher!.Disconnect(goToLobby: false);
        LeaveLoadingScene();
    }

    private void ForgetFirstGame()
    {
        Cancel(nameof(onFirstGameJoinFailed));
        isFirstGameStarting = false;
    }

    private static void LeaveLoadingScene()
    {
        if (SceneController.Instance.IsInLoading()) SceneController.Instance.loadLobbyScene();
    }

    private static void ShowNoInternet(bool show) => ActionNoInternetOnLoading.Create(show).RunAction();

    public void OnLoadingSceneUnloaded()
    {
        ForgetFirstGame();
        ShowNoInternet(false);
    }
}
