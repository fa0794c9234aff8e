using SkiaSharp;

namespace Duzu;

/// <summary>Paints a gradient over whatever a graphic draws. Its vertices say which: row, strength and way are in the fourth channel.</summary>
public static class SurfaceMaterials
{
    public static Material GradientLut { get; } = new("Materials/UI_Gradient LUT", Paint);

    static SurfaceMaterials() => Materials.Register(GradientLut);

    private static void Paint(MaterialPainting painting)
    {
        if (painting.Mesh.Count == 0) return;
        var canvas = painting.Canvas;
        var vertex = painting.Mesh[0];
        var (strength, mode, angle) = UIGradientLut.Unpack(vertex.Uv3.Y);
        if (strength <= 0 || painting.Rect is not { Width: > 0, Height: > 0 })
        {
            painting.DrawPlain();
            return;
        }
        canvas.SaveLayer();
        painting.DrawWhite();
        using var colours = Shader(painting.Rect, vertex.Color, UIGradientLut.Row((int)vertex.Uv3.X), mode, strength, angle);
        using var paint = new SKPaint { Shader = colours, BlendMode = SKBlendMode.Modulate };
        canvas.DrawRect(SKRect.Inflate(painting.Rect, 1, 1), paint);
        canvas.Restore();
    }

    private static SKShader Shader(SKRect rect, SKColorF own, SKColor[] row, ColorBlendMode mode, float strength, float angle)
    {
        var (start, end) = GradientExtensions.Axis(new(rect.Left, -rect.Bottom, rect.Width, rect.Height), angle);
        var colours = Array.ConvertAll(row, c => (SKColor)ColorBlender.Blend(mode, own, c, strength));
        return SKShader.CreateLinearGradient(new(start.X, -start.Y), new(end.X, -end.Y), colours, SKShaderTileMode.Clamp);
    }
}
