namespace Duzu;

/// <summary>The league that a player is in.</summary>
public sealed class UserGetLeagueObject
{
    public string id = "";
    /// <summary>0 before the first season.</summary>
    public int league;
    /// <summary>Seconds until the season ends.</summary>
    public long expiry;
    /// <summary>Of the last season, when it waits to be granted.</summary>
    public LeagueResults? result;
}

public sealed class LeagueResults
{
    /// <summary>Above 0 for those who went up, below for those who went down.</summary>
    public int change;
    public long chips, points;
    public int rank, newLeague;
    public string leagueId = "";
    public JSONNode rewardsV2 = JSONNode.None;
    public LeaguePlayerResult[] players = [];
}

public sealed class LeaguePlayerResult
{
    public string pid = "";
    public int change, rank;
    public long points;
}

/// <summary>The leagues that a player has been in.</summary>
public sealed class LeagueHistoryStats
{
    public int bestLeague_, totalPromoteCount_;
    /// <summary>How often the player went up, by the league reached.</summary>
    public Dictionary<int, int> promoteCount_ = [];

    public static LeagueHistoryStats From(JSONNode node)
    {
        var promotions = node["promoteCount"].Entries.Where(p => int.TryParse(p.Key, out _)).ToDictionary(p => int.Parse(p.Key), p => p.Value.Int);
        return new() { bestLeague_ = node["bestLeague"].Int, promoteCount_ = promotions, totalPromoteCount_ = promotions.Values.Sum() };
    }
}
