using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Something that draws itself in its object's frame.</summary>
public abstract class Graphic : Component
{
    private SKColor color_ = SKColors.White;
    private Material? material_;
    [Derived] internal int version_;
    [Derived] private readonly KeptPicture kept_ = new();
    [Derived] private GraphicMesh? mesh_;

    /// <summary>Tint, or the colour itself for shapes and text.</summary>
    public SKColor Color { get => color_; set { if (color_ != value) { color_ = value; Changed(); } } }

    /// <summary>Whether a press stops here instead of reaching what lies behind.</summary>
    public bool CatchesPointer { get; set; } = true;

    /// <summary>Paints in place of the graphic's own way; see <see cref="Materials"/>.</summary>
    public Material? Material
    {
        get => material_;
        set
        {
            if (material_ == value) return;
            // The new one may have changed less often; the sum must still differ from any before.
            version_ += material_?.Version ?? 0;
            material_ = value;
            Changed();
        }
    }

    internal int Version => version_ + (material_?.Version ?? 0);

    /// <summary>
    /// Draws into the rectangle, y downwards; the canvas already stands in the frame's place.
    /// The opacity is that of the groups around it.
    /// </summary>
    protected internal abstract void Draw(SKCanvas canvas, SKRect rect, float opacity);

    /// <summary>How far shadows and the like reach beyond the rectangle.</summary>
    protected internal virtual float Overflow => 0;

    /// <summary>How far anything reaches beyond the rectangle: <see cref="Overflow"/>, and what materials and effects add.</summary>
    internal float Reach => Overflow + (material_?.Get<float>("Radius") ?? 0) + (mesh_?.Reach ?? 0);

    /// <summary>Whether drawing costs so much that a picture of the result is worth keeping.</summary>
    protected internal virtual bool IsCostly => false;

    /// <summary>Whether drawing that many pixels is quicker than keeping and copying them, although the graphic is costly.</summary>
    internal virtual bool IsDrawnSooner(long pixels, float opacity) => false;

    /// <summary>Whether what was just drawn is out of focus, and will be sharp soon.</summary>
    internal virtual bool IsBlurred => false;

    /// <summary>Names the art it's about to draw, so that it can all be made at once.</summary>
    internal virtual void AddNeeds(float restScale, List<(string Path, int Width, int Height)> needs) { }

    /// <summary>Whether it goes on to the edges of a wide window when it reaches across the canvas.</summary>
    protected internal virtual bool FillsSides => false;

    /// <summary>The part of the rectangle behind which surely nothing can be seen.</summary>
    internal virtual SKRect Solid(SKRect rect) => SKRect.Empty;

    /// <summary>Whether a point of the frame, seen from its pivot, belongs to the graphic.</summary>
    protected internal virtual bool Covers(Vector2 local) => Frame.Box.Contains(local);

    /// <summary>To be called when the look changed, so that the next frame is drawn.</summary>
    protected internal void Changed()
    {
        version_++;
        if (IsRunning) Stage.Redraw();
    }

    protected internal override void OnEnabled() => Stage.Redraw();
    protected internal override void OnDisabled()
    {
        kept_.Forget();
        Stage.Redraw();
    }

    /// <summary>Whether it doesn't move, and may stand on whole pixels; set while it's drawn.</summary>
    internal bool IsStill { get; set; }
    /// <summary>Pixels that a unit takes when nothing is scaled; set while it's drawn.</summary>
    internal float RestScale { get; private set; } = 1;

    /// <summary>Whether the processor does all the work; set while it's drawn.</summary>
    private protected bool IsOnProcessor { get; private set; }

    /// <summary>Begins the picture that the processor keeps of this graphic; null when it needs no new one.</summary>
    internal Raster? Keep(in DrawItem item)
    {
        if (!IsCostly && !HasEffects) return null;
        (IsStill, RestScale, IsOnProcessor) = (item.IsStill, item.RestScale, true);
        return kept_.Begin(item, this);
    }

    internal void Paint(SKCanvas canvas, in DrawItem item, bool onProcessor)
    {
        (IsStill, RestScale, IsOnProcessor) = (item.IsStill, item.RestScale, onProcessor);
        var isCostly = IsCostly && (onProcessor || this is not Picture);
        var isKept = isCostly || HasEffects;
        if (isKept && kept_.Draw(canvas, item, this, onProcessor)) return;
        canvas.SetMatrix(isKept && onProcessor ? KeptPicture.PlaceFor(item, this) : item.Matrix);
        DrawWithEffects(canvas, item.Rect, item.Opacity);
    }

    internal bool HasEffects => mesh_ != null || material_ != null;

    internal void DrawWithEffects(SKCanvas canvas, SKRect rect, float opacity)
    {
        if (!HasEffects) Draw(canvas, rect, opacity);
        else (mesh_ ?? new GraphicMesh(this)).Draw(canvas, rect, opacity);
    }

    internal void DrawWhite(SKCanvas canvas, SKRect rect, float opacity)
    {
        var own = color_;
        color_ = SKColors.White;
        try { Draw(canvas, rect, opacity); }
        finally { color_ = own; }
    }

    /// <summary>Lets the effects on the same object change vertices and material before the graphic is painted.</summary>
    internal void UseEffects()
    {
        mesh_ ??= new GraphicMesh(this);
        Changed();
    }

    protected static byte Alpha(byte alpha, float opacity) => (byte)Math.Clamp(alpha * opacity + .5f, 0, 255);
    protected static SKColor Faded(SKColor color, float opacity) => opacity >= 1 ? color : color.WithAlpha(Alpha(color.Alpha, opacity));

    [ThreadStatic] private static SKPaint? brush_;

    /// <summary>A fresh paint that everyone shares, so that drawing leaves no garbage. Good until somebody else asks for it.</summary>
    protected static SKPaint Brush
    {
        get
        {
            brush_ ??= new SKPaint();
            brush_.Reset();
            brush_.IsAntialias = true;
            return brush_;
        }
    }
}
