using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Text in any script, with the tags that <see cref="RichText"/> knows.</summary>
public class Label : Graphic, IMeasured
{
    /// <summary>Finds the picture of a sprite in a text by its name.</summary>
    public static Func<string, string> SpriteArt { get; set; } = name => name.Contains('/') ? name : "Art/" + name;

    /// <summary>
    /// A name or other text that a player wrote, made to stand in a sentence: its tags are shown as they are, and it may run the other way.
    /// </summary>
    public static string Quote(string text) => "\u2068" + text.Replace("<", "<\u2060") + "\u2069";

    private string text_ = "", font_ = "";
    private float size_ = 36, least_, spacing_, lineHeight_, lineSpacing_, wordSpacing_, outline_;
    private int weight_ = 500;
    private TextAlign align_;
    private TextAnchor anchor_;
    private bool wraps_ = true, rightToLeft_, rich_ = true, shortens_, evenDigits_;
    private Vector4 margins_;
    private SKColor outlineColor_, shadowColor_;
    private Vector2 shadowOffset_;
    [Derived] private TextLayout? layout_, wrapped_;
    [Derived] private float wrappedWidth_;
    [Derived] private bool mirrored_;
    [Derived] private (bool? Starts, bool Any)? letters_;
    [Derived] private Vector2? free_;
    [Derived] private float layoutWidth_ = -1, layoutHeight_ = -1, largest_, own_;

    public Label() => CatchesPointer = false;

