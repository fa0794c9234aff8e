namespace Duzu;

/// <summary>Why a room is joined; sent with the join.</summary>
public enum RoomJoinFlow { None = 0, Rematch = 1, RejoinOldRoom = 2, Ftue = 3, Online = 4, NewStartScreenPrivate = 5 }
