using System.Numerics;
using SkiaSharp;

namespace Engine;

public enum PictureMode { Plain, Sliced, FillRadial, FillHorizontal, FillVertical }

/// <summary>A picture from the art folder, or one made at run time.</summary>
public class Picture : Graphic, IMeasured
{
    private string art_ = "";
    private SKImage? image_;
    private SKColor ink_;
    private PictureMode mode_;
    private float fill_ = 1;
    private bool keepAspect_ = true, grey_, backwards_, flip_;
    private float slice_ = 32;
    private static readonly SKSamplingOptions sampling_ = new(SKFilterMode.Linear, SKMipmapMode.Linear);
    private static readonly SKColorFilter grey = SKColorFilter.CreateColorMatrix([.3f, .59f, .11f, 0, 0, .3f, .59f, .11f, 0, 0, .3f, .59f, .11f, 0, 0, 0, 0, 0, 1, 0]);

    /// <summary>The resource path without an ending, such as "Art/coin".</summary>
    public string Art { get => art_; set { if (art_ != value) { art_ = value; image_ = null; Changed(); Remeasure(); } } }
    /// <summary>The colour of a glyph, which is art of one colour; other art keeps its own.</summary>
    public SKColor Ink { get => ink_; set { if (ink_ != value) { ink_ = value; Changed(); } } }
    public SKImage? Image { get => image_; set { if (image_ != value) { image_ = value; Changed(); Remeasure(); } } }
    public PictureMode Mode { get => mode_; set { if (mode_ != value) { mode_ = value; Changed(); } } }
    /// <summary>How much of it shows in the fill modes, 0 to 1.</summary>
    public float FillAmount { get => fill_; set { value = Math.Clamp(value, 0, 1); if (fill_ != value) { fill_ = value; Changed(); } } }
    /// <summary>Fills from the other end, or counterclockwise.</summary>
    public bool FillsBackwards { get => backwards_; set { if (backwards_ != value) { backwards_ = value; Changed(); } } }
    public bool KeepAspect { get => keepAspect_; set { if (keepAspect_ != value) { keepAspect_ = value; Changed(); } } }
    /// <summary>Mirrored left to right.</summary>
    public bool Flip { get => flip_; set { if (flip_ != value) { flip_ = value; Changed(); } } }
    public bool Greyscale { get => grey_; set { if (grey_ != value) { grey_ = value; Changed(); } } }
    /// <summary>Width of the edges that keep their size when it is sliced, in the picture's own units.</summary>
    public float Slice { get => slice_; set { if (slice_ != value) { slice_ = value; Changed(); } } }

    public Vector2 NativeSize
    {
        get
        {
            if (image_ != null) return new(image_.Width, image_.Height);
            if (art_.Length == 0) return default;
            var size = Engine.Art.Size(art_);
            return new(size.Width, size.Height);
        }
    }

    public void SetNativeSize() => Frame.Size = NativeSize;

    private void Remeasure()
    {
        if (IsRunning) Stage.Layout.MarkDirty(Object);
    }

    Vector2 IMeasured.MinimumSize => default;
    Vector2 IMeasured.PreferredSize => NativeSize;
    Vector2 IMeasured.FlexibleSize => default;

    protected internal override void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        var native = NativeSize;
        if (native.X <= 0 || native.Y <= 0 || rect.Width <= 0 || rect.Height <= 0 || (fill_ <= 0 && mode_ >= PictureMode.FillRadial)) return;
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White.WithAlpha(Alpha(Color.Alpha, opacity)) };
        if (grey_) paint.ColorFilter = grey;
        else if (ink_.Alpha > 0 && Engine.Art.IsGlyph(art_)) paint.ColorFilter = SKColorFilter.CreateBlendMode(ink_, SKBlendMode.SrcIn);
        else if (Color.WithAlpha(255) != SKColors.White) paint.ColorFilter = SKColorFilter.CreateBlendMode(Color.WithAlpha(255), SKBlendMode.Modulate);
        var matrix = canvas.TotalMatrix;
        var scaleX = MathF.Sqrt(matrix.ScaleX * matrix.ScaleX + matrix.SkewY * matrix.SkewY);
        var scaleY = MathF.Sqrt(matrix.ScaleY * matrix.ScaleY + matrix.SkewX * matrix.SkewX);

        if (mode_ == PictureMode.Sliced) { DrawSliced(canvas, rect, native, scaleX, paint); return; }
        if (keepAspect_)
        {
            var fit = Math.Min(rect.Width / native.X, rect.Height / native.Y);
            rect = SKRect.Create(rect.MidX - native.X * fit / 2, rect.MidY - native.Y * fit / 2, native.X * fit, native.Y * fit);
        }
        var image = image_ ?? Raster(rect.Width * scaleX, rect.Height * scaleY);
        if (image == null) return;
        canvas.Save();
        if (flip_) canvas.Scale(-1, 1, rect.MidX, 0);
        ClipFill(canvas, rect);
        canvas.DrawImage(image, rect, sampling_, paint);
        canvas.Restore();
    }

    private SKImage? Raster(float width, float height)
    {
        // What is being scaled shares a few sizes; what stands still gets its own, and is as sharp as can be.
        if (Frame.Scale != Vector2.One || Frame.Rotation != 0 || (Frame.Parent?.Scale ?? Vector2.One) != Vector2.One)
        {
            var step = MathF.Pow(2, MathF.Ceiling(4 * MathF.Log2(Math.Max(width, 1))) / 4) / width;
            (width, height) = (width * step, height * step);
        }
        return Engine.Art.Image(art_, Math.Max(1, (int)MathF.Round(width)), Math.Max(1, (int)MathF.Round(height)));
    }

    private void DrawSliced(SKCanvas canvas, SKRect rect, Vector2 native, float scale, SKPaint paint)
    {
        var image = image_ ?? Engine.Art.Image(art_, (int)MathF.Ceiling(native.X * scale), (int)MathF.Ceiling(native.Y * scale));
        if (image == null) return;
        var pixels = image.Width / native.X;
        var edge = Math.Clamp((int)(slice_ * pixels), 1, Math.Min(image.Width, image.Height) / 2 - 1);
        canvas.Save();
        canvas.Translate(rect.Left, rect.Top);
        canvas.Scale(1 / pixels);
        canvas.DrawImageNinePatch(image, SKRectI.Create(edge, edge, image.Width - 2 * edge, image.Height - 2 * edge),
            SKRect.Create(rect.Width * pixels, rect.Height * pixels), SKFilterMode.Linear, paint);
        canvas.Restore();
    }

    private void ClipFill(SKCanvas canvas, SKRect rect)
    {
        if (fill_ >= 1 || mode_ is PictureMode.Plain) return;
        if (mode_ == PictureMode.FillRadial)
        {
            using var wedge = new SKPathBuilder();
            wedge.MoveTo(rect.MidX, rect.MidY);
            var reach = rect;
            reach.Inflate(rect.Width, rect.Height);
            wedge.ArcTo(reach, -90, (backwards_ ? -360 : 360) * fill_, false);
            wedge.Close();
            canvas.ClipPath(wedge.Detach(), antialias: true);
            return;
        }
        var part = mode_ == PictureMode.FillHorizontal
            ? SKRect.Create(backwards_ ? rect.Right - rect.Width * fill_ : rect.Left, rect.Top, rect.Width * fill_, rect.Height)
            : SKRect.Create(rect.Left, backwards_ ? rect.Top : rect.Bottom - rect.Height * fill_, rect.Width, rect.Height * fill_);
        canvas.ClipRect(part);
    }
}
