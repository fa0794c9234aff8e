namespace Duzu;

/// <summary>A thing in the inventory's grid. Cells are used again and again: everything is set each time.</summary>
public sealed class InventoryCardV2 : Component
{
    [Bound] private InventoryCardItem m_itemImage = null!;
    [Bound] private Label m_itemNameText = null!, LockedText = null!, ActText = null!;
    [Bound] private SceneObject Ring = null!, EquippedState = null!, LockedState = null!, Stars = null!, NewTag = null!, RentableTag = null!,
        SoldOutTag = null!, ArrowContainer = null!;
    [Bound] private Picture ActIcon = null!;
    [Bound] private Picture[] Star = null!;
    [Bound] private InventoryCardProgressBar m_progressBar = null!;
    [Bound] private Button Act = null!;
    /// <summary>The pieces come together. It ends by itself.</summary>
    [Bound] private Animator CardConvertAnimation = null!;
    private InventoryCardInfo m_cardInfo = null!;

    /// <summary>The player wants to see more of it.</summary>
    public Action<InventoryCardInfo>? Pressed { get; set; }
    /// <summary>An emoji comes to hand in another way than things come into use.</summary>
    public Action<InventoryCardInfo>? EmojiChosen { get; set; }

    /// <summary>Whether there are enough pieces to put the thing together, or to make it better.</summary>
    private bool IsReady => m_cardInfo.IsUpgradePossible || m_cardInfo.state == InventoryCardState.FRAGMENTS_COMPLETE;

    public void SetInfo(InventoryCardInfo card, bool isChosen)
    {
        if (card.type == InventoryCardType.BOARD && m_cardInfo?.assetId != card.assetId) InventoryController.CountBoardCard(card, isFromInventory: true);
        m_cardInfo = card;
        m_itemImage.SetImage(card, isStill: true);
        m_itemNameText.UpdateTokenAndRefresh(card.Item.Title);
        Ring.SetActive(isChosen || card.state == InventoryCardState.EQUIPPED);
        GetComponent<Looks>()!.Set("chosen", isChosen);
        NewTag.SetActive(card.isNew);
        SoldOutTag.SetActive(card.isSoldOut);
        m_itemImage.GetComponent<BulkImageGrayScale>()!.SetGrayScale(card.isSoldOut);
        RentableTag.SetActive(InventoryController.Instance.IsRentableInventoryCard(card));
        Stars.SetActive(card is { IsOwned: true, MaxLevel: > 1 });
        for (var i = 0; i < Star.Length; i++) Star[i].Art = i < card.Level ? "Art/star" : "Art/star-empty";
        SetPurchaseState();
    }

    private void SetPurchaseState()
    {
        var state = m_cardInfo.state;
        SetProgressBar();

        var (price, loan) = (m_cardInfo.Item.purchaseInfo, InventoryController.Instance.LoanForClips(m_cardInfo));
        var isForClips = state == InventoryCardState.PURCHASE_ADS || loan != null;
        EquippedState.SetActive(state == InventoryCardState.EQUIPPED && !IsReady);
        LockedState.SetActive(state == InventoryCardState.LOCKED && !m_cardInfo.isSoldOut && !isForClips);
        LockedText.UpdateTokenAndRefresh(m_cardInfo.Category == InventoryAssetCategory.EVENTS ? "SEASON_PRIZE_TOKEN" : $"CATEGORY_{m_cardInfo.Category}");
        if (isForClips) m_progressBar.Object.SetActive(false);
        Act.Interactable = IsReady || !isForClips || InventoryAdsController.IsAdsAvailable(m_cardInfo);
        ArrowContainer.SetActive(m_cardInfo.IsUpgradePossible);
        Act.Object.SetActive(IsReady || isForClips
            || state is InventoryCardState.PURCHASE_MONEY or InventoryCardState.FEATURE_SPECIAL
            // Emojis are only chosen where not all of them are at hand.
            || state is InventoryCardState.OWNED or InventoryCardState.RENTED
                && (m_cardInfo.type is not (InventoryCardType.EMOJI or InventoryCardType.EMOJIPACK)
                    || InventoryController.Instance.IsEligibleForEmojiRevamp()));
        Act.GetComponent<Looks>()!.Set("ready", IsReady);
        ActIcon.Object.SetActive(IsReady || isForClips || state != InventoryCardState.OWNED && price.purchaseWithNew != PurchaseType.MONEY);
        ActIcon.Art = IsReady ? InventoryCardProgressBar.IconOf(m_cardInfo.rarity) : isForClips ? "Art/free-video" : state switch
        {
            InventoryCardState.RENTED => "Art/hourglass",
            InventoryCardState.FEATURE_SPECIAL => m_cardInfo.specialFeature!.Art,
            _ => price.purchaseWithNew == PurchaseType.CASH ? "Art/cash" : "Art/coin",
        };
        if (IsReady) ActText.UpdateTokenAndRefresh(m_cardInfo.IsUpgradePossible ? "UPGRADE_TOKEN" : "CLAIM_NOW_TOKEN");
        else if (loan != null) ActText.UpdateTextAndRefresh($"{loan.Watched}/{loan.Clips}");
        else if (state == InventoryCardState.PURCHASE_ADS) ActText.UpdateTextAndRefresh($"{m_cardInfo.Fragments}/{m_cardInfo.MaxFragments}");
        else if (state == InventoryCardState.PURCHASE_MONEY) ActText.UpdateTextAndRefresh(InventoryController.PriceOf(price));
        else if (m_cardInfo.specialFeature is { Price.Length: > 0 } sale) ActText.UpdateTextAndRefresh(sale.Price);
        else ActText.UpdateTokenAndRefresh(state == InventoryCardState.FEATURE_SPECIAL ? m_cardInfo.specialFeature!.Token : "EQUIP_TOKEN");
    }

