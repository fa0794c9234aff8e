using System.Numerics;

namespace Duzu;

/// <summary>Tells of swipes over its object. Drags in directions that nobody listens for are left to what lies around it.</summary>
public sealed class SwipeDetector : Component, IDraggable
{
    private Vector2 fingerDown, fingerUp;

    public event Action? OnSwipeUp, OnSwipeDown, OnSwipeLeft, OnSwipeRight;

    /// <summary>Whether a swipe is told only when the finger leaves. Otherwise it's told each time that the finger has moved far enough.</summary>
    public bool DetectSwipeOnlyAfterRelease { get; set; }
    public float SWIPE_THRESHOLD { get; set; } = 20;

    public bool AcceptsDrag(Vector2 direction) =>
        Math.Abs(direction.X) > Math.Abs(direction.Y) ? OnSwipeLeft != null || OnSwipeRight != null : OnSwipeUp != null || OnSwipeDown != null;

    public void OnDragBegin(Touch touch) => fingerUp = fingerDown = touch.Start;

    public void OnDrag(Touch touch)
    {
        fingerDown = touch.Position;
        if (!DetectSwipeOnlyAfterRelease) checkSwipe();
    }

    public void OnDragEnd(Touch touch)
    {
        fingerDown = touch.Position;
        checkSwipe();
    }

    private void checkSwipe()
    {
        var way = fingerDown - fingerUp;
        var (across, along) = (Math.Abs(way.X), Math.Abs(way.Y));
        if (Math.Max(across, along) <= SWIPE_THRESHOLD || across == along) return;
        fingerUp = fingerDown;
        Log.Tell(along > across ? way.Y > 0 ? OnSwipeUp : OnSwipeDown : way.X > 0 ? OnSwipeRight : OnSwipeLeft);
    }
}
