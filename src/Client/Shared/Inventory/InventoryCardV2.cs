/*
 * Shows one thing of the inventory with its marks, its pieces and a single button for what can be
 * done with it now. SetInfo stores the card and fills the cell; SetPurchaseState then asks
 * FindOffer for the button's icon, label and handler. A press goes through OnAct, which asks
 * FindOffer again and runs the handler. The handlers count the press and pass the work on to the
 * controllers, the feature or the owner of the cell, so the cell itself changes nothing that the
 * player has.
 */
namespace Duzu;

/// <summary>A thing in the inventory's grid. Cells are used again and again: everything is set each time.</summary>
public sealed class InventoryCardV2 : Component
{
    private const string Clip = "Art/free-video";

    [Bound] private InventoryCardItem m_itemImage = null!;
    [Bound] private Label m_itemNameText = null!, LockedText = null!, ActText = null!;
    [Bound]
    private SceneObject Ring = null!, EquippedState = null!, LockedState = null!, Stars = null!, NewTag = null!, RentableTag = null!,
        SoldOutTag = null!, ArrowContainer = null!;
    [Bound] private Picture ActIcon = null!;
    [Bound] private Picture[] Star = null!;
    [Bound] private InventoryCardProgressBar m_progressBar = null!;
    [Bound] private Button Act = null!;
    /// <summary>The animation in which the pieces come together; it ends by itself.</summary>
    [Bound] private Animator CardConvertAnimation = null!;
    /// <summary>
    /// Null until the first SetInfo, which is why only the comparison there allows for null;
    /// everything else needs SetInfo to have run.
    /// </summary>
    private InventoryCardInfo m_cardInfo = null!;

    /// <summary>Called when the player wants to see more of the thing.</summary>
    public Action<InventoryCardInfo>? Pressed { get; set; }
    /// <summary>Called when the player chooses an emoji, which needs a place in the deck.</summary>
    public Action<InventoryCardInfo>? EmojiChosen { get; set; }

    /// <summary>Whether there are enough pieces to put the thing together, or to make it better.</summary>
    private bool IsReady => m_cardInfo.IsUpgradePossible || m_cardInfo.state == InventoryCardState.FRAGMENTS_COMPLETE;

    public void SetInfo(InventoryCardInfo card, bool isChosen)
    {
        // Compared before the new card is stored, so that a refresh of the same thing isn't
        // counted as another showing. In a fresh cell the old side is (null, null), which differs
        // from any card.
        if ((m_cardInfo?.type, m_cardInfo?.assetId) != (card.type, card.assetId)) Count(card);
        m_cardInfo = card;
        m_itemImage.SetImage(card, isStill: true);
        m_itemNameText.UpdateTokenAndRefresh(card.Item.Title);
        // The ring marks both the chosen thing and the one in use, while the "chosen" look below
        // is for the chosen one alone.
        Ring.SetActive(isChosen || card.state == InventoryCardState.EQUIPPED);
        GetComponent<Looks>()!.Set("chosen", isChosen);
        NewTag.SetActive(card.isNew);
        SoldOutTag.SetActive(card.isSoldOut);
        m_itemImage.GetComponent<BulkImageGrayScale>()!.SetGrayScale(card.isSoldOut);
        RentableTag.SetActive(InventoryController.Instance.IsRentableInventoryCard(card));
        Stars.SetActive(card is { IsOwned: true, MaxLevel: > 1 });
        // At level 2 the first two stars are filled and the others empty.
        for (var i = 0; i < Star.Length; i++) Star[i].Art = i < card.Level ? "Art/star" : "Art/star-empty";
        // Comes after m_cardInfo is stored, since IsReady and FindOffer read it from there.
        SetPurchaseState();
    }

