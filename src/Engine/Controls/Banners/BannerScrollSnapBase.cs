using System.Numerics;

namespace Engine;

/// <summary>A card among the pages that wants to know its place.</summary>
public interface IBannerSnapCell
{
    void OnSetUp(int inBannerIndex) { }
    /// <param name="inBannerIndex">The page that is in the middle now.</param>
    void OnCenterBannerChanged(int inBannerIndex);
}

/// <summary>A card that may turn the pages itself.</summary>
public interface IBannerSnapCellDynamicAutoRotate
{
    bool UsesExternalAutoAdvanceOnly();
}

/// <summary>Shapes of screens on which the distance between pages may differ.</summary>
public enum BannerAspectBucket { Default = 0, Tab5By6 = 1, Tab4By3 = 2, Tab16By10 = 3, Ratio16By9 = 4, Ratio19By9 = 5, Ratio20By9 = 6, Ratio21By9 = 7 }

/// <summary>The <see cref="BannerScrollSnapBase.PageStep"/> for one shape of screen. In a view: "Tab5By6 1.1 | Tab4By3 1.05".</summary>
public readonly record struct BannerPageStepOverride(BannerAspectBucket Aspect, float PageStep);

/// <summary>Moves pages that stand side by side, one of them in the middle, wherever they come from.</summary>
public abstract class BannerScrollSnapBase : Component, IDraggable, IPointerStop
{
    /// <summary>What is left of the speed after a second, when nobody holds the pages.</summary>
    private const float Glide = .135f;
    /// <summary>The distance from its place, in units, at which a page has arrived.</summary>
    private const float Arrived = .1f;

    /// <summary>The page in the middle. Endless pages go on counting.</summary>
    private float place_, _lerp_target, velocity_;
    private int _startPosition, _currentPage;
    private bool _lerp, _pointerDown, _moveStarted, _autoRotate = true;
    private double restedSince_;

    [Bound(Optional = true)] public BannerPaginationIndicator? BannerPaginationIndicators { get; set; }

    [Bound(Optional = true)]
    public Button? PrevButton
    {
        get;
        set
        {
            field = value;
            if (value != null) value.Clicked += () => Turn(PreviousScreen, false);
        }
    }

    [Bound(Optional = true)]
    public Button? NextButton
    {
        get;
        set
        {
            field = value;
            if (value != null) value.Clicked += () => Turn(NextScreen, true);
        }
    }

    /// <summary>Whether the first page comes after the last, when there are at least three.</summary>
    public bool EnableInfiniteScroll { get; set; }
    /// <summary>The distance from one page to the next, as a part of a page's width.</summary>
    public float PageStep
    {
        get;
        set
        {
            field = value;
            UpdateLayout();
        }
    } = 1;
    /// <summary>Other values of <see cref="PageStep"/> for screens of another shape; the first that fits holds.</summary>
    public BannerPageStepOverride[] PageStepAspectOverrides { get; set; } = [];
    /// <summary>The scale of the pages beside the middle one.</summary>
    public float SideScale
    {
        get;
        set
        {
            field = value;
            ForEachLiveCell(static (cell, _) => cell.Frame.Scale = System.Numerics.Vector2.One);
            UpdateLayout();
        }
    } = 1;
    /// <summary>How fast pages glide to their places: the distance that is left, times this, is the speed per second.</summary>
    public float TransitionSpeed { get; set; } = 7.5f;
    /// <summary>Whether a drag turns one page, however long it is.</summary>
    public bool UseHardSwipe { get; set; }
    /// <summary>Whether a short drag turns one page.</summary>
    public bool UseFastSwipe { get; set; }
    /// <summary>The least length of a drag that turns a page.</summary>
    public float FastSwipeThreshold { get; set; } = 100;
    /// <summary>Units a second; what rolls more slowly goes to the nearest page.</summary>
    public float SwipeVelocityThreshold { get; set; } = 100;
    /// <summary>Whether a tap on a card at the side brings it to the middle.</summary>
    public bool TapToFocus { get; set; }
    /// <summary>Turns the page by itself after that many seconds; 0 never.</summary>
    public float AutoRotateDelay { get; set; }

    /// <summary>Pages begin to move.</summary>
    public event Action? OnSelectionChangeStartEvent;
    /// <summary>Another page comes to the middle.</summary>
    public event Action<int>? OnSelectionPageChangedEvent;
    /// <summary>A page has arrived in the middle.</summary>
    public event Action<int>? OnSelectionChangeEndEvent;
    /// <summary>The player has dragged the pages, or pressed a button for the next or previous one; true when it was towards later pages.</summary>
    public event Action<bool>? Swiped;

    public abstract int PageCount { get; }
    public int CurrentPage { get => _currentPage; set => GoToScreen(value, true); }
    public SceneObject? CurrentPageObject => GetCellForPage(_currentPage);
    public bool IsMoving => _pointerDown || _lerp || velocity_ != 0;

    /// <summary>The card that shows a page, when it's in sight.</summary>
    public abstract SceneObject? GetCellForPage(int page);

