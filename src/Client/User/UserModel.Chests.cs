/*
 * Keeps the chest slots, lucky cards and inbox requests, nearly all inside userData_, while the
 * reward texts and amounts and the seen cards live in the model itself. Removing a chest also
 * takes its slot out of the unlock queue, and removing a request also refreshes the count in
 * DuzuCache, so go through these methods instead of changing the collections directly.
 */
namespace Duzu;

/// <summary>Chest slots, and the cards and requests of the lucky chest.</summary>
public sealed partial class UserModel
{
    /// <summary>
    /// Three maps share the card offset as their key and are written and cleared together.
    /// GetLuckyCardSeenData hands out this very object, so a caller's changes land here.
    /// </summary>
    private readonly LuckyCardSeenData luckyCardSeenData_ = new();

    public StringChestDictionary ChestSlots { get => userData_.chestSlots; set => userData_.chestSlots = value; }
    public void SetChestData(StringChestDictionary slots) => userData_.chestSlots = slots;
    public int ChestAdsWatchedCount { get => userData_.chestAdsWatchedCount_; set => userData_.chestAdsWatchedCount_ = value; }
    public Chest? GetChestSlotAt(string slotIndexKey) => userData_.chestSlots.GetValueOrDefault(slotIndexKey);
    /// <summary>Fills a free slot; one that holds a chest keeps it.</summary>
    public void SetChestSlotAt(string slotIndexKey, Chest chestData) => userData_.chestSlots.TryAdd(slotIndexKey, chestData);
    public void RemoveChestSlotAt(string slotIndexKey)
    {
        userData_.chestSlots.Remove(slotIndexKey);
        // Without this a queued slot would stay in the queue after its chest is gone.
        if (VictoryChestModule.Instance.unLockQueueStatus) VictoryChestModule.Instance.RemoveFromUnlockQueue(slotIndexKey);
    }

    public LuckyUserMeta LuckyMetaData { get => userData_.luckyUserMeta; set => userData_.luckyUserMeta = value; }
    public string GetLuckyChestName() => userData_.chest_name;
    public void SetLuckyChestName(string name) => userData_.chest_name = name;
    public int GetKeysUsed() => userData_.keys_used;
    public void SetKeysUsed(int keys) => userData_.keys_used = keys;
    public List<int> GetLuckyCards() => userData_.lucky_cards;
    public void SetSentCard(List<int> cards) => userData_.lucky_cards = cards;
    /// <summary>
    /// With three cards, indexes 0 to 2 give a card; -1 and 3 both give -1 instead of throwing.
    /// </summary>
    public int GetLuckyCardsAt(int index) => index >= 0 && index < userData_.lucky_cards.Count ? userData_.lucky_cards[index] : -1;

    public string LuckyCardReward { get; private set; } = "";
    public string LuckyCardRewardWinCondition { get; private set; } = "";
    public long LuckyCardGemsReward { get; private set; }
    public long LuckyCardChipsReward { get; private set; }
    public void SetLuckyReward(string text) => LuckyCardReward = text;
    public void SetLuckyRewardWinCondition(string text) => LuckyCardRewardWinCondition = text;
    public void SetLuckyRewardGems(long amount) => LuckyCardGemsReward = amount;
    public void SetLuckyRewardChips(long amount) => LuckyCardChipsReward = amount;

    public LuckyCardSeenData GetLuckyCardSeenData() => luckyCardSeenData_;

    public void SetLuckyCardSeenData(string vId, int cardOffset, int value, string senderPId)
    {
        luckyCardSeenData_.viralIdMap[cardOffset] = vId;
        luckyCardSeenData_.valueMap[cardOffset] = value;
        luckyCardSeenData_.senderPlayerIdMap[cardOffset] = senderPId;
    }

    /// <summary>
    /// Clears just the first offset found with this id; an unknown id changes nothing.
    /// </summary>
    public void ClearSeenLuckyCardsVid(string vID)
    {
        foreach (var (slot, vId) in luckyCardSeenData_.viralIdMap)
        {
            if (vId != vID) continue;
            luckyCardSeenData_.viralIdMap.Remove(slot);
            luckyCardSeenData_.valueMap.Remove(slot);
            luckyCardSeenData_.senderPlayerIdMap.Remove(slot);
            // Leaving at once means the loop doesn't go on over a map it has just changed.
            return;
        }
    }

    /// <summary>
    /// Keeps the list itself, so RemoveInboxUsingVId later removes from the caller's list too.
    /// </summary>
    public void UpdateInboxVirals(List<string> virals) => userData_.inbox_virals = virals;

    /// <summary>The requests in the inbox, without those of blocked players.</summary>
    public List<string> GetInboxVirals() => MyFriends.blockedFriendPids.Count == 0
        ? userData_.inbox_virals
        : [.. userData_.inbox_virals.Where(viral => !IsFromBlockedSender(viral))];

    public bool IsFromBlockedSender(string viral)
    {
        var request = new InboxViralData(viral);
        // The player id decides when the request carries one; otherwise the blocked id is looked
        // up by snuid.
        return MyFriends.IsBlocked(request.Pid.Length > 0 ? request.Pid : MyFriends.GetBlockedPidForSnuid(request.Snuid));
    }

    public void RemoveInboxUsingVId(string vID)
    {
        // The id is the second piece between bars: "a|v7|b" matches "v7", and a text without a bar
        // matches nothing. The first match is the one removed.
        var found = userData_.inbox_virals.FindIndex(viral => viral.Split('|') is [_, var id, ..] && id == vID);
        if (found >= 0) userData_.inbox_virals.RemoveAt(found);
        // Counts without blocked senders, and is written even when no request was found.
        DuzuCache.LuckyCardSeenCount = GetInboxVirals().Count;
    }
}
