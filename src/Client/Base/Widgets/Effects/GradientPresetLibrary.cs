/*
 * Keeps the named gradients in a table and paints them through one shared material. TryGetPreset
 * looks a preset up, ApplyPreset writes its angle, tint, colours, positions and blends into a
 * material as numbered properties, and Paint reads these back when a graphic is drawn. The two
 * sides meet only in the property names, so a change to how one writes them must be made in the
 * other too. Paint turns the properties into gradient stops, then fills a plain box directly or
 * lays the gradient over any other graphic in a layer.
 */
using System.Diagnostics.CodeAnalysis;
using SkiaSharp;

namespace Duzu;

/// <summary>The gradients by name, and the material that paints them.</summary>
public static class GradientPresetLibrary
{
    /// <summary>
    /// Tint, ColorPos and Blend also serve as stems: with an index behind them they become names
    /// such as _Color0, _ColorPos0 and _Blend0, while _Color alone tints the whole gradient.
    /// </summary>
    private const string Angle = "_Angle", ColorCount = "_ColorCount", Tint = "_Color", ColorPos = "_ColorPos", Blend = "_Blend";

    public static Material Material { get; } = new("Materials/UI_Gradient", Paint);

    private static readonly Dictionary<GradientPresetKey, GradientPreset> Presets = new()
    {
        [GradientPresetKey.BronzeLeagueTier] = GradientPreset.Down(0xE67A3E1E, 0xE63A1A2E),
        [GradientPresetKey.SilverLeagueTier] = GradientPreset.Down(0xE65B6478, 0xE62A2338),
        [GradientPresetKey.GoldLeagueTier] = GradientPreset.Down(0xE69A6A14, 0xE63D2118),
        [GradientPresetKey.MasterLeagueTier] = GradientPreset.Down(0xE61F7A78, 0xE618283C),
        [GradientPresetKey.EpicLeagueTier] = GradientPreset.Down(0xE68E2440, 0xE634102C),
        [GradientPresetKey.LegendLeagueTier] = GradientPreset.Down(0xE65A48A0, 0xE6241A48),
        [GradientPresetKey.MythicLeagueTier] = GradientPreset.Down(0xE61B8A78, 0xE60B2E3C),
        [GradientPresetKey.HeroLeagueTier] = GradientPreset.Down(0xE6B8560F, 0xE64A1220),
        [GradientPresetKey.DefaultAssetBg] = GradientPreset.Down(0xFFF6E7CF, 0xFFDCC19C),
        [GradientPresetKey.CommonAssetsBg] = GradientPreset.Down(0xFFF6E7CF, 0xFFDCC19C),
        [GradientPresetKey.RareAssetsBg] = GradientPreset.Down(0xFFCFF3EC, 0xFF6CC2B6),
        [GradientPresetKey.EpicAssetsBg] = GradientPreset.Down(0xFFE3CDF8, 0xFFA06FD6),
        [GradientPresetKey.EliteAssetsBg] = GradientPreset.Down(0xFFFBD0DC, 0xFFDB6A8E),
        [GradientPresetKey.LegendaryAssetsBg] = GradientPreset.Down(0xFF7A3566, 0xFF2B0F33),
        [GradientPresetKey.CommonRarityBtnBg] = GradientPreset.Down(0xFF9A7A55, 0xFF6E5236),
        [GradientPresetKey.RareRarityBtnBg] = GradientPreset.Down(0xFF20918C, 0xFF0F6260),
        [GradientPresetKey.EpicRarityBtnBg] = GradientPreset.Down(0xFF8E5CC8, 0xFF5A3590),
        [GradientPresetKey.EliteRarityBtnBg] = GradientPreset.Down(0xFFD1395A, 0xFF8E1F43),
        [GradientPresetKey.LegendaryRarityBtnBg] = GradientPreset.Down(0xFFE08A1E, 0xFF9A3A12),
    };

    /// <summary>
    /// A key without an entry gives false and a null preset.
    /// </summary>
    public static bool TryGetPreset(GradientPresetKey key, [NotNullWhen(true)] out GradientPreset? preset) => Presets.TryGetValue(key, out preset);

