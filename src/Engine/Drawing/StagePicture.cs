using SkiaSharp;

namespace Engine;

public sealed partial class Stage
{
    private Renderer? renderer_;

    public Renderer Renderer => renderer_ ??= new Renderer(this);

    /// <summary>What the screen shows, as a PNG that many pixels wide.</summary>
    public byte[] Picture(int width = 640)
    {
        Layout.Rebuild();
        using var renderer = new Renderer(this) { Backdrop = Renderer.Backdrop };
        var (surface, _) = renderer.Draw(width, (int)MathF.Ceiling(width * ScreenSize.Y / ScreenSize.X - .01f));
        using var image = surface.Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 90);
        return data.ToArray();
    }
}
