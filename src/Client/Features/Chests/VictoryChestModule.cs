using System.Globalization;

namespace Duzu;

/// <summary>The types of chests that one feature gives.</summary>
public interface IChestFeatureModule
{
    IReadOnlyList<ChestInfo> ChestConfig { get; }
    ChestInfo? GetChestInfo(string chestType) => ChestConfig.FirstOrDefault(chest => chest.chestType.Equals(chestType, StringComparison.OrdinalIgnoreCase));
}

/// <summary>Chests of one feature that neither unlock nor are sold.</summary>
public sealed class ChestDefaultModule : IChestFeatureModule
{
    public IReadOnlyList<ChestInfo> ChestConfig { get; internal set; } = [];
}

/// <summary>The chests that games bring. They wait in slots, and unlock one after the other.</summary>
public sealed class VictoryChestModule : IChestFeatureModule
{
    private const long Day = TIME_IN_SECONDS.DAY * 1000L;
    /// <summary>Seconds until the reminder for the next chest is planned: planned earlier, it would replace that for the chest before.</summary>
    private const float UntilTold = 3;

    private ChestAdsConfig ads_ = new();
    private LastAdReduction? lastHour_;

    private static UserModel? User => UserController.GetCurrentUser();
    private static long Now => Utils.MillisecondsNow();

    public IReadOnlyList<ChestInfo> ChestConfig { get; private set; } = [];
    private ChestInfo? GetChestInfo(string type) => ((IChestFeatureModule)this).GetChestInfo(type);

