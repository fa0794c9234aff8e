using SkiaSharp;

namespace Duzu;

/// <summary>The backgrounds that have a gradient of their own.</summary>
public enum GradientPresetKey
{
    NONE, HeroLeagueTier, MythicLeagueTier, BronzeLeagueTier, SilverLeagueTier, GoldLeagueTier, MasterLeagueTier, EpicLeagueTier, LegendLeagueTier,
    BoardPopupBg, CommonAssetsBg, RareAssetsBg, EpicAssetsBg, LegendaryAssetsBg, LegendaryAssetsBgTopLayer,
    CommonRarityBtnBg, RareRarityBtnBg, EpicRarityBtnBg, LegendaryRarityBtnBg, DefaultAssetBg, EliteAssetsBg, EliteRarityBtnBg,
}

/// <summary>Up to eight colours, and how they pass into one another.</summary>
public sealed record GradientPreset
{
    public const int MostColors = 8;

    /// <summary>The gradient's direction in degrees: 0 runs from the bottom to the top, 90 from left to right.</summary>
    public float angle { get; init; }
    public int colorCount { get; init; } = 2;
    public SKColor tint { get; init; } = SKColors.White;
    public SKColor[] colors { get; init; } = new SKColor[MostColors];
    public float[] positions { get; init; } = new float[MostColors];
    /// <summary>How each colour passes into the next: 1 evenly, 0 with an edge.</summary>
    public float[] blends { get; init; } = new float[MostColors - 1];

    /// <summary>A gradient that runs evenly from the first colour at the top to the last at the bottom.</summary>
    public static GradientPreset Down(params uint[] colors) => new()
    {
        angle = 180, colorCount = colors.Length, colors = [.. colors.Select(color => new SKColor(color))],
        positions = [.. colors.Select((_, i) => i / (colors.Length - 1f))], blends = [.. colors.Skip(1).Select(_ => 1f)],
    };
}

/// <summary>Makes a material for each gradient that is asked for, once.</summary>
public sealed class GradientMatPoolController : AbstractController<GradientMatPoolController>
{
    private readonly Dictionary<GradientPresetKey, Material> materialPool = [];
    private readonly Material baseMaterial = GradientPresetLibrary.Material;

    protected override bool BelongsToDevice => true;

    /// <summary>The material of a gradient: the same for everybody who asks.</summary>
    public Material GetMaterial(GradientPresetKey key)
    {
        if (key == GradientPresetKey.NONE) return baseMaterial;
        if (!materialPool.TryGetValue(key, out var material)) materialPool[key] = material = CreateMaterial(key);
        return material;
    }

    private Material CreateMaterial(GradientPresetKey key)
    {
        if (!GradientPresetLibrary.TryGetPreset(key, out var preset)) return baseMaterial;
        var material = baseMaterial.Copy();
        GradientPresetLibrary.ApplyPreset(preset, material);
        return material;
    }
}
