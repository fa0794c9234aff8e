using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Draws the stage. It lists what is visible, compares the list with the last one, and paints only the region that differs.
/// </summary>
public sealed class Renderer(Stage stage) : IDisposable
{
    private sealed record Clip(Mask Mask, Clip? Outer);

    private struct Item
    {
        public Graphic Graphic;
        public Clip? Clip;
        public int Version, ClipVersion;
        public float Opacity;
        public bool Pressable;
        public SKMatrix Matrix;
        public SKRect Rect, Bounds;
    }

    private readonly record struct Root(SceneObject Object, CanvasLayer Layer, int Order, int Sequence, State State);
    private readonly record struct State(float Opacity, bool Pressable, Clip? Clip);

    private List<Item> items_ = [], last_ = [];
    private readonly List<Root> roots_ = [];
    private readonly List<Root> sorted_ = [];
    private readonly Dictionary<Mask, Clip> clips_ = [];
    private SKSurface? surface_;
    private int width_, height_;

    /// <summary>What lies behind everything.</summary>
    public SKColor Backdrop { get; set; } = new(0x2E, 0x0F, 0x2A);

    /// <summary>Pixels a canvas unit takes.</summary>
    public float PixelScale { get; private set; } = 1;

    private void List(float pixelScale)
    {
        (items_, last_) = (last_, items_);
        items_.Clear();
        roots_.Clear();
        clips_.Clear();
        var start = new State(1, true, null);
        foreach (var scene in stage.Scenes.All)
            foreach (var o in scene.Roots)
                if (o.IsActive) AddRoot(o, start);
        sorted_.Clear();
        for (var i = 0; i < roots_.Count; i++)
        {
            // Canvases found while one is listed join those still to come.
            if (i == 0 || sorted_.Count == 0) Sort(0);
            var root = sorted_[i];
            Visit(root.Object, root.State, pixelScale, true);
            if (roots_.Count > sorted_.Count) Sort(i + 1);
        }
    }

    private void Sort(int from)
    {
        var done = sorted_.GetRange(0, from);
        var rest = roots_.Where(r => !done.Contains(r)).OrderBy(r => r.Layer).ThenBy(r => r.Order).ThenBy(r => r.Sequence).ToArray();
        sorted_.Clear();
        sorted_.AddRange(done);
        sorted_.AddRange(rest);
    }

    private void AddRoot(SceneObject o, State state)
    {
        var canvas = o.GetComponent<Canvas>();
        roots_.Add(new(o, canvas?.Layer ?? CanvasLayer.Default, canvas?.Order ?? 0, roots_.Count, state));
    }

    private void Visit(SceneObject o, State state, float pixelScale, bool isRoot)
    {
        var depth = false;
        Mask? mask = null;
        var first = items_.Count;
        foreach (var component in o.Components)
        {
            if (!component.IsRunning) continue;
            switch (component)
            {
                case Canvas canvas:
                    if (!isRoot && canvas.OverridesOrder)
                    {
                        AddRoot(o, state);
                        return;
                    }
                    depth = canvas.SortsByDepth;
                    break;
                case CanvasGroup group:
                    state = state with
                    {
                        Opacity = group.IgnoresParent ? group.Opacity : state.Opacity * group.Opacity,
                        Pressable = group.BlocksPointer && (group.IgnoresParent || state.Pressable),
                    };
                    for (var i = first; i < items_.Count; i++) items_[i] = items_[i] with { Opacity = state.Opacity, Pressable = state.Pressable };
                    break;
                case Mask found: mask = found; break;
                case Graphic graphic: Add(graphic, state, pixelScale); break;
            }
        }
        if (state.Opacity <= 0 && !state.Pressable) return;
        if (mask != null)
        {
            if (!clips_.TryGetValue(mask, out var clip)) clips_[mask] = clip = new Clip(mask, state.Clip);
            state = state with { Clip = clip };
        }
        if (!depth)
        {
            var children = o.Children;
            for (var i = 0; i < children.Count; i++)
                if (children[i].IsActive) Visit(children[i], state, pixelScale, false);
            return;
        }
        foreach (var child in o.Children.Where(c => c.IsActive).OrderByDescending(c => c.Frame.Z)) Visit(child, state, pixelScale, false);
    }

    private void Add(Graphic graphic, State state, float pixelScale)
    {
        var frame = graphic.Frame;
        var matrix = SKMatrix.CreateScale(pixelScale, pixelScale).PreConcat(SKMatrix.CreateTranslation(stage.ScreenSize.X / 2, stage.ScreenSize.Y / 2)).PreConcat(frame.WorldDrawMatrix);
        var rect = frame.DrawRect;
        var reach = rect;
        reach.Inflate(graphic.Overflow, graphic.Overflow);
        var clipVersion = 0;
        for (var clip = state.Clip; clip != null; clip = clip.Outer)
            clipVersion = HashCode.Combine(clipVersion, clip.Mask.version_, clip.Mask.Frame.World, clip.Mask.Frame.Size);
        items_.Add(new Item
        {
            Graphic = graphic, Clip = state.Clip, Version = graphic.version_, ClipVersion = clipVersion, Opacity = state.Opacity,
            Pressable = state.Pressable, Matrix = matrix, Rect = rect, Bounds = matrix.MapRect(reach),
        });
    }