    private static void Count(InventoryCardInfo card)
    {
        if (card.type == InventoryCardType.BOARD) InventoryController.CountBoardCard(card, isFromInventory: true);
        void Debug(string what, string genus = "") => TW.StatsController.CountV2("debug", 1, what, card.Kind, card.assetId, genus);
        if (card is { IsOwned: true, MaxLevel: > 1 }) Debug("level_ribbon");
        if (card.IsUpgradePossible) Debug("upgrade_animation", "inventory_card");
        if (card.state == InventoryCardState.FRAGMENTS_COMPLETE) Debug("claim_show", "inventory_card");
        // One card can send several of these: an owned thing at level 2 with enough pieces counts
        // its ribbon, its upgrade and, if there is a price, the currency and amount.
        if ((card.IsUpgradePossible || card.state == InventoryCardState.FRAGMENTS_COMPLETE)
            && InventoryController.Instance.GetUpgradeCostInfo(card) is { } price)
            TW.StatsController.CountV2("debug", 1, "inventory_card", "upgrade_" + price.Currency, card.Kind, card.assetId, $"{price.amount}");
        if (Art.Pictures.Named(card.Picture) == null) TW.StatsController.CountV2("debug", 1, "inventory_bundle_missing", card.Picture);
    }

    private void SetPurchaseState()
    {
        var (state, offer) = (m_cardInfo.state, FindOffer());
        // The icon tells clip offers from others, and covers both loans and things that are earned
        // by clips.
        var isForClips = offer is { Icon: Clip };
        // The mark gives way to the upgrade button when a thing in use can be made better.
        EquippedState.SetActive(state == InventoryCardState.EQUIPPED && !IsReady);
        // A locked thing that clips can lend shows the button instead of the lock, and a sold-out
        // one has its own tag.
        LockedState.SetActive(state == InventoryCardState.LOCKED && !m_cardInfo.isSoldOut && !isForClips);
        LockedText.UpdateTokenAndRefresh(m_cardInfo.Category == InventoryAssetCategory.EVENTS ? "SEASON_PRIZE_TOKEN" : $"CATEGORY_{m_cardInfo.Category}");
        // With a clip offer the button's label already shows a count, that of the clips, so the
        // bar for pieces stays hidden.
        if (state == InventoryCardState.FRAGMENTS_COLLECTING && !isForClips)
            m_progressBar.SetProgress(m_cardInfo.rarity, m_cardInfo.Fragments, m_cardInfo.MaxFragments);
        else m_progressBar.Object.SetActive(false);
        ArrowContainer.SetActive(m_cardInfo.IsUpgradePossible);

        Act.Object.SetActive(offer != null);
        // Icon and label may keep old values here, as the button is hidden; they're set again with
        // the next offer.
        if (offer == null) return;
        // When no clip is available, the button stays visible but can't be pressed.
        Act.Interactable = !isForClips || InventoryAdsController.IsAdsAvailable(m_cardInfo);
        Act.GetComponent<Looks>()!.Set("ready", IsReady);
        ActIcon.Object.SetActive(offer.Icon.Length > 0);
        ActIcon.Art = offer.Icon;
        // A token is looked up in the player's language, while Text, such as a price or "1/3", is
        // shown as it is.
        if (offer.Token.Length > 0) ActText.UpdateTokenAndRefresh(offer.Token);
        else ActText.UpdateTextAndRefresh(offer.Text);
    }

    /// <summary>What the button does, and says.</summary>
    private sealed record Offer(Func<Button, Task> Accept, string Icon, string Token = "", string Text = "");

