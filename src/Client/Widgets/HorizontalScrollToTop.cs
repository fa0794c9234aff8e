using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>Brings an item of a horizontal list into focus. Stands on the scroll view.</summary>
public class HorizontalScrollToTop : Component
{
    private ScrollView View => GetComponent<ScrollView>()!;

    public Ease ScrollCurve { get; set; } = Ease.InOutSine;
    /// <summary>Seconds.</summary>
    public float AnimationDuration { get; set; } = 6;
    /// <summary>Where the item's right edge comes to rest, as a part of the width that is seen.</summary>
    public float FocusAt { get; set; } = .5f;
    public bool IsScrolling { get; private set; }
    public int LastFocus { get; private set; }

    public void ScrollToTargetObject(int index)
    {
        if (IsScrolling || Item(index) is not { } item) return;
        LastFocus = index;
        StartRoutine(Scroll(() => CalculateNormalizedPosition(item)));
    }

    /// <param name="progressPercentage">How far into the item, 0 to 1; that point comes to the middle.</param>
    public void ScrollToTargetObject(int index, float progressPercentage)
    {
        if (IsScrolling || Item(index) is not { } item) return;
        var point = item.Position + new Vector2(item.Width * Math.Max(0, progressPercentage), 0);
        StartRoutine(Scroll(() => CalculateNormalizedPosition(point)));
    }

    /// <summary>Jumps there, once this frame's layout is in place.</summary>
    public void ScrollImmediate(int index) => this.WaitForFrameToEnd(() =>
    {
        if (Item(index) is { } item) View.NormalizedPosition = CalculateNormalizedPosition(item);
    });

    private Frame? Item(int index) => View.Content?.Object.Children is { } items && index >= 0 && index < items.Count ? items[index].Frame : null;

    public Vector2 CalculateNormalizedPosition(Frame item) => At(item.ToWorld(new(item.IsMirrored ? item.Box.X : item.Box.Right, item.Box.Center.Y)), FocusAt);
    public Vector2 CalculateNormalizedPosition(Vector2 position) => At(position, .5f);

    private Vector2 At(Vector2 world, float place)
    {
        var (view, content) = (View, View.Content!);
        var hidden = content.Width - view.Frame.Width;
        var at = content.ToLocal(world).X;
        var before = content.IsMirrored ? content.Box.Right - at : at - content.Box.X;
        // What fits needs no scrolling.
        var x = hidden <= 0 ? 0 : Math.Clamp((before - view.Frame.Width * place) / hidden, 0, 1);
        return new(x, view.NormalizedPosition.Y);
    }

    private IEnumerator Scroll(Func<Vector2> goal)
    {
        IsScrolling = true;
        yield return Wait.EndOfFrame;
        var view = View;
        yield return Tween.To(() => view.NormalizedPosition, v => view.NormalizedPosition = v, goal(), AnimationDuration).Ease(ScrollCurve).TiedTo(this);
        IsScrolling = false;
    }

    protected override void OnDisabled() => IsScrolling = false;
}
