namespace Duzu;

/// <summary>The state of a game room as the server reports it.</summary>
public enum RoomState
{
    INACTIVE = 0,
    WAITING_FOR_PLAYERS = 1,
    COUNTDOWN = 2,
    ACTIVE = 3,
    WAITING_FOR_REMATCH = 4,
    UNINITIALIZED = 5,
    REMATCH = 6,
}
