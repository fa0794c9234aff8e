/*
 * Shows the buttons, prices, pieces and remaining time for one card and passes the taps on to the
 * controllers. Show sets everything from the card and remembers it with its source for the click
 * handlers. While enabled, a change of the orders makes Refresh fetch the card anew and show it
 * again, and a timer keeps the remaining time current through ShowTime. When a loan runs out,
 * ShowTime has the orders rearranged.
 */
namespace Duzu;

/// <summary>Everything that the player can do with a thing, wherever it's shown large. It follows by itself when something has been done.</summary>
public sealed class ItemActions : Component
{
    [Bound] private SceneObject Pieces = null!, TimeLeft = null!, Locked = null!;
    [Bound] private Picture Piece = null!, BetterCurrency = null!, BorrowCurrency = null!, FindArt = null!;
    [Bound] private ProgressBar Bar = null!;
    [Bound] private Label Amount = null!, Time = null!, BetterText = null!, BetterCost = null!, BorrowText = null!, BorrowCost = null!, WatchText = null!, FindText = null!;
    [Bound] private Button Better = null!, Use = null!, Buy = null!, Borrow = null!, Watch = null!, Find = null!;
    [Bound] private CashCost Price = null!;
    private InventoryCardInfo? card_;
    /// <summary>
    /// Set by Show together with its button, which is visible only while this isn't null; the click
    /// handler relies on that.
    /// </summary>
    private RewardSource? source_;

    protected override void OnEnabled()
    {
        InventoryController.Instance.OnOrdersChanged += Refresh;
        Schedule(ShowTime, 1, 1);
    }

    protected override void OnDisabled()
    {
        // NullableInstance, because the controller may be gone already when this is disabled.
        if (InventoryController.NullableInstance is { } inventory) inventory.OnOrdersChanged -= Refresh;
        CancelAll();
    }

    private void Refresh()
    {
        // The card held here is from before the change, so it's looked up again by type and id. If
        // it isn't found, the view stays as it is.
        if (card_ != null && InventoryController.Instance.GetInventoryCardInfo(card_.Type, card_.AssetId) is { } card) Show(card);
    }

    public void Show(InventoryCardInfo card)
    {
        card_ = card;
        var (state, inventory) = (card.State, InventoryController.Instance);
        // Switched off before ShowTime runs at the end, which takes a visible time for a loan that
        // was running. Otherwise the time of the card shown before could pass for a loan of this
        // one that has just run out.
        TimeLeft.SetActive(false);
        var isWhole = state == InventoryCardState.FRAGMENTS_COMPLETE;
        // At the highest level nothing needs them, yet they are there.
        var isSurplus = card is { IsOwned: true, MaxFragments: 0, Fragments: > 0 };
        // The && binds first: a surplus is shown whatever the price, but pieces still to be
        // collected aren't shown for things that cost clips.
        Pieces.SetActive(isSurplus || card.MaxFragments > 0 && card.Item.Price.purchaseWithNew != PurchaseType.ADS);
        Piece.Art = Art.Pictures.Find("fragment", card.Rarity)!;
        (Bar.Max, Bar.Value) = (Math.Max(1, card.MaxFragments), card.Fragments);
        // Seven spare pieces read "+7", three of ten read "3 / 10". The bar's maximum is at least
        // 1, as a surplus has a MaxFragments of 0.
        Amount.Text = isSurplus ? $"+{card.Fragments}" : $"{card.Fragments} / {card.MaxFragments}";
        // Who lacks it is led to whoever gives it, or some of its pieces.
        source_ = card.Special ?? (state == InventoryCardState.FRAGMENTS_COLLECTING && Enum.TryParse<TokkaraPassReward.RewardType>(card.Kind, out var kind) ? RewardSources.Find(kind, card.AssetId) : null);
        // The card's own special source goes first. Otherwise one is looked up only while pieces
        // are being collected and if the kind is also the name of a reward type; in other cases
        // there is none.
        Find.Object.SetActive(source_ != null);
        if (source_ != null)
        {
            FindArt.Art = source_.Art;
            FindText.UpdateTokenAndRefresh(source_.Token);
        }
        // The lock is only for what has no source to lead the player to.
        Locked.SetActive(state == InventoryCardState.LOCKED && source_ == null);

        var upgrade = card.IsOwned ? inventory.GetUpgradeCostInfo(card) : null;
        // One button for two things: claiming what is whole, and upgrading what is owned. An
        // upgrade that isn't possible yet stays visible with its price, but can't be tapped.
        Better.Object.SetActive(isWhole || upgrade != null);
        Better.Interactable = isWhole || card.CanUpgrade;
        BetterText.UpdateTokenAndRefresh(isWhole ? "CLAIM_NOW_TOKEN" : "UPGRADE_TOKEN");
        SetPrice(upgrade, BetterCurrency, BetterCost);

        var isInUse = state is InventoryCardState.EQUIPPED or InventoryCardState.DECK_CARD;
        // What is in use keeps its button, disabled and with another text. Emojis and their packs
        // have none, as they are chosen through the deck.
        Use.Object.SetActive(card.Type is not (InventoryCardType.EMOJI or InventoryCardType.EMOJIPACK) && state is InventoryCardState.OWNED or InventoryCardState.RENTED or InventoryCardState.EQUIPPED);
        Use.Interactable = !isInUse;
        Use.Label!.UpdateTokenAndRefresh(isInUse ? "EQUIPPED_TOKEN" : "EQUIP_TOKEN");

        Buy.Object.SetActive(!card.IsOwned && card.Item.Price.purchaseWithNew is PurchaseType.COINS or PurchaseType.CASH or PurchaseType.MONEY);
        // SetPurchaseInfo comes first, so that for money the text from PriceOf is the one that
        // stays.
        Price.SetPurchaseInfo(card.Item.Price);
        // As the store says it.
        if (card.Item.Price.purchaseWithNew == PurchaseType.MONEY) Price.SetCost(InventoryController.PriceOf(card.Item.Price));

        Watch.Object.SetActive(InventoryAdsController.IsAdsAvailable(card));
        var loan = inventory.LoanForClips(card);
        // Without a loan, clips are counted as pieces: 2 of 5 pieces means 2 of 5 clips watched.
        var (watched, clips) = loan != null ? (loan.Watched, loan.Clips) : (card.Fragments, card.MaxFragments);
        WatchText.UpdateTokenAndRefresh(loan != null ? "WATCH_TO_BORROW" : "WATCH_TO_GET", new Dictionary<string, string> { ["NUM"] = $"{watched}", ["ALL"] = $"{clips}" });

        var rental = RentItemController.Instance.GetPurchaseInfo(card.Kind, card.AssetId);
        // Nobody pays for what a few clips lend.
        Borrow.Object.SetActive(rental != null && loan == null && RentItemController.Instance.SecondsLeft(card.Kind, card.AssetId) == 0);
        SetPrice(rental, BorrowCurrency, BorrowCost);
        // The configuration has milliseconds and the text wants seconds: 3,600,000 becomes 3,600,
        // an hour.
        if (rental != null) BorrowText.UpdateTokenAndRefresh("BORROW_TOKEN", new Dictionary<string, string> { ["TIME"] = Utils.FormatOneTime(RentItemController.Instance.getUserRentConfig().Find(card.Kind, card.AssetId)!.rentalDuration / 1000) });
        ShowTime();
    }

