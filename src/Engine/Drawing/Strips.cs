using SkiaSharp;

namespace Engine;

/// <summary>Large pictures are drawn in strips, by all processors at once.</summary>
internal static class Strips
{
    private const int Least = 150_000, Height = 48;

    private static readonly ParallelOptions all_ = new(), half_ = new() { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount / 2) };

    /// <summary>Whether this thread draws what nobody waits for: half of the processors are left to others.</summary>
    [field: ThreadStatic]
    public static bool LeaveRoom { get; set; }

    /// <summary>Whether a picture has enough pixels to be drawn faster in strips than by one processor.</summary>
    public static bool Pay(long pixels) => pixels >= Least;

    public static void Draw(SKPixmap pixels, SKRectI area, SKMatrix matrix, SKPicture calls)
    {
        var (info, start, row) = (pixels.Info, pixels.GetPixels(), pixels.RowBytes);
        // Edges are smoothed alike wherever the area begins.
        Parallel.For(area.Top / Height, (area.Bottom + Height - 1) / Height, LeaveRoom ? half_ : all_, i =>
        {
            using var surface = SKSurface.Create(info, start, row);
            surface.Canvas.ClipRect(new SKRect(area.Left, Math.Max(i * Height, area.Top), area.Right, Math.Min((i + 1) * Height, area.Bottom)));
            surface.Canvas.SetMatrix(matrix);
            surface.Canvas.DrawPicture(calls);
        });
    }

    /// <summary>Draws the calls on a transparent ground.</summary>
    public static SKSurface Draw(int width, int height, SKMatrix matrix, SKPicture calls)
    {
        var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        if (Pay((long)width * height))
        {
            using var pixels = surface.PeekPixels();
            Draw(pixels, SKRectI.Create(width, height), matrix, calls);
            return surface;
        }
        surface.Canvas.SetMatrix(matrix);
        surface.Canvas.DrawPicture(calls);
        return surface;
    }
}