    private void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        layout_ = wrapped_ = null;
        Changed();
        free_ = null;
        if (IsRunning) Stage.Layout.MarkDirty(Object);
    }

    public string Text
    {
        get => text_;
        set
        {
            letters_ = null;
            Set(ref text_, value ?? "");
        }
    }

    public float FontSize { get => size_; set => Set(ref size_, value); }
    /// <summary>When set, text that doesn't fit shrinks down to this size.</summary>
    public float SmallestSize { get => least_; set => Set(ref least_, value); }
    /// <summary>The size that the letters may have at most, so that they are no larger than in the texts beside this one; 0 for no limit.</summary>
    internal float LargestSize
    {
        set
        {
            if (largest_ == value) return;
            largest_ = value;
            layout_ = null;
            Changed();
        }
    }

    /// <summary>The size that the letters would have without the texts beside this one.</summary>
    internal float OwnSize
    {
        get
        {
            _ = Place(Frame.DrawRect);
            return own_;
        }
    }

    /// <summary>The path of a font. Letters that it lacks come from the usual fonts.</summary>
    public string Font { get => font_; set => Set(ref font_, value); }
    public int FontWeight { get => weight_; set => Set(ref weight_, value); }
    public TextAlign Align { get => align_; set => Set(ref align_, value); }
    public TextAnchor Anchor { get => anchor_; set => Set(ref anchor_, value); }
    public bool Wraps { get => wraps_; set => Set(ref wraps_, value); }
    /// <summary>
    /// Whether text on one line ends in dots when it's too long. Text without tags, such as a name, also does when it can't shrink any further.
    /// </summary>
    public bool Shortens { get => shortens_; set => Set(ref shortens_, value); }
    /// <summary>Whether all digits take the same room, so that a running counter stands still.</summary>
    public bool EvenDigits { get => evenDigits_; set => Set(ref evenDigits_, value); }
    /// <summary>Whether the text as a whole runs from right to left, as its letters say; words always run their own way.</summary>
    public bool RightToLeft
    {
        get
        {
            LookAround();
            return rightToLeft_;
        }
    }

    /// <summary>Whether tags are read; what players typed is shown with this off.</summary>
    public bool IsRich { get => rich_; set => Set(ref rich_, value); }
    /// <summary>Left, top, right, bottom.</summary>
    public Vector4 Margins { get => margins_; set => Set(ref margins_, value); }
    public float CharacterSpacing { get => spacing_; set => Set(ref spacing_, value); }
    public float WordSpacing { get => wordSpacing_; set => Set(ref wordSpacing_, value); }
    /// <summary>The distance from line to line; 0 is one and a quarter of the size.</summary>
    public float LineHeight { get => lineHeight_; set => Set(ref lineHeight_, value); }
    public float LineSpacing { get => lineSpacing_; set => Set(ref lineSpacing_, value); }
    public float Outline { get => outline_; set => Set(ref outline_, value); }
    public SKColor OutlineColor { get => outlineColor_; set => Set(ref outlineColor_, value); }
    public SKColor ShadowColor { get => shadowColor_; set => Set(ref shadowColor_, value); }
    public Vector2 ShadowOffset { get => shadowOffset_; set => Set(ref shadowOffset_, value); }

    /// <summary>The text was laid out anew.</summary>
    public News LaidOut { get; } = new();

    protected internal override bool IsCostly => outline_ > 0;
    protected internal override float Overflow => Math.Max(outline_, size_ * .4f) + Math.Abs(shadowOffset_.Y) + Excess;

    /// <summary>How far a text that doesn't fit sticks out.</summary>
    private float Excess
    {
        get
        {
            if (text_.Length == 0) return 0;
            var room = Inner(Frame.DrawRect);
            try
            {
                var layout = Arranged(room.Width, room.Height);
                return Math.Max(0, Math.Max(layout.Width - room.Width, layout.Height - room.Height));
            }
            // Drawing it will tell.
            catch (Exception) { return 0; }
        }
    }

    private TextStyle Style(float size) =>
        new(size, weight_, Spacing: spacing_, LineHeight: lineHeight_ * size / size_, Font: font_.Length > 0 ? Fonts.Name(font_) : null,
            EvenDigits: evenDigits_);

    private TextLayout Build(float size, float width, bool wraps)
    {
        var style = Style(size);
        return Build(rich_ ? RichText.Parse(text_, style) : [new TextSpan(text_, style)], style, width, wraps);
    }

    /// <summary>The layout of the text in its full size. The latest is kept: text is mostly drawn in the width in which it was measured.</summary>
    private TextLayout Whole(float width)
    {
        LookAround();
        if (wrapped_ != null && wrappedWidth_ == width) return wrapped_;
        wrappedWidth_ = width;
        return wrapped_ = Build(size_, width, wraps_);
    }

    /// <summary>The size of the letters in the label's frame, and whether the whole text has room there.</summary>
    public (float Size, bool Fits) Standing
    {
        get
        {
            var (layout, _) = Place(Frame.DrawRect);
            return (layout.Size, Fits(layout, layoutWidth_, layoutHeight_));
        }
    }

    /// <summary>Whether a word goes on in the next line, in the midst of its letters.</summary>
    public bool SplitsWords => Place(Frame.DrawRect).Layout.SplitsWords;

    /// <summary>The part of the world that the lines of text cover.</summary>
    public Box Ink
    {
        get
        {
            var (layout, origin) = Place(Frame.DrawRect);
            if (layout.Lines.Count == 0) return default;
            var (left, right) = (layout.Lines.Min(line => line.X), layout.Lines.Max(line => line.X + line.Width));
            var (top, bottom) = (layout.Lines[0].Top, layout.Lines[^1].Top + layout.Lines[^1].Height);
            Vector2[] corners = [new(left, -bottom), new(left, -top), new(right, -top), new(right, -bottom)];
            for (var i = 0; i < corners.Length; i++) corners[i] = Frame.ToWorld(corners[i] + new Vector2(origin.X, -origin.Y));
            var (low, high) = (corners.Aggregate(Vector2.Min), corners.Aggregate(Vector2.Max));
            return new(low.X, low.Y, high.X - low.X, high.Y - low.Y);
        }
    }

    /// <summary>Whether any of its letters reaches out of a frame, by more than so many units of its own.</summary>
    public bool ReachesOut(Frame place, float by)
    {
        var room = place.Box;
        var (a, b) = (Frame.ToLocal(place.ToWorld(new(room.X, room.Y))), Frame.ToLocal(place.ToWorld(new(room.Right, room.Top))));
        return ReachesOut(a, b, by);
    }

    /// <summary>Whether any of its letters reaches out of a part of the world, by more than so many units of its own.</summary>
    public bool ReachesOut(Box room, float by) => ReachesOut(Frame.ToLocal(new(room.X, room.Y)), Frame.ToLocal(new(room.Right, room.Top)), by);

    private bool ReachesOut(Vector2 a, Vector2 b, float by)
    {
        var room = SKRect.Inflate(new(Math.Min(a.X, b.X), -Math.Max(a.Y, b.Y), Math.Max(a.X, b.X), -Math.Min(a.Y, b.Y)), by, by);
        var (layout, origin) = Place(Frame.DrawRect);
        foreach (var line in layout.Lines)
            foreach (var run in line.Runs)
                if (!run.IsBlank && Reaches(run, origin.X + line.X + run.X, origin.Y + line.Baseline, room)) return true;
        return false;
    }

    private static bool Reaches(in TextLayout.Run run, float x, float baseline, SKRect room)
    {
        if (x < room.Left || x + run.Width > room.Right) return true;
        if (run.Blob == null) return run.Sprite != null && (baseline - run.Style.Size < room.Top || baseline > room.Bottom);
        const float far = 10_000;
        // Never smaller than the letters.
        var most = run.Blob.Bounds;
        var (top, bottom) = (room.Top - baseline, room.Bottom - baseline);
        return most.Top < top && run.Blob.GetIntercepts(-far, top).Length > 0 || most.Bottom > bottom && run.Blob.GetIntercepts(bottom, far).Length > 0;
    }

    /// <summary>The side at which the text stands, as it is seen.</summary>
    private TextAlign Side => !mirrored_ ? align_ : align_ switch { TextAlign.Left => TextAlign.Right, TextAlign.Right => TextAlign.Left, _ => align_ };

    private void LookAround()
    {
        var now = (Frame.IsMirrored, Texts.RunsLeft(letters_ ??= Bidi.Letters(text_)));
        if ((mirrored_, rightToLeft_) == now) return;
        (mirrored_, rightToLeft_) = now;
        layout_ = wrapped_ = null;
    }

    private TextLayout Build(List<TextSpan> spans, TextStyle style, float width, bool wraps) =>
        TextLayout.Build(spans, style, width, wraps, Side, rightToLeft_, lineSpacing_, wordSpacing_);

    private static bool Fits(TextLayout layout, float width, float height) =>
        layout.Width <= width + .5f && layout.Height <= height + .5f && !layout.SplitsWords;

    private TextLayout Largest(float least, float width, float height, bool wraps)
    {
        var (small, large) = (least, size_);
        var best = Build(small, width, wraps);
        while (large - small > 1)
        {
            var middle = MathF.Round(small + large) / 2;
            var probe = Build(middle, width, wraps);
            if (Fits(probe, width, height)) (small, best) = (middle, probe);
            else large = middle;
        }
        return best;
    }

    private TextLayout Arranged(float width, float height)
    {
        LookAround();
        if (layout_ != null && layoutWidth_ == width && (layoutHeight_ == height || least_ <= 0)) return layout_;
        (layoutWidth_, layoutHeight_) = (width, height);
        layout_ = Whole(width);
        if (least_ > 0 && least_ < size_ && !Fits(layout_, width, height))
        {
            // One line that is a little smaller reads better than two.
            layout_ = Largest(wraps_ ? Math.Max(least_, size_ * .75f) : least_, width, height, false);
            if (wraps_ && !Fits(layout_, width, height)) layout_ = Largest(least_, width, height, true);
        }
        own_ = layout_.Size;
        if (largest_ > 0 && largest_ < own_) layout_ = Build(largest_, width, wraps_);
        if ((shortens_ || !rich_ && least_ > 0) && !wraps_ && layout_.Width > width + .5f) layout_ = Shortened(width);
        // A listener may change the text.
        var layout = layout_;
        LaidOut.Tell();
        return layout;
    }

    private TextLayout Shortened(float width)
    {
        var style = Style(least_ > 0 ? Math.Min(least_, size_) : size_);
        var text = rich_ ? RichText.Plain(text_) : text_;
        var (fits, tooLong) = (0, text.Length);
        while (tooLong - fits > 1)
        {
            var middle = (fits + tooLong) / 2;
            if (Build([new TextSpan(Cut(middle), style)], style, width, false).Width <= width) fits = middle;
            else tooLong = middle;
        }
        return Build([new TextSpan(Cut(fits), style)], style, width, false);

        string Cut(int length)
        {
            // Never in the middle of a letter with its marks.
            var end = 0;
            while (end < length && end + System.Globalization.StringInfo.GetNextTextElementLength(text.AsSpan(end)) is var next && next <= length) end = next;
            return text[..end].TrimEnd() + "…";
        }
    }

    /// <summary>The size of the text when it's broken nowhere but at its own line breaks.</summary>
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

    public float PreferredHeight(float width)
    {
        var room = width - margins_.X - margins_.Z;
        var layout = Whole(room);
        // It will shrink until no word is split.
        if (layout.SplitsWords && least_ > 0 && least_ < size_) layout = Largest(least_, room, float.MaxValue, true);
        return layout.Height + margins_.Y + margins_.W;
    }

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

    private SKRect Inner(SKRect rect)
    {
        var (left, right) = Frame.IsMirrored ? (margins_.Z, margins_.X) : (margins_.X, margins_.Z);
        return new(rect.Left + left, rect.Top + margins_.Y, rect.Right - right, rect.Bottom - margins_.W);
    }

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
        var paint = Brush;
        foreach (var line in layout.Lines)
            foreach (var run in line.Runs) DrawBehind(canvas, run, origin.X + line.X + run.X, origin.Y + line.Baseline, paint, opacity);
        foreach (var line in layout.Lines)
            foreach (var run in line.Runs) DrawFace(canvas, run, origin.X + line.X + run.X, origin.Y + line.Baseline, paint, opacity);
    }

    private void DrawBehind(SKCanvas canvas, in TextLayout.Run run, float x, float y, SKPaint paint, float opacity)
    {
        if (run.Blob == null) return;
        var (outline, outlineColor, shadowOffset, shadowColor) = run.Style.Look is { } look
            ? (look.Outline, look.OutlineColor, look.ShadowOffset, look.ShadowColor) : (outline_, outlineColor_, shadowOffset_, shadowColor_);
        if (shadowColor.Alpha == 0 && outline <= 0) return;
        if (outline > 0)
        {
            paint.Style = SKPaintStyle.StrokeAndFill;
            paint.StrokeWidth = outline * 2;
            paint.StrokeJoin = SKStrokeJoin.Round;
        }
        if (shadowColor.Alpha > 0)
        {
            paint.Color = Faded(shadowColor, opacity);
            canvas.DrawText(run.Blob, x + shadowOffset.X, y - shadowOffset.Y, paint);
        }
        if (outline > 0)
        {
            paint.Color = Faded(outlineColor, opacity);
            canvas.DrawText(run.Blob, x, y, paint);
        }
        paint.Style = SKPaintStyle.Fill;
    }

    private void DrawFace(SKCanvas canvas, in TextLayout.Run run, float x, float y, SKPaint paint, float opacity)
    {
        paint.Color = Faded(run.Style.Color is { } own ? own.WithAlpha((byte)(own.Alpha * Color.Alpha / 255)) : Color, opacity);
        if (run.Blob != null) canvas.DrawText(run.Blob, x, y, paint);
        if (run.Style.Underline) canvas.DrawRect(x, y + run.Style.Size * .12f, run.Width, run.Style.Size * .06f, paint);
        if (run.Style.Strike) canvas.DrawRect(x, y - run.Style.Size * .32f, run.Width, run.Style.Size * .07f, paint);
        if (run.Sprite == null) return;
        paint.Color = SKColors.White.WithAlpha(Alpha(Color.Alpha, opacity));
        DrawSprite(canvas, run, x, y, paint);
    }

    private static void DrawSprite(SKCanvas canvas, in TextLayout.Run run, float x, float y, SKPaint paint)
    {
        var scale = canvas.TotalMatrix.ScaleX;
        var art = SpriteArt(run.Sprite!);
        var native = Art.Size(art);
        if (native.Width <= 0) return;
        var fit = run.Width / Math.Max(native.Width, native.Height);
        var (w, h) = (native.Width * fit, native.Height * fit);
        if (Art.Borrow(art, (int)MathF.Round(w * scale), (int)MathF.Round(h * scale)) is { } image)
            canvas.DrawImage(image, SKRect.Create(x + (run.Width - w) / 2, y - run.Style.Size * .363f - h / 2, w, h),
                new SKSamplingOptions(SKFilterMode.Linear), paint);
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

    /// <summary>
    /// Where a caret stands before the character of that index: from the upper left corner right and down, to the top of its line. For
    /// plain text.
    /// </summary>
    public Vector2 CaretPlace(int index)
    {
        var rect = Frame.DrawRect;
        var (layout, origin) = Place(rect);
        index = Math.Clamp(index, 0, text_.Length);
        var line = layout.Lines.FindLast(l => l.Start <= index) ?? layout.Lines[0];
        return new(origin.X - rect.Left + line.X + CaretIn(line, index), origin.Y - rect.Top + line.Top);
    }

    private float CaretIn(TextLayout.Line line, int index)
    {
        var drawn = Math.Min(line.Start, index);
        TextLayout.Run? next = null;
        foreach (var run in line.Runs)
        {
            // It follows the character before it, whichever way that runs.
            if (run.Start < index && index <= run.End) return run.Caret(index);
            if (run.Start < index) drawn = Math.Max(drawn, run.End);
            else if (next == null || run.Start < next.Value.Start) next = run;
        }
        if (next is { } after) return after.Caret(after.Start);
        // Blanks at the end aren't drawn, but they count.
        var blanks = text_.AsSpan(drawn, index - drawn).Count(' ') * (ShapedText.Of(" ", Fonts.Inter(weight_), Style(size_), false).Width + wordSpacing_);
        return rightToLeft_ ? -blanks : line.Width + blanks;
    }

    /// <summary>
    /// Where a part of the text stands, from left to right in each line: the upper left corner of each stretch, and its length. For plain
    /// text.
    /// </summary>
    public IEnumerable<(Vector2 Place, float Length)> Stretches(int from, int to)
    {
        var rect = Frame.DrawRect;
        var (layout, origin) = Place(rect);
        foreach (var line in layout.Lines)
        {
            var corner = new Vector2(origin.X - rect.Left + line.X, origin.Y - rect.Top + line.Top);
            var (left, right) = (0f, -1f);
            foreach (var run in line.Runs)
            {
                var (start, end) = (Math.Max(from, run.Start), Math.Min(to, run.End));
                if (start >= end) continue;
                var (one, other) = (run.Caret(start), run.Caret(end));
                if (right >= left && Math.Min(one, other) > right + .5f)
                {
                    yield return (corner + new Vector2(left, 0), right - left);
                    right = -1;
                }
                if (right < left) left = Math.Min(one, other);
                right = Math.Max(one, other);
            }
            if (right >= left) yield return (corner + new Vector2(left, 0), right - left);
        }
    }
}
