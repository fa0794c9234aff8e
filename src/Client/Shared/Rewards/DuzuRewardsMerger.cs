/*
 * Folds several grants into one new DuzuRewards, field by field. Amounts are added up, things are
 * gathered by kind, and whole states come from the last grant that has them. Two local helpers do
 * the groundwork: one flattens lists that may be null, the other picks the latest existing state.
 * Fields that steer the showing, such as Arrival, IsSeen and OnSeen, are not carried over and
 * start at their defaults.
 */
namespace Duzu;

/// <summary>Makes one grant of several that have come together, so that the player sees them once.</summary>
public static class DuzuRewardsMerger
{
    /// <param name="grants">The grants, the oldest first. States are taken from the last one that has them.</param>
    public static DuzuRewards Merge(IReadOnlyList<DuzuRewards> grants)
    {
        // A null list counts as empty, so the merged lists are never null. Dictionaries come out
        // as pairs in which a key can repeat, hence the grouping before each ToDictionary, which
        // throws on duplicate keys.
        static List<T> All<T>(IEnumerable<IEnumerable<T>?> lists) => [.. lists.SelectMany(list => list ?? [])];
        // A later grant without the state doesn't erase an earlier one.
        static JSONNode Last(IEnumerable<JSONNode> states) => states.LastOrDefault(state => state.Exists) ?? JSONNode.None;

        var (assets, loans) = (All(grants.Select(grant => grant.assets)), All(grants.Select(grant => grant.rentAssets)));
        // Owned ids are made distinct, while loans are all kept. Pieces add up within their
        // rarity: 2 and 3 of "dice_7" make 5. TrailPrizes is taken whole from the last grant that
        // has it, not summed. Without a common title, or without grants, the title is the general
        // one, so grants[0] is read only when it exists.
        return new()
        {
            title = grants.Select(grant => grant.title).Distinct().Count() == 1 ? grants[0].title : "PRESENTS_TITLE",
            coins = grants.Sum(grant => grant.coins), cash = grants.Sum(grant => grant.cash), xp = grants.Sum(grant => grant.xp),
            boosterXp = grants.Sum(grant => grant.boosterXp), questMilestones = grants.Sum(grant => grant.questMilestones),
            counted = All(grants.Select(grant => grant.counted)).GroupBy(kind => kind.Key)
                .ToDictionary(kind => kind.Key, kind => kind.Sum(count => count.Value)),
            powerup = grants.Sum(grant => grant.powerup), chests = All(grants.Select(grant => grant.chests)), perks = All(grants.Select(grant => grant.perks)),
            vtrRewards = All(grants.Select(grant => grant.vtrRewards)),
            assets = assets.GroupBy(kind => kind.Key).ToDictionary(kind => kind.Key, kind => new AssetData
            {
                assetType = kind.Key, assetId = [.. kind.SelectMany(data => data.Value.assetId).Distinct()],
                questInventory = Last(kind.Select(data => data.Value.questInventory)),
                emojiDeck = kind.LastOrDefault(data => data.Value.emojiDeck.Count > 0).Value?.emojiDeck ?? [],
            }),
            rentAssets = loans.GroupBy(kind => kind.Key).ToDictionary(kind => kind.Key, kind => new RentedAssetData
            {
                assetsRented = [.. kind.SelectMany(data => data.Value.assetsRented)],
                emojiDeck = kind.LastOrDefault(data => data.Value.emojiDeck.Count > 0).Value?.emojiDeck ?? [],
            }),
            fragments = All(grants.Select(grant => grant.fragments)).GroupBy(rarity => rarity.Key).ToDictionary(rarity => rarity.Key,
                rarity => rarity.SelectMany(things => things.Value).GroupBy(thing => thing.Key)
                    .ToDictionary(thing => thing.Key, thing => thing.Sum(count => count.Value))),
            boosters = BoostersData.Merge(grants.Select(grant => grant.boosters)),
            TrailPrizes = grants.LastOrDefault(grant => grant.TrailPrizes != null)?.TrailPrizes,
            voicePacks = grants.LastOrDefault(grant => grant.voicePacks != null)?.voicePacks,
            chestQueueData = grants.LastOrDefault(grant => grant.chestQueueData != null)?.chestQueueData,
            cePointsModifierMeta = grants.LastOrDefault(grant => grant.cePointsModifierMeta != null)?.cePointsModifierMeta,
            tokkaraPassData = Last(grants.Select(grant => grant.tokkaraPassData)), quest = Last(grants.Select(grant => grant.quest)),
            luckySpinnerUserData = Last(grants.Select(grant => grant.luckySpinnerUserData)),
        };
    }
}
