namespace Duzu;

/// <summary>What it brings to bring somebody.</summary>
public sealed class ReferralTerms
{
    /// <summary>Coins for the newcomer, at once, and for the player, after the newcomer's first games.</summary>
    public long newcomer, host;
    public int games;
    /// <summary>Whom the player has been thanked for, and for how many they can be.</summary>
    public int friends, most;
    /// <summary>The player is a newcomer whom nobody has brought yet.</summary>
    public bool canEnter;
}
