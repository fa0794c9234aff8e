namespace Duzu;

/// <summary>A card of the store: what it is, and what it costs.</summary>
public sealed class ItemCard : Component
{
    [Bound] private ItemWindow Window = null!;
    [Bound] private SceneObject Pack = null!, UsualLine = null!, BadgeHolder = null!, TagHolder = null!, Yours = null!;
    [Bound] private Picture PackPicture = null!, Currency = null!;
    [Bound] private Label ItemName = null!, Usual = null!, Price = null!, Extra = null!, TagText = null!;
    [Bound] private Button BuyButton = null!;
    private StoreGoods? goods_;

    protected override void OnCreated()
    {
        BuyButton.Clicked += () => Press(goods => goods.Buy(BuyButton));
        GetComponent<Button>()!.Clicked += () => Press(goods =>
        {
            if (goods.Show != null) goods.Show();
            else if (!goods.IsOwned) goods.Buy(BuyButton);
        });
    }

    private void Press(Action<StoreGoods> answer)
    {
        if (goods_ is not { } goods) return;
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        answer(goods);
    }

    public void Show(StoreGoods goods)
    {
        goods_ = goods;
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
        TagHolder.SetActive(goods.Tag.Length > 0);
        if (goods.Tag.Length > 0) TagText.UpdateTokenAndRefresh(goods.Tag);
        Yours.SetActive(goods.IsOwned);
        BuyButton.Object.SetActive(!goods.IsOwned);
        Currency.Object.SetActive(goods.Currency.Length > 0);
        if (goods.Currency.Length > 0) Currency.Art = goods.Currency;
        Price.Text = goods.Price;
    }
}
