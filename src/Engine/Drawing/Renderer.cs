using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Draws the stage. It lists what is visible, compares the list with that of the last picture, and paints only what differs.
/// </summary>
public sealed class Renderer(Stage stage) : IDisposable
{
    private readonly Damage damage_ = new();
    private readonly Scenery scenery_ = new();
    private readonly List<Mask> layers_ = [];
    private readonly HashSet<Graphic> here_ = [], were_ = [];
    private DrawList list_ = new(stage), last_ = new(stage), presses_ = new(stage);
    private readonly List<(string Path, int Width, int Height)> needed_ = [], coming_ = [];
    private SKSurface? surface_;
    private int width_, height_;
    private bool onProcessor_, isStale_;
    private Mask? clip_;
    private bool clipsSides_;

    /// <summary>The frame whose place and size are seen instead of the screen's.</summary>
    internal Frame? Eye { get; init; }

    /// <summary>The colour behind everything.</summary>
    public SKColor Backdrop
    {
        get;
        set
        {
            field = value;
            isStale_ = true;
            stage.Redraw();
        }
    } = new(0x2E, 0x0F, 0x2A);

    /// <summary>
    /// Brings a picture of that many pixels up to date, and returns it with the areas that changed; none when nothing did. The canvas stands in the
    /// middle; where the picture is wider, what reaches from edge to edge fills the sides.
    /// </summary>
    public (SKSurface Surface, IReadOnlyList<SKRectI> Changed) Draw(int width, int height, Func<int, int, SKSurface?>? create = null)
    {
        if (Eye == null) stage.NeedsDraw = false;
        (width, height) = (Math.Max(1, width), Math.Max(1, height));
        var whole = SKRectI.Create(width, height);
        damage_.Clear();
        scenery_.Changed.Clear();
        if (surface_ == null || width_ != width || height_ != height)
        {
            // What is hidden was drawn for the size that was.
            if (surface_ != null && Eye == null) Art.DropIdle();
            surface_?.Dispose();
            surface_ = create?.Invoke(width, height) ?? SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
            onProcessor_ = surface_.Context == null;
            (width_, height_, isStale_) = (width, height, true);
        }
        (list_, last_) = (last_, list_);
        list_.Fill(width, height, eye: Eye);
        Compare(whole);
        if (isStale_)
        {
            damage_.Add(whole, whole);
            scenery_.Forget();
        }
        isStale_ = false;
        PreparePictures();
        PaintDamage(surface_.Canvas, whole);
        Art.EndFrame();
        return (surface_, damage_.Areas);
    }

    private void PaintDamage(SKCanvas canvas, SKRectI whole)
    {
        var shower = onProcessor_ ? FindShower(whole) : -1;
        if (shower < 0)
        {
            scenery_.Forget();
            Paint(canvas, CollectionsMarshal.AsSpan(damage_.Areas), Backdrop);
            return;
        }
        scenery_.Begin(list_.Items, shower, whole);
        Paint(scenery_.Canvas, CollectionsMarshal.AsSpan(scenery_.Changed.Areas), Backdrop, 0, shower);
        foreach (var area in damage_.Areas)
        {
            scenery_.CopyTo(canvas, area);
            Paint(canvas, [area], null, shower);
        }
    }

    /// <summary>Reads and draws pictures ahead: a view that opens brings many at once.</summary>
    private void PreparePictures()
    {
        needed_.Clear();
        coming_.Clear();
        foreach (ref var item in CollectionsMarshal.AsSpan(list_.Items))
        {
            if (item.Opacity <= 0) continue;
            if (!item.Bounds.IsEmpty) item.Graphic.AddNeeds(item.RestScale, needed_);
            else if (item.Graphic is Picture picture && IsNear(item) && picture.IsRead) picture.AddNeeds(item.RestScale, coming_);
        }
        if (needed_.Count > 1) Art.Draw(needed_);
        if (coming_.Count > 0) Art.DrawSoon(coming_);
        if (onProcessor_) KeepPictures();
    }

