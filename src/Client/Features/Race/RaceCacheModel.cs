namespace Duzu;

/// <summary>What the player has seen of a race: from there its next picture moves on.</summary>
public sealed class RaceCacheModel
{
    /// <summary>The race's id: each try at a level has its own.</summary>
    public string seasonId = "";
    public string currentLevelId = "";
    public List<RacePlayerProgressCacheEntry> playerProgress = [];
    /// <summary>The racers in the order of their places, the first first.</summary>
    public List<string> rankedPlayerPids = [];
    /// <summary>Whether the player knows the invitation, and has taken off.</summary>
    public bool hasSeenIntro;
}

public sealed class RacePlayerProgressCacheEntry
{
    public string pid = "";
    /// <summary>The player's points, and how many lead to the finish.</summary>
    public int progress, milestone;
}
