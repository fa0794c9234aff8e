/*
 * Keeps the chest types, the player's slots and queue, and the store's remaining offers, and makes
 * one picture of them for the moment of asking. The Take methods store what servers say; Unlock,
 * Add, Remove, Win and Buy then change that state in place. Read works out places, waiting times
 * and kinds from it and the current clock. Times are in milliseconds: opensAt and startTime are
 * moments, while startsIn, opensIn and timeLeft are spans.
 */
using Engine;

namespace Duzu;

/// <summary>What servers have said of the player's chests, and what has become of it since.</summary>
internal sealed class ChestBooks
{
    private const int Places = 4;

    private ChestConfiguration types_ = new();
    private ChestsLogin told_ = new();
    /// <summary>
    /// When the store's offers last came; their timeLeft is counted from this moment.
    /// </summary>
    private long soldAt_;
    private ChestRewardIntegrationResponse packs_ = new();

    private static long Now => Utils.MillisecondsNow();
    /// <summary>
    /// Variants 0 and 1 count as 2, so the lowest configuration asked for is 2.
    /// </summary>
    private static int Variant(string experiment) => Math.Max(2, ExperimentController.Instance.GetVariantForExperiment(experiment));

    /// <summary>From a season's pass.</summary>
    public bool HasPlaceMore { private get; set; }
    /// <summary>
    /// True once slots were told or a login was taken, and also after any use of Slots, which
    /// creates an empty dictionary where there was none.
    /// </summary>
    public bool IsKnown => told_.chestSlots != null;

    public void Take(ChestConfiguration types) => types_ = types;
    public void Take(ChestRewardIntegrationResponse packs) => packs_ = packs;

    /// <summary>What isn't said stays as it was, but for another player.</summary>
    public void Take(ChestsLogin told, bool isLogin)
    {
        // A login starts from empty slots instead of null, so a player without chests counts as
        // known and nothing of the previous player is kept.
        var known = isLogin ? new() { chestSlots = [] } : told_;
        if (told.store_chest_meta != null) soldAt_ = Now;
        told_ = new()
        {
            chestSlots = told.chestSlots ?? known.chestSlots, unlockChestQueueData = told.unlockChestQueueData ?? known.unlockChestQueueData, store_chest_meta = told.store_chest_meta ?? known.store_chest_meta,
            chestCount = told.chestCount ?? known.chestCount, chestPlaces = told.chestPlaces ?? known.chestPlaces,
        };
    }

    private Dictionary<string, Chest> Slots => told_.chestSlots ??= [];
    private List<ChestQueueItem> Queue => (told_.unlockChestQueueData ??= new()).UnlockChestQueue;

    public void Unlock(string slot, long milliseconds)
    {
        if (Slots.GetValueOrDefault(slot) is { } chest) chest.opensAt = Now + milliseconds;
    }

    public void Add(ChestQueueItem waiting) => Queue.Add(waiting);

    /// <summary>Nobody waits for a chest that is gone.</summary>
    public void Remove(string slot)
    {
        // A chest that was never started has no opensAt, and the comparison with null is false.
        var wasUnlocking = Slots.Remove(slot, out var chest) && chest.opensAt > Now;
        Queue.RemoveAll(waiting => waiting.slotId == slot);
        // Only a chest removed before its time moves the queue forward. If it had already opened,
        // the next one keeps the startTime that Read gave it.
        if (wasUnlocking && Queue is [var next, ..]) next.startTime = Now;
    }

    /// <summary>A slot that isn't free keeps its chest: the same win may be told twice.</summary>
    public void Win(string slot, string type, int count)
    {
        if (Slots.ContainsKey(slot)) return;
        Slots[slot] = new() { chestId = $"{DuzuCache.Pid}_{count}", chestType = type };
        told_.chestCount = count;
    }

    /// <summary>The store has one fewer of them, and as many as ever on the next day.</summary>
    public void Buy(string type, Dictionary<string, Chest>? slots)
    {
        // Slots from the answer are taken even if the store doesn't know the type.
        if (slots != null) told_.chestSlots = slots;
        var chest = types_.storeChest.Of(Variant(ExperimentNames.DUZU_CHESTS_STORE)).FirstOrDefault(chest => chest.chestType == type);
        if (chest == null || told_.store_chest_meta?.chestData.GetValueOrDefault(chest.chestName) is not { buyCountLeft: >= 0 } offer) return;
        // With 0 left and a maxBuyCount of 3, the count becomes 3 and then 2 after this purchase.
        // The added day is in milliseconds and still counts from soldAt_.
        if (offer.buyCountLeft == 0) (offer.buyCountLeft, offer.timeLeft) = (chest.purchaseProperties?.maxBuyCount ?? 1, offer.timeLeft + 86_400_000);
        offer.buyCountLeft--;
    }

