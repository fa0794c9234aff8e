using Vantor;

namespace Duzu;

/// <summary>Starts the live-ops library, and tells it who plays and what has happened.</summary>
public sealed class TWLDeps : Feature
{
    public static bool Inited { get; private set; }

    static TWLDeps() => PlayerSession.Ended.Add(SessionReset);

    public static void AppInit()
    {
        VantorController.Instance.Init(new TKVantorBridge());
        SceneController.Instance.OnGameSceneLoaded.Add(OnGameSceneLoaded);
        TWLogger.Log("TWLDeps: AppInit Init");
        Inited = true;
    }

    /// <summary>Starts the library's session for the player; does nothing while nobody is signed in.</summary>
    public static void InitSession()
    {
        if (UserController.GetCurrentUser() is not { } user) return;
        // What the device has kept is shown at once, and needs the game's texts.
        VantorController.Instance.Init(new TKVantorBridge());
        VantorController.Instance.InitializeSession(user.Pid, DuzuCache.ClientVersion, user.Name);
    }

    public override void OnLogin(UserGetResponse answer)
    {
        InitSession();
        VantorController.Instance.RegisterGameLifeCycleEvent(GameEventState.UserLogin);
    }

    public override void OnAnswer(JSONNode answer)
    {
        if (answer["data"]["VTR"] is { Exists: true } changes) VantorController.Instance.OnActionResult(changes);
    }

    public override void AfterLogin(UserController user) => Log.Watch(user.RefreshRewardsConfig());

    public override IEnumerable<object> Rows =>
    [
        new RouterLine(FEATURE_URI.Vantor, message => VantorController.Instance.OnRouterMessageReceived(message)) { Joined = OnRouterJoined },
        new Hears<FriendEventNews>(news => VantorController.Instance.OnFriendsEvent(news)),
        // What games say of live events.
        new AtTable<InGamePacket>(packet =>
        {
            if (packet is { actionResult: { } changes } and not VantorActionResultPacket) VantorController.Instance.OnActionResult(changes);
        }),
    ];

    private static void OnRouterJoined()
    {
        VantorController.Instance.RegisterGameLifeCycleEvent(GameEventState.RouterJoin);
        VantorController.Instance.SendVantorServiceConnect();
    }

    /// <summary>Whether the player has been at a table since the lobby was last seen.</summary>
    private static bool isAfterGame_;

    public override void OnLobby(LobbyComponent lobby)
    {
        if (isAfterGame_ && LoginController.Instance.IsLoggedIn)
        {
            // Meanwhile somebody may have asked to be a friend, or written.
            Log.Watch(FriendController.Instance.Refresh());
            VantorController.Instance.SendVantorServiceConnectOnGameEnd();
        }
        isAfterGame_ = false;
        VantorController.Instance.RegisterGameLifeCycleEvent(GameEventState.LobbyLoaded);
        VantorController.Instance.TriggerGameLifeCycleEvent(GameObserverEvents.LobbyLoaded);
    }

    /// <summary>Notes that the lobby has gone: features that wait for the lobby wait for the next one.</summary>
    private static void OnGameSceneLoaded(Scene scene)
    {
        isAfterGame_ = true;
        VantorController.Instance.CleanUpEvent(GameEventState.LobbyLoaded);
        VantorController.Instance.TriggerGameLifeCycleEvent(GameObserverEvents.GameSceneLoaded);
    }

    private static void SessionReset()
    {
        VantorController.Instance.SessionReset();
        VantorController.ResetInstance();
        // A bundle that arrives now still brings its texts.
        VantorController.Instance.Init(new TKVantorBridge());
        Inited = isAfterGame_ = false;
    }
}
