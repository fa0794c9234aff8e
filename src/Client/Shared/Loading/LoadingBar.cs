/*
 * Moves a progress bar in two ways. Run creeps towards the sum kept in loadingBarPercentage, frame
 * by frame; UpdateLoadingPercentage adds to that sum and, once it is nearly whole, fills the bar
 * with a tween. TurnOnGO(true) starts a new sum.
 */
using System.Collections;

namespace Duzu;

/// <summary>Runs towards the sum of the steps that the login has taken. It stops short of the end until the next scene loads.</summary>
public sealed class LoadingBar : Component
{
    private const float StopsAt = .91f, FullFrom = .99f;

    [Bound] private ProgressBar m_LoadingProgress = null!;
    [Bound] private Label m_Percentage = null!;
    /// <summary>The figure that stands on the end of the bar.</summary>
    [Bound(Optional = true)] private Frame? runner = null;
    private float loadingBarPercentage;
    private Routine? animation_;

    private float value_;

    public float Value
    {
        get => value_;
        set
        {
            // A fill still under way would go on drawing over the new value.
            Tweens.Kill(this);
            Show(value_ = value);
        }
    }

    private void Show(float value)
    {
        m_LoadingProgress.Value = value;
        m_Percentage.Text = $"{Math.Clamp((int)(value * 100), 0, 100)}%";
        if (runner != null) runner.AnchorMin = runner.AnchorMax = new(Math.Clamp(value, 0, 1), runner.AnchorMin.Y);
    }

    protected override void OnCreated() => Value = 0;

    public void TurnOnGO(bool enable)
    {
        Object.SetActive(enable);
        StopLoadingAnim();
        if (!enable) return;
        loadingBarPercentage = 0;
        animation_ = StartRoutine(Run());
    }

    public void StopLoadingAnim() => animation_?.Stop();

    public void UpdateLoadingPercentage(float percentageToAdd)
    {
        loadingBarPercentage += percentageToAdd;
        if (loadingBarPercentage <= FullFrom || value_ == 1) return;
        var from = value_;
        // Setting 1 first ends the loop in Run and keeps a later step from starting the fill
        // again. The tween then only draws, through Show, and leaves value_ at 1.
        Value = 1;
        Tween.Number(from, 1, SceneController.BarFillTime, Show).Target(this);
    }

    private IEnumerator Run()
    {
        while (Value < StopsAt)
        {
            // The speed grows with the goal: at .5 the bar gains .01 in a frame of .02 seconds. At
            // the goal it waits there until another step raises it.
            Value = Math.Clamp(Value + loadingBarPercentage * Clock.Delta, 0, loadingBarPercentage);
            yield return Wait.EndOfFrame;
        }
    }
}