    private void SetProgressBar()
    {
        if (m_cardInfo.state == InventoryCardState.FRAGMENTS_COLLECTING)
            m_progressBar.SetProgress(m_cardInfo.rarity, m_cardInfo.Fragments, m_cardInfo.MaxFragments);
        else m_progressBar.Object.SetActive(false);
    }

    private void OnPreviewButtonClicked()
    {
        SendButtonStat("asset_preview");
        Pressed?.Invoke(m_cardInfo);
    }

    private void SendButtonStat(string buttonName)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "inventory_popup", buttonName, $"{m_cardInfo.type}".ToLowerInvariant(), m_cardInfo.Item.viewName);
    }

    private Task OnAct(Button button) => m_cardInfo switch
    {
        { IsUpgradePossible: true } => OnUpgradeClicked(button),
        { state: InventoryCardState.FRAGMENTS_COMPLETE } => OnClaimClicked(button),
        _ when InventoryAdsController.IsForClips(m_cardInfo) => WatchAds(),
        { state: InventoryCardState.PURCHASE_MONEY } => OnPurchaseClicked(button),
        { state: InventoryCardState.FEATURE_SPECIAL } => OnFeatureSpecialClicked(),
        _ => OnEquipClicked(button),
    };

    private Task OnUpgradeClicked(Button button)
    {
        SendButtonStat("upgrade");
        return InventoryController.Instance.OnUpgradeAssetClicked(button, m_cardInfo);
    }

    private Task OnClaimClicked(Button button)
    {
        SendButtonStat("collectable_claim");
        return InventoryController.Instance.OnCompleteCollectibleClicked(button, m_cardInfo, () => CardConvertAnimation.Play("Convert"));
    }

    private Task WatchAds()
    {
        SendButtonStat("watch_button");
        InventoryAdsController.TriggerAd(m_cardInfo);
        return Task.CompletedTask;
    }

    private Task OnPurchaseClicked(Button button)
    {
        SendButtonStat("collectable_purchase");
        return InventoryController.Instance.OnPurchaseClicked(button, m_cardInfo);
    }

    private Task OnFeatureSpecialClicked()
    {
        SendButtonStat($"feature_{m_cardInfo.specialFeature!.Feature}");
        m_cardInfo.specialFeature.Show();
        return Task.CompletedTask;
    }

    private Task OnEquipClicked(Button button)
    {
        SendButtonStat("collectable_equipped");
        InventoryController.CountBoardEquipped(m_cardInfo, "inventory");
        if (m_cardInfo.type != InventoryCardType.EMOJI) return InventoryController.Instance.OnEquipClicked(button, m_cardInfo);
        EmojiChosen?.Invoke(m_cardInfo);
        return Task.CompletedTask;
    }
}
