using System.Numerics;

namespace Vantor;

/// <summary>Moves things on the screens of events. What moved there before stops.</summary>
public static class TransitionHandler
{
    private const float WiggleBack = .2f, WiggleHome = .1f;

    /// <summary>Moves an object from the place of one frame to that of another, and gives it the size of the second.</summary>
    public static Tween MoveAndResizeObject(Frame target, Frame initialRectTransform, Frame targetRectTransform, float moveDuration,
        float holdDurationBeforeStart)
    {
        Tweens.Kill(target);
        target.Object.SetActive(true);
        (target.AnchorMin, target.AnchorMax, target.Pivot) = (new(.5f), new(.5f), new(.5f));
        (target.Size, target.Position) = (initialRectTransform.Size, initialRectTransform.WorldBounds.Center);
        return new Sequence().Wait(holdDurationBeforeStart).Append(target.Move(targetRectTransform.WorldBounds.Center, moveDuration).Ease(Ease.InOutQuad))
            .Join(target.Resize(targetRectTransform.Size, moveDuration).Ease(Ease.InOutQuad)).Target(target);
    }

    /// <summary>Slides one page out at one side, and another one in from the other side. Both belong into the middle of the same place.</summary>
    /// <param name="firstObject">The page that leaves, and is hidden then.</param>
    /// <param name="secondObject">The page that comes.</param>
    /// <param name="moveLeftToRight">The way in which both go.</param>
    /// <param name="slideDuration">Seconds.</param>
    /// <param name="fade">Whether they fade, too: both have a <see cref="CanvasGroup"/>.</param>
    /// <param name="centerOvershootOffset">How far the second one swings beyond the middle.</param>
    /// <param name="gapBetweenObjects">The room between them.</param>
    public static Tween SlideTwoObjectHorizontal(Frame firstObject, Frame secondObject, bool moveLeftToRight, float slideDuration, bool fade = false,
        float centerOvershootOffset = 0, float gapBetweenObjects = 0)
    {
        foreach (var frame in new[] { firstObject, secondObject })
        {
            Tweens.Kill(frame);
            frame.Object.SetActive(true);
            frame.AnchoredPosition = frame.AnchoredPosition with { X = 0 };
        }
        var way = moveLeftToRight ? 1 : -1;
        var (distance, overshoot) = (way * (GetSlideDistance(firstObject, secondObject) + gapBetweenObjects), way * centerOvershootOffset);
        secondObject.AnchoredPosition = secondObject.AnchoredPosition with { X = -distance };
        var slide = new Sequence().Append(firstObject.MoveAnchoredX(distance, slideDuration).Ease(Ease.InOutSine))
            .Join(secondObject.MoveAnchoredX(overshoot, slideDuration).Ease(Ease.InOutSine));
        if (fade)
        {
            var (leaving, coming) = (firstObject.Object.GetComponent<CanvasGroup>()!, secondObject.Object.GetComponent<CanvasGroup>()!);
            coming.Opacity = 0;
            slide.Insert(0, leaving.Fade(0, slideDuration / 2).Ease(Ease.Linear))
                .Insert(slideDuration / 2, coming.Fade(1, slideDuration / 2).Ease(Ease.Linear));
            // Also when it's stopped on the way.
            slide.OnKill(() => (leaving.Opacity, coming.Opacity) = (1, 1));
        }
        slide.Insert(slideDuration, () => firstObject.Object.SetActive(false));
        if (overshoot != 0)
            slide.Append(secondObject.MoveAnchoredX(-overshoot, WiggleBack).Ease(Ease.InOutSine))
                .Append(secondObject.MoveAnchoredX(0, WiggleHome).Ease(Ease.OutSine));
        return slide.Target(secondObject);
    }

    private static float GetSlideDistance(Frame first, Frame second) =>
        Math.Max(MathF.Abs(first.Width * first.Scale.X), MathF.Abs(second.Width * second.Scale.X));

    /// <summary>Moves an object to and fro, to draw the eye, and back to its place.</summary>
    /// <param name="startAndEndPosition">Where it belongs.</param>
    /// <param name="stepCount">How many moves; the last one leads home.</param>
    public static void ShakeComponent(Frame target, Vector2 startAndEndPosition, float totalDuration, int stepCount, float moveDistance, Ease easeType)
    {
        Tweens.Kill(target);
        var shaking = new Sequence();
        for (var i = 0; i < stepCount; i++)
        {
            var aside = i == stepCount - 1 ? 0 : i % 2 == 0 ? -moveDistance : moveDistance;
            shaking.Append(target.MoveLocal(startAndEndPosition + new Vector2(aside, 0), totalDuration / stepCount).Ease(easeType));
        }
        shaking.Target(target);
    }
}
