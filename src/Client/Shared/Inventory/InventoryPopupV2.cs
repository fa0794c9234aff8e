namespace Duzu;

/// <summary>Everything there is to own, a kind at a time.</summary>
public sealed class InventoryPopupV2 : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>
    /// For the thing that a broad window shows large: the height of its buttons, and the most buttons that leave room for its description.
    /// </summary>
    private const int DetailsButtonHeight = 116, MaxActionsBelowReason = 2;
    private const float SearchModeTime = .3f;

    [Bound] private Label assetsName = null!, Description = null!;
    [Bound] private CellList FLayer = null!;
    [Bound] private SceneObject Nothing = null!;
    /// <summary>The page of boosters, which aren't looks: they have cards of their own, and nothing to search.</summary>
    [Bound] private SceneObject m_boosterTab = null!;
    [Bound] private ItemPreviewComponent Large = null!;
    [Bound] private ItemActions Actions = null!;
    private InventoryLayout layout_ = null!;
    private List<InventoryCardInfo> cards_ = [];
    private InventoryCardType m_activeCardType = InventoryCardType.DICE;
    private InventoryAssetCategory m_activeCategory;
    private InventoryItemRarity m_activeRarity;
    private bool m_searchMode;
    private (InventoryCardType Type, string AssetId) chosen_;

    protected override void OnCreated()
    {
        layout_ = Object.GetComponentInChildren<InventoryLayout>(true)!;
        foreach (var button in Actions.Object.GetComponentsInChildren<Button>(true)) button.Frame.Height = DetailsButtonHeight;
        layout_.Changed += RefreshCells;
        layout_.m_emojiInventoryV2.Init(layout_.m_emojiDeckView);
        FLayer.Fill = (index, cell) => Fill(cell.GetComponent<InventoryCardV2>()!, cards_[index]);
        FLayer.ItemOf = index => (cards_[index].type, cards_[index].assetId);
        layout_.m_mainTabSelection.Init(type => OnAssetTypeSelection(type, InventoryController.Instance.FirstCategory));
        layout_.m_subTabSelection.Init(OnSubTypeSelection);
        layout_.m_raritySelection.Init(OnRaritySelection);
        layout_.m_searchInput.Changed += _ => OnSearchValueChanged();
    }

    /// <summary>Chooses what the inventory shows first; called before it opens.</summary>
    public void Init(InventoryCardType type, InventoryAssetCategory subType = InventoryAssetCategory.NONE)
    {
        layout_.m_mainTabSelection.ActivateTab(type);
        (m_activeCardType, m_activeCategory, m_activeRarity, chosen_) = (type, subType, InventoryItemRarity.NONE, default);
        ClearSearch();
    }

    public void OnPopupEnable()
    {
        // Events that bring things may have begun or ended.
        InventoryController.Instance.RearrangeOrders();
        Follow(InventoryController.Instance.OnInventoryUpdate, RefreshCells);
        ShowKind();
    }

    /// <summary>Brings the popup to the front: it's open already, perhaps behind the window of one of its things.</summary>
    internal void ComeToFront()
    {
        if (!PopupComponent.IsActive) return;
        PopupController.Instance.HidePopup(POPUPS.ASSET_PREVIEW_POPUP);
        PopupController.Instance.ComeToFront(Object);
        ShowKind();
    }

    public void OnPopupDisable()
    {
        layout_.m_emojiInventoryV2.TryCancelEmojiReplaceMode();
        SeeEmojis();
        Large.Stop();
        InventoryController.Instance.Leave();
    }

    /// <summary>Counts all emojis as seen: they come by the dozen, and there is no more to them than the grid shows.</summary>
    private void SeeEmojis()
    {
        if (m_activeCardType == InventoryCardType.EMOJIPACK) InventoryController.Instance.See(cards_);
    }

    public override bool OnBack() => ConsumeBackAction();

    private bool ConsumeBackAction()
    {
        if (layout_.m_emojiInventoryV2.TryCancelEmojiReplaceMode()) return true;
        if (layout_.m_searchInput.Text.Length == 0) return false;
        layout_.m_searchInput.Text = "";
        return true;
    }

    private void Count(string change)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "inventory_popup", change, $"{m_activeCardType}".ToLowerInvariant(), $"{m_activeCategory}".ToLowerInvariant(),
            $"{m_activeRarity}".ToLowerInvariant());
    }

    private void OnAssetTypeSelection(InventoryCardType type, InventoryAssetCategory subType)
    {
        SeeEmojis();
        Init(type, subType);
        Count("main_tab_change");
        if (type == InventoryCardType.BOOSTER) TW.StatsController.CountV2("popup", 1, "booster_inventory_popup", "inventory_tab_booster");
        ShowKind();
    }

    private void OnSubTypeSelection(InventoryAssetCategory category)
    {
        // There may be none of the rarity that was chosen.
        (m_activeCategory, m_activeRarity) = (category, InventoryItemRarity.NONE);
        Count("sub_tab_change");
        ClearSearch();
        OnSearchValueChanged();
    }

    private void OnRaritySelection(InventoryItemRarity rarity)
    {
        m_activeRarity = rarity;
        Count("rarity_change");
        ClearSearch();
        OnSearchValueChanged();
    }

    /// <summary>Empties the search: who chooses again has given up looking for a name.</summary>
    private void ClearSearch()
    {
        if (layout_.m_searchInput.Text.Length == 0) return;
        SetSearchMode(false);
        layout_.m_searchInput.SetSilently("");
        TW.StatsController.CountV2("button", 1, "inventory_popup", "search_value_changed", $"{m_activeCardType}".ToLowerInvariant());
    }

    private void OnSearchValueChanged()
    {
        SetSearchMode(layout_.m_searchInput.Text.Trim().Length > 0);
        RefreshCells();
        if (cards_.Count > 0) FLayer.ScrollTo(0);
    }

    /// <summary>Begins or ends a search. It goes through everything of the kind, so category and rarity fold up.</summary>
    private void SetSearchMode(bool on)
    {
        if (on == m_searchMode) return;
        m_searchMode = on;
        layout_.m_searchInput.GetComponent<Looks>()!.Set("searching", on);
        layout_.m_subTabSelection.SetSearchMode(on, SearchModeTime);
        layout_.m_raritySelection.Frame.Scale(new System.Numerics.Vector2(1, on ? 0 : 1), SearchModeTime);
    }

    private void OnShowAll() => OnSubTypeSelection(InventoryAssetCategory.NONE);

    private void ShowKind()
    {
        if (m_activeCardType == InventoryCardType.EMOJIPACK) layout_.m_emojiInventoryV2.OnTabSelected();
        else layout_.m_emojiInventoryV2.OnTabDeselected();
        EnableTrailView(m_activeCardType);
        layout_.m_collectionText.UpdateTokenAndRefresh(InventoryHelper.GetCollectionToken(m_activeCardType));
        var areLooks = m_activeCardType != InventoryCardType.BOOSTER;
        m_boosterTab.SetActive(!areLooks);
        foreach (var part in new[]
        {
            layout_.m_searchInput.Object, layout_.m_raritySelection.Object, layout_.m_collectionDataText.Object,
            layout_.m_subTabSelection.Object, FLayer.Object,
        })
            part.SetActive(areLooks);
        // This fills the list, too.
        layout_.HasDetails = areLooks;
        if (cards_.Count > 0) FLayer.ScrollTo(0);
    }

    /// <summary>Shows the switch for trails beside the pawns that leave them.</summary>
    private void EnableTrailView(InventoryCardType type) => layout_.trailComponent.Object.SetActive(type == InventoryCardType.PAWN);

    private void RefreshCells()
    {
        if (!PopupComponent.IsActive) return;
        var (lent, all, search) = (ShowLtvOffer(), ShowSelections(), layout_.m_searchInput.Text.Trim());
        // Whoever looks for a name wants to find it, whatever else is chosen.
        var cards = search.Length > 0
            ? InventoryHelper.GetSearchResult(m_activeCardType, search)
            : all.FindAll(card => m_activeRarity == InventoryItemRarity.NONE || InventoryHelper.GetRarityFromText(card.rarity) == m_activeRarity);
        SetCollectionText(search.Length > 0 ? cards.Count : -1, all);
        // What is lent for clips stands above the list.
        if (search.Length == 0) cards.RemoveAll(card => lent.Contains(card.assetId));
        InventoryController.Instance.ResetRedDotState(m_activeCardType);
        layout_.m_mainTabSelection.ShowRedDots();
        var hasSomeAtHand = search.Length == 0 && m_activeCategory == InventoryAssetCategory.OWNED && AtHand > 0;
        Nothing.SetActive(cards.Count == 0 && !hasSomeAtHand && m_activeCardType != InventoryCardType.BOOSTER);
        layout_.m_emojiInventoryV2.SetUpEmojiDeck();
        SetCards(cards);
    }

    /// <summary>How many emojis stand above the others, ready for the next game.</summary>
    private int AtHand => m_activeCardType == InventoryCardType.EMOJIPACK ? InventoryController.Instance.ChosenEmojis.Count : 0;

    /// <summary>Says how many things a search has found, or how many of those listed the player has.</summary>
    private void SetCollectionText(int found, List<InventoryCardInfo> all)
    {
        // Packs and what is at hand aren't among the emojis of the grid.
        var counted = m_activeCardType == InventoryCardType.EMOJIPACK && m_activeCategory == InventoryAssetCategory.NONE
            && InventoryController.Instance.IsEligibleForEmojiRevamp()
            ? InventoryController.Instance.GetOrders(InventoryCardType.EMOJI)
            : all;
        if (found >= 0) layout_.m_collectionDataText.UpdateTokenAndRefresh("SEARCH_RESULT_TOKEN", ("COUNT", $"{found}"));
        else if (m_activeCategory != InventoryAssetCategory.NONE)
        {
            var count = m_activeCategory == InventoryAssetCategory.OWNED
                ? $"{AtHand + counted.Count}"
                : $"{counted.Count(card => card.IsOwned)}/{counted.Count}";
            layout_.m_collectionDataText.UpdateTextAndRefresh($"{LanguageManager.Instance.GetText($"CATEGORY_{m_activeCategory}")} {count}");
        }
        else layout_.m_collectionDataText.UpdateTokenAndRefresh("OWNED_COUNT_TOKEN",
            ("COUNT", $"{counted.Count(card => card.IsOwned)}"), ("ALL", $"{counted.Count}"));
    }

    private void SetCards(List<InventoryCardInfo> cards)
    {
        var isSame = cards.Count == cards_.Count;
        cards_ = cards;
        ShowDetails();
        if (isSame) FLayer.Refresh();
        else FLayer.Count = cards.Count;
    }

    /// <summary>Shows what is lent for clips; a broad window has no room for it: there it's the first of the cards.</summary>
    /// <returns>What is lent, if anything.</returns>
    private string[] ShowLtvOffer()
    {
        var card = layout_.IsBroad ? null : InventoryController.Instance.GetLtvRentCard(m_activeCardType);
        if (card != null) layout_.LtvOffer.Show(card);
        layout_.LtvOffer.Object.SetActive(card != null);
        return card != null ? [card.assetId] : [];
    }

    /// <summary>Offers only the categories and rarities in which there is something.</summary>
    /// <returns>What is in the chosen category.</returns>
    private List<InventoryCardInfo> ShowSelections()
    {
        var tabs = InventoryController.Instance.GetActiveTabs(m_activeCardType);
        if (!tabs.ContainsKey(m_activeCategory)) m_activeCategory = InventoryAssetCategory.NONE;
        layout_.m_subTabSelection.ActivateSubCategory(m_activeCategory, tabs.Keys);
        layout_.m_raritySelection.ActivateRarity(m_activeRarity, tabs[m_activeCategory]);
        return InventoryController.Instance.GetOrders(m_activeCardType, m_activeCategory);
    }

    private void Fill(InventoryCardV2 cell, InventoryCardInfo card)
    {
        cell.Pressed = OnCardPressed;
        cell.EmojiChosen = layout_.m_emojiInventoryV2.OnEmojiReplaceMode;
        cell.SetInfo(card, layout_.IsBroad && (card.type, card.assetId) == chosen_);
    }

    /// <summary>
    /// Shows the tapped thing in a popup of its own, with its levels. In a broad window the first tap shows it beside the list, and only the second opens
    /// the popup.
    /// </summary>
    private void OnCardPressed(InventoryCardInfo card)
    {
        var isShown = layout_.IsBroad && chosen_ == (card.type, card.assetId);
        chosen_ = (card.type, card.assetId);
        InventoryController.Instance.See(card);
        if (layout_.IsBroad && !isShown) RefreshCells();
        else ActionShowAssetPreviewPopup.Create(card.type, card.assetId, source: "inventory_popup").RunAction();
    }

    /// <summary>In a broad window one thing is always shown large: the one in use until the player chooses.</summary>
    private void ShowDetails()
    {
        if (!layout_.IsBroad || cards_.Count == 0)
        {
            Actions.Object.Parent!.SetActive(false);
            return;
        }
        var card = cards_.Find(card => (card.type, card.assetId) == chosen_)
            ?? cards_.Find(card => card.state == InventoryCardState.EQUIPPED) ?? cards_[0];
        chosen_ = (card.type, card.assetId);
        Actions.Object.Parent!.SetActive(true);
        Large.Play(new(card.Kind, card.assetId));
        assetsName.UpdateTokenAndRefresh(card.Item.Title);
        if (card.Description.Length > 0) Description.UpdateTokenAndRefresh(card.Description);
        Actions.Show(card);
        Description.Object.SetActive(card.Description.Length > 0 && Actions.Object.Children.Count(row => row.ActiveSelf) <= MaxActionsBelowReason);
    }
}
