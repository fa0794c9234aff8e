using System.Numerics;

namespace Engine;

/// <summary>Ways between a start and an end that aren't straight.</summary>
internal static class MotionShapes
{
    /// <summary>A blow and the swings after it, ever weaker: 0 at both ends, at most 1.</summary>
    /// <param name="elasticity">How far it swings back to the other side: 0 not at all, 1 as far as forth.</param>
    public static float Punch(float way, int swings, float elasticity)
    {
        if (way is <= 0 or >= 1) return 0;
        // The n turning points lie evenly in time, and the last is home.
        var count = Math.Max(2, swings);
        var step = (int)(way * count);
        var within = Engine.Ease.InOutSine.At(way * count - step);
        return Tween.Mix(Peak(step - 1), Peak(step), within);

        float Peak(int i) => i < 0 || i >= count - 1 ? 0 : (1 - (float)i / count) * (i % 2 == 0 ? 1 : -elasticity);
    }

    /// <summary>Jumps about, ever weaker; each part of the result is at most 1.</summary>
    public static Vector2 Shake(float way, int jumps)
    {
        if (way is <= 0 or >= 1) return default;
        var count = Math.Max(2, jumps);
        var step = (int)(way * count);
        return Vector2.Lerp(Point(step - 1), Point(step), way * count - step);

        Vector2 Point(int i)
        {
            if (i < 0 || i >= count - 1) return default;
            // Roughly opposite to the one before, or it would drift rather than shake.
            var angle = i * MathF.PI + ((uint)HashCode.Combine(i) / (float)uint.MaxValue - .5f) * MathF.PI;
            return new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * (1 - (float)i / count);
        }
    }

    /// <summary>Hops in even arcs.</summary>
    public static Vector2 Jump(Vector2 from, Vector2 to, float height, int hops, float way)
    {
        var hop = way * Math.Max(1, hops) % 1;
        return way == 1 ? to : from + (to - from) * way + new Vector2(0, height * 4 * hop * (1 - hop));
    }

    /// <summary>The way through all points at an even speed, as a smooth curve or in straight lines.</summary>
    public static Func<float, Vector2> Through(Vector2[] points, bool curved)
    {
        const int steps = 16;
        var marks = new Vector2[(points.Length - 1) * steps + 1];
        var lengths = new float[marks.Length];
        for (var i = 0; i < marks.Length; i++)
        {
            var part = Math.Min(i / steps, points.Length - 2);
            var t = (float)i / steps - part;
            var (b, c) = (points[part], points[part + 1]);
            var (a, d) = (part > 0 ? points[part - 1] : b * 2 - c, part + 2 < points.Length ? points[part + 2] : c * 2 - b);
            marks[i] = curved ? .5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t) : b + (c - b) * t;
            if (i > 0) lengths[i] = lengths[i - 1] + Vector2.Distance(marks[i - 1], marks[i]);
        }
        return way =>
        {
            if (way >= 1 || lengths[^1] == 0) return points[^1];
            var length = Math.Max(0, way) * lengths[^1];
            var found = Array.BinarySearch(lengths, length);
            if (found >= 0) return marks[found];
            var next = ~found;
            return Vector2.Lerp(marks[next - 1], marks[next], (length - lengths[next - 1]) / (lengths[next] - lengths[next - 1]));
        };
    }
}
