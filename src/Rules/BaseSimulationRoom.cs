namespace Duzu;

/// <summary>
/// One room's game by the rules: seats, dice, moves, captures, ranks. It draws nothing, keeps no clock and shares
/// nothing with other rooms, so a device plays one of them and a server hundreds. The variants differ in their board.
/// </summary>
public abstract partial class BaseSimulationRoom
{
    private readonly IRoomMessenger messenger_;
    private readonly IRoomHost host_;
    protected readonly Random rnd_;
    private GameRule rule_;
    private int maxWinners_;
    /// <summary>Numbers every movement of a pawn.</summary>
    private int pawnMoveNo;

    protected BaseSimulationRoom(IRoomMessenger messenger, IRoomHost host, Random random)
    {
        messenger_ = messenger;
        host_ = host;
        rnd_ = random;
        State = new(host);
        AIManager = new(this, host);
    }

    /// <summary>The room that plays by that rule.</summary>
    public static BaseSimulationRoom For(RuleType rule, IRoomMessenger messenger, IRoomHost host, Random random) => rule switch
    {
        RuleType.DASH_DEATH => new DashRoom(messenger, host, random),
        RuleType.PARCHEESI => new ParcheesiRoom(messenger, host, random),
        _ => new LocalRoom(messenger, host, random),
    };

    public LocalGameState State { get; }
    public LocalAIManager AIManager { get; }

    public string RoomId { get; private set; } = "";
    public string InstanceId => State.InstanceId;
    public RuleType RuleType { get; private set; }
    public GameType GameType { get; private set; }
    /// <summary>The rule table's row of this room's variant.</summary>
    public ref readonly GameRule GetGameRule() => ref rule_;
    public RoomState RoomState { get; private set; }
    public RoomInfo RoomInfo { get; set; } = new();

    /// <summary>How many players can finish before the game is over.</summary>
    public int MaxWinners { get => Math.Max(1, maxWinners_); set => maxWinners_ = value; }
    public int TurnCount { get; set; }
    public TurnMetaData TurnMetaData { get; } = new();
    public GameEndMetaData GameEndMetaData { get; private set; } = new();
    /// <summary>The results of the players who have left play, in that order.</summary>
    public List<PlayerEndMeta> RankVector { get; } = [];

    public long GameTimeLeft => State.GetRemainingTimeForGame();
    public bool IsActive() => RoomState == RoomState.ACTIVE;
    public bool IsTeamGame() => GameType == GameType.TYPE_2v2;
    /// <summary>Whether the game goes against the clock: captures score, and the score decides.</summary>
    public bool IsScoreBased() => RuleType == RuleType.RUSH;
    public LocalGamePlayer? GetPlayerById(string pid) => State.GetUser(pid);

    /// <param name="roomId">Servers name their rooms themselves.</param>
    public void Initialize(RuleType ruleType, GameType gameType, string? roomId = null) =>
        Initialize(GameRulesConfiguration.Packed.Rules[ruleType], gameType, roomId);

    public void Initialize(GameRule rule, GameType gameType, string? roomId = null)
    {
        host_.Log?.Invoke("LocalRoom::Initialize");
        rule_ = rule;
        RuleType = rule.rule;
        GameType = gameType;
        RoomId = roomId ?? $"Local_Game_{RuleType}_{gameType}_{host_.MillisecondsNow}";
        State.Init(RoomId);
        RoomState = RoomState.WAITING_FOR_PLAYERS;
        startingDice_ = Values(rule.StartingDice);
        doubleDice_ = Values(rule.DoubleDice);
        CalculateBoardValues();
        MarkCells();
        InitCaptureCheatVariables();
        InitializeKelsa();
    }

    /// <summary>Resets the room for another game with the same players, who have to sit down again.</summary>
    public void ResetGameState()
    {
        ReinitRoom();
        State.RemovedSeatedPlayers();
        State.CurrentIndex = -1;
        TurnCount = rollsInTurn_ = 0;
        RoomState = RoomState.WAITING_FOR_PLAYERS;
        InitializeKelsa();
    }

    private void ReinitRoom()
    {
        RankVector.Clear();
        foreach (var player in State.Players.Values) player.ResetOnSit();
    }

    public void DeactivateRoom()
    {
        RoomState = RoomState.INACTIVE;
        StopRerollTimeOut();
    }

    /// <summary>Ends the room: nothing of it runs on after this.</summary>
    public void DestroyRoom()
    {
        DeactivateRoom();
        AIManager.RemoveAllBots();
    }

    public LocalGamePlayer CreateNewPlayer(string pid, string name)
    {
        var player = new LocalGamePlayer();
        player.InitForLocalGame(pid, name);
        return player;
    }

    private static int Values(List<int>? dice)
    {
        var mask = 0;
        foreach (var value in dice ?? []) mask |= 1 << value;
        return mask;
    }
}
