/*
 * Draws one thing of the inventory and carries out what its button offers. SetInfo keeps the card
 * and fills the general parts, then SetPurchaseState picks pieces, note, icon and words from the
 * card's state, IsReady and a loan for clips. A press goes to OnAct, which chooses anew and hands
 * over to InventoryController, InventoryAdsController, the card's Special or EmojiChosen. What the
 * button says and what it does are thus decided in two places that have to agree.
 */
namespace Duzu;

/// <summary>A thing in the inventory's grid. Cells are used again and again: everything is set each time.</summary>
public sealed class InventoryCardV2 : Component
{
    [Bound] private ItemWindow Window = null!;
    [Bound] private Label Title = null!, NoteText = null!, Count = null!, ActText = null!;
    [Bound] private SceneObject Ring = null!, Note = null!, Pieces = null!, Stars = null!, NewTag = null!, RentableTag = null!, SoldOutTag = null!;
    [Bound] private Picture NoteIcon = null!, Piece = null!, ActIcon = null!;
    [Bound] private Picture[] Star = null!;
    [Bound] private ProgressBar Bar = null!;
    [Bound] private Button Act = null!;
    /// <summary>The pieces come together. It ends by itself.</summary>
    [Bound] private Animator CardConvertAnimation = null!;
    /// <summary>
    /// Null until the first SetInfo, which must come before any press; IsReady and the handlers
    /// read it.
    /// </summary>
    private InventoryCardInfo card_ = null!;

    /// <summary>The player wants to see more of it.</summary>
    public Action<InventoryCardInfo>? Pressed { get; set; }
    /// <summary>An emoji comes to hand in another way than things come into use.</summary>
    public Action<InventoryCardInfo>? EmojiChosen { get; set; }

    /// <summary>There are enough pieces to put it together, or to make it better.</summary>
    private bool IsReady => card_.CanUpgrade || card_.State == InventoryCardState.FRAGMENTS_COMPLETE;

    public void SetInfo(InventoryCardInfo card, bool isChosen)
    {
        card_ = card;
        Window.Show(card.Kind, card.Picture, card.Rarity, isStill: true);
        Title.UpdateTokenAndRefresh(card.Item.Title);
        Ring.SetActive(isChosen || card.State == InventoryCardState.EQUIPPED);
        GetComponent<Looks>()!.Set("chosen", isChosen);
        NewTag.SetActive(card.IsNew);
        SoldOutTag.SetActive(card.IsSoldOut);
        foreach (var picture in Window.Object.GetComponentsInChildren<Picture>(true)) picture.Greyscale = card.IsSoldOut;
        RentableTag.SetActive(card.State == InventoryCardState.RENTED || InventoryController.Instance.LoanForClips(card) != null || RentItemController.Instance.GetPurchaseInfo(card.Kind, card.AssetId) != null);
        Stars.SetActive(card is { IsOwned: true, MaxLevel: > 1 });
        // Level 2 fills the stars at 0 and 1. A level beyond the last star just fills them all.
        for (var i = 0; i < Star.Length; i++) Star[i].Art = i < card.Level ? "Art/star" : "Art/star-empty";
        SetPurchaseState();
    }

