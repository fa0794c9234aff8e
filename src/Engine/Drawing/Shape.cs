using System.Numerics;
using SkiaSharp;

namespace Engine;

public enum ShapeKind { Box, Ellipse, Ring }

/// <summary>
/// Boxes, ellipses and rings with gradients, an outline, a lip below and a shadow: the surfaces that controls are made of.
/// </summary>
public class Shape : Graphic
{
    private ShapeKind kind_;
    private Vector4 radii_;
    private SKColor[] fill_ = [];
    private float angle_ = 90, border_, lip_, shadowBlur_, sweep_ = 1, thickness_ = 8, light_, dash_, press_;
    private Vector2 shadowOffset_;
    private SKColor borderColor_, lipColor_, shadowColor_;
    [NotCopied] private SKShader? shader_;
    [NotCopied] private SKRect shaderRect_;

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        shader_ = null;
        Changed();
    }

    public ShapeKind Kind { get => kind_; set => Set(ref kind_, value); }
    /// <summary>Of all corners; anything greater than half the height makes round ends.</summary>
    public float Radius { get => radii_.X; set => Set(ref radii_, new(value)); }
    /// <summary>Upper left, upper right, lower right, lower left.</summary>
    public Vector4 Radii { get => radii_; set => Set(ref radii_, value); }
    /// <summary>The colours of a gradient, evenly spread; without any, the shape has its plain <see cref="Graphic.Color"/>.</summary>
    public SKColor[] Fill { get => fill_; set => Set(ref fill_, value); }
    /// <summary>Direction of the gradient: 90 runs from the top to the bottom, 0 from left to right.</summary>
    public float FillAngle { get => angle_; set => Set(ref angle_, value); }
    /// <summary>Width of an outline inside the edge.</summary>
    public float Border { get => border_; set => Set(ref border_, value); }
    public SKColor BorderColor { get => borderColor_; set => Set(ref borderColor_, value); }
    /// <summary>Length of the outline's dashes; 0 draws it through.</summary>
    public float Dash { get => dash_; set => Set(ref dash_, value); }
    /// <summary>Height of the darker edge that the face stands on. It takes the lower part of the frame. A negative one is the shaded upper edge of a well.</summary>
    public float Lip { get => lip_; set => Set(ref lip_, value); }
    public SKColor LipColor { get => lipColor_; set => Set(ref lipColor_, value); }
    /// <summary>How far the face is pushed down onto the lip.</summary>
    public float Press { get => press_; set => Set(ref press_, value); }
    public Vector2 ShadowOffset { get => shadowOffset_; set => Set(ref shadowOffset_, value); }
    public float ShadowBlur { get => shadowBlur_; set => Set(ref shadowBlur_, value); }
    public SKColor ShadowColor { get => shadowColor_; set => Set(ref shadowColor_, value); }
    /// <summary>Width of the white line that fades from the top edge.</summary>
    public float Light { get => light_; set => Set(ref light_, value); }
    /// <summary>How much of a ring is drawn, clockwise from the top, 0 to 1.</summary>
    public float Sweep { get => sweep_; set => Set(ref sweep_, Math.Clamp(value, 0, 1)); }
    public float Thickness { get => thickness_; set => Set(ref thickness_, value); }

    protected internal override float Overflow => shadowColor_.Alpha == 0 ? 0 : Math.Max(Math.Abs(shadowOffset_.X), Math.Abs(shadowOffset_.Y)) + 3 * shadowBlur_;

    protected internal override bool Covers(Vector2 local)
    {
        if (!base.Covers(local) || kind_ == ShapeKind.Box) return base.Covers(local);
        var box = Frame.Box;
        return box.Width > 0 && box.Height > 0 && ((local - box.Center) / (box.Size / 2)).LengthSquared() <= 1;
    }

    protected internal override void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        if (rect.Width <= 0 || rect.Height <= 0) return;
        if (kind_ == ShapeKind.Ring) { DrawRing(canvas, rect, opacity); return; }
        using var outer = Outline(rect);
        using var paint = new SKPaint { IsAntialias = true };
        if (shadowColor_.Alpha > 0)
        {
            paint.Color = Faded(shadowColor_, opacity);
            if (shadowBlur_ > 0) paint.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, shadowBlur_);
            canvas.Save();
            canvas.Translate(shadowOffset_.X, shadowOffset_.Y);
            canvas.DrawRoundRect(outer, paint);
            canvas.Restore();
            paint.MaskFilter = null;
        }
        var face = rect;
        if (lip_ < 0)
        {
            paint.Color = Faded(lipColor_, opacity);
            canvas.DrawRoundRect(outer, paint);
            face.Top -= lip_;
        }
        else if (lip_ > 0)
        {
            paint.Color = Faded(lipColor_, opacity);
            using var lip = Outline(new(rect.Left, rect.Top + lip_, rect.Right, rect.Bottom));
            canvas.DrawRoundRect(lip, paint);
            face = new(rect.Left, rect.Top + press_, rect.Right, rect.Bottom - lip_ + press_);
        }
        using var faceOutline = lip_ != 0 ? Outline(face) : null;
        var shape = faceOutline ?? outer;
        if (fill_.Length > 1)
        {
            paint.Color = SKColors.White.WithAlpha(Alpha(Color.Alpha, opacity));
            paint.Shader = Gradient(face);
        }
        else paint.Color = Faded(fill_.Length == 1 ? fill_[0] : Color, opacity);
        if (paint.Color.Alpha > 0) canvas.DrawRoundRect(shape, paint);
        paint.Shader = null;

        if (light_ > 0)
        {
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = light_;
            paint.Shader = SKShader.CreateLinearGradient(new(0, face.Top), new(0, face.Top + face.Height * .5f),
                [SKColors.White.WithAlpha(Alpha(150, opacity)), SKColors.White.WithAlpha(0)], SKShaderTileMode.Clamp);
            var inner = face;
            inner.Inflate(-light_ / 2 - 1, -light_ / 2 - 1);
            using var line = Outline(inner, light_ / 2 + 1);
            canvas.DrawRoundRect(line, paint);
            paint.Shader = null;
        }
        if (border_ <= 0) return;
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = border_;
        paint.Color = Faded(borderColor_, opacity);
        if (dash_ > 0)
        {
            paint.PathEffect = SKPathEffect.CreateDash([dash_, dash_], 0);
            paint.StrokeCap = SKStrokeCap.Butt;
        }
        var edge = face;
        edge.Inflate(-border_ / 2, -border_ / 2);
        using var border = Outline(edge, border_ / 2);
        canvas.DrawRoundRect(border, paint);
    }

    private void DrawRing(SKCanvas canvas, SKRect rect, float opacity)
    {
        if (sweep_ <= 0) return;
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = thickness_, Color = Faded(fill_.Length == 1 ? fill_[0] : Color, opacity), StrokeCap = sweep_ < 1 ? SKStrokeCap.Round : SKStrokeCap.Butt };
        if (fill_.Length > 1) paint.Shader = Gradient(rect);
        if (dash_ > 0) paint.PathEffect = SKPathEffect.CreateDash([dash_, dash_], 0);
        rect.Inflate(-thickness_ / 2, -thickness_ / 2);
        if (sweep_ >= 1) canvas.DrawOval(rect, paint);
        else canvas.DrawArc(rect, -90, 360 * sweep_, false, paint);
    }

    private SKRoundRect Outline(SKRect rect, float inset = 0)
    {
        var result = new SKRoundRect();
        if (kind_ == ShapeKind.Ellipse) result.SetOval(rect);
        else
        {
            var most = Math.Min(rect.Width, rect.Height) / 2;
            SKPoint Corner(float r) => new(Math.Clamp(r - inset, 0, most), Math.Clamp(r - inset, 0, most));
            result.SetRectRadii(rect, [Corner(radii_.X), Corner(radii_.Y), Corner(radii_.Z), Corner(radii_.W)]);
        }
        return result;
    }

    private SKShader Gradient(SKRect rect)
    {
        if (shader_ != null && shaderRect_ == rect) return shader_;
        shaderRect_ = rect;
        // The line through the middle whose ends see the outermost corners.
        var angle = angle_ * MathF.PI / 180;
        var (x, y) = (MathF.Cos(angle), MathF.Sin(angle));
        var half = (Math.Abs(x) * rect.Width + Math.Abs(y) * rect.Height) / 2;
        return shader_ = SKShader.CreateLinearGradient(new(rect.MidX - x * half, rect.MidY - y * half), new(rect.MidX + x * half, rect.MidY + y * half), fill_, SKShaderTileMode.Clamp);
    }
}
