using Engine;

namespace Duzu;

/// <summary>A short event: what players do in games brings keys, and keys lead from reward to reward, up to a chest. Times are milliseconds from now.</summary>
public sealed class MiniEventsData
{
    /// <summary>Another one each time.</summary>
    public string eventId = "";
    public MiniEventThemeData theme = new();
    public long promotionTime, startTime, endTime;
    public int unlockLevel;
    /// <summary>Nothing counts before the player has set out.</summary>
    public bool isUnlocked;
    /// <summary>Each is done again and again.</summary>
    public MiniEventTaskData[] taskData = [];
    /// <summary>Keys.</summary>
    public int MilestoneProgression;
    /// <summary>Rewards that the player has.</summary>
    public int CurrentMilestone;
    /// <summary>The last one is the chest.</summary>
    public MiniEventReward[] Rewards = [];
    public MiniEventBoostData boostData = new();
    /// <summary>Clips that bring so many keys each.</summary>
    public int bonusAdsLeft, bonusPoints;
    /// <summary>Rewards of earlier events that nobody has collected.</summary>
    public JSONNode[] left = [];

    public bool isChestCollected => Rewards.Length > 0 && CurrentMilestone >= Rewards.Length;
    /// <summary>Null after the chest.</summary>
    public MiniEventReward? NextReward => Rewards.ElementAtOrDefault(CurrentMilestone);
    public bool HasReward => NextReward is { } next && MilestoneProgression >= next.point;
}

/// <summary>The bundle that has its pictures, colours and texts.</summary>
public sealed class MiniEventThemeData
{
    public string assetBundleName = "";
    public uint version, crc;
}

/// <summary>Something to do so many times.</summary>
public class GameTask
{
    public QuestDeed deed;
    public int progress, quantity;
    /// <summary>The only games that count; NONE for all.</summary>
    public RuleType mode;
    public GameType playerNum;
    public long minBet;
    public JSONNode reward = JSONNode.None;
}

public sealed class MiniEventTaskData : GameTask
{
    /// <summary>Keys for each time.</summary>
    public int point;
}

public sealed class MiniEventReward
{
    /// <summary>Keys, counted from the beginning.</summary>
    public int point;
    public JSONNode reward = JSONNode.None;
}

/// <summary>For a while games bring more keys.</summary>
public sealed class MiniEventBoostData
{
    public int adBoostMultiplier = 1;
    /// <summary>Milliseconds from now; 0 while there is none.</summary>
    public long boostEndTime;
    public int minutes;
    /// <summary>Clips that bring it.</summary>
    public int adsLeft;
    /// <summary>What the next one costs; 0 when there are no more.</summary>
    public int cashCost;
}

public sealed class MiniEventAnswer : GenericReceiptGetResponse
{
    public MiniEventsData miniEventsData = new();
}

/// <summary>The player sets out, or collects the next reward.</summary>
public sealed class MiniEventRequest : CollectInGame
{
    /// <summary>The event that they see, and which reward, counted from 0.</summary>
    public string eventId = "";
    public int milestone;
}

/// <summary>More keys for a while, or some at once.</summary>
public sealed class MiniEventBonus
{
    public string eventId = "";
    /// <summary>What the player has agreed to pay.</summary>
    public int cash;
    /// <summary>The clip was watched for keys, not for a boost.</summary>
    public bool forKeys;
}

/// <summary>What a game has brought.</summary>
[RouterMessage("ME", "TPN")]
public sealed class MiniEventProgression
{
    public const string Key = "miniEvents";

    public string eventId = "";
    public int milestone;
    /// <summary>Of each task.</summary>
    public int[] progress = [];
    public bool isBoosted;
    /// <summary>Milliseconds from now until the boost ends.</summary>
    public long boostStartTimestamp;
    public bool animateLobby, animateMetaOfferCompletion;
}