    /// <summary>Draws what is dear to draw, and is therefore kept, on all processors at once.</summary>
    private void KeepPictures()
    {
        HashSet<Raster>? fresh = null;
        foreach (ref var item in CollectionsMarshal.AsSpan(list_.Items))
        {
            if (item.Opacity <= 0 || item.Bounds.IsEmpty) continue;
            try
            {
                if (item.Graphic.Keep(item) is { } raster) (fresh ??= []).Add(raster);
            }
            // The same failure comes again when it's painted, and is logged then.
            catch (Exception) { }
        }
        if (fresh?.Count > 1) Raster.Draw(fresh);
    }

    /// <summary>Whether a little scrolling brings an item into sight.</summary>
    private static bool IsNear(in DrawItem item)
    {
        if (item.Clip?.Pixels is not { IsEmpty: false } sight) return false;
        sight.Inflate(sight.Width / 2, sight.Height / 2);
        return sight.IntersectsWith(DrawList.Pixels(item.Matrix, item.Rect));
    }

    /// <summary>Finds the pixels that differ from the last picture.</summary>
    private void Compare(SKRectI whole)
    {
        var now = CollectionsMarshal.AsSpan(list_.Items);
        var before = CollectionsMarshal.AsSpan(last_.Items);
        var (moves, head, tail) = (false, 0, 0);
        var shorter = Math.Min(now.Length, before.Length);
        for (; head < shorter && now[head].Graphic == before[head].Graphic; head++) moves |= CompareOne(ref now[head], before[head], whole);
        for (; tail < shorter - head && now[^(tail + 1)].Graphic == before[^(tail + 1)].Graphic; tail++)
            moves |= CompareOne(ref now[^(tail + 1)], before[^(tail + 1)], whole);
        moves |= CompareMiddle(now[head..^tail], before[head..^tail], whole);
        // What stops moving is drawn once more, on whole pixels.
        if (moves)
            using (stage.Decorate()) stage.Redraw();
    }

    /// <summary>
    /// Compares what lies between the first difference and the last: what comes or goes leaves the others as they are, and what has changed its order is
    /// painted again.
    /// </summary>
    private bool CompareMiddle(Span<DrawItem> now, Span<DrawItem> before, SKRectI whole)
    {
        here_.Clear();
        were_.Clear();
        foreach (ref var item in now) here_.Add(item.Graphic);
        foreach (ref var item in before) were_.Add(item.Graphic);
        var (moves, i, j) = (false, 0, 0);
        while (i < now.Length && j < before.Length)
        {
            if (now[i].Graphic == before[j].Graphic) moves |= CompareOne(ref now[i++], before[j++], whole);
            else if (!here_.Contains(before[j].Graphic)) AddDamage(before[j++], whole);
            else if (!were_.Contains(now[i].Graphic)) moves |= Arrives(ref now[i++], whole);
            else
            {
                AddDamage(now[i++], whole);
                AddDamage(before[j++], whole);
            }
        }
        foreach (ref var item in now[i..]) moves |= Arrives(ref item, whole);
        foreach (ref var item in before[j..]) AddDamage(item, whole);
        return moves;
    }

    /// <summary>Has a new item painted, and says whether it comes in much smaller than it will be: it's about to grow.</summary>
    private bool Arrives(ref DrawItem item, SKRectI whole)
    {
        item.IsStill = item.Size >= DrawItem.Small;
        AddDamage(item, whole);
        return !item.IsStill;
    }

    private bool CompareOne(ref DrawItem now, in DrawItem before, SKRectI whole)
    {
        now.IsStill = now.Matrix == before.Matrix;
        if (now.LooksLike(before)) return !now.IsStill;
        AddDamage(now, whole);
        AddDamage(before, whole);
        return !now.IsStill;
    }

    private void AddDamage(in DrawItem item, SKRectI whole)
    {
        damage_.Add(item.Bounds, whole);
        if (scenery_.IsKept && !IsShower(item, whole)) scenery_.Changed.Add(item.Bounds, whole);
    }

    private int FindShower(SKRectI whole)
    {
        var items = CollectionsMarshal.AsSpan(list_.Items);
        for (var i = 0; i < items.Length; i++)
            if (IsShower(items[i], whole)) return i;
        return -1;
    }

