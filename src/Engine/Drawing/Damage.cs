/*
 * Gathers areas in whole pixels, which a caller reads from Areas and empties with Clear. Add
 * widens a rectangle, cuts it to the picture and merges it with stored ones as long as the joint
 * box is no larger than both together. Once the list outgrows its limit, JoinNearest merges the
 * pair that adds the fewest pixels.
 */
using SkiaSharp;

namespace Engine;

/// <summary>The parts of a picture to paint again: a few rectangles, joined where that costs little.</summary>
internal sealed class Damage
{
    private const int Most = 12;
    private readonly List<SKRectI> areas_ = [];

    public List<SKRectI> Areas => areas_;

    public void Clear() => areas_.Clear();

    public void Add(SKRect pixels, SKRectI picture)
    {
        if (pixels.IsEmpty) return;
        // A pixel more on each side: edges are smoothed.
        var area = new SKRectI((int)MathF.Floor(pixels.Left) - 1, (int)MathF.Floor(pixels.Top) - 1, (int)MathF.Ceiling(pixels.Right) + 1,
            (int)MathF.Ceiling(pixels.Bottom) + 1);
        area = new(Math.Max(area.Left, picture.Left), Math.Max(area.Top, picture.Top), Math.Min(area.Right, picture.Right),
            Math.Min(area.Bottom, picture.Bottom));
        if (area.Width <= 0 || area.Height <= 0) return;
        for (var i = 0; i < areas_.Count; i++)
        {
            var joined = Join(area, areas_[i]);
            // Two 10 by 10 squares side by side join, 200 pixels against 200; corner to corner
            // their box takes 400, so they stay apart.
            if (Size(joined) > Size(area) + Size(areas_[i])) continue;
            areas_.RemoveAt(i);
            area = joined;
            // The grown area may now suit ones already passed, so the search starts again at 0.
            i = -1;
        }
        areas_.Add(area);
        if (areas_.Count > Most) JoinNearest();
    }

    private void JoinNearest()
    {
        var (best, first, second) = (long.MaxValue, 0, 1);
        for (var i = 0; i < areas_.Count; i++)
            for (var j = i + 1; j < areas_.Count; j++)
            {
                var more = Size(Join(areas_[i], areas_[j])) - Size(areas_[i]) - Size(areas_[j]);
                if (more < best) (best, first, second) = (more, i, j);
            }
        areas_[first] = Join(areas_[first], areas_[second]);
        areas_.RemoveAt(second);
    }

    /// <summary>
    /// Widened before multiplying, as the product may not fit an int.
    /// </summary>
    private static long Size(SKRectI area) => (long)area.Width * area.Height;
    private static SKRectI Join(SKRectI a, SKRectI b) =>
        new(Math.Min(a.Left, b.Left), Math.Min(a.Top, b.Top), Math.Max(a.Right, b.Right), Math.Max(a.Bottom, b.Bottom));
}
