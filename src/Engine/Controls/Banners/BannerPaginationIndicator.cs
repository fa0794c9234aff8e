namespace Engine;

/// <summary>One dot of a row of pages.</summary>
public interface IBannerPageIndicator
{
    void OnPageSelected();
    void OnPageDeselected();
}

/// <summary>A dot whose "selected" look is that of the present page.</summary>
public sealed class PaginationDotIndicator : Component, IBannerPageIndicator
{
    public void OnPageSelected() => GetComponent<Looks>()?.Set("selected", true);
    public void OnPageDeselected() => GetComponent<Looks>()?.Set("selected", false);
}

/// <summary>Dots that say which page of how many is shown; none for a single one.</summary>
public sealed class BannerPaginationIndicator : Component
{
    private readonly List<SceneObject> mPageIndicators = [];

    /// <summary>Copied for every page.</summary>
    [Bound] public SceneObject Dot { get; set; } = null!;

    public void SetUp(int pages, int page)
    {
        while (mPageIndicators.Count < pages) mPageIndicators.Add(Dot.Copy(Object));
        for (var i = 0; i < mPageIndicators.Count; i++) mPageIndicators[i].SetActive(i < pages && pages > 1);
        OnPageChanged(page);
    }

    public void OnPageChanged(int page)
    {
        for (var i = 0; i < mPageIndicators.Count; i++)
        {
            if (mPageIndicators[i].GetComponent<IBannerPageIndicator>() is not { } dot) continue;
            if (i == page) dot.OnPageSelected();
            else dot.OnPageDeselected();
        }
    }
}
