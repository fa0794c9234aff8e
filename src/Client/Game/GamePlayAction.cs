namespace Duzu;

/// <summary>What a player can do in a game that the streak of a game counts.</summary>
public enum GamePlayAction
{
    NONE = 0,
    ROLL_SIX = 1,
    LAND_SAFE = 2,
    ENTER_HOME_LANE = 3,
    PAWN_KILL = 4,
    REACH_HOME = 5,
    PAWN_CAPTURED = 6,
    PAWN_OUT_FROM_BASE = 7,
}

public static class GamePlayActionParser
{
    /// <summary>The action of that exact name or number; none for anything else.</summary>
    public static GamePlayAction FromString(string? actionValue) => Enum.TryParse<GamePlayAction>(actionValue, out var action) ? action : GamePlayAction.NONE;
}
