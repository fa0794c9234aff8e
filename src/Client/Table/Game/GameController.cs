using SkiaSharp;

namespace Duzu;

/// <summary>
/// The hub of the match in progress: starts it, holds its link and its rule handler, hands out its messages, and clears
/// up after it. One match follows another; between two there is no rule handler.
/// </summary>
public sealed partial class GameController : AbstractController<GameController>, IGamePacketHandler
{
    private static readonly SKColor noColor_ = new(255, 0, 0);

    private GameConnectionHandler serverConnHandler_ = null!;
    private GameSimulator simulation_ = null!;
    private TurnBacklog backlog_ = null!;
    private BaseDuzuGameHandler? currentRule;
    private GameStartValues tempCacheValues_ = new();
    private SKColor myColor_ = noColor_;
    /// <summary>As in this game, or as the player has chosen since.</summary>
    private SKColor nextColor_ = noColor_;
    private long joinStartTime_;
    private bool joiningRoom;
    /// <summary>The player is leaving: turns that still come are ignored.</summary>
    private bool quittingGame;

    public GameServers Servers { get; private set; } = null!;
    public RematchPlugin RematchPlugin { get; private set; } = null!;
    public GameFeatureDataSystem FeatureData { get; } = new();
    public GameInputDispatcher InputDispatcher { get; } = new();

    public Game? Game => currentRule?.Model;
    public BaseDuzuGameHandler? CurrentGameHandler => currentRule;
    public RuleType RuleType => Game?.RuleType ?? tempCacheValues_.RuleType;
    public RoomJoinFlow FlowId => tempCacheValues_.flowId;
    internal GameStartValues LastStart => tempCacheValues_;
    /// <summary>What the last start has to do with a tournament.</summary>
    public TournamentGameMetaInfo GetTournamentGameMetaInfo() => tempCacheValues_.TournamentMetaInfo;
    public bool isTournamentRoom() => GetTournamentGameMetaInfo().IsTournament;
    public bool HasDeclined => GetTournamentGameMetaInfo().IsJoinRejected;

    private readonly HashSet<Func<bool>> holds_ = [];

    /// <summary>A feature that shows something after the last move holds the result back.</summary>
    public void HoldResultWhile(Func<bool> isShowing) => holds_.Add(isShowing);
    public bool HasBlockedGameScene() => holds_.Any(isShowing => isShowing());

    private static void Run(IAction action) => ActionController.Instance.RunAction(action);
    /// <summary>Who plays here. The player joined under this id, and keeps it when a login that ends meanwhile brings another.</summary>
    private string Pid { get; set; } = "";

    protected override void Initialize()
    {
        serverConnHandler_ = GameConnectionHandler.Create(this);
        Servers = new(this, serverConnHandler_);
        RematchPlugin = new(this);
        simulation_ = new(this, ProcessMessage);
        backlog_ = Object.AddComponent<TurnBacklog>();
        Listen(serverConnHandler_);
        UserController.Instance.RoomSwitcher = this;
        ApplicationController.Instance.PlaysAlone = () => SceneController.Instance.IsInGame() && NullableInstance?.IsOffline() == true;
        RegisterHandlers();
    }

    protected override void OnEnabled()
    {
        SceneController.Instance.OnGameSceneLoaded += OnGameSceneLoaded;
        SceneController.Instance.OnLobbySceneLoaded += OnLobbySceneLoaded;
        GamePlayer.OnPowerupStateChanged += OnPowerupStateChanged;
        Follow(PaymentController.Instance.PaymentSucsessfull, SendPurchaseDoneRequest);
        Follow(PawnSelectionController.Instance.OnPawnColorChanged, color => nextColor_ = color);
    }

    private void OnPowerupStateChanged(string pid) => currentRule?.OnAnyPlayerPowerupStateChanged(pid);

    protected override void OnDisabled()
    {
        GamePlayer.OnPowerupStateChanged -= OnPowerupStateChanged;
        if (SceneController.NullableInstance is not { } scenes) return;
        scenes.OnGameSceneLoaded -= OnGameSceneLoaded;
        scenes.OnLobbySceneLoaded -= OnLobbySceneLoaded;
    }

    /// <summary>Drops the match with all that belongs to it. The server isn't told: that is <see cref="Disconnect"/>.</summary>
    public void ResetOldGame()
    {
        TWLogger.Log($"GameController::ResetOldGame game becoming null:{Game?.InstanceId}");
        DropGame();
        CloseOfflinePlayers();
        indexShift_ = 0;
        tempCacheValues_ = new();
        myColor_ = noColor_;
        joinStartTime_ = 0;
        joiningRoom = startGameSent_ = false;
        UserController.Instance.RemoveReceiptFetchListener(RetryJoin);
        GamePlayUiEventSystem.Instance.Dispatch(GamePlayUiEvent.GameReset);
    }

    private void DropGame()
    {
        currentRule = null;
        simulation_.ResetSimulatedPackets();
        backlog_.Clear();
        RematchPlugin.Reset();
        InputDispatcher.Clear();
        GameToasterQueueManager.NullableInstance?.ClearQueue();
    }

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
