namespace Duzu;

/// <summary>Coins seized from a player who broke the rules, and what it takes to get free.</summary>
public sealed class JailingData
{
    public long coinsSeized;
    public float bailAmount;
    public bool isBlocked;
    public string coinPackId = "";
}
