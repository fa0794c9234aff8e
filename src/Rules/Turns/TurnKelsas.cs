namespace Duzu;

/// <summary>Rolls and settles the turn.</summary>
public sealed class DiceRollKelsa(LocalGamePlayer player, DiceRollActionPacket diceRollPacket) : AbstractLocalKelsa
{
    public override void ProcessKelsa()
    {
        // A value that was held for a re-roll is dropped for this one.
        player.RestoreDiceRollCheckPointAndClear();
        room_.Roll(player, diceRollPacket.MP.PUI);
    }
}

/// <summary>Rolls, and holds the value until the player keeps it or rolls again.</summary>
public sealed class SelfDiceRollKelsa(LocalGamePlayer player) : AbstractLocalKelsa
{
    public override void ProcessKelsa()
    {
        player.SetCheckPointForReroll();
        var value = room_.TakeDiceRoll(player);
        room_.RecordRoll(player, value);
        State.GameStateEnum = GameStateEnum.WAITING_FOR_ROLL_TIMEOUT_PACKET;
        room_.BroadcastSelfRoll(player, value);
    }
}

/// <summary>The held value stands: the time for a re-roll is over, or the player has moved with it.</summary>
public sealed class DiceRollTimeOutKelsa(LocalGamePlayer player, PawnMoveActionPacket? move) : AbstractLocalKelsa
{
    public override void ProcessKelsa()
    {
        player.ClearDiceRollCheckPoint();
        room_.postDiceRoll(player, player.PrevDiceRollValue, move == null ? DiceRollType.REROLL_TIMED_OUT : DiceRollType.ROLL_DURING_PAWN_MOVE);
    }

    public override AbstractLocalKelsa? GetNextKelsa() =>
        move != null && State.GameStateEnum == GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION ? new PawnMovementKelsa(player, move) : base.GetNextKelsa();
}

/// <summary>Takes the held value back and plays the one that the re-roll gives.</summary>
public sealed class DiceReRollKelsa(LocalGamePlayer player) : AbstractLocalKelsa
{
    public override void ProcessKelsa()
    {
        player.RestoreDiceRollCheckPointAndClear();
        var value = player.GetAndResetRerollDebugValue() is var ordered and >= 1 ? ordered : room_.GetStoredDiceReRollForPowerup(player);
        room_.RecordRoll(player, value);
        room_.postDiceRoll(player, value, DiceRollType.REROLL_USED);
    }
}

/// <summary>Moves the pawn that the player chose.</summary>
public sealed class PawnMovementKelsa(LocalGamePlayer player, PawnMoveActionPacket pawnMovePacket) : AbstractLocalKelsa
{
    public override void ProcessKelsa()
    {
        // A player may leave the choice to the room.
        var chosen = pawnMovePacket.MP.PPI >= 0 ? pawnMovePacket : room_.ChooseMove(player) ?? pawnMovePacket;
        room_.ProcessPawnMove(player, chosen.MP.IN, chosen.MP.PPI, chosen.MP.MCT);
    }
}
