/*
 * Takes a row of the shared colour table when first enabled and keeps it until destroyed, also
 * while disabled. The gradient is sampled into that row, and ChangeMesh writes the row's index,
 * the packed settings and the relative position into the fourth channel. The painter in
 * SurfaceMaterials reads them back through Unpack and Row.
 */
using SkiaSharp;

namespace Duzu;

/// <summary>
/// Colours a graphic with a gradient, whatever it draws. Gradients lie as rows of colours in one table, so that many graphics share a material.
/// </summary>
public sealed class UIGradientLut : GradientEffect, IMeshEffect, IMaterialEffect
{
    private const int LutWidth = 256, LutRows = 256, InvalidRow = -1;

    private static readonly SKColor[][] lut_ = [.. Enumerable.Range(0, LutRows).Select(_ => Enumerable.Repeat(SKColors.White, LutWidth).ToArray())];
    private static readonly bool[] occupiedRows = new bool[LutRows];
    private static int nextFreeRow;
    private static bool rowOverflowWarningShown;

    private int lutRow = InvalidRow;

    internal static SKColor[] Row(int row) => lut_[row];

    protected override void OnEnabled()
    {
        if (lutRow == InvalidRow)
        {
            // The row has to come first, because OnGradientChanged returns without one.
            lutRow = AcquireRow();
            OnGradientChanged();
        }
        base.OnEnabled();
    }

    protected override void OnDestroyed()
    {
        if (lutRow != InvalidRow) occupiedRows[lutRow] = false;
        lutRow = InvalidRow;
    }

    private static int AcquireRow()
    {
        for (var i = 0; i < LutRows; i++)
        {
            // The search starts behind the row taken last and wraps round: after row 255 it goes
            // on at 0.
            var row = (nextFreeRow + i) % LutRows;
            if (occupiedRows[row]) continue;
            occupiedRows[row] = true;
            nextFreeRow = (row + 1) % LutRows;
            return row;
        }
        if (!rowOverflowWarningShown) TWLogger.Log("[UIGradientLut] Ran out of LUT rows. Reusing row 0.");
        rowOverflowWarningShown = true;
        return 0;
    }

    /// <summary>Puts the gradient's colours into its row.</summary>
    protected override void OnGradientChanged()
    {
        if (lutRow == InvalidRow) return;
        // Dividing by 255 makes the last entry sample the gradient at exactly 1.
        for (var i = 0; i < LutWidth; i++) lut_[lutRow][i] = (SKColor)Gradient.Evaluate(i / (LutWidth - 1f));
    }

    public void ChangeMesh(VertexList mesh)
    {
        if (!IsRunning) return;
        var (box, config) = (Frame.Box, PackConfig(Angle, Intensity, BlendMode));
        for (var i = 0; i < mesh.Count; i++)
        {
            var vertex = mesh[i];
            // The lower limit keeps a box without width or height from dividing by zero.
            vertex.Uv3 = new(lutRow, config, (vertex.Position.X - box.X) / Math.Max(box.Width, 1e-4f), (vertex.Position.Y - box.Y) / Math.Max(box.Height, 1e-4f));
            mesh[i] = vertex;
        }
    }

    public Material? ChangeMaterial(Material? material) => IsRunning ? SurfaceMaterials.GradientLut : material;

    /// <summary>Way, strength and mode in one number, a byte for each.</summary>
    public static float PackConfig(float angle, float intensity, ColorBlendMode blendMode)
    {
        static int Byte(float part) => Math.Clamp((int)MathF.Round(part * 255), 0, 255);
        // 90° at full strength with Overlay gives 64 + 255 * 256 + 0 = 65344. The highest mode
        // stays below 2^24, so a float holds the number exactly.
        return Byte(GradientExtensions.NormalizeAngle360(angle) / 360) | Byte(Math.Clamp(intensity, 0, 1)) << 8 | (int)blendMode << 16;
    }

    /// <summary>
    /// Angles come back in steps of 360 / 255, about 1.4°: 90° returns as roughly 90.4°. A config
    /// of 0 has no strength, and the painter then draws the graphic plain.
    /// </summary>
    internal static (float Intensity, ColorBlendMode BlendMode, float Angle) Unpack(float config) =>
        (((int)config >> 8 & 255) / 255f, (ColorBlendMode)((int)config >> 16), ((int)config & 255) * 360 / 255f);
}
