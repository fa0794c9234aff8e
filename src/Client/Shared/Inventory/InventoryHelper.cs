namespace Duzu;

public enum InventoryItemRarity { NONE, COMMON, RARE, EPIC, ELITE, LEGENDARY }

/// <summary>What the views of things share: the names of rarities, titles, and the search.</summary>
public static class InventoryHelper
{
    /// <summary>The rarity of a name; common for one that nobody has heard of.</summary>
    public static InventoryItemRarity GetRarityFromText(string text) =>
        Enum.TryParse<InventoryItemRarity>(text, ignoreCase: true, out var rarity) && rarity != InventoryItemRarity.NONE ? rarity : InventoryItemRarity.COMMON;

    public static string GetLocaleTokenForRarity(InventoryItemRarity rarity) => rarity switch
    {
        InventoryItemRarity.NONE => "INVENTORY_ANY_RARITY",
        // A chest has that name already.
        InventoryItemRarity.ELITE or InventoryItemRarity.LEGENDARY => $"RARITY_{rarity}_TEXT_TOKEN",
        _ => $"CHEST_{rarity}_TEXT_TOKEN",
    };

    /// <summary>The title above the things of a kind.</summary>
    public static string GetCollectionToken(InventoryCardType type) => type == InventoryCardType.EMOJIPACK ? "EMOJI_COLLECTION" : $"{type}_COLLECTION";

    /// <summary>Finds things by their names, in every category and rarity.</summary>
    public static List<InventoryCardInfo> GetSearchResult(InventoryCardType type, string searchKeyword) =>
        InventoryController.Instance.GetOrders(type).FindAll(card => LanguageManager.Instance.GetText(card.Item.Title).CaseInsensitiveContains(searchKeyword));
}
