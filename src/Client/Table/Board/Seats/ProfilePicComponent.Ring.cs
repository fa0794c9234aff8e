using System.Collections;
using SkiaSharp;

namespace Duzu;

/// <summary>The time that a turn has left.</summary>
public sealed partial class ProfilePicComponent
{
    private const float FadeTime = .3f, LastSeconds = 5;
    private static readonly SKColor lastColor_ = new(0xD1, 0x39, 0x5A);
    /// <summary>The parts of the ring in which it ticks.</summary>
    private static readonly (float From, float To)[] ticks_ = [(.45f, .5f), (.25f, .3f), (.1f, .15f)];

    /// <summary>The ring's first colour: pale, so that it stands out from the player's.</summary>
    [Bound] private SceneObject FillTrack = null!;
    [Bound] private Shape FillImage = null!;
    private SKColor fillImageInitialColor_;
    private bool isprofileTimer_;
    private double silentUntil_;

    /// <summary>Starts the ring. One that still runs stays where it is: stop it before it's started anew.</summary>
    /// <param name="TimeDuration">Seconds.</param>
    public void ProfilePictureTimer(float TimeDuration)
    {
        StopAllRoutines();
        StartRoutine(ShowTimer(TimeDuration));
    }

    private IEnumerator ShowTimer(float duration)
    {
        if (isprofileTimer_) yield break;
        (FillImage.Color, FillImage.Sweep) = (fillImageInitialColor_, 1);
        FillTrack.SetActive(true);
        if (duration <= 0)
        {
            TW.StatsController.CountV2("gameplay", 1, "timer_zero", "", "", "", GameController.Instance.Game?.InstanceId ?? "");
            yield break;
        }
        isprofileTimer_ = true;
        silentUntil_ = 0;
        for (var left = duration; left > 0;)
        {
            yield return null;
            left -= Clock.Delta;
            var fill = FillImage.Sweep = Math.Clamp(left / duration, 0, 1);
            if (left <= LastSeconds) FillImage.Color = lastColor_;
            if (Clock.Time >= silentUntil_ && Array.Exists(ticks_, tick => fill > tick.From && fill < tick.To)) PlayerTimer();
        }
        GameController.Instance.OnPlayerUITimerEnd(index_);
    }

    private void PlayerTimer()
    {
        SoundManager.Instance.PlaySound(SOUNDS.GENRIC_TIMER, SOUNDPOOL.GAME);
        // Long enough to leave the part that it ticked in.
        silentUntil_ = Clock.Time + (GameController.Instance.RuleType is RuleType.CLASSIC or RuleType.PARCHEESI ? .8 : .5);
    }

    public void ProfilePictureStopTimer()
    {
        // A ring that fades already is left to it.
        if (!isprofileTimer_) return;
        StopAllRoutines();
        isprofileTimer_ = false;
        StartRoutine(OffPlayerTimer());
    }

    private IEnumerator OffPlayerTimer()
    {
        var alpha = FillImage.Color.Alpha;
        for (var left = FadeTime; left > 0; left -= Clock.Delta)
        {
            FillImage.Color = FillImage.Color.WithAlpha((byte)(alpha * left / FadeTime));
            yield return null;
        }
        FillTrack.SetActive(false);
    }

    /// <summary>Hides the ring at once, without fading.</summary>
    public void HideTimer()
    {
        StopAllRoutines();
        isprofileTimer_ = false;
        FillTrack.SetActive(false);
    }
}
