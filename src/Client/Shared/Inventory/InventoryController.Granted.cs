namespace Duzu;

/// <summary>Adds what a reward grants to the player's things, until the server's next list of them replaces it.</summary>
public sealed partial class InventoryController
{
    internal void GrantRewaredItems(DuzuRewards granted)
    {
        ApplyInventoryReward(granted.assets, granted.rentAssets);
        ApplyFragmentsReward(granted.fragments);
        foreach (var chest in (granted.chests ?? []).Select(chest => chest.Content).OfType<Rewards>())
        {
            ApplyInventoryReward(chest.assets, chest.rentAssets);
            foreach (var (kind, things) in chest.fragments)
                foreach (var (id, count) in things) IncreaseFragmentsProgress(kind, id, count);
        }
        RearrangeOrders();
    }

    private void ApplyInventoryReward(Dictionary<string, AssetData>? assets, Dictionary<string, RentedAssetData>? rentAssets)
    {
        foreach (var (kind, data) in assets ?? [])
        {
            foreach (var id in ConvertAssetsToInventory(kind, data)) AddAssetsToInventory(kind, id);
            foreach (var (of, levels) in data.questInventory.Entries) Inventory[of] = Sanitize(of, Maps.Ints(levels));
        }
        foreach (var (kind, data) in rentAssets ?? [])
            foreach (var loan in data.assetsRented)
                RentItemController.Instance.UpdateRentalTimeForAsset(kind, GetSanitizedId(kind, loan.assetId), loan.rentDur);
        if (GetUpdatedEmojiDeck(assets, rentAssets) is { Count: > 0 } deck) PlayerEmojiDeck = deck;
    }

    private static IEnumerable<string> ConvertAssetsToInventory(string kind, AssetData data) => data.assetId.Select(id => GetSanitizedId(kind, $"{id}"));

    /// <summary>The emoji deck that came with the granted things; empty when none came.</summary>
    private static List<string> GetUpdatedEmojiDeck(Dictionary<string, AssetData>? assets, Dictionary<string, RentedAssetData>? rentAssets) =>
        (rentAssets ?? []).Values.Select(data => data.emojiDeck).Concat((assets ?? []).Values.Select(data => data.emojiDeck).Reverse())
            .FirstOrDefault(deck => deck.Count > 0)
            ?? [];

    /// <param name="fragments">By rarity, then by kind and id: "dice_12".</param>
    private void ApplyFragmentsReward(Dictionary<string, Dictionary<string, int>>? fragments)
    {
        foreach (var (thing, count) in (fragments ?? []).Values.SelectMany(things => things))
            if (thing.Split('_', 2) is [var kind, var id]) IncreaseFragmentsProgress(kind, id, count);
    }

    private void IncreaseFragmentsProgress(string kind, string id, int count)
    {
        Of(FragmentProgress, kind)[id] = GetFragmentProgress(kind, id) + count;
        if (FindCard($"{kind}_{id}") is { state: InventoryCardState.FRAGMENTS_COMPLETE }) TW.StatsController.CountV2("debug", 1, "inventory_reddot", id);
    }

    private void AddAssetsToInventory(string kind, string id)
    {
        _ = Of(Inventory, kind).TryAdd(id, 1);
        if (kind == EMOJIPACKSTRING && getEmojiPackInfo(id) is { } pack)
            foreach (var emoji in pack.emojis) _ = Of(Inventory, EMOJISTRING).TryAdd(emoji, 1);
    }

    public static EmojiPackInfo? getEmojiPackInfo(string id) =>
        ConfigurationController.Instance.EmojiPackConfiguration.EmojiPackList.GetValueOrDefault(GetSanitizedId(EMOJIPACKSTRING, id));

    private static Dictionary<string, int> Of(Dictionary<string, Dictionary<string, int>> things, string kind) =>
        things.TryGetValue(kind, out var some) ? some : things[kind] = [];

    /// <summary>The id of a thing as this game has it: servers and configurations name packs of emojis by their number alone, too.</summary>
    public static string GetSanitizedId(string type, string assetId) =>
        !type.Equals(EMOJIPACKSTRING, StringComparison.OrdinalIgnoreCase) || assetId.Length == 0 || assetId.StartsWith("emoji_pack", StringComparison.Ordinal)
            ? assetId
            : EmojiPackPrefix + assetId;

    /// <summary>Things of a kind, as a server lists them, by the ids that this game has.</summary>
    internal static Dictionary<string, T> Sanitize<T>(string kind, Dictionary<string, T> things) =>
        things.GroupBy(thing => GetSanitizedId(kind, thing.Key), thing => thing.Value).ToDictionary(same => same.Key, same => same.Max()!);
}
