/*
 * Draws an easing as a curve of short straight lines and lets a dot repeat the same motion.
 * OnFrame reports a change on every frame, and Draw reads the clock anew, so no progress is
 * stored.
 */
using SkiaSharp;

namespace Gallery;

/// <summary>The curve of an easing with a dot that runs along it.</summary>
internal sealed class EaseCurve : Graphic
{
    private const int Steps = 60;
    private static readonly SKColor line_ = new(0xE5, 0xBC, 0x87), dot_ = new(0xC4, 0x50, 0x1D);

    public Ease Ease { get; set; } = Ease.Linear;

    protected override void OnFrame() => Changed();

    protected override void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        // Turns a share of the time into a point. The margins are 12 at the sides and 28 above and
        // below, and Y is taken from the bottom because canvas coordinates grow downwards.
        SKPoint At(float t) => new(rect.Left + 12 + (rect.Width - 24) * t, rect.Bottom - 28 - (rect.Height - 56) * Ease.At(t));
        using var paint = new SKPaint
        {
            IsAntialias = true, Color = Faded(line_, opacity), Style = SKPaintStyle.Stroke, StrokeWidth = 6, StrokeCap = SKStrokeCap.Round,
        };
        for (var i = 0; i < Steps; i++) canvas.DrawLine(At(i / (float)Steps), At((i + 1) / (float)Steps), paint);
        paint.Style = SKPaintStyle.Fill;
        paint.Color = Faded(dot_, opacity);
        // The dot runs for 1.4 of every 2 seconds and rests at the end: .7 s gives .5, and 1.4 s
        // or more is clamped to 1.
        canvas.DrawCircle(At(Math.Clamp((float)Clock.RealTime % 2 / 1.4f, 0, 1)), 11, paint);
    }
}