    public ChestSlots Read()
    {
        var kinds = Kinds().DistinctBy(kind => kind.type).ToArray();
        var places = told_.chestPlaces ?? Places + (HasPlaceMore ? 1 : 0);
        if (kinds.Length == 0 && Slots.Count == 0) places = 0;
        // A chest beyond the known places adds places: with 5 places and a chest in slot 7 there
        // are 7. Slots that aren't numbers add none.
        foreach (var slot in Slots.Keys) places = Math.Max(places, int.TryParse(slot, out var place) ? place : 0);
        var slots = Enumerable.Range(1, Math.Min(places, 10)).Select(place => Slots.GetValueOrDefault($"{place}") is { chestType.Length: > 0 } chest
            ? new WonChest { type = chest.chestType, number = chest.Number, startsIn = chest.opensAt == null ? -1 : 0, opensIn = chest.opensAt is { } opens ? Math.Max(0, opens - Now) : -1 } : new()).ToArray();

        // Each begins when the one before it is open.
        var free = Slots.Values.Select(chest => chest.opensAt ?? 0).Where(opens => opens > Now).DefaultIfEmpty().Max();
        foreach (var waiting in Queue)
        {
            // Skips slots that are empty or already have an opening time, so a second entry for
            // the same slot changes nothing.
            if (!int.TryParse(waiting.slotId, out var place) || slots.ElementAtOrDefault(place - 1) is not { type.Length: > 0, opensIn: < 0 } chest) continue;
            // Stored in the queue itself, because a chest that has opened no longer counts in
            // free. If the first opens at 1000 and the next needs 500, that one starts at 1000 and
            // opens at 1500; read at 1200, it still has 300 to go.
            if (free > 0) waiting.startTime = free;
            free = waiting.startTime + (Array.Find(kinds, kind => kind.type == chest.type)?.timeToUnlock ?? 0);
            (chest.startsIn, chest.opensIn) = (Math.Max(0, waiting.startTime - Now), Math.Max(0, free - Now));
        }
        return new()
        {
            slots = slots, kinds = kinds, won = told_.chestCount ?? slots.Select(chest => chest.number).DefaultIfEmpty().Max(),
            queue = told_.unlockChestQueueData is { enabled: true } queue ? queue.maxChestQueueLen : 0,
        };
    }

    /// <summary>Where several features have a type, that of the slots counts.</summary>
    private IEnumerable<KnownChest> Kinds() =>
    [
        .. types_.victoryChest.Of(Variant("duzu_chest_fragment_grant_v1")).Select(chest => Describe(chest, "victoryChest")),
        .. types_.storeChest.Of(Variant(ExperimentNames.DUZU_CHESTS_STORE)).Select(chest => Describe(chest, "storeChest")),
        .. types_.tokkaraPass.Of(2).Select(chest => Describe(chest, "tokkaraPass")),
    ];

    private KnownChest Describe(ChestInfo chest, string feature)
    {
        // Anything but exactly two numbers becomes an empty range.
        static int[] Range(int[] range) => range is [_, _] ? range : [0, 0];
        // The chest names a key for cash, and the store's table gives the price under that key; a
        // gap anywhere on the way gives 0.
        var price = types_.storeChest.paymentInfos.GetValueOrDefault("cash")?.GetValueOrDefault(chest.purchaseProperties?.paymentInfo.GetValueOrDefault("cash") ?? "") ?? 0;
        var sold = told_.store_chest_meta?.chestData.GetValueOrDefault(chest.chestName);
        return new()
        {
            type = chest.chestType, timeToUnlock = chest.timeToUnlock, cashPerHour = chest.cashToUnlockPerHour, coins = Range(chest.coinRange), cash = Range(chest.cashRange), pieces = Range(chest.fragmentRange),
            price = price, buyCountRemaining = sold?.buyCountLeft ?? -1, timeLeft = Math.Max(0, (sold?.timeLeft ?? 0) - (Now - soldAt_)),
            always = chest.always.Exists ? chest.always : Sure(chest), perhaps = chest.perhaps ?? [.. Packs(chest, feature)],
        };
    }

    /// <summary>
    /// Builds the guaranteed pieces in the shape of a reward. Guarantees of 3 common, 1 rare and 0
    /// epic give COMMON 3 and RARE 1; missing or zero counts are left out.
    /// </summary>
    private static JSONNode Sure(ChestInfo chest)
    {
        var (reward, counts) = (JSONNode.Object(), JSONNode.Object());
        foreach (var (rarity, count) in new[] { ("COMMON", chest.fragmentGuarantee?.common), ("RARE", chest.fragmentGuarantee?.rare), ("EPIC", chest.fragmentGuarantee?.epic) })
            if (count > 0) counts[rarity] = count.Value;
        ((reward["fragments"] = JSONNode.Object())["reward"] = JSONNode.Object())["grantedFragmentsByRarity"] = counts;
        return reward;
    }

    /// <summary>Cards of an album, where the feature's chests may hold them.</summary>
    private IEnumerable<ChestChance> Packs(ChestInfo chest, string feature)
    {
        if (chest.extraRewards?.albumCardPack is not { } packs || !packs_.GetEligibility(feature)) yield break;
        var all = packs.weightRewards.Sum(reward => reward.weight);
        // A pack in several rewards is listed once with their weights added. With a probability of
        // 50 and weights 3 and 1, a pack only in the first gets 37.5, and one in both gets 50. A
        // total weight of 0 yields nothing, which avoids the division.
        foreach (var name in packs.weightRewards.SelectMany(reward => reward.reward).Distinct())
            if (types_.allRewards.GetValueOrDefault(name) is { Exists: true } pack && all > 0)
                yield return new() { percent = packs.probability * packs.weightRewards.Where(reward => reward.reward.Contains(name)).Sum(reward => reward.weight) / all, reward = pack };
    }
}
