/*
 * Classifies a dice roll; GameEndPacket carries one in its diceRollType field.
 */
namespace Duzu;

public enum DiceRollType
{
    DEFAULT = 0,
    REROLL_TIMED_OUT = 1,
    ROLL_DURING_PAWN_MOVE = 2,
    REROLL_USED = 3,
}
