using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>A step of the collection event: a number of tokens, and the rewards for them.</summary>
public sealed class CollectionTierData
{
    /// <summary>The tokens that the step takes, counted from the step before.</summary>
    public int tasksPointsRequired;
    /// <summary>The numbers of the rewards in the configuration, from 1.</summary>
    public int[] rewards = [];
}

/// <summary>The event's configuration, which is the same for all players. It's sent only to clients that have another version.</summary>
public sealed class TKCollectionEventsClientConfig
{
    public string version = "";
    /// <summary>The level from which players take part; nobody may while it's -1.</summary>
    [Key("unlock_level")] public int unlockLevel = -1;
    [Key("rewards")] public JSONNode[] Rewards = [];
    /// <summary>The steps by their place, from 0.</summary>
    [Key("tiers")] public Dictionary<int, CollectionTierData> TiersByPlace = [];
    public TokkaraPassThemeData theme = new();
    /// <summary>Tokens for money.</summary>
    public IapPack? iapPack;
    /// <summary>Tokens for clips.</summary>
    public AdsProgressionPack? adsPack;

    private CollectionTierData[]? tiers_;
    /// <summary>The steps up to the first gap: what lies beyond it can't be reached.</summary>
    public CollectionTierData[] tiers =>
        tiers_ ??= [.. Enumerable.Range(0, TiersByPlace.Count).TakeWhile(TiersByPlace.ContainsKey).Select(place => TiersByPlace[place])];

    /// <summary>What a step brings, in a list; ids that nobody knows are passed over.</summary>
    public JSONNode RewardsOf(CollectionTierData tier) =>
        JSONNode.Array(tier.rewards.Where(id => id > 0 && id <= Rewards.Length).Select(id => Rewards[id - 1]));
}

public sealed class AdsProgressionPack
{
    /// <summary>Tokens for each clip.</summary>
    public int progressCount;
    public string offerPercent = "";
}

/// <summary>The collection event for one player: the extended login's "CE".</summary>
public sealed class TKCollectionEventsModel
{
    /// <summary>The event's id; empty when there is none for the player.</summary>
    [Key("EID")] public string eventId = "";
    /// <summary>When the event is announced, begins and ends, in milliseconds from now: clients' clocks may be wrong.</summary>
    public EventTimes time = new();
    /// <summary>How tokens can be had outside games: clips or money.</summary>
    [Key("PAY")] public PurchaseType purchaseType;
    /// <summary>Not null while the player can take some free tokens to begin with, whatever the value is.</summary>
    [Key("FR")] public bool? FreeReward;
    [Key("freeCollected")] public bool? isFreeRewardCollected;
    /// <summary>Not null while the event is only announced, whatever the value is.</summary>
    [Key("P")] public bool? Promotion;
    /// <summary>All tokens that the player has collected in the event.</summary>
    [Key("NP")] public long MilestoneProgress;
    /// <summary>How many steps the player has reached.</summary>
    [Key("CPT")] public int? CurrentMilestone;
    /// <summary>The last step whose reward is collected, from 0.</summary>
    [Key("reward")] public int RewardCollected = -1;
    /// <summary>Rewards of earlier events that the player hasn't collected.</summary>
    public CollectionEventUncollectedRewards? uncollectedRewards;
    /// <summary>What makes tokens count more for the player.</summary>
    public PointsModifierPerkMeta? pointsModifier;
    /// <summary>Milliseconds for which tokens still count more, where the server knows it.</summary>
    public long? pointsModifierLeft;
    /// <summary>A <see cref="TKCollectionEventsClientConfig"/>.</summary>
    public JSONNode config = JSONNode.None;

    public bool FreeRewardPresent => FreeReward != null;
    public bool ShowComingSoon => Promotion != null;
}

public sealed class CollectionEventUncollectedRewards
{
    /// <summary>The rewards, one or several; "finalRewards" are those of the last step.</summary>
    public JSONNode rewards = JSONNode.None;
}

/// <summary>Collects the rewards of all steps that are reached.</summary>
public sealed class CollectCollectionReward
{
    /// <summary>The last step whose reward the player has, from 0.</summary>
    [WhichOne] public int? collected;
}

/// <summary>The rewards of all steps that the player has reached. An answer without any means that the server is still at work on them.</summary>
[Grants("", Form = typeof(CollectionGrant))]
public sealed class CollectionEventRewardClaimResponse
{
    [Key("NP")] public int CurrentProgress;
    /// <summary>The last step whose reward is collected.</summary>
    [Key("reward")] public int lastClaimedMS;
    public bool success;
    public JSONNode rewardsGranted = JSONNode.None, finalRewards = JSONNode.None;
}

