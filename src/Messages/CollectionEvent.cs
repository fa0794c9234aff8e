using Engine;

namespace Duzu;

/// <summary>One step of the way that tokens lead along.</summary>
public sealed class CollectionTierData
{
    /// <summary>Counted from the step before.</summary>
    public int tasksPointsRequired;
    public JSONNode reward = JSONNode.None;
}

/// <summary>What an event looks like.</summary>
public sealed class CollectionThemeData
{
    /// <summary>"moonflower": its texts are called so.</summary>
    public string name = "";
    /// <summary>Of a later one, which players fetch; empty for what ships with the game.</summary>
    public string assetBundleName = "";
    public uint version, crc;
}

/// <summary>How the collection event stands for a player. Times are milliseconds from now: clients' clocks may be wrong.</summary>
public sealed class TKCollectionEventsModel
{
    /// <summary>Another one each time; empty when none runs.</summary>
    public string eventId = "";
    public CollectionThemeData theme = new();
    /// <summary>Until the next one begins, while none runs, and whether it's time to speak of it.</summary>
    public long startsIn;
    public bool isAnnounced;
    /// <summary>Until no new game counts any more, and until the places are final.</summary>
    public long endsIn, resultsIn;
    public int unlockLevel;
    /// <summary>The player had the level in time.</summary>
    public bool takesPart;
    /// <summary>Tokens that the player has, and steps whose reward is collected.</summary>
    public int points, collected;
    public CollectionTierData[] tiers = [];
    /// <summary>A few tokens to begin with wait to be taken.</summary>
    public int freeReward;
    /// <summary>Times how much tokens count for the player, beside the bet, and for how long.</summary>
    public int modifier = 1;
    public long modifierLeft;
    public CollectionLeaderboard leaderboard = new();
    /// <summary>Rewards of earlier events that nobody has collected.</summary>
    public JSONNode[] uncollectedRewards = [];
    /// <summary>How the last one has ended for the player; waits until it's collected.</summary>
    public CollectionLeaderboardResult? result;
}

/// <summary>The players among whom the places of an event are shared out.</summary>
public sealed class CollectionLeaderboard
{
    /// <summary>Steps that bring a player among them.</summary>
    public int LeaderboardMsUnlock;
    /// <summary>The first first; empty before that.</summary>
    public LeaguePlayerInfo[] players = [];
    public LeaguePrize[] prizes = [];

    /// <summary>None for the last ranks.</summary>
    public JSONNode RewardFor(long rank) => Array.Find(prizes, prize => rank <= prize.upTo)?.reward ?? JSONNode.None;
}

public sealed class CollectionLeaderboardResult
{
    public string eventId = "";
    public CollectionThemeData theme = new();
    public long rank, points;
    /// <summary>The first three.</summary>
    public LeaguePlayerInfo[] players = [];
    public JSONNode reward = JSONNode.None;
}

/// <summary>What players at a table are told of the tokens on its board: always all of it.</summary>
public sealed class CollectionAtTable
{
    public const string Key = "CE";

    /// <summary>The cells where one lies.</summary>
    public int[] items = [];
    /// <summary>With those that are still to come.</summary>
    public int leftToCollect;
    /// <summary>Tokens of this game, by player.</summary>
    public Dictionary<string, int> allUserProgress = [];
    public CollectedToken? collected;
    public CollectionGameResult? result;
}

/// <summary>Somebody has just taken one.</summary>
public sealed class CollectedToken
{
    public string pid = "";
    public int cell;
}

/// <summary>What a game has brought to whoever is told.</summary>
public sealed class CollectionGameResult
{
    /// <summary>Tokens taken, what they counted, and the extra for the most of all at the table.</summary>
    public int actualProgress, multiplied, mostCollectedBonus;
    /// <summary>By the bet and by what makes tokens count more.</summary>
    public double multiplier = 1;
    /// <summary>Tokens that the player now has.</summary>
    public int points;
}

public sealed class ClaimCollectionReward
{
    public string eventId = "";
    /// <summary>The next step.</summary>
    public int tier;
}

public sealed class CollectionAnswer
{
    public TKCollectionEventsModel collection = new();
}
