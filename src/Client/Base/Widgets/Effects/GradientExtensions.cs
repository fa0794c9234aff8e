using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>How a colour is put over another.</summary>
public enum ColorBlendMode { Overlay, Multiply, Difference }

public static class ColorBlender
{
    /// <param name="c1">The colour underneath.</param>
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
    /// <summary>The difference of two colours, multiplied by the intensity, with the opacity of the first.</summary>
    public static SKColorF Difference(SKColorF c1, SKColorF c2, float intensity) =>
        new(Math.Abs(c1.Red - c2.Red) * intensity, Math.Abs(c1.Green - c2.Green) * intensity, Math.Abs(c1.Blue - c2.Blue) * intensity, c1.Alpha);

    public static SKColorF Lerp(SKColorF a, SKColorF b, float t)
    {
        t = Math.Clamp(t, 0, 1);
        return new(a.Red + (b.Red - a.Red) * t, a.Green + (b.Green - a.Green) * t, a.Blue + (b.Blue - a.Blue) * t, a.Alpha + (b.Alpha - a.Alpha) * t);
    }

    public static Vector2 Rotate(this Vector2 v, float degrees)
    {
        var (sin, cos) = MathF.SinCos(degrees * MathF.PI / 180);
        return new(v.X * cos - v.Y * sin, v.X * sin + v.Y * cos);
    }

    /// <summary>Where another line crosses a line, as a part of the way from its start to its end; -1 when the two are parallel.</summary>
    public static float CalculateIntersectionFactor(Vector3 lineStart, Vector3 lineEnd, Vector2 origin, Vector2 direction)
    {
        var (x, y) = (lineEnd.X - lineStart.X, lineEnd.Y - lineStart.Y);
        var across = x * direction.Y - y * direction.X;
        return Math.Abs(across) < 8 * float.Epsilon ? -1 : ((origin.X - lineStart.X) * direction.Y - (origin.Y - lineStart.Y) * direction.X) / across;
    }

    public static Vertex Lerp(Vertex vertex1, Vertex vertex2, float t)
    {
        t = Math.Clamp(t, 0, 1);
        Vector4 Between(Vector4 a, Vector4 b) => new(float.Lerp(a.X, b.X, t), float.Lerp(a.Y, b.Y, t), 0, 0);
        return new()
        {
            Position = Vector3.Lerp(vertex1.Position, vertex2.Position, t),
            Normal = Vector3.Lerp(vertex1.Normal, vertex2.Normal, t),
            Color = (SKColor)Lerp((SKColorF)vertex1.Color, vertex2.Color, t),
            Uv0 = Between(vertex1.Uv0, vertex2.Uv0), Uv1 = Between(vertex1.Uv1, vertex2.Uv1),
            Uv2 = Between(vertex1.Uv2, vertex2.Uv2), Uv3 = Between(vertex1.Uv3, vertex2.Uv3),
        };
    }

    public static float NormalizeAngle360(float angle) => angle < 0 ? angle % 360 + 360 : angle % 360;

    /// <summary>
    /// The points at which a gradient of this angle has its first and its last colour, so that it reaches from corner to corner. 0 runs from the bottom to
    /// the top, 90 from left to right.
    /// </summary>
    public static (Vector2 Start, Vector2 End) Axis(Box box, float angle)
    {
        var (sin, cos) = MathF.SinCos(angle * MathF.PI / 180);
        var direction = new Vector2(sin / box.Width, cos / box.Height);
        var half = direction * (Math.Abs(sin) + Math.Abs(cos)) / (2 * direction.LengthSquared());
        return (box.Center - half, box.Center + half);
    }
}
