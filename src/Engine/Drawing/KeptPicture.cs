using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using SkiaSharp;

namespace Engine;

/// <summary>
/// A graphic drawn once and kept. On the processor it's kept as pixels: copying them is many times cheaper than gradients
/// and shadows. Graphics that look alike share them, and find them again after they were hidden. A graphics card gets the
/// recorded calls.
/// </summary>
internal sealed class KeptPicture
{
    private const int MostPixels = 4 << 20, MostIdlePixels = 4 << 20;
    private static readonly RasterStore<Look> rasters_ = new(MostIdlePixels);
    private static readonly SKSamplingOptions smooth_ = new(SKFilterMode.Linear), exact_ = new(SKFilterMode.Nearest);
    [ThreadStatic] private static SKPaint? paint_;

    private Raster? raster_;
    private SKPicture? calls_;
    private (int Version, SKRect Rect, float Scale) look_, seen_;
    /// <summary>How much smaller the pixels are than those of the window.</summary>
    private int shrunk_ = 1;

    /// <summary>Draws the kept picture; false when the graphic should draw itself this time.</summary>
    public bool Draw(SKCanvas canvas, in DrawItem item, Graphic graphic, bool asPixels)
    {
        if (!asPixels) return DrawCalls(canvas, item, graphic);
        if (!IsNearRest(item)) return false;
        var (scale, matrix) = (item.RestScale, item.Matrix);
        var area = item.Rect;
        area.Inflate(graphic.Reach, graphic.Reach);
        var look = (item.Version, item.Rect, scale);
        if (raster_ == null || look_ != look)
        {
            // What looks different every time isn't worth a picture.
            var settled = seen_ == default || seen_ == look;
            seen_ = look;
            if (!settled || !Make(graphic, item.Rect, area, scale, item.Opacity)) return false;
            (look_, seen_) = (look, look);
        }
        if (raster_!.Image is not { } image) return false;
        paint_ ??= new SKPaint();
        paint_.Color = SKColors.White.WithAlpha((byte)Math.Clamp(255 * item.Opacity + .5f, 0, 255));
        if (shrunk_ == 1 && StandsOnPixels(item))
        {
            canvas.ResetMatrix();
            canvas.DrawImage(image, MathF.Round(matrix.TransX + area.Left * scale), MathF.Round(matrix.TransY + area.Top * scale), exact_, paint_);
            return true;
        }
        canvas.SetMatrix(matrix);
        canvas.DrawImage(image, SKRect.Create(area.Left, area.Top, image.Width * shrunk_ / scale, image.Height * shrunk_ / scale), smooth_, paint_);
        return true;
    }

    /// <summary>Whether the size is near that at rest: much larger or smaller, its pixels would look poor.</summary>
    private static bool IsNearRest(in DrawItem item) => item.Size is var size && size <= 1.25f && size >= (item.IsStill ? DrawItem.Small : DrawItem.Tiny);

    /// <summary>The picture that <see cref="Draw"/> will need, which any thread may draw; null when there is nothing to do.</summary>
    public Raster? Begin(in DrawItem item, Graphic graphic)
    {
        var look = (item.Version, item.Rect, item.RestScale);
        if (raster_ != null && look_ == look || seen_ != default && seen_ != look || !IsNearRest(item)) return null;
        var area = item.Rect;
        area.Inflate(graphic.Reach, graphic.Reach);
        if (!Make(graphic, item.Rect, area, item.RestScale, item.Opacity)) return null;
        (look_, seen_) = (look, look);
        return raster_ is { IsDrawn: false } ? raster_ : null;
    }

    private static bool StandsOnPixels(in DrawItem item) => item.IsStill && item.Matrix is { SkewX: 0, SkewY: 0 } matrix && matrix.ScaleX == matrix.ScaleY
        && Math.Abs(matrix.ScaleX - item.RestScale) < 1e-4f * item.RestScale;

    /// <summary>
    /// Where to draw a graphic that isn't kept yet: exactly where its kept pixels will stand, for later a part of it may be painted from them.
    /// </summary>
    public static SKMatrix PlaceFor(in DrawItem item, Graphic graphic)
    {
        var matrix = item.Matrix;
        if (!StandsOnPixels(item)) return matrix;
        var (left, top) = ((item.Rect.Left - graphic.Reach) * item.RestScale, (item.Rect.Top - graphic.Reach) * item.RestScale);
        (matrix.TransX, matrix.TransY) = (MathF.Round(matrix.TransX + left) - left, MathF.Round(matrix.TransY + top) - top);
        return matrix;
    }

