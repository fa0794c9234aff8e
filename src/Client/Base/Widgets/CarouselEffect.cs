using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>Something that passes by in a <see cref="CarouselEffect"/>.</summary>
public interface ICarouselItem
{
    Frame ItemRect { get; }
    /// <summary>Seconds for which the row rests when it's in front; 0 for the usual time.</summary>
    float FocusDuration => 0;
    /// <summary>It has come to the second place, or left it.</summary>
    void UpdateFocusStatus(bool focused) { }
}

/// <summary>An endless row: one after the other its things move one place to the left, and the first goes to the end.</summary>
public sealed class CarouselEffect : Component
{
    private ICarouselItem[] items_ = [];
    private Routine? loop_;

    // Each is an attribute of the view.
    public float DefaultFocusDuration { get; set; } = 2;
    public float MoveDuration { get; set; } = 1;
    public float SpacingMultiplier { get; set; } = 1.5f;
    public float ElementWidth { get; set; } = 300;

    private float ElementStep => ElementWidth * SpacingMultiplier;

    /// <summary>Nothing happens without things.</summary>
    public void StartEffect(IReadOnlyCollection<ICarouselItem> items)
    {
        if (items.Count == 0) return;
        StopEffect();
        items_ = [.. items];
        foreach (var (i, item) in items_.Index())
        {
            item.ItemRect.AnchoredPosition = new(ElementStep * i, 0);
            item.ItemRect.Object.SetActive(true);
        }
        loop_ = StartRoutine(Loop());
    }

    public void StopEffect()
    {
        loop_?.Stop();
        loop_ = null;
        foreach (var item in items_.Where(item => item.ItemRect.Object.Exists())) Tweens.Kill(item.ItemRect);
    }

    private IEnumerator Loop()
    {
        for (var focus = 0; ;)
        {
            foreach (var item in items_) item.ItemRect.MoveAnchored(item.ItemRect.AnchoredPosition - new Vector2(ElementStep, 0), MoveDuration).Ease(Ease.Linear);
            yield return Wait.Seconds(MoveDuration);
            items_[focus].ItemRect.AnchoredPosition = new(ElementStep * (items_.Length - 1), 0);
            focus = (focus + 1) % items_.Length;
            for (var i = 0; i < items_.Length; i++) items_[(i + focus) % items_.Length].UpdateFocusStatus(i == 1);
            yield return Wait.Seconds(items_[focus].FocusDuration is > 0 and var own ? own : DefaultFocusDuration);
        }
    }
}
