/*
 * Draws one inventory item in a reusable grid cell and turns taps into inventory requests. SetInfo
 * stores the card and fills in what doesn't depend on buying, then SetPurchaseState picks the
 * button, progress bar or note that fits the card's state. The tap handlers read the stored card,
 * so they act on whatever the cell showed last. Equipping, buying, upgrading and putting together
 * go to InventoryController, while selection and emoji choice are left to the two callbacks.
 */
namespace Duzu;

/// <summary>A thing in the inventory's grid. Cells are used again and again: everything is set each time.</summary>
public sealed class InventoryCardV2 : Component
{
    [Bound] private ItemWindow Window = null!;
    [Bound] private Label Title = null!, NoteText = null!, Cost = null!, Count = null!, ReadyText = null!;
    [Bound] private SceneObject Ring = null!, InUse = null!, Note = null!, Pieces = null!, Stars = null!, New = null!;
    [Bound] private Picture NoteIcon = null!, Currency = null!, Piece = null!, ReadyPiece = null!;
    [Bound] private Picture[] Star = null!;
    [Bound] private ProgressBar Bar = null!;
    [Bound] private Button Use = null!, Price = null!, Ready = null!;
    private InventoryCardInfo card_ = null!;

    /// <summary>The player wants to see more of it.</summary>
    public Action<InventoryCardInfo>? Pressed { get; set; }
    /// <summary>An emoji comes to hand in another way than things come into use.</summary>
    public Action<InventoryCardInfo>? EmojiChosen { get; set; }

    public void SetInfo(InventoryCardInfo card, bool isChosen)
    {
        card_ = card;
        Window.Show(card.Kind, card.Picture, card.Rarity);
        Title.UpdateTokenAndRefresh(card.Item.Title);
        // An equipped card keeps its ring without being selected; the "chosen" look follows
        // selection alone.
        Ring.SetActive(isChosen || card.State == InventoryCardState.EQUIPPED);
        GetComponent<Looks>()!.Set("chosen", isChosen);
        New.SetActive(card.IsNew);
        Stars.SetActive(card is { IsOwned: true, MaxLevel: > 1 });
        // Stars below the level are lit: level 2 lights indexes 0 and 1.
        for (var i = 0; i < Star.Length; i++) Star[i].Art = i < card.Level ? "Art/star" : "Art/star-empty";
        SetPurchaseState();
    }

    private void SetPurchaseState()
    {
        // Ready wins over equipped and owned. An equipped die at level 2 with 30 of 30 pieces
        // shows the Ready button, not InUse or Use, though its ring stays lit.
        var (state, isReady) = (card_.State, card_.CanUpgrade || card_.State == InventoryCardState.FRAGMENTS_COMPLETE);
        var isCollecting = state == InventoryCardState.FRAGMENTS_COLLECTING;
        InUse.SetActive(!isReady && state == InventoryCardState.EQUIPPED);
        Use.Object.SetActive(!isReady && state is InventoryCardState.OWNED or InventoryCardState.RENTED);
        Price.Object.SetActive(state == InventoryCardState.PURCHASE_MONEY);
        Ready.Object.SetActive(isReady);
        Pieces.SetActive(isCollecting);
        Note.SetActive(state == InventoryCardState.LOCKED);
        var piece = Art.Pictures.Find("fragment", card_.Rarity)!;
        if (isReady)
        {
            ReadyPiece.Art = piece;
            ReadyText.UpdateTokenAndRefresh(card_.CanUpgrade ? "UPGRADE_TOKEN" : "CLAIM_NOW_TOKEN");
        }
        if (isCollecting)
        {
            Piece.Art = piece;
            (Bar.Max, Bar.Value) = (card_.MaxFragments, card_.Fragments);
            Count.Text = $"{card_.Fragments}/{card_.MaxFragments}";
        }
        if (state == InventoryCardState.PURCHASE_MONEY)
        {
            Currency.Art = card_.Item.Price.purchaseWithNew == PurchaseType.CASH ? "Art/cash" : "Art/coin";
            Cost.Text = Utils.GetLocaleNumber(card_.Item.Price.amount);
        }
        if (state == InventoryCardState.LOCKED)
        {
            NoteIcon.Art = "Art/season-pass";
            NoteText.UpdateTokenAndRefresh("SEASON_PRIZE_TOKEN");
        }
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Pressed?.Invoke(card_);
    }

    private Task OnUse(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        // An emoji goes into a deck place, perhaps replacing another, so the listener must choose
        // where; other kinds are equipped at once.
        if (card_.Type != InventoryCardType.EMOJI) return InventoryController.Instance.Equip(button, card_);
        EmojiChosen?.Invoke(card_);
        return Task.CompletedTask;
    }

    private Task OnPrice(Button button) => InventoryController.Instance.Buy(button, card_);
    /// <summary>
    /// Ready covers two cases: CanUpgrade needs an owned item, so otherwise the pieces complete one
    /// that isn't owned yet.
    /// </summary>
    private Task OnReady(Button button) => card_.CanUpgrade ? InventoryController.Instance.Upgrade(button, card_) : InventoryController.Instance.PutTogether(button, card_);
}
