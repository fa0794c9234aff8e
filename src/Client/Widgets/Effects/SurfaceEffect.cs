using SkiaSharp;

namespace Duzu;

/// <summary>
/// Corners, outlines and gradients for any graphic, whatever it draws. Those on one object work together:
/// what the outlines leave of it is drawn, in the colours of the gradient.
/// </summary>
public abstract class SurfaceEffect : GraphicEffect, IMaterialEffect
{
    private static readonly Material material_ = new("Materials/UI_Gradient LUT", Paint);

    public Material? ChangeMaterial(Material? material) => IsRunning ? material_ : material;

    /// <summary>Takes the room away from the canvas that the graphic must not fill.</summary>
    protected virtual void Cut(SKCanvas canvas, SKRect rect) { }

    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Refresh();
    }

    private static void Paint(MaterialPainting painting)
    {
        var canvas = painting.Canvas;
        var saved = canvas.Save();
        UIGradientLut? gradient = null;
        foreach (var component in painting.Graphic.Object.Components)
        {
            if (component is not SurfaceEffect { IsRunning: true } effect) continue;
            effect.Cut(canvas, painting.Rect);
            gradient = effect as UIGradientLut ?? gradient;
        }
        if (gradient != null) gradient.Draw(painting);
        else painting.DrawPlain();
        canvas.RestoreToCount(saved);
    }

    /// <summary>A rectangle with radii for its upper left, upper right, lower right and lower left corner.</summary>
    protected static SKRoundRect Rounded(SKRect rect, System.Numerics.Vector4 radii)
    {
        var result = new SKRoundRect();
        result.SetRectRadii(rect, [new(radii.X, radii.X), new(radii.Y, radii.Y), new(radii.Z, radii.Z), new(radii.W, radii.W)]);
        return result;
    }
}
