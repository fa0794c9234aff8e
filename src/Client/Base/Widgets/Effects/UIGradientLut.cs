using SkiaSharp;

namespace Duzu;

/// <summary>
/// Colours a graphic with a gradient, whatever it draws. Gradients lie as rows of colours in one table, so that many graphics share a material.
/// </summary>
public sealed class UIGradientLut : GradientEffect, IMaterialEffect
{
    private const int LutWidth = 256;

    private static readonly RowPool<SKColor> sharedLutTexture = new(LutWidth, SKColors.White, "[UIGradientLut] Ran out of LUT rows. Reusing row 0.");

    /// <summary>The places of each row's keys, from 0 to 1; null for rows whose colours jump.</summary>
    private static readonly float[]?[] keys_ = new float[]?[RowPool<SKColor>.Rows];

    private int lutRow = RowPool<SKColor>.InvalidRow;

    /// <summary>
    /// The colours of a row and their places. The colours at the keys are enough, except for <see cref="ColorBlendMode.Difference"/>: there the colours
    /// between two keys don't pass evenly.
    /// </summary>
    internal static (SKColor[] Colors, float[]? Stops) Row(int row, ColorBlendMode mode) =>
        keys_[row] is { } keys && mode != ColorBlendMode.Difference
            ? (Array.ConvertAll(keys, key => sharedLutTexture[row][(int)(key * (LutWidth - 1))]), keys)
            : (sharedLutTexture[row], null);

    protected override void OnEnabled()
    {
        if (lutRow == RowPool<SKColor>.InvalidRow)
        {
            lutRow = sharedLutTexture.AcquireRow();
            UploadGradientRow();
        }
        base.OnEnabled();
    }

    protected override void OnDestroyed() => sharedLutTexture.ReleaseRow(ref lutRow);

    protected override void OnGradientChanged() => UploadGradientRow();

    private void UploadGradientRow()
    {
        if (lutRow == RowPool<SKColor>.InvalidRow) return;
        keys_[lutRow] = Gradient.IsFixed
            ? null
            : [.. Gradient.ColorKeys.Select(key => key.Time).Concat(Gradient.AlphaKeys.Select(key => key.Time)).Append(0).Append(1).Distinct().Order()];
        for (var i = 0; i < LutWidth; i++) sharedLutTexture[lutRow][i] = (SKColor)Gradient.Evaluate(i / (LutWidth - 1f));
    }

    public override void ChangeMesh(VertexList mesh)
    {
        if (!IsRunning) return;
        var (box, config) = (Frame.Box, PackConfig(Angle, Intensity, BlendMode));
        for (var i = 0; i < mesh.Count; i++)
        {
            var vertex = mesh[i];
            vertex.Uv3 = new(lutRow, config, (vertex.Position.X - box.X) / Math.Max(box.Width, 1e-4f),
                (vertex.Position.Y - box.Y) / Math.Max(box.Height, 1e-4f));
            mesh[i] = vertex;
        }
    }

    public Material? ChangeMaterial(Material? material) => IsRunning ? SurfaceMaterials.ForSurface(material) : material;

    /// <summary>Packs angle, intensity and mode into one number, a byte for each.</summary>
    public static float PackConfig(float angle, float intensity, ColorBlendMode blendMode)
    {
        static int Byte(float part) => Math.Clamp((int)MathF.Round(part * 255), 0, 255);
        return Byte(GradientExtensions.NormalizeAngle360(angle) / 360) | Byte(Math.Clamp(intensity, 0, 1)) << 8 | (int)blendMode << 16;
    }

    internal static (float Intensity, ColorBlendMode BlendMode, float Angle) Unpack(float config) =>
        (((int)config >> 8 & 255) / 255f, (ColorBlendMode)((int)config >> 16), ((int)config & 255) * 360 / 255f);
}
