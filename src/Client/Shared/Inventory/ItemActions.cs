namespace Duzu;

/// <summary>An additional button, for a popup that shows a thing and knows a way to it.</summary>
/// <param name="buttonClickAction">Called once the popup has been closed.</param>
/// <param name="buttonActionText">The token of the button's text.</param>
public sealed record CustomActionButtonData(Action buttonClickAction, string buttonActionText);

/// <summary>Everything that the player can do with a thing, wherever it's shown large. It follows by itself when something has been done.</summary>
public sealed class ItemActions : Component
{
    [Bound] private SceneObject FragmentsLayer = null!, TimeLeftLayer = null!, Locked = null!;
    [Bound] private Picture Piece = null!, UpgradeCurrencyImg = null!, ClaimCurrencyImg = null!, RentCurrencyImg = null!, m_featureIcon = null!;
    /// <summary>
    /// The bar of the pieces: blue while some are missing, under a green one when there are enough, and under a third when no level needs them.
    /// </summary>
    [Bound] private ProgressBar FragmentsProgressBlueBar = null!;
    [Bound] private SceneObject FragmentsProgressGreenBar = null!, FragmentProgressGradientBar = null!;
    [Bound]
    private Label FragmentsProgressString = null!, TimeLeftText = null!, UpgradeAmountText = null!, ClaimAmountText = null!, rentDurationText = null!,
        RentAmountText = null!, watchAdEnabledText = null!, watchAdDisabledText = null!, FeatureSpecialText = null!;
    [Bound]
    private Button UpgradeButton = null!, ConvertButton = null!, EquipButton = null!, BuyButton = null!, RentButton = null!, WatchAdsButton = null!,
        FeatureSpecialButton = null!, externalActionButton = null!;
    [Bound] private CashCost buyText = null!;
    private InventoryCardInfo? card_;
    private RewardSource? source_;
    private CustomActionButtonData? onActionButtonData;
    /// <summary>
    /// Told when the thing has come into use, or the player leaves for the feature that gives it: a popup that shows only this thing can close.
    /// </summary>
    public event Action? Finished;
    /// <summary>The place where the player has found the thing, for statistics.</summary>
    public string Source { get; set; } = "inventory";
    /// <summary>The pack as which the thing has just been bought, for statistics.</summary>
    public string Pack { get; set; } = "";

    /// <summary>Adds a button that is shown when the thing can't be had in any other way; null for none.</summary>
    public void SetExternalAction(CustomActionButtonData? buttonData) => onActionButtonData = buttonData;

    protected override void OnEnabled()
    {
        Follow(InventoryController.Instance.OnInventoryUpdate, Refresh);
        Schedule(ShowTime, 1, 1);
    }

    protected override void OnDisabled()
    {
        CancelAll();
    }

    private void Refresh()
    {
        if (card_ != null && InventoryController.Instance.GetInventoryCardInfo(card_.type, card_.assetId) is { } card) Show(card);
    }

    public void Show(InventoryCardInfo card)
    {
        card_ = card;
        TimeLeftLayer.SetActive(false);
        SetFragmentsProgress(card);
        SetFeatureSpecial(card);
        SetupUpgradeInfo(card);
        SetClaimInfo(card);
        SetEquipButton(card);
        SetBuyButton(card);
        var loan = InventoryController.Instance.LoanForClips(card);
        SetAdsProgress(card, loan);
        SetRental(card, loan);
        ShowTime();
    }

    private void SetFragmentsProgress(InventoryCardInfo card)
    {
        // At the highest level pieces are of no use, but the player may have some.
        var isSurplus = card is { IsOwned: true, MaxFragments: 0, Fragments: > 0 };
        FragmentsLayer.SetActive(isSurplus || card.MaxFragments > 0 && card.Item.purchaseInfo.purchaseWithNew != PurchaseType.ADS);
        Piece.Art = Art.Pictures.Find("fragment", card.rarity)!;
        (FragmentsProgressBlueBar.Max, FragmentsProgressBlueBar.Value) = (Math.Max(1, card.MaxFragments), card.Fragments);
        FragmentProgressGradientBar.SetActive(isSurplus);
        FragmentsLayer.GetComponent<Animator>()!.Play(isSurplus ? "Max" : "Rest");
        FragmentsProgressGreenBar.SetActive(!isSurplus && card.Fragments >= card.MaxFragments);
        FragmentsProgressString.Text = isSurplus ? $"+{card.Fragments}" : $"{card.Fragments} / {card.MaxFragments}";
    }

