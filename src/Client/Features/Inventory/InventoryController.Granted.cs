/*
 * Merges rewards into the inventory, rentals, emoji deck and piece counts already held in memory.
 * The grant's own contents go first, then those of each chest that carries some, all through one
 * private overload, and the lists are rearranged once at the end. Owned things keep their level
 * when granted again, but pieces add up, so applying the same grant twice counts them twice.
 */
namespace Duzu;

/// <summary>What a grant adds to the player's things. The next answer that tells all of them replaces it.</summary>
public sealed partial class InventoryController
{
    internal void Take(DuzuRewards granted)
    {
        // The outer key is dropped here because each inner key must already name kind and id, as
        // in "dice_12"; chests key pieces by kind, so theirs are joined into that form below.
        Take(granted.assets, granted.rentAssets, (granted.fragments ?? []).Values.SelectMany(things => things).Select(thing => (thing.Key, thing.Value)));
        foreach (var chest in (granted.chests ?? []).Select(chest => chest.Content).OfType<Rewards>())
            Take(chest.assets, chest.rentAssets, chest.fragments.SelectMany(kind => kind.Value, (kind, thing) => ($"{kind.Key}_{thing.Key}", thing.Value)));
        RearrangeOrders();
    }

    private void Take(Dictionary<string, AssetData>? assets, Dictionary<string, RentedAssetData>? rentAssets, IEnumerable<(string Thing, int Count)> pieces)
    {
        foreach (var (kind, data) in assets ?? [])
        {
            foreach (var id in data.assetId) AddAssetsToInventory(kind, GetSanitizedId(kind, $"{id}"));
            // Replaces the whole kind, including what the line above has just added, so these
            // levels have the last word.
            foreach (var (of, levels) in data.questInventory.Entries) Inventory[of] = Maps.Ints(levels);
            if (data.emojiDeck.Count > 0) PlayerEmojiDeck = data.emojiDeck;
        }
        foreach (var (kind, data) in rentAssets ?? [])
        {
            foreach (var loan in data.assetsRented) RentItemController.Instance.UpdateRentalTimeForAsset(kind, GetSanitizedId(kind, loan.assetId), loan.rentDur);
            if (data.emojiDeck.Count > 0) PlayerEmojiDeck = data.emojiDeck;
        }
        // Splitting at the first underscore only keeps ids that contain more of them whole; 5
        // pieces held and 3 granted make 8.
        foreach (var (thing, count) in pieces)
            if (thing.Split('_', 2) is [var kind, var id]) Of(FragmentProgress, kind)[id] = Of(FragmentProgress, kind).GetValueOrDefault(id) + count;
    }

    private void AddAssetsToInventory(string kind, string id)
    {
        // TryAdd leaves a thing at level 4 as it is; only a missing one starts at 1.
        _ = Of(Inventory, kind).TryAdd(id, 1);
        if (kind == EMOJIPACKSTRING && ConfigurationController.Instance.EmojiPackConfiguration.EmojiPackList.GetValueOrDefault(id) is { } pack)
            foreach (var emoji in pack.emojis) _ = Of(Inventory, EMOJISTRING).TryAdd(emoji, 1);
    }

    /// <summary>
    /// A missing kind is stored as well as returned, so callers can write straight into the result.
    /// </summary>
    private static Dictionary<string, int> Of(Dictionary<string, Dictionary<string, int>> things, string kind) =>
        things.TryGetValue(kind, out var some) ? some : things[kind] = [];

    /// <summary>Servers and configurations name packs of emojis by their number alone, too.</summary>
    public static string GetSanitizedId(string type, string assetId) =>
        !type.Equals(EMOJIPACKSTRING, StringComparison.OrdinalIgnoreCase) || assetId.Length == 0 || assetId.StartsWith("emoji_pack", StringComparison.Ordinal) ? assetId : EmojiPackPrefix + assetId;
}
