using System.Numerics;

namespace Duzu;

/// <summary>
/// The board of the game scene. It picks the one for the variant, turns it towards whoever plays on this device, and
/// knows where everything on it is. All places are those of the canvas.
/// </summary>
public sealed partial class Board : Component, ICellProvider
{
    /// <summary>The board's unit, in which offsets, flights and bursts are measured: this long on a board that isn't scaled.</summary>
    public const float Unit = 100;
    private const float HeartBeatInterval = 10;

    /// <summary>Holds the variant's own view, below the pawns.</summary>
    [Bound] private SceneObject BoardParent = null!;
    [Bound] public LandingMarks LandingMarks = null!;
    [Bound] private SceneObject SkullLayer = null!;
    [Bound] private ParticleEmitter confettiTemplate = null!;

    private readonly Dictionary<int, Picture> SkullPool = [];

    public AbstractBoard? CurrentBoard { get; private set; }
    public bool IsInitialized => CurrentBoard.Exists();

    protected override void OnStarted()
    {
        PopupController.Instance.HideAllActivePopups();
        TW.StatsController.CountV2("visit", 1, "game_screen", $"{(int)ApplicationController.Instance.TimeSinceAppLoad}", $"{GameController.Instance.RuleType}");
        DownloadManager.Instance.MarkInGame(true);
        TW.StatsController.CountV2("debug", 1, "boardDebug", "isdefault", $"{BoardLoader.Instance.IsUsingDefaultBoard}");
        Schedule(HeartBeat, HeartBeatInterval, HeartBeatInterval);
    }

    private static void HeartBeat()
    {
        if (!SessionController.Instance.OfflineLoad) TW.StatsController.CountV2("debug", 1, "hb", "duzuboard", GameController.Instance.Game?.InstanceId ?? "");
    }

    protected override void OnDestroyed()
    {
        DownloadManager.NullableInstance?.MarkInGame(false);
        ActionController.NullableInstance?.StopAllActions(false);
        GameToasterQueueManager.NullableInstance?.ClearQueue();
    }

    /// <summary>Sets everything up for the match.</summary>
    public void InitializeBoard(bool forceResetBoard)
    {
        if (forceResetBoard) CleanBoard();
        if (GameController.Instance.Game is not { } game)
        {
            TWLogger.LogException(new InvalidOperationException("Board::InitializeBoard Returned | MIGHT BE FATAL"));
            return;
        }
        if (!game.IsOfflineGame) initializeLoadingPlayerLayer(game);
        InitBoard();
        RearrangePlayers();
        UpdateBoardOwnerName();
        SetupGameStartState();
        TWLogger.Log("DuzuBoard InitializeBoard end");
    }

    public void InitBoard()
    {
        var rule = GameController.Instance.RuleType;
        if (CurrentBoard is not { } board || !board.IsSameBoard(rule))
        {
            CleanBoard();
            CurrentBoard = rule switch
            {
                RuleType.CLASSIC => AddComponent<ClassicBoard>(),
                RuleType.BOLT => AddComponent<BoltBoard>(),
                RuleType.RUSH => AddComponent<RushBoard>(),
                RuleType.DASH_DEATH => AddComponent<DashBoard>(),
                _ => throw new NotSupportedException($"There is no board for {rule}"),
            };
        }
        CurrentBoard.Init(TempController.Instance.GetRuleConfig(rule), GameController.Instance, BoardParent);
        TW.StatsController.CountV2("debug", 1, "boardDebug", "initBoard", $"{rule}", $"{BoardLoader.Instance.IsUsingDefaultBoard}");
    }

    public void RearrangePlayers()
    {
        CurrentBoard?.RearrangeBoard(GameController.Instance.ShiftIndex, GameController.Instance.Game?.SafeLocations ?? []);
        CurrentBoard?.UpdateBaseAndArrowWithPlayerColors();
    }

    public void SetupGameStartState() => CurrentBoard?.SetupGameStartState();

    public void CleanBoard()
    {
        CurrentBoard?.DestroyNow();
        CurrentBoard = null;
    }

    public DuzuCell? GetBoardCell(int cellIndex, int playerIndex, int pawnIndex) => CurrentBoard?.GetCell(cellIndex, playerIndex, pawnIndex);
    public Vector2 GetWorldPositionCell(int cellIndex, int userIndex, int pawnId) =>
        CurrentBoard?.GetWorldPositionCell(cellIndex, GameController.Instance.getModifiedComponentIndex(userIndex), pawnId) ?? default;
    public DuzuBase? GetPlayerBaseByIndex(int index) =>
        index < 0 ? null : CurrentBoard?.GetDuzuBaseAtIndex(GameController.Instance.getModifiedComponentIndex(index));
    /// <summary>The first cells of the way of the player on this device, from the start cell on.</summary>
    public List<DuzuCell> GetNTilesFromMyBase(int n) => CurrentBoard?.GetNTilesFromBase(n, GameController.Instance.MyIndex) ?? [];
    /// <summary>The last cells before the home of the player on this device.</summary>
    public List<DuzuCell> GetMyHomeLaneTiles(int n) => CurrentBoard?.GetLastNHomeLaneTiles(n, GameController.Instance.MyIndex) ?? [];
    public void UpdateHomeLaneLockStatus(bool lockStatus, int userIndex) => CurrentBoard?.UpdateHomeLaneLockStatus(lockStatus, userIndex);

    public Dictionary<int, Picture> GetSkullPool() => SkullPool;
    public SceneObject GetSkullLayer() => SkullLayer;

    /// <summary>The place in the world of a point that is given from the middle of the board, in its units.</summary>
    public Vector2 PlaceOf(Vector2 units) => Frame.ToWorld(units * Unit);

    /// <summary>Creates confetti, which falls and then removes itself.</summary>
    public ParticleEmitter SpawnConfetti()
    {
        var confetti = Views.Copy(confettiTemplate, confettiTemplate.Object.Parent!);
        confetti.Finished += confetti.Object.Destroy;
        return confetti;
    }
}
