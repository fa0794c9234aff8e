namespace Duzu;

/// <summary>How a place for rewarded advertisements stands today.</summary>
public sealed class AdPlacement
{
    public int shown, limit;
    public long coins, cash;
    /// <summary>By which a chest is open earlier.</summary>
    public int minutes;
    /// <summary>Of the collection event.</summary>
    public int tokens;
}

/// <summary>A clip was watched to its end.</summary>
public sealed class WatchedAd
{
    public string placement = "";
    /// <summary>What it was watched for, where a placement serves several things.</summary>
    public Dictionary<string, string> parameters = [];
}

/// <summary>Times in which nobody has to watch clips, and the player's own.</summary>
public sealed class NoAdsConfig
{
    public List<NoAdsPack> packs = [];
    /// <summary>Milliseconds that are left; 0 for none, -1 for ever.</summary>
    public long timeLeft;
}

public sealed class NoAdsPack
{
    public string pkgId = "";
    /// <summary>In dollars.</summary>
    public double price;
    /// <summary>-1 for ever.</summary>
    public int days;
    /// <summary>Not before the player's time is over.</summary>
    public bool isGreyed;
}
