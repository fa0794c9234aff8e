/*
 * Turns a rarity text into a gradient material from the shared pool, with one set of gradients for
 * popup backgrounds and another for rarity buttons.
 */
namespace Duzu;

/// <summary>The backgrounds of things, by their rarity.</summary>
public static class InventoryViewUtils
{
    public static Material GetMaterialForPopupBGBasedOnRarity(string rarity) => GetMaterialByRarity(rarity, GradientPresetKey.DefaultAssetBg,
        GradientPresetKey.CommonAssetsBg, GradientPresetKey.RareAssetsBg, GradientPresetKey.EpicAssetsBg, GradientPresetKey.LegendaryAssetsBg,
        GradientPresetKey.EliteAssetsBg);

    /// <summary>
    /// Shares only its fallback with the popup set, so an unknown rarity looks the same in both.
    /// </summary>
    public static Material GetMaterialForRarityBtnBGBasedOnRarity(string rarity) => GetMaterialByRarity(rarity, GradientPresetKey.DefaultAssetBg,
        GradientPresetKey.CommonRarityBtnBg, GradientPresetKey.RareRarityBtnBg, GradientPresetKey.EpicRarityBtnBg, GradientPresetKey.LegendaryRarityBtnBg,
        GradientPresetKey.EliteRarityBtnBg);

    /// <summary>
    /// Matches the exact upper-case text: "RARE" gives the rare gradient, while "Rare" or an empty
    /// text gives the default. ItemPreviewComponent relies on this when it passes an empty rarity
    /// for a thing without a card.
    /// </summary>
    private static Material GetMaterialByRarity(string rarity, GradientPresetKey defaultAssetBg, GradientPresetKey common, GradientPresetKey rare,
        GradientPresetKey epic, GradientPresetKey legendary, GradientPresetKey elite) =>
        GradientMatPoolController.Instance.GetMaterial(rarity switch
        {
            "COMMON" => common,
            "RARE" => rare,
            "EPIC" => epic,
            "LEGENDARY" => legendary,
            "ELITE" => elite,
            _ => defaultAssetBg,
        });
}
