namespace Duzu;

/// <summary>Waits for the player whose turn it is.</summary>
public sealed class UserInputKelsa(LocalGamePlayer player) : AbstractLocalKelsa
{
    private WsGameMessage? recievedPacket_;

    public override void StartKelsa()
    {
        if (State.GameStateEnum == GameStateEnum.WAITING_FOR_ROLL_TIMEOUT_PACKET) room_.StartRerollTimeOut(OnRerollTimeOut);
        else room_.AIManager.OnInputAwaited(player);
    }

    public override bool ProcessUserInput(string pid, WsGameMessage message)
    {
        if (message is DebugDicePacket order)
        {
            if (!room_.TakesOrderedDice) return false;
            if (order.MP.RRD) player.DebugRerollValue = order.MP.MCT;
            else (player.DebugDiceValue, player.DebugSecondDiceValue) = (order.MP.MCT, order.MP.EMCT);
            return true;
        }
        if (pid != player.Pid || !IsExpected(message)) return false;
        recievedPacket_ = message;
        room_.CompleteKelsa();
        return true;
    }

    private bool IsExpected(WsGameMessage message)
    {
        var isRerollOpen = State.GameStateEnum == GameStateEnum.WAITING_FOR_ROLL_TIMEOUT_PACKET;
        return message switch
        {
            DiceRollActionPacket => isRerollOpen || State.GameStateEnum == GameStateEnum.WAITING_FOR_ROLL_ACTION,
            RerollAction => isRerollOpen,
            PawnMoveActionPacket move => (isRerollOpen || State.GameStateEnum == GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION)
                && room_.MayMovePawnsOf(player, move.MP.IN),
            _ => false,
        };
    }

    public override void ProcessKelsa()
    {
        room_.StopRerollTimeOut();
        if (recievedPacket_ == null) return;
        State.GameStateEnum = recievedPacket_ switch
        {
            DiceRollActionPacket roll when State.GameStateEnum == GameStateEnum.WAITING_FOR_ROLL_ACTION && IsPlain(roll.MP.PUI) && room_.CanReroll() =>
                GameStateEnum.PROCESSING_SELF_DICE_ROLL,
            DiceRollActionPacket => GameStateEnum.PROCESSING_DICE_ROLL,
            RerollAction => GameStateEnum.PROCESSING_REROLL,
            _ when State.GameStateEnum == GameStateEnum.WAITING_FOR_ROLL_TIMEOUT_PACKET => GameStateEnum.REROLL_TIMEOUT,
            _ => GameStateEnum.PROCESSING_PAWN_MOVEMENT,
        };
    }

    /// <summary>A roll without a power-up.</summary>
    private static bool IsPlain(string powerupId) => !int.TryParse(powerupId, out var id) || id == 0;

    public override AbstractLocalKelsa? GetNextKelsa() => State.GameStateEnum switch
    {
        GameStateEnum.PROCESSING_DICE_ROLL => new DiceRollKelsa(player, (DiceRollActionPacket)recievedPacket_!),
        GameStateEnum.PROCESSING_SELF_DICE_ROLL => new SelfDiceRollKelsa(player),
        GameStateEnum.PROCESSING_REROLL => new DiceReRollKelsa(player),
        GameStateEnum.REROLL_TIMEOUT => new DiceRollTimeOutKelsa(player, recievedPacket_ as PawnMoveActionPacket),
        GameStateEnum.PROCESSING_PAWN_MOVEMENT => new PawnMovementKelsa(player, (PawnMoveActionPacket)recievedPacket_!),
        _ => base.GetNextKelsa(),
    };

    private void OnRerollTimeOut()
    {
        if (room_.CurrentKelsa == this) room_.KeepRoll();
    }
}
