using Engine;

namespace Duzu;

/// <summary>A chest in one of the player's slots.</summary>
public sealed class WonChest
{
    /// <summary>Empty for a free slot.</summary>
    public string type = "";
    /// <summary>The player's chests are counted: it tells one from the next in the same slot.</summary>
    public int number;
    /// <summary>Milliseconds until it begins to unlock, and until it's open; -1 as long as nobody unlocks it.</summary>
    public long startsIn = -1, opensIn = -1;
}

/// <summary>What anybody may know of a type of chest.</summary>
public sealed class ChestInfo
{
    public string type = "";
    /// <summary>Milliseconds.</summary>
    public long timeToUnlock;
    public int cashPerHour;
    /// <summary>Cash in the store; 0 when it isn't sold.</summary>
    public int price;
    /// <summary>How many more the player can buy today; -1 for as many as they like.</summary>
    public int buyCountRemaining = -1;
    /// <summary>Milliseconds until there are more.</summary>
    public long timeLeft;
    /// <summary>Least and most.</summary>
    public int[] coins = [], cash = [];
    public JSONNode always = JSONNode.None;
    public ChestChance[] perhaps = [];

    /// <summary>What it costs not to wait; every hour that has begun counts.</summary>
    public int GetCashToUnlock(long millisecondsLeft) => cashPerHour * (int)((millisecondsLeft + 3_599_999) / 3_600_000);
}

public sealed class ChestChance
{
    public double percent;
    public JSONNode reward = JSONNode.None;
}

/// <summary>All that the chests in the lobby show.</summary>
public sealed class ChestSlots
{
    public WonChest[] slots = [];
    /// <summary>Chests that the player has won so far.</summary>
    public int won;
    /// <summary>How many may wait for the one that is unlocking.</summary>
    public int queue;
    public ChestInfo[] kinds = [];
}

public sealed class UnlockChest
{
    public int slot, number;
}

public sealed class BuyChest
{
    public string type = "";
    /// <summary>What the player has agreed to pay.</summary>
    public int cash;
}

public sealed class OpenChest
{
    public int slot, number;
    /// <summary>What the player has agreed to pay.</summary>
    public int cash;
}

/// <summary>How something is come by: for cash, for a clip, or as the player likes.</summary>
public enum CTAType { BOTH = 0, ADS = 1, CASH = 2 }

/// <summary>Pieces that a chest offers beside its contents.</summary>
public sealed class MysteryItemData
{
    /// <summary>A <see cref="CTAType"/> by its name, in any case.</summary>
    public string type = nameof(CTAType.BOTH);
    /// <summary>In cash.</summary>
    public int cost;
    public string rarity = "";
    /// <summary>By kind and id.</summary>
    public Dictionary<string, Dictionary<string, int>> fragments = [];

    public CTAType Way => Enum.TryParse<CTAType>(type, true, out var way) ? way : CTAType.BOTH;
    /// <summary>Of which things, as "dice_12", and how many.</summary>
    public IEnumerable<(string Thing, int Count)> Pieces => from kind in fragments from item in kind.Value select ($"{kind.Key}_{item.Key}", item.Value);
}

public sealed class BuyBonusItem
{
    /// <summary>What the player has agreed to pay.</summary>
    public int cash;
}

/// <summary>The chests that begin to unlock when the one before them is open.</summary>
public sealed class ChestQueueData
{
    [Key("chestUnlockQueue")] public List<ChestQueueItem> UnlockChestQueue = [];
    [Key("maxLength")] public int maxChestQueueLen;
    public bool enabled;
}

public sealed class ChestQueueItem
{
    public string chestType = "", slotId = "";
    /// <summary>In milliseconds since 1970.</summary>
    public long startTime;
}
