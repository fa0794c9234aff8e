using SkiaSharp;

namespace Duzu;

/// <summary>
/// Fades from one scene to the next: the last picture of the old one turns dark, then gives way. It's no tween, since a game that begins ends all tweens.
/// </summary>
internal sealed class SceneFade : Component
{
    private const float Length = .25f, LongestStep = 1 / 30f;
    /// <summary>Seconds after which the picture goes in any case, should the next scene not come.</summary>
    private const float LongestHold = 1;

    private static readonly SKColor dusk_ = new(0x2E, 0x0F, 0x2A);

    private Picture picture_ = null!;
    private float left_ = LongestHold + Length;

    /// <summary>Keeps the picture in sight until <see cref="Begin"/>; null when nothing has been drawn.</summary>
    public static SceneFade? Hold(Stage stage)
    {
        if (stage.Renderer.LastPicture is not { } image) return null;
        var item = SceneObject.Detached("SceneFade");
        item.MoveTo(stage.Scenes.Permanent);
        item.Frame.Stretch();
        item.AddComponent<WideArea>();
        var canvas = item.AddComponent<Canvas>();
        (canvas.Layer, canvas.Order) = (CanvasLayer.TopMost, int.MaxValue);
        var fade = item.AddComponent<SceneFade>();
        fade.picture_ = item.AddComponent<Picture>();
        (fade.picture_.Image, fade.picture_.KeepAspect, fade.picture_.CatchesPointer) = (image, false, false);
        return fade;
    }

    public void Begin() => left_ = Math.Min(left_, Length);

    protected override void OnFrame()
    {
        // The first frames of a scene take long: counted in full, they would be all that is seen of the fade.
        left_ -= Math.Min(Clock.RealDelta, LongestStep);
        // Two screens full of text are never read at once.
        var (light, part) = (Math.Clamp(2 * left_ / Length - 1, 0, 1), Math.Clamp(2 * left_ / Length, 0, 1));
        byte Dim(byte dusk) => (byte)(dusk + (255 - dusk) * light);
        if (left_ > 0) picture_.Color = new(Dim(dusk_.Red), Dim(dusk_.Green), Dim(dusk_.Blue), (byte)(255 * part));
        else Object.Destroy();
    }

    protected override void OnDestroyed() => picture_.Image?.Dispose();
}
