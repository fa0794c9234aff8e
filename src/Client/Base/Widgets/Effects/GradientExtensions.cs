using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>How a colour is put over another.</summary>
public enum ColorBlendMode { Overlay, Multiply, Difference }

public static class ColorBlender
{
    /// <param name="c1">Underneath.</param>
    /// <param name="intensity">How much of the change is made, 0 to 1.</param>
    public static SKColorF Blend(ColorBlendMode mode, SKColorF c1, SKColorF c2, float intensity) => mode switch
    {
        ColorBlendMode.Overlay => GradientExtensions.Overlay(c1, c2, intensity),
        ColorBlendMode.Difference => GradientExtensions.Difference(c1, c2, intensity),
        _ => GradientExtensions.Multiply(c1, c2, intensity),
    };
}

public static class GradientExtensions
{
    public static SKColorF Overlay(SKColorF c1, SKColorF c2, float intensity) => Lerp(c1, c2, intensity);
    public static SKColorF Multiply(SKColorF c1, SKColorF c2, float intensity) =>
        Lerp(c1, new(c1.Red * c2.Red, c1.Green * c2.Green, c1.Blue * c2.Blue, c1.Alpha * c2.Alpha), intensity);
    /// <summary>An intensity above 1 strengthens it.</summary>
    public static SKColorF Difference(SKColorF c1, SKColorF c2, float intensity) =>
        new(Math.Abs(c1.Red - c2.Red) * intensity, Math.Abs(c1.Green - c2.Green) * intensity, Math.Abs(c1.Blue - c2.Blue) * intensity, c1.Alpha);

    public static SKColorF Lerp(SKColorF a, SKColorF b, float t)
    {
        t = Math.Clamp(t, 0, 1);
        return new(a.Red + (b.Red - a.Red) * t, a.Green + (b.Green - a.Green) * t, a.Blue + (b.Blue - a.Blue) * t, a.Alpha + (b.Alpha - a.Alpha) * t);
    }

    public static float NormalizeAngle360(float angle) => angle < 0 ? angle % 360 + 360 : angle % 360;

    /// <summary>
    /// Where a gradient of that angle has its first and last colour: on the lines through the corner that it points away from and the one opposite.
    /// 0 runs from the bottom to the top, 90 from left to right.
    /// </summary>
    public static (Vector2 Start, Vector2 End) Axis(Box box, float angle)
    {
        var (sin, cos) = MathF.SinCos(angle * MathF.PI / 180);
        var direction = new Vector2(sin / box.Width, cos / box.Height);
        var half = direction * (Math.Abs(sin) + Math.Abs(cos)) / (2 * direction.LengthSquared());
        return (box.Center - half, box.Center + half);
    }
}
