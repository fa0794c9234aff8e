/*
 * Limits where graphics show and where presses land: masks cut what lies below them, and a dimming
 * layer leaves holes. Enter has to run on an outer mask before the ones inside it, since it reads
 * the outer results and stores the chain and matrix for later. Begin then clips the canvas from
 * the outermost mask inwards, and masks that need a layer are completed by Finish once their
 * content is drawn. The dimming layer is a graphic of its own that checks the frames it follows
 * after a frame and asks for a redraw when they moved or changed size.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Cuts off what the objects below it draw outside its outline. The graphics on its own object stay whole.</summary>
public abstract class Mask : Component
{
    private int version_;
    private Mask? outer_;
    private SKMatrix matrix_;

    /// <summary>A number that differs when the mask, or one around it, cuts differently.</summary>
    internal int Stamp { get; private set; }
    internal SKRect Pixels { get; private set; }

    protected void Changed()
    {
        version_++;
        if (IsRunning) Stage.Redraw();
    }

    protected abstract void Clip(SKCanvas canvas, SKRect rect);
    protected virtual bool Covers(Vector2 local) => Frame.Box.Contains(local);
    private protected virtual int Look => version_;
    private protected virtual SKRect Area => Frame.DrawRect;

    internal void Enter(Mask? outer, in SKMatrix matrix)
    {
        outer_ = outer;
        matrix_ = matrix;
        var rect = Area;
        Pixels = DrawList.Pixels(matrix, rect);
        if (outer != null) Pixels = DrawList.Both(Pixels, outer.Pixels);
        // The outer stamp is mixed in, so a change further out shows here too; without an outer
        // mask it counts as 0.
        Stamp = HashCode.Combine(outer?.Stamp ?? 0, Look, rect, matrix);
    }

    /// <summary>Cuts the canvas; masks that can't be cut along an outline join the list and are finished when what they hide is drawn.</summary>
    internal void Begin(SKCanvas canvas, List<Mask> layers)
    {
        // Outer masks go first, so their clips and layers lie beneath this one on the canvas
        // stack. The list therefore ends with the innermost mask, and Finish has to be called from
        // its last entry back to the first.
        outer_?.Begin(canvas, layers);
        canvas.SetMatrix(matrix_);
        Clip(canvas, Area);
        if (!UsesLayer) return;
        canvas.SaveLayer();
        layers.Add(this);
    }

    /// <summary>
    /// Draws the mask's shape into a second layer, which DstIn blends onto the content: content
    /// stays in proportion to the shape's alpha and vanishes where that is 0. The matrix is set
    /// anew because drawing the content may have changed it.
    /// </summary>
    internal void Finish(SKCanvas canvas)
    {
        canvas.SetMatrix(matrix_);
        using var inside = new SKPaint { BlendMode = SKBlendMode.DstIn };
        var depth = canvas.SaveLayer(inside);
        try { DrawLayer(canvas, Area); }
        catch (Exception exception) { Log.Exception(exception); }
        // Runs even after a failed DrawLayer, so the stack stays balanced: this closes the shape's
        // layer and any saves left open above it, and the next line closes the layer from Begin.
        canvas.RestoreToCount(depth);
        canvas.Restore();
    }

    private protected virtual bool UsesLayer => false;
    private protected virtual void DrawLayer(SKCanvas canvas, SKRect rect) { }

    /// <summary>
    /// A point has to lie inside each mask of the chain to get through.
    /// </summary>
    internal bool Hides(Vector2 world) => !Covers(Frame.ToLocal(world)) || outer_?.Hides(world) == true;
}

public sealed class RectMask : Mask
{
    private float radius_;
    private Vector2 overhang_;
    /// <summary>How far beyond the frame, sideways and up and down, what lies below still shows: for shadows and rings.</summary>
    public Vector2 Overhang { get => overhang_; set { if (overhang_ != value) { overhang_ = value; Changed(); } } }

    private protected override SKRect Area => SKRect.Inflate(Frame.DrawRect, overhang_.X, overhang_.Y);

    /// <summary>The radius of the corners.</summary>
    public float Radius { get => radius_; set { if (radius_ != value) { radius_ = value; Changed(); } } }

    protected override void Clip(SKCanvas canvas, SKRect rect)
    {
        if (radius_ <= 0) { canvas.ClipRect(rect); return; }
        // The radius stops at half the shorter side: 32 on a 100 by 40 area becomes 20.
        using var outline = new SKRoundRect(rect, Math.Min(radius_, Math.Min(rect.Width, rect.Height) / 2));
        canvas.ClipRoundRect(outline, antialias: true);
    }
}

/// <summary>Cuts to what the graphic on its object covers: a rounded box, an ellipse, a picture.</summary>
public sealed class ShapeMask : Mask
{
    private Graphic? Outline => GetComponent<Graphic>();
    /// <summary>
    /// Adds the graphic's version, so that a change to the outline alters Stamp although the mask
    /// itself stayed the same.
    /// </summary>
    private protected override int Look => base.Look + (Outline?.Version ?? 0);

    protected override void Clip(SKCanvas canvas, SKRect rect)
    {
        if (Outline is Shape shape) shape.Clip(canvas, rect);
        else canvas.ClipRect(rect);
    }

    /// <summary>
    /// A Shape can clip along its own outline and a missing graphic falls back to the rectangle;
    /// other graphics are cut by their alpha.
    /// </summary>
    private protected override bool UsesLayer => Outline is not (null or Shape);
    private protected override void DrawLayer(SKCanvas canvas, SKRect rect) => Outline?.Draw(canvas, rect, 1);

    protected override bool Covers(Vector2 local) => Outline?.Covers(local) ?? base.Covers(local);
}

public enum HoleShape { Rounded, Box, Circle }

/// <summary>A dimming layer with holes that follow other frames; presses go through the holes.</summary>
public sealed class CutOut : Graphic
{
    private readonly record struct Hole(Frame Frame, HoleShape Shape, float Margin, float Radius);

    private readonly List<Hole> holes_ = [];
    private int look_;

    public CutOut() => Color = new SKColor(0x1B, 0x08, 0x19, 204);

    protected internal override bool FillsSides => true;

    public void Add(Frame frame, HoleShape shape = HoleShape.Rounded, float margin = 8, float radius = 32)
    {
        holes_.Add(new(frame, shape, margin, radius));
        Changed();
    }

    public void Clear()
    {
        holes_.Clear();
        Changed();
    }

    protected internal override void OnAfterFrame()
    {
        if (holes_.Count == 0) return;
        holes_.RemoveAll(static h => !h.Frame.Object.Exists());
        var look = holes_.Count;
        // Starting from the count makes a removed hole matter as well. Shape, margin and radius
        // are left out, since they are fixed when Add is called, which itself reports the change.
        foreach (var hole in holes_) look = HashCode.Combine(look, hole.Frame.World, hole.Frame.Size);
        if (look == look_) return;
        look_ = look;
        Changed();
    }

    protected internal override void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        canvas.Save();
        foreach (var hole in holes_)
        {
            var box = Place(hole);
            // Boxes count y upwards and the canvas downwards, so the edges swap: a box from 10 to
            // 30 becomes top -30, bottom -10.
            using var outline = new SKRoundRect(new SKRect(box.X, -box.Top, box.Right, -box.Y), Radius(hole, box));
            canvas.ClipRoundRect(outline, SKClipOperation.Difference, true);
        }
        var paint = Brush;
        paint.Color = Faded(Color, opacity);
        canvas.DrawRect(rect, paint);
        canvas.Restore();
    }

    private static float Radius(Hole hole, Box box)
    {
        var most = Math.Min(box.Width, box.Height) / 2;
        return hole.Shape switch { HoleShape.Box => 0, HoleShape.Circle => most, _ => Math.Min(hole.Radius, most) };
    }

    private Box Place(Hole hole)
    {
        var bounds = hole.Frame.WorldBounds;
        var a = Frame.ToLocal(new(bounds.X, bounds.Y)) - new Vector2(hole.Margin);
        var b = Frame.ToLocal(new(bounds.Right, bounds.Top)) + new Vector2(hole.Margin);
        if (hole.Shape != HoleShape.Circle) return new(a.X, a.Y, b.X - a.X, b.Y - a.Y);
        // The circle goes round the whole frame.
        var radius = Vector2.Distance(a, b) / 2;
        // The distance between opposite corners is the diagonal: 60 by 80 with margins gives 100,
        // so the circle has radius 50 and its square box keeps the same centre.
        var middle = (a + b) / 2;
        return new(middle.X - radius, middle.Y - radius, 2 * radius, 2 * radius);
    }

    protected internal override bool Covers(Vector2 local)
    {
        if (!base.Covers(local)) return false;
        foreach (var hole in holes_)
        {
            var box = Place(hole);
            // Circles are tested by distance from the centre, the other shapes by their box.
            if (hole.Shape == HoleShape.Circle ? Vector2.Distance(local, box.Center) <= box.Width / 2 : box.Contains(local)) return false;
        }
        return true;
    }
}
