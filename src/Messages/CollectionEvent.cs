using Engine;
using static Duzu.PacketConstants.FID;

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

public sealed class LeaguePrize
{
    /// <summary>The last rank that gets it.</summary>
    public int upTo;
    public JSONNode reward = JSONNode.None;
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

/// <summary>The tokens of a game, for whoever comes, comes back or begins.</summary>
public sealed class CollectionInitPacketData
{
    /// <summary>The cells where one lies.</summary>
    [Key(BOARD_ITEM)] public int[] items = [];
    /// <summary>Points that the player hears of only here.</summary>
    [Key(NON_GAME_PROGRESSION)] public int userProgress;
    /// <summary>With those that are still to come.</summary>
    [Key(BOARD_ITEM_LEFT)] public int leftToCollect;
    /// <summary>Tokens of this game, by player.</summary>
    [Key("UNGP")] public Dictionary<string, int> allUserProgress = [];
    /// <summary>"multiply" while tokens count more for the player.</summary>
    [Key("CPMT")] public string pointModifierType = "";
    [Key("CPMQ")] public int pointModifierQty;
}

public abstract partial class GameStatePacket
{
    /// <summary>Null where no tokens lie.</summary>
    [Key("CE")] public CollectionInitPacketData? Collection;
}

/// <summary>After a turn: tokens have been taken, or laid.</summary>
[GameMessage("NGUC")]
public sealed class PostChaalEndPacket : RoomPacket
{
    [Key("CE")] public CollectionChaalEndPacket? collectionEvent;
}

public sealed class CollectionChaalEndPacket
{
    [Key(BOARD_ITEM_UPDATE)] public BoardItemUpdate Cells = new();
    [Key(BOARD_ITEM_LEFT)] public int maxLeftToBeCollected;
    /// <summary>Who has taken one; empty for nobody.</summary>
    [Key(COLLECTION_USER_COLLECTED)] public string collectingPid = "";
    /// <summary>With it, in this game.</summary>
    [Key(COLLECTION_POINTS_ACTUAL)] public int collected;
    [Key(COLLECTION_USER_COLLECTED_CELL)] public int collectedCell;
    /// <summary>What it has brought to whoever is told.</summary>
    [Key(NON_GAME_PROGRESSION)] public int Points;
}

public sealed class BoardItemUpdate
{
    [Key(ADD)] public int[] added = [];
    [Key(REMOVE)] public int[] removed = [];
}

public sealed partial class WinMeta
{
    /// <summary>What the player's tokens have become; null for none.</summary>
    [Key("CE")] public CollectionGameResultPacketData? Collection;
}

/// <summary>What a game has brought to whoever is told.</summary>
public sealed class CollectionGameResultPacketData
{
    /// <summary>For the most of all at the table.</summary>
    [Key("CMCB")] public int mostCollectedBonus;
    /// <summary>Tokens taken; each has counted at once.</summary>
    [Key(COLLECTION_POINTS_ACTUAL)] public int actualProgress;
    /// <summary>By what makes tokens count more.</summary>
    [Key("CPMB")] public int gameWonBonus;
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