    /// <summary>Sets a gradient's colours. Those that are missing are white, and lie at the end.</summary>
    public static void ApplyPreset(GradientPreset preset, Material material)
    {
        // The count is stored as a float because Paint reads it as one, and is at least 1 even for
        // an empty preset.
        material.Set(Angle, preset.angle).Set(ColorCount, (float)Math.Clamp(preset.colorCount, 1, GradientPreset.MostColors)).Set(Tint, preset.tint);
        // Every slot is written, also those past the count, so that nothing of a preset applied
        // earlier stays in the material.
        for (var i = 0; i < GradientPreset.MostColors; i++)
        {
            material.Set($"{Tint}{i}", i < preset.colors.Length ? preset.colors[i] : SKColors.White);
            material.Set($"{ColorPos}{i}", i < preset.positions.Length ? preset.positions[i] : i == 0 ? 0f : 1f);
            // Blends lie between neighbouring colours, so there is one fewer than colours. A
            // missing one is 1, a passage over the whole distance.
            if (i < GradientPreset.MostColors - 1) material.Set($"{Blend}{i}", i < preset.blends.Length ? preset.blends[i] : 1f);
        }
    }

    private static void Paint(MaterialPainting painting)
    {
        var (canvas, material, rect) = (painting.Canvas, painting.Material, painting.Rect);
        var count = (int)material.Get<float>(ColorCount);
        // Without a colour or an area there is no gradient to build, so the graphic is drawn as it
        // is.
        if (count < 1 || rect is not { Width: > 0, Height: > 0 })
        {
            painting.DrawPlain();
            return;
        }
        var (colors, places) = (new List<SKColor>(), new List<float>());
        void Stop(int color, float place)
        {
            colors.Add(material.Get<SKColor>($"{Tint}{color}"));
            places.Add(place);
        }
        for (var i = 0; i < count; i++)
        {
            var here = material.Get<float>($"{ColorPos}{i}");
            Stop(i, here);
            if (i == count - 1) break;
            // The passage lies in the middle between two colours, and is as long as the blend says.
            var (next, blend) = (material.Get<float>($"{ColorPos}{i + 1}"), Math.Clamp(material.Get<float>($"{Blend}{i}"), 0, 1));
            // A full blend needs no further stops, as the shader itself passes evenly from one
            // colour to the next.
            if (blend >= 1) continue;
            // With positions 0 and 1 and a blend of 0.5, the first colour holds until 0.25 and the
            // second begins at 0.75. A blend of 0 puts both stops at 0.5, which gives a hard edge.
            Stop(i, here + (next - here) * (1 - blend) / 2);
            Stop(i + 1, here + (next - here) * (1 + blend) / 2);
        }
        // One colour is repeated at the end, so that the gradient has two stops and is even.
        if (colors.Count == 1) Stop(0, 1);
        // Axis gets a box whose y grows upwards, while the canvas has y growing downwards: hence
        // the negated bottom here and the negated y of both points below.
        var (start, end) = GradientExtensions.Axis(new(rect.Left, -rect.Bottom, rect.Width, rect.Height), material.Get<float>(Angle));
        using var tint = material.Get<SKColor>(Tint) is var color && color != SKColors.White
            ? SKColorFilter.CreateBlendMode(color, SKBlendMode.Modulate)
            : null;
        using var gradient = SKShader.CreateLinearGradient(new(start.X, -start.Y), new(end.X, -end.Y), [.. colors], [.. places], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = gradient, ColorFilter = tint, IsAntialias = true };
        // Most are boxes, which need no layer.
        if (painting.Graphic is Shape { IsPlainBox: true } box)
        {
            paint.Color = SKColors.White.WithAlpha((byte)(255 * painting.Opacity));
            using var outline = SurfaceMaterials.Rounded(rect, box.Radii);
            canvas.DrawRoundRect(outline, paint);
            return;
        }
        // Modulate multiplies the gradient with the white drawing in the layer, so the graphic's
        // own transparency gives the shape. The layer keeps what is already on the canvas out of
        // this.
        paint.BlendMode = SKBlendMode.Modulate;
        canvas.SaveLayer();
        painting.DrawWhite();
        canvas.DrawRect(SKRect.Inflate(rect, 1, 1), paint);
        canvas.Restore();
    }
}
