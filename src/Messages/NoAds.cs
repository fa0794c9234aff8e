namespace Duzu;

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