    /// <summary>Shows the button that leads to the feature with the thing, or with pieces of it. Without one, shows that the thing is locked.</summary>
    private void SetFeatureSpecial(InventoryCardInfo card)
    {
        source_ = card.specialFeature
            ?? (card.state == InventoryCardState.FRAGMENTS_COLLECTING && Enum.TryParse<TokkaraPassReward.RewardType>(card.Kind, out var kind)
                ? RewardSources.Find(kind, card.assetId)
                : null);
        FeatureSpecialButton.Object.SetActive(source_ != null);
        var isLocked = card.state == InventoryCardState.LOCKED && source_ == null;
        Locked.SetActive(isLocked && onActionButtonData == null && card.type != InventoryCardType.EMOJI);
        externalActionButton.Object.SetActive(isLocked && onActionButtonData != null);
        if (onActionButtonData != null) externalActionButton.Label!.UpdateTokenAndRefresh(onActionButtonData.buttonActionText);
        if (source_ == null) return;
        m_featureIcon.Art = source_.Art;
        FeatureSpecialText.UpdateTokenAndRefresh(source_.Token);
    }

    private void SetupUpgradeInfo(InventoryCardInfo card)
    {
        var upgrade = card.IsOwned ? InventoryController.Instance.GetUpgradeCostInfo(card) : null;
        UpgradeButton.Object.SetActive(upgrade != null || card.IsUpgradePossible);
        UpgradeButton.Interactable = card.IsUpgradePossible;
        SetPrice(upgrade, UpgradeCurrencyImg, UpgradeAmountText);
    }

    /// <summary>Offers to put the thing together once all its pieces are there.</summary>
    private void SetClaimInfo(InventoryCardInfo card)
    {
        ConvertButton.Object.SetActive(card.state == InventoryCardState.FRAGMENTS_COMPLETE);
        SetPrice(InventoryController.Instance.GetUpgradeCostInfo(card), ClaimCurrencyImg, ClaimAmountText);
    }

    private void SetEquipButton(InventoryCardInfo card)
    {
        var state = card.state;
        var isInUse = state is InventoryCardState.EQUIPPED or InventoryCardState.DECK_CARD;
        EquipButton.Object.SetActive(card.type is not (InventoryCardType.EMOJI or InventoryCardType.EMOJIPACK)
            && state is InventoryCardState.OWNED or InventoryCardState.RENTED or InventoryCardState.EQUIPPED);
        EquipButton.Interactable = !isInUse;
        EquipButton.Label!.UpdateTokenAndRefresh(isInUse ? "EQUIPPED_TOKEN" : "EQUIP_TOKEN");
    }

    private void SetBuyButton(InventoryCardInfo card)
    {
        var price = card.Item.purchaseInfo;
        // Emojis are sold by the pack, and what only bundles have is no product.
        BuyButton.Object.SetActive(!card.IsOwned && card.type != InventoryCardType.EMOJI
            && price is { purchaseWithNew: PurchaseType.COINS or PurchaseType.CASH } or { purchaseWithNew: PurchaseType.MONEY, packageId.Length: > 0 });
        buyText.SetPurchaseInfo(price);
        // As the store says it.
        if (price.purchaseWithNew == PurchaseType.MONEY) buyText.SetCost(InventoryController.PriceOf(price));
    }

    private void SetAdsProgress(InventoryCardInfo card, ClipLoan? loan)
    {
        var isAdsAvailable = InventoryAdsController.IsAdsAvailable(card);
        WatchAdsButton.Object.SetActive(InventoryAdsController.IsForClips(card));
        WatchAdsButton.Interactable = isAdsAvailable;
        watchAdEnabledText.Object.SetActive(isAdsAvailable);
        watchAdDisabledText.Object.SetActive(!isAdsAvailable);
        var (watched, clips) = loan != null ? (loan.Watched, loan.Clips) : (card.Fragments, card.MaxFragments);
        watchAdEnabledText.UpdateTokenAndRefresh(loan != null ? "WATCH_TO_BORROW" : "WATCH_TO_GET", ("NUM", $"{watched}"), ("ALL", $"{clips}"));
    }

