namespace Duzu;

/// <summary>How a place for rewarded advertisements stands today.</summary>
public sealed class AdPlacement
{
    public int shown, limit;
    public long coins, cash;
    /// <summary>By which a chest is open earlier.</summary>
    public int minutes;
}

/// <summary>A clip was watched to its end.</summary>
public sealed class WatchedAd
{
    public string placement = "";
}
