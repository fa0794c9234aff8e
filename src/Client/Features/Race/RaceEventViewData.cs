namespace Duzu;

/// <summary>Somebody in a race.</summary>
public sealed class PlayerRaceEventData
{
    private const string Computer = "BOT";

    public string Pid = "", Name = "";
    /// <summary>Whether the name is only a stand-in, such as "Player 4", as the right one isn't known yet.</summary>
    public bool isUnnamed;
    public int Avatar;
    /// <summary>Whether the racer is a computer player.</summary>
    public bool isComputer => Pid.StartsWith(Computer, StringComparison.Ordinal);
    /// <summary>The racer's points; never more than lead to the finish.</summary>
    public int CurrentPoints;
    /// <summary>The racer's points when the player last looked.</summary>
    public int CachedProgress;
    /// <summary>The place, from 1; whoever has come in keeps it.</summary>
    public int Rank;
    /// <summary>The racer's seat, the same for all who look.</summary>
    public int seat;
}

/// <summary>How a race has ended for the player.</summary>
public sealed class RaceResult
{
    /// <summary>The key under which the server lets the result be collected.</summary>
    public string Key = "";
    public int rank;
    /// <summary>The rewards for the place; empty for places without any.</summary>
    public JSONNode[] reward = [];
    /// <summary>Whether the event is over.</summary>
    public bool isTimeOver;

    /// <summary>Whether the player goes on to the next level.</summary>
    public bool hasLevelUp => reward.Length > 0 && !isTimeOver;
}

/// <summary>The player's race: the present one, the next one, or one that is over until they have collected its result.</summary>
public sealed class RaceEventViewData
{
    /// <summary>The id of the event and its level: "raceHills-level2".</summary>
    public string eventId = "";
    /// <summary>The player's state: active in a race, paused between two races, and completed when the race is over.</summary>
    public FeatureUserState state = FeatureUserState.USER_NONE;
    public int currentLevel, target;
    /// <summary>How many points lead to the finish; at least 1.</summary>
    public int WayLength => Math.Max(1, target);
    /// <summary>The prizes for the first, the second and so on. Whoever comes in behind them gets nothing.</summary>
    public JSONNode[] rankRewardList = [];
    /// <summary>The race's id: each has its own.</summary>
    public string seasonId = "";
    /// <summary>The racers in the order of their places, the first first.</summary>
    public PlayerRaceEventData[] playersInfo = [];
    public RaceResult? result;

    public int HighestRewardRank => rankRewardList.Length;

    public RaceEventViewData() { }

    public RaceEventViewData(string eventId, EventConfig config, EventFeatureInfo info, PlayerRaceEventData[] playersInfo)
    {
        (this.eventId, state, seasonId, this.playersInfo) = (eventId, info.State, info.UniqueId, playersInfo);
        (currentLevel, target) = (GetLevelNumber(config), config.Milestones.LastOrDefault()?.Target ?? 0);
    }

    private static int GetLevelNumber(EventConfig config) => int.TryParse(config.ClientMeta?.RaceLevel, out var number) ? number : 1;

    /// <summary>Places the racers. Servers may name only the places of those who have come in, or none: then who is nearer is ahead.</summary>
    /// <param name="cachedRank">
    /// The place at which the player last saw a racer, from 1; 0 for whoever wasn't there. It decides among racers with equal points.
    /// </param>
    public void UpdateRanks(Func<string, int> cachedRank)
    {
        // The places of a race that is over stay as they are.
        if (state != FeatureUserState.USER_COMPLETED)
            foreach (var racer in playersInfo.Where(racer => racer.CurrentPoints < target)) racer.Rank = 0;
        // Some servers name the player's place only in the result.
        if (result is { rank: > 0 } told && Array.Find(playersInfo, RaceLevelController.IsMe) is { } me)
        {
            foreach (var racer in playersInfo.Where(racer => racer.Rank == told.rank)) racer.Rank = 0;
            me.Rank = told.rank;
        }
        var used = playersInfo.Select(racer => racer.Rank).ToHashSet();
        var next = 1;
        // A player who has reached the finish, but has no place from the server and finds all cups taken, has come in behind the others.
        var late = Array.Find(playersInfo, racer => RaceLevelController.IsMe(racer) && racer.Rank == 0 && racer.CurrentPoints >= target);
        if (HighestRewardRank < 1 || playersInfo.Count(racer => racer != late && racer.CurrentPoints >= target) < HighestRewardRank) late = null;
        foreach (var racer in playersInfo.Where(racer => racer.Rank == 0).OrderByDescending(racer => racer.CurrentPoints >= target)
            .ThenBy(racer => racer == late).ThenByDescending(racer => racer.CurrentPoints)
            .ThenBy(racer => cachedRank(racer.Pid) is > 0 and var rank ? rank : int.MaxValue).ThenBy(racer => racer.Pid, StringComparer.Ordinal))
        {
            while (!used.Add(next)) next++;
            racer.Rank = next;
        }
        playersInfo = [.. playersInfo.OrderBy(racer => racer.Rank)];
        foreach (var racer in playersInfo) racer.CurrentPoints = Math.Min(racer.CurrentPoints, target);
    }
}
