namespace Duzu;

/// <summary>How a move that changes the streak is shown.</summary>
/// <param name="move">What the player does, or suffers.</param>
/// <param name="image">The picture of the move.</param>
/// <param name="textLocalizationKey">The token of the move's name.</param>
public sealed record InGameStreakMoveDefinition(GamePlayAction move, string image, string textLocalizationKey)
{
    public static readonly InGameStreakMoveDefinition[] All =
    [
        new(GamePlayAction.ROLL_SIX, "Art/die-6", "IGS_ROLL_SIX"),
        new(GamePlayAction.LAND_SAFE, "Art/cell-safe", "IGS_LAND_SAFE"),
        new(GamePlayAction.ENTER_HOME_LANE, "Art/home", "IGS_ENTER_HOME_LANE"),
        new(GamePlayAction.PAWN_KILL, "Art/capture-sword", "IGS_PAWN_KILL"),
        new(GamePlayAction.REACH_HOME, "Art/pawn-home", "IGS_REACH_HOME"),
        new(GamePlayAction.PAWN_CAPTURED, "Art/skull", "PAWN_CAPTURED"),
    ];
}
