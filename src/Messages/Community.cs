namespace Duzu;

/// <summary>The pages where players of the game meet. A page without an address isn't shown.</summary>
public sealed class CommunityConfiguration
{
    /// <summary>
    /// The lowest level at which a happy moment leads players to a page that they haven't seen, and the seconds between two such times.
    /// </summary>
    public int minimumUserLevel;
    public long cooldownPeriodInSeconds;
    /// <summary>How many US dollars a player must have paid for the game to see the special pages, too.</summary>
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
    /// <summary>The page's icon: one of the game's pictures, such as "chat", or one that lies with the server.</summary>
    public string icon_url = "globe";
    /// <summary>The page's addresses: the first of them that is a page opens.</summary>
    public string app_url = "", browser_url = "";
}

/// <summary>When players are asked to tell others how they like the game: 2 after a victory, 0 never.</summary>
public sealed class RateUsConfig
{
    public int placement;
}
