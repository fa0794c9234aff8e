namespace Engine;

/// <summary>Brings its card to the middle when it's tapped at the side.</summary>
public sealed class BannerSnapCellTapToFocus : Component, IPointerClick
{
    private BannerScrollSnapBase? scroller_;
    private int bannerIndex_ = -1;

    public void Bind(BannerScrollSnapBase scroller, int index) => (scroller_, bannerIndex_) = (scroller, index);

    public void OnPointerClick(Touch touch)
    {
        if (bannerIndex_ != scroller_?.CurrentPage) scroller_?.GoToScreen(bannerIndex_);
    }
}
