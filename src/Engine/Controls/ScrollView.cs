using System.Numerics;

namespace Engine;

public enum ScrollEnds { Springs, Stops, Free }

/// <summary>
/// Moves its content under a finger or the wheel. A drag across its direction goes to the scroll view around it.
/// </summary>
public class ScrollView : Component, IDraggable, IWheel, IPointerStop
{
    private const float Rest = 8, Notch = 160;
    /// <summary>The part of the view by which a page is turned: whoever reads finds the last line again.</summary>
    private const float PagePart = .9f;
    private Vector2 offset_, velocity_, shown_ = new(float.NaN), last_;
    private Vector2 from_, to_;
    private float ride_, rideLength_;
    private Ease rideEase_ = Ease.OutCubic;
    private bool dragged_;

    [Bound(Optional = true)] public Frame? Content { get; set; }
    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;
    public bool HasInertia { get; set; } = true;
    /// <summary>The part of the speed that is left after a second of gliding.</summary>
    public float Glide { get; set; } = .135f;
    /// <summary>What happens beyond the ends of the content.</summary>
    public ScrollEnds Ends { get; set; }

    /// <summary>Some scroll view has moved, whichever it was.</summary>
    public static News AnyScrolled { get; } = new();
    public event Action? Scrolled;
    internal static void TellAnyScrolled() => AnyScrolled.Tell();
    public event Action<Touch>? DragBegan;
    public event Action<Touch>? DragEnded;

    /// <summary>How far the view can be scrolled.</summary>
    public Vector2 Range
    {
        get
        {
            if (Content == null) return default;
            var range = Vector2.Max(Content.Size - Frame.Size, Vector2.Zero);
            return new(Horizontal ? range.X : 0, Vertical ? range.Y : 0);
        }
    }

    /// <summary>
    /// How far the view has been scrolled: right and down from the content's upper left corner.
    /// In mirrored content it's left and down from the right corner.
    /// </summary>
    public Vector2 Offset
    {
        get => offset_;
        set
        {
            offset_ = value;
            (velocity_, ride_) = (default, 0);
            Apply();
        }
    }

    private bool IsMirrored => Content?.IsMirrored == true;

    /// <summary>How far the view has been scrolled, from 0 to 1: x from the left, y from the bottom. 0 when everything fits.</summary>
    public Vector2 NormalizedPosition
    {
        get
        {
            var range = Range;
            return new(range.X > 0 ? offset_.X / range.X : 0, range.Y > 0 ? 1 - offset_.Y / range.Y : 0);
        }
        set => Offset = new Vector2(value.X, 1 - value.Y) * Range;
    }

    /// <summary>The speed of the content, in units a second.</summary>
    public Vector2 Velocity { get => velocity_; set => velocity_ = value; }
    public bool IsMoving => dragged_ || velocity_ != default || ride_ > 0 || Beyond(offset_) != default;

    public void Stop() => (velocity_, ride_) = (default, 0);

    /// <summary>Scrolls back at once to the end of the content, when the view shows what lies beyond: the content may have grown shorter.</summary>
    internal void StayWithin()
    {
        if (Beyond(offset_) == default) return;
        Offset -= Beyond(offset_);
        last_ = offset_;
    }
    void IPointerStop.OnPointerStop() => Stop();

    /// <summary>Rolls to an offset; at once when no time is given.</summary>
    public void ScrollTo(Vector2 offset, float seconds = 0, Ease? ease = null)
    {
        offset -= Beyond(offset);
        if (seconds <= 0) { Offset = offset; return; }
        (from_, to_, ride_, rideLength_, rideEase_, velocity_) = (offset_, offset, seconds, seconds, ease ?? Ease.OutCubic, default);
    }