    /// <summary>Whether an item is confetti over much of the picture.</summary>
    private static bool IsShower(in DrawItem item, SKRectI whole) =>
        item.Graphic is ParticleEmitter && item.Bounds.Width * item.Bounds.Height > .25f * whole.Width * whole.Height;

    /// <param name="canvas">The picture's canvas.</param>
    /// <param name="areas">What to paint.</param>
    /// <param name="behind">The colour to which it's cleared first; none leaves what is there.</param>
    /// <param name="first">The first item to draw.</param>
    /// <param name="end">The first that isn't drawn any more; -1 draws all.</param>
    private void Paint(SKCanvas canvas, ReadOnlySpan<SKRectI> areas, SKColor? behind, int first = 0, int end = -1)
    {
        var items = CollectionsMarshal.AsSpan(list_.Items)[first..(end < 0 ? list_.Items.Count : end)];
        var (size, around) = (0L, SKRectI.Empty);
        foreach (var area in areas)
        {
            size += (long)area.Width * area.Height;
            around = around.IsEmpty ? area : SKRectI.Union(around, area);
        }
        canvas.ResetMatrix();
        if (!onProcessor_ || !Strips.Pay(size) || canvas.Surface?.PeekPixels() is not { } pixels)
        {
            PaintEach(canvas, areas, behind, items);
            return;
        }
        using (pixels)
        using (var recorder = new SKPictureRecorder())
        {
            PaintEach(recorder.BeginRecording(around, true), areas, behind, items);
            using var calls = recorder.EndRecording();
            Strips.Draw(pixels, around, SKMatrix.Identity, calls);
        }
    }

    private void PaintEach(SKCanvas canvas, ReadOnlySpan<SKRectI> areas, SKColor? behind, ReadOnlySpan<DrawItem> items)
    {
        foreach (var area in areas)
        {
            canvas.Save();
            canvas.ClipRect(area);
            if (behind is { } color) canvas.Clear(color);
            Paint(canvas, area, items);
            canvas.Restore();
        }
    }

    private void Paint(SKCanvas canvas, SKRectI area, ReadOnlySpan<DrawItem> items)
    {
        canvas.Save();
        (clip_, clipsSides_) = (null, false);
        foreach (ref readonly var item in items[FindCover(items, area)..])
        {
            if (item.Opacity <= 0 || item.Bounds.IsEmpty || !Touches(item.Bounds, area)) continue;
            Clip(canvas, item);
            var depth = canvas.SaveCount;
            try { item.Graphic.Paint(canvas, item, onProcessor_); }
            catch (Exception exception)
            {
                Log.Exception(exception);
                // The others are drawn as if it weren't there.
                canvas.RestoreToCount(depth);
            }
        }
        LeaveMasks(canvas);
    }

    /// <summary>The last item that hides all that lies behind it in that area; 0 when there is none.</summary>
    private int FindCover(ReadOnlySpan<DrawItem> items, SKRectI area)
    {
        for (var i = items.Length - 1; i > 0; i--)
        {
            ref readonly var item = ref items[i];
            if (item.Opacity < 1 || item.Clip != null || !Contains(item.Bounds, area) || item.Matrix is not { SkewX: 0, SkewY: 0 }) continue;
            var solid = item.Matrix.MapRect(item.Graphic.Solid(item.Rect));
            // Edges may lie between two pixels.
            solid.Inflate(-1, -1);
            if (Contains(solid, area) && (!list_.HasSides || item.FillsSides || Contains(list_.CanvasArea, area))) return i;
        }
        return 0;
    }

    private static bool Contains(SKRect outer, SKRectI area) =>
        outer.Left <= area.Left && outer.Top <= area.Top && outer.Right >= area.Right && outer.Bottom >= area.Bottom;

    private void LeaveMasks(SKCanvas canvas)
    {
        for (var i = layers_.Count - 1; i >= 0; i--) layers_[i].Finish(canvas);
        layers_.Clear();
        canvas.Restore();
    }

    private static bool Touches(SKRect bounds, SKRectI area) =>
        bounds.Left < area.Right && bounds.Right > area.Left && bounds.Top < area.Bottom && bounds.Bottom > area.Top;

