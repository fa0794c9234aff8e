using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>Leaves a band along the inside of a graphic's rectangle and nothing within.</summary>
public sealed class RectOutline : SurfaceEffect
{
    private float width_ = 8;
    private Vector4 radii_ = new(24);

    public float OutlineWidth { get => width_; set => Set(ref width_, Math.Max(0, value)); }
    public float CornerRadius { get => radii_.X; set => CornerRadii = new(Math.Max(0, value)); }
    /// <summary>Upper left, upper right, lower right, lower left.</summary>
    public Vector4 CornerRadii { get => radii_; set => Set(ref radii_, value); }

    protected override void Cut(SKCanvas canvas, SKRect rect)
    {
        var radii = Vector4.Clamp(radii_, Vector4.Zero, new(Math.Min(rect.Width, rect.Height) / 2));
        using var outside = Rounded(rect, radii);
        canvas.ClipRoundRect(outside, SKClipOperation.Intersect, true);
        var hole = SKRect.Inflate(rect, -width_, -width_);
        if (hole.Width <= 0 || hole.Height <= 0) return;
        using var inside = Rounded(hole, Vector4.Max(radii - new Vector4(width_), Vector4.Zero));
        canvas.ClipRoundRect(inside, SKClipOperation.Difference, true);
    }
}
