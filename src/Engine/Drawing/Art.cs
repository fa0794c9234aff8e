using System.Collections.Concurrent;
using SkiaSharp;
using Svg.Skia;

namespace Engine;

/// <summary>
/// Pictures by resource path. Vector art is drawn once for every size it's needed in and kept.
/// </summary>
public static class Art
{
    private const long MostPixels = 48 << 20;
    private static readonly string[] bitmaps_ = [".png", ".jpg", ".webp"];

    private sealed record Source(SKPicture? Vector, SKImage? Bitmap, SKSize Size, bool IsGlyph = false);
    private sealed class Raster(SKImage image) { public readonly SKImage Image = image; public long Used; }

    private static readonly ConcurrentDictionary<string, Source?> sources_ = new();
    private static readonly Dictionary<(string Path, int Width, int Height), Raster> rasters_ = [];
    private static readonly Lock lock_ = new();
    private static long pixels_, clock_;

    private static Source? Find(string path) => sources_.GetOrAdd(path, static path =>
    {
        if (Resources.Find(path, ".svg") is { } svg)
        {
            var text = File.ReadAllText(svg);
            var picture = new SKSvg();
            if (picture.FromSvg(text) is { } vector) return new(vector, null, vector.CullRect.Size, text.Contains("currentColor", StringComparison.Ordinal));
            Log.Exception(new InvalidDataException($"The picture '{path}' can't be read"));
            return null;
        }
        foreach (var ending in bitmaps_)
            if (Resources.Find(path, ending) is { } file && SKImage.FromEncodedData(file) is { } bitmap)
                return new(null, bitmap, new(bitmap.Width, bitmap.Height));
        Log.Exception(new FileNotFoundException($"There is no picture '{path}'"));
        return null;
    });

    public static bool Exists(string path) => Resources.Exists(path, ".svg") || bitmaps_.Any(b => Resources.Exists(path, b));

    /// <summary>Its own size in canvas units; empty when there is no such picture.</summary>
    public static SKSize Size(string path) => Find(path)?.Size ?? SKSize.Empty;

    /// <summary>Whether it has one colour, which whoever shows it can choose.</summary>
    public static bool IsGlyph(string path) => Find(path)?.IsGlyph ?? false;

    /// <summary>The picture in at least that many pixels.</summary>
    public static SKImage? Image(string path, int width, int height)
    {
        if (width <= 0 || height <= 0 || Find(path) is not { } source) return null;
        if (source.Bitmap != null && source.Bitmap.Width <= width * 1.25f) return source.Bitmap;
        (width, height) = (Math.Min(width, 4096), Math.Min(height, 4096));
        lock (lock_)
        {
            var key = (path, width, height);
            if (!rasters_.TryGetValue(key, out var raster))
            {
                var image = Render(source, width, height);
                rasters_[key] = raster = new(image);
                pixels_ += (long)width * height;
                if (pixels_ > MostPixels) Shrink();
            }
            raster.Used = ++clock_;
            return raster.Image;
        }
    }

    private static SKImage Render(Source source, int width, int height)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        var canvas = surface.Canvas;
        canvas.Clear();
        if (source.Vector is { } vector)
        {
            canvas.Scale(width / source.Size.Width, height / source.Size.Height);
            canvas.Translate(-vector.CullRect.Left, -vector.CullRect.Top);
            canvas.DrawPicture(vector);
        }
        else canvas.DrawImage(source.Bitmap, SKRect.Create(width, height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        using var pixels = surface.PeekPixels();
        // Backdrops without holes are copied several times faster when that's known.
        return (long)width * height > 100_000 && IsOpaque(pixels) ? SKImage.FromPixelCopy(pixels.Info.WithAlphaType(SKAlphaType.Opaque), pixels.GetPixels(), pixels.RowBytes) : surface.Snapshot();
    }

    private static bool IsOpaque(SKPixmap pixels)
    {
        foreach (var pixel in pixels.GetPixelSpan<uint>())
            if (pixel >> 24 != 255) return false;
        return true;
    }

    // Pictures still on the screen are drawn anew when they're needed again; the garbage collector frees the images.
    private static void Shrink()
    {
        foreach (var (key, raster) in rasters_.OrderBy(r => r.Value.Used).ToArray())
        {
            if (pixels_ <= MostPixels / 2) return;
            rasters_.Remove(key);
            pixels_ -= (long)raster.Image.Width * raster.Image.Height;
        }
    }

    /// <summary>Forgets everything: the files changed, or memory is short.</summary>
    public static void Clear()
    {
        lock (lock_)
        {
            sources_.Clear();
            rasters_.Clear();
            pixels_ = 0;
        }
    }
}
