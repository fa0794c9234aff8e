using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>
/// The materials of the effects. Their painter does what the vertices say: corners cut and a band left (half size and radii in the second and
/// third channel), a gradient over it (its row, strength and way in the fourth). What is 0 isn't there, so that effects on one object work together.
/// </summary>
public static class SurfaceMaterials
{
    public const string GradientLutPath = "Materials/UI_Gradient LUT", RectOutlinePath = "Materials/UI_Rect Outline";

    public static Material GradientLut { get; } = new(GradientLutPath, Paint);
    public static Material RectOutline { get; } = new(RectOutlinePath, Paint);

    static SurfaceMaterials()
    {
        Materials.Register(GradientLut);
        Materials.Register(RectOutline);
    }

    private static void Paint(MaterialPainting painting)
    {
        if (painting.Mesh.Count == 0) return;
        var canvas = painting.Canvas;
        var vertex = painting.Mesh[0];
        var saved = canvas.Save();
        Cut(canvas, painting.Rect, vertex);
        var (strength, mode, angle) = UIGradientLut.Unpack(vertex.Uv3.Y);
        if (strength > 0 && painting.Rect is { Width: > 0, Height: > 0 })
        {
            canvas.SaveLayer();
            painting.DrawWhite();
            using var colours = Shader(painting.Rect, vertex.Color, UIGradientLut.Row((int)vertex.Uv3.X), mode, strength, angle);
            using var paint = new SKPaint { Shader = colours, BlendMode = SKBlendMode.Modulate };
            canvas.DrawRect(SKRect.Inflate(painting.Rect, 1, 1), paint);
        }
        else painting.DrawPlain();
        canvas.RestoreToCount(saved);
    }

    private static void Cut(SKCanvas canvas, SKRect rect, Vertex vertex)
    {
        var radii = new Vector4(vertex.Uv1.Z, vertex.Uv1.W, vertex.Uv2.X, vertex.Uv2.Y);
        var band = vertex.Uv2.Z;
        if (radii == default && band <= 0) return;
        var (width, height) = (Math.Abs(vertex.Uv1.X), Math.Abs(vertex.Uv1.Y));
        rect = new(rect.MidX - width, rect.MidY - height, rect.MidX + width, rect.MidY + height);
        using var outside = Rounded(rect, radii);
        canvas.ClipRoundRect(outside, SKClipOperation.Intersect, true);
        var hole = SKRect.Inflate(rect, -band, -band);
        if (band <= 0 || hole.Width <= 0 || hole.Height <= 0) return;
        using var inside = Rounded(hole, Vector4.Max(radii - new Vector4(band), Vector4.Zero));
        canvas.ClipRoundRect(inside, SKClipOperation.Difference, true);
    }

    /// <param name="radii">Upper left, upper right, lower right, lower left.</param>
    private static SKRoundRect Rounded(SKRect rect, Vector4 radii)
    {
        var result = new SKRoundRect();
        result.SetRectRadii(rect, [new(radii.X, radii.X), new(radii.Y, radii.Y), new(radii.Z, radii.Z), new(radii.W, radii.W)]);
        return result;
    }

    private static SKShader Shader(SKRect rect, SKColorF own, SKColor[] row, ColorBlendMode mode, float strength, float angle)
    {
        var (start, end) = GradientExtensions.Axis(new(rect.Left, -rect.Bottom, rect.Width, rect.Height), angle);
        var colours = Array.ConvertAll(row, c => (SKColor)ColorBlender.Blend(mode, own, c, strength));
        return SKShader.CreateLinearGradient(new(start.X, -start.Y), new(end.X, -end.Y), colours, SKShaderTileMode.Clamp);
    }
}
