using SkiaSharp;

namespace Engine;

/// <summary>Takes pictures of whatever stands within its frame, also outside the screen, so that a view can show it in another place.</summary>
public sealed class Camera : Component
{
    private Renderer? renderer_;

    /// <summary>Pixels across the picture.</summary>
    public int Resolution { get; set; } = 512;
    /// <summary>The picture of what the camera sees; null until it was switched on, and after its release. Good until the next picture.</summary>
    public SKImage? Picture { get; private set; }

    /// <summary>The camera has another picture, or none any more.</summary>
    public event Action<SKImage?>? Pictured;

    protected internal override void OnAfterFrame()
    {
        var size = Frame.Size;
        if (size.X <= 0 || size.Y <= 0) return;
        renderer_ ??= new(Stage) { Eye = Frame, Backdrop = SKColors.Transparent };
        var (surface, changed) = renderer_.Draw(Resolution, Math.Max(1, (int)MathF.Round(Resolution * size.Y / size.X)));
        if (changed.Count > 0 || Picture == null) Change(surface.Snapshot());
    }

    private void Change(SKImage? picture)
    {
        var before = Picture;
        Picture = picture;
        Log.Tell(Pictured, picture);
        before?.Dispose();
    }

    /// <summary>Lets go of the picture and its memory.</summary>
    public void Release()
    {
        renderer_?.Dispose();
        renderer_ = null;
        if (Picture != null) Change(null);
    }

    protected internal override void OnDestroyed() => Release();
}