/// <summary>The form of a grant that may keep the last step's rewards apart from the others.</summary>
public sealed class CollectionGrant : IGrantForm
{
    private const string Usual = "rewardsGranted", Final = "finalRewards";

    public void Write(JSONNode place, JSONNode granted) => place[Usual] = granted;

    public IEnumerable<JSONNode> Read(JSONNode place) =>
        Split(place[Usual]).Concat(place[Usual].Has(Final) ? [] : [place[Final]]).Where(grant => grant.IsObject);

    /// <summary>Separates the rewards: those of the last step stand behind the others.</summary>
    public static JSONNode[] Split(JSONNode rewards)
    {
        if (!rewards.Has(Final)) return [rewards];
        var others = rewards.Copy();
        others.Remove(Final);
        return [others, rewards[Final]];
    }
}

public sealed class CollectionEventFreeReward
{
    /// <summary>All tokens of the player's now.</summary>
    [Key("NP")] public int finalProgress;
    /// <summary>What was given.</summary>
    public string grant = "";
}

/// <summary>The player's tokens after a purchase.</summary>
public sealed class CollectionPurchase
{
    [Key("NP")] public int? Progress;
}

/// <summary>The tokens on a game's board, for a player who joins, comes back or begins.</summary>
public sealed class CollectionInitPacketData
{
    /// <summary>The cells on which a token lies.</summary>
    [Key(BOARD_ITEM)] public int[] items = [];
    /// <summary>Tokens to add to the player's, of which no other message tells.</summary>
    [Key(NON_GAME_PROGRESSION)] public int userProgress;
    /// <summary>How many tokens are left, with those that are still to come.</summary>
    [Key(BOARD_ITEM_LEFT)] public int leftToCollect;
    /// <summary>Tokens of this game, by player.</summary>
    [Key("UNGP")] public Dictionary<string, int> allUserProgress = [];
    /// <summary>"multiply" while tokens count more for the player.</summary>
    [Key("CPMT")] public string pointModifierType = "";
    [Key("CPMQ")] public int pointModifierQty;
}

public abstract partial class GameStatePacket
{
    /// <summary>The tokens of the game; null where none lie.</summary>
    [Key("CE")] public CollectionInitPacketData? Collection;
}

/// <summary>Says after a turn which tokens have been taken or laid.</summary>
[GameMessage("NGUC")]
public sealed class PostChaalEndPacket : RoomPacket
{
    [Key("CE")] public CollectionChaalEndPacket? collectionEvent;
}

public sealed class CollectionChaalEndPacket
{
    [Key(BOARD_ITEM_UPDATE)] public BoardItemUpdate Cells = new();
    [Key(BOARD_ITEM_LEFT)] public int maxLeftToBeCollected;
    /// <summary>The player who has taken a token; empty for nobody.</summary>
    [Key(COLLECTION_USER_COLLECTED)] public string collectingPid = "";
    /// <summary>How many tokens the player has taken in this game, including the latest one.</summary>
    [Key(COLLECTION_POINTS_ACTUAL)] public int collected;
    [Key(COLLECTION_USER_COLLECTED_CELL)] public int collectedCell;
    /// <summary>How many tokens of the event the message's receiver gets for the one that was taken on the board.</summary>
    [Key(NON_GAME_PROGRESSION)] public int Points;
}

public sealed class BoardItemUpdate
{
    [Key(ADD)] public int[] added = [];
    [Key(REMOVE)] public int[] removed = [];
}

public sealed partial class WinMeta
{
    /// <summary>What the player's tokens have brought at the end of the game; null for nothing.</summary>
    [Key("CE")] public CollectionGameResultPacketData? Collection;
}

/// <summary>The tokens that a game has brought the message's receiver.</summary>
public sealed class CollectionGameResultPacketData
{
    /// <summary>The extra tokens for whoever has collected the most at the table.</summary>
    [Key("CMCB")] public int mostCollectedBonus;
    /// <summary>The tokens that the player has taken on the board. Each of them was counted at once.</summary>
    [Key(COLLECTION_POINTS_ACTUAL)] public int actualProgress;
    /// <summary>The extra tokens from a perk that makes tokens count more.</summary>
    [Key("CPMB")] public int gameWonBonus;
}
