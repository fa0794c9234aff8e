using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>Small motions that many views share.</summary>
public static class UiAnimations
{
    /// <summary>Moves a component there and back for as long as it is shown.</summary>
    public static Tween DoPingPongAnimation(this Component behaviour, Vector2 endPosition, float duration = 1, Ease? easeType = null) =>
        behaviour.Frame.MoveAnchored(behaviour.Frame.AnchoredPosition + endPosition, duration).Ease(easeType ?? Ease.InOutSine).Yoyo();

    /// <summary>Grows an object, lets it rest for a moment, and brings it back to scale 1.</summary>
    public static Tween PlayPunchScaleAnimation(Frame target, float scaleUp = 1.3f, float scaleUpDuration = .2f, float holdDuration = .2f,
        float scaleDownDuration = .1f,
        Ease? easeUp = null, Ease? easeDown = null, Action? onComplete = null, bool loop = false)
    {
        var punch = new Sequence().Append(target.Scale(scaleUp, scaleUpDuration).Ease(easeUp ?? Ease.OutBack)).Wait(holdDuration)
            .Append(target.Scale(1, scaleDownDuration).Ease(easeDown ?? Ease.InBack)).Target(target);
        if (loop) return punch.Yoyo();
        return onComplete == null ? punch : punch.OnComplete(onComplete);
    }

    /// <summary>Brings a panel in, lets it stay a while and takes it away as it came.</summary>
    public static Tween SlideInThenOut_BasedOnAnchoreedPos(Frame panel, Vector2 startPos, Vector2 endPos, float slideDuration = .3f, float holdDuration = 2)
    {
        panel.AnchoredPosition = startPos;
        return new Sequence().Append(panel.MoveAnchored(endPos, slideDuration).Ease(Ease.OutQuad)).Wait(holdDuration)
            .Append(panel.MoveAnchored(startPos, slideDuration).Ease(Ease.OutQuad)).Target(panel);
    }

    /// <summary>Moves a group to another place, and fades it out on the way.</summary>
    public static Tween MoveAndFadeOut(CanvasGroup group, Vector2 targetPosition, float fadeDuration, Action callback) =>
        new Sequence().Append(group.Frame.MoveAnchored(targetPosition, fadeDuration).Ease(Ease.Linear)).Join(group.Fade(0, fadeDuration).Ease(Ease.Linear))
            .Target(group.Frame).OnComplete(callback);

    /// <summary>Moves an object up and down. When a time is given, the object is hidden after it.</summary>
    public static void PlayBounceRoutine(Frame target, float moveDistance = 30, float duration = .4f, float stopAfter = -1, Action? onComplete = null)
    {
        Tweens.Kill(target);
        target.MoveAnchoredY(target.AnchoredPosition.Y + moveDistance, duration).Ease(Ease.InOutSine).Yoyo();
        if (stopAfter <= 0) return;
        Tween.Call(stopAfter, () =>
        {
            Tweens.Kill(target);
            target.Object.SetActive(false);
            onComplete?.Invoke();
        }).Target(target);
    }

    /// <summary>Moves an object to one side and back, until somebody stops it.</summary>
    public static void PlayPingPongMoveX(Frame target, float moveDistance = 30, float duration = .4f)
    {
        Tweens.Kill(target);
        target.MoveAnchoredX(target.AnchoredPosition.X + moveDistance, duration).Ease(Ease.InOutSine).Yoyo();
    }

    /// <summary>Grows and shrinks an object; a glow behind it shines up as it grows.</summary>
    public static Tween PlayBreathingWithGlow(Frame target, Graphic glow, float peakScale, float glowScaleRatio, float scaleUpDuration,
        float scaleDownDuration, int loops = -1)
    {
        var (baseScale, peak) = (target.Scale, target.Scale * peakScale);
        SyncGlowToTarget(target, glow, baseScale, peak, glowScaleRatio);
        return new Sequence().Append(target.Scale(peak, scaleUpDuration).Ease(Ease.OutSine))
            .Append(target.Scale(baseScale, scaleDownDuration).Ease(Ease.InOutSine))
            .Target(target).Loop(loops).OnUpdate(() => SyncGlowToTarget(target, glow, baseScale, peak, glowScaleRatio));
    }

    private static void SyncGlowToTarget(Frame target, Graphic glow, Vector2 baseScale, Vector2 peak, float glowScaleRatio)
    {
        var room = glow.Frame.Size;
        glow.Frame.Scale = target.Scale * glowScaleRatio * new Vector2(room.X > 0 ? target.Width / room.X : 1, room.Y > 0 ? target.Height / room.Y : 1);
        var part = peak.X == baseScale.X ? 0 : Math.Clamp((target.Scale.X - baseScale.X) / (peak.X - baseScale.X), 0, 1);
        glow.Color = glow.Color.WithAlpha((byte)(255 * part));
    }

    public static void StopBreathingWithGlow(Tween? sequence, Frame target, Graphic glow, Vector2 baseScale, float glowScaleRatio)
    {
        sequence?.Kill();
        target.Scale = baseScale;
        SyncGlowToTarget(target, glow, baseScale, baseScale, glowScaleRatio);
    }

    /// <summary>Counts a label down to 0, and calls back when it's there.</summary>
    /// <param name="write">Makes the text for the seconds that are left.</param>
    public static Routine RunTimer(Component runner, Label textComponent, long durationInSeconds, Func<long, string> write, Action? onTimerEnd = null) =>
        runner.StartRoutine(TimerRoutine(durationInSeconds, textComponent, write, onTimerEnd));

    private static IEnumerator TimerRoutine(long durationInSeconds, Label textComponent, Func<long, string> write, Action? onTimerEnd)
    {
        // Waits add up to more than the time, and a pause isn't waited for at all.
        var end = Utils.SecondsNow() + durationInSeconds;
        while (true)
        {
            var remaining = Math.Max(0, end - Utils.SecondsNow());
            textComponent.Text = write(remaining);
            if (remaining <= 0) break;
            yield return ConstantsDuzu.kWaitForOneSec;
        }
        onTimerEnd?.Invoke();
    }

    /// <summary>Shows an object for a while, fades it out and hides it.</summary>
    public static IEnumerator ShowAndFadeRoutine(SceneObject target, float visibleTime = 3, float fadeDuration = .5f)
    {
        if (target.GetComponent<CanvasGroup>() is not { } group) yield break;
        target.SetActive(true);
        group.Opacity = 1;
        yield return Wait.Seconds(visibleTime);
        for (var time = 0f; time < fadeDuration; time += Clock.Delta)
        {
            group.Opacity = 1 - time / fadeDuration;
            yield return null;
        }
        group.Opacity = 0;
        target.SetActive(false);
    }
}