    private void SetRental(InventoryCardInfo card, ClipLoan? loan)
    {
        var rental = RentItemController.Instance.GetPurchaseInfo(card.Kind, card.assetId);
        // Nobody pays for what a few clips lend.
        RentButton.Object.SetActive(rental != null && loan == null && RentItemController.Instance.SecondsLeft(card.Kind, card.assetId) == 0);
        SetPrice(rental, RentCurrencyImg, RentAmountText);
        if (rental != null) rentDurationText.UpdateTokenAndRefresh("BORROW_TOKEN", ("TIME", RentItemController.Instance.TimeOf(card)));
    }

    private static void SetPrice(ItemPrice? price, Picture currency, Label cost)
    {
        currency.Object.SetActive(price != null);
        cost.Object.SetActive(price != null);
        if (price == null) return;
        currency.Art = price.purchaseWith == "cash" ? "Art/cash" : "Art/coin";
        cost.Text = Utils.GetLocaleNumber(price.amount);
    }

    private void ShowTime()
    {
        if (card_ == null) return;
        var (inventory, wasBorrowed) = (InventoryController.Instance, TimeLeftLayer.ActiveSelf);
        var left = card_.IsOwned ? 0 : RentItemController.Instance.SecondsLeft(card_.Kind, card_.assetId);
        var loan = inventory.LoanForClips(card_);
        var isOffered = left == 0 && loan is { Until: > 0 };
        TimeLeftLayer.SetActive(left > 0 || isOffered);
        if (isOffered)
            TimeLeftText.UpdateTokenAndRefresh("END_TIMER_TOKEN", ("NUM", LobbyCard.TimeText(Utils.GetTimeRemaining(loan!.Until) / 1000)));
        else TimeLeftText.UpdateTextAndRefresh(LobbyCard.TimeText(left));
        if (left == 0 && wasBorrowed && !isOffered) inventory.RearrangeOrders();
    }

    private void Count(string button) => TW.StatsController.CountV2("button", 1, button, card_!.Kind, card_.assetId, Source, Pack);

    private void OnFeatureSpecialButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        Count("asset_preview_feature_special");
        var source = source_!;
        // The feature's popup may be open behind this one.
        Finished?.Invoke();
        source.Show();
    }

    private void OnClickExternalActionButton()
    {
        var action = onActionButtonData!.buttonClickAction;
        PopupController.Instance.HidePopup(Object.GetComponentInParent<PopupComponent>()!.Object);
        action();
    }

    private Task Upgrade(Button button) => InventoryController.Instance.OnUpgradeAssetClicked(button, card_!);

    private Task Claim(Button button) => InventoryController.Instance.OnCompleteCollectibleClicked(button, card_!);

    private async Task Equip(Button button)
    {
        Count("asset_preview_equip");
        var card = card_!;
        InventoryController.CountBoardEquipped(card, "preview_popup");
        await InventoryController.Instance.OnEquipClicked(button, card);
        // Whoever has gone on to another thing meanwhile is looking at that one.
        if (card_ is { } shown && (shown.type, shown.assetId) == (card.type, card.assetId)
            && InventoryController.Instance.GetInventoryCardInfo(card.type, card.assetId) is { state: InventoryCardState.EQUIPPED })
            Finished?.Invoke();
    }

    private Task OnBuyClicked(Button button) => InventoryController.Instance.OnPurchaseClicked(button, card_!, "inventory_purchase_preview");

    private void WatchAds()
    {
        TW.StatsController.CountV2("button", 1, "preview_popup", "watch_button", card_!.Kind, card_.assetId, card_.Item.viewName);
        InventoryAdsController.TriggerAd(card_);
    }

    private Task OnRentClicked(Button button) => InventoryController.Instance.Rent(button, card_!);
}
