using System.Numerics;

namespace Engine;

/// <summary>
/// Pages side by side, one of them in the middle. Its pages are its children, or copies of one cell that are filled as they come into sight.
/// </summary>
public sealed class BannerScrollSnap : Component, IDraggable, IPointerStop
{
    private readonly Dictionary<int, SceneObject> shown_ = [];
    private readonly Stack<SceneObject> spare_ = [];
    private SceneObject[] pages_ = [];
    private int count_, page_ = -1, pass_;
    private float place_, target_, velocity_;
    private bool dragged_;
    private double restedSince_;

    [Bound(Optional = true)] public SceneObject? Cell { get; set; }
    [Bound(Optional = true)] public BannerPaginationIndicator? Dots { get; set; }

    public bool IsEndless { get; set; }
    public float Spacing { get; set; } = 24;
    /// <summary>Size of the pages beside the middle one.</summary>
    public float SideScale { get; set; } = 1;
    /// <summary>Turns the page by itself after that many seconds; 0 never.</summary>
    public float AutoRotateDelay { get; set; }

    public Action<int, SceneObject>? Fill { get; set; }
    public event Action<int>? SelectionPageChangedEvent;
    /// <summary>A finger has let go of the pages: whether it went for a later one.</summary>
    public event Action<bool>? Swiped;

    public int PageCount { get => Cell == null ? pages_.Length : count_; set { count_ = value; Refill(); } }
    public int CurrentPage { get => Math.Max(0, page_); set => GoToScreen(value, true); }
    public bool IsMoving => dragged_ || MathF.Abs(place_ - target_) > .001f;

    /// <summary>The objects in sight, by page.</summary>
    public IEnumerable<(int Page, SceneObject Cell)> Visible => shown_.Select(s => (Index(s.Key), s.Value));

    public void NextScreen() => GoToScreen(Nearest + 1);
    public void PreviousScreen() => GoToScreen(Nearest - 1);

    private int Nearest => (int)MathF.Round(target_);
    private int Index(int place) => PageCount == 0 ? 0 : (place % PageCount + PageCount) % PageCount;
    private float CellWidth => Cell?.Frame.SizeDelta.X ?? (pages_.Length > 0 ? pages_[0].Frame.Width : 0);
    /// <summary>A cell without a width of its own has all the room to itself.</summary>
    private float Step => Math.Max(1, (CellWidth is var width and > 0 ? width : Frame.Width) + Spacing);

    public void GoToScreen(int page, bool atOnce = false)
    {
        target_ = IsEndless ? page : Math.Clamp(page, 0, Math.Max(0, PageCount - 1));
        if (atOnce) place_ = target_;
        Show();
    }

    public void Refill()
    {
        foreach (var cell in shown_.Values) Hide(cell);
        shown_.Clear();
        if (!IsEndless) (place_, target_) = (Math.Clamp(place_, 0, Math.Max(0, PageCount - 1)), Math.Clamp(target_, 0, Math.Max(0, PageCount - 1)));
        if (Dots != null) Dots.Count = PageCount;
        Show();
    }

    protected internal override void OnEnabled()
    {
        Cell?.SetActive(false);
        if (Cell == null && pages_.Length == 0)
        {
            pages_ = Object.Children.Where(c => c.GetComponent<BannerPaginationIndicator>() == null).ToArray();
            foreach (var page in pages_) page.SetActive(shown_.ContainsValue(page));
        }
        if (Dots != null)
        {
            Dots.Count = PageCount;
            Dots.Object.MoveToFront();
        }
        restedSince_ = Clock.RealTime;
        Show();
    }

    // Nobody tells it any more when the finger leaves.
    protected internal override void OnDisabled() => dragged_ = false;

    protected internal override void OnRectChanged() => Show();

    public bool AcceptsDrag(Vector2 direction) => PageCount > 1 && MathF.Abs(direction.X) > MathF.Abs(direction.Y);

    public void OnDragBegin(Touch touch) => (dragged_, velocity_) = (true, 0);

    public void OnDrag(Touch touch)
    {
        var by = (Frame.IsMirrored ? touch.Delta.X : -touch.Delta.X) / Step;
        if (!IsEndless && (place_ + by < 0 || place_ + by > PageCount - 1)) by /= 3;
        place_ += by;
        velocity_ = velocity_ * .6f + by / Math.Max(Clock.RealDelta, .001f) * .4f;
        Show();
    }

    public void OnDragEnd(Touch touch)
    {
        dragged_ = false;
        // A flick turns one page, a slow drag goes to the nearest.
        var start = MathF.Round(target_);
        var end = MathF.Abs(velocity_) > .8f && MathF.Abs(place_ - start) < 1 ? start + MathF.Sign(velocity_) : MathF.Round(place_);
        GoToScreen((int)end);
        Log.Tell(Swiped, Frame.IsMirrored ? touch.Position.X > touch.Start.X : touch.Position.X < touch.Start.X);
    }

    void IPointerStop.OnPointerStop() => restedSince_ = Clock.RealTime;

    protected internal override void OnFrame()
    {
        if (dragged_) { restedSince_ = Clock.RealTime; return; }
        if (MathF.Abs(place_ - target_) > .001f)
        {
            place_ += (target_ - place_) * (1 - MathF.Exp(-12 * Clock.RealDelta));
            if (MathF.Abs(place_ - target_) <= .001f) place_ = target_;
            restedSince_ = Clock.RealTime;
            Show();
            ScrollView.TellAnyScrolled();
        }
        else if (AutoRotateDelay > 0 && PageCount > 1 && Clock.RealTime - restedSince_ >= AutoRotateDelay) GoToScreen(IsEndless ? Nearest + 1 : (Nearest + 1) % PageCount);
    }

    private void Show()
    {
        var pass = ++pass_;
        if (!IsRunning || PageCount == 0) return;
        var reach = Frame.Width / Step / 2 + .5f;
        var (from, to) = ((int)MathF.Ceiling(place_ - reach), (int)MathF.Floor(place_ + reach));
        if (!IsEndless) (from, to) = (Math.Max(0, from), Math.Min(PageCount - 1, to));
        foreach (var place in shown_.Keys.Where(p => p < from || p > to).ToArray())
        {
            Hide(shown_[place]);
            shown_.Remove(place);
        }
        for (var place = from; place <= to; place++)
        {
            if (!shown_.TryGetValue(place, out var cell)) cell = Take(place);
            // Whoever fills a page may have turned to another, or changed their number: that is shown already.
            if (pass != pass_) return;
            if (cell == null) continue;
            var off = place - place_;
            cell.Frame.AnchoredPosition = new(off * Step, cell.Frame.AnchoredPosition.Y);
            if (SideScale != 1) cell.Frame.Scale = new(1 + (SideScale - 1) * Math.Min(1, MathF.Abs(off)));
        }
        var page = Index(Nearest);
        if (page == page_) return;
        page_ = page;
        if (Dots != null) Dots.Page = page;
        Log.Tell(SelectionPageChangedEvent, page);
    }

    private SceneObject? Take(int place)
    {
        SceneObject cell;
        if (Cell == null)
        {
            cell = pages_[Index(place)];
            // With few pages the same one would be due on both sides.
            if (shown_.ContainsValue(cell)) return null;
        }
        else if (!spare_.TryPop(out cell!)) cell = Cell.Copy(Object);
        shown_[place] = cell;
        cell.SetActive(true);
        if (Fill != null) Log.Guard(() => Fill(Index(place), cell));
        return cell;
    }

    private void Hide(SceneObject cell)
    {
        cell.SetActive(false);
        if (Cell != null) spare_.Push(cell);
    }
}
