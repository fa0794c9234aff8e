namespace Duzu;

/// <summary>What the player has seen of a race: from there its next picture moves on.</summary>
public sealed class RaceCacheModel
{
    public string raceId = "";
    /// <summary>Points, by player.</summary>
    public Dictionary<string, int> playerProgress = [];
    /// <summary>The first first.</summary>
    public string[] rankedPlayerPids = [];

    public static RaceCacheModel Of(string raceId, IEnumerable<PlayerRaceEventData> racers) => new()
    {
        raceId = raceId, playerProgress = racers.ToDictionary(racer => racer.Pid, racer => racer.CurrentPoints), rankedPlayerPids = [.. racers.OrderBy(racer => racer.Rank).Select(racer => racer.Pid)],
    };

    /// <summary>From 1; 0 for who wasn't there.</summary>
    public int RankOf(string pid) => Array.IndexOf(rankedPlayerPids, pid) + 1;
}

public static partial class DuzuCache
{
    public static RaceCacheModel RaceSeen { get => raceSeen_.Value ?? new(); set => raceSeen_.Value = value; }
    private static readonly CacheValue<RaceCacheModel?> raceSeen_ = Record<RaceCacheModel>(PerPlayer("RaceEventCache"));

    /// <summary>The event and level whose invitation the player knows.</summary>
    public static string RaceIntroSeen { get => raceIntroSeen_.Value; set => raceIntroSeen_.Value = value; }
    private static readonly CacheValue<string> raceIntroSeen_ = Text(PerPlayer("tw:t:race_intro"));
}
