using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using SkiaSharp;
using Svg.Skia;

namespace Engine;

/// <summary>
/// Pictures by resource path. Vector art is drawn once for every size it's needed in and kept.
/// </summary>
public static class Art
{
    private const long MostIdlePixels = 16 << 20, Large = 600_000;
    private static readonly string[] bitmaps_ = [".png", ".jpg", ".webp"];

    private sealed record Source(SKPicture? Vector, SKImage? Bitmap, SKSize Size, bool IsGlyph = false, Exception? Fault = null);

    private static readonly ConcurrentDictionary<string, Lazy<Source>> sources_ = new();
    private static readonly ConcurrentDictionary<string, bool> missed_ = new();
    private static readonly ConcurrentDictionary<string, string> given_ = new();
    private static readonly RasterStore<(string Path, int Width, int Height)> rasters_ = new(MostIdlePixels);
    private static readonly ConcurrentQueue<(Raster Raster, Action? Drawn)> late_ = new();
    private static int drawsLate_;

    private static Source? Find(string path)
    {
        var source = sources_.GetOrAdd(path, static p => new(() => Load(p))).Value;
        if (source.Fault == null) return source;
        if (missed_.TryAdd(path, true)) Log.Exception(source.Fault);
        return null;
    }

    private static Source Load(string path)
    {
        // This may run in the background, where nobody catches anything.
        try { return Read(path); }
        catch (Exception exception) { return new(null, null, default, Fault: exception); }
    }

    private static Source Read(string path)
    {
        if (Vector(path) is { } svg)
        {
            var picture = new SKSvg();
            if (picture.FromSvg(svg) is { } vector) return new(vector, null, vector.CullRect.Size, svg.Contains("currentColor", StringComparison.Ordinal));
            return new(null, null, default, Fault: new InvalidDataException($"The picture '{path}' can't be read"));
        }
        foreach (var ending in bitmaps_)
            if (Resources.Find(path, ending) is { } file && SKImage.FromEncodedData(file) is { } bitmap)
                return new(null, bitmap, new(bitmap.Width, bitmap.Height));
        return new(null, null, default, Fault: new FileNotFoundException($"There is no picture '{path}'"));
    }

    private static string? Vector(string path) =>
        given_.TryGetValue(path, out var svg) ? svg : Resources.Find(path, ".svg") is { } file ? File.ReadAllText(file) : null;

    /// <summary>Registers a path for vector art that lies in no folder.</summary>
    public static void Give(string path, string svg) => given_[path] = svg;
    /// <summary>The vector art that was given for a path; null for what lies in a folder.</summary>
    public static string? Given(string path) => given_.GetValueOrDefault(path);

    private static readonly ConditionalWeakTable<SKImage, string> paths_ = [];

    /// <summary>Notes that an image is this vector art: who shows it draws the art in just the size it needs.</summary>
    internal static void Know(SKImage image, string path) => paths_.AddOrUpdate(image, path);

    internal static string PathOf(SKImage? image) => image != null && paths_.TryGetValue(image, out var path) ? path : "";

    /// <summary>Reads a picture in the background, so that it's there when it's drawn.</summary>
    public static void Prepare(string path)
    {
        if (path.Length == 0 || sources_.ContainsKey(path)) return;
        var source = new Lazy<Source>(() => Load(path));
        if (sources_.TryAdd(path, source)) ThreadPool.QueueUserWorkItem(static s => _ = s.Value, source, false);
    }

    public static bool Exists(string path) => Resources.Exists(path, ".svg") || bitmaps_.Any(b => Resources.Exists(path, b));

    /// <summary>A picture's own size in canvas units; empty when there is none.</summary>
    public static SKSize Size(string path) => Find(path)?.Size ?? SKSize.Empty;

    /// <summary>Whether a picture has one colour, which whoever shows it can choose.</summary>
    public static bool IsGlyph(string path) => Find(path)?.IsGlyph ?? false;

    /// <summary>The picture in that many pixels, which the caller may keep. A small bitmap isn't enlarged.</summary>
    public static SKImage? Image(string path, int width, int height)
    {
        var raster = Find(path, width, height, out var image);
        if (raster == null) return image;
        raster.IsLent = true;
        return raster.Image;
    }

    /// <summary>The picture in that many pixels, good until the frame ends.</summary>
    internal static SKImage? Borrow(string path, int width, int height) => Find(path, width, height, out var image)?.Image ?? image;

    /// <summary>The picture in that many pixels, good for as long as it's held.</summary>
    internal static SKImage? Hold(ref Raster? held, string path, int width, int height)
    {
        var raster = Find(path, width, height, out var image);
        rasters_.Hold(ref held, raster);
        return raster?.Image ?? image;
    }

    /// <summary>Whether large pictures are shown out of focus at first, so that a window needn't wait until they are drawn.</summary>
    public static bool CanBlur { get; set; }

    /// <summary>How many times smaller a large picture is drawn at first, to be shown out of focus.</summary>
    internal const int Blurred = 8;

    /// <summary>Whether a picture isn't drawn yet, and is so large that everybody would wait for it.</summary>
    internal static bool IsLate(string path, int width, int height) =>
        CanBlur && (long)width * height >= Large && Find(path) is { Vector: not null } source && !Find(path, source, width, height).IsDrawn;

