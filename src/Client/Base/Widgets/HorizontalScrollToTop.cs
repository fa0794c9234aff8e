using System.Collections;

namespace Duzu;

/// <summary>Scrolls a horizontal list to one of its items, whose far edge comes to rest at <see cref="FocusAt"/>.</summary>
public sealed class HorizontalScrollToTop : Component
{
    private bool isScrolling;

    public Ease ScrollCurve { get; set; } = Ease.InOutQuad;
    /// <summary>Seconds that scrolling takes.</summary>
    public float AnimationDuration { get; set; } = 6;
    /// <summary>Where the item's far edge comes to rest, as a part of the list's width.</summary>
    public float FocusAt { get; set; } = .5f;

    private ScrollView View => GetComponent<ScrollView>()!;

    /// <summary>Scrolls to an item, unless the list is still moving or has no such item.</summary>
    public void ScrollToTargetObject(int index)
    {
        if (isScrolling || FindTarget(index) is not { } target) return;
        isScrolling = true;
        StartRoutine(scroll(target));
    }

    /// <summary>Jumps to an item, as soon as the list has its size.</summary>
    public void ScrollImmediate(int index) => this.WaitForFrameToEnd(() =>
    {
        if (FindTarget(index) is { } target) Focus(target, 0);
    });

    private SceneObject? FindTarget(int index) => index < 0 ? null : View.Content?.Object.Children.Where(child => child.ActiveSelf).ElementAtOrDefault(index);

    private IEnumerator scroll(SceneObject target)
    {
        yield return Wait.EndOfFrame;
        if (target.Exists()) Focus(target, AnimationDuration);
        yield return Wait.Until(() => !View.IsMoving);
        isScrolling = false;
    }

    private void Focus(SceneObject target, float seconds)
    {
        var (view, width) = (View.Frame.Width, target.Frame.Width);
        if (view > width) View.ScrollToTargetObject(target, seconds, (view * FocusAt - width) / (view - width), ScrollCurve);
    }

    protected override void OnDisabled() => isScrolling = false;
}