    private static bool Same(in Item a, in Item b) => a.Graphic == b.Graphic && a.Version == b.Version && a.Opacity == b.Opacity
        && a.ClipVersion == b.ClipVersion && a.Matrix == b.Matrix && a.Rect == b.Rect;

    /// <summary>The pixels that differ from the last picture.</summary>
    private SKRect Damage()
    {
        var damage = SKRect.Empty;
        void Add(SKRect bounds)
        {
            if (damage.IsEmpty) damage = bounds;
            else damage.Union(bounds);
        }
        var head = 0;
        var shorter = Math.Min(items_.Count, last_.Count);
        while (head < shorter && Same(items_[head], last_[head])) head++;
        var tail = 0;
        while (tail < shorter - head && Same(items_[^(tail + 1)], last_[^(tail + 1)])) tail++;
        if (items_.Count == last_.Count)
        {
            for (var i = head; i < items_.Count - tail; i++)
                if (!Same(items_[i], last_[i])) { Add(items_[i].Bounds); Add(last_[i].Bounds); }
            return damage;
        }
        for (var i = head; i < items_.Count - tail; i++) Add(items_[i].Bounds);
        for (var i = head; i < last_.Count - tail; i++) Add(last_[i].Bounds);
        return damage;
    }

    /// <summary>
    /// Brings a picture of that many pixels up to date and gives it with the region that changed; an empty one when nothing did.
    /// </summary>
    public (SKSurface Surface, SKRectI Changed) Draw(int width, int height, Func<int, int, SKSurface?>? create = null)
    {
        stage.NeedsDraw = false;
        PixelScale = width / stage.ScreenSize.X;
        var fresh = surface_ == null || width_ != width || height_ != height;
        if (fresh)
        {
            surface_?.Dispose();
            surface_ = create?.Invoke(width, height) ?? SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
            (width_, height_) = (width, height);
        }
        List(PixelScale);
        var all = SKRectI.Create(width, height);
        var region = all;
        if (!fresh)
        {
            var damage = Damage();
            if (damage.IsEmpty) return (surface_!, SKRectI.Empty);
            damage.Inflate(1, 1);
            region = SKRectI.Ceiling(damage);
            if (!region.IntersectsWith(all)) return (surface_!, SKRectI.Empty);
            region.Intersect(all);
        }
        Paint(surface_!.Canvas, region);
        return (surface_, region);
    }

    private void Paint(SKCanvas canvas, SKRectI region)
    {
        canvas.ResetMatrix();
        canvas.Save();
        canvas.ClipRect(region);
        canvas.Clear(Backdrop);
        SKRect visible = region;
        for (var i = 0; i < items_.Count; i++)
        {
            var item = items_[i];
            if (item.Opacity <= 0 || !item.Bounds.IntersectsWith(visible)) continue;
            if (item.Clip != null)
            {
                canvas.Save();
                Apply(canvas, item.Clip);
            }
            canvas.SetMatrix(item.Matrix);
            try { item.Graphic.Draw(canvas, item.Rect, item.Opacity); }
            catch (Exception exception) { Log.Exception(exception); }
            if (item.Clip != null) canvas.Restore();
        }
        canvas.Restore();
    }

    private void Apply(SKCanvas canvas, Clip clip)
    {
        if (clip.Outer != null) Apply(canvas, clip.Outer);
        var frame = clip.Mask.Frame;
        canvas.SetMatrix(SKMatrix.CreateScale(PixelScale, PixelScale).PreConcat(SKMatrix.CreateTranslation(stage.ScreenSize.X / 2, stage.ScreenSize.Y / 2)).PreConcat(frame.WorldDrawMatrix));
        clip.Mask.Clip(canvas, frame.DrawRect);
    }

    /// <summary>From a pixel of a picture of that size (y downwards) to the world.</summary>
    public Vector2 ToWorld(Vector2 pixel, Vector2 pictureSize)
    {
        var scale = Math.Min(pictureSize.X / stage.ScreenSize.X, pictureSize.Y / stage.ScreenSize.Y);
        return scale <= 0 ? default : (pixel - pictureSize / 2) * new Vector2(1, -1) / scale;
    }

    /// <summary>What can be pressed at a point of the world, topmost first.</summary>
    public IEnumerable<Graphic> GraphicsAt(Vector2 world)
    {
        List(PixelScale);
        // The picture still shows what the list before this one said.
        var hits = new List<Graphic>();
        for (var i = items_.Count - 1; i >= 0; i--)
        {
            var item = items_[i];
            if (!item.Pressable || !item.Graphic.CatchesPointer || !Inside(item.Clip, world)) continue;
            if (item.Graphic.Covers(item.Graphic.Frame.ToLocal(world))) hits.Add(item.Graphic);
        }
        (items_, last_) = (last_, items_);
        return hits;
    }

    private static bool Inside(Clip? clip, Vector2 world)
    {
        for (; clip != null; clip = clip.Outer)
            if (!clip.Mask.Covers(clip.Mask.Frame.ToLocal(world))) return false;
        return true;
    }

    public void Dispose()
    {
        surface_?.Dispose();
        surface_ = null;
    }
}
