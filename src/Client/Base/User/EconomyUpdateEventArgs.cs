namespace Duzu;

/// <summary>What one change did to the balances.</summary>
public sealed class EconomyUpdateEventArgs : EventArgs
{
    public bool CoinsUpdated { get; init; }
    public bool CashUpdated { get; init; }
    /// <summary>The balance before; 0 where it was not updated.</summary>
    public long PrevCoinsValue { get; init; }
    public long PrevCashValue { get; init; }
    /// <summary>Seconds for which a display counts to the new balance; -1 lets it choose.</summary>
    public float Duration { get; init; } = -1;
    /// <summary>Whether the display also shows what was gained.</summary>
    public bool ShowDifference { get; init; }
}