    private bool DrawCalls(SKCanvas canvas, in DrawItem item, Graphic graphic)
    {
        if (item.Opacity < 1) return false;
        var look = (item.Version, item.Rect, item.RestScale);
        if (calls_ == null || look_ != look)
        {
            var settled = seen_ == default || seen_ == look;
            seen_ = look;
            if (!settled) return false;
            using var recorder = new SKPictureRecorder();
            var recorded = recorder.BeginRecording(new SKRect(-1e5f, -1e5f, 1e5f, 1e5f));
            // Pictures inside choose their size by the scale, and where whole pixels are isn't known yet.
            recorded.Scale(item.RestScale);
            graphic.IsStill = false;
            graphic.DrawWithEffects(recorded, item.Rect, 1);
            Forget();
            calls_ = recorder.EndRecording();
            (look_, seen_) = (look, look);
        }
        canvas.SetMatrix(item.Matrix);
        canvas.Scale(1 / item.RestScale);
        canvas.DrawPicture(calls_);
        return true;
    }

    private bool Make(Graphic graphic, SKRect rect, SKRect area, float scale, float opacity)
    {
        Forget();
        var (width, height) = ((int)MathF.Ceiling(area.Width * scale) + 1, (int)MathF.Ceiling(area.Height * scale) + 1);
        if (width <= 1 || height <= 1 || (long)width * height > MostPixels || !graphic.HasEffects && graphic.IsDrawnSooner((long)width * height, opacity))
            return false;
        shrunk_ = 1;
        // Effects look at more than the graphic.
        var shared = graphic.HasEffects ? null : new Look(graphic, rect, scale);
        if (shared == null || !rasters_.TryGet(shared, out var raster))
        {
            using var recorder = new SKPictureRecorder();
            var recorded = recorder.BeginRecording(SKRect.Create(width, height));
            recorded.SetMatrix(new SKMatrix(scale, 0, -area.Left * scale, 0, scale, -area.Top * scale, 0, 0, 1));
            graphic.DrawWithEffects(recorded, rect, 1);
            var calls = recorder.EndRecording();
            // Soon it's drawn again; until then nobody else shall find it.
            if (graphic.IsBlurred) (shared, shrunk_) = (null, Art.Blurred);
            var (across, along, size) = ((width + shrunk_ - 1) / shrunk_, (height + shrunk_ - 1) / shrunk_, 1f / shrunk_);
            raster = shared == null
                ? new(across, along, () => Render(calls, across, along, size)) { IsLoose = true }
                : rasters_.Get(shared, across, along, () => Render(calls, across, along, size));
        }
        rasters_.Hold(ref raster_, raster);
        return true;
    }

    private static SKImage Render(SKPicture calls, int width, int height, float scale)
    {
        using (calls)
        using (var surface = Strips.Draw(width, height, SKMatrix.CreateScale(scale, scale), calls)) return surface.Snapshot();
    }

    public void Forget()
    {
        rasters_.Hold(ref raster_, null);
        calls_?.Dispose();
        calls_ = null;
        seen_ = default;
    }

    public static void EndFrame() => rasters_.EndFrame();
    public static void DropIdle() => rasters_.DropIdle();
    public static void Clear() => rasters_.Clear();

    /// <summary>All that decides how a graphic looks, whichever it is.</summary>
    private sealed class Look(Graphic graphic, SKRect rect, float scale) : IEquatable<Look>
    {
        private static readonly ConcurrentDictionary<Type, FieldInfo[]> fields_ = new();
        private readonly Type type_ = graphic.GetType();
        private readonly (SKRect, SKRect, float, bool) place_ = (rect, graphic.Frame.DrawRect, scale, graphic.Frame.IsMirrored);
        private readonly object?[] values_ = Array.ConvertAll(FieldsOf(graphic.GetType()), f => f.GetValue(graphic));

        private static FieldInfo[] FieldsOf(Type type) => fields_.GetOrAdd(type, static t =>
        {
            var all = new List<FieldInfo>();
            for (var level = t; level != null && level != typeof(Component); level = level.BaseType)
                all.AddRange(level.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                    .Where(f => f.GetCustomAttribute<DerivedAttribute>() == null && !typeof(Delegate).IsAssignableFrom(f.FieldType)));
            return [.. all];
        });

        private static IEqualityComparer Items => StructuralComparisons.StructuralEqualityComparer;
        public bool Equals(Look? other) => other != null && type_ == other.type_ && place_ == other.place_ && Items.Equals(values_, other.values_);
        public override bool Equals(object? other) => Equals(other as Look);
        public override int GetHashCode() => HashCode.Combine(type_, place_, Items.GetHashCode(values_));
    }
}

/// <summary>A field of a graphic that follows from others: it doesn't decide how the graphic looks.</summary>
[AttributeUsage(AttributeTargets.Field)]
internal sealed class DerivedAttribute : Attribute;