    /// <summary>Brings an object of the content to a part of the view: 0 is its beginning, .5 its middle.</summary>
    public void ScrollToTargetObject(SceneObject item, float seconds = 0, float focusAt = .5f, Ease? ease = null)
    {
        if (Content == null) return;
        var box = Content.Box;
        var middle = Content.ToLocal(item.Frame.ToWorld(item.Frame.Box.Center));
        var size = item.Frame.Size;
        var at = new Vector2(IsMirrored ? box.Right - middle.X : middle.X - box.X, box.Top - middle.Y) - size / 2;
        ScrollTo(at - (Frame.Size - size) * focusAt, seconds, ease);
    }

    /// <summary>The scroll views around a component, the innermost first.</summary>
    internal static IEnumerable<ScrollView> Around(Component component)
    {
        for (var item = component.Object.Parent; item != null; item = item.Parent)
            if (item.GetComponent<ScrollView>() is { } view) yield return view;
    }

    /// <summary>The part of the view in which nothing covers the content: without a docked row, and what the content keeps free at its ends.</summary>
    internal Box Clear => Content?.Object.GetComponent<CellList>() is { } list ? list.Clear(Frame.Box) : Frame.Box;

    /// <summary>Returns where a point of the world is seen: where it is, or in the middle of the view when it has to be scrolled there.</summary>
    internal Vector2 Reach(Vector2 world)
    {
        var (clear, place) = (Clear, Frame.ToLocal(world));
        var isAway = (X: Horizontal && (place.X < clear.X || place.X > clear.Right), Y: Vertical && (place.Y < clear.Y || place.Y > clear.Top));
        return !isAway.X && !isAway.Y ? world : Frame.ToWorld(new(isAway.X ? clear.Center.X : place.X, isAway.Y ? clear.Center.Y : place.Y));
    }

    /// <summary>Scrolls only as far as it takes to show all of an object: in a long list with its row, in a view that scrolls sideways with its card.</summary>
    public void EnsureVisibility(SceneObject item, float seconds = .2f)
    {
        if (Content == null) return;
        var view = Clear;
        // Where a row ends in sight, the next one has its cells, and keys go on there.
        if (Content.Object.GetComponent<CellList>()?.CellOf(item) is { Frame.Size: var row } cell && row.X <= view.Width && row.Y <= view.Height)
            item = cell;
        // A card's price may stand beside its button.
        for (var card = item; !Vertical && card != null && card != Content.Object; card = card.Parent)
            if (card.Frame.Width <= view.Width) item = card;
        var bounds = item.Frame.WorldBounds;
        var (low, high) = (Frame.ToLocal(new(bounds.X, bounds.Y)), Frame.ToLocal(new(bounds.Right, bounds.Top)));
        var right = high.X > view.Right ? high.X - view.Right : Math.Min(0, low.X - view.X);
        var down = low.Y < view.Y ? view.Y - low.Y : Math.Min(0, view.Top - high.Y);
        if (right != 0 || down != 0) ScrollTo(offset_ + new Vector2(!Horizontal ? 0 : IsMirrored ? -right : right, Vertical ? down : 0), seconds);
    }

    public bool AcceptsDrag(Vector2 direction)
    {
        var range = Range;
        if (Ends == ScrollEnds.Free) return Horizontal && Vertical || Horizontal == MathF.Abs(direction.X) > MathF.Abs(direction.Y);
        return MathF.Abs(direction.X) > MathF.Abs(direction.Y) ? range.X > 0 : range.Y > 0;
    }

    public virtual void OnDragBegin(Touch touch)
    {
        Stop();
        dragged_ = true;
        Log.Tell(DragBegan, touch);
    }

    public virtual void OnDrag(Touch touch)
    {
        var by = new Vector2(!Horizontal ? 0 : IsMirrored ? touch.Delta.X : -touch.Delta.X, Vertical ? touch.Delta.Y : 0);
        var beyond = Beyond(offset_ + by);
        if (Ends == ScrollEnds.Springs)
        {
            var size = Frame.Size;
            if (beyond.X != 0) by.X *= 1 - Math.Min(1, MathF.Abs(beyond.X) / size.X * 2);
            if (beyond.Y != 0) by.Y *= 1 - Math.Min(1, MathF.Abs(beyond.Y) / size.Y * 2);
        }
        else if (Ends == ScrollEnds.Stops) by -= beyond;
        offset_ += by;
        Apply();
    }

