namespace Duzu;

public interface IGamePacketHandler
{
    /// <param name="message">What the player says to the server.</param>
    /// <param name="userIdx">The seat that says it, where several people share the device; -1 otherwise.</param>
    void SendPacket(WsGameMessage message, int userIdx);
}

/// <summary>Where the turn of the player on this device stands, for the buttons beside the dice.</summary>
public enum PowerupState
{
    START = 0,
    SELF_ROLL_RECIEVED = 1,
    REROLL_TIMEOUT = 2,
    REROLL_CLICKED = 3,
    TURN_END = 4,
}

/// <param name="WinMeta">How the game ended.</param>
/// <param name="RematchAvailable">Whether the table can play again.</param>
/// <param name="RematchTimer">Milliseconds left to agree on it.</param>
public readonly record struct RuleGameEndMeta(WinMeta WinMeta, bool RematchAvailable, long RematchTimer);

/// <summary>
/// One match on the client. For each message it first brings the model up to date, then queues what is to be seen. It
/// decides nothing: the server does. The variants differ in what they show.
/// </summary>
public abstract partial class BaseDuzuGameHandler : IGameInputHandler
{
    private readonly IGamePacketHandler packetHandler;

    public Game Model { get; }
    protected ref readonly GameRule RuleConfig => ref rule_;
    private readonly GameRule rule_;
    /// <summary>Whether the player has asked for a re-roll, and its value hasn't come yet.</summary>
    private bool rollsAgain_;

    protected BaseDuzuGameHandler(Game game, IGamePacketHandler packetHandler, GameInputDispatcher inputDispatcher)
    {
        Model = game;
        this.packetHandler = packetHandler;
        rule_ = GameRulesConfiguration.Packed.Rules[game.RuleType];
        inputDispatcher.SetInputHandler(this);
    }

    protected int MyIndex => Model.MyIndex;
    public virtual bool isRushMode() => false;

    protected static void Run(IAction action) => ActionController.Instance.RunAction(action);

    public virtual void Clean() => Run(ActionResetGameScene.Create());

    /// <summary>Sets the whole board up from the model: at a join, when the scene is ready, and after a gap.</summary>
    public virtual void Initialize(bool reset)
    {
        Clean();
        Run(ActionInitializeBoard.Create(reset));
        // Who is home while others play on keeps the crown, and hears of it also when the line was away.
        if (Model.IsActive() && Model.WinMeta is { } finish)
        {
            Run(ActionShowCrown.Create(finish));
            if (!Model.IsOfflineGame) ShowFinish(finish);
        }
        logMyCashAndPowerupPrice("initialize");
        if (Model.IsPrivate() && !Model.IsActive() && !Model.IsInRematch())
            ActionController.Instance.RunActionInNextFrame(ActionJoinPrivateTable.Create(Model.AmIHost(), Model.PrivateRoomKey,
                Model.BetAmount, Model.PrivateGameType));
    }

    /// <summary>Cuts short what is still moving: the pawns go where they belong.</summary>
    public void ResetActions(bool onlyResetEvents)
    {
        ActionController.Instance.OnStateChangeEvent(new ResetBoardEventArgs());
        if (onlyResetEvents) return;
        Run(ActionRefreshPawnPos.Create());
        Run(ActionStackAllPawn.Create(false));
    }

    public void ProcessGameStartPacket(BootCollectPacket packet)
    {
        Model.ProcessGameStartPacket(packet);
        Run(ActionStartGame.Create(true));
        Run(ActionUpdateBoardOwnerName.Create());
    }

    /// <returns>Whether the newcomer changed the table's bet.</returns>
    public bool ProcessRoomJoinUpdate(RoomJoinUpdatePacket packet)
    {
        Model.ProcessNewUserJoin(packet);
        if (packet.BetAmount < 0 || packet.BetAmount == Model.BetAmount) return false;
        Model.ChangeBet(packet.BetAmount);
        return true;
    }

    public void ProcessSitOnTablePacket(JoinTablePacket packet)
    {
        Model.SetIndexOfNewPlayer(packet);
        Initialize(false);
        Run(ActionPlayerJoin.Create(packet.UserId, Model.HostPid));
    }

    public void ProcessUserLeave(UserLeavePacket packet)
    {
        var seat = Model.GetPlayerById(packet.Pid)?.Index ?? -1;
        var previous = Model.CurrentIndex;
        Model.ProcessUserLeave(packet);
        OnUserLeave(packet.Pid, seat);
        if (Model.IsTeamGame()) Run(ActionShow2v2PreGameStart.Create(true));
        if (packet.NextIndex < 0) return;
        StopTurnTimer(previous);
        UpdateTurnTimer(packet.NextIndex, Model.RoomInfo.PawnTimer, "user_leave");
    }

    protected virtual void OnUserLeave(string pid, int seat) => Run(ActionPlayerLeave.Create(pid, seat));

    public void ProcessStandUp(StandupPacket packet)
    {
        Model.UpdateStandup(packet);
        Run(ActionStandup.Create(packet.Index, packet.NextIndex, packet.UserId));
    }

    public void ProcessReinitializeAck(ReinitializeAckPacket packet)
    {
        Model.ProcessReinitializeAck(packet);
        if (packet.ReplaceInfo is { NewPid.Length: > 0 } replaced)
        {
            Run(ActionReplaceUserinBoard.Create(replaced.NewPid, replaced.PrevPid));
            return;
        }
        ActionController.Instance.StopAllActions(true);
        Initialize(false);
    }

    public void ProcessReconnectAck() => Run(ActionUpdateBoardOwnerName.Create());

    public void ProcessCountDownStart(CountdownStartPacket packet)
    {
        Model.SetCountDownStart(packet);
        Run(ActionStartCountDown.Create());
        Run(ActionDisableInviteButtons.Create());
        // Where several players have brought a board, a draw among them is shown, which then lays the board.
        if (!Model.CanPlayBoardSelection() && Model.GetSelectedBoardUserName().Length > 0 && BoardLoader.Instance.IsOutdated) Run(ActionInitNewBoard.Create());
    }

    /// <summary>Keeps a new level, which is celebrated in the lobby.</summary>
    public void onLevelUpdate(int level, long levelUpCoins) => Model.GetMyPlayer()?.OnLevelUp(level, levelUpCoins);
}
