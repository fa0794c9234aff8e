using System.Numerics;
using Vantor;

namespace Duzu;

// What popups show besides themselves: previews of things that stand outside the screen, and confetti.
public partial class PopupPool
{
    private const float CompletesAfter = 2;

    [Bound(Optional = true)] public Camera? RenderCamera, RenderCameraHigh, RenderCameraExtra;
    /// <summary>A camera that callers place freely. When a second caller has finished, the camera goes back to the first one's place.</summary>
    [Bound(Optional = true)] public Camera? PerspectiveRenderCamera;
    [Bound(Optional = true)] public SceneObject? uiconfetti_down_up, uiconfetti_left_right, uiconfetti_left_right_small;
    private (Vector2 Place, float Rotation)? previous_;

    public Camera? GetRenderCamera(bool highRes = false, bool extraCam = false) => highRes ? RenderCameraHigh : extraCam ? RenderCameraExtra : RenderCamera;

    /// <summary>Points a camera at a place of the world; <see cref="Camera.Pictured"/> brings what it sees.</summary>
    public void SetupRenderCamera(Vector2 position, bool highRes = false, bool extraCam = false)
    {
        if (GetRenderCamera(highRes, extraCam) is not { } camera) return;
        camera.Frame.Position = position;
        camera.Object.SetActive(true);
    }

    /// <param name="rotation">Degrees.</param>
    public void SetupPerspectiveRenderCamera(Vector2 position, float rotation = 0)
    {
        if (PerspectiveRenderCamera is not { } camera) return;
        previous_ = camera.Object.IsActive ? (camera.Frame.Position, camera.Frame.Rotation) : null;
        (camera.Frame.Position, camera.Frame.Rotation) = (position, rotation);
        camera.Object.SetActive(true);
    }

    /// <summary>Gives the camera back to whoever had it before.</summary>
    public void StopPerspectiveRenderCamera()
    {
        if (PerspectiveRenderCamera is not { } camera) return;
        if (previous_ is { } before) (camera.Frame.Position, camera.Frame.Rotation) = before;
        else camera.Object.SetActive(false);
        previous_ = null;
    }

    public void ShowUIConfetti(ShowConfettiOptions? options = null)
    {
        options ??= new();
        var template = options.ConfettiObject ?? options.Direction switch
        {
            ConfettiDirection.BOTTOM_UP => uiconfetti_down_up,
            ConfettiDirection.CORNERS => uiconfetti_left_right,
            _ => uiconfetti_left_right_small,
        };
        if (template?.Copy(options.InstantiateParent ?? Object) is { } confetti)
        {
            if (options.Scale is { } scale) confetti.Frame.Scale = scale;
            if (options.Position is { } position) confetti.Frame.LocalPosition = position;
            confetti.SetActive(true);
            // Not a motion: those end with the game, and the confetti would stay for good.
            Schedule(confetti.Destroy, options.DestroyAfterSeconds);
        }
        if (options.PlaySound) SoundManager.Instance.PlaySound(SOUNDS.CONFITI, SOUNDPOOL.GAME);
        if (options.CompleteCallback is { } done) Tween.Call(CompletesAfter, done).RealTime().Target(this);
    }
}
