using Engine;

namespace Duzu;

/// <summary>One of the leagues. The lowest is number 1.</summary>
public sealed class LeagueDef
{
    /// <summary>"copper": its text and its badge.</summary>
    public string Name = "";
    /// <summary>The last rank that goes up; 0 in the highest league.</summary>
    public int PromotionIndex;
    /// <summary>The first rank that goes down; 0 in the lowest league.</summary>
    public int DemotionIndex;
    public LeaguePrize[] TopRewards = [];
    /// <summary>For whoever comes up from this league, on top.</summary>
    public JSONNode promotion = JSONNode.None;

    /// <summary>The last rank that is where everybody wants to be: of those who go up or, in the highest league, stay.</summary>
    public int Border => PromotionIndex > 0 ? PromotionIndex : DemotionIndex - 1;

    /// <summary>None for the last ranks.</summary>
    public JSONNode GetRewardForRank(long rank) => Array.Find(TopRewards, prize => rank <= prize.upTo)?.reward ?? JSONNode.None;

    public LeagueZoneType ZoneOf(long rank) =>
        rank <= PromotionIndex ? LeagueZoneType.PromotedZone : DemotionIndex > 0 && rank >= DemotionIndex ? LeagueZoneType.DemotedZone : LeagueZoneType.SafeZone;
}

public enum LeagueZoneType { PromotedZone, SafeZone, DemotedZone, None }

public sealed class LeaguePrize
{
    /// <summary>The last rank that gets it.</summary>
    public int upTo;
    public JSONNode reward = JSONNode.None;
}

/// <summary>Somebody in the player's group.</summary>
public sealed class LeaguePlayerInfo
{
    public string Pid = "", Name = "", Flag = "";
    public int Avatar;
    /// <summary>The name of a picture of their own.</summary>
    public string CustomPicUrl = "";
    /// <summary>"gold" or "diamond", for a name that shines.</summary>
    public string nameLook = "";
    /// <summary>Around the picture; only of those on the podium.</summary>
    public string frame = "";
    public int frameLevel;
    /// <summary>Nobody is behind it.</summary>
    public bool isComputer;
    public long Points, Rank;

    /// <summary>Numbers them; the best come first.</summary>
    public static LeaguePlayerInfo[] Ranked(IEnumerable<LeaguePlayerInfo> players)
    {
        LeaguePlayerInfo[] all = [.. players];
        for (var i = 0; i < all.Length; i++) all[i].Rank = i + 1;
        return all;
    }
}

/// <summary>How a week has ended for the player.</summary>
public sealed class LeagueResults
{
    /// <summary>The group.</summary>
    public string leagueId = "";
    /// <summary>1 when the player has gone up, -1 down.</summary>
    public int change;
    public int newLeague;
    public long rank, points;
    /// <summary>The first three.</summary>
    public LeaguePlayerInfo[] players = [];
    /// <summary>All that the player gets; for the last ones nothing.</summary>
    public JSONNode[] rewards = [];
}

/// <summary>The player's league. Times are milliseconds from now: clients' clocks may be wrong.</summary>
public sealed class UserGetLeagueObject
{
    /// <summary>The player's group; empty until a game has brought them into one this week.</summary>
    public string id = "";
    public int league, bestLeague;
    /// <summary>Until the week ends, and until the next one begins.</summary>
    public long expiry, nextIn;
    public int levelToUnlock;
    /// <summary>The group, the first first.</summary>
    public LeaguePlayerInfo[] players = [];
    /// <summary>Waits until it's collected.</summary>
    public LeagueResults? result;
}

public sealed class LeagueAnswer
{
    public UserGetLeagueObject leagues = new();
}

/// <summary>Somebody in the player's group has won points.</summary>
[RouterMessage("LS", "LU")]
public sealed class LeagueUpdatePacket
{
    public string LeagueId = "", Pid = "";
    public long Points;
}
