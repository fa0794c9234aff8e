using SkiaSharp;

namespace Engine;

/// <summary>
/// What lies behind a shower of confetti. The shower covers much of the picture and changes with every frame: with this at
/// hand, the processor has only to copy it and to draw the bits of paper.
/// </summary>
internal sealed class Scenery
{
    // A camera's picture has holes, which are copied too.
    private static readonly SKPaint copy_ = new() { BlendMode = SKBlendMode.Src };

    private SKBitmap? pixels_;
    private SKSurface? surface_;
    private Graphic? below_, above_;

    /// <summary>Where the scenery differs from the last picture.</summary>
    public Damage Changed { get; } = new();
    public bool IsKept => pixels_ != null;
    public SKCanvas Canvas => surface_!.Canvas;

    /// <param name="items">All that is visible.</param>
    /// <param name="shower">The first shower among them.</param>
    /// <param name="whole">The picture.</param>
    public void Begin(List<DrawItem> items, int shower, SKRectI whole)
    {
        var below = shower == 0 ? -1 : items.FindLastIndex(shower - 1, static item => item.Graphic is not ParticleEmitter);
        var above = items.FindIndex(shower, static item => item.Graphic is not ParticleEmitter);
        var (lower, upper) = (below < 0 ? null : items[below].Graphic, above < 0 ? null : items[above].Graphic);
        // With the same neighbour on one side, nothing that looks as before has changed sides.
        var isSame = pixels_ != null && pixels_.Width == whole.Width && pixels_.Height == whole.Height && (lower == below_ || upper == above_);
        (below_, above_) = (lower, upper);
        if (isSame) return;
        Forget();
        (below_, above_) = (lower, upper);
        pixels_ = new(new SKImageInfo(whole.Width, whole.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        surface_ = SKSurface.Create(pixels_.Info, pixels_.GetPixels(), pixels_.RowBytes);
        Changed.Add(whole, whole);
    }

    public void CopyTo(SKCanvas canvas, SKRectI area)
    {
        using var pixels = pixels_!.PeekPixels();
        using var image = SKImage.FromPixels(pixels);
        canvas.ResetMatrix();
        canvas.Save();
        canvas.ClipRect(area);
        canvas.DrawImage(image, 0, 0, new SKSamplingOptions(SKFilterMode.Nearest), copy_);
        canvas.Restore();
    }

    public void Forget()
    {
        surface_?.Dispose();
        pixels_?.Dispose();
        (surface_, pixels_, below_, above_) = (null, null, null, null);
    }
}
