using SkiaSharp;

namespace Engine;

public sealed partial class Stage
{
    private Renderer? renderer_;

    public Renderer Renderer => renderer_ ??= new Renderer(this);

    /// <summary>
    /// Makes an image of one part alone, on a transparent ground, or of all that the screen shows. A blur, in canvas units, puts it out of focus.
    /// </summary>
    public SKImage Capture(int width, SceneObject? part = null, float blur = 0)
    {
        Layout.Rebuild();
        SKImage sharp;
        if (part != null) sharp = Renderer.Capture(part, width);
        else
        {
            using var renderer = new Renderer(this) { Backdrop = Renderer.Backdrop };
            sharp = renderer.Draw(width, (int)MathF.Ceiling(width * ScreenRatio - .01f)).Surface.Snapshot();
        }
        if (blur <= 0) return sharp;
        using (sharp)
        {
            var sigma = blur / 2 * width / (part?.Frame.WorldBounds.Width ?? ScreenSize.X + 2 * SideWidth);
            using var surface = SKSurface.Create(new SKImageInfo(sharp.Width, sharp.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
            using var filter = SKImageFilter.CreateBlur(sigma, sigma, SKShaderTileMode.Clamp);
            using var paint = new SKPaint { ImageFilter = filter };
            surface.Canvas.DrawImage(sharp, 0, 0, new SKSamplingOptions(SKFilterMode.Nearest), paint);
            return surface.Snapshot();
        }
    }

    /// <summary>What the screen shows, as a PNG that many pixels wide.</summary>
    public byte[] Picture(int width = 640)
    {
        using var image = Capture(width);
        using var data = image.Encode(SKEncodedImageFormat.Png, 90);
        return data.ToArray();
    }
}
