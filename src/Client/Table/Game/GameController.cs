namespace Duzu;

/// <summary>
/// The hub of the match in progress: starts it, holds its link and its rule handler, hands out its messages, and clears
/// up after it. One match follows another; between two there is no rule handler.
/// </summary>
public sealed partial class GameController : AbstractController<GameController>, IGamePacketHandler
{
    private GameConnectionHandler serverConnHandler_ = null!;
    private GameSimulator simulation_ = null!;
    private TurnBacklog backlog_ = null!;
    private LocalPlayers local_ = null!;
    private BaseDuzuGameHandler? currentRule;

    public GameStart Start { get; private set; } = null!;
    public GameServers Servers { get; private set; } = null!;
    public RematchPlugin RematchPlugin { get; private set; } = null!;
    public NextGame Next { get; private set; } = null!;
    public GameExit Exit { get; private set; } = null!;
    public GameFeatureDataSystem FeatureData { get; } = new();
    public GameInputDispatcher InputDispatcher { get; } = new();

    public Game? Game => currentRule?.Model;
    public BaseDuzuGameHandler? CurrentGameHandler => currentRule;
    public RuleType RuleType => Game?.RuleType ?? Start.Values.RuleType;

    private readonly HashSet<Func<bool>> holds_ = [];

    /// <summary>Holds the result back as long as a feature shows something after the last move.</summary>
    public void HoldResultWhile(Func<bool> isShowing) => holds_.Add(isShowing);
    public bool HasBlockedGameScene() => holds_.Any(isShowing => isShowing());

    private static void Run(IAction action) => ActionController.Instance.RunAction(action);
    /// <summary>The id under which the player joined, and which they keep when a login that ends meanwhile brings another.</summary>
    internal string Pid { get; private set; } = "";

    protected override void Initialize()
    {
        serverConnHandler_ = GameConnectionHandler.Create(this);
        FeatureData.Register(Start = new(this, serverConnHandler_));
        Servers = new(this, serverConnHandler_);
        RematchPlugin = new(this, serverConnHandler_);
        Next = new(this);
        Exit = new(this, serverConnHandler_);
        simulation_ = new(this, ProcessMessage);
        local_ = new(this, OnMessage);
        backlog_ = Object.AddComponent<TurnBacklog>();
        Listen(serverConnHandler_);
        UserController.Instance.RoomSwitcher = this;
        ApplicationController.Instance.PlaysAlone = () => SceneController.Instance.IsInGame() && NullableInstance?.IsOffline() == true;
        RegisterHandlers();
    }

    protected override void OnEnabled()
    {
        Follow(SceneController.Instance.OnGameSceneLoaded, OnGameSceneLoaded);
        Follow(SceneController.Instance.OnLobbySceneLoaded, OnLobbySceneLoaded);
        Follow(GamePlayer.OnPowerupStateChanged, OnPowerupStateChanged);
        Follow(PaymentController.Instance.PaymentSucsessfull, SendPurchaseDoneRequest);
        Follow(PawnSelectionController.Instance.OnPawnColorChanged, color => Start.NextColor = color);
    }

    private void OnPowerupStateChanged(string pid) => currentRule?.OnAnyPlayerPowerupStateChanged(pid);

    /// <summary>Drops the match with all that belongs to it. The server isn't told: that is <see cref="Disconnect"/>.</summary>
    public void ResetOldGame()
    {
        TWLogger.Log($"GameController::ResetOldGame game becoming null:{Game?.InstanceId}");
        DropGame();
        local_.Reset();
        indexShift_ = 0;
        Start.Reset();
        GamePlayUiEventSystem.Instance.Dispatch(GamePlayUiEvent.GameReset);
    }

    private void DropGame()
    {
        Cancel(nameof(CloseGame));
        // Whoever goes on to another table hears no more of this one.
        if (Game is { IsGameOver: true }) KeepCaptures();
        UserController.NullableInstance?.Purse.EndForesight();
        currentRule = null;
        simulation_.ResetSimulatedPackets();
        backlog_.Clear();
        RematchPlugin.Reset();
        InputDispatcher.Clear();
        GameToasterQueueManager.NullableInstance?.ClearQueue();
    }

    /// <summary>Counts the match's captures in the player's profile, once.</summary>
    internal void KeepCaptures()
    {
        if (Game is not { IsOfflineGame: false } game || game.GetMyPlayer() is not { } me || UserController.GetCurrentUser() is not { } user) return;
        user.PawnCaptured += me.Captures;
        me.Captures = 0;
    }

    internal void CloseGame()
    {
        var online = Game is { IsOfflineGame: false };
        currentRule?.Clean();
        DropGame();
        serverConnHandler_.Close();
        local_.CloseOfflinePlayers();
        if (!online) return;
        UserController.Instance.UpdatePersistantUserInfo();
        if (Network.Reachability == Reachability.NotReachable) return;
        UserController.Instance.FetchPlayerReceipt(true);
        FeatureList.Tell(feature => feature.OnGameLeft());
    }

    protected override void OnQuit() => Exit.OnQuit();

    public override void Reset()
    {
        ResetOldGame();
        if (serverConnHandler_.Exists())
        {
            serverConnHandler_.Close();
            serverConnHandler_.Object.Destroy();
        }
        base.Reset();
    }
}