    public virtual void OnDragEnd(Touch touch)
    {
        dragged_ = false;
        if (!HasInertia) velocity_ = default;
        Log.Tell(DragEnded, touch);
    }

    public void OnWheel(Vector2 amount) => Turn(amount, false);

    /// <param name="amount">In notches of the wheel, or in pages: the parts that are seen at once.</param>
    internal void Turn(Vector2 amount, bool isPages)
    {
        var by = Vertical ? new Vector2(0, -amount.Y) : new Vector2(-amount.Y + (IsMirrored ? -amount.X : amount.X), 0);
        var from = ride_ > 0 ? to_ : offset_;
        var to = from + by * (!isPages ? Notch : PagePart * (Vertical ? Clear.Height : Clear.Width));
        to -= Beyond(to);
        // Across its direction, or when it begins at an end, the wheel turns the view around it.
        if ((to == from && !Stage.Pointers.HasWheel(this) || !Vertical && amount.X == 0)
            && Object.Parent?.GetComponentInParent<ScrollView>() is { Vertical: true, Range.Y: > 0 } outer)
            outer.Turn(amount, isPages);
        else
        {
            ScrollTo(to, .2f);
            Stage.Pointers.KeepWheel(this);
        }
    }

    private Vector2 Beyond(Vector2 offset) => Ends == ScrollEnds.Free ? default : offset - Vector2.Clamp(offset, Vector2.Zero, Range);

    protected internal override void OnEnabled() => last_ = offset_;

    // Nobody tells it any more when the finger leaves.
    protected internal override void OnDisabled() => dragged_ = false;

    protected internal override void OnFrame()
    {
        var seconds = Clock.RealDelta;
        if (seconds <= 0) return;
        if (dragged_)
        {
            // The speed at the end of the drag, without the jitter of single frames.
            velocity_ = Vector2.Lerp(velocity_, (offset_ - last_) / seconds, Math.Min(1, seconds * 20));
        }
        else if (ride_ > 0)
        {
            ride_ = Math.Max(0, ride_ - seconds);
            offset_ = ride_ == 0 ? to_ : Vector2.Lerp(from_, to_, rideEase_.At(1 - ride_ / rideLength_));
        }
        else Roll(seconds);
        last_ = offset_;
        Apply();
    }

    private void Roll(float seconds)
    {
        var beyond = Beyond(offset_);
        if (velocity_ == default && beyond == default) return;
        velocity_ *= MathF.Pow(Glide, seconds);
        offset_ += velocity_ * seconds;
        beyond = Beyond(offset_);
        if (beyond != default)
        {
            if (Ends == ScrollEnds.Stops) (offset_, velocity_) = (offset_ - beyond, default);
            else
            {
                offset_ -= beyond * (1 - MathF.Exp(-14 * seconds));
                velocity_ *= MathF.Exp(-14 * seconds);
                if (Beyond(offset_).Length() < .5f) offset_ -= Beyond(offset_);
            }
        }
        if (velocity_.Length() < Rest) velocity_ = default;
    }

    private void Apply()
    {
        if (Content is not { } content) return;
        var view = Frame.Box;
        var place = content.LocalPosition;
        // Content that doesn't fill the view stands where it is anchored.
        var room = Vector2.Max(view.Size - content.Size, Vector2.Zero);
        if (Horizontal) place.X = view.X + room.X * content.AnchorMin.X - offset_.X + content.Pivot.X * content.Width;
        if (Horizontal && IsMirrored) place.X = view.X + view.Right - place.X;
        if (Vertical) place.Y = view.Top - room.Y * (1 - content.AnchorMax.Y) + offset_.Y - (1 - content.Pivot.Y) * content.Height;
        content.LocalPosition = place;
        if (shown_ == offset_) return;
        shown_ = offset_;
        TellAnyScrolled();
        Log.Tell(Scrolled);
    }
}