    /// <summary>Every card in sight, and its page.</summary>
    public abstract void ForEachLiveCell(Action<SceneObject, int> action);

    /// <summary>Puts the cards where they belong.</summary>
    /// <param name="place">The page in the middle, maybe between two.</param>
    protected abstract void DistributePages(float place);

    /// <summary>The width of a card; 0 when each card has all the room.</summary>
    protected abstract float CellWidth { get; }

    protected bool IsInfinite => EnableInfiniteScroll && PageCount > 2;
    protected int PageAt(int place) => PageCount == 0 ? 0 : (place % PageCount + PageCount) % PageCount;
    protected float ChildSize => Math.Max(1, (CellWidth is var width and > 0 ? width : Frame.Width) * ResolvedPageStep);

    private float ResolvedPageStep
    {
        get
        {
            if (PageStepAspectOverrides.Length == 0) return PageStep;
            var shape = CurrentAspectBucket();
            foreach (var own in PageStepAspectOverrides)
                if (own.Aspect == shape) return own.PageStep;
            return PageStep;
        }
    }

    private static BannerAspectBucket CurrentAspectBucket() =>
        CanvasScaleController.Is21By9 ? BannerAspectBucket.Ratio21By9
        : CanvasScaleController.Is20By9 ? BannerAspectBucket.Ratio20By9
        : CanvasScaleController.Is19By9 ? BannerAspectBucket.Ratio19By9
        : CanvasScaleController.Is16by9 ? BannerAspectBucket.Ratio16By9
        : CanvasScaleController.IsTab16by10 ? BannerAspectBucket.Tab16By10
        : CanvasScaleController.IsTab4by3 ? BannerAspectBucket.Tab4By3
        : CanvasScaleController.IsTab5by6 ? BannerAspectBucket.Tab5By6
        : BannerAspectBucket.Default;

    protected void Place(SceneObject cell, float off)
    {
        cell.Frame.AnchoredPosition = new(off * ChildSize, cell.Frame.AnchoredPosition.Y);
        if (SideScale != 1) cell.Frame.Scale = new(1 + (SideScale - 1) * Math.Min(1, MathF.Abs(off)));
    }

    protected void SetUp(SceneObject cell, int page)
    {
        if (TapToFocus) (cell.GetComponent<BannerSnapCellTapToFocus>() ?? cell.AddComponent<BannerSnapCellTapToFocus>()).Bind(this, page);
        if (cell.GetComponent<IBannerSnapCell>() is not { } card) return;
        card.OnSetUp(page);
        card.OnCenterBannerChanged(_currentPage);
    }

    /// <summary>Begins anew with a page in the middle.</summary>
    protected void UpdateLayout(int startingScreen)
    {
        _currentPage = Math.Clamp(startingScreen, 0, Math.Max(0, PageCount - 1));
        (place_, _lerp_target, velocity_, _lerp, _moveStarted) = (_currentPage, _currentPage, 0, false, false);
        restedSince_ = Clock.RealTime;
        BannerPaginationIndicators?.SetUp(PageCount, _currentPage);
        RefreshButtons();
        UpdateLayout();
    }

    protected void UpdateLayout()
    {
        if (!IsRunning || PageCount == 0) return;
        DistributePages(place_);
        // New cards lie on top.
        foreach (var over in (SceneObject?[])[PrevButton?.Object, NextButton?.Object, BannerPaginationIndicators?.Object])
            if (over?.Parent == Object) over.MoveToFront();
    }

    private void Turn(Action turn, bool forward)
    {
        turn();
        Log.Tell(Swiped, forward);
    }

    protected internal override void OnEnabled()
    {
        restedSince_ = Clock.RealTime;
        RefreshButtons();
        UpdateLayout();
    }

    // Nobody tells it any more when the finger leaves.
    protected internal override void OnDisabled() => _pointerDown = false;

    protected internal override void OnRectChanged() => UpdateLayout();

    private void RefreshButtons()
    {
        if (PrevButton != null) PrevButton.Interactable = IsInfinite || _currentPage > 0;
        if (NextButton != null) NextButton.Interactable = IsInfinite || _currentPage < PageCount - 1;
    }

    public void EnableNextPrevButton(bool enable)
    {
        PrevButton?.Object.SetActive(enable);
        NextButton?.Object.SetActive(enable);
    }

    // Turning

    public void NextScreen() => GoToPlace((int)MathF.Round(_lerp_target) + 1);
    public void PreviousScreen() => GoToPlace((int)MathF.Round(_lerp_target) - 1);

    public void GoToScreen(int page, bool atOnce = false)
    {
        if (page < 0 || page >= PageCount) return;
        GoToPlace(IsInfinite ? Nearest(page) : page);
        if (!atOnce) return;
        (place_, _lerp) = (_lerp_target, false);
        EndScreenChange();
        UpdateLayout();
    }

    /// <summary>Of the places where an endless row has that page, the nearest one.</summary>
    protected int Nearest(int page) => page + PageCount * (int)MathF.Round((place_ - page) / PageCount);

