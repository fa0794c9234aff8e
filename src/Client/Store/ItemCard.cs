/*
 * Draws one StoreGoods as a card and passes presses on to it. Show fills the card and may be
 * called again with other goods, as the rows of the store reuse their cards. The handlers are
 * therefore attached once and look up goods_ only when pressed. Selling is left to the goods' own
 * Buy and Show.
 */
using System.Numerics;

namespace Duzu;

/// <summary>A card of the store: what it is, and what it costs.</summary>
public sealed class ItemCard : Component
{
    private const float AboveTag = 36, AboveEdge = 20;
    private const float ShimmerSize = 1.25f, ShimmerTime = .5f;

    [Bound] private ItemWindow Window = null!;
    [Bound] private SceneObject Pack = null!, UsualLine = null!, BadgeHolder = null!, TagHolder = null!, Yours = null!;
    [Bound] private Picture PackPicture = null!, Currency = null!;
    [Bound] private Label ItemName = null!, Usual = null!, Price = null!, Extra = null!, TagText = null!;
    [Bound] private Button BuyButton = null!;
    private StoreGoods? goods_;
    private Tween? shimmer_;

    /// <summary>
    /// Empty until goods have been shown.
    /// </summary>
    public string PackageId => goods_?.PackageId ?? "";

    protected override void OnCreated()
    {
        BuyButton.Clicked += () => Press(goods => goods.Buy(BuyButton));
        GetComponent<Button>()!.Clicked += () => Press(goods =>
        {
            // Goods with a view of their own open it, even when owned or sold out. Others are
            // bought at once, but only if they still can be; the buy button needs no such check,
            // as Show hides or disables it in those states.
            if (goods.Show != null) goods.Show();
            else if (goods is { IsOwned: false, IsSoldOut: false }) goods.Buy(BuyButton);
        });
    }

    /// <summary>
    /// Ends the tween with the view and leaves the picture at its normal size.
    /// </summary>
    protected override void OnDisabled() => EnableShimmer(false);

    public void EnableShimmer(bool isOn)
    {
        // A tween exists exactly while the shimmer is on, so asking twice for the same state
        // doesn't restart it.
        if (isOn == (shimmer_ != null)) return;
        shimmer_?.Kill();
        // A killed tween leaves the picture at any size between 1 and 1.25.
        PackPicture.Frame.Scale = Vector2.One;
        shimmer_ = isOn ? PackPicture.Frame.Scale(ShimmerSize, ShimmerTime).Ease(Ease.InOutSine).Yoyo() : null;
    }

    private void Press(Action<StoreGoods> answer)
    {
        if (goods_ is not { } goods) return;
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        answer(goods);
    }

    /// <summary>
    /// Sets each part both ways, on and off, or a reused card would keep traces of its former
    /// goods.
    /// </summary>
    public void Show(StoreGoods goods)
    {
        goods_ = goods;
        // Goods with a kind are drawn in the item window, those without one as a plain picture.
        var isThing = goods.Kind.Length > 0;
        Window.Object.SetActive(isThing);
        Pack.SetActive(!isThing);
        if (isThing) Window.Show(goods.Kind, goods.Picture, goods.Rarity, isStill: true);
        else PackPicture.Art = goods.Picture;
        ItemName.Text = goods.Name;
        UsualLine.SetActive(goods.Usual.Length > 0);
        Usual.Text = goods.Usual;
        BadgeHolder.SetActive(goods.Badge.Length > 0);
        Extra.Text = goods.Badge;
        // Being sold out takes the place of the goods' own tag.
        var tag = goods.IsSoldOut ? "STORE_SOLD_OUT" : goods.Tag;
        TagHolder.SetActive(tag.Length > 0);
        if (tag.Length > 0) TagText.UpdateTokenAndRefresh(tag);
        // Lifts the picture's lower edge to 36 to make room for a tag, and lets it down to 20
        // without one.
        PackPicture.Frame.OffsetMin = new(PackPicture.Frame.OffsetMin.X, tag.Length > 0 ? AboveTag : AboveEdge);
        foreach (var picture in Window.Object.GetComponentsInChildren<Picture>(true)) picture.Greyscale = goods.IsSoldOut;
        BuyButton.Interactable = !goods.IsSoldOut;
        Yours.SetActive(goods.IsOwned);
        BuyButton.Object.SetActive(!goods.IsOwned);
        Currency.Object.SetActive(goods.Currency.Length > 0);
        if (goods.Currency.Length > 0) Currency.Art = goods.Currency;
        Price.Text = goods.Price;
    }
}