    /// <summary>Draws a picture in the background, and tells when it's there.</summary>
    internal static void DrawSoon(string path, int width, int height, Action drawn)
    {
        if (Find(path) is not { } source) return;
        late_.Enqueue((Find(path, source, width, height), drawn));
    }

    /// <summary>Begins to draw what was put off while a frame was painted.</summary>
    internal static void DrawLate()
    {
        if (!late_.IsEmpty && Interlocked.Exchange(ref drawsLate_, 1) == 0) ThreadPool.QueueUserWorkItem(static _ => DrawAllLate());
    }

    /// <summary>Draws what was put off, one after the other, with processors to spare: frames go on meanwhile.</summary>
    private static void DrawAllLate()
    {
        Strips.LeaveRoom = true;
        while (late_.TryDequeue(out var next))
        {
            try { _ = next.Raster.Image; }
            // Whoever shows the picture meets the same failure.
            catch { }
            next.Drawn?.Invoke();
        }
        Strips.LeaveRoom = false;
        Interlocked.Exchange(ref drawsLate_, 0);
        // One may have come in between.
        DrawLate();
    }

    internal static void Release(ref Raster? held) => rasters_.Hold(ref held, null);

    /// <param name="image">The image itself of a picture that is used as it is: then there is no raster.</param>
    private static Raster? Find(string path, int width, int height, out SKImage? image)
    {
        image = null;
        if (width <= 0 || height <= 0 || Find(path) is not { } source) return null;
        if (source.Bitmap == null || source.Bitmap.Width > width * 1.25f) return Find(path, source, width, height);
        image = source.Bitmap;
        return null;
    }

    private static Raster Find(string path, Source source, int width, int height)
    {
        (width, height) = (Math.Min(width, 4096), Math.Min(height, 4096));
        return rasters_.TryGet((path, width, height), out var raster) ? raster : Add(path, source, width, height);
    }

    private static Raster Add(string path, Source source, int width, int height) =>
        rasters_.Get((path, width, height), width, height, () => Render(source, width, height));

    /// <summary>The vector art on the screen, and in how many pixels each is kept.</summary>
    public static IReadOnlyList<(string Path, int Width, int Height)> Shown => rasters_.Held;

    /// <summary>Draws several pictures at once, on all processors, for a screen that opens.</summary>
    internal static void Draw(List<(string Path, int Width, int Height)> pictures)
    {
        HashSet<Raster>? wanted = null;
        foreach (var (path, width, height) in pictures)
        {
            var share = IsLate(path, width, height) ? Blurred : 1;
            if (width >= share && height >= share && Find(path) is { Vector: not null } source
                && Find(path, source, width / share, height / share) is { IsDrawn: false } raster)
                (wanted ??= []).Add(raster);
        }
        if (wanted?.Count > 1) Raster.Draw(wanted);
    }

    /// <summary>Draws pictures in the background that are about to come into sight.</summary>
    internal static void DrawSoon(List<(string Path, int Width, int Height)> pictures)
    {
        foreach (var (path, width, height) in pictures)
        {
            if (width <= 0 || height <= 0 || Find(path) is not { Vector: not null } source || rasters_.TryGet((path, width, height), out _)) continue;
            late_.Enqueue((Find(path, source, width, height), null));
        }
    }

    /// <summary>Whether a picture can be measured without waiting.</summary>
    internal static bool IsRead(string path) => sources_.TryGetValue(path, out var source) && source.IsValueCreated;

    private static SKImage Render(Source source, int width, int height)
    {
        using var surface = source.Vector is { } vector
            ? Strips.Draw(width, height,
                SKMatrix.CreateTranslation(-vector.CullRect.Left, -vector.CullRect.Top)
                    .PostConcat(SKMatrix.CreateScale(width / source.Size.Width, height / source.Size.Height)),
                vector)
            : SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        if (source.Bitmap != null)
        {
            surface.Canvas.Clear();
            surface.Canvas.DrawImage(source.Bitmap, SKRect.Create(width, height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        }
        using var pixels = surface.PeekPixels();
        // Backdrops without holes are copied several times faster when that's known.
        return (long)width * height > 100_000 && IsOpaque(pixels)
            ? SKImage.FromPixelCopy(pixels.Info.WithAlphaType(SKAlphaType.Opaque), pixels.GetPixels(), pixels.RowBytes)
            : surface.Snapshot();
    }

    private static bool IsOpaque(SKPixmap pixels)
    {
        foreach (var pixel in pixels.GetPixelSpan<uint>())
            if (pixel >> 24 != 255) return false;
        return true;
    }

    /// <summary>Frees memory once a frame is painted. The art that this frame needed stays.</summary>
    internal static void EndFrame()
    {
        rasters_.EndFrame();
        KeptPicture.EndFrame();
        DrawLate();
    }

    /// <summary>Gives back the memory of all that nobody shows.</summary>
    internal static void DropIdle()
    {
        rasters_.DropIdle();
        KeptPicture.DropIdle();
    }

    /// <summary>Forgets all pictures that come from files, after the files have changed.</summary>
    public static void Clear()
    {
        foreach (var path in sources_.Keys)
            if (!given_.ContainsKey(path)) sources_.TryRemove(path, out _);
        missed_.Clear();
        rasters_.Clear();
        KeptPicture.Clear();
    }
}
