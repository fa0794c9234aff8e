namespace Duzu;

/// <summary>A race as the player has last seen it. From there the balloons rise the next time.</summary>
public sealed class RaceCacheModel
{
    /// <summary>The race's id: each try at a level has its own.</summary>
    public string seasonId = "";
    public string currentLevelId = "";
    public List<RacePlayerProgressCacheEntry> playerProgress = [];
    /// <summary>The racers in the order of their places, the first first.</summary>
    public List<string> rankedPlayerPids = [];
    /// <summary>Whether the player has accepted the invitation, and begun the race.</summary>
    public bool hasSeenIntro;
}

public sealed class RacePlayerProgressCacheEntry
{
    public string pid = "";
    /// <summary>The racer's points when the player last looked, and how many lead to the finish.</summary>
    public int progress, milestone;
}
