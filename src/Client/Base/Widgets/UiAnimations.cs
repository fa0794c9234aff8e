using System.Numerics;

namespace Duzu;

/// <summary>Small motions that many views share.</summary>
public static class UiAnimations
{
    /// <summary>There and back for as long as it is shown.</summary>
    public static Tween DoPingPongAnimation(this Component behaviour, Vector2 endPosition, float duration = 1, Ease? easeType = null) =>
        behaviour.Frame.MoveAnchored(behaviour.Frame.AnchoredPosition + endPosition, duration).Ease(easeType ?? Ease.InOutSine).Yoyo();

    /// <summary>Up, a moment's rest, and back to scale 1.</summary>
    public static Tween PlayPunchScaleAnimation(Frame target, float scaleUp = 1.3f, float scaleUpDuration = .2f, float holdDuration = .2f, float scaleDownDuration = .1f,
        Ease? easeUp = null, Ease? easeDown = null, Action? onComplete = null, bool loop = false)
    {
        var punch = new Sequence().Append(target.Scale(scaleUp, scaleUpDuration).Ease(easeUp ?? Ease.OutBack)).Wait(holdDuration)
            .Append(target.Scale(1, scaleDownDuration).Ease(easeDown ?? Ease.InBack)).Target(target);
        if (loop) return punch.Yoyo();
        return onComplete == null ? punch : punch.OnComplete(onComplete);
    }
}
