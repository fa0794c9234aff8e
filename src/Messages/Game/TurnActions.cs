namespace Duzu;

/// <summary>The parameters of an in-game action. The first one says which action it is.</summary>
public abstract class InGameActionParams(PlayerAction action)
{
    public PlayerAction PT = action;
}

/// <summary>The id that all actions in a match share; <see cref="PlayerAction"/> tells them apart.</summary>
public static class InGameAction
{
    public const string Id = "ia";
}

/// <summary>Something that a player does in a match.</summary>
public abstract class InGameAction<T> : WsGameMessage<T> where T : InGameActionParams, new()
{
    protected InGameAction() => MI = InGameAction.Id;
}

public sealed class PawnMoveActionPacket : InGameAction<PawnMovePacketParams>
{
    public PawnMoveActionPacket() { }
    public PawnMoveActionPacket(int userIdx, int pawnIndex, int usedDiceRollIndex) => MP = new() { IN = userIdx, PPI = pawnIndex, MCT = usedDiceRollIndex };
}

public sealed class PawnMovePacketParams() : InGameActionParams(PlayerAction.PawnMove)
{
    public int PPI;
    public int IN;
    /// <summary>Index of the dice value that the move uses.</summary>
    public int MCT;
}

public sealed class DiceRollActionPacket : InGameAction<DiceRollPacketParams>
{
    public DiceRollActionPacket() { }
    public DiceRollActionPacket(int userIndex, string powerupId) => MP = new() { IN = userIndex, PUI = powerupId };
}

public sealed class DiceRollPacketParams() : InGameActionParams(PlayerAction.DiceRoll)
{
    public int IN;
    public string PUI = "";
}

public sealed class RerollAction : InGameAction<RerollPacketsParams>;

public sealed class RerollPacketsParams() : InGameActionParams(PlayerAction.Reroll);

/// <summary>Whether the player wants to be offered re-rolls from now on.</summary>
public sealed class PlayerGamePrefUpdatePacket : InGameAction<PlayerGamePrefUpdateParams>
{
    public PlayerGamePrefUpdatePacket() { }
    public PlayerGamePrefUpdatePacket(bool enableReroll) => MP = new() { RRE = enableReroll };
}

public sealed class PlayerGamePrefUpdateParams() : InGameActionParams(PlayerAction.GamePrefUpdate)
{
    public bool RRE;
}

public sealed class PowerupSelectPacket : InGameAction<PowerupSelectPacketParams>
{
    public PowerupSelectPacket() { }
    public PowerupSelectPacket(string userId, string powerupId) => MP = new() { UID = userId, PUI = powerupId };
}

public sealed class PowerupSelectPacketParams() : InGameActionParams(PlayerAction.PowerupSelect)
{
    public string UID = "";
    public string PUI = "";
}

/// <summary>The player takes the turn back from the server.</summary>
public sealed class AutoPlayOffPacket : InGameAction<AutoPlayOffPacketParams>;

public sealed class AutoPlayOffPacketParams() : InGameActionParams(PlayerAction.AutoPlayOff)
{
    public bool AP;
}

/// <summary>Orders the next value of the dice; servers allow it against computer players only.</summary>
public sealed class DebugDicePacket : InGameAction<DebugDicePacketParams>
{
    public DebugDicePacket() { }
    public DebugDicePacket(int diceValue, bool isReroll, int secondDiceValue = 0) => MP = new() { MCT = diceValue, EMCT = secondDiceValue, RRD = isReroll };
}

public sealed class DebugDicePacketParams() : InGameActionParams(PlayerAction.DebugDice)
{
    public int MCT;
    /// <summary>The value of the second die, where there is one.</summary>
    public int EMCT;
    /// <summary>Whether the value is for a re-roll.</summary>
    public bool RRD;
}
