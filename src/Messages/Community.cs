namespace Duzu;

/// <summary>Where players of the game meet. Without an address a page isn't there.</summary>
public sealed class CommunityConfiguration
{
    /// <summary>The level from which players are led to pages that they haven't seen, at a happy moment, and the seconds that lie between two times.</summary>
    public int minimumUserLevel;
    public long cooldownPeriodInSeconds;
    /// <summary>What somebody has paid for the game at least who sees the special pages, too.</summary>
    public float payerThresholdForEliteInUSD;
    public List<CommunityInfo> communities = [];
    /// <summary>The page where players tell others how they like the game.</summary>
    public string reviews = "";
}

public sealed class CommunityInfo
{
    /// <summary>The name of the page, which stays the same when all else changes.</summary>
    public string name = "";
    /// <summary>The words of the page, as they stand or as names of texts.</summary>
    public string title = "", description = "";
    public bool is_special;
    /// <summary>"chat", of the game's pictures; or one that lies with the server.</summary>
    public string icon_url = "globe";
    /// <summary>The page's addresses: the first of them that is a page opens.</summary>
    public string app_url = "", browser_url = "";
}

/// <summary>When players are asked to tell others how they like the game: 2 after a victory, 0 never.</summary>
public sealed class RateUsConfig
{
    public int placement;
}
