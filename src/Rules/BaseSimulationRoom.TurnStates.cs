namespace Duzu;

// The turn machine: a state takes a message or completes itself, does its work, and names the state that follows.
public abstract partial class BaseSimulationRoom
{
    private static readonly DiceRollActionPacket plainRoll_ = new(-1, "0");
    private const int MaxJoinAttempts = 51;
    private IDisposable? rerollTimeOut_;

    public AbstractLocalKelsa? CurrentKelsa { get; private set; }

    /// <summary>Hands a player's message to the state of the turn.</summary>
    /// <returns>False when the player may not send it, or not now.</returns>
    public bool ProcessMessage(string pid, WsGameMessage message) => CurrentKelsa?.ProcessUserInput(pid, message) ?? false;

    /// <summary>Does what the room waits for, as the computer would: for computer players, and for people who let the time run out.</summary>
    public bool PlayFor(LocalGamePlayer player)
    {
        if (State.GameStateEnum != GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION)
            return ProcessMessage(player.Pid, plainRoll_);
        return ChooseMove(player) is { } move && ProcessMessage(player.Pid, move);
    }

    /// <summary>Whether the player may move that seat's pawns: its own, or a teammate's once the own ones are home.</summary>
    internal bool MayMovePawnsOf(LocalGamePlayer player, int seat) => State.SeatedPlayers[seat] is { } owner && PlaysFor(player, owner);

    /// <summary>Whether the player may make that move with the value it rolled.</summary>
    public bool CanMove(LocalGamePlayer player, int seat, int pawnId) => MayMovePawnsOf(player, seat) && IsValidMove(seat, pawnId, player.PrevDiceRollValue);

    internal void CompleteKelsa()
    {
        if (CurrentKelsa is not { } done) return;
        host_.Log?.Invoke($"Simulator kelsa state completed - kelsaName : {done.GetKelsaName()} state : {State.GameStateEnum}");
        done.ProcessKelsa();
        if (done.GetNextKelsa() is { } next) SkipToKelsa(next);
        else
        {
            CurrentKelsa = null;
            host_.Statistics?.CountV2("debug", 1, "kelsa_debug", done.GetKelsaName(), $"{State.GameStateEnum}");
        }
        host_.Log?.Invoke($"Simulator kelsa state  next kelsa - kelsaName : {CurrentKelsa?.GetKelsaName()} state : {State.GameStateEnum}");
    }

    private void InitializeKelsa()
    {
        State.GameStateEnum = GameStateEnum.PRE_GAME_START;
        SkipToKelsa(new PreGameStartKelsa());
    }

    private void SkipToKelsa(AbstractLocalKelsa kelsa)
    {
        CurrentKelsa = kelsa;
        kelsa.Initialize(this);
        kelsa.StartKelsa();
    }

    /// <summary>Starts the time in which a roll can still be taken back.</summary>
    internal void StartRerollTimeOut(Action action)
    {
        StopRerollTimeOut();
        rerollTimeOut_ = host_.After(RerollConf.SimulationRerollTimeOut, action);
    }

    internal void StopRerollTimeOut() => rerollTimeOut_?.Dispose();

    /// <summary>Makes a roll final that could still be taken back.</summary>
    public void KeepRoll()
    {
        if (State.GameStateEnum != GameStateEnum.WAITING_FOR_ROLL_TIMEOUT_PACKET) return;
        State.GameStateEnum = GameStateEnum.REROLL_TIMEOUT;
        CompleteKelsa();
    }

    internal void StartGame(int botCount)
    {
        var attempts = 0;
        while (botCount > 0 && State.SeatedPlayers.Count < SeatMap.Seats)
        {
            if (attempts++ == MaxJoinAttempts)
            {
                CountFailure("stuck_infinite");
                return;
            }
            if (AIManager.AddBot()) botCount--;
            else CountFailure("try_fail");
        }

        void CountFailure(string what) => host_.Statistics?.CountV2("button", -1, "offline_game_start", what);
    }

    internal void CollectBoot()
    {
        foreach (var player in State.SeatedPlayers) player.ActivatePlayer();
        State.CurrentIndex = 0;
        if (State.SeatedPlayers[0] == null) MoveToNextUser();
        OnGameStart();
        messenger_.BroadcastBootCollect(this);
    }

    internal void EndGame()
    {
        var current = State.GetCurrentActiveUser();
        if (current != null) GameEndMetaData.SelfGameCompleted = current.SelfGameCompleted;
        var scores = GetPlayerScoreInformation(NeedsWinner);
        RetireRemainingPlayers();
        DeactivateRoom();
        messenger_.BroadcastGameEndPacket(this, GameEndMetaData, scores);
        GameEndMetaData = new();
        AIManager.RemoveAllBots();
    }

    /// <summary>What the player's next roll will show with a power-up. A plain roll stays the same until it is made.</summary>
    public int GetStoredDiceRollForPowerup(LocalGamePlayer player, Powers power) => power != Powers.NONE ? GetDiceRollValue(player, power.Faces())
        : player.StoredDiceRoll = player.StoredDiceRoll > 0 ? player.StoredDiceRoll : GetDiceRollValue(player.Index);

    /// <summary>What the next roll would show if the player took it back.</summary>
    public int GetStoredDiceReRollForPowerup(LocalGamePlayer player) =>
        player.StoredDiceReRoll = player.StoredDiceReRoll > 0 ? player.StoredDiceReRoll : GetDiceRollValue(player.Index);

    /// <summary>Goes on in the middle of a game, with a roll of that player.</summary>
    public void GoOnWith(LocalGamePlayer player)
    {
        State.CurrentIndex = player.Index;
        State.GameStateEnum = GameStateEnum.WAITING_FOR_ROLL_ACTION;
        SkipToKelsa(new UserInputKelsa(player));
    }

    public void BroadcastSelfRoll(LocalGamePlayer player, int value) =>
        messenger_.BroadcastSelfRollAck(this, new()
        {
            Player = player, Index = player.Index, DiceRoll = value, AwaitsMove = !IsWasteTurn(player), PowerupId = "", Turn = TurnMetaData,
        });
}