    /// <summary>
    /// Null hides both the currency and the amount, and leaves their old contents alone.
    /// </summary>
    private static void SetPrice(ItemPrice? price, Picture currency, Label cost)
    {
        currency.Object.SetActive(price != null);
        cost.Object.SetActive(price != null);
        if (price == null) return;
        currency.Art = price.purchaseWith == "cash" ? "Art/cash" : "Art/coin";
        cost.Text = Utils.GetLocaleNumber(price.amount);
    }

    /// <summary>
    /// Runs at the end of Show and then from the timer. The time is either what is left of a
    /// running loan or, if there is none, how long the offer of a loan for clips still stands.
    /// </summary>
    private void ShowTime()
    {
        if (card_ == null) return;
        var (inventory, wasBorrowed) = (InventoryController.Instance, TimeLeft.ActiveSelf);
        // For an owned card a loan no longer matters, so it counts as having no time left.
        var left = card_.IsOwned ? 0 : RentItemController.Instance.SecondsLeft(card_.Kind, card_.AssetId);
        var loan = inventory.LoanForClips(card_);
        var isOffered = left == 0 && loan is { Until: > 0 };
        TimeLeft.SetActive(left > 0 || isOffered);
        if (isOffered) Time.UpdateTokenAndRefresh("LOAN_OF_THE_DAY", new Dictionary<string, string> { ["TIME"] = Utils.FormatTwoTime((loan!.Until - Utils.MillisecondsNow()) / 1000).Trim() });
        else Time.UpdateTextAndRefresh(Utils.FormatTwoTime(left));
        // The time was visible at the last call and now there is none left: the loan has just
        // ended. Since TimeLeft is hidden by now, the next call doesn't rearrange again. An offer
        // that takes its place prevents it, too.
        if (left == 0 && wasBorrowed && !isOffered) inventory.RearrangeOrders();
    }

    private void Count(string button) => TW.StatsController.CountV2("button", 1, button, card_!.Kind, card_.AssetId);

    private void OnFeatureSpecialButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        Count("asset_preview_feature_special");
        source_!.Show();
    }

    /// <summary>
    /// The other half of the shared button: an owned card is upgraded, one that isn't owned is put
    /// together from its pieces.
    /// </summary>
    private Task OnUpgradeClicked(Button button) => card_!.IsOwned ? InventoryController.Instance.OnUpgradeAssetClicked(button, card_) : InventoryController.Instance.OnCompleteCollectibleClicked(button, card_);

    private Task EquipClicked(Button button)
    {
        Count("asset_preview_equip");
        return InventoryController.Instance.OnEquipClicked(button, card_!);
    }

    private Task OnBuyClicked(Button button) => InventoryController.Instance.OnPurchaseClicked(button, card_!);

    private void WatchAds()
    {
        TW.StatsController.CountV2("button", 1, "preview_popup", "watch_button", card_!.Kind, card_.AssetId, card_.Item.PackId);
        InventoryAdsController.TriggerAd(card_);
    }

    private Task OnBorrow(Button button) => InventoryController.Instance.Rent(button, card_!);
}
