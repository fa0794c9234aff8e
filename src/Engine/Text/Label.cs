using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Text in any script, with the tags that <see cref="RichText"/> knows.</summary>
public class Label : Graphic, IMeasured
{
    /// <summary>Finds the picture of a sprite in a text by its name.</summary>
    public static Func<string, string> SpriteArt { get; set; } = name => "Art/" + name;

    private string text_ = "";
    private float size_ = 36, least_, spacing_, lineHeight_, lineSpacing_, wordSpacing_, outline_;
    private int weight_ = 500;
    private TextAlign align_;
    private TextAnchor anchor_;
    private bool wraps_ = true, rightToLeft_, rich_ = true;
    private Vector4 margins_;
    private SKColor outlineColor_, shadowColor_;
    private Vector2 shadowOffset_;
    [NotCopied] private TextLayout? layout_;
    [NotCopied] private Vector2? free_;
    [NotCopied] private float layoutWidth_ = -1, layoutHeight_ = -1, layoutSize_;

    public Label() => CatchesPointer = false;

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        layout_ = null;
        Changed();
        free_ = null;
        if (IsRunning) Stage.Layout.MarkDirty(Object);
    }

    public string Text { get => text_; set => Set(ref text_, value ?? ""); }
    public float FontSize { get => size_; set => Set(ref size_, value); }
    /// <summary>When set, text that doesn't fit shrinks down to this size.</summary>
    public float SmallestSize { get => least_; set => Set(ref least_, value); }
    public int FontWeight { get => weight_; set => Set(ref weight_, value); }
    public TextAlign Align { get => align_; set => Set(ref align_, value); }
    public TextAnchor Anchor { get => anchor_; set => Set(ref anchor_, value); }
    public bool Wraps { get => wraps_; set => Set(ref wraps_, value); }
    public bool RightToLeft { get => rightToLeft_; set => Set(ref rightToLeft_, value); }
    /// <summary>Whether tags are read; what players typed is shown with this off.</summary>
    public bool IsRich { get => rich_; set => Set(ref rich_, value); }
    /// <summary>Left, top, right, bottom.</summary>
    public Vector4 Margins { get => margins_; set => Set(ref margins_, value); }
    public float CharacterSpacing { get => spacing_; set => Set(ref spacing_, value); }
    public float WordSpacing { get => wordSpacing_; set => Set(ref wordSpacing_, value); }
    /// <summary>From line to line; 0 is one and a quarter of the size.</summary>
    public float LineHeight { get => lineHeight_; set => Set(ref lineHeight_, value); }
    public float LineSpacing { get => lineSpacing_; set => Set(ref lineSpacing_, value); }
    public float Outline { get => outline_; set => Set(ref outline_, value); }
    public SKColor OutlineColor { get => outlineColor_; set => Set(ref outlineColor_, value); }
    public SKColor ShadowColor { get => shadowColor_; set => Set(ref shadowColor_, value); }
    public Vector2 ShadowOffset { get => shadowOffset_; set => Set(ref shadowOffset_, value); }

    /// <summary>After the text was laid out anew.</summary>
    public event Action? LaidOut;

    protected internal override float Overflow => Math.Max(outline_, size_ * .4f) + Math.Abs(shadowOffset_.Y);

    private TextLayout Build(float size, float width, bool wraps)
    {
        var style = new TextStyle(size, weight_, null, spacing_, lineHeight_ * size / size_, false, null);
        var spans = rich_ ? RichText.Parse(text_, style) : [new TextSpan(text_, style)];
        return TextLayout.Build(spans, width, wraps, align_, rightToLeft_, lineSpacing_, wordSpacing_);
    }

    private TextLayout Arranged(float width, float height)
    {
        if (layout_ != null && layoutWidth_ == width && (layoutHeight_ == height || least_ <= 0)) return layout_;
        (layoutWidth_, layoutHeight_, layoutSize_) = (width, height, size_);
        layout_ = Build(size_, width, wraps_);
        while (least_ > 0 && layoutSize_ > least_ && (layout_.Width > width + .5f || layout_.Height > height + .5f))
        {
            layoutSize_ = Math.Max(least_, Math.Min(layoutSize_ - 1, layoutSize_ * .94f));
            layout_ = Build(layoutSize_, width, wraps_);
        }
        if (LaidOut != null) Log.Guard(LaidOut);
        return layout_;
    }

    /// <summary>The size of the text on one line for each line break in it.</summary>
    public Vector2 PreferredSize
    {
        get
        {
            if (text_.Length == 0) return default;
            if (free_ != null) return free_.Value;
            var free = Build(size_, 0, false);
            free_ = new(free.Width + margins_.X + margins_.Z, free.Height + margins_.Y + margins_.W);
            return free_.Value;
        }
    }

    public float PreferredHeight(float width) => Build(size_, width - margins_.X - margins_.Z, wraps_).Height + margins_.Y + margins_.W;

    Vector2 IMeasured.MinimumSize => default;
    Vector2 IMeasured.FlexibleSize => default;
    Vector2 IMeasured.PreferredSize
    {
        get
        {
            var free = PreferredSize;
            return wraps_ && Frame.Width > 0 && free.X > Frame.Width ? new(free.X, PreferredHeight(Frame.Width)) : free;
        }
    }

    private SKRect Inner(SKRect rect) => new(rect.Left + margins_.X, rect.Top + margins_.Y, rect.Right - margins_.Z, rect.Bottom - margins_.W);

    private (TextLayout Layout, SKPoint Origin) Place(SKRect rect)
    {
        rect = Inner(rect);
        var layout = Arranged(rect.Width, rect.Height);
        var top = anchor_ switch { TextAnchor.Top => rect.Top, TextAnchor.Bottom => rect.Bottom - layout.Height, _ => rect.MidY - layout.Height / 2 };
        return (layout, new(rect.Left, top));
    }

    protected internal override void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        if (text_.Length == 0) return;
        var (layout, origin) = Place(rect);
        using var paint = new SKPaint { IsAntialias = true };
        if (shadowColor_.Alpha > 0)
        {
            paint.Color = Faded(shadowColor_, opacity);
            Draw(canvas, layout, new(origin.X + shadowOffset_.X, origin.Y - shadowOffset_.Y), paint, false, opacity);
        }
        if (outline_ > 0)
        {
            paint.Style = SKPaintStyle.Stroke;
            paint.StrokeWidth = outline_ * 2;
            paint.StrokeJoin = SKStrokeJoin.Round;
            paint.Color = Faded(outlineColor_, opacity);
            Draw(canvas, layout, origin, paint, false, opacity);
            paint.Style = SKPaintStyle.Fill;
        }
        Draw(canvas, layout, origin, paint, true, opacity);
    }

    private void Draw(SKCanvas canvas, TextLayout layout, SKPoint origin, SKPaint paint, bool isFace, float opacity)
    {
        foreach (var line in layout.Lines)
            foreach (var run in line.Runs)
            {
                var (x, y) = (origin.X + line.X + run.X, origin.Y + line.Baseline);
                if (isFace) paint.Color = Faded(run.Style.Color is { } own ? own.WithAlpha((byte)(own.Alpha * Color.Alpha / 255)) : Color, opacity);
                if (run.Sprite != null)
                {
                    if (isFace) DrawSprite(canvas, run, x, y, opacity);
                    continue;
                }
                if (run.Blob != null) canvas.DrawText(run.Blob, x, y, paint);
                if (run.Style.Underline && isFace) canvas.DrawRect(x, y + run.Style.Size * .12f, run.Width, run.Style.Size * .06f, paint);
            }
    }

    private static void DrawSprite(SKCanvas canvas, TextLayout.Run run, float x, float y, float opacity)
    {
        var size = run.Width;
        var scale = canvas.TotalMatrix.ScaleX;
        var art = SpriteArt(run.Sprite!);
        var native = Art.Size(art);
        if (native.Width <= 0) return;
        var fit = size / Math.Max(native.Width, native.Height);
        var (w, h) = (native.Width * fit, native.Height * fit);
        if (Art.Image(art, (int)MathF.Round(w * scale), (int)MathF.Round(h * scale)) is not { } image) return;
        using var paint = new SKPaint { Color = SKColors.White.WithAlpha(Alpha(255, opacity)) };
        canvas.DrawImage(image, SKRect.Create(x + (size - w) / 2, y - run.Style.Size * .363f - h / 2, w, h), new SKSamplingOptions(SKFilterMode.Linear), paint);
    }

    /// <summary>The link under a point of the world, or null.</summary>
    public string? LinkAt(Vector2 world)
    {
        var local = Frame.ToLocal(world);
        var (layout, origin) = Place(Frame.DrawRect);
        foreach (var line in layout.Lines)
            foreach (var run in line.Runs)
                if (run.Style.Link != null && SKRect.Create(origin.X + line.X + run.X, origin.Y + line.Top, run.Width, line.Height).Contains(local.X, -local.Y))
                    return run.Style.Link;
        return null;
    }

    /// <summary>Where a caret stands before the character of that index, seen from the left edge; for plain text on one line.</summary>
    public float CaretX(int index)
    {
        var (layout, origin) = Place(Frame.DrawRect);
        var before = index <= 0 ? 0 : TextLayout.Build([new TextSpan(text_[..Math.Min(index, text_.Length)], new TextStyle(size_, weight_, null, spacing_, 0, false, null))], 0, false, TextAlign.Left, rightToLeft_, 0, wordSpacing_).Width;
        return origin.X - Frame.DrawRect.Left + layout.Lines[0].X + before;
    }
}
