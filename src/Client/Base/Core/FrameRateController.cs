/*
 * The game's frame rate is set once, at the start; afterwards only Application.DrawInterval
 * changes, which OnFrame chooses anew in every frame. Touches, running tweens and a call of
 * SetIgnore lead to an interval of 1, and quiet moments to a longer one. An interval set from
 * outside therefore lasts only until the next OnFrame; SetIgnore is the way to hold the full rate.
 */
using Duzu;

namespace tokkara.OnDemandRender;

/// <summary>
/// Saves power: pictures are drawn at the screen's full rate only while something moves. Input and the game itself always run at it.
/// </summary>
public sealed class FrameRateController : AbstractController<FrameRateController>
{
    protected override bool BelongsToDevice => true;

    private const int SlowScreen = 58, LeastInterval = 5;
    private const float AfterMotion = .5f, AfterScroll = 1;

    private int screenRefreshRate_;
    private bool ignore_;
    private float ignoreTimer_ = 1.5f;

    protected override void OnStarted()
    {
        // The extra 1 helps the whole-number division in TrySet30Fps: a 59 Hz screen gives 60 / 30
        // = 2, where 59 / 30 would be 1.
        screenRefreshRate_ = (int)MathF.Round(Application.RefreshRate) + 1;
        Application.FrameRate = screenRefreshRate_;
        TrySet30Fps();
        Follow(ScrollView.AnyScrolled, ControlFps);
    }

    private void ControlFps() => SetIgnore(AfterScroll);

    /// <summary>Draws at the full rate for a while.</summary>
    public void SetIgnore(float time) => (ignoreTimer_, ignore_) = (time, true);
    public void SetFullInterval() => Application.DrawInterval = 1;
    public void SetLeastInterval() => Application.DrawInterval = LeastInterval;

    public bool TrySet30Fps()
    {
        // A 144 Hz screen has 145 / 30 = 4, so about 36 pictures a second. At 58 or less every
        // frame is drawn.
        Application.DrawInterval = screenRefreshRate_ > SlowScreen ? screenRefreshRate_ / 30 : 1;
        return screenRefreshRate_ > SlowScreen;
    }

    protected override void OnFrame()
    {
        var isLoading = SceneController.NullableInstance?.IsInLoading() ?? false;
        if (Stage.Pointers.Touches.Count > 0 || ignore_) SetFullInterval();
        else if (Tweens.Running > 0 || isLoading && Animator.AnyPlaying)
        {
            // Restarted in each frame with motion, so the full rate lasts half a second beyond the
            // last one.
            SetIgnore(AfterMotion);
            SetFullInterval();
        }
        else if (isLoading) SetLeastInterval();
        else TrySet30Fps();

        if (ignoreTimer_ <= 0) ignore_ = false;
        else ignoreTimer_ -= Clock.Delta;
    }
}
