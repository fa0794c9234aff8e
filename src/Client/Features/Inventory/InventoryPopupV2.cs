namespace Duzu;

/// <summary>Everything there is to own, a kind at a time.</summary>
public sealed class InventoryPopupV2 : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>In a broad window all that can be done with a thing has to find room below it.</summary>
    private const int DetailsButtonHeight = 116, MaxActionsBelowReason = 3;
    private static readonly InventoryAssetCategory[] allCategories_ = [InventoryAssetCategory.NONE, InventoryAssetCategory.OWNED, InventoryAssetCategory.SPECIAL, InventoryAssetCategory.ADS, InventoryAssetCategory.CHEST, InventoryAssetCategory.EVENTS];
    [Bound] private Toggle[] Kind = null!, Rarity = null!;
    [Bound] private Label Name = null!, Reason = null!;
    [Bound] private CellList List = null!;
    [Bound] private SceneObject Nothing = null!;
    /// <summary>They aren't looks: they have cards of their own, and nothing to search.</summary>
    [Bound] private SceneObject Boosters = null!;
    [Bound] private ItemPreviewComponent Large = null!;
    [Bound] private ItemActions Actions = null!;
    [Bound] private FtueGenericSequence TrailInvFtueFlow = null!;
    private InventoryLayout layout_ = null!;
    private List<InventoryCardInfo> cards_ = [];
    private InventoryCardType type_ = InventoryCardType.DICE;
    private InventoryAssetCategory category_;
    /// <summary>Those that the list of categories offers for this kind, in its order.</summary>
    private InventoryAssetCategory[] categories_ = [];
    private (InventoryCardType Type, string AssetId) chosen_;

    protected override void OnCreated()
    {
        layout_ = Object.GetComponentInChildren<InventoryLayout>(true)!;
        foreach (var button in Actions.Object.GetComponentsInChildren<Button>(true)) button.Frame.Height = DetailsButtonHeight;
        layout_.Changed += ShowList;
        layout_.Deck.Chosen = layout_.Chosen;
        layout_.Chosen.Cancelled += () => layout_.Deck.Cancel();
        List.Fill = (index, cell) => Fill(cell.GetComponent<InventoryCardV2>()!, cards_[index]);
        foreach (var tab in Kind) tab.Changed += isOn => { if (isOn) OnAssetTypeSelection(Enum.Parse<InventoryCardType>(tab.Object.Name)); };
        foreach (var chip in Rarity) chip.Changed += isOn => { if (isOn) OnRarityChanged(); };
        layout_.Search.Changed += _ => OnFilterChanged();
        layout_.Category.Changed += OnSubTypeSelection;
    }

    /// <summary>Before it's shown.</summary>
    public void Init(InventoryCardType type)
    {
        (type_, chosen_) = (type, default);
        foreach (var tab in Kind) tab.SetSilently(tab.Object.Name == $"{type}");
        ClearFilter();
    }

    public void OnPopupEnable()
    {
        InventoryController.Instance.OnOrdersChanged += ShowList;
        ShowKind();
    }

    public void OnPopupDisable()
    {
        if (InventoryController.NullableInstance is { } inventory) inventory.OnOrdersChanged -= ShowList;
        layout_.Deck.Cancel();
        SeeEmojis();
    }

    /// <summary>They come by the dozen, and there is no more to them than the grid shows.</summary>
    private void SeeEmojis()
    {
        if (type_ == InventoryCardType.EMOJIPACK) InventoryController.Instance.See(cards_);
    }

    public override bool OnBack()
    {
        if (layout_.Deck.Cancel()) return true;
        if (layout_.Search.Text.Length == 0) return false;
        layout_.Search.Text = "";
        return true;
    }

    private void OnAssetTypeSelection(InventoryCardType type)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "inventory_popup", "main_tab_change", $"{type}".ToLowerInvariant());
        SeeEmojis();
        (type_, chosen_) = (type, default);
        ClearFilter();
        ShowKind();
    }

    private void ClearFilter()
    {
        category_ = InventoryAssetCategory.NONE;
        layout_.Search.SetSilently("");
        foreach (var chip in Rarity) chip.SetSilently(chip == Rarity[0]);
    }

    /// <summary>Who chooses again has given up looking for a name.</summary>
    private void OnRarityChanged()
    {
        layout_.Search.SetSilently("");
        OnFilterChanged();
    }

    private void OnFilterChanged()
    {
        ShowList();
        if (cards_.Count > 0) List.ScrollTo(0);
    }

    private void OnShowAll()
    {
        ClearFilter();
        ShowList();
    }

    private void OnSubTypeSelection(int index)
    {
        SoundManager.Instance.PlayClickSound();
        category_ = categories_[index];
        TW.StatsController.CountV2("button", 1, "inventory_popup", "sub_tab_change", $"{type_}".ToLowerInvariant(), $"{category_}".ToLowerInvariant());
        // There may be none of the rarity that was chosen.
        foreach (var chip in Rarity) chip.SetSilently(chip == Rarity[0]);
        OnRarityChanged();
    }

    private void ShowKind()
    {
        layout_.Deck.Object.SetActive(type_ == InventoryCardType.EMOJIPACK);
        layout_.Trail.Object.SetActive(type_ == InventoryCardType.PAWN);
        var areLooks = type_ != InventoryCardType.BOOSTER;
        Boosters.SetActive(!areLooks);
        foreach (var part in new[] { layout_.Search.Object, layout_.Category.Object, layout_.Owned.Object, Rarity[0].Object.Parent!.Parent!, List.Object }) part.SetActive(areLooks);
        layout_.HasDetails = areLooks;
        // Ends with the list.
        layout_.Arrange();
        Boosters.GetComponentInChildren<Grid>(true)!.Columns = layout_.IsBroad ? 5 : 3;
        if (cards_.Count > 0) List.ScrollTo(0);
        if (type_ != InventoryCardType.PAWN || !layout_.Trail.HasRentalAccessToAsset || DuzuCache.trailToggleFtueSeen) return;
        DuzuCache.trailToggleFtueSeen = true;
        TrailInvFtueFlow.StartSequence();
    }

    private void ShowList()
    {
        if (!PopupComponent.IsActive || ShowLtvOffer() is not { } lent) return;
        var all = ShowCategories();
        var (rarity, search) = (Rarity.First(chip => chip.IsOn).Object.Name, layout_.Search.Text.Trim());
        // Whoever looks for a name wants to find it, whatever else is chosen.
        var cards = search.Length == 0 ? all.FindAll(card => rarity == "ALL" || card.Rarity == rarity)
            : InventoryController.Instance.GetOrders(type_).FindAll(card => LanguageManager.Instance.GetText(card.Item.Title).Contains(search, StringComparison.CurrentCultureIgnoreCase));
        // It stands above them.
        if (search.Length == 0) cards.RemoveAll(card => lent.Contains(card.AssetId));
        var isSame = cards.Count == cards_.Count;
        cards_ = cards;
        // Packs and what is at hand aren't among the emojis of the grid.
        var counted = type_ == InventoryCardType.EMOJIPACK && category_ == InventoryAssetCategory.NONE ? InventoryController.Instance.GetOrders(InventoryCardType.EMOJI) : all;
        if (search.Length > 0) layout_.Owned.UpdateTokenAndRefresh("SEARCH_RESULT_TOKEN", new Dictionary<string, string> { ["COUNT"] = $"{cards.Count}" });
        else layout_.Owned.UpdateTokenAndRefresh("OWNED_COUNT_TOKEN", new Dictionary<string, string> { ["COUNT"] = $"{counted.Count(card => card.IsOwned)}", ["ALL"] = $"{counted.Count}" });
        InventoryController.Instance.ResetRedDot(type_);
        foreach (var tab in Kind)
        {
            var dot = tab.Object.GetComponentInChildren<Badge>(true)!;
            dot.Count = InventoryController.Instance.canShowRedDot(Enum.Parse<InventoryCardType>(tab.Object.Name)) ? 1 : 0;
            dot.Label!.Text = "!";
        }
        Nothing.SetActive(cards.Count == 0 && type_ != InventoryCardType.BOOSTER);
        layout_.Deck.Refresh();
        ShowDetails();
        if (isSame) List.Refresh();
        else List.Count = cards.Count;
    }

    /// <summary>A broad window has no room for it: it's the first of the cards there.</summary>
    /// <returns>What is lent, if anything; null when everything is to be shown anew, because the list has another size.</returns>
    private string[]? ShowLtvOffer()
    {
        var card = layout_.IsBroad ? null : InventoryController.Instance.GetLtvRentCard(type_);
        if (card != null) layout_.LtvOffer.Show(card);
        if (layout_.LtvOffer.Object.ActiveSelf == (card != null)) return card != null ? [card.AssetId] : [];
        layout_.LtvOffer.Object.SetActive(card != null);
        layout_.Arrange();
        return null;
    }

    /// <summary>Only those in which there is something, and of them only the rarities that there are.</summary>
    /// <returns>What is in the chosen one.</returns>
    private List<InventoryCardInfo> ShowCategories()
    {
        var (inventory, everything) = (InventoryController.Instance, InventoryController.Instance.GetOrders(type_));
        categories_ = Array.FindAll(allCategories_, category => category is InventoryAssetCategory.NONE or InventoryAssetCategory.OWNED || everything.Exists(card => card.Category == category));
        if (!categories_.Contains(category_)) category_ = InventoryAssetCategory.NONE;
        layout_.Category.Options = Array.ConvertAll(categories_, category => LanguageManager.Instance.GetText(category != InventoryAssetCategory.NONE ? $"CATEGORY_{category}" : inventory.First == InventoryOrder.Own ? "SORT_YOURS_FIRST" : "INVENTORY_ALL"));
        layout_.Category.SetSilently(Array.IndexOf(categories_, category_));
        var all = category_ == InventoryAssetCategory.NONE ? everything : inventory.GetOrders(type_, category_);
        foreach (var chip in Rarity) chip.Interactable = chip == Rarity[0] || all.Exists(card => card.Rarity == chip.Object.Name);
        return all;
    }

    private void Fill(InventoryCardV2 cell, InventoryCardInfo card)
    {
        cell.Pressed = OnCardPressed;
        cell.EmojiChosen = layout_.Deck.Choose;
        cell.SetInfo(card, layout_.IsBroad && (card.Type, card.AssetId) == chosen_);
    }

    private void OnCardPressed(InventoryCardInfo card)
    {
        chosen_ = (card.Type, card.AssetId);
        InventoryController.Instance.See(card);
        if (layout_.IsBroad) ShowList();
        else ActionShowAssetPreviewPopup.Create(card.Type, card.AssetId).RunAction();
    }

    /// <summary>In a broad window one thing is always shown large: the one in use until the player chooses.</summary>
    private void ShowDetails()
    {
        if (!layout_.IsBroad || cards_.Count == 0)
        {
            Actions.Object.Parent!.SetActive(false);
            return;
        }
        var card = cards_.Find(card => (card.Type, card.AssetId) == chosen_) ?? cards_[0];
        chosen_ = (card.Type, card.AssetId);
        Actions.Object.Parent!.SetActive(true);
        Large.Play(card);
        Name.UpdateTokenAndRefresh(card.Item.Title);
        Reason.UpdateTokenAndRefresh(card.Item.Title + "_INFO");
        Actions.Show(card);
        Reason.Object.SetActive(card.Type != InventoryCardType.EMOJI && Actions.Object.Children.Count(row => row.ActiveSelf) <= MaxActionsBelowReason);
    }
}
