namespace Duzu;

public enum SnapPortStatus { SUCCESS = 1, INVALID_SNAP_ID = 2, ALREADY_CLAIMED = 3 }

/// <summary>Who the player was in the earlier version of the game.</summary>
public sealed class PortSnapUser
{
    public string snapId = "";
}

public sealed class SnapPortResponse
{
    public SnapPortStatus returnCode;
    public int attemptsLeft;
}
