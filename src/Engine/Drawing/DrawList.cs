using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>One visible graphic, and all that decides how it looks.</summary>
internal struct DrawItem
{
    public Graphic Graphic;
    public Mask? Clip;
    public int Version, ClipStamp;
    public float Opacity;
    /// <summary>Pixels a unit takes when nothing is scaled.</summary>
    public float RestScale;
    public bool Pressable;
    /// <summary>Whether the item hasn't moved since the last picture, so that it may stand on whole pixels.</summary>
    public bool IsStill;
    /// <summary>Whether it also covers what a wide window shows beside the canvas.</summary>
    public bool FillsSides;
    /// <summary>Whether it stands in a <see cref="WideArea"/>.</summary>
    public bool IsWide;
    public SKMatrix Matrix;
    /// <summary>The rectangle that the graphic fills, in its own space.</summary>
    public SKRect Rect;
    /// <summary>The area that the graphic covers, in pixels: with shadows, and without what is masked.</summary>
    public SKRect Bounds;

    /// <summary>
    /// Below these shares of its size at rest, an item isn't drawn from the pixels made for rest any more: the first is for an item that stands
    /// still, the second for one that moves.
    /// </summary>
    public const float Small = .4f, Tiny = .25f;

    /// <summary>The item's present size, as a multiple of its size at rest.</summary>
    public readonly float Size => MathF.Sqrt(Matrix.ScaleX * Matrix.ScaleX + Matrix.SkewY * Matrix.SkewY) / RestScale;

    public readonly bool LooksLike(in DrawItem other) => Graphic == other.Graphic && Version == other.Version && Opacity == other.Opacity
        && ClipStamp == other.ClipStamp && FillsSides == other.FillsSides && IsStill == other.IsStill && Rect == other.Rect && Matrix == other.Matrix;
}

/// <summary>The visible graphics of a stage, the backmost first. Filling it again leaves no garbage.</summary>
internal sealed class DrawList(Stage stage)
{
    private readonly record struct State(float Opacity, bool Pressable, Mask? Clip, float RestScale, bool IsWide);
    private readonly record struct Layer(SceneObject Root, State State, CanvasLayer Front, int Order, int Sequence)
    {
        public int First { get; init; }
        public int Count { get; init; }
    }

    private readonly List<Layer> layers_ = [];
    private readonly List<DrawItem> found_ = [];
    private readonly List<SceneObject> byDepth_ = [];
    private Vector2 middle_, center_;
    private float scale_;
    private SKRect canvas_, window_;
    private float reach_;
    private Matrix3x2? toEye_;

    public List<DrawItem> Items { get; private set; } = [];
    public bool HasSides { get; private set; }
    /// <summary>Where the canvas lies in the picture, in pixels.</summary>
    public SKRect CanvasArea => canvas_;

    /// <summary>Lists the whole stage for a picture of that size, or one part of it, which then fills the picture.</summary>
    /// <param name="eye">The frame whose area fills the picture, in place of the screen or a part.</param>
    public void Fill(int width, int height, SceneObject? part = null, Frame? eye = null)
    {
        toEye_ = eye != null && Matrix3x2.Invert(eye.World, out var inverse) ? inverse : null;
        var shown = eye?.Box ?? part?.Frame.WorldBounds ?? stage.ScreenBox;
        scale_ = Math.Min(width / shown.Width, height / shown.Height);
        (middle_, center_) = (new(width / 2f, height / 2f), shown.Center);
        window_ = new(0, 0, width, height);
        var half = shown.Size * scale_ / 2;
        canvas_ = new(middle_.X - half.X, middle_.Y - half.Y, middle_.X + half.X, middle_.Y + half.Y);
        // Views are made for the narrowest canvas: what is exactly as broad as that one reaches across a broader one.
        reach_ = Math.Min(half.X, Stage.CanvasWidth * scale_ / 2);
        HasSides = part == null && eye == null && (canvas_.Left > 1 || canvas_.Top > 1 || reach_ < half.X);

        found_.Clear();
        layers_.Clear();
        var start = new State(1, true, null, scale_, false);
        if (part != null) AddLayer(part, start);
        for (var i = 0; part == null && i < stage.Scenes.Count; i++)
        {
            var roots = stage.Scenes.At(i).Roots_;
            for (var j = 0; j < roots.Count; j++)
                if (roots[j].IsActive) AddLayer(roots[j], start);
        }
        // Canvases with an order of their own are found on the way and join the end.
        for (var i = 0; i < layers_.Count; i++)
        {
            var first = found_.Count;
            Visit(layers_[i].Root, layers_[i].State, true);
            layers_[i] = layers_[i] with { First = first, Count = found_.Count - first };
        }
        Sort();
    }

    private void AddLayer(SceneObject root, State state)
    {
        var canvas = root.GetComponent<Canvas>();
        layers_.Add(new(root, state, canvas?.Layer ?? CanvasLayer.Default, canvas?.Order ?? 0, layers_.Count));
    }

    private void Sort()
    {
        layers_.Sort(static (a, b) => a.Front != b.Front ? a.Front.CompareTo(b.Front)
            : a.Order != b.Order ? a.Order.CompareTo(b.Order)
            : a.Sequence.CompareTo(b.Sequence));
        Items.Clear();
        foreach (var layer in layers_)
            for (var i = 0; i < layer.Count; i++) Items.Add(found_[layer.First + i]);
    }