    private void GoToPlace(int place)
    {
        if (!IsInfinite && (place < 0 || place >= PageCount)) return;
        StartScreenChange();
        (_lerp_target, velocity_, _lerp) = (place, 0, true);
        SetCurrentPage(PageAt(place));
        UpdateLayout();
    }

    private void StartScreenChange()
    {
        if (_moveStarted) return;
        _moveStarted = true;
        Log.Tell(OnSelectionChangeStartEvent);
    }

    private void EndScreenChange()
    {
        _moveStarted = false;
        restedSince_ = Clock.RealTime;
        Log.Tell(OnSelectionChangeEndEvent, _currentPage);
    }

    private void SetCurrentPage(int page)
    {
        if (page == _currentPage) return;
        _currentPage = page;
        BannerPaginationIndicators?.OnPageChanged(page);
        RefreshButtons();
        ForEachLiveCell((cell, _) => cell.GetComponent<IBannerSnapCell>()?.OnCenterBannerChanged(page));
        Log.Tell(OnSelectionPageChangedEvent, page);
    }

    private void ScrollToClosestElement()
    {
        var place = (int)MathF.Round(place_);
        GoToPlace(IsInfinite ? place : Math.Clamp(place, 0, PageCount - 1));
    }

    /// <summary>Whether pages turn by themselves.</summary>
    public void SetAutoScroll(bool autoRotate) => (_autoRotate, restedSince_) = (autoRotate, Clock.RealTime);

    private bool IsAutoScrollDue => _autoRotate && AutoRotateDelay > 0 && PageCount > 1 && Clock.RealTime - restedSince_ >= AutoRotateDelay
        && CurrentPageObject?.GetComponent<IBannerSnapCellDynamicAutoRotate>()?.UsesExternalAutoAdvanceOnly() != true;

    protected internal override void OnFrame()
    {
        if (_pointerDown) restedSince_ = Clock.RealTime;
        else if (_lerp || velocity_ != 0)
        {
            if (_lerp) place_ += (_lerp_target - place_) * Math.Clamp(TransitionSpeed * Clock.RealDelta, 0, 1);
            else Roll();
            if (_lerp && MathF.Abs(place_ - _lerp_target) * ChildSize < Arrived)
            {
                (place_, _lerp) = (_lerp_target, false);
                EndScreenChange();
            }
            UpdateLayout();
            ScrollView.TellAnyScrolled();
        }
        else if (IsAutoScrollDue) GoToPlace(IsInfinite || _currentPage < PageCount - 1 ? (int)MathF.Round(_lerp_target) + 1 : 0);
    }

    private void Roll()
    {
        place_ += velocity_ * Clock.RealDelta;
        velocity_ *= MathF.Pow(Glide, Clock.RealDelta);
        var isBeyond = !IsInfinite && (place_ < 0 || place_ > PageCount - 1);
        if (isBeyond || MathF.Abs(velocity_) * ChildSize < SwipeVelocityThreshold) ScrollToClosestElement();
        else SetCurrentPage(PageAt((int)MathF.Round(place_)));
    }

    // Dragging. Whatever doesn't go sideways is for those further out.

    public bool AcceptsDrag(Vector2 direction) => PageCount > 1 && MathF.Abs(direction.X) > MathF.Abs(direction.Y);

    public void OnDragBegin(Touch touch)
    {
        (_pointerDown, _lerp, velocity_, _startPosition) = (true, false, 0, (int)MathF.Round(_lerp_target));
        StartScreenChange();
    }

    public void OnDrag(Touch touch)
    {
        // The pages may have gone under the finger.
        if (PageCount == 0) return;
        var by = (Frame.IsMirrored ? touch.Delta.X : -touch.Delta.X) / ChildSize;
        if (!IsInfinite && (place_ + by < 0 || place_ + by > PageCount - 1)) by /= 3;
        place_ += by;
        velocity_ = velocity_ * .6f + by / Math.Max(Clock.RealDelta, .001f) * .4f;
        UpdateLayout();
    }

    public void OnDragEnd(Touch touch)
    {
        _pointerDown = false;
        if (PageCount == 0) return;
        var moved = (place_ - _startPosition) * ChildSize;
        var isShort = UseFastSwipe && MathF.Abs(moved) < Frame.Width && MathF.Abs(moved) <= ChildSize / 3;
        if ((UseHardSwipe || isShort) && MathF.Abs(moved) >= FastSwipeThreshold)
            GoToPlace(IsInfinite ? _startPosition + MathF.Sign(moved) : Math.Clamp(_startPosition + MathF.Sign(moved), 0, PageCount - 1));
        else if (UseHardSwipe || UseFastSwipe || MathF.Abs(velocity_) * ChildSize < SwipeVelocityThreshold) ScrollToClosestElement();
        Log.Tell(Swiped, Frame.IsMirrored ? touch.Position.X > touch.Start.X : touch.Position.X < touch.Start.X);
    }

    void IPointerStop.OnPointerStop() => restedSince_ = Clock.RealTime;
}
