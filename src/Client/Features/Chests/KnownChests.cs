using Engine;

namespace Duzu;

/// <summary>A chest in one of the player's slots, as the lobby shows it.</summary>
public sealed class WonChest
{
    /// <summary>Empty for a free slot.</summary>
    public string type = "";
    /// <summary>The player's chests are counted: it tells one from the next in the same slot.</summary>
    public int number;
    /// <summary>Milliseconds until it begins to unlock, and until it's open; -1 as long as nobody unlocks it.</summary>
    public long startsIn = -1, opensIn = -1;
}

/// <summary>A type of chest: what the slots, the store and previews show of it.</summary>
public sealed class KnownChest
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
    /// <summary>Least and most; of pieces none where all of them are known.</summary>
    public int[] coins = [0, 0], cash = [0, 0], pieces = [0, 0];
    public JSONNode always = JSONNode.None;
    public ChestChance[] perhaps = [];

    /// <summary>What it costs not to wait; every hour that has begun counts.</summary>
    public int GetCashToUnlock(long millisecondsLeft) => cashPerHour * (int)((millisecondsLeft + 3_599_999) / 3_600_000);
}

/// <summary>All that the chests in the lobby show.</summary>
public sealed class ChestSlots
{
    public WonChest[] slots = [];
    /// <summary>Chests that the player has won so far.</summary>
    public int won;
    /// <summary>How many may wait for the one that is unlocking.</summary>
    public int queue;
    public KnownChest[] kinds = [];
}
