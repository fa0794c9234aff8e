using System.Numerics;
using SkiaSharp;

namespace Engine;

public enum ShapeKind { Box, Ellipse, Ring, Line }
public enum GradientKind { Linear, Radial }

/// <summary>
/// Boxes, ellipses, rings and lines with gradients, an outline, a lip below and a shadow: the surfaces that controls are made of.
/// </summary>
public class Shape : Graphic
{
    private const int LargePixels = 50_000, LargerPixels = 500_000;

    private ShapeKind kind_;
    private GradientKind gradient_;
    private Vector4 radii_;
    private SKColor[] fill_ = [];
    private float[] stops_ = [];
    private float angle_ = 90, border_, lip_, shadowBlur_, sweep_ = 1, thickness_ = 8, light_, press_;
    private Vector2 shadowOffset_;
    private SKColor borderColor_, lipColor_, shadowColor_;
    private static readonly SKColor lightColor_ = SKColors.White.WithAlpha(150);

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Changed();
    }

    public ShapeKind Kind { get => kind_; set => Set(ref kind_, value); }
    /// <summary>The radius of all corners; anything greater than half the height makes round ends.</summary>
    public float Radius { get => radii_.X; set => Set(ref radii_, new(value)); }
    /// <summary>Upper left, upper right, lower right, lower left.</summary>
    public Vector4 Radii { get => radii_; set => Set(ref radii_, value); }
    /// <summary>The colours of a gradient, tinted by <see cref="Graphic.Color"/>; without any, the shape has that colour itself.</summary>
    public SKColor[] Fill { get => fill_; set => Set(ref fill_, value); }
    /// <summary>Where each colour of the gradient stands, from 0 to 1; evenly spread when there are none.</summary>
    public float[] FillStops { get => stops_; set => Set(ref stops_, value); }
    /// <summary>Direction of the gradient: 90 runs from the top to the bottom, 0 from left to right.</summary>
    public float FillAngle { get => angle_; set => Set(ref angle_, value); }
    /// <summary>The kind of the gradient. A radial one runs from the middle to the edge: for glows.</summary>
    public GradientKind Gradient { get => gradient_; set => Set(ref gradient_, value); }
    /// <summary>Width of an outline inside the edge.</summary>
    public float Border { get => border_; set => Set(ref border_, value); }
    public SKColor BorderColor { get => borderColor_; set => Set(ref borderColor_, value); }
    /// <summary>
    /// Height of the darker edge that the face stands on. It takes the lower part of the frame. A negative one is the shaded upper edge of
    /// a well.
    /// </summary>
    public float Lip { get => lip_; set => Set(ref lip_, value); }
    public SKColor LipColor { get => lipColor_; set => Set(ref lipColor_, value); }
    /// <summary>How far the face is pushed down onto the lip.</summary>
    public float Press { get => press_; set => Set(ref press_, value); }
    /// <summary>How far the shadow is moved. Y grows upwards: a shadow below the shape has a negative one.</summary>
    public Vector2 ShadowOffset { get => shadowOffset_; set => Set(ref shadowOffset_, value); }
    public float ShadowBlur { get => shadowBlur_; set => Set(ref shadowBlur_, value); }
    public SKColor ShadowColor { get => shadowColor_; set => Set(ref shadowColor_, value); }
    /// <summary>Width of the line that fades from the top edge: light on what stands out, shade on what lies deeper.</summary>
    public float Light { get => light_; set => Set(ref light_, value); }
    /// <summary>How much of a ring is drawn, clockwise from the top, 0 to 1.</summary>
    public float Sweep { get => sweep_; set => Set(ref sweep_, Math.Clamp(value, 0, 1)); }
    /// <summary>How thick rings and lines are.</summary>
    public float Thickness { get => thickness_; set => Set(ref thickness_, value); }

    private bool IsUniform => radii_.X == radii_.Y && radii_.Y == radii_.Z && radii_.Z == radii_.W;

    /// <summary>Whether it's a box in one colour and nothing else: materials can paint it themselves.</summary>
    public bool IsPlainBox => kind_ == ShapeKind.Box && fill_.Length == 0 && !IsBuiltUp;

    protected internal override bool FillsSides => kind_ == ShapeKind.Box;
    protected internal override bool IsCostly => fill_.Length > 1 || IsBuiltUp || !IsUniform;
    /// <summary>
    /// Whether drawing it anew is faster than keeping it. Where every row has one colour, only a column is worked out, and copied. What shines
    /// through is kept: else its lip would show under its face.
    /// </summary>
    internal override bool IsDrawnSooner(long pixels, float opacity) => pixels >= LargerPixels && kind_ == ShapeKind.Box && angle_ == 90
        && gradient_ == GradientKind.Linear
        && (!IsBuiltUp || opacity >= 1 && light_ <= 0 && border_ <= 0 && (shadowColor_.Alpha == 0 || shadowBlur_ <= 0));
    private bool IsBuiltUp => lip_ != 0 || light_ > 0 || border_ > 0 || shadowColor_.Alpha > 0;
    protected internal override float Overflow =>
        shadowColor_.Alpha == 0 ? 0 : Math.Max(Math.Abs(shadowOffset_.X), Math.Abs(shadowOffset_.Y)) + 3 * shadowBlur_;

    protected internal override bool Covers(Vector2 local)
    {
        if (!base.Covers(local)) return false;
        var box = Frame.Box;
        if (kind_ is ShapeKind.Ellipse or ShapeKind.Ring) return ((local - box.Center) / (box.Size / 2)).LengthSquared() <= 1;
        return true;
    }

    internal override SKRect Solid(SKRect rect)
    {
        if (kind_ != ShapeKind.Box || HasEffects || Color.Alpha < 255 || !Array.TrueForAll(fill_, static color => color.Alpha == 255)) return SKRect.Empty;
        var face = Face(rect);
        // A little more than what the round corners leave out.
        var radius = Math.Min(.3f * Math.Max(Math.Max(radii_.X, radii_.Y), Math.Max(radii_.Z, radii_.W)), Math.Min(face.Width, face.Height) / 2);
        face.Inflate(-radius, -radius);
        return face;
    }

    internal void Clip(SKCanvas canvas, SKRect rect)
    {
        using var outline = Outline(Face(rect));
        canvas.ClipRoundRect(outline, antialias: true);
    }

    private SKRect Face(SKRect rect) =>
        lip_ < 0 ? new(rect.Left, rect.Top - lip_, rect.Right, rect.Bottom) : new(rect.Left, rect.Top + press_, rect.Right, rect.Bottom - lip_ + press_);

    protected internal override void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        if (rect.Width <= 0 || rect.Height <= 0) return;
        if (kind_ >= ShapeKind.Ring) { DrawStroke(canvas, rect, opacity); return; }
        var paint = Brush;
        if (!IsCostly)
        {
            paint.Color = Plain(opacity);
            var radius = Math.Min(radii_.X, Math.Min(rect.Width, rect.Height) / 2);
            if (kind_ == ShapeKind.Ellipse) canvas.DrawOval(rect, paint);
            else if (radius > 0) canvas.DrawRoundRect(rect, radius, radius, paint);
            else canvas.DrawRect(rect, paint);
            return;
        }
        DrawBase(canvas, rect, opacity, paint);
        DrawFace(canvas, Face(rect), opacity, paint);
    }

    private void DrawBase(SKCanvas canvas, SKRect rect, float opacity, SKPaint paint)
    {
        if (shadowColor_.Alpha == 0 && lip_ == 0) return;
        using var outline = Outline(rect);
        if (shadowColor_.Alpha > 0)
        {
            paint.Color = Faded(shadowColor_, opacity);
            using var blur = shadowBlur_ > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, shadowBlur_) : null;
            paint.MaskFilter = blur;
            canvas.Save();
            canvas.Translate(shadowOffset_.X, -shadowOffset_.Y);
            canvas.DrawRoundRect(outline, paint);
            canvas.Restore();
            paint.MaskFilter = null;
        }
        if (lip_ == 0) return;
        paint.Color = Faded(lipColor_, opacity);
        // Corners as round as the face's, seen below it.
        using var lip = Outline(new(rect.Left, rect.Top + Math.Max(lip_, 0), rect.Right, rect.Bottom));
        canvas.DrawRoundRect(lip, paint);
    }

    private void DrawFace(SKCanvas canvas, SKRect face, float opacity, SKPaint paint)
    {
        using (var outline = Outline(face))
        using (var colours = Colours(face, canvas))
        using (var tint = Tint)
        {
            paint.Color = colours != null ? SKColors.White.WithAlpha(Alpha(Color.Alpha, opacity)) : Plain(opacity);
            paint.Shader = colours;
            if (colours != null) paint.ColorFilter = tint;
            if (paint.Color.Alpha > 0) canvas.DrawRoundRect(outline, paint);
            paint.Shader = null;
            paint.ColorFilter = null;
        }
        paint.Style = SKPaintStyle.Stroke;
        if (light_ > 0)
        {
            using var fade = SKShader.CreateLinearGradient(new(0, face.Top), new(0, face.Top + face.Height * .5f),
                [lightColor_, lightColor_.WithAlpha(0)], SKShaderTileMode.Clamp);
            paint.Color = SKColors.White.WithAlpha(Alpha(255, opacity));
            paint.Shader = fade;
            paint.StrokeWidth = light_;
            DrawLine(canvas, face, light_ / 2 + 1, paint);
            paint.Shader = null;
        }
        if (border_ <= 0) return;
        paint.Color = Faded(borderColor_, opacity);
        paint.StrokeWidth = border_;
        DrawLine(canvas, face, border_ / 2, paint);
    }

    private SKColorFilter? Tint =>
        fill_.Length > 1 && Color.WithAlpha(255) != SKColors.White ? SKColorFilter.CreateBlendMode(Color.WithAlpha(255), SKBlendMode.Modulate) : null;

    private SKColor Plain(float opacity)
    {
        if (fill_.Length != 1) return Faded(Color, opacity);
        var (fill, tint) = (fill_[0], Color);
        return Faded(new((byte)(fill.Red * tint.Red / 255), (byte)(fill.Green * tint.Green / 255), (byte)(fill.Blue * tint.Blue / 255),
            (byte)(fill.Alpha * tint.Alpha / 255)), opacity);
    }

    private void DrawLine(SKCanvas canvas, SKRect face, float inset, SKPaint paint)
    {
        face.Inflate(-inset, -inset);
        if (face.Width <= 0 || face.Height <= 0) return;
        using var line = Outline(face, inset);
        canvas.DrawRoundRect(line, paint);
    }

    private void DrawStroke(SKCanvas canvas, SKRect rect, float opacity)
    {
        if (sweep_ <= 0) return;
        var paint = Brush;
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = thickness_;
        paint.Color = Plain(opacity);
        using var colours = Colours(rect);
        if (colours != null) paint.Color = SKColors.White.WithAlpha(Alpha(Color.Alpha, opacity));
        paint.Shader = colours;
        paint.StrokeCap = sweep_ >= 1 && kind_ == ShapeKind.Ring ? SKStrokeCap.Butt : SKStrokeCap.Round;
        if (kind_ == ShapeKind.Line)
        {
            var end = paint.StrokeCap == SKStrokeCap.Round ? thickness_ / 2 : 0;
            canvas.DrawLine(rect.Left + end, rect.MidY, rect.Right - end, rect.MidY, paint);
            return;
        }
        rect.Inflate(-thickness_ / 2, -thickness_ / 2);
        if (sweep_ >= 1) canvas.DrawOval(rect, paint);
        else canvas.DrawArc(rect, -90, 360 * sweep_, false, paint);
    }

    private SKRoundRect Outline(SKRect rect, float inset = 0)
    {
        var result = new SKRoundRect();
        if (kind_ is ShapeKind.Ellipse or ShapeKind.Ring) result.SetOval(rect);
        else
        {
            var most = Math.Max(0, Math.Min(rect.Width, rect.Height) / 2);
            SKPoint Corner(float r) => new(Math.Clamp(r - inset, 0, most), Math.Clamp(r - inset, 0, most));
            result.SetRectRadii(rect, [Corner(radii_.X), Corner(radii_.Y), Corner(radii_.Z), Corner(radii_.W)]);
        }
        return result;
    }

    private SKShader? Colours(SKRect rect, SKCanvas? canvas = null)
    {
        if (fill_.Length < 2) return null;
        var stops = stops_.Length == fill_.Length ? stops_ : null;
        if (gradient_ == GradientKind.Radial)
        {
            var round = SKMatrix.CreateScale(rect.Width / 2, rect.Height / 2).PostConcat(SKMatrix.CreateTranslation(rect.MidX, rect.MidY));
            return SKShader.CreateRadialGradient(default, 1, fill_, stops, SKShaderTileMode.Clamp, round);
        }
        // The line through the middle whose ends see the outermost corners.
        var angle = angle_ * MathF.PI / 180;
        var (x, y) = (MathF.Cos(angle), MathF.Sin(angle));
        var half = (Math.Abs(x) * rect.Width + Math.Abs(y) * rect.Height) / 2;
        var line = SKShader.CreateLinearGradient(new(rect.MidX - x * half, rect.MidY - y * half), new(rect.MidX + x * half, rect.MidY + y * half), fill_,
            stops, SKShaderTileMode.Clamp);
        if (angle_ != 90 || !IsOnProcessor || canvas?.TotalMatrix is not { SkewX: 0, SkewY: 0, ScaleY: > 0 } matrix
            || rect.Width * rect.Height * matrix.ScaleX * matrix.ScaleY < LargePixels)
            return line;
        using (line) return Column(line, rect, matrix.ScaleY);
    }

    /// <summary>The processor works a gradient out for every pixel. When it's the same all along a row, copying one column is ten times faster.</summary>
    private static SKShader Column(SKShader colours, SKRect rect, float scale)
    {
        var height = (int)MathF.Ceiling(rect.Height * scale);
        using var surface = SKSurface.Create(new SKImageInfo(1, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        using var paint = new SKPaint { Shader = colours };
        surface.Canvas.Scale(1, height / rect.Height);
        surface.Canvas.Translate(0, -rect.Top);
        surface.Canvas.DrawPaint(paint);
        using var image = surface.Snapshot();
        return SKShader.CreateImage(image, SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Nearest),
            SKMatrix.CreateScaleTranslation(1, rect.Height / height, 0, rect.Top));
    }
}
