/*
 * Runs the lobby scene from entry to teardown. OnEnabled subscribes to scene and popup events,
 * OnStarted sets up the buttons and timers and tells the features that the lobby is loaded, and
 * OnPlayerLoaded fills in what depends on the player. OnPlayerLoaded can run several times on one
 * lobby, so its steps have to bear repetition. An account already marked as deleted or being
 * deleted at the start gets neither buttons nor timers. OnDisabled cancels what is pending, and
 * OnDestroyed stops the picture cleaning.
 */
namespace Duzu;

/// <summary>
/// The hub that the player reaches after login and after every game. It comes to life in two halves: the first frame, and
/// the player's record, which may come later and more than once. Features join in through their <see cref="Feature"/>.
/// </summary>
public sealed partial class LobbyComponent : SceneComponent
{
    private const float HeartBeatInterval = 300, HeartBeatStatInterval = 10, StableAfter = .1f;

    private static bool IsAfterGame => Match.Last.Initialized;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Follow(SceneController.Instance.OnLobbySceneLoaded, OnSceneLoaded);
        Follow(PopupController.Instance.OnPopUpViewStateChangedEventForLobby, OnPopUpViewStateChanged);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        CancelAll();
    }

    protected override void OnStarted()
    {
        // Such an account goes no further: OnPlayerLoaded logs it out or shows the popup of the
        // running deletion, and returns before it reaches the features.
        if (UserController.GetCurrentUser() is { } user && (user.IsDeleted || user.DeleteAccountStarted))
        {
            OnPlayerLoaded();
            return;
        }
        GameTypeController.Instance.CheckForCurrentGameType();
        SoundManager.Instance.PlayBGMusic();
        PopupController.Instance.HideAllActivePopups();
        SceneController.Instance.RunQueuedActions(SceneController.Instance.CurrentSceneName);
        DuzuCache.FirstLaunch = false;

        // With the record complete and no game behind the player, the second half waits for the
        // next frame, so the buttons below are set up first. Otherwise it runs at once, even
        // without a record.
        if (!UserController.Instance.UserFetchComplete || IsAfterGame) OnPlayerLoaded();
        else ActionController.Instance.RunActionInNextFrame(ActionOnPlayerLoaded.Create());

        ShowPlayButtons();
        Follow(LanguageManager.OnLanguageSet, ShowPrize);
        Follow(UserController.Instance.BetsChanged, ShowPrize);
        SceneController.Instance.MarkSceneLoaded();
        Schedule(PreloadController.Instance.OnLobbySceneStable, StableAfter);
        Schedule(HeartBeat, HeartBeatInterval, HeartBeatInterval);
        Schedule(HeartBeatStat, HeartBeatStatInterval, HeartBeatStatInterval);
        onLobbyLoaded();
        ApplicationController.Instance.InitRemainingSDKsWhichWereNotLoadedInApplicationController();
    }

    private void onLobbyLoaded()
    {
        if (++DuzuCache.LobbyVisitCount == 1) TWLogger.LogAnalyticsEvent("first_lobby_visit");
        var session = SessionController.Instance;
        if (session.OfflineLoad) TW.StatsController.OpenV2("lobbyscene_offline_new", 1);
        else if (!session.ShowNotParseOfflineUserDoc()) TW.StatsController.OpenV2("lobbyscene_online", 1);
        TW.StatsController.CountV2("visit", 1, "lobby_screen", $"{ApplicationController.Instance.TimeSinceAppLoad}");
        CountConnectionErrors();
        StartRoutine(CheckConsent());
        FeatureList.Tell(feature => feature.OnLobbyLoaded());
    }

    private static void CountConnectionErrors()
    {
        if ((DuzuCache.WsErrorCount, DuzuCache.Ws80ErrorCount, DuzuCache.DomainErrorCount) is (0, 0, 0)) return;
        TW.StatsController.CountV2("debug", 1, "ws_error_count", $"{DuzuCache.WsErrorCount}", $"{DuzuCache.Ws80ErrorCount}", $"{DuzuCache.DomainErrorCount}");
        DuzuCache.Ws80ErrorCount = 0;
    }

    /// <summary>Shows what depends on who the player is: the second half of the way in.</summary>
    public void OnPlayerLoaded()
    {
        // Without a record both checks are skipped and the lobby is still filled, so the steps
        // below must cope with no user.
        if (UserController.GetCurrentUser() is { } user)
        {
            if (user.IsDeleted)
            {
                LoginController.Instance.OnLogout();
                return;
            }
            if (user.DeleteAccountStarted)
            {
                ActionShowDeleteAccountPopup.Create(AccountDeletionPopupType.DeletionInProgress).RunAction();
                return;
            }
        }
        NetworkController.Instance.EndOffline();
        ShowTeamButton();
        ShowPointerToLateComers();
        ShowPrize();
        FeatureList.Tell(feature => feature.OnLobby(this));
        CheckRooms();
        CheckAndShowDiskFullPopup();
        TellWhatTheMachineLacks();
        dataCleaner();
    }

    /// <summary>Looks for games that wait for the player: an invitation, or one that was interrupted.</summary>
    internal static void CheckRooms()
    {
        var users = UserController.Instance;
        users.CheckAndShowOldRoomJoinPopUp();
        // During a login only the question about the old room is asked; private joins, rejoining
        // and the lobby status are left out.
        if (SessionController.Instance.OnlineLoginInProgress) return;
        users.CheckAndInitiatePrivateJoin();
        // Variant 2 or higher and a room to go back to lead to the fetch; every other case, also a
        // missing RoomSwitcher, marks the lobby status.
        if (ExperimentController.Variant(ExperimentNames.DUZU_ROOM_REJOIN) > 1 && users.RoomSwitcher is { ShouldJoinOldRoom: true })
        {
            TW.StatsController.CountV2("debug", 1, "Lobby_Join_Old", Match.Last.RoomId);
            Log.Watch(users.TryGetRoomData());
        }
        else ActionMarkLobbyStatus.Create().RunAction();
    }

    private void OnSceneLoaded(Scene scene)
    {
        // The lobby before this one hears it, too.
        if (scene != Object.Scene) return;
        if (UserController.GetCurrentUser() is not { } user) return;
        // Has to come before the stamp is overwritten: a stamp from yesterday gives true, and a
        // second load on the same day gives false.
        user.IsFirstLoginOfTheDay = Utils.ConvertTimestampToDate(DuzuCache.FirstLoginOfDayNew).Date != Clock.UtcNow.Date;
        DuzuCache.FirstLoginOfDayNew = Utils.SecondsNow();
    }

    /// <summary>
    /// The cleaning thread watches only its token, so it goes on while the lobby is merely disabled
    /// and is stopped here.
    /// </summary>
    protected override void OnDestroyed() => StopCleaner();
}
