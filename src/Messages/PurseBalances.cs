namespace Duzu;

/// <summary>What a player owns, with the number of the newest movement in their ledger: of two answers the one with the higher number is right.</summary>
public sealed class PurseBalances
{
    public long n, coins, cash, xp;
}
