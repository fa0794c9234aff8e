namespace Duzu;

/// <summary>Where players of the game meet, and what else its makers have made. Without an address a thing isn't there.</summary>
public sealed class CommunityPages
{
    public List<CommunityInfo> communities = [], games = [];
    /// <summary>Where players tell others how they like the game.</summary>
    public string reviews = "";
    /// <summary>Who has that level and hasn't been everywhere is led there after a victory, not before so many seconds have passed since.</summary>
    public int minimumUserLevel;
    public long cooldownPeriodInSeconds;
}

public sealed class CommunityInfo
{
    /// <summary>Stays the same when all else changes.</summary>
    public string name = "";
    /// <summary>As they stand, or the names of texts.</summary>
    public string title = "", description = "";
    /// <summary>Only for players who have paid for the game.</summary>
    public bool is_special;
    /// <summary>"chat", of the game's pictures; or one that lies with the server.</summary>
    public string picture = "globe";
    public string browser_url = "";
}
