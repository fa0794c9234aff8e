namespace Duzu;

/// <summary>A chest that unlocks by itself after those before it.</summary>
public sealed class ChestQueueItem
{
    public string chestType = "", slotId = "";
    /// <summary>Milliseconds since 1970.</summary>
    public long startTime;
}

/// <summary>The queue as the server sends it.</summary>
public sealed class ChestQueueData
{
    public List<ChestQueueItem> UnlockChestQueue = [];
    public int maxChestQueueLen;
    public bool enabled;

    public void Deserialize(JSONNode node)
    {
        if (node["chestUnlockQueue"].IsArray) UnlockChestQueue = [.. node["chestUnlockQueue"].Select(Records.Read<ChestQueueItem>)];
        if (node.Has("maxLength")) maxChestQueueLen = node["maxLength"].Int;
        if (node.Has("enabled")) enabled = node["enabled"].Bool;
    }
}

/// <summary>The chests won in games, and the order in which they unlock.</summary>
public sealed class VictoryChestModule : WeakSingleTon<VictoryChestModule>
{
    public List<ChestQueueItem> UnlockChestQueue { get; private set; } = [];
    public int maxUnlockChestQueueLen { get; private set; }
    public bool unLockQueueStatus { get; private set; }
    /// <summary>From when the next ad may shorten a wait: seconds since 1970.</summary>
    public long TimeToNextAd { get; set; }

    /// <summary>The slots look different.</summary>
    public event Action? QueueChanged;

    public void UpdateChestQueueData(ChestQueueData? data)
    {
        unLockQueueStatus = data?.enabled ?? false;
        if (data != null) (UnlockChestQueue, maxUnlockChestQueueLen) = (data.UnlockChestQueue, data.maxChestQueueLen);
        TWLogger.Log("Victory chest module UpdateChestQueueData");
        Log.Tell(QueueChanged);
    }

    public bool isUnlockQueueLimitReached() => UnlockChestQueue.Count >= maxUnlockChestQueueLen;
    public void AddToUnlockQueue(ChestQueueItem item) => UnlockChestQueue.Add(item);
    public void RemoveFromUnlockQueue(string slotId) => UnlockChestQueue.RemoveAll(item => item.slotId == slotId);
}

public static partial class LoginSteps
{
    public static readonly bool ChestQueue = Login.Add(answer =>
    {
        var user = answer.user;
        VictoryChestModule.Instance.TimeToNextAd = user.time_remaining_in_next_collect + Utils.SecondsNow();
        // The device doesn't remember the queue; a server that names none means that there is none.
        if (!answer.OfflineUser) VictoryChestModule.Instance.UpdateChestQueueData(user.unlockChestQueueData);
    });
}
