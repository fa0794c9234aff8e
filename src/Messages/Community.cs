namespace Duzu;

/// <summary>Where players of the game meet, and what else its makers have made. Without an address a thing isn't there.</summary>
public sealed class CommunityPages
{
    public List<CommunityInfo> communities = [], games = [];
    /// <summary>Where players tell others how they like the game.</summary>
    public string reviews = "";
}

public sealed class CommunityInfo
{
    /// <summary>Stays the same when all else changes.</summary>
    public string name = "";
    /// <summary>As they stand, or the names of texts.</summary>
    public string title = "", description = "";
    /// <summary>"chat", of the game's pictures.</summary>
    public string picture = "globe";
    public string browser_url = "";
}
