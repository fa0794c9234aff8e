namespace Duzu;

/// <summary>One state of a room's turn machine, made afresh for every entry.</summary>
public abstract class AbstractLocalKelsa
{
    protected BaseSimulationRoom room_ = null!;
    protected LocalGameState State => room_.State;

    public void Initialize(BaseSimulationRoom room) => room_ = room;

    /// <summary>The state's name, for logs and statistics.</summary>
    public string GetKelsaName() => GetType().Name;

    /// <summary>Begins the state. One that waits for nobody is complete at once.</summary>
    public virtual void StartKelsa() => room_.CompleteKelsa();

    /// <returns>Whether the state took the message.</returns>
    public virtual bool ProcessUserInput(string pid, WsGameMessage message) => false;

    public virtual void ProcessKelsa() { }

    /// <summary>The state that follows; null when there is none.</summary>
    public virtual AbstractLocalKelsa? GetNextKelsa() => State.GameStateEnum switch
    {
        GameStateEnum.WAITING_FOR_ROLL_ACTION or GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION or GameStateEnum.WAITING_FOR_ROLL_TIMEOUT_PACKET =>
            State.GetCurrentActiveUser() is { } player ? new UserInputKelsa(player) : null,
        GameStateEnum.PRE_GAME_START => new PreGameStartKelsa(),
        GameStateEnum.BOOT_COLLECTION => new BootCollectKelsa(),
        GameStateEnum.GAME_END => new GameEndKelsa(),
        GameStateEnum.GAME_INACTIVE => new IdleKelsa(),
        _ => null,
    };
}
