namespace Duzu;

/// <summary>How a season of a leaderboard ended for the player.</summary>
public sealed class LbResult
{
    public long pastRank, playersBeaten;
    /// <summary>"COUNTRY" or "FRIENDS".</summary>
    public string lbType = "";
    public string countryName = "";
    /// <summary>"gems" are cash, "chips" are coins.</summary>
    public Dictionary<string, long> rewards = [];
}

/// <summary>What each friend owns.</summary>
public sealed class LeaderboardData
{
    /// <summary>Coins by player id.</summary>
    public Dictionary<string, long> CoinValues { get; } = [];

    public void Deserialize(JSONNode node)
    {
        foreach (var friend in node["data"]) CoinValues[friend["id"].Text.Split('_')[0]] = friend["chips"].Long;
    }
}
