using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>How a picture fills its frame. Cover loses what is too wide or too high.</summary>
public enum PictureMode { Plain, Cover, FillRadial, FillHorizontal, FillVertical }

/// <summary>A picture from the art folder, or one made at run time.</summary>
public class Picture : Graphic, IMeasured
{
    private static readonly SKSamplingOptions smooth_ = new(SKFilterMode.Linear), exact_ = new(SKFilterMode.Nearest),
        shrunk_ = new(SKFilterMode.Linear, SKMipmapMode.Nearest);
    private static readonly SKColorFilter greys_ = SKColorFilter.CreateColorMatrix([.3f, .59f, .11f, 0, 0, .3f, .59f, .11f, 0, 0, .3f, .59f, .11f, 0, 0, 0,
        0, 0, 1, 0]);

    private string art_ = "", sides_ = "";
    private SKImage? image_;
    private string artOfImage_ = "";
    private SKColor ink_;
    [Derived] private (int Version, float Scale) prepared_;
    [Derived] private bool isBlurred_;
    [Derived] private Raster? shown_, shownBeside_;
    [Derived] private SKColorFilter? filter_;
    [Derived] private (SKColor, SKBlendMode) filtered_;
    [Derived] private SKColorFilter? through_;
    private PictureMode mode_;
    private float fill_ = 1;
    private bool keepAspect_ = true, grey_, flip_;

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Changed();
    }

    /// <summary>The resource path without an ending, such as "Art/coin".</summary>
    public string Art
    {
        get => art_;
        set
        {
            // Code that found no picture may say so by null.
            value ??= "";
            if (art_ == value) return;
            art_ = value;
            (image_, artOfImage_) = (null, "");
            Engine.Art.Prepare(value);
            Changed();
            Remeasure();
        }
    }
    /// <summary>
    /// The art that is drawn beside the canvas in a wide window, in place of <see cref="Art"/>: it lacks what mustn't be seen twice, such as the sun.
    /// </summary>
    public string Sides { get => sides_; set => Set(ref sides_, value); }
    /// <summary>The colour of a glyph, which is art of one colour; other art keeps its own.</summary>
    public SKColor Ink { get => ink_; set => Set(ref ink_, value); }
    public SKImage? Image
    {
        get => image_;
        set
        {
            if (image_ == value) return;
            (image_, artOfImage_) = (value, Engine.Art.PathOf(value));
            Engine.Art.Prepare(artOfImage_);
            Changed();
            Remeasure();
        }
    }
    /// <summary>The art it draws; empty when it only has pixels.</summary>
    private string Drawn => image_ == null ? art_ : artOfImage_;
    public PictureMode Mode { get => mode_; set => Set(ref mode_, value); }
    /// <summary>The part of the picture that shows in the fill modes, from 0 to 1.</summary>
    public float FillAmount { get => fill_; set => Set(ref fill_, Math.Clamp(value, 0, 1)); }
    public bool KeepAspect { get => keepAspect_; set => Set(ref keepAspect_, value); }
    /// <summary>Mirrored left to right.</summary>
    public bool Flip { get => flip_; set => Set(ref flip_, value); }
    /// <summary>Whether it's drawn mirrored. Art that points to a side, such as an arrow, is turned where its frame stands mirrored.</summary>
    private bool IsFlipped => flip_ != (Frame.IsMirrored && Array.Exists(pointing_, end => art_.EndsWith(end, StringComparison.Ordinal)));
    private static readonly string[] pointing_ = ["-left", "-right", "/hand-pointer", "/back", "/login", "/logout", "/hero-play"];

    public bool Greyscale { get => grey_; set => Set(ref grey_, value); }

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

    protected internal override void OnDisabled()
    {
        Engine.Art.Release(ref shown_);
        Engine.Art.Release(ref shownBeside_);
        prepared_ = default;
        base.OnDisabled();
    }

    private void Remeasure()
    {
        if (IsRunning) Stage.Layout.MarkDirty(Object);
    }

    Vector2 IMeasured.MinimumSize => default;
    Vector2 IMeasured.PreferredSize => NativeSize;
    Vector2 IMeasured.FlexibleSize => default;

    private bool IsFilled => mode_ >= PictureMode.FillRadial;
    private bool IsInked => ink_.Alpha > 0 && image_ == null && Engine.Art.IsGlyph(art_);
    private bool IsTinted => Color.WithAlpha(255) != SKColors.White;
    protected internal override bool IsCostly =>
        (image_ != null && artOfImage_.Length == 0 || grey_ || IsTinted || IsInked) && !IsFilled;
    protected internal override bool FillsSides => !IsFilled;

    protected internal override void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        var native = NativeSize;
        if (native.X <= 0 || native.Y <= 0 || rect.Width <= 0 || rect.Height <= 0 || (fill_ <= 0 && IsFilled)) return;
        var paint = Brush;
        paint.Color = SKColors.White.WithAlpha(Alpha(Color.Alpha, opacity));
        using var both = through_ != null && Filter is { } tint ? SKColorFilter.CreateCompose(through_, tint) : null;
        paint.ColorFilter = both ?? through_ ?? Filter;

        var own = Frame.DrawRect;
        if (keepAspect_ && rect.Width > own.Width + 1)
        {
            DrawSides(canvas, own, native, rect, paint);
            rect = own;
        }
        var area = Fit(rect, native);
        var flips = IsFlipped;
        if (mode_ == PictureMode.Plain && !flips) { DrawWhole(canvas, area, paint); return; }
        canvas.Save();
        if (mode_ == PictureMode.Cover) canvas.ClipRect(rect);
        if (flips) canvas.Scale(-1, 1, rect.MidX, 0);
        if (IsFilled && fill_ < 1) ClipFill(canvas, area);
        DrawWhole(canvas, area, paint);
        canvas.Restore();
    }

    internal void DrawThrough(SKColorFilter filter, SKCanvas canvas, SKRect rect, float opacity)
    {
        through_ = filter;
        try { Draw(canvas, rect, opacity); }
        finally { through_ = null; }
    }

    private SKColorFilter? Filter
    {
        get
        {
            if (grey_) return greys_;
            var (color, mode) = IsInked ? (ink_, SKBlendMode.SrcIn) : (Color.WithAlpha(255), SKBlendMode.Modulate);
            if (!IsInked && !IsTinted) return null;
            if (filter_ == null || filtered_ != (color, mode)) (filter_, filtered_) = (SKColorFilter.CreateBlendMode(color, mode), (color, mode));
            return filter_;
        }
    }

    /// <summary>Draws what a picture that reaches across the canvas shows beside it: itself or <see cref="Sides"/>, as in a mirror.</summary>
    private void DrawSides(SKCanvas canvas, SKRect own, Vector2 native, SKRect window, SKPaint paint)
    {
        var area = Fit(own, native);
        canvas.Save();
        canvas.ClipRect(new(window.Left, own.Top, window.Right, own.Bottom));
        for (var side = -1; side <= 1; side += 2)
            for (var n = 1; (n - .6f) * own.Width < window.Width / 2; n++)
            {
                canvas.Save();
                // A little under its neighbour, so that no seam shows.
                canvas.Translate(side * n * (own.Width - 1.5f / RestScale), 0);
                if (n % 2 == 1) canvas.Scale(-1, 1, own.MidX, 0);
                DrawWhole(canvas, area, paint, sides_);
                canvas.Restore();
            }
        canvas.Restore();
    }

    private SKRect Fit(SKRect rect, Vector2 native)
    {
        if (!keepAspect_ && mode_ != PictureMode.Cover) return rect;
        var (across, along) = (rect.Width / native.X, rect.Height / native.Y);
        var size = native * (mode_ == PictureMode.Cover ? Math.Max(across, along) : Math.Min(across, along));
        return SKRect.Create(rect.MidX - size.X / 2, rect.MidY - size.Y / 2, size.X, size.Y);
    }

    internal override bool IsBlurred => isBlurred_;

    /// <summary>Whether its size is known without waiting.</summary>
    internal bool IsRead => Engine.Art.IsRead(Drawn);

    internal override void AddNeeds(float restScale, List<(string Path, int Width, int Height)> needs)
    {
        if (prepared_ == (version_, restScale)) return;
        prepared_ = (version_, restScale);
        var native = NativeSize;
        if (Drawn.Length == 0 || native.X <= 0 || native.Y <= 0) return;
        var area = Fit(Frame.DrawRect, native);
        needs.Add((Drawn, (int)MathF.Round(area.Width * restScale), (int)MathF.Round(area.Height * restScale)));
    }

    private void DrawWhole(SKCanvas canvas, SKRect area, SKPaint paint, string other = "")
    {
        var matrix = canvas.TotalMatrix;
        var now = MathF.Sqrt(matrix.ScaleX * matrix.ScaleX + matrix.SkewY * matrix.SkewY);
        // Pictures that grow and shrink a little use the one for their size at rest; others share a few sizes.
        var isSmall = now < RestScale * DrawItem.Small;
        var scale = now > RestScale * 1.25f || isSmall && (IsStill || now < RestScale * DrawItem.Tiny)
            ? MathF.Pow(2, MathF.Ceiling(4 * MathF.Log2(Math.Max(now, 1e-3f))) / 4)
            : RestScale;
        var (width, height) = ((int)MathF.Round(area.Width * scale), (int)MathF.Round(area.Height * scale));
        var image = other.Length > 0 ? Hold(ref shownBeside_, other, width, height) : Drawn.Length == 0 ? image_ : Hold(ref shown_, Drawn, width, height);
        if (image == null) return;
        if (IsStill && image.Width == width && image.Height == height && matrix.SkewX == 0 && matrix.SkewY == 0
            && Math.Abs(matrix.ScaleX - scale) < 1e-4f * scale && Math.Abs(matrix.ScaleY - scale) < 1e-4f * scale)
        {
            canvas.ResetMatrix();
            canvas.DrawImage(image, MathF.Round(matrix.TransX + area.Left * scale), MathF.Round(matrix.TransY + area.Top * scale), exact_, paint);
            canvas.SetMatrix(matrix);
        }
        // Down to half its size no pixel is left out; to mix two smaller pictures would cost forty times as much.
        else canvas.DrawImage(image, area, image.Width > 2 * now * area.Width && (IsStill || !isSmall) ? shrunk_ : smooth_, paint);
    }

    private SKImage? Hold(ref Raster? held, string art, int width, int height)
    {
        if (!Engine.Art.IsLate(art, width, height)) return Engine.Art.Hold(ref held, art, Math.Max(1, width), Math.Max(1, height));
        Sharpen(art, width, height);
        return Engine.Art.Hold(ref held, art, width / Engine.Art.Blurred, height / Engine.Art.Blurred);
    }

    /// <summary>Draws a large picture again as soon as it can be sharp: a view that opens shows at once.</summary>
    private void Sharpen(string art, int width, int height)
    {
        if (isBlurred_) return;
        isBlurred_ = true;
        var stage = Stage;
        Engine.Art.DrawSoon(art, width, height, () => stage.Post(() =>
        {
            isBlurred_ = false;
            // Nothing has moved.
            using (stage.Decorate()) Changed();
        }));
    }

    private void ClipFill(SKCanvas canvas, SKRect rect)
    {
        if (mode_ == PictureMode.FillRadial)
        {
            using var builder = new SKPathBuilder();
            builder.MoveTo(rect.MidX, rect.MidY);
            var reach = rect;
            reach.Inflate(rect.Width, rect.Height);
            builder.ArcTo(reach, -90, 360 * fill_, false);
            builder.Close();
            using var wedge = builder.Detach();
            canvas.ClipPath(wedge, antialias: true);
            return;
        }
        canvas.ClipRect(mode_ == PictureMode.FillHorizontal
            ? SKRect.Create(rect.Left, rect.Top, rect.Width * fill_, rect.Height)
            : SKRect.Create(rect.Left, rect.Bottom - rect.Height * fill_, rect.Width, rect.Height * fill_));
    }
}
