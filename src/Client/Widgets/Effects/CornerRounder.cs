using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>Rounds the corners of pictures and whatever else has square ones.</summary>
public sealed class CornerRounder : SurfaceEffect
{
    private Vector4 radii_ = new(40);

    /// <summary>Upper left, upper right, lower right, lower left.</summary>
    public Vector4 Radii { get => radii_; set => Set(ref radii_, value); }
    public float Radius { get => radii_.X; set => Radii = new(value); }

    public void SetRadii(Vector4 radii) => Radii = radii;

    protected override void Cut(SKCanvas canvas, SKRect rect)
    {
        float Fit(float radius) => CornerRounderExtensions.NormalizeAngleToSize(radius, rect.Width, rect.Height);
        using var corners = Rounded(rect, new(Fit(radii_.X), Fit(radii_.Y), Fit(radii_.Z), Fit(radii_.W)));
        canvas.ClipRoundRect(corners, SKClipOperation.Intersect, true);
    }
}

public static class CornerRounderExtensions
{
    /// <summary>A radius as a rectangle can have it: whole units, and no more than half of a side.</summary>
    public static int NormalizeAngleToSize(float radius, float width, float height) =>
        radius <= 0 ? 0 : Math.Max(0, (int)(width / radius < 2 || height / radius < 2 ? Math.Min((int)(width / 2), (int)(height / 2)) : radius));
}
