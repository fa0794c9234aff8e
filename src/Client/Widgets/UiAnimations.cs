/*
 * Builds tweens and coroutines for motions of frames, dice, labels and glows. Most methods put the
 * element at its start at once and return the tween or routine that does the rest; those that
 * return nothing are stopped through Tweens.Kill on their object. Methods that take an optional
 * object do nothing when it is gone. The breathing pair shares SyncGlowToTarget, which derives the
 * glow's size and opacity from the target's present scale.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>Small motions that many views share. Those that return something can be stopped by it.</summary>
public static class UiAnimations
{
    /// <summary>
    /// 35 turns a second.
    /// </summary>
    private const float TumbleStep = 1 / 35f;
    private static readonly int[] DiceRandomRotations = [135, 45, 225, 315];

    /// <summary>To and fro for ever, together with any other move of the object.</summary>
    public static Tween DoPingPongAnimation(Frame target, Vector2 endPosition, float duration = 1, Ease? easeType = null) =>
        target.MoveBy(endPosition, duration).Ease(easeType ?? Ease.InOutSine).Yoyo();

    /// <summary>Up, a moment's rest, and back to scale 1.</summary>
    public static Tween PlayPunchScaleAnimation(Frame target, float scaleUp = 1.3f, float scaleUpDuration = .2f, float holdDuration = .2f, float scaleDownDuration = .1f,
        Ease? easeUp = null, Ease? easeDown = null, Action? onComplete = null, bool loop = false)
    {
        var punch = new Sequence().Append(target.Scale(scaleUp, scaleUpDuration).Ease(easeUp ?? Ease.OutBack)).Wait(holdDuration)
            .Append(target.Scale(1, scaleDownDuration).Ease(easeDown ?? Ease.InBack)).Target(target);
        // A looping punch gets no onComplete, even if one is given.
        if (loop) return punch.Yoyo();
        return onComplete == null ? punch : punch.OnComplete(onComplete);
    }

    /// <summary>Slides in, stays, and slides out again.</summary>
    public static Tween SlideInThenOut_BasedOnAnchoreedPos(Frame panel, Vector2 startPos, Vector2 endPos, float slideDuration = .3f, float holdDuration = 2)
    {
        // Set at once, so that the panel isn't seen elsewhere before the first step. By default
        // the whole takes .3 + 2 + .3 = 2.6 seconds.
        panel.AnchoredPosition = startPos;
        return new Sequence().Append(panel.MoveAnchored(endPos, slideDuration)).Wait(holdDuration).Append(panel.MoveAnchored(startPos, slideDuration)).Target(panel);
    }

    /// <summary>Between points of the world, at an even speed.</summary>
    public static Tween MoveInTime(Frame target, Vector2 initialPosition, Vector2 targetPosition, float moveDuration)
    {
        target.Position = initialPosition;
        return target.Move(targetPosition, moveDuration).Ease(Ease.Linear);
    }

    /// <summary>
    /// Move and fade run side by side for fadeDuration. The element stays active at opacity 0
    /// afterwards, so hiding or removing it is up to the callback.
    /// </summary>
    public static Tween MoveAndFadeOut(Frame element, CanvasGroup group, Vector2 initialPosition, Vector2 targetPosition, float fadeDuration, Action? callback = null)
    {
        (element.AnchoredPosition, group.Opacity) = (initialPosition, 1);
        return new Sequence().Append(element.MoveAnchored(targetPosition, fadeDuration).Ease(Ease.Linear)).Join(group.Fade(0, fadeDuration).Ease(Ease.Linear))
            .Target(element).OnComplete(() => callback?.Invoke());
    }

    /// <summary>A dice that is being thrown. A last face must follow.</summary>
    public static IEnumerator RotateDiceTransform(Cube? target, float time)
    {
        // Stops about three steps early, which leaves time for the last face: .5 seconds give 17 -
        // 3 = 14 turns. Below four steps there is no turn. Existence is checked at each step
        // because the dice can go away during a wait.
        for (var ticks = (int)(time / TumbleStep) - 3; ticks > 0 && target.Exists(); ticks--)
        {
            var turn = DiceRandomRotations[Utils.GetRandomNumber(0, DiceRandomRotations.Length)];
            // The three axes share turn, but each draws its own quarter turns and jitter: turn 135
            // with draws of -1 and 5 adds -90 + 135 + 5 = 50.
            float Angle() => Utils.GetRandomNumber(-2, 2) * 90 + turn + Utils.GetRandomNumber(-12, 12);
            target.Rotation += new Vector3(Angle(), Angle(), Angle());
            yield return Wait.Seconds(TumbleStep);
        }
    }

    /// <summary>Counts down to 0; the end is called together with that.</summary>
    public static Routine RunTimer(Component runner, Label textComponent, long durationInSeconds, Action? onTimerEnd = null) =>
        runner.StartRoutine(TimerRoutine(durationInSeconds, textComponent, onTimerEnd));

    public static IEnumerator TimerRoutine(long durationInSeconds, Label textComponent, Action? onTimerEnd = null)
    {
        // The end is tested after the text is written, so 0 is seen too: 2 shows 2, 1, 0 with two
        // waits. A start of 0 or less is written once and ends without waiting.
        for (var remaining = durationInSeconds; ; remaining--)
        {
            textComponent.Text = Utils.FormatTwoTime(remaining);
            if (remaining <= 0) break;
            yield return ConstantsDuzu.kWaitForOneSec;
        }
        // Not reached when the routine is stopped early.
        onTimerEnd?.Invoke();
    }

    /// <summary>Shows it for a while, fades it out and hides it.</summary>
    public static Tween? ShowAndFade(SceneObject? target, float visibleTime = 3, float fadeDuration = .5f)
    {
        // Without a CanvasGroup there is nothing to fade; the object is then not even switched on.
        if (!target.Exists() || target.GetComponent<CanvasGroup>() is not { } group) return null;
        target.SetActive(true);
        // An earlier fade would go on otherwise, and its end would hide the object in the middle
        // of this showing.
        Tweens.Kill(group);
        group.Opacity = 1;
        // The delay comes before the fade, so by default it is hidden after 3 + .5 seconds.
        return group.Fade(0, fadeDuration).Ease(Ease.Linear).Delay(visibleTime).OnComplete(() => target.SetActive(false));
    }

    /// <summary>Bounces up and down; after a while it is hidden where it is, when a time is given.</summary>
    public static void PlayBounceRoutine(SceneObject? target, float moveDistance = 30, float duration = .4f, float stopAfter = -1, Action? onComplete = null)
    {
        if (!target.Exists()) return;
        // This also drops the delayed stop of an earlier call, which is bound to the same target
        // and would cut the new bounce short.
        Tweens.Kill(target);
        target.Frame.MoveAnchoredY(target.Frame.AnchoredPosition.Y + moveDistance, duration).Ease(Ease.InOutSine).Yoyo();
        // Without a positive time it bounces on until it is killed, and onComplete is never
        // called.
        if (stopAfter <= 0) return;
        Tween.Call(stopAfter, () =>
        {
            Tweens.Kill(target);
            target.SetActive(false);
            onComplete?.Invoke();
        }).Target(target);
    }

    /// <summary>
    /// The sideways counterpart of PlayBounceRoutine, with no end of its own: it runs until the
    /// object's tweens are killed.
    /// </summary>
    public static void PlayPingPongMoveX(SceneObject? target, float moveDistance = 30, float duration = .4f)
    {
        if (!target.Exists()) return;
        Tweens.Kill(target);
        target.Frame.MoveAnchoredX(target.Frame.AnchoredPosition.X + moveDistance, duration).Ease(Ease.InOutSine).Yoyo();
    }

    /// <summary>Grows and shrinks, with a glow behind it that shines when it is large.</summary>
    public static Tween? PlayBreathingWithGlow(Frame? target, Graphic? glow, float peakScale, float glowScaleRatio, float scaleUpDuration, float scaleDownDuration,
        int loops = -1, Ease? easeUp = null, Ease? easeDown = null)
    {
        if (target == null || !glow.Exists()) return null;
        // The scale at the moment of the call counts as rest. The caller needs the same value
        // later as baseScale of StopBreathingWithGlow.
        var (rest, peak) = (target.Scale, target.Scale * peakScale);
        void Follow() => SyncGlowToTarget(target, glow, rest, peak, glowScaleRatio);
        // Fits the glow before the first update, so that it doesn't show a frame with its old size
        // and opacity.
        Follow();
        return new Sequence().Append(target.Scale(peak, scaleUpDuration).Ease(easeUp ?? Ease.OutSine)).Append(target.Scale(rest, scaleDownDuration).Ease(easeDown ?? Ease.InOutSine))
            .Target(target).OnUpdate(Follow).Loop(loops);
    }

    public static void SyncGlowToTarget(Frame target, Graphic glow, Vector2 baseScale, Vector2 peak, float glowScaleRatio)
    {
        var size = glow.Frame.Size;
        // Stretches the glow to the target's size: 200 over 100 gives 2. A side of 0 keeps factor
        // 1 instead of dividing by zero.
        var fit = new Vector2(size.X > 0 ? target.Width / size.X : 1, size.Y > 0 ? target.Height / size.Y : 1);
        glow.Frame.Scale = target.Scale * fit * glowScaleRatio;
        var range = peak.X - baseScale.X;
        // How far the scale has come from base to peak: base 1, peak 1.5 and now 1.25 give .5, an
        // alpha of 128. When both are practically equal the result is 0, as the division would
        // have no meaning.
        var shine = MathF.Abs(range) <= 1e-6f * MathF.Max(MathF.Abs(peak.X), MathF.Abs(baseScale.X)) ? 0 : Math.Clamp((target.Scale.X - baseScale.X) / range, 0, 1);
        glow.Color = glow.Color.WithAlpha((byte)MathF.Round(shine * 255));
    }

    public static void StopBreathingWithGlow(Tween? sequence, Frame? target, Graphic? glow, Vector2 baseScale, float glowScaleRatio)
    {
        // Killed first, or its next update would overwrite the scale set below.
        sequence?.Kill();
        if (target == null || !glow.Exists()) return;
        target.Scale = baseScale;
        // The base passed as peak makes the range 0, which turns the glow fully transparent.
        SyncGlowToTarget(target, glow, baseScale, baseScale, glowScaleRatio);
    }
}
