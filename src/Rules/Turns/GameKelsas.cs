namespace Duzu;

/// <summary>Waits for nothing: the game is over.</summary>
public sealed class IdleKelsa : AbstractLocalKelsa
{
    public override void StartKelsa() { }
}

/// <summary>Waits for the start of the game, then fills up with computer players.</summary>
public sealed class PreGameStartKelsa : AbstractLocalKelsa
{
    public override void StartKelsa() { }

    public override bool ProcessUserInput(string pid, WsGameMessage message)
    {
        if (message is not GameStartActionPacket start) return false;
        room_.StartGame(start.MP.NB);
        State.GameStateEnum = GameStateEnum.BOOT_COLLECTION;
        room_.CompleteKelsa();
        return true;
    }
}

/// <summary>Starts the game, when there are enough players for one.</summary>
public sealed class BootCollectKelsa : AbstractLocalKelsa
{
    public override void ProcessKelsa()
    {
        if (State.SeatedPlayers.Count < 2)
        {
            State.GameStateEnum = GameStateEnum.PRE_GAME_START;
            return;
        }
        room_.CollectBoot();
        State.GameStateEnum = GameStateEnum.WAITING_FOR_ROLL_ACTION;
    }
}

/// <summary>Ranks everybody and says so. The room then waits to be taken down, or to be reset.</summary>
public sealed class GameEndKelsa : AbstractLocalKelsa
{
    public override void ProcessKelsa()
    {
        State.GameStateEnum = GameStateEnum.GAME_INACTIVE;
        room_.EndGame();
    }
}
