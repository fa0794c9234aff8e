namespace Duzu;

/// <summary>What the player has seen of a race: from there its next picture moves on.</summary>
public sealed class RaceCacheModel
{
    /// <summary>Each try at a level has another one.</summary>
    public string seasonId = "";
    public string currentLevelId = "";
    public List<RacePlayerProgressCacheEntry> playerProgress = [];
    /// <summary>The first first.</summary>
    public List<string> rankedPlayerPids = [];
    /// <summary>The player knows the invitation, and has taken off.</summary>
    public bool hasSeenIntro;
}

public sealed class RacePlayerProgressCacheEntry
{
    public string pid = "";
    /// <summary>Points, of so many.</summary>
    public int progress, milestone;
}
