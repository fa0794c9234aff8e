namespace Engine;

/// <summary>A <see cref="BannerScrollSnap"/> for any number of pages: a few copies of one cell are filled as pages come into sight.</summary>
public sealed class BannerScrollSnapPooled : BannerScrollSnap
{
    private readonly BannerObjectPool cells_ = new();
    private Action<SceneObject, int>? bindCell_;
    private int logicalPageCount_, pass_;

    [Bound(Optional = true)] public SceneObject? Cell { get; set; }
    /// <summary>How many copies are made ahead, so that turning a page makes none.</summary>
    public int PoolSize { get; set; } = 5;
    private int TargetPoolSize => Math.Min(PoolSize, logicalPageCount_);

    public override int PageCount => Cell == null ? base.PageCount : logicalPageCount_;
    protected override float CellWidth => Cell?.Frame.SizeDelta.X ?? base.CellWidth;

    /// <param name="bindCell">Fills a card with what its page shows.</param>
    public void InitPooled(int logicalPageCount, Action<SceneObject, int> bindCell, int startingScreen = 0)
    {
        (logicalPageCount_, bindCell_) = (logicalPageCount, bindCell);
        cells_.Configure(Cell!, Object);
        cells_.UnbindAll();
        if (logicalPageCount == 0) cells_.DeactivateUnbound();
        UpdateLayout(startingScreen);
    }

    /// <summary>Makes one more copy in each frame: nobody waits for those that aren't seen yet.</summary>
    protected internal override void OnFrame()
    {
        base.OnFrame();
        if (Cell != null && cells_.Count < TargetPoolSize) cells_.EnsureCount(cells_.Count + 1);
    }

    public override SceneObject? GetCellForPage(int page) =>
        Cell == null ? base.GetCellForPage(page) : cells_.Bound.Where(cell => PageAt(cell.Index) == page).Select(cell => cell.Root).FirstOrDefault();

    public override void ForEachLiveCell(Action<SceneObject, int> action)
    {
        if (Cell == null) base.ForEachLiveCell(action);
        else foreach (var cell in cells_.Bound.ToArray()) action(cell.Root, PageAt(cell.Index));
    }

    protected override void DistributePages(float place)
    {
        if (Cell == null)
        {
            base.DistributePages(place);
            return;
        }
        var pass = ++pass_;
        var reach = Frame.Width / ChildSize / 2 + .5f;
        var (windowMin, windowMax) = ((int)MathF.Ceiling(place - reach), (int)MathF.Floor(place + reach));
        if (!IsInfinite) (windowMin, windowMax) = (Math.Max(0, windowMin), Math.Min(PageCount - 1, windowMax));
        cells_.UnbindOutside(windowMin, windowMax);
        for (var i = windowMin; i <= windowMax; i++)
        {
            var cell = cells_.FindByIndex(i) ?? Bind(i);
            // Whoever fills a page may have turned to another, or changed their number: that is shown already.
            if (pass != pass_) return;
            Place(cell.Root, i - place);
        }
        cells_.DeactivateUnbound();
    }

    private BannerObjectPool.Entry Bind(int place)
    {
        var cell = cells_.TakeUnbound();
        cell.Index = place;
        cell.Root.SetActive(true);
        // It may have stood beside the middle when pages there were smaller.
        cell.Root.Frame.Scale = System.Numerics.Vector2.One;
        Log.Guard(() => bindCell_?.Invoke(cell.Root, PageAt(place)));
        SetUp(cell.Root, PageAt(place));
        return cell;
    }
}