    private void SetPurchaseState()
    {
        var (state, piece) = (card_.State, Art.Pictures.Find("fragment", card_.Rarity)!);
        Pieces.SetActive(state == InventoryCardState.FRAGMENTS_COLLECTING);
        (Piece.Art, Bar.Max, Bar.Value) = (piece, Math.Max(1, card_.MaxFragments), card_.Fragments);
        // Shows the maximum as it is, so it can read 0/0, while the bar above gets at least 1.
        Count.Text = $"{card_.Fragments}/{card_.MaxFragments}";

        // A thing in use that can be made better gives up this note, and shows the button instead.
        // Being sold out hides only the lock.
        var isInUse = state == InventoryCardState.EQUIPPED && !IsReady;
        Note.SetActive(isInUse || state == InventoryCardState.LOCKED && !card_.IsSoldOut);
        NoteIcon.Art = isInUse ? "Art/check" : "Art/lock";
        NoteText.UpdateTokenAndRefresh(isInUse ? "EQUIPPED_TOKEN" : card_.Category == InventoryAssetCategory.EVENTS ? "SEASON_PRIZE_TOKEN" : $"CATEGORY_{card_.Category}");

        var (price, loan) = (card_.Item.Price, InventoryController.Instance.LoanForClips(card_));
        var isForClips = state == InventoryCardState.PURCHASE_ADS || loan != null;
        // Overrules what the state said above: the button itself carries the count for clips,
        // unless IsReady puts its own words there.
        if (isForClips) Pieces.SetActive(false);
        // OnAct falls back to equipping, so hiding the button is what keeps a LOCKED thing, or one
        // already EQUIPPED, from getting there.
        Act.Object.SetActive(IsReady || isForClips || state is InventoryCardState.OWNED or InventoryCardState.RENTED or InventoryCardState.PURCHASE_MONEY or InventoryCardState.FEATURE_SPECIAL);
        Act.GetComponent<Looks>()!.Set("ready", IsReady);
        // The state PURCHASE_MONEY can come with several kinds of price: MONEY has no icon, CASH
        // has its own, and any other gets the coin.
        ActIcon.Object.SetActive(IsReady || isForClips || state != InventoryCardState.OWNED && price.purchaseWithNew != PurchaseType.MONEY);
        ActIcon.Art = IsReady ? piece : isForClips ? "Art/free-video" : state switch
        {
            InventoryCardState.RENTED => "Art/hourglass",
            InventoryCardState.FEATURE_SPECIAL => card_.Special!.Art,
            _ => price.purchaseWithNew == PurchaseType.CASH ? "Art/cash" : "Art/coin",
        };
        // The first that fits wins, so a loan goes before a price. With 2 of 5 clips watched it
        // reads 2/5.
        if (IsReady) ActText.UpdateTokenAndRefresh(card_.CanUpgrade ? "UPGRADE_TOKEN" : "CLAIM_NOW_TOKEN");
        else if (loan != null) ActText.UpdateTextAndRefresh($"{loan.Watched}/{loan.Clips}");
        else if (state == InventoryCardState.PURCHASE_ADS) ActText.UpdateTextAndRefresh($"{card_.Fragments}/{card_.MaxFragments}");
        else if (state == InventoryCardState.PURCHASE_MONEY) ActText.UpdateTextAndRefresh(InventoryController.PriceOf(price));
        else if (card_.Special is { Price.Length: > 0 } sale) ActText.UpdateTextAndRefresh(sale.Price);
        else ActText.UpdateTokenAndRefresh(state == InventoryCardState.FEATURE_SPECIAL ? card_.Special!.Token : "EQUIP_TOKEN");
    }

    private void OnPreviewButtonClicked()
    {
        SendButtonStat("asset_preview");
        Pressed?.Invoke(card_);
    }

    /// <summary>
    /// Plays the click too, so a handler calls it once for a press.
    /// </summary>
    private void SendButtonStat(string buttonName)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "inventory_popup", buttonName, $"{card_.Type}".ToLowerInvariant(), card_.Item.PackId);
    }

    /// <summary>
    /// The order counts: enough pieces go before clips, as in SetPurchaseState, so a finished thing
    /// is claimed and no further clip is shown. What is left over, such as OWNED and RENTED, is
    /// equipped.
    /// </summary>
    private Task OnAct(Button button) => card_ switch
    {
        { CanUpgrade: true } => OnUpgradeClicked(button),
        { State: InventoryCardState.FRAGMENTS_COMPLETE } => OnClaimClicked(button),
        _ when InventoryAdsController.IsAdsAvailable(card_) => WatchAds(),
        { State: InventoryCardState.PURCHASE_MONEY } => OnPurchaseClicked(button),
        { State: InventoryCardState.FEATURE_SPECIAL } => OnFeatureSpecialClicked(),
        _ => OnEquipClicked(button),
    };

    private Task OnUpgradeClicked(Button button)
    {
        SendButtonStat("upgrade");
        return InventoryController.Instance.OnUpgradeAssetClicked(button, card_);
    }

    private Task OnClaimClicked(Button button)
    {
        SendButtonStat("collectable_claim");
        // The animation is handed over, not played here: OnCompleteCollectibleClicked has the say
        // over when it starts.
        return InventoryController.Instance.OnCompleteCollectibleClicked(button, card_, () => CardConvertAnimation.Play("Convert"));
    }

    /// <summary>
    /// Finished as soon as the clip has been asked for. Progress is counted later, in the callback
    /// that TriggerAd passes on.
    /// </summary>
    private Task WatchAds()
    {
        SendButtonStat("watch_button");
        InventoryAdsController.TriggerAd(card_);
        return Task.CompletedTask;
    }

    private Task OnPurchaseClicked(Button button)
    {
        SendButtonStat("collectable_purchase");
        return InventoryController.Instance.OnPurchaseClicked(button, card_);
    }

    /// <summary>
    /// Relies on Special being there whenever the state is FEATURE_SPECIAL, as SetPurchaseState
    /// does.
    /// </summary>
    private Task OnFeatureSpecialClicked()
    {
        SendButtonStat($"feature_{card_.Special!.Feature}");
        card_.Special.Show();
        return Task.CompletedTask;
    }

    private Task OnEquipClicked(Button button)
    {
        SendButtonStat("collectable_equipped");
        // An emoji first needs a place in the deck, which the player picks, so it's only announced
        // here. Without a listener nothing happens.
        if (card_.Type != InventoryCardType.EMOJI) return InventoryController.Instance.OnEquipClicked(button, card_);
        EmojiChosen?.Invoke(card_);
        return Task.CompletedTask;
    }
}
