namespace Duzu;

/// <summary>What a player chose for the match.</summary>
public sealed class PlayerGamePrefServerPacket
{
    /// <summary>Whether the player wants to be offered re-rolls.</summary>
    public bool RRE = true;
}
