namespace Duzu;

/// <summary>What a player chose for the match.</summary>
public sealed class PlayerGamePrefServerPacket
{
    /// <summary>Re-rolls are on.</summary>
    public bool RRE = true;
}