    internal void Take(VictoryChests told)
    {
        ChestConfig = told.Of(Math.Max(2, ExperimentController.Variant(ExperimentNames.DUZU_CHEST_FRAGMENT_GRANT)));
        ads_ = told.ads.GetValueOrDefault(Math.Max(2, ExperimentController.Variant(ExperimentNames.DUZU_CHEST_FRAGMENT_ADS))
            .ToString(CultureInfo.InvariantCulture)) ?? new();
        lastHour_ = told.lastAdReduction.GetValueOrDefault(ExperimentController.Variant(ExperimentNames.DUZU_CHEST_ADS_LAST_HOUR)
            .ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>Whether games bring chests to this player. Without a connection that isn't known, and the chests stay visible.</summary>
    public static bool IsChestFeaturePresent() =>
        ExperimentController.Variant(ExperimentNames.DUZU_CHEST_FRAGMENT_GRANT) > 1 || NetworkController.Instance.IsUserOffline();

    // Slots

    public IReadOnlyList<string> SlotIds =>
        User is not { } user || !IsChestFeaturePresent() || ChestConfig.Count == 0 && user.ChestSlots.Count == 0 ? [] : RowIds;

    /// <summary>
    /// The slots that the lobby shows: as many as at the last visit until the login says how many there are. A slot that the player has lost stays until its
    /// chest is opened.
    /// </summary>
    internal static IReadOnlyList<string> RowIds =>
        [.. Enumerable.Range(1, ChestController.TOTAL_CHEST_SLOTS).Select(slot => slot.ToString(CultureInfo.InvariantCulture))
            .Where((slot, i) => i < ChestController.TOTAL_CHEST_SLOTS - 1 || User?.IsFifthChestSlotGranted == true
                || User?.ChestSlots.ContainsKey(slot) == true || !IsRowKnown && DuzuCache.MoreChests == DuzuCache.AllChests)];
    /// <summary>Whether it's known how many places the row has; until then it's as many as at the last visit.</summary>
    internal static bool IsRowKnown => UserController.Instance is { UserOnlineLoginComplete: true, ExtendedUserDataFetchComplete: true };

    /// <summary>The slots for the game server, such as "1010": 1 for one that holds a chest.</summary>
    public string GetChestSlotStatusCode() => string.Concat(SlotIds.Select(slot => User!.ChestSlots.ContainsKey(slot) ? '1' : '0'));

    public ChestStatus GetStatus(string slot) => User?.GetChestSlotAt(slot) is not { } chest ? ChestStatus.EMPTY
        : chest.GetChestStatus() is var status && status != ChestStatus.LOCKED ? status
        : GetQueuedItemAtSlot(slot) != null ? ChestStatus.QUEUED
        : UnLockQueueStatus && IsAnotherChestInProgress(slot) && !isUnlockQueueLimitReached() ? ChestStatus.QUABLE : ChestStatus.LOCKED;

    /// <summary>Milliseconds until a chest is open: all its time, when it isn't unlocking.</summary>
    public long GetTimeLeft(string slot) =>
        User?.GetChestSlotAt(slot) is not { } chest ? 0
            : chest.GetTimeLeftToUnlockInMs() is >= 0 and var left ? left
            : GetChestInfo(chest.chestType)?.timeToUnlock ?? 0;
    public int GetCashToOpen(string slot) =>
        User?.GetChestSlotAt(slot) is { } chest ? GetChestInfo(chest.chestType)?.getCashToUnlock(GetTimeLeft(slot)) ?? 0 : 0;

    /// <summary>Puts a chest into a slot. False when that isn't free.</summary>
    public bool AddToChestSlot(string slotIndex, string chestId, string chestType)
    {
        if (User?.SetChestSlotAt(slotIndex, new() { chestId = chestId, chestType = chestType, isFresh = true }) != true) return false;
        TW.StatsController.CountV2("chest", 1, "chest_status", "unlock", chestType, chestId);
        TW.StatsController.CountV2("chest", 1, "slot_status", "unlock", chestType, chestId, slotIndex);
        return true;
    }

    // The queue

    private static ChestQueueData Queue => User?.ChestQueue ?? new();
    public bool UnLockQueueStatus => Queue.enabled;
    public bool isUnlockQueueLimitReached() => Queue.UnlockChestQueue.Count >= Queue.Places;
    public ChestQueueItem? GetQueuedItemAtSlot(string slotId) => Queue.UnlockChestQueue.Find(item => item.slotId == slotId);
    public void AddToUnlockQueue(ChestQueueItem item)
    {
        UserModel.SetByThisClock(item);
        Queue.UnlockChestQueue.Add(item);
    }

    public bool IsAnotherChestInProgress(string slotIndex) =>
        User?.ChestSlots.Any(slot => slot.Key != slotIndex && slot.Value.GetChestStatus() == ChestStatus.UNLOCKING) == true;

    /// <summary>Lets the next chest unlock when the one before it is open.</summary>
    /// <param name="isUnlockingChestPurchased">Whether the chest that was unlocking has been opened early, for cash.</param>
    public void CheckAndUpdateUnlockQueue(bool isUnlockingChestPurchased)
    {
        while (Queue.UnlockChestQueue is [var item, ..] && !IsAnotherChestInProgress(item.slotId))
        {
            Queue.UnlockChestQueue.Remove(item);
            if (User!.GetChestSlotAt(item.slotId) is not { } chest) continue;
            chest.opensAt = (isUnlockingChestPurchased ? Now : item.startTime) + (GetChestInfo(chest.chestType)?.timeToUnlock ?? 0);
            TW.StatsController.CountV2("chest", 1, "chest_status", "queued", chest.chestType, chest.chestId, item.slotId);
            ChestController.Instance.Schedule(PrepareChestUnlockLN, UntilTold);
        }
    }

    // Clips

    public int ChestAdsWatchLimit => ads_.adLimit;
    /// <summary>When there are more clips, in seconds since 1970; 0 when the server doesn't say.</summary>
    public long TimeToNextAd { get; internal set; }
    public bool IsUserEligibleForAds() => ExperimentController.Variant(ExperimentNames.DUZU_CHEST_FRAGMENT_ADS) > 1;

    public bool HasNotCrossedChestAdsLimit()
    {
        // Midnight has passed since the login.
        if (User is { } user && TimeToNextAd > 0 && TimeToNextAd <= Utils.SecondsNow())
            (user.ChestAdsWatchedCount, TimeToNextAd) = (0, TimeToNextAd + TIME_IN_SECONDS.DAY);
        return User?.ChestAdsWatchedCount < ChestAdsWatchLimit;
    }

    public ChestAdsReduction? GetChestAdsInfo(string chestType) => ads_.reductions.GetValueOrDefault(chestType.ToUpperInvariant());
    /// <summary>Whether the chest still takes long enough for a clip to be worth watching.</summary>
    public bool HasNotReachedMargin(Chest chest) => GetChestAdsInfo(chest.chestType)?.timerMargin < chest.GetTimeLeftToUnlockInMs();
    private bool MoreThanOneAdReductionPossible(Chest chest) => GetChestAdsInfo(chest.chestType)?.timerReductionPerAd < chest.GetTimeLeftToUnlockInMs();
    public bool IsChestAvailableForAds(Chest chest) => GetChestAdsInfo(chest.chestType) != null && ShouldShowAdsFeatureCheck(chest);

    private int GetChestWithGreaterTimer(long minTime) => User!.ChestSlots.Values.Count(chest => GetChestInfo(chest.chestType)?.timeToUnlock > minTime);

    /// <summary>Whether clips can shorten a chest's time: with few chests, only those that take long.</summary>
    private bool ShouldShowAdsFeatureCheck(Chest chest)
    {
        if (lastHour_ is not { } rule || ExperimentController.Variant(ExperimentNames.DUZU_CHEST_ADS_LAST_HOUR) <= 1) return true;
        if (GetChestWithGreaterTimer(0) > rule.adsChestCountThreshold) return true;
        return GetChestInfo(chest.chestType)?.timeToUnlock > rule.adsTimerThreshold && MoreThanOneAdReductionPossible(chest);
    }

    /// <summary>Shortens a chest's time after a clip. The queued chests begin earlier, too.</summary>
    public void DecreaseTimeLeft(string slotIndex)
    {
        if (User?.GetChestSlotAt(slotIndex) is not { opensAt: { } opens } chest) return;
        if (GetChestAdsInfo(chest.chestType) is not { timerReductionPerAd: var saved })
        {
            TW.StatsController.CountV2("debug", 1, "chest_debug", "chest_info_ads_null", DuzuCache.Pid, slotIndex);
            return;
        }
        chest.opensAt = opens - saved;
        foreach (var waiting in Queue.UnlockChestQueue) waiting.startTime = Math.Max(Now, waiting.startTime - saved);
    }

    // Reminders

    private string? Unlocking => SlotIds.FirstOrDefault(slot => GetStatus(slot) == ChestStatus.UNLOCKING);

    /// <summary>Plans the reminder for when the next chest opens.</summary>
    internal void PrepareChestUnlockLN()
    {
        if (Unlocking is { } slot)
            _TWSDK.NotificationHelper.QueueChestUnlockNotification(GetTimeLeft(slot),
                User!.GetChestSlotAt(slot)!.chestType, User.GetChestSlotAt(slot)!.chestId);
        else _TWSDK.NotificationHelper.DeleteChestUnlockLN();
    }

    /// <summary>Plans a reminder for the next day, when chests wait and none is unlocking.</summary>
    internal void PrepareChestWaitingLN()
    {
        if (Unlocking == null && SlotIds.Any(slot => GetStatus(slot) == ChestStatus.LOCKED)) _TWSDK.NotificationHelper.QueueChestWaitingNotification(Day);
        else _TWSDK.NotificationHelper.DeleteChestWaitingLN();
    }
}
