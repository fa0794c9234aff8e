namespace Duzu;

/// <summary>Where players of the game meet. Without an address a page isn't there.</summary>
public sealed class CommunityConfiguration
{
    /// <summary>Who has that level and hasn't been everywhere is led there at a happy moment, not before so many seconds have passed since.</summary>
    public int minimumUserLevel;
    public long cooldownPeriodInSeconds;
    /// <summary>Who has paid that much for the game sees the special ones, too.</summary>
    public float payerThresholdForEliteInUSD;
    public List<CommunityInfo> communities = [];
    /// <summary>Where players tell others how they like the game.</summary>
    public string reviews = "";
}

public sealed class CommunityInfo
{
    /// <summary>Stays the same when all else changes.</summary>
    public string name = "";
    /// <summary>As they stand, or the names of texts.</summary>
    public string title = "", description = "";
    public bool is_special;
    /// <summary>"chat", of the game's pictures; or one that lies with the server.</summary>
    public string icon_url = "globe";
    /// <summary>The first of them that is a page opens.</summary>
    public string app_url = "", browser_url = "";
}

/// <summary>When players are asked to tell others how they like the game: 2 after a victory, 0 never.</summary>
public sealed class RateUsConfig
{
    public int placement;
}
