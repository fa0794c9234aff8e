using SkiaSharp;

namespace Duzu;

/// <summary>Colours a graphic with a gradient.</summary>
public sealed class UIGradientLut : SurfaceEffect
{
    private ColorBlendMode mode_;
    private float intensity_ = 1, angle_;
    private SKColor[] gradient_ = [SKColors.White, SKColors.White];
    private float[] stops_ = [];

    /// <summary>How it is put over the graphic's own colour.</summary>
    public ColorBlendMode BlendMode { get => mode_; set => Set(ref mode_, value); }
    public float Intensity { get => intensity_; set => Set(ref intensity_, Math.Clamp(value, 0, 1)); }
    /// <summary>0 runs from the bottom to the top, 90 from left to right.</summary>
    public float Angle { get => angle_; set => Set(ref angle_, value); }
    public SKColor[] Gradient { get => gradient_; set => Set(ref gradient_, value); }
    /// <summary>Where each colour stands, from 0 to 1; evenly spread when there are none.</summary>
    public float[] Stops { get => stops_; set => Set(ref stops_, value); }

    internal void Draw(MaterialPainting painting)
    {
        if (gradient_.Length < 2 || painting.Rect.Width <= 0 || painting.Rect.Height <= 0)
        {
            painting.DrawPlain();
            return;
        }
        painting.Canvas.SaveLayer();
        painting.DrawWhite();
        using var colours = Shader(painting.Rect, painting.Graphic.Color);
        using var paint = new SKPaint { Shader = colours, BlendMode = SKBlendMode.Modulate };
        painting.Canvas.DrawRect(SKRect.Inflate(painting.Rect, 1, 1), paint);
        painting.Canvas.Restore();
    }

    private SKShader Shader(SKRect rect, SKColor own)
    {
        var stops = stops_.Length == gradient_.Length ? stops_ : null;
        var colours = gradient_.Select(c => (SKColor)ColorBlender.Blend(mode_, own, c, intensity_)).ToArray();
        // From the corner that the direction points away from to the one opposite.
        var (sin, cos) = MathF.SinCos(angle_ * MathF.PI / 180);
        var (x, y) = (sin / rect.Width, cos / rect.Height);
        var half = (Math.Abs(sin) + Math.Abs(cos)) / (2 * (x * x + y * y));
        return SKShader.CreateLinearGradient(new(rect.MidX - x * half, rect.MidY + y * half), new(rect.MidX + x * half, rect.MidY - y * half), colours, stops, SKShaderTileMode.Clamp);
    }
}
