using System.Collections;

namespace Duzu;

/// <summary>Something that passes by in a <see cref="CarouselEffect"/>.</summary>
public interface ICarouselItem
{
    Frame ItemRect { get; }
    /// <summary>Seconds for which the row rests while this item is in front; 0 for the usual time.</summary>
    float FocusDuration => 0;
    /// <summary>Called after each move of the row: whether this item is now in the second place.</summary>
    void UpdateFocusStatus(bool focused) { }
}

/// <summary>An endless row of items: at each step all of them move one place to the left, and the first one goes to the end.</summary>
public sealed class CarouselEffect : Component
{
    private ICarouselItem[] items = [];
    private Routine? loop_;

    /// <summary>Called when another item has come to the first place, where it rests.</summary>
    public event Action<ICarouselItem>? OnCarouselFocusChange;

    // Each is an attribute of the view.
    public float DefaultFocusDuration { get; set; } = 2;
    public float MoveDuration { get; set; } = 1;
    public float SpacingMultiplier { get; set; } = 1.5f;
    public float ElementWidth { get; set; } = 300;

    private float ElementStep => ElementWidth * SpacingMultiplier;

    /// <summary>Starts the row. Does nothing without items.</summary>
    public void StartEffect(IReadOnlyCollection<ICarouselItem> carousel)
    {
        if (carousel.Count == 0) return;
        StopEffect();
        items = [.. carousel];
        Place(0, 0);
        foreach (var item in items) item.ItemRect.Object.SetActive(true);
        loop_ = StartRoutine(Loop());
    }

    public void StopEffect()
    {
        ComponentExtensions.StopSafely(ref loop_);
    }

    /// <param name="focus">The thing in front.</param>
    /// <param name="moved">The part of a step by which all have gone on.</param>
    private void Place(int focus, float moved)
    {
        using var _ = Stage.Decorate();
        for (var i = 0; i < items.Length; i++) items[(i + focus) % items.Length].ItemRect.AnchoredPosition = new(ElementStep * (i - moved), 0);
    }

    private IEnumerator Loop()
    {
        for (var focus = 0; ;)
        {
            // While nobody looks, the row rests.
            yield return Wait.Until(() => !Stage.IsStill);
            for (var time = 0f; time < MoveDuration; time += Clock.Delta)
            {
                Place(focus, time / MoveDuration);
                yield return null;
            }
            focus = (focus + 1) % items.Length;
            Place(focus, 0);
            Log.Tell(OnCarouselFocusChange, items[focus]);
            for (var i = 0; i < items.Length; i++) items[(i + focus) % items.Length].UpdateFocusStatus(i == 1);
            yield return Wait.Seconds(items[focus].FocusDuration is > 0 and var own ? own : DefaultFocusDuration);
        }
    }
}
