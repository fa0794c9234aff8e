namespace Duzu;

// The chests that the player has won, as servers tell of them.
public sealed partial class UserModel
{
    /// <summary>The chests by slot, from "1" on.</summary>
    public IReadOnlyDictionary<string, Chest> ChestSlots => userData_.chestSlots;
    /// <summary>Chests that unlock by themselves when the one before them is open.</summary>
    public ChestQueueData ChestQueue { get; private set; } = new();
    /// <summary>How many clips have shortened the chests' time today.</summary>
    public int ChestAdsWatchedCount { get; set; }
    /// <summary>Whether the season pass gives the player a fifth chest slot at present.</summary>
    public bool IsFifthChestSlotGranted => FifthChestSlotUntil > Clock.UtcNow;
    public DateTime FifthChestSlotUntil { get; set; }

    public Chest? GetChestSlotAt(string slot) => ChestSlots.GetValueOrDefault(slot);
    /// <summary>Puts a chest into a slot. One that isn't free keeps its chest: the same win may be told twice.</summary>
    public bool SetChestSlotAt(string slot, Chest chest) => userData_.chestSlots.TryAdd(slot, chest);
    public void SetChestData(Dictionary<string, Chest> slots) => userData_.chestSlots = new(slots);

    /// <param name="queue">Null leaves it as it was.</param>
    public void UpdateChestQueueData(ChestQueueData? queue)
    {
        if (queue == null) return;
        foreach (var waiting in queue.UnlockChestQueue) SetByThisClock(waiting);
        ChestQueue = queue;
    }

    /// <summary>Turns a waiting chest's start from the server's time into this device's, by which chests open.</summary>
    internal static void SetByThisClock(ChestQueueItem waiting) => waiting.startTime += Utils.MillisecondsNow() - UserController.Instance.ServerNow;

    /// <summary>Takes a chest out of its slot and out of the queue.</summary>
    public void RemoveChestSlotAt(string slot)
    {
        userData_.chestSlots.Remove(slot);
        ChestQueue.UnlockChestQueue.RemoveAll(waiting => waiting.slotId == slot);
    }
}
