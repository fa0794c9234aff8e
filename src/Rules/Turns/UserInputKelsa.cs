/*
 * Turns what the awaited player sends into the next step of the turn. ProcessUserInput checks a
 * message with Follow against the room's game state, writes the state that comes next, keeps the
 * following kelsa in next_ and completes this one. GetNextKelsa hands that kelsa out, or goes by
 * the game state when the wait ended without a message.
 */
namespace Duzu;

/// <summary>Waits for the player whose turn it is.</summary>
public sealed class UserInputKelsa(LocalGamePlayer player) : AbstractLocalKelsa
{
    /// <summary>
    /// Set only together with the game state, by an accepted message; null means that the wait
    /// ended in another way.
    /// </summary>
    private AbstractLocalKelsa? next_;

    public override void StartKelsa()
    {
        // Only a held roll has a clock here. In the other states AIManager learns that the
        // player's input is awaited.
        if (State.GameStateEnum == GameStateEnum.WAITING_FOR_ROLL_TIMEOUT_PACKET) room_.StartRerollTimeOut(OnRerollTimeOut);
        else room_.AIManager.OnInputAwaited(player);
    }

    public override bool ProcessUserInput(string pid, WsGameMessage message)
    {
        // An order of dice only stores values for a later roll. Neither the game state nor next_
        // changes, so the room goes on waiting and the player still has to roll.
        if (message is DebugDicePacket order)
        {
            if (!room_.TakesOrderedDice) return false;
            // An order fills either the re-roll value or the pair of first values, and leaves the
            // other as it was.
            if (order.MP.RRD) player.DebugRerollValue = order.MP.MCT;
            else (player.DebugDiceValue, player.DebugSecondDiceValue) = (order.MP.MCT, order.MP.EMCT);
            return true;
        }
        if (pid != player.Pid || Follow(message) is not { } next) return false;
        (State.GameStateEnum, next_) = next;
        // The new state and next_ must be in place before this call, because GetNextKelsa reads
        // them.
        room_.CompleteKelsa();
        return true;
    }

    /// <summary>Where a message leads from the state in which the room waits; null when it isn't expected there.</summary>
    private (GameStateEnum State, AbstractLocalKelsa Kelsa)? Follow(WsGameMessage message) => (State.GameStateEnum, message) switch
    {
        (GameStateEnum.WAITING_FOR_ROLL_ACTION, DiceRollActionPacket roll) when IsPlain(roll.MP.PUI) && room_.CanReroll() =>
            (GameStateEnum.PROCESSING_SELF_DICE_ROLL, new SelfDiceRollKelsa(player)),
        (GameStateEnum.WAITING_FOR_ROLL_ACTION or GameStateEnum.WAITING_FOR_ROLL_TIMEOUT_PACKET, DiceRollActionPacket roll) =>
            (GameStateEnum.PROCESSING_DICE_ROLL, new DiceRollKelsa(player, roll)),
        (GameStateEnum.WAITING_FOR_ROLL_TIMEOUT_PACKET, RerollAction) => (GameStateEnum.PROCESSING_REROLL, new DiceReRollKelsa(player)),
        (GameStateEnum.WAITING_FOR_ROLL_TIMEOUT_PACKET, PawnMoveActionPacket move) when room_.MayMovePawnsOf(player, move.MP.IN) =>
            (GameStateEnum.REROLL_TIMEOUT, new DiceRollTimeOutKelsa(player, move)),
        (GameStateEnum.WAITING_FOR_PAWN_MOVEMENT_ACTION, PawnMoveActionPacket move) when room_.MayMovePawnsOf(player, move.MP.IN) =>
            (GameStateEnum.PROCESSING_PAWN_MOVEMENT, new PawnMovementKelsa(player, move)),
        _ => null,
    };

    /// <summary>Whether a roll is made without a power-up.</summary>
    private static bool IsPlain(string powerupId) => !int.TryParse(powerupId, out var id) || id == 0;

    /// <summary>
    /// There may be no clock to stop: StartKelsa starts one only while a roll is held.
    /// </summary>
    public override void ProcessKelsa() => room_.StopRerollTimeOut();

    /// <summary>What follows when no message came: the time for a re-roll is over, or somebody has left.</summary>
    public override AbstractLocalKelsa? GetNextKelsa() =>
        next_ ?? (State.GameStateEnum == GameStateEnum.REROLL_TIMEOUT ? new DiceRollTimeOutKelsa(player, null) : base.GetNextKelsa());

    private void OnRerollTimeOut()
    {
        // The clock may run out when the room has already moved on. Comparing the object, not the
        // player, keeps it from ending a later wait of the same player.
        if (room_.CurrentKelsa == this) room_.KeepRoll();
    }
}