    /// <summary>What can be done with the thing here; null for nothing.</summary>
    private Offer? FindOffer()
    {
        // The first match wins, so the order matters. Owned things with enough pieces offer the
        // upgrade even while in use, and a loan for clips comes before buying or equipping.
        var (card, price) = (m_cardInfo, m_cardInfo.Item.purchaseInfo);
        if (card.IsUpgradePossible) return new(OnUpgradeClicked, InventoryCardProgressBar.IconOf(card.rarity), "UPGRADE_TOKEN");
        // Upgrades are dealt with above, so IsReady can only mean FRAGMENTS_COMPLETE here.
        if (IsReady) return new(OnClaimClicked, InventoryCardProgressBar.IconOf(card.rarity), "CLAIM_NOW_TOKEN");
        if (InventoryController.Instance.LoanForClips(card) is { } loan) return new(WatchAds, Clip, Text: $"{loan.Watched}/{loan.Clips}");
        // Emojis are only chosen where not all of them are at hand.
        var isChosen = card.type is not (InventoryCardType.EMOJI or InventoryCardType.EMOJIPACK) || InventoryController.Instance.IsEligibleForEmojiRevamp();
        // States without an arm, such as EQUIPPED, LOCKED, DECK_CARD and FRAGMENTS_COLLECTING,
        // give null and so hide the button. PURCHASE_MONEY also covers coins and cash; real money
        // has no icon, because its price text stands alone.
        return card.state switch
        {
            InventoryCardState.PURCHASE_ADS => new(WatchAds, Clip, Text: $"{card.Fragments}/{card.MaxFragments}"),
            InventoryCardState.PURCHASE_MONEY => new(OnPurchaseClicked,
                price.purchaseWithNew switch { PurchaseType.MONEY => "", PurchaseType.CASH => "Art/cash", _ => "Art/coin" },
                Text: InventoryController.PriceOf(price)),
            InventoryCardState.FEATURE_SPECIAL when card.specialFeature is { } source =>
                new(OnFeatureSpecialClicked, source.Art, source.Price.Length > 0 ? "" : source.Token, source.Price),
            InventoryCardState.OWNED when isChosen => new(OnEquipClicked, "", "EQUIP_TOKEN"),
            InventoryCardState.RENTED when isChosen => new(OnEquipClicked, "Art/hourglass", "EQUIP_TOKEN"),
            _ => null,
        };
    }

    /// <summary>
    /// The offer is worked out anew at the press, so a loan that has changed since the cell was
    /// filled is taken into account.
    /// </summary>
    private Task OnAct(Button button) => FindOffer()?.Accept(button) ?? Task.CompletedTask;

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

    private Task OnUpgradeClicked(Button button)
    {
        SendButtonStat("upgrade");
        return InventoryController.Instance.OnUpgradeAssetClicked(button, m_cardInfo);
    }

    private Task OnClaimClicked(Button button)
    {
        SendButtonStat("collectable_claim");
        // The animation is handed over as a callback, so the controller determines when it starts.
        return InventoryController.Instance.OnCompleteCollectibleClicked(button, m_cardInfo, () => CardConvertAnimation.Play("Convert"));
    }

    private Task WatchAds(Button button)
    {
        SendButtonStat("watch_button");
        InventoryAdsController.TriggerAd(m_cardInfo);
        // The task ends at once, while the clip still runs: TriggerAd books the result in its own
        // callback.
        return Task.CompletedTask;
    }

    private Task OnPurchaseClicked(Button button)
    {
        SendButtonStat("collectable_purchase");
        return InventoryController.Instance.OnPurchaseClicked(button, m_cardInfo);
    }

    private Task OnFeatureSpecialClicked(Button button)
    {
        // FindOffer offers this handler only when specialFeature isn't null, which the "!" relies
        // on.
        SendButtonStat($"feature_{m_cardInfo.specialFeature!.Feature}");
        m_cardInfo.specialFeature.Show();
        return Task.CompletedTask;
    }

    private Task OnEquipClicked(Button button)
    {
        SendButtonStat("collectable_equipped");
        InventoryController.CountBoardEquipped(m_cardInfo, "inventory");
        // A single emoji goes to EmojiChosen, and nothing more happens if nobody listens; emoji
        // packs are equipped by the controller like other things.
        if (m_cardInfo.type != InventoryCardType.EMOJI) return InventoryController.Instance.OnEquipClicked(button, m_cardInfo);
        EmojiChosen?.Invoke(m_cardInfo);
        return Task.CompletedTask;
    }
}