    private void Visit(SceneObject o, State state, bool isLayer)
    {
        var byDepth = false;
        Mask? mask = null;
        var components = o.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (!components[i].IsRunning) continue;
            switch (components[i])
            {
                case Canvas canvas:
                    if (!isLayer && canvas.OverridesOrder)
                    {
                        // Raised above the rest, it also leaves the masks around it.
                        AddLayer(o, state with { Clip = null });
                        return;
                    }
                    byDepth = canvas.SortsByDepth;
                    if (canvas.RestUnits > 0) state = state with { RestScale = state.RestScale * canvas.RestUnits };
                    break;
                case CanvasGroup group:
                    state = state with
                    {
                        Opacity = group.IgnoresParent ? group.Opacity : state.Opacity * group.Opacity,
                        Pressable = group.BlocksPointer && (group.IgnoresParent || state.Pressable),
                    };
                    break;
                case WideArea: state = state with { IsWide = true }; break;
                case Mask found: mask = found; break;
            }
        }
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not Graphic { IsRunning: true } graphic) continue;
            // One that can't say how large it is isn't drawn.
            try { Add(graphic, state); }
            catch (Exception exception) { Log.Exception(exception); }
        }
        if (state.Opacity <= 0 && !state.Pressable) return;
        if (mask != null)
        {
            mask.Enter(state.Clip, Place(o.Frame));
            state = state with { Clip = mask };
        }
        var children = o.Children;
        if (!byDepth)
        {
            for (var i = 0; i < children.Count; i++)
                if (children[i].IsActive) Visit(children[i], state, false);
            return;
        }
        var first = byDepth_.Count;
        for (var i = 0; i < children.Count; i++)
        {
            if (!children[i].IsActive) continue;
            // After those of the same depth that came before it.
            var at = byDepth_.Count;
            while (at > first && byDepth_[at - 1].Frame.Z < children[i].Frame.Z) at--;
            byDepth_.Insert(at, children[i]);
        }
        var end = byDepth_.Count;
        for (var i = first; i < end; i++) Visit(byDepth_[i], state, false);
        byDepth_.RemoveRange(first, end - first);
    }

    private SKMatrix Place(Frame frame)
    {
        var world = toEye_ is { } seen ? frame.World * seen : frame.World;
        return new(world.M11 * scale_, -world.M21 * scale_, (world.M31 - center_.X) * scale_ + middle_.X,
            -world.M12 * scale_, world.M22 * scale_, -(world.M32 - center_.Y) * scale_ + middle_.Y, 0, 0, 1);
    }

    private void Add(Graphic graphic, State state)
    {
        var matrix = Place(graphic.Frame);
        var rect = graphic.Frame.DrawRect;
        var wide = HasSides && (graphic.FillsSides && Widen(ref rect, matrix, state.IsWide) || state.IsWide);
        var reach = rect;
        reach.Inflate(graphic.Reach, graphic.Reach);
        var bounds = Pixels(matrix, reach);
        if (state.Clip != null) bounds = Both(bounds, state.Clip.Pixels);
        if (HasSides && !wide) bounds = Both(bounds, canvas_);
        found_.Add(new DrawItem
        {
            Graphic = graphic, Clip = state.Clip, Version = graphic.Version, ClipStamp = state.Clip?.Stamp ?? 0, Opacity = state.Opacity,
            RestScale = state.RestScale, Pressable = state.Pressable, FillsSides = wide, IsWide = state.IsWide, Matrix = matrix, Rect = rect,
            Bounds = bounds, IsStill = true,
        });
    }

    /// <summary>Lets what reaches from edge to edge of the canvas go on to the edges of the window.</summary>
    /// <param name="isWide">Whether it stands in a <see cref="WideArea"/>, and is as broad there as it should be.</param>
    private bool Widen(ref SKRect rect, in SKMatrix matrix, bool isWide)
    {
        if (matrix.SkewX != 0 || matrix.SkewY != 0 || matrix.ScaleX <= 0 || matrix.ScaleY <= 0) return false;
        var pixels = Pixels(matrix, rect);
        var half = pixels.Width <= 2 * reach_ + 2 ? reach_ : canvas_.Width / 2;
        var across = !isWide && pixels.Left <= middle_.X - half + 1 && pixels.Right >= middle_.X + half - 1;
        var along = pixels.Top <= canvas_.Top + 1 && pixels.Bottom >= canvas_.Bottom - 1;
        if (!across && !along) return false;
        if (across)
            rect = new(Math.Min(rect.Left, (window_.Left - matrix.TransX) / matrix.ScaleX), rect.Top,
                Math.Max(rect.Right, (window_.Right - matrix.TransX) / matrix.ScaleX), rect.Bottom);
        if (along)
            rect = new(rect.Left, Math.Min(rect.Top, (window_.Top - matrix.TransY) / matrix.ScaleY), rect.Right,
                Math.Max(rect.Bottom, (window_.Bottom - matrix.TransY) / matrix.ScaleY));
        return across;
    }

    internal static SKRect Pixels(in SKMatrix m, SKRect r)
    {
        var (x, y) = (m.ScaleX * r.MidX + m.SkewX * r.MidY + m.TransX, m.SkewY * r.MidX + m.ScaleY * r.MidY + m.TransY);
        var (w, h) = ((Math.Abs(m.ScaleX) * r.Width + Math.Abs(m.SkewX) * r.Height) / 2, (Math.Abs(m.SkewY) * r.Width + Math.Abs(m.ScaleY) * r.Height) / 2);
        return new(x - w, y - h, x + w, y + h);
    }

    internal static SKRect Both(SKRect a, SKRect b)
    {
        var both = new SKRect(Math.Max(a.Left, b.Left), Math.Max(a.Top, b.Top), Math.Min(a.Right, b.Right), Math.Min(a.Bottom, b.Bottom));
        return both.Width <= 0 || both.Height <= 0 ? SKRect.Empty : both;
    }
}
