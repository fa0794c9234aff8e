/*
 * Takes its children as pages when enabled without any; the base class then calls DistributePages
 * as the place changes, which positions them and hides those out of reach.
 */
namespace Engine;

/// <summary>Pages side by side, one of them in the middle. Its pages are its children.</summary>
public class BannerScrollSnap : BannerScrollSnapBase
{
    private SceneObject[] bannerCells_ = [];

    public override int PageCount => bannerCells_.Length;
    protected override float CellWidth => bannerCells_.Length > 0 ? bannerCells_[0].Frame.Width : 0;

    public override SceneObject? GetCellForPage(int page) => bannerCells_.ElementAtOrDefault(page);

    public override void ForEachLiveCell(Action<SceneObject, int> action)
    {
        for (var i = 0; i < bannerCells_.Length; i++)
            if (bannerCells_[i].ActiveSelf) action(bannerCells_[i], i);
    }

    protected internal override void OnEnabled()
    {
        // Gathered only while there are none, so enabling again keeps the pages and the current
        // one.
        if (PageCount == 0)
            Init(Object.Children.Where(child => child != BannerPaginationIndicators?.Object && child != PrevButton?.Object && child != NextButton?.Object));
        base.OnEnabled();
    }

    private void Init(IEnumerable<SceneObject> cells)
    {
        bannerCells_ = [.. cells];
        for (var i = 0; i < bannerCells_.Length; i++) SetUp(bannerCells_[i], i);
        UpdateLayout(0);
    }

    protected override void DistributePages(float place)
    {
        // Half the view plus half a page, in page steps: 300 wide with steps of 100 gives 2.
        var reach = Frame.Width / ChildSize / 2 + .5f;
        for (var i = 0; i < bannerCells_.Length; i++)
        {
            // With 5 endless pages and place 4.8, page 0 counts as 5: off is .2, not -4.8.
            var off = (IsInfinite ? Nearest(i) : i) - place;
            bannerCells_[i].SetActive(MathF.Abs(off) <= reach);
            Place(bannerCells_[i], off);
        }
    }
}