    // Neighbours mostly share their masks, which therefore stay in place until another one is needed.
    private void Clip(SKCanvas canvas, in DrawItem item)
    {
        var sides = list_.HasSides && !item.FillsSides;
        if (clip_ == item.Clip && clipsSides_ == sides) return;
        LeaveMasks(canvas);
        canvas.Save();
        if (sides)
        {
            canvas.ResetMatrix();
            canvas.ClipRect(list_.CanvasArea);
        }
        (clip_, clipsSides_) = (item.Clip, sides);
        try { item.Clip?.Begin(canvas, layers_); }
        // What it should cut is drawn whole.
        catch (Exception exception) { Log.Exception(exception); }
    }

    /// <summary>Draws one part of the stage alone, without what lies behind it, to that many pixels of width.</summary>
    public SKImage Capture(SceneObject part, int width)
    {
        var size = part.Frame.WorldBounds.Size;
        using var alone = new Renderer(stage) { onProcessor_ = true };
        (alone.width_, alone.height_) = (Math.Max(1, width), size.X <= 0 ? 1 : Math.Max(1, (int)MathF.Ceiling(width * size.Y / size.X)));
        using var surface = SKSurface.Create(new SKImageInfo(alone.width_, alone.height_, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        alone.list_.Fill(alone.width_, alone.height_, part);
        alone.Paint(surface.Canvas, [SKRectI.Create(alone.width_, alone.height_)], SKColors.Transparent);
        Art.DrawLate();
        return surface.Snapshot();
    }

    /// <summary>The picture that was drawn last, popups and all; null before the first.</summary>
    public SKImage? LastPicture
    {
        get
        {
            // A snapshot would part the surface from the pixels that the window shows.
            using var pixels = surface_?.PeekPixels();
            return pixels != null ? SKImage.FromPixelCopy(pixels) : surface_?.Snapshot();
        }
    }

    /// <summary>Turns a pixel of a picture of that size (y downwards) into a point of the world.</summary>
    public Vector2 ToWorld(Vector2 pixel, Vector2 pictureSize)
    {
        var scale = ScaleOf(pictureSize);
        return scale <= 0 ? default : (pixel - pictureSize / 2) * new Vector2(1, -1) / scale;
    }

    /// <summary>Turns a point of the world into a pixel of a picture of that size (y downwards).</summary>
    public Vector2 ToPixel(Vector2 world, Vector2 pictureSize) => pictureSize / 2 + world * new Vector2(1, -1) * ScaleOf(pictureSize);

    private float ScaleOf(Vector2 pictureSize) => Math.Min(pictureSize.X / stage.ScreenSize.X, pictureSize.Y / stage.ScreenSize.Y);

    /// <summary>What can be pressed at a point of the world, topmost first.</summary>
    public IEnumerable<Graphic> GraphicsAt(Vector2 world)
    {
        // A press beside the canvas meets what fills the sides.
        var half = stage.ScreenSize / 2 - Vector2.One;
        var inside = Vector2.Clamp(world, -half, half);
        presses_.Fill((int)stage.ScreenSize.X, (int)stage.ScreenSize.Y);
        var hits = new List<Graphic>();
        for (var i = presses_.Items.Count - 1; i >= 0; i--)
        {
            try
            {
                var item = presses_.Items[i];
                if (IsAt(item, item.IsWide ? world : inside)) hits.Add(item.Graphic);
            }
            catch (Exception exception) { Log.Exception(exception); }
        }
        return hits;
    }

    private static bool IsAt(in DrawItem item, Vector2 place) =>
        item.Pressable && item.Graphic.CatchesPointer && item.Graphic.Frame.World.GetDeterminant() != 0 && item.Clip?.Hides(place) != true
            && item.Graphic.Covers(item.Graphic.Frame.ToLocal(place));

    /// <summary>Forgets what has been painted: the next picture is painted whole, on a surface of its own.</summary>
    internal void Forget()
    {
        scenery_.Forget();
        surface_?.Dispose();
        surface_ = null;
    }

    public void Dispose() => Forget();
}
